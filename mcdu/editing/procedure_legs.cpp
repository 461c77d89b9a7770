/*
 * Goes through plan.FlightLegs once from top to bottom and drops the given parts from each leg. A
 * leg that still belongs to another part loses what the leaving ones stated and takes over what
 * the staying ones state. If nobody needs it, its ident is blanked. Blanked rows stay in the list
 * until RemoveParts has seen the last leg, so row numbers and SetData.ActiveLeg hold good
 * throughout the walk.
 */
#include "mcdu/editing/procedure_legs.h"

#include <algorithm>
#include <cstdint>
#include <string>

#include "mcdu/editing/leg_lines.h"
#include "mcdu/flightplan/leg_text.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/routes/airways.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/stored.h"

namespace {

// The active leg counts only while PlanIsFlown(); in any other plan a hold at that row may go like
// the rest.
bool IsHoldFlown(int row) {
  return PlanIsFlown() && row == SetData.ActiveLeg && (plan.FlightLegs[row].Code & kLegHold);
}

// What the pilot has entered in its place stays.
void Withdraw(LegRec& leg, const LegRec& stated) {
  // A constraint goes only if it is negative in the procedure and the leg still has the same
  // number. With -220 stated, a leg at -220 falls to 0, while one at 210 keeps its speed.
  if (stated.AltCstr < 0 && leg.AltCstr == stated.AltCstr) ClearAltitudeConstraint(leg);
  if (stated.Speed < 0 && leg.Speed == stated.Speed) leg.Speed = 0;
  if (!Contains(leg.Name, kOverflyMark)) leg.Code &= ~(stated.Code & kLegOverfly);
  if (!IsRadialInOrOut(leg)) leg.Code &= ~(stated.Code & kPathBits);
}

// Path, courses and distance go over together, and only to a leg with no path of its own that is
// not a direct-to. Mixing them with an existing path would join the course of one to the kind of
// another.
void Restate(LegRec& leg, const LegRec& stated) {
  TakeOverConstraints(leg, stated);
  leg.Code |= stated.Code & kLegOverfly;
  if (!(stated.Code & kPathBits) || (leg.Code & (kPathBits | kLegDirectTo))) return;
  leg.Code |= stated.Code & kPathBits;
  leg.Course = stated.Course;
  leg.InbdCourse = stated.InbdCourse;
  leg.Dme = stated.Dme;
}

// All leaving parts withdraw before the first staying one restates; the other way round, a value
// common to both would be lost again. Whether it is a hold is noted first, as its code is formed
// anew from the changed leg.
void KeepAttributes(LegRec& leg, const Parts& leaving, const Parts& staying) {
  const bool hold = leg.Code & kLegHold;
  for (const Part part : leaving) Withdraw(leg, AsLineHasIt(leg, ChosenLine(part), part));
  for (const Part part : staying) Restate(leg, AsLineHasIt(leg, ChosenLine(part), part));
  if (hold) leg.Code = HoldCode(leg);
}

// The text between the mark and the first ';', or up to the end if there is none. Empty when the
// label does not begin with the mark.
std::string AirwayOf(const LegRec& leg) {
  const std::string label = leg.Name.Str();
  return label.starts_with(kAirwayMark) ? label.substr(0, label.find(';')).substr(kAirwayMark.size()) : "";
}

// A fix that is the route's again ends its row of ROUTE, or the airway that leads to it.
void JoinRoute(int row) {
  List<LegRec>& legs = plan.FlightLegs;
  LegRec& leg = legs[row];
  // Rows blanked earlier in the walk are still in the list, so the search for the preceding fix
  // has to step over them. It stops at element 0.
  int from = row - 1;
  while (from > 0 && IsMarkedForRemoval(legs[from])) --from;
  const LegRec& before = legs[RowOfFix(from)];

  const List<RouteExtraRec>& rows = plan.RouteExtra;
  const auto way = std::find_if(rows.begin(), rows.end(), [&](const RouteExtraRec& r) {
    return r.RowTag >= TagOfRow(1) && r.To == leg.Ident.Trim();
  });
  const bool listed = way != rows.end();
  const std::string airway = listed ? way->Via.Str() : AirwayOf(before);
  FindAirway(airway, StartAt(before), leg.Ident.Trim());
  // Only a segment of exactly two entries counts as the airway leading from the preceding fix to
  // this one.
  const bool onAirway = routes.AwySegment.Last() == 2;
  if (onAirway && leg.Name.Blank()) leg.Name = AirwayLeg({}, airway).Name;
  if (listed || onAirway) leg.Kind = listed ? way->RowTag : before.Kind;
}

// Blanks the ident of a leg that nobody needs any more.
void Release(int row, const Parts& leaving) {
  LegRec& leg = plan.FlightLegs[row];
  const Part owner = OwnerOf(leg);
  Parts staying = PartsOf(leg);
  // Nothing erased means that the leg belongs to none of the leaving parts; it is left untouched.
  if (std::erase_if(staying, [&](Part part) { return std::ranges::count(leaving, part) > 0; }) == 0) return;
  if (!staying.empty()) {
    KeepAttributes(leg, leaving, staying);
    SetParts(leg, staying);
    if (staying.front() == Part::route && owner != Part::route) JoinRoute(row);
  } else if (IsHoldFlown(row) || (HoldFollows(row) && IsHoldFlown(row + 1))) {
    // Holds for the flown hold and also for the fix right before it, which would otherwise vanish
    // from under the hold.
    SetParts(leg, {Part::route});
  } else {
    leg.Ident = "";
  }
}

}  // namespace

void RemoveParts(const Parts& leaving) {
  List<LegRec>& legs = plan.FlightLegs;
  for (int row = 1; row <= legs.Last(); ++row) {
    const LegRec& before = legs[row - 1];
    // A gap behind a hold has no say of its own: it goes or changes its part with the hold. As
    // rows are taken in ascending order, the hold has been decided by now.
    if (!IsHoldGap(legs[row]) || !(before.Code & kLegHold)) {
      Release(row, leaving);
    } else if (IsMarkedForRemoval(before)) {
      legs[row].Ident = "";
    } else {
      legs[row].Kind = before.Kind;
    }
  }
  RemoveEmptyRouteExtra(-1);
}
