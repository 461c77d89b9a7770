// Keeps the plan in use consistent after every edit, so that no editor has to.
#pragma once

#include "mcdu/state/records.h"

// The fix on the final course of an approach that has none of its own.
inline bool IsCourseFix(const LegRec& leg) {
  return leg.Code == (kLegDirectTo | kLegAtDestination);
}

// Removes repeated legs and those whose ident begins with code 0, ends the plan at the destination, and keeps the
// starting point, the course fix of the approach, a hold's altitude and the counters of SetData in step with the plan,
// and the cruise level at or below the type's ceiling.
void TidyPlan();
