/*
 * Builds legs from records, answers what a leg is, and inserts and removes rows of the plan. A
 * fix, the hold leg behind it and the gap behind that are treated as one group by RowOfFix and
 * RowBehind. InsertLegs and RemoveLeg work on plan.FlightLegs and move SetData.ActiveLeg along, so
 * row numbers that a caller has kept may be out of date afterwards.
 */
#include "mcdu/flightplan/legs.h"

#include <algorithm>

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/airway_point.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

LegRec ClearedLeg() {
  LegRec leg;
  leg.Type = "";
  leg.Name = "";
  leg.Ident = "";
  leg.Spare = "";
  return leg;
}

LegRec DiscontinuityLeg() {
  LegRec leg = ClearedLeg();
  leg.Ident = std::string(5, kBox);
  return leg;
}

// 1500 ft gives the ident "(1500)" and an AltCstr of -1500. kLegAltitude makes Constraint::Fits
// refuse any other altitude here.
LegRec AltitudeLeg(double feet) {
  LegRec leg = ClearedLeg();
  leg.Ident = "(" + NumText(RoundEven(feet)) + ")";
  leg.AltCstr = static_cast<float>(-feet);  // a constraint, or each run of the predictions would raise it
  leg.Code = kLegFromDatabase | kLegOverfly | kLegAltitude;
  return leg;
}

LegRec NewLeg(const NavaidRec& record) {
  LegRec leg = ClearedLeg();
  const bool plainPoint = record.Kind.Blank() || record.Kind == "WPT" || record.Kind == "WPD";
  leg.Type = plainPoint ? "FIX" : record.Kind.Trim();
  leg.Ident = record.Ident.Trim();
  leg.Lat = OffEquator(record.Lat, record.Lon);
  leg.Lon = record.Lon;
  leg.Freq = record.Freq;
  leg.MagVar = GetMagVar(record.Lat, record.Lon);
  leg.Code = kLegFromDatabase;
  return leg;
}

// Not an exact reverse of NewLeg: a "WPT" comes back as "FIX", which NewLeg then keeps. MagVar and
// Code are left out, as NewLeg sets them afresh.
NavaidRec RecordOf(const LegRec& leg) {
  NavaidRec record;
  record.Kind = leg.Type.Trim();
  record.Name = leg.Name.Trim();
  record.Ident = leg.Ident.Trim();
  record.Lat = leg.Lat;
  record.Lon = leg.Lon;
  record.Freq = leg.Freq;
  return record;
}

bool IsTemporaryWaypoint(std::string_view ident) {
  constexpr size_t kLetters = 3, kLength = 5;
  const auto between = [](char first, char last) { return [=](char c) { return c >= first && c <= last; }; };
  // The length is tested first, for substr throws when it starts behind the end of a shorter
  // ident.
  return ident.size() == kLength && std::ranges::all_of(ident.substr(0, kLetters), between('A', 'Z')) &&
         std::ranges::all_of(ident.substr(kLetters), between('0', '9'));
}

void SetLabel(LegRec& leg, std::string_view label) {
  // The overfly mark is part of Name, so a new label would wipe it out unless it is put back.
  const bool overflown = Contains(leg.Name, kOverflyMark);
  leg.Name = std::string(label).append(overflown ? kOverflyMark : "");
}

bool IsRadialIn(const LegRec& leg) {
  return leg.Code & kLegCourse && Contains(leg.Name.Full(), kRadialIn);
}

bool IsRadialInOrOut(const LegRec& leg) {
  return Contains(leg.Name, kRadialIn) || Contains(leg.Name, kRadialOut);
}

double CourseBack(const LegRec& leg) {
  // InbdCourse is in tenths of a degree: 2650 gives 265, or 85 on a radial inbound, where it is
  // turned round.
  return Norm360(leg.InbdCourse / 10.0 + (IsRadialIn(leg) ? 180 : 0));
}

bool HoldFollows(int row) {
  const List<LegRec>& legs = plan.FlightLegs;
  return legs.Has(row) && (legs[row + 1].Code & kLegHold) && legs[row + 1].Ident == legs[row].Ident;
}

// With a fix in row 4, its hold in 5 and the gap in 6, each of the three rows gives 4. A hold
// without its fix before it gives its own row.
int RowOfFix(int row) {
  const List<LegRec>& legs = plan.FlightLegs;
  if (IsHoldGap(legs[row]) && (legs[row - 1].Code & kLegHold)) --row;
  return HoldFollows(row - 1) ? row - 1 : row;
}

// For the same group, row 4 or 5 gives 7, or 6 if the gap is gone; a plain fix in row 4 gives 5.
int RowBehind(int row) {
  const List<LegRec>& legs = plan.FlightLegs;
  if (HoldFollows(row)) ++row;
  return (legs[row].Code & kLegHold) && IsHoldGap(legs[row + 1]) ? row + 2 : row + 1;
}

int FindWaypoint(const List<LegRec>& legs, const LegRec& waypoint, int from) {
  for (int row = std::max(from, 1); row <= legs.Last(); ++row) {
    if (SameWaypoint(legs[row], waypoint)) return row;
  }
  return 0;
}

bool IsOneFix(const LegRec& a, const LegRec& b) {
  if (a.Ident != b.Ident) return false;
  // Different places can share an ident, so distance decides where both have a position; otherwise
  // the ident alone does.
  const bool bothPlaced = HasPosition(a) && HasPosition(b) && !IsDiscontinuity(a);  // a gap lies where it was made
  return !bothPlaced || GCDistance(a.Lat, a.Lon, b.Lat, b.Lon) < kSameFixWithin;
}

bool IsOfArrival(const LegRec& leg) {
  return (leg.Kind & kStarBit) || leg.Kind == kKindApproach || (leg.Code & kDestinationBits);
}

void MakeEnRoute(LegRec& leg) {
  if (IsOfArrival(leg)) {
    leg.Kind = 0;
    leg.Code &= ~kDestinationBits;
  }
  Parts parts = PartsOf(leg);
  // The owner stays, whatever its kind; other parts from the STAR kind on are dropped.
  std::erase_if(parts, [&](Part part) { return part != OwnerOf(leg) && KindOf(part) >= kKindStar; });
  SetParts(leg, parts);
}

bool IsLandingPlace(const LegRec& leg) {
  const std::string_view ident = leg.Ident.Trim();
  return IsRunwayIdent(ident) || ident.find(SetData.DestIcao.Trim()) != std::string_view::npos;
}

LegRec DestinationLeg() {
  NavaidRec airport;
  airport.Kind = "ICA";
  airport.Ident = SetData.DestIcao.Trim();
  airport.Lat = SetData.DestLat;
  airport.Lon = SetData.DestLon;
  LegRec leg = NewLeg(airport);
  // Positive, and so an elevation rather than a constraint, which would be negative.
  leg.AltCstr = static_cast<float>(SetData.DestElevation);
  leg.Code = kLegFromDatabase | kDestinationBits;
  return leg;
}

bool PlanIsFlown() {
  return !aircraft.OnGround && !plan.SecondaryShown;
}

void InsertLegs(int row, int count) {
  if (count < 1) return;
  List<LegRec>& legs = plan.FlightLegs;
  row = std::clamp(row, 1, legs.Last() + 1);
  for (int i = 0; i < count; ++i) legs.Insert(row, ClearedLeg());
  // With leg 5 active, two legs put in at row 3 make it 7. Put in at row 5 they leave the number
  // alone, and the first new leg becomes the active one.
  if (SetData.ActiveLeg > row) SetData.ActiveLeg += static_cast<int16_t>(count);
}

// The leg is taken by value, so it may be one of the plan's own, which the insertion moves.
void InsertLeg(int row, LegRec leg) {
  InsertLegs(row, 1);
  plan.FlightLegs[row] = leg;
}

void RemoveLeg(int row) {
  List<LegRec>& legs = plan.FlightLegs;
  if (!legs.Has(row)) return;
  legs.Remove(row);
  // Removing the active leg itself keeps the number, so that the leg behind it becomes active.
  if (SetData.ActiveLeg > row) --SetData.ActiveLeg;
  if (SetData.SelectedLeg > row) --SetData.SelectedLeg;
  // A pseudo-waypoint holds the row that it lies before in Code.
  for (LegRec& pseudo : predictions.PublishedPseudoLegs) {
    if (pseudo.Code > row && !plan.SecondaryShown) --pseudo.Code;
  }
  // Without this, removing an active last leg would leave ActiveLeg behind the end: 8 of 8 becomes
  // 7.
  SetData.ActiveLeg = static_cast<int16_t>(std::min<int>(SetData.ActiveLeg, legs.Last()));
}
