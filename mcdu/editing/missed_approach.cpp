#include "mcdu/editing/missed_approach.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/guidance/vertical/flap_speeds.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kClimbPerMile = 500;  // ft for each NM of a climb that ends at an altitude

// The row of the runway that the approach leads to; 0 without an approach.
int RunwayRow() {
  const List<LegRec>& legs = plan.FlightLegs;
  int row = legs.Last();
  while (row > 0 && !(legs[row].Kind == kKindApproach && IsRunwayIdent(legs[row].Ident.Trim()))) --row;
  return row;
}

// Takes the legs between runway and destination out of the plan. Element 0 of the result is the runway.
List<LegRec> CutBehind(int runway) {
  List<LegRec>& legs = plan.FlightLegs;
  List<LegRec> missed;
  missed[0] = legs[runway];
  while (legs.Has(runway + 1) && !(legs[runway + 1].Code & kDestinationBits)) {
    const LegRec leg = legs[runway + 1];
    RemoveLeg(runway + 1);
    if (!IsDiscontinuity(leg) && !leg.Ident.Blank()) missed.Add(leg);
  }
  return missed;
}

void AddHoldingFix(List<LegRec>& missed) {
  const std::string& fix = plan.ProcHoldText;
  if (fix.empty() || (!missed.Empty() && missed[missed.Last()].Ident == fix)) return;
  plan.ProcIsDeparture = false;
  FindProcNavs(fix, 1, "");
  if (!plan.FoundNavs.Empty()) missed.Add(NewLeg(plan.FoundNavs[1]));
}

// Where the pilot meets the next leg's inbound course when he flies this leg's course. false: nowhere.
bool FindIntercept(const LegRec& before, const LegRec& leg, const LegRec& next, double& lat, double& lon) {
  const bool hasCourse = leg.Code & (kLegCourse | kLegHeading);
  if (!hasCourse || !HasPosition(next) || next.InbdCourse == 0) return false;
  // A heading is stored as a true one, a course as it was written: magnetic.
  const double course = leg.Code & kLegCourse ? Norm360(leg.Course - leg.MagVar) : leg.Course;
  return RadialIntersection(before.Lat, before.Lon, course, next.Lat, next.Lon, next.InbdCourse / 10.0, lat, lon);
}

// The predictions draw every leg, so each one gets a position.
void PlaceLegs(List<LegRec>& missed) {
  for (int i = 1; i <= missed.Last(); ++i) {
    LegRec& leg = missed[i];
    if (HasPosition(leg)) continue;
    double lat = missed[i - 1].Lat, lon = missed[i - 1].Lon;
    if (leg.Code & kLegAltitude) {
      const double climb = std::abs(leg.AltCstr) - SetData.DestElevation;
      PlaceBrgDist(lat, lon, SetData.DestRwyCourse, std::max(climb / kClimbPerMile, 1.0));
    } else if (leg.Ident == "(INTC)" && missed.Has(i + 1)) {
      double crossingLat = 0, crossingLon = 0;
      if (FindIntercept(missed[i - 1], leg, missed[i + 1], crossingLat, crossingLon)) {
        lat = crossingLat;
        lon = crossingLon;
      }
    }
    leg.Lat = lat;
    leg.Lon = lon;
  }
}

// The hold stands behind its fix as a leg of its own, which the predictions and the go-around leave out.
void AddHold(List<LegRec>& missed) {
  const int fix = missed.Last();
  const List<LegRec>& planned = plan.FlightLegs;
  const bool planHolds =
      std::any_of(planned.begin(), planned.end(), [](const LegRec& leg) { return leg.Code & kLegHold; });
  if (!planHolds && !side.ShowSecondary) TakeHoldDefaults(missed, fix, CleanHoldSpeed());
  LegRec hold = missed[fix];
  hold.Ident = "HOLD AT";
  hold.Code = kLegHold;
  hold.AltCstr = 0;
  missed.Add(hold);
}

}  // namespace

void SetMissedApp() {
  plan.MissedLegs.Clear();
  const int runway = RunwayRow();
  if (runway == 0) return;
  List<LegRec> missed = CutBehind(runway);
  AddHoldingFix(missed);
  PlaceLegs(missed);
  for (LegRec& leg : missed) leg.Kind = kKindMissedApproach;
  if (!missed.Empty()) AddHold(missed);
  missed[0] = LegRec{};
  plan.MissedLegs = missed;
}
