// How legs enter and leave the plan in use without another leg becoming the active one. Whoever makes room for legs or
// drops them one by one does it here.
//
// Who may set SetData.ActiveLeg:
// - InsertLegs and RemoveLeg keep it on its leg. An edit that leaves the aircraft on its way needs no more than these.
// - The guidance alone moves it on because the aircraft has flown (lateral/sequencing.cpp), and puts it back within the
//   plan in each cycle (lateral/plan_upkeep.cpp).
// - Whoever replaces the plan, or the part that is being flown, says where the new one is taken up: a setup, a flush, a
//   departure, an approach, a row of ROUTE on the ground, ERASE, the secondary plan, a go-around, the end of a flight.
// - A key by which the pilot chooses what is flown to next: a direct-to, a diversion, the approach flown again.
// Pages and predictions only read it.
#pragma once

#include <cstdint>
#include <string_view>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// What the Name of a leg begins with: before the name of its airway or its procedure, or on the way to the alternate.
constexpr std::string_view kAirwayMark = "/aw", kProcedureMark = "/tr", kAlternateMark = "/alt";

constexpr std::string_view kOverflyMark = ";ov";  // in the Name of a leg
constexpr std::string_view kArcMark = "/ARC";     // ends the Ident of a leg that the pages hide

// How the Name of a leg tells the way it is flown to.
constexpr std::string_view kDirect = "*ISDI", kRadialIn = "*ISIB", kRadialOut = "*ISOB";
constexpr std::string_view kMovedAbeam = "*ISAB";  // a waypoint moved onto the direct course
constexpr std::string_view kDirectToMark = "*IS";  // all of them

// Bits of Code that belong together.
constexpr int16_t kDestinationBits = kLegAtDestination | kLegDestinationEnd;
constexpr int16_t kAltitudeBits = kLegAbove | kLegBelow | kLegAboveToo;
constexpr int16_t kPathBits = kLegHeading | kLegCourse | kLegDme | kLegLeftTurn | kLegRightTurn;

// A leg with every number 0 and every text blank. Not the same as LegRec{}: an ident of code 0 asks the next guidance
// cycle to remove the leg.
LegRec ClearedLeg();

// The leg that stands where the plan has a gap. It has no position.
LegRec DiscontinuityLeg();

// "(3000)": flown until that altitude (ft) is reached. It has no position.
LegRec AltitudeLeg(double feet);

// The leg at a point of the navigation database: magnetic variation of its position, no constraints.
LegRec NewLeg(const NavaidRec& record);

// The reverse: what the database would say of the leg's point.
NavaidRec RecordOf(const LegRec& leg);

// An editor has blanked the ident, and RemoveEmptyRouteExtra is to take the leg out. Until then it marks a place.
inline bool IsMarkedForRemoval(const LegRec& leg) {
  return leg.Ident.Blank() && leg.Ident.First() == ' ';
}

// "RW" and a designator.
inline bool IsRunwayIdent(std::string_view ident) {
  return ident.size() > 2 && ident.starts_with("RW") && ident[2] >= '0' && ident[2] <= '9';
}

// Three letters and two digits, as PBD01: entries of places make such points.
bool IsTemporaryWaypoint(std::string_view ident);

// Puts that into the Name of a leg, or what it belongs to. The pilot's overfly mark stays.
void SetLabel(LegRec& leg, std::string_view label);

// The leg leads to its fix along a radial that the pilot has chosen.
bool IsRadialIn(const LegRec& leg);
bool IsRadialInOrOut(const LegRec& leg);  // or away from it

// Degrees true from the leg's fix back along the way that leads to it. That is its InbdCourse, but a radial in stores
// the opposite there: the course to be flown.
double CourseBack(const LegRec& leg);

// A hold is two legs behind its fix: the fix once more, with kLegHold, and a gap that the aircraft passes when it
// leaves the pattern. The pilot may have cleared the fix or the gap. Rows are those of FlightLegs.
constexpr char kHoldGap[] = {kBox, 0};  // other gaps have five boxes
inline bool IsHoldGap(const LegRec& leg) {
  return leg.Ident == kHoldGap;
}
constexpr int16_t HoldCode(const LegRec& fix) {  // it has the limits of its fix, but no other bit
  return static_cast<int16_t>(kLegHold | (fix.Code & kAltitudeBits));
}
bool HoldFollows(int row);  // the next leg is a hold at this one's fix
int RowOfFix(int row);      // for a hold or its gap the row of the fix, for any other leg its own
int RowBehind(int row);     // where the way goes on from that leg: behind a hold at it and that hold's gap

// Both legs lead to the same fix, or both hold there.
inline bool SameWaypoint(const LegRec& a, const LegRec& b) {
  return a.Ident == b.Ident && (a.Code & kLegHold) == (b.Code & kLegHold);
}
int FindWaypoint(const List<LegRec>& legs, const LegRec& waypoint, int from);  // the first such row from there; 0: none

// Neighbours in a plan that lead to one fix, or end at the same altitude, or are both gaps: one of them is too many.
// Namesakes, which lie farther apart, are two fixes.
bool IsOneFix(const LegRec& a, const LegRec& b);

// A leg of the STAR or the approach, or the destination itself.
bool IsOfArrival(const LegRec& leg);
void MakeEnRoute(LegRec& leg);  // such a leg becomes an ordinary one; no leg is shared with them any more

// The runway, or the destination behind it: an approach ends with both.
bool IsLandingPlace(const LegRec& leg);

// The leg that ends the plan at the destination of SetData.
LegRec DestinationLeg();

bool PlanIsFlown();  // the aircraft is in the air, and the plan in use is not the secondary one

// Makes room for cleared legs in FlightLegs from the row on; a row outside 1 to last + 1 is limited to it. The active
// leg moves along, but legs inserted at its own row are flown before it.
void InsertLegs(int row, int count);
void InsertLeg(int row, LegRec leg);  // the same for one that is ready, at a row from 1 to last + 1

// Takes one leg out of FlightLegs; a row that is no leg removes nothing. The active leg, the selected leg and the rows
// of the shown pseudo-waypoints move along. After the active leg itself the next one is flown.
void RemoveLeg(int row);
