// A go-around, which makes the missed approach the plan.
#pragma once

// While flight.GoAroundMode is set the flight is in phase 5. In its first cycle in flight the missed approach, with a
// hold at its end, takes the place of the plan.
void FollowGoAround();
