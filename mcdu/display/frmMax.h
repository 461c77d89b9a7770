// The second window's timer. It runs whether or not that window is shown, since much of the unit hangs on it: the MENU
// selection, the go-around, the ILS tuning, the update check.
#pragma once

#include "mcdu/guidance/flight_watch.h"
#include "platform/loop.h"

class SecondWindowTimer {
 public:
  SecondWindowTimer();

 private:
  void Timer1_Timer();
  void CheckForUpdate();

  platform::Timer timer{[this] { Timer1_Timer(); }};
  float lastUpdateCheck = 0;  // s
  FlightWatch watch;
};
