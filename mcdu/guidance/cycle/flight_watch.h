// What cannot wait for the data cycle. The second window's timer calls these steps some thirty times a second; each
// acts only when what it watches has changed.
#pragma once

#include <cstdint>

class FlightWatch {
 public:
  void TuneIls();                    // that of the arrival, once, after the take-off
  void FollowMissedApproachShown();  // it is predicted only while LEGS shows it
  void AskForDestinationData();
  void PublishDestinationElevation();
  void PublishFlapDetent();
  void TakeZeroFuelWeight();
  void WatchThrustLever();  // TOGA with flaps begins a go-around in flight, but not in the climb after the take-off
  void PublishMinimums();

 private:
  double prevDestDist = 0;  // NM
  bool lastMissedAppShown = false;
  int16_t lastThrustLeverPos = 0;
  bool takeOffFlaps = false;  // still out
};
