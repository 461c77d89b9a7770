// The modification of a plan: edits act on the plan in use at once; what EXEC confirms or ERASE throws away is the copy
// taken before the first of them.
#include "mcdu/keys/modification.h"

#include <cstdint>
#include <tuple>
#include <utility>

#include "mcdu/common/unit.h"
#include "mcdu/editing/entry.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/go_around.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// The part of the copy that nobody else looks at; the rest stands in plan.
struct {
  List<LegRec> missedLegs;
  HoldRec hold;
  double ilsFreq = 0, ilsCourse = 0;  // of the arrival
} saved;

// The route to the alternate, as it was before the plan got a new destination.
struct {
  List<LegRec> legs;
  Text<4> icao;
} savedAlternate;

// What a go-around stands on, as it was when the copy was taken.
struct {
  List<LegRec> approach, missedApproach;
  bool begun = false;
  int16_t level = 0;  // 10 ft
} savedGoAround;

auto Copies() {
  return std::tie(plan.SavedLegs, plan.SavedSetData, plan.SavedFromLeg, plan.SavedRouteExtra, saved, savedGoAround);
}

// What waits beneath a direct-to: the other side's modification with its copies.
struct {
  bool any = false, ofSecondSide = false, diverted = false;
  std::tuple<List<LegRec>, SetDataRec, LegRec, List<RouteExtraRec>, decltype(saved), decltype(savedGoAround)> copies;
} beneath;

// The fields that belong with the legs. All others are entries of their own, and no ERASE touches them.
auto OfThePlan(SetDataRec& r) {
  return std::tie(r.OrigIcao, r.OrigRwy, r.OrigLat, r.OrigLon, r.OrigElevation, r.OrigRwyCourse, r.OrigRwyLength,
                  r.DestIcao, r.DestRwy, r.DestLat, r.DestLon, r.DestElevation, r.DestRwyCourse, r.DestRwyLength,
                  r.SidName, r.SidTrans, r.StarName, r.StarTrans, r.ApprName, r.ApprVia, r.ProcFlags, r.CoRouteName,
                  r.RouteActivated, r.RouteModified, r.ActiveLeg, r.SelectedLeg, r.PlanEndLeg);
}

void KeepPlan() {
  plan.SavedLegs = plan.FlightLegs;
  saved.missedLegs = plan.MissedLegs;
  plan.SavedRouteExtra = plan.RouteExtra;
  plan.SavedSetData = SetData;
  plan.SavedFromLeg = flight.FromLeg;
  saved.hold = flight.HoldData;
  saved.ilsFreq = radios.ArrIlsFreq;
  saved.ilsCourse = radios.ArrIlsCourse;
  savedGoAround = {flight.ApprPlanLegs, flight.ApprMissedLegs, flight.MissedAppActive, flight.CmdAlt};
  plan.PlanKept = true;
}

// Only a new destination takes the route to the alternate away, and one found since then begins at that destination.
void BringAlternateRouteBack() {
  if (!std::exchange(plan.Diverted, false)) return;
  plan.AltnLegs = SetData.AltnIcao == savedAlternate.icao ? savedAlternate.legs : List<LegRec>();
}

// The pattern alone: how far the aircraft has come in it is no part of the plan.
void BringHoldBack() {
  const HoldRec flown = std::exchange(flight.HoldData, saved.hold);
  const bool same = flown.Fix == saved.hold.Fix;
  flight.HoldData.Active = same && flown.Active;
  flight.HoldData.Phase = same ? flown.Phase : int16_t{0};
}

void BringIlsBack() {
  if (radios.ArrIlsFreq != saved.ilsFreq) radios.ArrIlsTuned = false;
  radios.ArrIlsFreq = saved.ilsFreq;
  radios.ArrIlsCourse = saved.ilsCourse;
}

// An approach phase that has begun meanwhile has kept the modified plan for the return after a go-around.
void BringApproachBack() {
  const List<LegRec> modified = std::exchange(flight.ApprPlanLegs, savedGoAround.approach);
  flight.ApprMissedLegs = savedGoAround.missedApproach;
  if (modified.Empty() || !flight.ApprPlanLegs.Empty()) return;
  const int16_t active = SetData.ActiveLeg;
  if (const int first = FindWaypoint(plan.FlightLegs, modified[1], 1)) SetData.ActiveLeg = static_cast<int16_t>(first);
  KeepApproach();
  SetData.ActiveLeg = active;
}

// A go-around that has begun meanwhile is not erased: it begins anew with the plan that has come back, and goes on from
// where the aircraft is. One that the modification has ended goes on as well.
void BringGoAroundBack(const LegRec& from, const LegRec& flownTo) {
  if (savedGoAround.begun) {
    if (!aircraft.OnGround) flight.GoAroundMode = flight.MissedAppActive = true;
    flight.CmdAlt = savedGoAround.level;  // the modification may have asked for another one
  } else if (std::exchange(flight.MissedAppActive, false)) {
    FollowGoAround();
    const int row = FindWaypoint(plan.FlightLegs, flownTo, SetData.ActiveLeg);
    if (row == 0) return;
    SetData.ActiveLeg = static_cast<int16_t>(row);
    flight.FromLeg = from;
  }
}

void BringPlanBack() {
  if (!plan.PlanKept) KeepPlan();  // there is nothing older to return to
  const LegRec from = flight.FromLeg, flownTo = plan.FlightLegs[SetData.ActiveLeg];
  plan.FlightLegs = plan.SavedLegs;
  plan.MissedLegs = saved.missedLegs;
  plan.RouteExtra = plan.SavedRouteExtra;
  OfThePlan(SetData) = OfThePlan(plan.SavedSetData);
  flight.FromLeg = plan.SavedFromLeg;
  if (from.Ident.Blank() && plan.SavedFromLeg.Ident.Blank()) flight.FromLeg.Eta = from.Eta;  // of the take-off
  BringAlternateRouteBack();
  BringHoldBack();
  BringIlsBack();
  BringApproachBack();
  BringGoAroundBack(from, flownTo);
  PassFixesLeftBehind(flownTo);
  predictions.PredictionsDue = true;
}

void BringBackBeneathDirectTo() {
  if (beneath.diverted) plan.Diverted = false;  // the route to the alternate stays away
  BringPlanBack();
  plan.Diverted = beneath.diverted;
  Copies() = beneath.copies;
  beneath.any = plan.DirectToWaits = false;
  side.ExecPending = beneath.ofSecondSide == screen.SecondSide;
  otherSide.ExecPending = !side.ExecPending;
}

}  // namespace

bool ifexec() {
  return plan.SecondaryShown ? side.SecondaryEdited : side.ExecPending || otherSide.ExecPending;
}

void exec(Exec mode) {
  if (plan.SecondaryShown) {  // it keeps its edits, and what waits on the flight's plan goes on waiting
    side.SecondaryEdited = mode == Exec::begin;
    return ShowLamp(Lamp::imgEXEC, side.SecondaryEdited || side.ExecPending || otherSide.ExecPending);
  }
  if (mode == Exec::erase && beneath.any) return BringBackBeneathDirectTo();
  if (mode == Exec::erase) BringPlanBack();
  if (mode != Exec::begin) {
    beneath.any = plan.DirectToWaits = false;
    if (std::exchange(plan.Diverted, false)) {
      EndGoAroundByDiversion();
      ReconsiderPhase();
    }
    ShowLamp(Lamp::imgEXEC, otherSide.SecondaryEdited);
    side.ExecPending = otherSide.ExecPending = plan.PlanKept = false;
    return;
  }
  if (!plan.PlanKept) KeepPlan();
  if (!plan.Diverted) savedAlternate = {plan.AltnLegs, SetData.AltnIcao};
  ShowLamp(Lamp::imgEXEC, true);
  side.ExecPending = true;
}

void Modify(const std::function<bool()>& edit) {
  bool& waits = plan.SecondaryShown ? side.SecondaryEdited : side.ExecPending;
  const bool waited = waits;
  exec(Exec::begin);
  if (edit() || waited) return;
  waits = false;
  plan.PlanKept = side.ExecPending || otherSide.ExecPending;
  ShowLamp(Lamp::imgEXEC, plan.PlanKept || side.SecondaryEdited || otherSide.SecondaryEdited);
}

void ModifyByDirectTo() {
  if (!plan.DirectToWaits && ifexec()) {
    beneath = {true, screen.SecondSide != otherSide.ExecPending, plan.Diverted, Copies()};
    plan.PlanKept = false;
  }
  exec(Exec::begin);
  plan.DirectToWaits = true;
}

void ModifyByEntry(int row) {
  Modify([row] {
    SetData.SelectedLeg = static_cast<int16_t>(row);
    WptInput(side.ScratchText);
    return side.ScratchText.empty();
  });
}
