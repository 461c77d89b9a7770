// The small periodic chores: the quit command of other programs, the MENU prompts, the scratchpad label, the speed
// words, and the prediction runs.
#pragma once

#include <string>

#include "platform/loop.h"

class BackgroundCycle {
 public:
  BackgroundCycle();

 private:
  void ThreadTimer_Timer();
  void TracePages();
  void ObeyQuitCommand();
  void TakeCruisePreselection();
  void HaveRadiosTaken();
  void RunPredictions();

  platform::Timer timer{[this] { ThreadTimer_Timer(); }};
  std::string loggedPage, loggedRemotePage;
  double trackLat = 0, trackLon = 0;  // deg; where the simulator was last told to take the radios
};
