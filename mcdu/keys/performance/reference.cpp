// The keys of TAKEOFF REF and APPROACH REF.
#include <algorithm>
#include <cmath>
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/weights.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/keys/type_entry.h"
#include "mcdu/pages/performance/perf.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// A speed that the pilot types is stored negative, so 140 becomes -140; zero, a negative number or
// text without a value becomes 0. An empty scratchpad stores nothing: the speed is copied there
// without its sign, ready to be changed.
bool SpeedKey(int16_t& speed) {
  if (!side.ScratchText.empty()) return EnterTypeValue(speed, -std::max(Val(side.ScratchText), 0.0));
  side.ScratchText = NumText(std::abs(speed));
  return true;
}

// Without an entry the simulator's weight counts. An aircraft no heavier than its fuel is refused: the speeds would be
// those of the lightest one.
bool EnterGrossWeight() {
  // As with the fuel entry in tanks.cpp, a number below this is meant in thousands: 140 counts as
  // 140000.
  constexpr double kLeast = 1000;
  if (side.ScratchText.empty() || ClrKey()) return EnterTypeValue(CduData.ZeroFuelWeight, 0);
  const double weight = EnteredWeight(Val(side.ScratchText), kLeast);
  // The fuel is compared before anything is stored, so a weight that is too low leaves both values
  // alone. With 30000 of fuel, 140000 gives a zero fuel weight of 110000, while 30000 itself is
  // refused.
  return weight > aircraft.FuelOnBoard && Assign(SetData.GrossWeight, weight) &&
         EnterTypeValue(CduData.ZeroFuelWeight, SetData.GrossWeight - aircraft.FuelOnBoard);
}

// The speeds are worked out once more when the data cycle has taken the weight over.
bool EnterTakeoffWeight() {
  // Read before the entry is taken, which may empty the scratchpad. "CLR" counts as given too, so
  // the speeds follow a cleared weight as well.
  const bool given = !side.ScratchText.empty();
  if (!EnterGrossWeight()) return false;
  if (!given) return true;
  // The weight shows before the wait; ReferenceKeys shows the page again afterwards, with the new
  // speeds.
  ShowIfStillOnDisplay("TAKEOFF");
  Sleep(1);
  WithOwnPlan(KeepTypeRecord);
  return true;
}

void EnterAssumedTemperature() {
  constexpr double kMostAbove = 25;                                                  // deg C
  CduData.V1Entry = CduData.VrEntry = CduData.V2Entry = SetData.Preflight ? -1 : 0;  // to be computed again
  const std::string entry = TakeValue();
  const double outside = aircraft.OutsideAirTemp;
  // At 15 degrees outside, an entry of 50 is held to 40 and one of 10 is raised to 15. The offset
  // is added after that; a plain 0 is stored when there is no entry.
  Assign(SetData.N1TempEntry,
         entry.empty() ? 0 : std::clamp(Val(entry), outside, outside + kMostAbove) + kStoredTempOffset);
  CduData.TypeSelTemp = SetData.N1TempEntry;
  KeepTypeRecord();
}

bool EnterTakeoffN1() {
  constexpr double kUsual = 95;  // %
  const double n1 = Val(side.ScratchText);
  // The sign tells whose value it is: 92.5 is stored as -92.5, but the usual value that replaces a
  // zero stays positive.
  return EnterTypeValue(CduData.N1FlexRef, n1 == 0 ? kUsual : -n1);
}

// The record takes its flaps from FLAPS/THS of the PERF page, so they are entered there.
void EnterTakeoffFlaps() {
  const std::string entry = ExtractSlash(TakeValue(), 1), trim = ExtractSlash(entries.FlapsThs, 2);
  // Only the flaps change and the trim after the slash is kept: 15 entered over "5/1.2" gives
  // "15/1.2". "1+F" is the one setting longer than two characters.
  entries.FlapsThs = (entry == "1+F" ? entry : entry.substr(0, 2)) + (trim.empty() ? "" : "/" + trim);
  KeepTypeRecord();
}

bool EnterGoAroundN1() {
  // Stored before the entry is taken, so a value that does not fit stays in the scratchpad.
  if (!Assign(CduData.N1ToRef, -Val(side.ScratchText))) return false;
  TakeEntry();
  SaveType();
  return true;
}

void EnterLandingFlaps() {
  if (!side.ScratchText.empty()) {
    CduData.LdgConf = ExtractSlash(TakeValue(), 1);
    // An approach speed entered for the old flaps must not outlast them.
    CduData.VappEntry = 0;
  }
  KeepTypeRecord();
}

bool TakeoffEntry(int key) {
  switch (key) {
    case L2:
      EnterAssumedTemperature();
      return true;
    case L3:
      return EnterTakeoffN1();
    case L4:
      EnterTakeoffFlaps();
      return true;
    case R1:
      return SpeedKey(CduData.V1Entry);
    case R2:
      return SpeedKey(CduData.VrEntry);
    case R3:
      return SpeedKey(CduData.V2Entry);
    case R4:
      return EnterTakeoffWeight();
  }
  return false;
}

bool ApproachEntry(int key) {
  switch (key) {
    case L1:
      return EnterGrossWeight();
    case L2:
      return EnterGoAroundN1();
    case R1:
      return SpeedKey(CduData.VappEntry);
    case R4:
      EnterLandingFlaps();
      return true;
  }
  return false;
}

bool ReferenceKeys(int key, const std::string& page, bool (*enter)(int key)) {
  if (key == L6) {
    ShowPage("INDEX");
    return true;
  }
  // False means refused or not a key of this page; either way the page is not drawn again here.
  if (!enter(key)) return false;
  ShowIfStillOnDisplay(page);
  return true;
}

}  // namespace

bool TakeoffRefKeys(int key) {
  return ReferenceKeys(key, "TAKEOFF", TakeoffEntry);
}

bool ApproachRefKeys(int key) {
  return ReferenceKeys(key, "APPR", ApproachEntry);
}
