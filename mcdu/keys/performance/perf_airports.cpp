// The keys of PERF TAKE OFF, APPR and GO AROUND.
#include <algorithm>
#include <cmath>
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/guidance/vertical/takeoff_trim.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/performance/perf.h"
#include "mcdu/keys/type_entry.h"
#include "mcdu/pages/performance/perf.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// Reads up to the first character that is no number, so "1800/3300" gives 1800. The entry stays in
// the scratchpad.
double Entered() {
  return Val(side.ScratchText);
}

double BehindSlash() {
  return Val(ExtractSlash(side.ScratchText, 2));
}

// Without an entry the key offers the computed speed; a second press then confirms it.
bool TakeOffSpeedKey(int16_t& speed, int computed) {
  constexpr double kSlowest = 100;  // kt
  if (side.ScratchText.empty()) {
    // The offer is only text in the scratchpad; nothing is stored until the next press reads it as
    // an entry.
    side.ScratchText = NumText(std::abs(computed));
    return true;
  }
  // An entered speed is stored negative, 145 as -145, which TakeOffSpeedsConfirmed relies on. 100
  // itself is refused, and 0, as from CLR, removes the speed.
  return (Entered() == 0 || Entered() > kSlowest) && EnterTypeValue(speed, -Entered());
}

// "5" and "60" are 5000 ft and FL60.
double EnteredTransition() {
  constexpr double kMostThousands = 30;
  // The limit belongs to the thousands: 30 is 30000 ft, while 31 is read by FeetOf.
  return Entered() <= kMostThousands ? Entered() * 1000 : FeetOf(Entered());
}

// An entry that reads as 0, such as CLR, brings back the altitude of the origin.
bool EnterTransitionAltitude() {
  const double altitude = RoundEven(EnteredTransition());
  return EnterTypeValue(SetData.TransAlt, altitude != 0 ? altitude : flight.OriginTransAlt);
}

// Works like the transition altitude, but falls back on the level of the destination.
bool EnterTransitionLevel() {
  const double level = RoundEven(EnteredTransition());
  return EnterTypeValue(CduData.ApprTransLvl, level != 0 ? level : flight.DestTransLevel);
}

// "thrust reduction/acceleration" or one of them, as altitudes. The thrust is never reduced above the acceleration.
bool EnterHeights(double elevation) {
  constexpr double kLowestReduction = 500;  // ft
  // Altitudes are typed but heights are stored: at an elevation of 300, "1800/3300" gives 1500 and
  // 3000. The locals start with the stored heights, so "/3300" changes only the acceleration.
  const bool reductionGiven = Entered() != 0;
  const bool accelerationGiven = reductionGiven ? Contains(side.ScratchText, "/") : side.ScratchText.starts_with('/');
  int16_t reduction = CduData.ThrRedAlt;
  int32_t acceleration = CduData.AccAlt;
  if (reductionGiven && !Assign(reduction, Entered() - elevation)) return false;
  if (accelerationGiven) {
    if (!Assign(acceleration, BehindSlash() - elevation)) return false;
    // The lower height wins: at an elevation of 300, "3300/1800" gives 1500 for both.
    if (!Assign(reduction, std::min<int32_t>(reduction, acceleration))) return false;
  } else if (reductionGiven) {
    if (reduction < kLowestReduction) reduction = kUsualHeight;
    // A reduction typed alone lifts the acceleration where needed: 2000 over a stored 1500 makes
    // both 2000.
    acceleration = std::max<int32_t>(acceleration, reduction);
  } else {
    // Neither was given, as with CLR, so both go back to their defaults.
    reduction = kUsualHeight;
    acceleration = settings.DefAccAlt;
  }
  // Stored only now, when both have fitted, so a refused entry changes neither.
  CduData.ThrRedAlt = reduction;
  return EnterTypeValue(CduData.AccAlt, acceleration);
}

// The usual value is a height already, so the elevation is taken off a typed altitude only.
bool EnterEngineOutHeight(double elevation) {
  return EnterTypeValue(CduData.AccAlt1Eng, Entered() == 0 ? kUsualHeight : Entered() - elevation);
}

// The entry is taken only after it has fitted; a refused one stays in the scratchpad.
bool EnterShift() {
  if (side.ScratchText.empty() || !Assign(entries.ToShift, Entered())) return false;
  TakeEntry();
  return true;
}

bool TakeOffSpeedsConfirmed() {
  constexpr int kSlowest = 80;  // kt
  // Entered speeds are negative, so the largest tells about all three: -140, -145 and -150 pass,
  // but a single 0 or computed positive one does not.
  return std::max({CduData.V1Entry, CduData.VrEntry, CduData.V2Entry}) < -kSlowest;
}

// "2/1.5UP", "2" or "/1.5UP". Flaps with which no take-off is made empty the line.
void EnterFlapsAndTrim() {
  constexpr double kMostFlaps = 3;
  const bool deleted = ClrKey() || side.ScratchText.empty();
  const std::string entry = TakeEntry(), before = entries.FlapsThs;
  std::string& text = entries.FlapsThs;
  // After "2/0.5DN", "/1.5UP" gives "2/1.5UP", while a plain "2" replaces the whole line and drops
  // the trim.
  text = entry.starts_with('/') ? ExtractSlash(before, 1) + "/" + ExtractSlash(entry, 2) : entry;
  // Val takes the leading number, so "1+F" counts as 1. CLR reads as 0 and empties the line.
  if (Val(text) == 0 || Val(text) > kMostFlaps) text.clear();
  // Uses the typed entry and not the joined text, so a trim that was only kept is not written
  // again.
  if (settings.WriteTrim && TrimWord(entry) != 0) WriteOffsetI(offset::kElevatorTrim, TrimWord(entry));
  KeepTypeRecord();
  // The speeds were confirmed for the earlier flaps, so a change asks for a check; a first entry
  // or a deletion does not.
  if (!deleted && !Trim(before).empty() && TakeOffSpeedsConfirmed()) Refuse("CHECK TAKEOFF DATA");
}

// Both limits are allowed. A deletion skips the range test and is passed on as an entry of 0.
bool EnterFlexTemperature() {
  constexpr double kLowest = 10, kHighest = 70;  // deg C
  const bool deleted = side.ScratchText.empty() || side.ScratchText == "CLR";
  return (deleted || (Entered() >= kLowest && Entered() <= kHighest)) && EnterTypeValue(CduData.FlexTemp, Entered());
}

// Inches of mercury, hectopascals or hundredths of an inch, told apart by their size.
bool EnterQnh() {
  constexpr double kLeastHectopascals = 50, kMostHectopascals = 1700;
  const double qnh = Entered();
  // Everything is stored in inches: 29.92 stays, 1013 becomes about 29.91, and 2992 is divided by
  // 100.
  const double perInch = qnh < kLeastHectopascals ? 1 : qnh <= kMostHectopascals ? kHectopascalsPerInch : 100;
  return EnterTypeValue(CduData.ApprQnh, qnh / perInch);
}

bool EnterTemperature() {
  const bool deleted = ClrKey() || side.ScratchText.empty();
  // The stored value is the temperature plus kApprTempOffset, so minus the offset marks that there
  // is none.
  return EnterTypeValue(CduData.ApprTemp, deleted ? -kApprTempOffset : Entered() + kApprTempOffset);
}

bool EnterWind() {
  int16_t direction = 0, speed = 0;
  if (!Assign(direction, Entered()) || !Assign(speed, BehindSlash())) return false;
  // A direction without a speed gets a mark of its own, as 0 for both is what CLR leaves.
  if (speed == 0 && side.ScratchText != "CLR") speed = kDirectionOnly;
  CduData.LdgWindDir = direction;
  return EnterTypeValue(CduData.LdgWindSpeed, speed);
}

bool EnterApproachSpeed() {
  constexpr double kSlowest = 90;  // kt; less asks for the computed speed
  // Typed speeds are stored negative and never below VLS: with a VLS of 130, "120" becomes -130
  // and "135" becomes -135.
  return EnterTypeValue(CduData.VappEntry, Entered() > kSlowest ? -std::max(Entered(), aircraftType.VlsLanding) : 0);
}

// MDA and DH share one field and the sign tells them apart, so each replaces the other. An entry
// above the limit is cut to it: 15000 at R2 is stored as -12000.
bool EnterMinimum(int sign, double highest) {
  return EnterTypeValue(CduData.DhMda, sign * std::min(std::abs(Entered()), highest));
}

bool ChooseLandingFlaps(const char* configuration) {
  CduData.LdgConf = configuration;
  // Only a positive speed is dropped with the change of flaps; a typed one is negative and stays.
  if (CduData.VappEntry > 0) CduData.VappEntry = 0;
  KeepTypeRecord();
  return true;
}

}  // namespace

bool PerfTakeOffKeys(int key) {
  if (side.ShowSecondary && (key == R2 || key == R3)) return false;  // they are entered for the flight under way
  switch (key) {
    case L1:
      return TakeOffSpeedKey(CduData.V1Entry, aircraftType.V1Speed);
    case L2:
      return TakeOffSpeedKey(CduData.VrEntry, aircraftType.VrSpeed);
    case L3:
      return TakeOffSpeedKey(CduData.V2Entry, aircraftType.V2Speed);
    case L4:
      return EnterTransitionAltitude();
    case L5:
      return EnterHeights(SetData.OrigElevation);
    case R1:
      return false;
    case R2:
      return EnterShift();
    case R3:
      EnterFlapsAndTrim();
      return true;
    case R4:
      return EnterFlexTemperature();
    case R5:
      return EnterEngineOutHeight(SetData.OrigElevation);
  }
  return true;
}

// Keys without a case count as allowed and do nothing. R4 and R5 choose the flaps without looking
// at the scratchpad.
bool PerfApproachKeys(int key) {
  constexpr double kHighestMda = 12000, kHighestDh = 2000;  // ft
  switch (key) {
    case L1:
      return EnterQnh();
    case L2:
      return EnterTemperature();
    case L3:
      return EnterWind();
    case L4:
      return EnterTransitionLevel();
    case L5:
      return EnterApproachSpeed();
    case R2:
      return EnterMinimum(-1, kHighestMda);
    case R3:
      return EnterMinimum(1, kHighestDh);
    case R4:
      return ChooseLandingFlaps("3");
    case R5:
      return ChooseLandingFlaps("4");
  }
  return true;
}

// The heights are the same stored ones as on TAKE OFF, only reckoned from the destination's
// elevation, so an entry here replaces the one made there.
bool PerfGoAroundKeys(int key) {
  if (key == L5) return EnterHeights(SetData.DestElevation);
  if (key == R5) return EnterEngineOutHeight(SetData.DestElevation);
  return true;
}
