/*
 * Turns the flap lever position into the schedule's setting and row, and shows the detent on the
 * takeoff page. The lever is scaled to 0 to 40, so that 8192 gives 20.
 */
#include "mcdu/guidance/flaps.h"

#include "mcdu/common/numbers.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

void FindFlapRow() {
  constexpr double kFullLever = 16384, kFullTravel = 40;
  const double lever = RoundEven(aircraft.FlapsPos / kFullLever * kFullTravel);
  const auto& schedule = aircraftType.FlapSchedule;
  for (size_t row = 1; row <= kFlapRows; ++row) {
    // The rows must ascend by lever value. A lever beyond the last row changes nothing.
    if (lever > schedule[kFlapLever][row]) continue;
    const double setting = schedule[kFlapSetting][row];
    const std::string detent = "[tl4]" + (lever == 0 ? "UP" : SignedText(setting));
    if (side.CurrentPage == "TAKEOFF" && !screen.PageText.ends_with(detent)) screen.PageText += detent;
    Assign(aircraftType.FlapSetting, setting);
    aircraftType.FlapIndex = static_cast<int16_t>(row);
    return;
  }
}
