// What the keys of several plan pages do.
#pragma once

// ERASE: LEGS shows the plan of before the modification; fixes passed and other entries made since stay. The secondary
// plan, of which no copy is kept, stays as it is now.
void EraseModification();
void EraseDirectTo();  // gives up the direct-to that is being prepared on DIR TO, and the modification with it

// Forgets the flight of the plan on display, before the pilot enters another one. What is flown stays as it is while
// that is the secondary plan. silent: as for FlushAllData.
void BeginFlight(bool silent = true);

// The aircraft has been on the flight of the plan in use and stands on the ground again, anywhere. So does that of a
// flight that waits to go on where the last session left it, until the simulator says otherwise.
bool FlightIsOver();

// The pilot enters a part of the route, which changes the flight. Once that is over it begins the next one, between the
// same airports until the entry says otherwise.
void BeginFlightAfterLast();

// Has the autopilot follow the plan, once it has a new target, unless it does so already.
void FollowPlan();
