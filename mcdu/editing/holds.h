// Holds enter and leave the plan, as the legs that flightplan/legs.h describes. flight.HoldData has the pattern, so
// the plan has one hold ahead at most.
#pragma once

// Puts a hold behind the selected leg, in place of one that is still ahead. The pattern is the published one, else
// right turns on the present heading; a hold of the secondary plan has none. The caller has begun the modification.
void InsertHold();

// Has flight.HoldData describe the hold of the missed approach. false: there is none, or another one comes first.
bool TakeMissedApproachHold();
