// DUPLICATE NAMES, where the pilot chooses among equal idents.
#include <algorithm>

#include "mcdu/common/unit.h"
#include "mcdu/editing/direct_to.h"
#include "mcdu/editing/entry.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// Puts the waypoint where the entry was made, and a gap behind it that the pilot closes when the way on is right.
LegRec& InsertBeforeGap(const NavaidRec& chosen) {
  List<LegRec>& legs = plan.FlightLegs;
  const int row = std::clamp<int>(SetData.SelectedLeg, 1, legs.Last() + 1);
  const bool atGap = IsDiscontinuity(legs[row]);
  InsertLegs(row, atGap ? 1 : 2);
  LegRec& leg = legs[row];
  leg = NewLeg(chosen);
  leg.Code = kLegDirectTo;
  if (!atGap) legs[row + 1] = DiscontinuityLeg();
  legs[row + 1].Lat = leg.Lat;
  legs[row + 1].Lon = leg.Lon;
  return leg;
}

}  // namespace

bool SelWptKeys(int key) {
  if (key > L6) return false;
  const int candidate = (plan.SelWptPage - 1) * 5 + key;
  if (key < L1 || !plan.FoundNavs.Has(candidate)) return true;
  exec(Exec::begin);
  LegRec& leg = InsertBeforeGap(plan.FoundNavs[candidate]);
  PutTypedWithFix(leg, side.AmbiguousEntry);
  if (leg.Code & kPathBits) leg.Code &= ~kLegDirectTo;
  side.ScratchText.clear();
  if (side.DirToMode) {
    SetDirectLeg(leg);
    side.DirToMode = false;
    FollowPlan();
  }
  ShowPage("CLEAR");
  ShowPage("LEGS");
  return true;
}
