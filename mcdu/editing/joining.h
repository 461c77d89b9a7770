// Where the aircraft takes up a plan that has just replaced the one in use.
#pragma once

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

void BeginAtOrigin();  // on the ground: nothing of the plan has been flown

// In flight: the plan goes on with the fix of the leg that was being flown, when it holds that. Else it goes on with
// the nearest fix ahead, short of its first gap and no farther than the beginning of its approach, or else with a gap.
// The legs before are dropped. Given are the legs of the plan before, and which of them was being flown.
void JoinPlan(const List<LegRec>& before, int active);
