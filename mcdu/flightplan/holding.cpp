/*
 * Fills the one hold record, flight.HoldData, and looks after the hold legs of the plan. The
 * defaults come from a published record or from the legs before the fix and go through
 * TakePattern, which overwrites what was there. HoldIsAt tells whether the record now describes a
 * given fix.
 */
#include "mcdu/flightplan/holding.h"

#include <algorithm>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kSamePoint = 0.5;  // NM; a point this near gives no course into the fix

// Magnetic course into the fix from the nearest earlier point that lies apart from it; 0 without one.
double CourseInto(const List<LegRec>& legs, int row) {
  const LegRec& fix = legs[row];
  for (int i = row - 1; i >= 0; --i) {
    if (!HasPosition(legs[i]) || GCDistance(legs[i].Lat, legs[i].Lon, fix.Lat, fix.Lon) <= kSamePoint) continue;
    // MagVar is added to a true course to make it magnetic: 090 with a MagVar of 5 gives 095.
    return Norm360(CourseTo(legs[i].Lat, legs[i].Lon, fix.Lat, fix.Lon) + fix.MagVar);
  }
  return 0;
}

}  // namespace

void TakeHoldDefaults(const List<LegRec>& legs, int row, int speed) {
  const LegRec& fix = legs[row];
  PublishedHold pattern;
  const List<NavaidRec> published = SearchNavs(fix.Ident.Trim(), 1, "HLD", 0, fix.Lat, fix.Lon);
  if (published.Empty()) {
    pattern.course = CourseInto(legs, row);
  } else {
    pattern = ReadHold(published[1]);
  }
  // The minute is for a pattern with neither time nor distance; a published distance alone stays
  // as it is.
  if (pattern.minutes == 0 && pattern.distance == 0) pattern.minutes = 1;
  if (pattern.speed <= 0) pattern.speed = speed;
  TakePattern(fix, pattern);
}

void TakePattern(const LegRec& fix, const PublishedHold& pattern) {
  HoldRec& hold = flight.HoldData;
  hold.Fix = fix.Ident.Trim();
  hold.FixLat = fix.Lat;
  hold.FixLon = fix.Lon;
  hold.InboundCourse = Whole<int16_t>(pattern.course);
  hold.Turn = std::string(1, pattern.turn);
  hold.LegTime = pattern.minutes;
  hold.LegDistance = pattern.distance;
  hold.Speed = Whole<int16_t>(pattern.speed);
  // This also ends a hold in progress: ShownHoldIsFlown is false from here on.
  hold.Entry = "";
  hold.Active = false;
  hold.Phase = 0;
}

bool HoldIsAt(const LegRec& fix) {
  // The ident is converted to the field's type, as in TakePattern, so that both sides compare
  // alike.
  return flight.HoldData.Fix == decltype(HoldRec::Fix)(fix.Ident.Trim());
}

bool ShownHoldIsFlown() {
  return flight.HoldData.Active && !plan.SecondaryShown;
}

int NextHoldRow() {
  for (int row = std::max<int>(SetData.ActiveLeg, 1); row <= plan.FlightLegs.Last(); ++row) {
    if (plan.FlightLegs[row].Code & kLegHold) return row;
  }
  return 0;
}

void RemoveHoldGap(int row) {
  if (IsHoldGap(plan.FlightLegs[row + 1])) RemoveLeg(row + 1);
}

void RemoveHolds(int first) {
  // Backwards, so that a removal shifts only rows already dealt with. The gap goes first, while it
  // still lies at row + 1.
  for (int row = plan.FlightLegs.Last(); row >= first; --row) {
    if (!(plan.FlightLegs[row].Code & kLegHold)) continue;
    RemoveHoldGap(row);
    RemoveLeg(row);
  }
}
