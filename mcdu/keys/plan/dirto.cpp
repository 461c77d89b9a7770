// DIR TO: the choice changes the plan at once, as a modification; the other keys reshape it, erase it or confirm it.
#include "mcdu/pages/plan/dirto.h"

#include <algorithm>
#include <optional>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/direct_to.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/keys/modification.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

bool Chosen() {
  return plan.DirToLeg.Ident.First() != 0;
}

// The modified plan is flown from now on, and the page shows it.
void ShowModified() {
  UpdateGuidance();
  CalcPredictions();
  ShowIfStillOnDisplay("DIRTO");
}

void FlyToTarget() {
  DirtoCalc();
  if (plan.FlightLegs[SetData.ActiveLeg].Ident != plan.DirToLeg.Ident) {  // it can't become a leg of the plan
    EraseDirectTo();
    Refuse();
  }
  ShowModified();
}

// Each choice starts from the plan as it was before the last one.
void Choose(const LegRec& target) {
  if (plan.DirectToWaits) exec(Exec::erase);
  ModifyByDirectTo();
  plan.DirToLeg = target;
  FlyToTarget();
}

void EnterWaypoint() {
  const std::string entry(Trim(side.ScratchText));
  if (entry == "CLR") {
    EraseDirectTo();
    side.ScratchText.clear();
    return;
  }
  const std::optional<NavaidRec> found = entry.empty() ? std::nullopt : FindNearest(entry);
  // A threshold is found by its airport, but it can't become a leg: no ident leads to it again.
  if (!found || !FindNearest(found->Ident.Trim())) return Refuse();
  side.ScratchText.clear();
  LegRec target;
  target.Ident = found->Ident.Trim();
  target.Lat = found->Lat;
  target.Lon = found->Lon;
  target.Extra = kFirstAhead;
  Choose(target);
}

void ChooseWaypoint(int line) {
  std::string text = ShownText(&ScreenFields::tl, line);
  if (text.starts_with('{')) text.erase(0, 1);
  LegRec target = screen.PlanLegs[DirToEntryOn(line)];
  if (Trim(text).empty() || Trim(DirToRowText(target)) != Trim(text) || !HasPosition(target)) return Refuse();
  target.Course = 0;
  target.Name = kDirect;
  Choose(target);
}

// The direct course to the target, along which the waypoints that it bypasses keep their place.
class DirectCourse {
 public:
  explicit DirectCourse(const LegRec& target) : course(CourseFromAircraft(target)), length(DistanceTo(target)) {}

  // false: the waypoint lies beside no point that is still ahead on the way to the target, or is none that can be
  // moved.
  bool MoveAbeam(LegRec& leg) {
    if (!HasPosition(leg) || leg.Code & kLegHold) return false;
    const double angle = course - CourseFromAircraft(leg);
    const double along = DistanceTo(leg) * SinD(90 - angle);
    if (along <= passed || along >= length) return false;
    passed = along;
    leg.Lat = aircraft.AcLat;
    leg.Lon = aircraft.AcLon;
    PlaceBrgDist(leg.Lat, leg.Lon, course, along);
    SetLabel(leg, kMovedAbeam);
    leg.Code &= ~(kLegCourse | kLegDme | kLegLeftTurn | kLegRightTurn);  // the way to its old place
    return true;
  }

 private:
  static double DistanceTo(const LegRec& leg) { return GCDistance(aircraft.AcLat, aircraft.AcLon, leg.Lat, leg.Lon); }

  static double CourseFromAircraft(const LegRec& leg) {
    return GCCourse(aircraft.AcLat, aircraft.AcLon, leg.Lat, leg.Lon);
  }

  double course, length;
  double passed = 0;  // NM; where the last waypoint is abeam
};

void KeepAbeamPoints() {
  if (!Chosen() || !plan.DirectToWaits) return;
  const int active = std::max<int>(plan.SavedSetData.ActiveLeg, 1);
  const int target = FindTargetRow(plan.SavedLegs, active);
  if (target == 0) return Refuse();

  List<LegRec>& legs = plan.FlightLegs;
  legs = plan.SavedLegs;
  StartFromAircraft("T-P");
  plan.RouteExtra = plan.SavedRouteExtra;
  SetData.ActiveLeg = static_cast<int16_t>(active);
  DirectCourse course(legs[target]);
  for (int row = active; row < target; ++row)
    if (!course.MoveAbeam(legs[row])) legs[row].Ident = "";
  RemoveEmptyRouteExtra(-1);
  CleanUpRouteExtra();
  LegRec& first = legs[SetData.ActiveLeg];
  first.Code |= kLegDirectTo;                          // flown from where the aircraft is now
  if (!IsMovedAbeam(first)) SetLabel(first, kDirect);  // nothing lies on the way to the target

  plan.DirToLeg.Name = kMovedAbeam;
  plan.DirToLeg.Course = 0;
  ShowModified();
}

void ChooseRadial(bool inbound) {
  const std::string entry = TakeEntry();
  if (!Chosen()) return;
  LegRec& target = plan.DirToLeg;
  const double straightOn = inbound ? PresentRadial(target) : PresentRadial(target) + 180;
  const double radial = entry.empty() ? straightOn : RealMod(RoundAway(Val(entry)), 360);
  ModifyByDirectTo();
  target.Course = static_cast<float>(-Norm360(radial));
  target.Name = inbound ? kRadialIn : kRadialOut;
  FlyToTarget();
}

void InsertDirectTo() {
  if (!Chosen()) return;
  flight.HoldData.Active = false;
  SetData.RouteModified = true;
  const Text<22>& kind = plan.DirToLeg.Name;
  const bool in = kind == kRadialIn, out = kind == kRadialOut;
  StartFromAircraft(in ? "IN-BND" : out ? "OUT-BND" : "T-P");
  if (in || out) flight.FromLeg.Code = kLegCourse;
  side.DirToMode = false;
  exec(Exec::confirm);
  keyLEGS_Click();
  plan.DirToLeg = {};
  FollowPlan();
}

}  // namespace

bool DirToKeys(int key) {
  if (key == L1) {
    EnterWaypoint();
  } else if (key > L1 && key < L6) {
    ChooseWaypoint(key);
  } else if (key == L6) {
    EraseDirectTo();
  } else if (key == R3) {
    KeepAbeamPoints();
  } else if (key == R4 || key == R5) {
    ChooseRadial(key == R4);
  } else if (key == R6) {
    InsertDirectTo();
  }
  return true;
}
