// What the keys of SID and STAR have in common.
#pragma once

#include "mcdu/state/records.h"

// R6, once the plan is complete. From the list of runways or approaches it goes on to the procedures, which the
// periodic refresh shows; from these to LEGS.
void InsertProcedures(bool& firstView);

// The airport may have changed since the page's lists were loaded: a new route from the other side, a diversion. A row
// key then chooses nothing and has the lists loaded again.
bool ListsAreForAnother(const Text<4>& airport);
