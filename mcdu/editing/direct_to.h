// Flying direct to a waypoint.
#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "mcdu/flightplan/legs.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

inline bool IsMovedAbeam(const LegRec& leg) {
  return Contains(leg.Name, kMovedAbeam);
}

// The row from the given one on that flies to the waypoint in plan.DirToLeg, which keeps its place in the plan from the
// list on DIR TO. For a hold it is that of its fix. 0: there is none.
int FindTargetRow(const List<LegRec>& legs, int from);
constexpr int16_t kFirstAhead = std::numeric_limits<int16_t>::max();  // Extra of a target that is known by its ident

// Makes the waypoint in plan.DirToLeg the active leg and removes the legs that it bypasses; a waypoint that the plan
// does not hold is inserted. Name and a negative Course of DirToLeg tell a direct-to from a radial in or out. The
// caller has begun the modification and runs guidance, predictions and the page afterwards. No target: nothing changes.
void DirtoCalc();

// Has the leg flown to from where the aircraft is. What is entered beside its fix stays.
void SetDirectLeg(LegRec& leg, std::string_view label = "DIRECT");

// Makes the leg a radial through its fix, flown towards it or away from it: the radial leads away from the fix,
// magnetic there. All that the leg stores is true. Element 0 of the plan becomes the point where the aircraft is now.
void SetRadialLeg(LegRec& leg, double magneticRadial, bool inbound);
