// The final approach of an aircraft that the pilot has flown there himself, by radar vectors or by hand.
#pragma once

void WatchSteering();  // once a cycle: whether the aircraft turns to the track that the unit commands

// The leg that leads an aircraft on the final on to the runway. What stands before it in the plan does not lie ahead
// any more. 0: the aircraft flies elsewhere, only crosses the final, or the unit leads it to such a leg.
int LegJoinedOnFinal();
