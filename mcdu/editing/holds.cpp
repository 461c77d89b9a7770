#include "mcdu/editing/holds.h"

#include <algorithm>
#include <optional>
#include <string_view>

#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/guidance/vertical/flap_speeds.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

std::string_view NameEnd(const NavaidRec& record) {
  const std::string_view name = record.Name.Trim();
  return name.substr(std::max<size_t>(name.size(), 2) - 2);
}

// Holdings at equal idents are told apart by the last two characters of the name, which are those of the fix's.
std::optional<PublishedHold> PublishedAt(const LegRec& leg) {
  const List<NavaidRec> fix = SearchNavs(leg.Ident.Trim(), 1, "", 0, leg.Lat, leg.Lon);
  if (fix.Empty()) return {};
  for (const NavaidRec& holding : SearchNavs(leg.Ident.Trim(), 0, "HLD", 0, leg.Lat, leg.Lon)) {
    if (NameEnd(holding) == NameEnd(fix[1])) return ReadHold(holding);
  }
  return {};
}

void DescribePattern(const LegRec& leg) {
  constexpr int kSlowestPublished = 100, kInPlaceOfTooSlow = 200;  // kt
  constexpr double kDefaultMinutes = 1.5;
  PublishedHold pattern = PublishedAt(leg).value_or(PublishedHold{.course = aircraft.AcMagHdg});
  if (pattern.minutes == 0 && pattern.distance == 0) pattern.minutes = kDefaultMinutes;
  if (pattern.speed == 0) pattern.speed = CleanHoldSpeed();
  if (pattern.speed < kSlowestPublished) pattern.speed = kInPlaceOfTooSlow;
  TakePattern(leg, pattern);
  flight.HoldData.Armed = -1;
  flight.HoldData.HoldKeyToggle = false;
}

}  // namespace

void InsertHold() {
  List<LegRec>& legs = plan.FlightLegs;
  // The pilot has chosen the fix of the hold that he is flying to.
  const LegRec fix = legs[SetData.SelectedLeg];
  if ((fix.Code & kLegHold) && SetData.SelectedLeg >= SetData.ActiveLeg) --SetData.SelectedLeg;
  RemoveHolds(std::max<int>(SetData.ActiveLeg, 1));

  const int row = RowBehind(SetData.SelectedLeg);  // the fix may still have a hold that has been left
  InsertLegs(row, 2);
  legs[row] = fix;
  legs[row].Code = HoldCode(fix);
  legs[row + 1].Ident = kHoldGap;
  legs[row + 1].Kind = fix.Kind;
  if (!plan.SecondaryShown) DescribePattern(fix);
}

bool TakeMissedApproachHold() {
  const List<LegRec>& missed = plan.MissedLegs;
  const int fix = missed.Last() - 1;
  if (NextHoldRow() != 0 || !missed.Has(fix)) return false;
  if (!HoldIsAt(missed[fix])) TakeHoldDefaults(missed, fix, CleanHoldSpeed());
  return true;
}
