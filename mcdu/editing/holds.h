// Holds enter and leave the plan, as the legs that flightplan/legs.h describes. flight.HoldData has the pattern, so
// the plan has one hold ahead at most.
#pragma once

// Puts a hold behind the selected leg, in place of one that is still ahead. The pattern is the published one, else
// right turns on the present heading; a hold of the secondary plan has none. The caller has begun the modification.
void InsertHold();

void RemoveHoldGap(int row);  // the gap that came with the hold leg in that row, if it is still there
void RemoveHolds(int first);  // every hold from that row on, with its gap

// Has flight.HoldData describe the hold of the missed approach. false: there is none, or another one comes first.
bool TakeMissedApproachHold();
