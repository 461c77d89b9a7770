#include "mcdu/predictions/air_data.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kTropopause = 36089;             // ft
constexpr double kTropopauseTemperature = -56.5;  // deg C
constexpr double kKelvin = 273.15;
constexpr double kSeaPressure = 29.92126;  // inches of mercury
constexpr double kSoundAtSeaLevel = 661.4786;
constexpr double kSoundPerRootKelvin = 38.967854;
constexpr double kHighest = 140000;  // ft; a little higher the pressure formula has no value

double PressureRatio(double altitude) {
  return std::pow(1 - 6.8755856e-6 * std::min(altitude, kHighest), 5.2558797);
}

// Impact pressure over static pressure, and the Mach number that belongs to it.
double Impact(double mach) {
  return std::pow(1 + 0.2 * mach * mach, 3.5) - 1;
}
double MachOf(double impact) {
  return std::sqrt(5 * (std::pow(impact + 1, 2.0 / 7) - 1));
}

double Sound(double temperature) {
  return kSoundPerRootKelvin * std::sqrt(std::max(temperature + kKelvin, 0.0));
}

}  // namespace

double AirData(double cas, double altitude) {
  // A cruise asks for the same speed thousands of times in a row.
  static struct {
    double cas = -1, altitude = 0, tas = 0;
    int isaDev = 0;
  } last;
  if (cas == last.cas && altitude == last.altitude && SetData.IsaDev == last.isaDev) return last.tas;
  const double temperature = altitude > kTropopause ? kTropopauseTemperature : 15 - 0.0019812 * altitude;
  const double impact = kSeaPressure * Impact(cas / kSoundAtSeaLevel);
  const double mach = MachOf(impact / (kSeaPressure * PressureRatio(altitude)));
  const double deviation = SetData.IsaDev > 0 ? SetData.IsaDev - 100 : 0;
  const double tas = Sound(temperature + deviation) * mach;
  last = {cas, altitude, tas, SetData.IsaDev};
  return tas;
}

double MachCas(double mach, double altitude) {
  static struct { double mach = 0, altitude = 0, cas = 0; } last;  // for the cruise, as above
  if (mach != last.mach || altitude != last.altitude) {
    last = {mach, altitude, kSoundAtSeaLevel * MachOf(PressureRatio(altitude) * Impact(mach))};
  }
  return last.cas;
}

double KnotsOf(int speed, double altitude) {
  return IsMach(speed) ? MachCas(std::abs(speed) / 1000.0, altitude) : std::abs(speed);
}
