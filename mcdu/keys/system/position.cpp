// POS with the unit's time of day, and the pages that move the aircraft: SET SIM POSITION, SELECT RUNWAY and SET NEW
// LOCATION.
#include "mcdu/setup/position.h"

#include <cmath>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "mcdu/common/magvar.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/runway_ends.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/keys/altitude_entry.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/loop.h"

namespace {

constexpr size_t kRunwayBoxes = 3, kGateBoxes = 4;

// The time of day

// Seconds from "7", "12", "930", "1234", "1234.5" or "123456"; any other length is midnight. None: it is too late.
std::optional<double> EnteredTime(const std::string& entry) {
  constexpr double kLatest = 2359, kLargest = 999999;
  // Splits hours from minutes, and a fraction of a minute survives: 1234.5 gives 12 hours and 34.5
  // minutes, 43200 + 2070 = 45270.
  const auto seconds = [](double hhmm) {
    const double hours = std::floor(hhmm / 100);
    return hours * 3600 + (hhmm - 100 * hours) * 60;
  };
  const double number = Val(entry);
  // Written as a negated comparison so that a NaN would be refused as well.
  if (!(std::abs(number) <= kLargest)) return std::nullopt;
  if (Contains(entry, ".") || entry.size() <= 4) {
    // One or two digits without a point are whole hours: "7" becomes 700, which is 25200 seconds.
    const double hhmm = entry.size() <= 2 && !Contains(entry, ".") ? number * 100 : number;
    return hhmm > kLatest ? std::nullopt : std::optional(seconds(hhmm));
  }
  if (entry.size() != 6) return 0;
  // The last two of six digits are seconds: 123456 splits into 1234 and 56, giving 45240 + 56 =
  // 45296.
  const double hhmm = std::floor(number / 100);
  return seconds(hhmm) + number - 100 * hhmm;
}

void EnterGmt(const std::string& entry) {
  BackToPrimaryPlan();
  int32_t clock = 0;
  fsReadTime(clock);
  // The low byte holds the hours and the next one the minutes: 0x1E0C is 12:30, or 45000 seconds.
  const double simulatorTime = (clock & 0xFF) * 3600 + (clock >> 8 & 0xFF) * 60;
  const bool deleted = entry == "CLR";
  const std::optional<double> time = deleted ? simulatorTime : EnteredTime(entry);
  if (!time) return;
  // The unit's clock is kept as a distance from the simulator's: 1234 entered at 12:00 gives 45240
  // - 43200 = 2040. CLR takes the simulator's own time, so the offset becomes 0.
  SetData.ClockOffset = *time - simulatorTime;
  aircraft.SimTime = *time;
  if (deleted) return;
  LoadType();
  SaveType();
  predictions.PredictionsDue = true;
}

// The target

void BeginTarget() {
  // The target starts without a place but with the aircraft's present speed, altitude and heading,
  // so a pilot who enters only some of the fields keeps the present values in the others.
  LegRec& target = placement.QsetTarget;
  target.Lat = kNoLatitude;
  target.Lon = kNoLongitude;
  target.Ident = kNoAirport;
  Assign(target.Speed, aircraft.AcIAS);
  Assign(target.AltCstr, aircraft.AcAlt);
  target.Heading = aircraft.AcMagHdg;
  pages.SetPosRunway = Boxes(kRunwayBoxes);
  pages.SetPosGate = Boxes(kGateBoxes);
}

// Near the ground only airports are searched for, and EnterPlace then takes the altitude from the
// airport found.
bool AirportsOnly() {
  return aircraft.AcRadarAlt < kAirportsOnlyHeight;
}

// Gives the target the ident and position of the nearest place of that name. None: the target stays.
std::optional<NavaidRec> AimAt(const std::string& name) {
  side.ScratchText.clear();
  platform::RunPending();
  FindNavs(name, AirportsOnly() ? 0 : 1, AirportsOnly() ? "ICA" : "", 0);
  if (plan.FoundNavs.Empty()) return std::nullopt;
  // The list counts from 1. This is a reference into plan.FoundNavs, which the next search may
  // fill anew, so the caller is given a copy.
  const NavaidRec& place = plan.FoundNavs[1];
  LegRec& target = placement.QsetTarget;
  target.Ident = place.Ident.Full();
  target.Lat = place.Lat;
  target.Lon = place.Lon;
  // A runway chosen earlier belongs to the former place.
  pages.SetPosRunway = Boxes(kRunwayBoxes);
  return place;
}

void EnterPlace(const std::string& name) {
  const std::optional<NavaidRec> place = AimAt(name);
  if (place && AirportsOnly()) placement.QsetTarget.AltCstr = place->Elevation;
}

// false: the field cannot hold the number.
bool EnterNumber(int key, std::string_view entry) {
  constexpr double kLowestAltitude = 500;  // ft; below it a flight level is meant
  LegRec& target = placement.QsetTarget;
  const double number = Val(WithoutFl(entry));
  // 350 becomes 35000 ft, while 500 is taken as feet as it stands.
  if (key == L4) return Assign(target.AltCstr, number < kLowestAltitude ? number * 100 : number);
  if (key == L5) return Assign(target.Speed, number);
  return Assign(target.Heading, std::fmod(number, 360));
}

// The heading stays that of the runway which has been chosen.
void MoveToOrigin() {
  LegRec& target = placement.QsetTarget;
  // A target named RWY is used as it stands, without a search. Otherwise an airport that is found
  // also resets the altitude to its elevation and the speed to 0, since the aircraft is to stand
  // there.
  if (target.Name != "RWY") {
    if (const std::optional<NavaidRec> airport = AimAt(SetData.OrigIcao.Str())) {
      target.AltCstr = airport->Elevation;
      target.Speed = 0;
      AnnounceNewAirport();
    }
  }
  PlaceAtTarget();
}

}  // namespace

bool PosKeys(int key) {
  switch (key) {
    case L5:
      if (!side.ScratchText.empty()) EnterGmt(TakeEntry());
      ShowIfStillOnDisplay("POS");
      break;
    case L6:
      ShowPage("INDEX");
      break;
    case R5:
      BeginTarget();
      ShowPage("SETPOS");
      break;
    case R6:
      ShowPage("ROUTE");
      break;
  }
  return true;
}

bool SetPosKeys(int key) {
  const bool entered = !side.ScratchText.empty();
  switch (key) {
    case L1:
      if (entered) EnterPlace(TakeEntry());
      break;
    case L3:
      // A box as first character means that no place has been entered yet, so there are no runways
      // to list.
      if (placement.QsetTarget.Ident.First() != kBox) ShowPage("RWYSETP");
      return true;
    case L4:
    case L5:
    case R4:
      if (entered && !EnterNumber(key, TakeEntry())) return false;
      break;
    case L6:
      ShowPage("POS");
      return true;
    case R6:
      SlewToTarget();
      break;
    default:
      return true;
  }
  ShowIfStillOnDisplay("SETPOS");
  return true;
}

bool SetPosRunwayKeys(int key) {
  LegRec& target = placement.QsetTarget;
  const std::vector<RunwayEnd> ends = RunwayEnds(target.Ident.Trim());
  // Keys count from 1 at L1, so comparing the key with the number of ends is the bounds check for
  // the index: with two ends, only L1 and L2 choose.
  if (IsLineKey(key) && key <= std::ssize(ends)) pages.SetPosRunway = ends[static_cast<size_t>(key - L1)].Designator;
  // The lookup goes by the stored designator, not by the key. A key without a runway applies the
  // earlier choice again, and a designator that is not found leaves the target alone.
  if (const std::optional<RunwayEnd> end = FindRunwayEnd(target.Ident.Trim(), pages.SetPosRunway)) {
    target.Lat = end->Lat;
    target.Lon = end->Lon;
    target.Heading = end->Course + GetMagVar(end->Lat, end->Lon);
    target.AltCstr = end->Elevation;
  }
  ShowPage("SETPOS");
  return true;
}

bool SetPositionQuestionKeys(int key) {
  const bool answered = key == L1 || key == R1;
  // An answer takes the return page and clears it in one step, so the next question does not
  // inherit it. Any other key only reads it, and the question stays open.
  const std::string returnPage = answered ? std::exchange(pages.QsetReturnPage, "") : pages.QsetReturnPage;
  if (!returnPage.empty()) ShowPage(returnPage);
  if (key == L1) MoveToOrigin();
  if (!answered) return true;
  // The return page was already shown before the move; it is drawn again afterwards with the new
  // position, unless another page has been chosen meanwhile.
  returnPage.empty() ? ShowInPlaceOf("QSETPOS", "ROUTE") : ShowIfStillOnDisplay(returnPage);
  return true;
}
