// The holding pattern that belongs to a hold leg before the pilot has said anything about it.
#pragma once

#include "mcdu/flightplan/lookup.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// Fills flight.HoldData for a hold at legs[row]: the published holding of that fix, else right turns of one minute on
// the course that leads into it from the legs before. The speed (kt) is taken where none is published.
void TakeHoldDefaults(const List<LegRec>& legs, int row, int speed);

void TakePattern(const LegRec& fix, const PublishedHold& pattern);  // the same with all values given

bool HoldIsAt(const LegRec& fix);  // flight.HoldData describes a hold at that leg's fix

bool ShownHoldIsFlown();  // the aircraft is in the hold of the plan on display: never in that of the secondary plan
int NextHoldRow();        // the first hold leg of the plan from the active leg on; 0: none

void RemoveHoldGap(int row);  // the gap that came with the hold leg in that row, if it is still there
void RemoveHolds(int first);  // every hold from that row on, with its gap
