// The simulator's units, and the altitude that an altimeter shows.
#pragma once

#include "cdu/cache.h"

namespace cdu {

constexpr double kFeet = 3.281F;            // a metre, as single-precision number
constexpr double kFeetExactly = 3.281;      // the same in the ILS values
constexpr double kPercent = 100.0 / 16383;  // of a full lever or engine word
constexpr double kPercentSingle = 0.0061038882F;
constexpr double kDegrees182 = 1 / 182.04;  // of a word that counts 182.04 for a degree
constexpr double kDegrees65536 = 360.0 / 65536;

// Sixteenths of a hectopascal as inches of mercury.
inline double Inches(int pressure) {
  return pressure * 0.0625 * 0.000986972F * 29.92;
}

// Altitudes from here on are nonsense: below sea level the high half of the altitude, which counts as unsigned, is far
// off. The simulator's own number of feet (0x3324) then takes its place.
constexpr double kNonsenseAltitude = 100'000;  // ft

inline double TrueAltitude() {
  const double altitude = (u32(0x0574) + u32(0x0570) / 4294967296.0) * kFeet;
  return altitude < kNonsenseAltitude ? altitude : u32(0x0574) * kFeet;
}

// What an altimeter set to this pressure shows more than the true altitude, in feet.
inline double AltimeterError(int setting) {
  constexpr double kFeetPerUnit = -1.845F;  // of a sixteenth of a hectopascal
  return u16(0x0EC6) == 0 ? 0 : (u16(0x0EC6) - setting) * kFeetPerUnit;
}

}  // namespace cdu
