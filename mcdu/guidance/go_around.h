// A go-around, which makes the missed approach the plan.
#pragma once

#include <cstdint>

constexpr int16_t kTogaDetent = 6;  // of aircraft.ThrustLeverPos

// By the thrust levers, or by an aircraft that lifts off again after its landing. toga: with full thrust. Shows the
// page GO AROUND of PERF on both sides.
void BeginGoAround(bool toga);

// While flight.GoAroundMode is set the flight is in phase 5. In its first cycle in flight the missed approach, with a
// hold at its end, takes the place of the plan. It ends, in the approach phase, when a leg of an arrival that the pilot
// has chosen since is the active one.
void FollowGoAround();

// A new destination has been inserted: the flight goes on in the climb phase, and the old approach is forgotten. Does
// nothing without a go-around.
void EndGoAroundByDiversion();

// Ends the go-around and its hold, and flies the plan that KeepApproach has kept, in the activated approach phase.
// There must be such a copy.
void ReturnToApproach();
