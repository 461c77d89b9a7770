/*
 * Finds the row of the type's flap schedule that fits the lever, and takes setting, index and page
 * text from it.
 */
#include "mcdu/guidance/vertical/flaps.h"

#include "mcdu/common/text/numbers.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

namespace {

double LeverTravel() {
  constexpr double kFullLever = 16384, kFullTravel = 40;
  // Half of the lever's way, 8192, gives 20.
  return RoundEven(guidance.FlapsPos / kFullLever * kFullTravel);
}

// 0: none.
size_t LeverRow() {
  for (size_t row = 1; row <= kFlapRows; ++row) {
    // The first row not below the travel wins: at 12, between rows of 10 and 15, it is that of 15.
    if (LeverTravel() <= aircraftType.FlapSchedule[kFlapLever][row]) return row;
  }
  return 0;
}

}  // namespace

void FindFlapRow() {
  const size_t row = LeverRow();
  if (row == 0) return;
  const std::string detent = "[tl4]" + FlapLeverText();
  // Repeated calls must not append the detent twice.
  if (side.CurrentPage == "TAKEOFF" && !screen.PageText.ends_with(detent)) screen.PageText += detent;
  Assign(aircraftType.FlapSetting, aircraftType.FlapSchedule[kFlapSetting][row]);
  aircraftType.FlapIndex = static_cast<int16_t>(row);
}

std::string FlapLeverText() {
  const size_t row = LeverRow();
  if (row == 0) return "";
  return LeverTravel() == 0 ? "UP" : SignedText(aircraftType.FlapSchedule[kFlapSetting][row]);
}
