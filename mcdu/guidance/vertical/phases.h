// The phase of the flight and the points that the aircraft has passed.
#pragma once

bool Descending();      // in the descent or the approach
bool FlightUnderWay();  // in flight, or landed and not yet over
bool AtDestination();   // at that airport, or low or high above it

// Moves flight.FlightPhase on, sets ClbLimPassed, DesLimPassed and DecelPassed, and ends the flight after the landing.
void FollowFlightPhase();

// Stands while a line key is at work, which may leave the plan incomplete for a moment: the phase waits. Afterwards,
// and after EXEC or ERASE where a modification waits for them, a descent goes back to climb or cruise if the aircraft
// has not yet reached the top of descent of the plan as it now stands.
class PlanEdit {
 public:
  PlanEdit();
  ~PlanEdit();
  PlanEdit(const PlanEdit&) = delete;
  PlanEdit& operator=(const PlanEdit&) = delete;
};

// The pilot has typed a cruise level or inserted another destination: it does so from anywhere when the descent path
// lies well above the aircraft. A change of the secondary plan does nothing.
void ReconsiderPhase();

// Before a cruise level is taken: in the descent one is flown only where ReconsiderPhase takes that back.
bool NewLevelIsFlown();

// To be called in a line key that gives the flight a new cruise level: before its top of descent that is flown, also by
// an aircraft that the pilot has brought down early.
void LeaveEarlyDescent();

void ActivateApproachPhase();  // by the pilot, before it comes by itself
void ForgetApproachPhase();    // all that it has set, but for the phase itself

// Copies the plan into flight.ApprPlanLegs and ApprMissedLegs, for the return to it after a go-around. The approach
// phase begins with this, and each edit in it ends with it. Whoever ends the flight or changes its destination empties
// ApprPlanLegs: no copy.
void KeepApproach();

double DistanceToDestination();  // NM along the plan

// The plan as it is when the flight ends. With a change that waits for EXEC that may be the changed one, or the one
// that ERASE brings back. What the pilot changes afterwards is for the next flight.
void NotePlanFlown();
bool PlanHasChanged();
