// DUPLICATE NAMES, where the pilot chooses among equal idents, and SELECTED NAVAIDS.
#include <algorithm>

#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/plan_edits.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"

namespace {

// Puts the waypoint where the entry was made, and a gap behind it that the pilot closes when the way on is right.
LegRec& InsertBeforeGap(const NavaidRec& chosen) {
  List<LegRec>& legs = flightplan.FlightLegs;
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

void EnterDeselected(int row, const std::string& entry) {
  List<std::string>& idents = keys.DeselectedNavaids;
  if (entry == "CLR") {
    idents.Remove(row);
  } else if (row == idents.Last() + 1) {
    idents.Add(entry);
  }
}

}  // namespace

bool SelWptKeys(int key) {
  if (key > L6) return false;
  const int candidate = (flightplan.SelWptPage - 1) * 5 + key;
  if (key < L1 || !flightplan.FoundNavs.Has(candidate)) return true;
  exec(1);
  LegRec& leg = InsertBeforeGap(flightplan.FoundNavs[candidate]);
  side.ScratchText.clear();
  if (panel.DirToMode) {
    leg.Name = "DIRECT";
    panel.DirToMode = false;
    FollowPlan();
  }
  ShowPage("CLEAR");
  ShowPage("LEGS");
  return true;
}

bool SelNavKeys(int key) {
  if (key == L6) {
    ShowPage("POSMON");
    return true;
  }
  if (key < L6) return false;
  if (!side.ScratchText.empty()) EnterDeselected(key - L6, side.ScratchText);
  side.ScratchText.clear();
  ShowPage("SELNAV");
  return true;
}
