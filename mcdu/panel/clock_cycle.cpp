/*
 * Once a second, redraws the MONITOR page if it is open, saves the type after its flap row has
 * changed, and takes over the simulator's time of day.
 */
#include "mcdu/panel/clock_cycle.h"

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/timer_off.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int kInterval = 1000;  // ms

}  // namespace

ClockCycle::ClockCycle() {
  timer.Interval(kInterval);
  timer.Enable(true);
}

void ClockCycle::Seconds_Timer() {
  if (predictions.CalcIng) return;
  const TimerOff off(timer);
  if (side.CurrentPage == "MONITOR") ShowPage("MONITOR");
  if (savedFlapIndex != aircraftType.FlapIndex) {
    SaveType();
    savedFlapIndex = aircraftType.FlapIndex;
  }
  int32_t clock = 0;
  fsReadTime(clock);
  // Hours are in the low byte, minutes in the next: 0x1E0D is 13:30, or 48600 s before the offset.
  const int hours = clock & 0xFF, minutes = clock >> 8 & 0xFF;
  aircraft.SimTime = hours * 3600 + minutes * 60 + SetData.ClockOffset;
}
