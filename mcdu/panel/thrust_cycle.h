// The climb and cruise N1 references for the present temperature and altitude.
#pragma once

#include "platform/loop.h"

class ThrustCycle {
 public:
  ThrustCycle();

 private:
  void Tick();

  platform::Timer timer{[this] { Tick(); }};
};
