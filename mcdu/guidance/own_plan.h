// The aircraft flies its own plan, also while the pilot looks at the secondary one.
#pragma once

#include "mcdu/flightplan/secondary.h"
#include "mcdu/state/plan.h"

// Runs the work with the aircraft's own plan and data in the working stores. Whatever comes of it, the plan that the
// pilot looks at comes back, or the next entry would change the other one.
template <class Work>
void WithOwnPlan(Work work) {
  if (!plan.SecondaryShown) return work();
  ReSetSecondary();
  try {
    work();
  } catch (...) {
    SetSecondary();
    throw;
  }
  SetSecondary();
}
