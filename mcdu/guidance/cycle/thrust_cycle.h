// The climb and cruise N1 references for the present temperature and altitude.
#pragma once

#include "platform/loop.h"

void Thrust_Timer();  // works the climb N1 limit out at once, after an entry

class ThrustCycle {
 public:
  ThrustCycle();

 private:
  void Tick();

  platform::Timer timer{[this] { Tick(); }};
};
