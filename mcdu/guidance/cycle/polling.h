// One exchange with the simulator, and everything that hangs on it, in a fixed order.
#pragma once

#include "mcdu/guidance/cycle/commands.h"
#include "mcdu/guidance/cycle/radio_tuning.h"
#include "mcdu/guidance/cycle/reactions.h"
#include "mcdu/guidance/cycle/refresh.h"
#include "mcdu/guidance/cycle/remote_unit.h"
#include "mcdu/guidance/cycle/simulator_link.h"

class Polling {
 public:
  void ReadData();

 private:
  void FollowAircraft();
  void FindAdf2Station();

  SimulatorLink link;
  Reactions reactions;
  Commands commands;
  RadioTuning tuning;
  Refresh refresh;
  bool complete = false;     // the values of the aircraft are all there
  double adf2Frequency = 0;  // 0.1 kHz; whose station was last looked up
};
