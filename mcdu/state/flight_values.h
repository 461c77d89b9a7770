// What the records say of a flight, read in the same way by the guidance and by the predictions.
#pragma once

#include "mcdu/state/flight.h"
#include "mcdu/state/records.h"

// Values of flight.FlightPhase. LegRec.Phase has the first three; a leg of phase 0 counts as climb.
constexpr int16_t kClimbPhase = 1, kCruisePhase = 2, kDescentPhase = 3, kApproachPhase = 4, kGoAroundPhase = 5;

constexpr double kFeetPerMile = 6076;
constexpr double kAirport = 5;  // NM around its reference point; of a large one

// Feet; 12000 until the pilot enters one.
inline int32_t CruiseAltOf(const SetDataRec& data) {
  return data.CruiseAlt != 0 ? data.CruiseAlt : 12000;
}
// The same of an aircraft that may keep its altitude until then.
inline double CruiseAltOf(const SetDataRec& data, const FlightState& progress) {
  return data.CruiseAlt == 0 && progress.KeptAlt != 0 ? progress.KeptAlt : CruiseAltOf(data);
}

// Speeds of legs and the commanded one are knots up to this, and Mach numbers x 1000 above it.
constexpr int kMostKnots = 400;
constexpr bool IsMach(int speed) {
  return speed > kMostKnots || speed < -kMostKnots;
}
// Such a speed of a Mach number. The lowest that a pilot can enter is .40, which must not read as 400 kt.
constexpr double MachSpeed(double mach) {
  return mach * 1000 > kMostKnots ? mach * 1000 : kMostKnots + 1;
}

// An altitude constraint in force; smaller negative values are heights near the sea.
inline bool HasConstraint(const LegRec& leg) {
  return leg.AltCstr < -50;
}

// A leg of the departure or its transition.
inline bool IsSidLeg(const LegRec& leg) {
  return leg.Kind >= 1 && leg.Kind <= 3;
}
