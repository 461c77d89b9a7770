// INIT: the entries that open a flight, and IRS INIT.
#include <algorithm>
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/keys/altitude_entry.h"
#include "mcdu/keys/copied_entry.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/setup/modRoute.h"
#include "mcdu/setup/route_finder.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/setup/setup_turn.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int16_t kCostIndexChanged = 45;  // reason for new predictions

void ClearRoute() {
  side.ScratchText.clear();
  routes.AutoRouteStatus.clear();
  if (plan.FlightLegs.Last() > 1 || plan.SecondaryShown) {
    FlushRoute();
  } else {
    FlushAllData(false);
  }
  ShowIfStillOnDisplay("INIT");
}

// The aircraft flies to more than the destination from the origin.
bool RouteIsFlown() {
  const auto isFix = [](const LegRec& leg) {
    return !IsDiscontinuity(leg) && !(leg.Code & (kDestinationBits | kLegAltitude));
  };
  return PlanIsFlown() &&
         (plan.FlightLegs[0].Ident != SetData.OrigIcao.Trim() || std::ranges::any_of(plan.FlightLegs, isFix));
}

// Without an entry the key copies the route's name, searches a route or lists the saved ones: the first that it can. In
// flight a search would lead the aircraft back to the origin.
void OfferRoute() {
  const std::string name = SetData.CoRouteName.Str();
  const bool named = !name.empty() && name.front() != kBox;
  if (RouteIsFlown()) {
    named ? CopyEntry(name) : Refuse();
  } else if (named && !Contains(name, kFoundRouteMark)) {
    if (static_cast<unsigned char>(name.front()) >= 'A') CopyEntry(name);
  } else if (BothAirportsSet()) {
    BeginFlightAfterLast();
    AutoRoute(SetData.OrigIcao.Str(), SetData.DestIcao.Str(), RouteUse::plan);
    predictions.PredictionsDue = true;
  } else if (named && name.front() != '<' && name.front() != '-') {
    CopyEntry(name);
    ShowPage("INIT");
  } else {
    ShowSavedRoutes("INIT");
  }
}

void EnterRouteName() {
  if (CheckCoRouteFile()) return;
  if (side.ScratchText.size() < kShortestRouteName) return ShowSavedRoutes("INIT");
  const bool shown = SetData.CoRouteName == side.ScratchText;
  if (shown && !FlightIsOver()) {  // the pilot confirms it
    side.ScratchText.clear();
    SetData.RouteModified = true;
  } else if ((!shown && RenameRoute(ShownText(&ScreenFields::tl, 2))) || LoadRouteByName(side.ScratchText)) {
    ShowPage("INIT");
  }
}

void CompanyRouteKey() {
  if (ClrKey()) return ClearRoute();
  const SetupTurn turn;
  if (!turn) return;
  routes.AutoRouteStatus.clear();  // or a search that has found no airport would hide the name for good
  side.ScratchText.empty() ? OfferRoute() : EnterRouteName();
}

void EnterAlternate() {
  const std::string entry = TakeEntry(), icao = ExtractSlash(entry, 1);
  const int airport = FindAirport(icao);
  if (airport == 0 && !entry.empty() && icao != "CLR") return Refuse();
  SetAlternate(airport);
  plan.PrevAlternate.clear();  // or ALTERN would offer to erase this
  if (icao == "CLR") SetData.AltnText = "----";
  if (airport == 0) return;
  routes.ProposedAltnLegs.Clear();
  const bool secondary = plan.SecondaryShown;
  AutoRoute(SetData.DestIcao.Str(), SetData.AltnIcao.Str(), RouteUse::alternate);
  if (plan.SecondaryShown == secondary) ShowInPlaceOf("INIT", "ALTNIN");
}

void EnterFlightNumber() {
  if (side.ScratchText.empty()) return;
  SetData.FlightNumber = TakeValue();
  SetData.RouteModified = true;
  ShowPage("INIT");
}

void EnterCostIndex() {
  if (side.ScratchText.empty()) return;
  const bool deleted = ClrKey();
  const std::string entry = TakeEntry();
  Assign(CduData.CostIndex, deleted ? 0 : Val(entry) + 1);  // the record holds one more, 0 is none
  if (!plan.SecondaryShown) KeepTypeRecord();               // the files hold the record of the aircraft's own plan
  predictions.RecalcRequest = kCostIndexChanged;
  ShowPage("INIT");
}

void EnterCruise() {
  constexpr double kHighestTemp = -20;  // deg C
  const std::string entry = TakeEntry(), level = ExtractSlash(entry, 1), temperature = ExtractSlash(entry, 2);
  const bool temperatureAlone = level.empty() && !temperature.empty();
  if (!temperatureAlone && !EnterCruiseLevel(level)) return ShowPage("INIT");
  if (!temperature.empty()) {
    entries.CrzTemp = Val(temperature);
    if (entries.CrzTemp > kHighestTemp) Refuse(kOutOfRange);
  } else if (SetData.CruiseAlt != 0) {
    entries.CrzTemp = kNoCruiseTemp;  // the page puts the standard temperature of the level there
  }
  ShowPage("INIT");
}

void TakeOrigin(const NavaidRec& airport) {
  BeginFlight();
  predictions.PrevRunDist = 0;
  SetOriginFrom(airport);
}

void TakeDestination(int airport) {
  BeginFlightAfterLast();
  predictions.PrevRunDist = 0;
  SetDest(airport);
}

// Both may be empty. An airport that the database does not have changes nothing, and in flight neither does the other
// one of its pair: a mistyped one must not end the flight.
void EnterAirports(const std::string& origin, const std::string& destination) {
  const int from = FindAirport(origin), to = FindAirport(destination);
  side.ScratchText.clear();
  const bool originUnknown = !origin.empty() && from == 0;
  const bool anyUnknown = originUnknown || (!destination.empty() && to == 0);
  if (!anyUnknown || !InFlight()) {
    if (from != 0) TakeOrigin(NavaidRec(navdata.Navaids[from]));
    if (to != 0 && !(originUnknown && IdentSet(SetData.OrigIcao))) TakeDestination(to);
  }
  if (anyUnknown) AddMsg(msg::kNotInDataBase, 1);
  ShowPage("INIT");
}

// An entry of another length, or none, asks for the destination.
void CopyDestination() {
  if (IdentSet(SetData.DestIcao)) {
    CopyEntry(SetData.DestIcao.Str());
  } else {
    AddMsg(msg::kNotInDataBase, 1);
  }
  ShowPage("INIT");
}

// FROM/TO: "EDDF", "/EDDM", "EDDF/EDDM" or "EDDFEDDM".
void FromToKey() {
  const std::string entry = side.ScratchText;
  const bool originSet = IdentSet(SetData.OrigIcao), destinationSet = IdentSet(SetData.DestIcao);
  if (ClrKey()) {
    side.ScratchText.clear();
    BeginFlight();
    ShowPage("INIT");
  } else if (entry.size() == kIcaoLength) {
    const bool isDestination = originSet && !destinationSet;
    EnterAirports(isDestination ? "" : entry, isDestination ? entry : "");
  } else if (entry.size() == kIcaoLength + 1 && entry.front() == '/') {
    EnterAirports("", entry.substr(1));
  } else if (entry.size() == 2 * kIcaoLength || entry.size() == 2 * kIcaoLength + 1) {
    const std::string origin = entry.substr(0, kIcaoLength);
    const bool sameOrigin = entry.size() > 2 * kIcaoLength && SetData.OrigIcao == origin;
    EnterAirports(sameOrigin ? "" : origin, entry.substr(entry.size() - kIcaoLength));
  } else {
    CopyDestination();
  }
}

void AlignIrs() {
  if (flight.IrsAligned || plan.SecondaryShown) return ShowPage("IRSINIT");
  flight.IrsAligned = true;
  side.ScratchText.clear();
  Post("&amNAV ACCUR UPGRAD");
}

void EnterTropopause() {
  constexpr double kLowest = 25000, kHighest = 65000;  // ft
  const double altitude = Val(side.ScratchText);
  if (altitude <= kLowest || altitude >= kHighest) {
    Refuse();
    return;
  }
  entries.TropoAlt = Whole<int32_t>(altitude);
  side.ScratchText.clear();
}

}  // namespace

bool InitKeys(int key) {
  if (TakeCopyBack(key)) return true;
  switch (key) {
    case L1:
      CompanyRouteKey();
      break;
    case L2:
      EnterAlternate();
      break;
    case L3:
      EnterFlightNumber();
      break;
    case L5:
      EnterCostIndex();
      break;
    case L6:
      EnterCruise();
      break;
    case R1:
      FromToKey();
      break;
    case R3:
      AlignIrs();
      break;
    case R5:
      if (!side.ShowSecondary) ShowPage("WIND");
      break;
    case R6:
      EnterTropopause();
      break;
  }
  return true;
}

bool IrsInitKeys(int key) {
  if (key == L6) ShowPage("INIT");
  return true;
}
