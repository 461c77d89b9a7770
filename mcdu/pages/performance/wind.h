// The table behind WIND, for its builder and its keys.
#pragma once

#include <cstdint>

#include "mcdu/state/records.h"

constexpr int kWindLines = 5;

int16_t& ShownWindPhase();      // climb, cruise or descent
WindRec& WindOnLine(int line);  // of that phase, in the order in which the page was last drawn; from 1 to kWindLines
