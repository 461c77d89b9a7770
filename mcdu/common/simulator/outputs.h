// Places in the arrays of `aircraft` that take all outputs of one call of cdu_link.h.
#pragma once

#include <cstddef>

enum WeightValue : size_t { kGrossWeight, kZeroFuelWeight };  // lb

enum EngineValue : size_t {
  kN2Engine1 = 1,  // %
  kN2Engine2 = 3,
  kFuelLeft = 4,  // lb
  kFuelLeftPercent = 5,
  kFuelRight = 8,
  kFuelRightPercent = 9,
  kTotalAirTemp = 12,  // deg C
};

enum McpModeValue : size_t { kMcpAltitude, kMcpSignedWord, kMcpSpeed, kMcpMach, kMcpHeading };

constexpr double kPositionFailure = 2400030;  // aircraft.FailureCode
