// Stands in for the unit where flight management is tested alone: remembers what it was asked.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct UnitRecorder {
  std::vector<std::string> calls;     // "ShowPage LEGS", "AddMsg 1 0", "exec 1" in order
  bool modificationPending = false;   // what ifexec answers; exec keeps it
  std::function<void()> duringPause;  // runs inside Sleep and AddMsg, as events do
};
extern UnitRecorder unitRecorder;
