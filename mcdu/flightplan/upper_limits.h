// Which of the "at" and "at or below" constraints ahead hold the climb, and which are met in the descent. The guidance
// and the predictions both decide here, so that F-PLN shows what will be flown.
#pragma once

#include <vector>

#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

constexpr double kAtLimit = 300;  // ft; an aircraft farther above a limit has not kept it

// The descent goes down to this leg's constraint.
inline bool IsMetFromAbove(const LegRec& leg) {
  return HasConstraint(leg) && !(leg.Code & (kLegAltitude | kLegAboveToo));
}

// ft; of the first "at" or "at or above" constraint from that row on, 0 = none. The descent goes no lower before its
// fix.
double LowerLimitAhead(const List<LegRec>& legs, int row);

// A hold changes nothing in the way down. It is flown level where that crosses its fix, but no lower than a lower limit
// ahead allows. An aircraft that has come in higher sinks there by so many ft/min.
constexpr double kSinkInHold = 1000;

// The limits from the active leg on, in the order of the plan, whose distances must be current. In flight a choice
// that stands in progress.UpperLimits is kept. slope: ft that the descent loses in a NM.
std::vector<UpperLimit> ChooseUpperLimits(const List<LegRec>& legs, const SetDataRec& data, const AircraftState& own,
                                          const FlightState& progress, double slope);
