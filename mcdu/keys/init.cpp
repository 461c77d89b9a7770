// INIT: the entries that open a flight, and IRS INIT.
#include <algorithm>
#include <string>

#include "mcdu/common/fields.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/side.h"
#include "mcdu/common/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/destination.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/plan_edits.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/scratchpad.h"
#include "mcdu/panel/state.h"
#include "mcdu/predictions/state.h"
#include "platform/clock.h"

namespace {

constexpr int kNotInDataBase = 1;                                   // message number
constexpr int16_t kCruiseLevelChanged = 9, kCostIndexChanged = 45;  // reasons for new predictions
constexpr const char *kNotAllowed = "NOT ALLOWED", *kOutOfRange = "ENTRY OUT OF RANGE";

// The pilot asks to delete the value at the key. Typed letters ask for nothing.
bool ClrKey() {
  return side.ScratchText == "CLR" && panel.LastScratchKey == kKeyClr;
}

std::string TakeEntry() {
  std::string entry;
  std::swap(entry, side.ScratchText);
  return entry;
}

// Shown by the next data cycle, in the scratchpad that the entry has left. The request to align the IRS, which stands
// there until it is done, waits its turn.
void Post(const char* message) {
  panel.MessageText = message;
  guidance.MsgCheckTime = platform::SecondsOfDay();
}

// Index in Navaids; 0: the database does not have it.
int FindAirport(const std::string& icao) {
  for (const int32_t i : lifecycle.AirportIndex)
    if (lifecycle.Navaids[i].Ident == icao) return i;
  return 0;
}

// Company routes cannot be looked up: the key only clears the route.
void CompanyRouteKey() {
  if (!ClrKey()) {
    if (!side.ScratchText.empty()) side.ScratchText = "NOT IN DATABASE";
    return;
  }
  if (flightplan.FlightLegs.Last() > 1 || flightplan.SecondaryShown) {
    FlushRoute();
  } else {
    FlushAllData(false);
  }
  side.ScratchText.clear();
  ShowPage("INIT");
}

void EnterAlternate() {
  const std::string entry = TakeEntry(), icao = ExtractSlash(entry, 1);
  const int airport = FindAirport(icao);
  SetData.AltnIndex = airport;
  SetData.AltnIcao = airport == 0 ? "----" : icao;
  if (icao == "CLR") SetData.AltnText = "----";
  if (airport != 0) ShowPage("INIT");
}

void EnterFlightNumber() {
  if (side.ScratchText.empty()) return;
  const bool deleted = ClrKey();
  const std::string entry = TakeEntry();
  SetData.FlightNumber = deleted ? "" : entry;
  SetData.RouteModified = true;
  ShowPage("INIT");
}

void EnterCostIndex() {
  const bool deleted = ClrKey();
  const std::string entry = TakeEntry();
  Assign(CduData.CostIndex, deleted ? 0 : Val(entry) + 1);  // the record holds one more, 0 is none
  if (!flightplan.SecondaryShown) {                         // the files hold the record of the aircraft's own plan
    SaveType();
    LoadType();
  }
  guidance.RecalcRequest = kCostIndexChanged;
  ShowPage("INIT");
}

// true: a level, possible or not.
bool EnterCruiseLevel(std::string text) {
  constexpr double kLowestAltitude = 1000;  // ft; a smaller number is a flight level
  if (text == "CLR") {
    SetData.CruiseAlt = 0;
    return false;
  }
  if (text.starts_with("FL")) text.erase(0, 2);
  if (Val(text) <= 0) {
    Post(kNotAllowed);
    return false;
  }
  double altitude = RoundEven(Val(text));
  if (altitude < kLowestAltitude) altitude *= 100;
  const bool possible = altitude <= lifecycle.MaxCrzAlt;
  SetData.CruiseAlt = possible ? Whole<int32_t>(altitude) : 0;
  if (!possible) Post(kOutOfRange);
  return true;
}

void EnterCruise() {
  constexpr double kNotEntered = 999, kHighestTemp = -20;  // deg C
  const std::string entry = TakeEntry(), temperature = ExtractSlash(entry, 2);
  const bool newLevel = EnterCruiseLevel(ExtractSlash(entry, 1));
  if (!temperature.empty()) {
    pages.CrzTemp = Val(temperature);
    if (pages.CrzTemp > kHighestTemp) Post(kOutOfRange);
  } else if (newLevel) {
    pages.CrzTemp = kNotEntered;  // the page puts the standard temperature of the level there
  }
  guidance.RecalcRequest = kCruiseLevelChanged;
  ShowPage("INIT");
}

void TakeOrigin(const NavaidRec& airport) {
  BeginFlight();
  predictions.PrevRunDist = 0;
  SetData.OrigIcao = airport.Ident.Trim();
  SetData.OrigLat = airport.Lat;
  SetData.OrigLon = airport.Lon;
  SetData.OrigElevation = airport.Elevation < 0 ? 1.0 : airport.Elevation;
}

void TakeDestination(int airport) {
  predictions.PrevRunDist = 0;
  SetDest(airport);
}

// Both may be empty. An airport that the database does not have changes nothing: a mistyped one must not end the
// flight.
void EnterAirports(const std::string& origin, const std::string& destination) {
  const int from = FindAirport(origin), to = FindAirport(destination);
  side.ScratchText.clear();
  const bool refused = !origin.empty() && from == 0;
  if (from != 0) TakeOrigin(NavaidRec(lifecycle.Navaids[from]));
  if (to != 0 && !(refused && IdentSet(SetData.OrigIcao))) TakeDestination(to);
  if (refused || (!destination.empty() && to == 0)) AddMsg(kNotInDataBase, 1);
  ShowPage("INIT");
}

// An entry of another length, or none, asks for the destination.
void CopyDestination() {
  if (IdentSet(SetData.DestIcao)) {
    side.ScratchText = SetData.DestIcao.Str();
  } else {
    AddMsg(kNotInDataBase, 1);
  }
  ShowPage("INIT");
}

// FROM/TO: "EDDF", "/EDDM", "EDDF/EDDM" or "EDDFEDDM".
void FromToKey() {
  constexpr size_t kIcao = 4;
  const std::string entry = side.ScratchText;
  const bool originSet = IdentSet(SetData.OrigIcao), destinationSet = IdentSet(SetData.DestIcao);
  if (ClrKey()) {
    BeginFlight();
    ShowPage("INIT");
  } else if (entry.size() == kIcao) {
    const bool isDestination = originSet && !destinationSet;
    EnterAirports(isDestination ? "" : entry, isDestination ? entry : "");
  } else if (entry.size() == kIcao + 1 && entry.front() == '/') {
    EnterAirports("", entry.substr(1));
  } else if (entry.size() == 2 * kIcao || entry.size() == 2 * kIcao + 1) {
    const std::string origin = entry.substr(0, kIcao);
    const bool sameOrigin = entry.size() > 2 * kIcao && SetData.OrigIcao == origin;
    EnterAirports(sameOrigin ? "" : origin, entry.substr(entry.size() - kIcao));
  } else {
    CopyDestination();
  }
}

void AlignIrs() {
  if (pages.IrsAligned) return ShowPage("IRSINIT");
  pages.IrsAligned = true;
  side.ScratchText.clear();
  Post("&amNAV ACCUR UPGRAD");
}

void EnterTropopause() {
  constexpr double kLowest = 25000, kHighest = 65000;  // ft
  const double altitude = Val(side.ScratchText);
  if (altitude <= kLowest || altitude >= kHighest) {
    side.ScratchText = kNotAllowed;
    return;
  }
  pages.TropoAlt = Whole<int32_t>(altitude);
  side.ScratchText.clear();
}

}  // namespace

bool InitKeys(int key) {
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
