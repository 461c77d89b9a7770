// The simulator's time of day, once a second.
#pragma once

#include "platform/loop.h"

class ClockCycle {
 public:
  ClockCycle();

 private:
  void Seconds_Timer();

  platform::Timer timer{[this] { Seconds_Timer(); }};
  int savedFlapIndex = 0;  // row of the flap schedule at the last save
};
