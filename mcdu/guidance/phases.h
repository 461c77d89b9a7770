// The phase of the flight and the points that the aircraft has passed.
#pragma once

bool Descending();  // in the descent or the approach

// Moves flight.FlightPhase on, sets ClbLimPassed, DesLimPassed, DecelPassed and NearTod, keeps a copy of the plan
// when the pilot activates the approach phase, and ends the flight after the landing.
void FollowFlightPhase();

double DistanceToDestination();  // NM along the plan
