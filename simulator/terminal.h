// What the user types to the running simulator.
#pragma once

#include <string>

#include "simulator/aircraft.h"
#include "simulator/offset_server.h"

namespace simulator {

extern const char* const kTerminalHelp;

// Carries the line out and returns what to print. A line that is not understood changes nothing and gets the help.
std::string Answer(const std::string& line, OffsetServer& offsets, Aircraft& aircraft);

}  // namespace simulator
