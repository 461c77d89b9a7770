// Commands and keys that other programs send through words of the simulator. A word acts when it changes.
#pragma once

#include <optional>

#include "mcdu/guidance/cycle/simulator_link.h"

class Commands {
 public:
  void Obey(const SimulatorWords& words);

 private:
  // What stands there when the program starts was meant for an earlier run: it is only remembered.
  std::optional<int> lastCommand, lastKey;
};
