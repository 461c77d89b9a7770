// The alternate airport. A change of it is no modification of the plan: the page has an ERASE and INSERT of its own.
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// Used before a change, so that it can be erased, and by INSERT, which makes the present alternate
// the one to go back to.
void KeepAlternate() {
  plan.PrevAlternate = SetData.AltnIcao.Str();
  plan.PrevAltnLegs = plan.AltnLegs;
  plan.PrevAltnStart = SetData.DestIcao;
}

void BringAlternateBack() {
  SetAlternate(FindAirport(plan.PrevAlternate));
  SetData.AltnIcao = plan.PrevAlternate;
  // The kept legs start at the destination of that time, so they come back only while it is still
  // the same.
  if (plan.PrevAltnStart == SetData.DestIcao) plan.AltnLegs = plan.PrevAltnLegs;
}

void Choose(int airport) {
  // Must come first: afterwards the old alternate would be gone.
  KeepAlternate();
  SetAlternate(airport);
}

// An empty entry deletes the alternate as a change that can be erased.
void EnterAlternate() {
  const std::string entry = TakeEntry(), icao = ExtractSlash(entry, 1);
  // Airport 0 has three meanings, told apart below: an empty entry deletes, "CLR" deletes without
  // keeping the alternate first, and an ident that is not found is refused.
  const int airport = icao == "CLR" ? 0 : FindAirport(icao);
  if (entry.empty() || airport != 0) return Choose(airport);
  if (icao != "CLR") return Refuse();
  SetAlternate(0);
  SetData.AltnText = "----";
}

}  // namespace

bool AlternatesKeys(int key) {
  if (key == L1 || key == L5) {
    EnterAlternate();
  } else if (key >= L2 && key <= L4) {
    // L2 to L4 take elements 1 to 3 of the list; a 0 there is a line without an airport.
    if (const int airport = plan.Alternates[static_cast<size_t>(key - 1)]; airport != 0) Choose(airport);
  } else if (key == L6) {
    // Erases while a change is pending, otherwise leaves the page.
    AlternatePending() ? BringAlternateBack() : ShowPage("LEGS");
  } else if (key == R6 && AlternatePending()) {
    KeepAlternate();
  }
  return true;
}

bool AlternateRouteKeys(int key) {
  if (key == R6) {
    // Only R6 takes the proposed legs over; L6 goes back to INIT without them.
    plan.AltnLegs = routes.ProposedAltnLegs;
    predictions.PredictionsDue = true;
  }
  if (key == L6 || key == R6) ShowPage("INIT");
  return true;
}

bool AlternateDestKeys(int key) {
  if (key == L5) {
    side.ScratchText = Trim(ShownText(&ScreenFields::tl, 1));
    ShowPage("ROUTE");
  }
  if (key == L6) ShowPage("INDEX");
  return key == L5 || key == L6;
}
