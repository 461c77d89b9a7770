#include "mcdu/guidance/vertical/flap_speeds.h"

#include <algorithm>
#include <cstdlib>

#include "mcdu/common/text/numbers.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int kLeastSpeed = 100;  // kt; a lower figure is no speed of an airliner

void TakeFromSchedule() {
  constexpr double kMargin = 4;  // kt
  constexpr size_t kSlatsRow = 2, kFlapsRow = 3;
  const auto& schedule = aircraftType.FlapSchedule;
  Assign(aircraftType.FlapRetractSpeed, schedule[kFlapRetract][kFlapsRow] - kMargin);
  Assign(aircraftType.SlatRetractSpeed, schedule[kFlapExtend][kSlatsRow] - kMargin);
  Assign(aircraftType.CleanSpeed, schedule[kFlapMaximum][kSlatsRow] - kMargin);
}

// Each speed is safe for the wing as it is after the retraction. The tables count by their place in the type file.
void TakeFromStallSpeeds(double slatsFactor, double flapsFactor) {
  constexpr int kCleanTable = 1, kFirstFlapsTable = 3;
  const double clean = aircraftType.VssValues[kCleanTable], firstFlaps = aircraftType.VssValues[kFirstFlapsTable];
  if (clean != 0) Assign(aircraftType.SlatRetractSpeed, clean * slatsFactor);
  if (firstFlaps != 0) Assign(aircraftType.FlapRetractSpeed, firstFlaps * flapsFactor);
}

}  // namespace

void SetFlapSpeeds(FlapSpeedRules rules) {
  constexpr double kTakeOffSlats = 1.22, kTakeOffFlaps = 1.18, kApproachSlats = 1.25, kApproachFlaps = 1.22;
  constexpr int kAboveFlaps = 10;  // kt
  const bool takeOff = rules == FlapSpeedRules::takeOff;
  TakeFromSchedule();
  if (takeOff) TakeFromStallSpeeds(kTakeOffSlats, kTakeOffFlaps);
  if (rules == FlapSpeedRules::approach) TakeFromStallSpeeds(kApproachSlats, kApproachFlaps);
  if (!takeOff && aircraftType.SlatRetractSpeed < kLeastSpeed)
    Assign(aircraftType.SlatRetractSpeed, aircraftType.FlapRetractSpeed + kAboveFlaps);

  // Another program of the cockpit may know the green dot better.
  const bool published = takeOff ? std::abs(aircraft.GreenDotSpeed) > kLeastSpeed : aircraft.GreenDotSpeed != 0;
  if (published && ZeroFuelWeightKnown()) aircraftType.CleanSpeed = aircraft.GreenDotSpeed;
}

// Another program's green dot counts also where the zero fuel weight is not known.
int CleanHoldSpeed() {
  constexpr int kSlowest = 180, kUsual = 200;  // kt
  if (aircraft.GreenDotSpeed != 0) return std::max<int>(aircraft.GreenDotSpeed, kSlowest);
  SetFlapSpeeds(FlapSpeedRules::approach);
  return aircraftType.CleanSpeed < kLeastSpeed ? kUsual : aircraftType.CleanSpeed;
}

bool ZeroFuelWeightKnown() {
  return CduData.ZeroFuelWeight >= 1;
}
