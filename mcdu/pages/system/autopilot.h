// Who flies, as the AUTOPILOT page and its keys see it.
#pragma once

#include "mcdu/common/text/numbers.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/stored.h"

inline bool FlownViaPanel() {
  return SetData.SimViaMcp && aircraft.LinkActive;
}

// The family's autopilot, not that of the simulator.
inline bool OwnAutopilotInCommand() {
  constexpr int kInCommand = 0x1000;
  return Whole(aircraft.ApModeWord2) & kInCommand;
}
