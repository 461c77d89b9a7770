// The second window's timer. It runs whether or not that window is shown, since much of the unit hangs on it: the MENU
// selection, the go-around, the ILS tuning, the update check.
#pragma once

#include "platform/loop.h"

class SecondWindowTimer {
 public:
  SecondWindowTimer();

 private:
  void Timer1_Timer();
  void CheckForUpdate();
  void TuneIls();
  void AskForDestinationData();
  void PublishFlapDetent();
  void PublishMinimums();
  void WatchThrustLever();

  platform::Timer timer{[this] { Timer1_Timer(); }};
  float lastUpdateCheck = 0;    // s
  double prevDestDist = 0;      // NM
  double lastDestElevSent = 0;  // ft
  bool lastMissedAppShown = false;
  int16_t lastThrustLeverPos = 0;
  int32_t lastMinimumsSent = 0;  // ft
};
