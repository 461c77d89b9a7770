// The phase of the flight and the points that the aircraft has passed.
#pragma once

#include <string>

bool Descending();  // in the descent or the approach

// Moves flight.FlightPhase on, sets ClbLimPassed, DesLimPassed, DecelPassed and NearTod, and ends the flight after the
// landing.
void FollowFlightPhase();

enum class PilotChange {
  newGoal,    // a cruise level has been entered, or a new destination inserted
  takenBack,  // a modification has been erased, or a constraint cleared or replaced
};
// For the keys; no cycle may run before the change is complete. When the descent path now lies well above the aircraft,
// the next guidance cycle goes back from the descent or the approach to climb or cruise. A change of the secondary plan
// does nothing.
void ReconsiderPhase(PilotChange change);

void ActivateApproachPhase();  // by the pilot, before it comes by itself
void ForgetApproachPhase();    // all that it has set, but for the phase itself

// Copies the plan into flight.ApprPlanLegs and ApprMissedLegs, for the return to it after a go-around. The approach
// phase begins with this. Whoever ends the flight or changes its destination empties ApprPlanLegs: no copy.
void KeepApproach();

double DistanceToDestination();  // NM along the plan

// What the pilot can change of the plan, without what the predictions write into it; for comparisons.
std::string PlanAsEntered();
