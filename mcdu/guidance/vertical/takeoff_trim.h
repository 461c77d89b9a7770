// The trim in a FLAPS/THS entry of the PERF page.
#pragma once

#include <string_view>

// The simulator's trim word for an entry such as "2/1.5DN" or "2/DN1.5", nose up positive; 0 when it names no trim.
double TrimWord(std::string_view flapsThs);
constexpr double kTrimWordPerDegree = 1740;
