// The speeds of climb, cruise and descent, and which speed limits at fixes count. The guidance and the predictions both
// decide here, so that F-PLN shows what will be flown.
#pragma once

#include <functional>
#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// The lower of the two is flown.
struct PhaseSpeeds {
  double Knots = 0, Mach = 0;
};

// What the type record says for the phase. Speeds that it lacks are those of any airliner.
PhaseSpeeds UsualSpeeds(int phase, const CduDataRec& type);

// entry: what the pilot has typed for the phase, a Mach number below 1; empty = nothing. maxMach: 0 = not known.
PhaseSpeeds SpeedsOfPhase(int phase, const CduDataRec& type, const std::string& entry, double maxMach);

// Of the hold at that leg, as a leg's speed: the constraint at its fix, else the pattern's own. The limit of a
// procedure there is one for the way to the fix, and may lie well above the speed of the hold: it makes no hold faster.
int HoldSpeed(const LegRec& hold, const HoldRec& pattern);

constexpr double kWaver = 60;  // ft; an aircraft that holds an altitude stays within this of it

// Knots of the last approach: VAPP, entered or computed, else VREF. A type without either gets the slowest speed.
double ReferenceSpeed(const CduDataRec& type, int vref);
constexpr double kAboveReference = 15;  // kt; a little earlier

// Knots of an aircraft on its way to the landing, at this height in feet above the destination and so many NM before
// it. 0 = not limited yet.
double LandingSpeed(double height, double toGo, double reference);

// The aircraft on its way along the plan, the real one or that of the predictions.
struct SpeedLimitedFlight {
  int ActiveLeg = 0, Phase = 0;
  double Altitude = 0;                          // ft
  double Speed = 0;                             // kt; flown without limits
  std::function<double(int row)> DistanceTo{};  // NM to where that leg ends, which is before the fix of a turn
  std::function<double(int speed)> KnotsOf{};   // of a leg's speed
};

// Knots of the lowest limit that counts by now; 0 = none. A limit ahead counts from where the aircraft must begin to
// slow down for it, one of the SID on all the climb to its fix. In the descent the last one passed goes on until the
// next.
double SpeedLimitAtFixes(const List<LegRec>& legs, const SetDataRec& data, const SpeedLimitedFlight& flight);
