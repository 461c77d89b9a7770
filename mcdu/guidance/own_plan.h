// The aircraft flies its own plan, also while the pilot looks at the secondary one.
#pragma once

#include "mcdu/flightplan/secondary.h"
#include "mcdu/flightplan/state.h"

// Runs the work with the aircraft's own plan and data in the working stores.
template <class Work>
void WithOwnPlan(Work work) {
  if (!flightplan.SecondaryShown) return work();
  // The rows of ROUTE have no secondary store; an edit of the secondary plan would lose its own ten times a second.
  const List<RouteExtraRec> rows = flightplan.RouteExtra;
  ReSetSecondary();
  work();
  SetSecondary();
  if (flightplan.SecondaryShown) flightplan.RouteExtra = rows;
}
