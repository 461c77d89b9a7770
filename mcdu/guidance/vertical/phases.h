// The phase of the flight and the points that the aircraft has passed.
#pragma once

bool Descending();  // in the descent or the approach

// Moves flight.FlightPhase on, sets ClbLimPassed, DesLimPassed, DecelPassed and NearTod, and ends the flight after the
// landing.
void FollowFlightPhase();

void ActivateApproachPhase();  // by the pilot, before it comes by itself

// Copies the plan into flight.ApprPlanLegs and ApprMissedLegs, for the return to it after a go-around. The approach
// phase begins with this. Whoever ends the flight or changes its destination empties ApprPlanLegs: no copy.
void KeepApproach();

double DistanceToDestination();  // NM along the plan
