// A go-around, which makes the missed approach the plan.
#pragma once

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
