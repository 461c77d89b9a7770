// Altitude to climb or descend to, and the descent path through the constraints.
#pragma once

#include "mcdu/state/records.h"

// Sets flight.CmdAlt, CmdVS and AltDeviation for the present flight phase.
void SetAltitudeTargets();

constexpr int16_t kTogaClimb = 9992, kSoftClimb = 9991;  // CmdVS of a go-around
int16_t GoAroundClimb();

double FinalPathAltitude(double distance);  // ft; at this distance in NM from the destination

// The plan ahead of the aircraft, seen from the side. Altitudes are in feet, distances in NM.
class VerticalProfile {
 public:
  VerticalProfile();

  static double Constraint(const LegRec& leg);  // its altitude; 0 = none
  // The climb levels at this constraint; a further one is met in the descent. The predictions level at the same ones.
  bool LimitsClimb(const LegRec& leg) const;

  // Altitude of the descent path at a point ahead of the aircraft; infinite when nothing asks for a descent.
  double PathAltitude(double ahead) const;

 private:
  double DistanceTo(int leg) const;

  const double cruise;
  const double slope;  // ft in a NM
};
