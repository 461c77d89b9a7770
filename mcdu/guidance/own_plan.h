// The aircraft flies its own plan, also while the pilot looks at the secondary one.
#pragma once

#include "mcdu/flightplan/secondary.h"
#include "mcdu/state/plan.h"

// Runs the work with the aircraft's own plan and data in the working stores.
template <class Work>
void WithOwnPlan(Work work) {
  if (!plan.SecondaryShown) return work();
  // The rows of ROUTE have no secondary store; an edit of the secondary plan would lose its own ten times a second.
  const List<RouteExtraRec> rows = plan.RouteExtra;
  ReSetSecondary();
  work();
  SetSecondary();
  if (plan.SecondaryShown) plan.RouteExtra = rows;
}
