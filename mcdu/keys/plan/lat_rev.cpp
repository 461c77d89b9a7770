// LAT REV FROM the origin, the destination, a waypoint and the present position: what comes next from there.
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/editing/holds.h"
#include "mcdu/flightplan/closest_airports.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/modification.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

void RefuseOn(const std::string& page) {
  ShowPage(page);
  Refuse();
}

// row is where the new leg goes: 1 from the origin, behind the selected leg from a waypoint, and
// at or behind the active leg from the present position.
void EnterNextWaypoint(int row) {
  if (side.ScratchText.empty()) return RefuseOn(side.CurrentPage);
  // Page and selected leg are noted before ModifyByEntry, which may change both.
  const std::string page = side.CurrentPage;
  const int16_t revised = SetData.SelectedLeg;
  ModifyByEntry(row);
  if (side.CurrentPage == page) SetData.SelectedLeg = revised;       // nothing inserted: the page keeps its waypoint
  if (!side.ScratchText.starts_with('*')) side.ScratchText.clear();  // a refusal stays
}

void EnterDestination(KeptLegs kept) {
  // An empty scratchpad counts as airport 0, like an ident that is not found, so both are refused
  // before SetDest touches the plan.
  const int airport = side.ScratchText.empty() ? 0 : FindAirport(side.ScratchText);
  if (airport == 0) return RefuseOn(side.CurrentPage);
  SetDest(airport, kept);
  ShowPage("LEGS");
}

void EnableAlternate(KeptLegs kept) {
  // With no alternate set the key does nothing at all; one that is set but gives no airport is
  // refused.
  if (!IdentSet(SetData.AltnIcao)) return;
  const int airport = AlternateAirport();
  if (airport == 0) return Refuse();
  if (kept == KeptLegs::upToSelected) exec(Exec::confirm);
  SetDest(airport, kept);
  // Last() has to be read after SetDest, which may change the number of legs.
  plan.FlightLegs[plan.FlightLegs.Last()].Type = "8";  // what the plan files call the end of a diversion
  ShowPage("LEGS");
}

void ShowAlternates() {
  FindClosest();
  ShowPage("ALTERN");
}

// "5", "5R" and "R5" lie to the right, "5L" and "L5" to the left. It takes effect without a modification.
void EnterOffset() {
  const std::string entry = TakeEntry();
  // "5L" gives 5 here and is negated in the last branch. "L5" gives 0, so the digits behind the
  // letter are read and make -5.
  double miles = Val(entry);
  if (miles == 0 && (entry.starts_with('L') || entry.starts_with('R'))) {
    miles = entry[0] == 'L' ? -Val(entry.substr(1)) : Val(entry.substr(1));
  } else if (miles == 0 && entry != "CLR") {
    // A plain "0" or unreadable text ends here without a refusal. CLR goes on with zero miles,
    // which takes the offset off; its own L merely negates that zero.
    return;
  } else if (Contains(entry, "L")) {
    miles = -miles;
  }
  if (!Assign(plan.FlightLegs[SetData.SelectedLeg].Offset, miles)) return Refuse();
  predictions.PredictionsDue = true;
}

void HoldAtRevised() {
  // The selected row may be 0 or behind the plan, so Has comes before the leg is read.
  const bool atFix = plan.FlightLegs.Has(SetData.SelectedLeg) && HasPosition(plan.FlightLegs[SetData.SelectedLeg]);
  if (!atFix || ShownHoldIsFlown()) return Refuse();
  // Begun after the checks, so a refusal opens no modification, and before InsertHold, so the new
  // hold is part of it.
  exec(Exec::begin);
  InsertHold();
  predictions.PredictionsDue = true;
  side.ScratchText.clear();
  // The HOLD page shows the pattern of the plan being flown, so a hold in the secondary plan leads
  // back to LEGS.
  ShowPage(plan.SecondaryShown ? "LEGS" : "HOLD");
}

void ShowAirwaysFrom() {
  side.AwyVia[1].clear();
  side.AwyTo[1].clear();
  ShowPage("AIRWAY");
}

void ShowDepartures() {
  side.ProcScroll = 0;
  side.SidRwyView = true;
  PreloadSID();
  // Whatever PreloadSID leaves in the scroll, the page opens at its top.
  side.ProcScroll = 0;
  ShowPage("SID");
}

void ShowArrivals() {
  side.ProcScroll = 0;
  SetData.ApprViaChosen = false;
  side.StarApprView = true;
  preloadSTAR();
  PreloadAPP();
  ShowPage("STAR");
}

}  // namespace

// Returns true for keys without a function here too, as do the destination and waypoint handlers.
// The one for the present position claims just L6 and R3.
bool LatRevOriginKeys(int key) {
  if (key == L1) ShowDepartures();
  if (key == L6) ShowPage("LEGS");
  if (key == R3) EnterNextWaypoint(1);
  if (key == R4) EnterDestination(KeptLegs::upToArrival);
  return true;
}

bool LatRevDestinationKeys(int key) {
  if (key == L4) EnableAlternate(KeptLegs::none);
  if (key == L5) ShowAlternates();
  if (key == L6) ShowPage("LEGS");
  if (key == R1) ShowArrivals();
  if (key == R4) EnterDestination(KeptLegs::upToArrival);
  return true;
}

bool LatRevWaypointKeys(int key) {
  if (key == L2) EnterOffset();
  if (key == L3) HoldAtRevised();
  if (key == L4) EnableAlternate(KeptLegs::upToSelected);
  if (key == L5) ShowAlternates();
  if (key == L6) ShowPage("LEGS");
  if (key == R3) EnterNextWaypoint(RowBehind(SetData.SelectedLeg));
  if (key == R4) EnterDestination(KeptLegs::upToSelected);
  if (key == R5) ShowAirwaysFrom();
  return true;
}

bool LatRevPposKeys(int key) {
  if (key == L6) ShowPage("LEGS");
  // Inserted before the active leg it is flown next, and so it is behind a hold that is being flown.
  const int active = SetData.ActiveLeg;
  if (key == R3) EnterNextWaypoint(plan.FlightLegs[active].Code & kLegHold ? RowBehind(active) : active);
  return key == L6 || key == R3;
}
