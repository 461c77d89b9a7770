/*
 * Tests the polled mode bits, and switches the pause by writing the opposite of the last polled
 * state to two offsets.
 */
#include "mcdu/common/simulator/sim_modes.h"

#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/aircraft.h"

bool SimulatorIs(SimMode mode) {
  return Whole(aircraft.SimModeBits) & static_cast<int>(mode);
}

void SwitchPause(std::string_view traceLine) {
  const bool wanted = !SimulatorIs(SimMode::paused);
  if (wanted) WriteLog(traceLine);
  WriteOffsetI(offset::kPauseCommand, wanted);
  WriteOffsetI(offset::kPaused, wanted);
}
