// Altitude to climb or descend to, and the descent path through the constraints.
#pragma once

#include "mcdu/flightplan/flown_way.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/records.h"

// Sets flight.UpperLimits for the present plan and flight phase; all else here stands on them.
void UpdateUpperLimits();

// Sets flight.CmdAlt, CmdVS and AltDeviation for the present flight phase.
void SetAltitudeTargets();

constexpr int16_t kNoVertSpeed = 8000;                   // CmdVS: the autopilot climbs as it likes
constexpr int16_t kTogaClimb = 9992, kSoftClimb = 9991;  // CmdVS of a go-around
int16_t GoAroundClimb();

double FinalPathAltitude(double distance);  // ft; at this distance in NM from the destination

// The plan ahead of the aircraft, seen from the side. Altitudes are in feet, distances in NM.
class VerticalProfile {
 public:
  VerticalProfile();

  static double Constraint(const LegRec& leg);  // its altitude; 0 = none

  // Altitude of the descent path at a point ahead of the aircraft; infinite when nothing asks for a descent.
  double PathAltitude(double ahead) const;
  double PathTo(const UpperLimit& limit, double ahead) const;  // the same of the path to this one alone
  double DistanceTo(int leg) const;                            // as it will be flown

 private:
  const double slope;  // ft in a NM
  const FlownWay way;
};
