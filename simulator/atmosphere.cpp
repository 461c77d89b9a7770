/*
 * Converts speeds by way of impact pressure: indicated speed gives it at sea level, and set
 * against the pressure at altitude it gives Mach. IasOf goes the same way back.
 */
#include "simulator/atmosphere.h"

#include <cmath>

namespace simulator {
namespace {

constexpr double kSeaLevelPressure = 29.92126;  // inches of mercury
constexpr double kSpeedOfSound = 661.4786;      // knots at sea level
constexpr double kTropopause = 36'089;          // ft

double Pressure(double altitude) {
  return kSeaLevelPressure * std::pow(1 - 6.8755856e-6 * altitude, 5.2558797);
}

}  // namespace

double Temperature(double altitude) {
  return altitude > kTropopause ? -56.5 : 15 - 0.0019812 * altitude;
}

double MachOf(double ias, double altitude) {
  const double impact = kSeaLevelPressure * (std::pow(1 + 0.2 * std::pow(ias / kSpeedOfSound, 2), 3.5) - 1);
  return std::sqrt(5 * (std::pow(impact / Pressure(altitude) + 1, 2 / 7.0) - 1));
}

double IasOf(double mach, double altitude) {
  const double impact = Pressure(altitude) * (std::pow(1 + 0.2 * mach * mach, 3.5) - 1);
  return kSpeedOfSound * std::sqrt(5 * (std::pow(impact / kSeaLevelPressure + 1, 2 / 7.0) - 1));
}

// The outside temperature alone sets the speed of sound. Mach 0.4523 at 10000 ft is 288.7 knots,
// and 299.3 in air 20 degrees warmer.
double TasOf(double mach, double altitude, double warmer) {
  return 38.967854 * std::sqrt(Temperature(altitude) + warmer + 273.15) * mach;
}

}  // namespace simulator
