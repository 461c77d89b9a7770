// The two scales of the flap pages.
#pragma once

#include "mcdu/common/text/numbers.h"

constexpr double kFullFlapUnits = 16383;  // as the simulator counts
constexpr double kFullFlapAngle = 40;     // deg

inline int FlapAngle(double units) {
  return Whole(units / kFullFlapUnits * kFullFlapAngle);
}
