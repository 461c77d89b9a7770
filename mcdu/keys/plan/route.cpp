// ROUTE: airports, flight number and company route on its first page. The page has no text of its own: a key that
// copies a line copies what the page before has left there.
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/keys/copied_entry.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/keys/plan/route_rows.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/routes/airway_choices.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// Shared by a new origin and a new destination. It runs before the airport is set, so that
// SetOriginFrom and SetDestinationFrom start from an empty plan.
void ForgetRoute() {
  if (!plan.SecondaryShown) exec(Exec::confirm);  // ERASE must not bring the old plan back
  predictions.PrevRunDist = 0;
  plan.FlightLegs.Clear();
  plan.RouteExtra.Clear();
  SetData.CoRouteName = "";
  SetData.SidName = "";
}

void TakeOrigin(const NavaidRec& airport) {
  ForgetRoute();
  SetData.SidTrans = "";
  SetData.OrigRwy = "";
  SetOriginFrom(airport);
}

void TakeDestination(const NavaidRec& airport) {
  ForgetRoute();
  SetData.StarName = SetData.StarTrans = "";
  SetData.DestRwy = "";
  SetDestinationFrom(airport);
}

// An entry of another length than an airport's asks for the present one. As on INIT, a mistyped airport leaves the
// plan alone.
void EnterAirport(const Text<4>& present, void (*take)(const NavaidRec&)) {
  // Cleared before the entry is judged, so even a mistyped airport keeps R6 from loading until the
  // route is activated again.
  SetData.RouteActivated = false;
  const std::string entry = TakeEntry();
  const bool isIdent = entry.size() == kIcaoLength;
  if (const int found = isIdent ? FindFirstRecord(entry) : 0) {
    // A copy, so that take has the record whatever BeginFlightAfterLast does to the list.
    const NavaidRec airport = navdata.Navaids[found];
    BeginFlightAfterLast();
    take(airport);
  } else if (!isIdent && IdentSet(present)) {
    CopyEntry(present.Str());
  } else {
    // Reached by an ident that is not found, and by an entry of another length while no airport is
    // set.
    AddMsg(msg::kNotInDataBase, 1);
  }
}

void AirportKey(int key) {
  if (side.ScratchText.empty()) {
    CopyEntry(ShownText(key == L1 ? &ScreenFields::tl : &ScreenFields::tr, 1));
  } else if (key == L1) {
    EnterAirport(SetData.OrigIcao, TakeOrigin);
  } else {
    EnterAirport(SetData.DestIcao, TakeDestination);
  }
  ShowPage("ROUTE");
}

void EnterFlightNumber() {
  if (side.ScratchText.empty()) return;
  SetData.FlightNumber = TakeEntry();
  SetData.RouteModified = true;
  ShowPage("ROUTE");
}

void Save(const std::string& name) {
  // Marked even when there is no name to save under; LoadKey then goes to PERF.
  SetData.RouteModified = true;
  if (!name.empty()) SaveRouteAs(name);
}

// The order of the tests counts. An empty scratchpad copies a name on the line, but with nothing
// there or "< SEL" it goes on to the length test and the saved routes. CLR is caught before that
// test, which could take it for a name too short.
void CompanyRouteKey() {
  const std::string shown = ShownText(&ScreenFields::tl, 2);
  if (side.ScratchText.empty() && !shown.empty() && shown != "< SEL") {
    side.ScratchText = shown;
  } else if (ClrKey()) {
    side.ScratchText.clear();
    BeginFlight(false);
  } else if (side.ScratchText.size() < kShortestRouteName) {
    return ShowSavedRoutes("ROUTE");
  } else if (side.ScratchText == shown) {
    // Typing the name that is already shown saves the route under it.
    side.ScratchText.clear();
    // RenameRoute has the first try at a new name; if it declines, the entry is taken as the name
    // of a route to load.
    Save(SetData.CoRouteName.Str());
  } else if (!RenameRoute(shown)) {
    LoadRouteByName(side.ScratchText, TextRoute::airportsOnly);
  }
  ShowIfStillOnDisplay("ROUTE");
}

void Load() {
  // While this mark stands, the next R6 goes to PERF instead of loading again.
  SetData.RouteModified = true;
  if (SetData.CoRouteName.Blank()) {
    SetData.CoRouteName = NameOfAirports();
    return ShowPage("ROUTE");
  }
  ShowPage(LoadNamedRoute() == Loaded::planFile ? "INIT" : "ROUTE");
}

void LoadKey() {
  // A modified route comes first, even if it is activated too. One that is neither is answered as
  // not found.
  if (SetData.RouteModified) return ShowPage("PERF");
  if (SetData.RouteActivated) return Load();
  AnswerRouteNotFound();
  ShowPage("ROUTE");
}

void FirstPageKey(int key) {
  switch (key) {
    case L1:
    case R1:
      return AirportKey(key);
    case L2:
      return CompanyRouteKey();
    case L6:
      return ShowPage("INDEX");
    case R2:
      return EnterFlightNumber();
    case R5:
      // Without airway data R5 saves under the name from NameOfAirports; with it, the key belongs
      // to a route row and does not get here.
      Save(NameOfAirports());
      return ShowIfStillOnDisplay("ROUTE");
    case R6:
      return LoadKey();
  }
}

}  // namespace

bool RouteKeys(int key) {
  RemovePublishedAirways();
  // A route row that goes direct turns this on just around its own lookup, so each key starts with
  // it off.
  plan.AutoPickNearest = false;
  const bool rowOfFirstPage = navdata.AirwaysPresent && (key == L4 || key == L5 || key == R4 || key == R5);
  if (side.RoutePage > 1 || rowOfFirstPage) {
    // TakeCopyBack sees the key first; what it takes does not reach FirstPageKey.
    RouteRowKey(key);
  } else if (!TakeCopyBack(key)) {
    FirstPageKey(key);
  }
  return true;
}
