// How the flight stands: its phase, the targets, the hold and the go-around. Written by the guidance; keys ask for a
// phase or for the exit from a hold.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// An "at" or "at or below" constraint ahead, and how the aircraft deals with it.
struct UpperLimit {
  enum class Role {
    holdsClimb,     // the aircraft flies level at it, and climbs on behind its fix
    onDescentPath,  // it is met in the descent
    leftBelow,      // the climb has passed it, and does not come back to it
  };
  int Row = 0;              // in the plan
  double Lat = 0, Lon = 0;  // deg
  double Altitude = 0;      // ft
  double Cruise = 0;        // ft; the cruise altitude for which the role was chosen
  Role role = Role::onDescentPath;
  bool Held = false;  // the climb has levelled at it
  bool operator==(const UpperLimit&) const = default;
};

struct FlightState {
  int32_t OriginTransAlt = 0, DestTransLevel = 0;  // ft, negative; database values
  int16_t FlightPhase = 0;                         // 1 CLB, 2 CRZ, 3 DES, 4 APPR, 5 GO AROUND
  LegRec FromLeg;                // last waypoint passed, or "T-P", "IN-BND", "OUT-BND", "G-A" at the aircraft
  HoldRec HoldData;              // holding pattern
  int16_t HoldExit = 0;          // 1 HOLD page, 2 LEGS page asked to leave the hold
  bool MissedAppActive = false;  // missed approach has become the plan
  double OptAlt = 0;             // ft; optimum altitude
  double RecMaxAlt = 0;          // ft; OptAlt + 500
  double KeptAlt = 0;            // ft; at which it flies on without a cruise level, 0 = not kept
  double AltDeviation = 0;       // ft; descent path minus aircraft altitude
  int16_t CmdSpeed = 0;          // kt, or Mach x 1000 above 400; target
  int16_t CmdAlt = 0;            // 10 ft; target
  int16_t CmdVS = 0;             // ft/min; 8000 or more = none
  int16_t CmdMode = 0;           // mode word
  float GuidanceTrack = 0;       // deg; course steered to the active waypoint
  float ActiveBearing = 0;       // deg; bearing from the aircraft to it
  double ActiveFixTtg = 0;       // s; time to go to it
  double JoinedRadial = 0;       // deg; the active leg's radial in, once the aircraft is out on its side; else 0
  bool ClbLimPassed = false, DesLimPassed = false, DecelPassed = false;  // the aircraft has passed these points
  bool LnavOn = false;                                                   // the LNAV label is green
  bool IrsAligned = false;                                               // IRS alignment done

  // The climb
  bool TakingOff = false;               // on the runway, or not yet above the acceleration altitude
  std::vector<UpperLimit> UpperLimits;  // as the last guidance cycle chose them

  // Of a preset that was saved in flight and begins on the ground: the fix with which it goes on when the simulator
  // puts the aircraft into the air. Forgotten after a take-off, and when the pilot enters a route.
  std::optional<LegRec> PresetFix;

  // Approach and go-around
  bool ApprPhaseActivated = false;  // approach phase activated
  List<LegRec> ApprPlanLegs;        // plan as it stood then
  List<LegRec> ApprMissedLegs;      // missed approach as it stood then
  bool GoAroundMode = false;        // go-around in progress
};
extern FlightState flight;
