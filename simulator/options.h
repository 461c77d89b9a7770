// The command line of the simulator program.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "simulator/aircraft.h"

namespace simulator {

struct Options {
  Start start;
  int logPort = 0;            // 0: none
  uint32_t window = 0;        // 0: none
  std::string weatherFolder;  // empty: no weather reports
  OffsetServer::Mode mode = OffsetServer::Mode::succeeds;
  std::vector<std::string> program;  // the companion, with its arguments; empty: none
  std::string notUnderstood;         // the option that cannot be read, with its value
};

extern const char* const kUsage;

bool ReadOptions(const std::vector<std::string>& words, Options& options);  // false: not understood

}  // namespace simulator
