// Flying direct to a waypoint.
#pragma once

#include "mcdu/common/records.h"

// What a leg keeps in its Code when it becomes the target: constraints, overfly and the marks of the destination.
constexpr int16_t kKeptByDirectTo =
    kLegAtDestination | kLegDestinationEnd | kLegAbove | kLegAboveToo | kLegBelow | kLegOverfly;

// Makes the waypoint in keys.DirToLeg the active leg and removes the legs that it bypasses; a waypoint that the plan
// does not hold is inserted. Name and a negative Course of DirToLeg tell a direct-to from a radial in or out. The
// caller has begun the modification and runs guidance, predictions and the page afterwards. No target: nothing changes.
void DirtoCalc();

// Makes the leg a radial through its fix, flown towards it or away from it: radial in degrees, as the pilot gave it.
// Element 0 of the plan becomes the point where the aircraft is now.
void SetRadialLeg(LegRec& leg, double radial, bool inbound);
