/*
 * Turns the waypoint in keys.DirToLeg into the active leg. DirtoCalc finds it in the plan, in the
 * copy kept for ERASE or, failing both, in the database; then it removes what lies between the
 * active row and the target. Last it sets the leg up as a direct-to or as a radial, with element 0
 * at the aircraft's position.
 */
#include "mcdu/flightplan/direct_to.h"

#include <algorithm>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/entry.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"

namespace {

// An earlier choice of the same modification may have removed the target or moved it abeam. Then the choice starts from
// the plan as it was.
int FindTarget(std::string_view ident) {
  const int row = FindTargetRow(flightplan.FlightLegs, ident, SetData.ActiveLeg);
  const bool intact = row > 0 && !IsMovedAbeam(flightplan.FlightLegs[row]);
  const int savedActive = keys.SavedSetData.ActiveLeg;
  // The row found stays good if the target is intact, if ifexec() is false, on the secondary plan,
  // or if the copy does not have the target either.
  if (intact || !ifexec() || side.ShowSecondary || FindTargetRow(keys.SavedLegs, ident, savedActive) == 0) return row;

  // Element 0 is the start of the leg now flown and not part of the choice, so it outlives the
  // return to the copy.
  const LegRec start = flightplan.FlightLegs[0];
  flightplan.FlightLegs = keys.SavedLegs;
  flightplan.FlightLegs[0] = start;
  flightplan.RouteExtra = keys.SavedRouteExtra;
  SetData.ActiveLeg = static_cast<int16_t>(savedActive);
  return FindTargetRow(flightplan.FlightLegs, ident, savedActive);
}

// Inserts the target at the active leg. false: the database does not have it.
bool InsertTarget(const std::string& ident) {
  const int last = flightplan.FlightLegs.Last();
  const int16_t active = std::max<int16_t>(SetData.ActiveLeg, 1);
  // Of several waypoints with this ident the one nearest to DirToLeg is taken, which is the one
  // already chosen there. Without this position a namesake elsewhere could enter the plan.
  flightplan.LookupRefLat = keys.DirToLeg.Lat;
  flightplan.LookupRefLon = keys.DirToLeg.Lon;
  flightplan.AutoPickNearest = true;
  SetData.SelectedLeg = active;
  WptInput(ident, active, active, 1);
  flightplan.AutoPickNearest = false;
  // The call reports nothing itself; only a longer list shows that the waypoint was inserted.
  return flightplan.FlightLegs.Last() > last;
}

void StartAtAircraft() {
  LegRec& start = flightplan.FlightLegs[0];
  start = ClearedLeg();
  start.Ident = "T-P";
  start.Lat = guidance.AcLat;
  start.Lon = guidance.AcLon;
  start.Code = kLegDirectTo;

  // FromLeg is the same point as a place already passed: no direct-to code, the present altitude,
  // and as time a tenth of SimTime, so 36000 gives 3600.
  guidance.FromLeg = start;
  guidance.FromLeg.Code = 0;
  guidance.FromLeg.Eta = Whole<int16_t>(panel.SimTime / 10);
  guidance.FromLeg.AltCstr = static_cast<float>(guidance.AcAlt);
}

}  // namespace

// Element 0 is never a target, and a hold with the same ident is passed over in favour of the fix
// itself.
int FindTargetRow(const List<LegRec>& legs, std::string_view ident, int from) {
  for (int row = std::max(from, 1); row <= legs.Last(); ++row) {
    if (legs[row].Ident == ident && !(legs[row].Code & kLegHold)) return row;
  }
  return 0;
}

void DirtoCalc() {
  LegRec& target = keys.DirToLeg;
  if (target.Ident.Blank() || target.Ident.First() == 0) return;
  const bool inbound = target.Name == kRadialIn, outbound = target.Name == kRadialOut;
  // A radial needs both one of the two names and a negative course; anything else is treated as a
  // direct-to, and DirToLeg is renamed to say so.
  const bool radial = (inbound || outbound) && target.Course < 0;
  if (!radial) target.Name = kDirect;

  const std::string ident = target.Ident.Str();
  int row = FindTarget(ident);
  // Read only after FindTarget, which may have put back the active leg of the copy.
  const int16_t active = std::max<int16_t>(SetData.ActiveLeg, 1);
  if (row == 0) {
    if (!InsertTarget(ident)) return;
    row = active;
  }
  SetData.ActiveLeg = active;
  // With row 2 active and the target in row 4, rows 2 and 3 are blanked. Once they are removed the
  // target itself stands in row 2, so ActiveLeg need not change.
  for (int i = active; i < row; ++i) flightplan.FlightLegs[i].Ident = "";
  RemoveEmptyRouteExtra(-1);
  CleanUpRouteExtra();

  SetData.SelectedLeg = SetData.ActiveLeg;
  LegRec& leg = flightplan.FlightLegs[SetData.ActiveLeg];
  if (IsMovedAbeam(leg)) {  // by a direct-to that EXEC has confirmed: the pilot wants the waypoint itself
    leg.Lat = target.Lat;
    leg.Lon = target.Lon;
  }
  target.Lat = leg.Lat;
  target.Lon = leg.Lon;
  if (radial) {
    // The course was stored negated: -90 stands for radial 90. SetRadialLeg sets element 0 itself,
    // so StartAtAircraft is not run and guidance.FromLeg stays as it was.
    SetRadialLeg(leg, -target.Course, inbound);
    return;
  }
  leg.Name = kDirect;
  leg.Code = static_cast<int16_t>((leg.Code & kKeptByDirectTo) | kLegDirectTo);
  StartAtAircraft();
}

void SetRadialLeg(LegRec& leg, double radial, bool inbound) {
  // Towards the fix the course is opposite to the radial: radial 90 inbound gives 270, stored as
  // 2700 in tenths, while Heading keeps the radial itself as 900.
  const double course = Norm360(inbound ? radial + 180 : radial);
  leg.Name = inbound ? kRadialIn : kRadialOut;
  leg.Code = static_cast<int16_t>((leg.Code & kKeptByDirectTo) | kLegCourse);
  leg.Course = static_cast<float>(course);
  leg.InbdCourse = Whole<int16_t>(course * 10);
  leg.Heading = radial * 10;
  LegRec& start = flightplan.FlightLegs[0];
  start.Ident = inbound ? "IN-BND" : "OUT-BND";
  start.Lat = guidance.AcLat;
  start.Lon = guidance.AcLon;
}
