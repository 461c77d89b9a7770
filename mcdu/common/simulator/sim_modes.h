// The modes in which the simulator does not fly.
#pragma once

#include <string_view>

enum class SimMode { slewing = 1, paused = 2, frozen = 8 };  // bits of aircraft.SimModeBits

bool SimulatorIs(SimMode mode);  // as last polled

// Pauses the simulator, or lets it go on. Whoever pauses it leaves the trace line, since a pause is easily overlooked.
void SwitchPause(std::string_view traceLine);
