/*
 * Makes the waypoint in plan.DirToLeg the active leg, flown either direct or along a radial.
 * DirtoCalc looks for it from the active leg on, falls back on the saved plan if an earlier choice
 * spoilt it, and otherwise has it inserted from the database. The legs before it are then emptied
 * and cleared away, so that it moves up to the active row. Last, the leg gets its label, code and
 * course, and row 0 becomes the start of the new path.
 */
#include "mcdu/editing/direct_to.h"

#include <algorithm>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/entry.h"
#include "mcdu/flightplan/leg_list.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// What a leg keeps in its Code when it becomes the target: constraints, overfly and the marks of the destination.
constexpr int16_t kKeptByDirectTo =
    kLegAtDestination | kLegDestinationEnd | kLegAbove | kLegAboveToo | kLegBelow | kLegOverfly;

// An earlier choice of the same modification may have removed the target or moved it abeam. Then the choice starts from
// the plan as it was.
int FindTarget() {
  const int row = FindTargetRow(plan.FlightLegs, SetData.ActiveLeg);
  const bool intact = row > 0 && !IsMovedAbeam(plan.FlightLegs[row]);
  const int savedActive = plan.SavedSetData.ActiveLeg;
  // The saved plan is used only while a modification of the active plan is open and that plan has
  // the target; otherwise the row found above stands, even if it is 0.
  if (intact || !ifexec() || side.ShowSecondary || FindTargetRow(plan.SavedLegs, savedActive) == 0) return row;

  // The start in row 0 is kept from the present plan; only the legs behind it go back.
  const LegRec start = plan.FlightLegs[0];
  plan.FlightLegs = plan.SavedLegs;
  plan.FlightLegs[0] = start;
  plan.RouteExtra = plan.SavedRouteExtra;
  SetData.ActiveLeg = static_cast<int16_t>(savedActive);
  return FindTargetRow(plan.FlightLegs, savedActive);
}

// Inserts the target at the active leg. false: the database does not have it.
bool InsertTarget(const std::string& ident) {
  const int last = plan.FlightLegs.Last();
  const int16_t active = std::max<int16_t>(SetData.ActiveLeg, 1);
  // Several waypoints may share an ident. Searching around the target's own position, with the
  // nearest one picked, finds the one that was meant without asking the pilot.
  plan.LookupRefLat = plan.DirToLeg.Lat;
  plan.LookupRefLon = plan.DirToLeg.Lon;
  plan.AutoPickNearest = true;
  SetData.SelectedLeg = active;
  WptInput(ident, EnteredBy::program);
  plan.AutoPickNearest = false;
  // WptInput's success is read from the plan itself: it must have grown.
  return plan.FlightLegs.Last() > last;
}

}  // namespace

int FindTargetRow(const List<LegRec>& legs, int from) {
  const LegRec& target = plan.DirToLeg;
  const auto fits = [&](int row) { return row >= from && legs[row].Ident == target.Ident; };
  const int row = RowOfEntry(legs, target, fits);
  // A hold carries the ident of its waypoint. If row 5 is the hold and row 4 the waypoint, the
  // answer is 4; if row 4 does not fit or lies before the first row allowed, it is 0 for not
  // found.
  if (!(legs[row].Code & kLegHold)) return row;
  return fits(row - 1) ? row - 1 : 0;
}

void DirtoCalc() {
  LegRec& target = plan.DirToLeg;
  if (target.Ident.Blank() || target.Ident.First() == 0) return;
  const bool inbound = target.Name == kRadialIn, outbound = target.Name == kRadialOut;
  // A radial is handed over as a negative course: -90 stands for radial 090. Without the minus
  // sign the target is flown direct, whatever its name says.
  const bool radial = (inbound || outbound) && target.Course < 0;
  if (!radial) target.Name = kDirect;

  const std::string ident = target.Ident.Str();
  int row = FindTarget();
  // Read only now, since FindTarget may have put the saved active leg back.
  const int16_t active = std::max<int16_t>(SetData.ActiveLeg, 1);
  if (row == 0) {
    if (!InsertTarget(ident)) return;
    row = active;
  }
  SetData.ActiveLeg = active;
  // With row 2 active and the target in row 5, rows 2 to 4 are emptied. The clean-up must follow
  // at once, because the code below expects the target in the active row.
  for (int i = active; i < row; ++i) plan.FlightLegs[i].Ident = "";
  RemoveEmptyRouteExtra(-1);
  CleanUpRouteExtra();

  SetData.SelectedLeg = SetData.ActiveLeg;
  LegRec& leg = plan.FlightLegs[SetData.ActiveLeg];
  if (IsMovedAbeam(leg)) {  // by a direct-to that EXEC has confirmed: the pilot wants the waypoint itself
    leg.Lat = target.Lat;
    leg.Lon = target.Lon;
  }
  target.Lat = leg.Lat;
  target.Lon = leg.Lon;
  target.Extra = EntryOf(plan.FlightLegs, SetData.ActiveLeg).Extra;
  if (radial) {
    SetRadialLeg(leg, -target.Course, inbound);
    return;
  }
  SetDirectLeg(leg, kDirect);
  StartFromAircraft("T-P");
}

void SetDirectLeg(LegRec& leg, std::string_view label) {
  SetLabel(leg, label);
  leg.Code = static_cast<int16_t>((leg.Code & kKeptByDirectTo) | kLegDirectTo);
}

// The variation at the waypoint turns the magnetic radial into a true one. With radial 090 and a
// variation of 10, the radial is 80; inbound the course is its opposite, 260, and outbound 80
// itself. InbdCourse then holds 2600 in tenths, while Heading keeps the radial, 800, in both
// directions.
void SetRadialLeg(LegRec& leg, double magneticRadial, bool inbound) {
  const double radial = Norm360(magneticRadial - GetMagVar(leg.Lat, leg.Lon));
  const double course = Norm360(inbound ? radial + 180 : radial);
  SetLabel(leg, inbound ? kRadialIn : kRadialOut);
  leg.Code = static_cast<int16_t>((leg.Code & kKeptByDirectTo) | kLegCourse);
  leg.Course = static_cast<float>(course);
  leg.InbdCourse = Whole<int16_t>(course * 10);
  leg.Heading = radial * 10;
  LegRec& start = plan.FlightLegs[0];
  start.Ident = inbound ? "IN-BND" : "OUT-BND";
  start.Lat = aircraft.AcLat;
  start.Lon = aircraft.AcLon;
}
