#include "mcdu/editing/joining.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/stored.h"

namespace {

bool IsApproach(const LegRec& leg) {
  return leg.Kind == kKindApproach;
}

// Idents repeat round the world. A leg that ends at an altitude has no place of its own.
bool IsSameFix(const LegRec& a, const LegRec& b) {
  constexpr double kSamePlace = 5;  // NM
  if (a.Ident != b.Ident || a.Ident.Blank() || IsDiscontinuity(a)) return false;
  return !HasPosition(a) || !HasPosition(b) || Distance(PointOf(a), PointOf(b)) < kSamePlace;
}

// How many fixes before and behind that row are those around the active one of the plan before.
int AlikeAround(int row, const List<LegRec>& before, int active) {
  int alike = 0;
  for (const int way : {-1, 1}) {
    for (int i = way; IsSameFix(plan.FlightLegs[row + i], before[active + i]); i += way) ++alike;
  }
  return alike;
}

// 0: none. A fix may stand in the plan twice: with its hold, on the way out and on the way back, or in each circuit.
int RowOfFlown(const List<LegRec>& before, int active) {
  const List<LegRec>& legs = plan.FlightLegs;
  const LegRec& flown = before[active];
  const auto likeness = [&](int row) {
    const LegRec& leg = legs[row];
    return std::tuple((leg.Code & kLegHold) == (flown.Code & kLegHold), row >= SetData.ActiveLeg,
                      leg.Kind == flown.Kind, AlikeAround(row, before, active));
  };
  int found = 0;
  for (int row = 1; row <= legs.Last(); ++row) {
    if (IsSameFix(legs[row], flown) && (found == 0 || likeness(row) > likeness(found))) found = row;
  }
  // An aircraft on its way to the airport itself is given an approach in order to fly it.
  return found == legs.Last() && std::any_of(legs.begin(), legs.end(), IsApproach) ? 0 : found;
}

bool LiesAhead(const LegRec& leg) {
  constexpr double kAbeam = 90;  // deg
  return HasPosition(leg) && std::abs(AngleDiff(TrueHeading(), Course(AircraftPosition(), PointOf(leg)))) < kAbeam;
}

// Of an approach only the fix passed last has been flown for good: the aircraft may be on its second attempt.
bool IsFlown(const LegRec& leg, const List<LegRec>& passed) {
  const auto isSame = [&leg](const LegRec& other) { return IsSameFix(leg, other); };
  return isSame(flight.FromLeg) || (!IsApproach(leg) && std::any_of(passed.begin(), passed.end(), isSame));
}

// The plan goes on behind the last of its fixes that has been flown. With no fix ahead the pilot has to say how it is
// to be joined: it waits behind a gap.
int RowAhead(const List<LegRec>& passed) {
  const List<LegRec>& legs = plan.FlightLegs;
  const auto distance = [&](int row) { return DistanceTo(PointOf(legs[row])); };
  int nearest = 0, unflown = std::max<int>(SetData.ActiveLeg, 1);
  for (int row = unflown; row <= legs.Last() && !IsDiscontinuity(legs[row]); ++row) {
    if (row < legs.Last() && IsFlown(legs[row], passed)) {
      unflown = row + 1;
      nearest = 0;
      continue;
    }
    if (LiesAhead(legs[row]) && (nearest == 0 || distance(row) < distance(nearest))) nearest = row;
    if (IsApproach(legs[row])) break;
  }
  if (nearest != 0) return nearest;
  if (!IsDiscontinuity(legs[unflown])) InsertLeg(unflown, DiscontinuityLeg());
  return unflown;
}

void BeginWith(int row) {
  for (int before = 1; before < row; ++before) plan.FlightLegs[before].Ident = "";
  RemoveEmptyRouteExtra(-1);
  CleanUpRouteExtra();
  SetData.ActiveLeg = 1;
}

}  // namespace

void BeginAtOrigin() {
  flight.FromLeg.Ident = "";
  flight.PresetFix.reset();
  plan.FlightLegs[0] = {};  // the guidance puts the origin there
  SetData.FlightBegun = 0;
  radios.IlsEntry.clear();  // tuned by hand for the flight before
  BeginWith(1);
}

void JoinPlan(const List<LegRec>& before, int active) {
  const int same = RowOfFlown(before, active);
  List<LegRec> passed = before;
  passed.Resize(std::max(active - 1, 0));
  BeginWith(same != 0 ? same : RowAhead(passed));
  // The first leg begins at the aircraft, not at the origin. On the way to the same fix the FROM row stays.
  const LegRec from = flight.FromLeg;
  StartFromAircraft("T-P");
  if (same != 0) flight.FromLeg = from;
}
