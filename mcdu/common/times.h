// Times of day are kept in seconds since midnight, and 0 stands for never.
#pragma once

#include <algorithm>
#include <cmath>

#include "platform/clock.h"

inline float Now() {
  constexpr float kMidnight = 0.001f;
  return std::max(platform::SecondsOfDay(), kMidnight);
}

// More than so many seconds ago, or never. What lies before midnight counts as long ago.
inline bool Older(float time, double seconds) {
  return time == 0 || std::abs(platform::SecondsOfDay() - time) > seconds;
}
