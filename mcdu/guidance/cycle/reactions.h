// What follows from a new weight, from the flaps and from the airports of the plan, and what the unit learns of its
// aircraft in flight.
#pragma once

#include <cstdint>
#include <optional>

#include "mcdu/state/fixed_text.h"

// lb; from the zero-fuel weight that the pilot has entered, without one the simulator's.
int32_t GrossWeight();

class Reactions {
 public:
  void Run();

 private:
  void FollowWeight();
  void AnnounceType();
  void FollowFlaps();
  void FollowSpeedMode();
  void FollowOrigin();
  void FollowDestination();
  void FindAlternate();
  void LearnFuelFlow();

  int32_t weightStep = 0;  // 500 lb; of the last type load
  uint8_t typeCounter = 0;
  double flapsBefore = 0;
  bool speedSelected = false;                  // on the autopilot panel, at the last run
  std::optional<Text<4>> origin, destination;  // as last looked up
  int32_t originTransition = 0;                // ft, negative; 0: the database has none
  Text<4> unknownAlternate;                    // not looked for again
  float flowTime = 0;                          // s; of the last weight sample of this flight
};
