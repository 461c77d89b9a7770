// What the records say of a flight, read in the same way by the guidance and by the predictions.
#pragma once

#include "mcdu/state/records.h"

// Values of flight.FlightPhase. LegRec.Phase has the first three; a leg of phase 0 counts as climb.
constexpr int16_t kClimbPhase = 1, kCruisePhase = 2, kDescentPhase = 3, kApproachPhase = 4, kGoAroundPhase = 5;

constexpr double kFeetPerMile = 6076;

// Feet; 12000 until the pilot enters one.
inline int32_t CruiseAltOf(const SetDataRec& data) {
  return data.CruiseAlt != 0 ? data.CruiseAlt : 12000;
}

// A speed of a leg is a Mach number x 1000 above this.
constexpr bool IsMach(int speed) {
  return speed > 400 || speed < -400;
}

// An altitude constraint in force; smaller negative values are heights near the sea.
inline bool HasConstraint(const LegRec& leg) {
  return leg.AltCstr < -50;
}

// A leg of the departure or its transition.
inline bool IsSidLeg(const LegRec& leg) {
  return leg.Kind >= 1 && leg.Kind <= 3;
}
