// The simulator's time of day, once a second.
#pragma once

#include <optional>

#include "platform/loop.h"

class ClockCycle {
 public:
  ClockCycle();

 private:
  void Seconds_Timer();

  platform::Timer timer{[this] { Seconds_Timer(); }};
  std::optional<int> savedFlapIndex;  // row of the flap schedule at the last save
};
