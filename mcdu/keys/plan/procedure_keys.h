// What the keys of SID and STAR have in common.
#pragma once

#include "mcdu/state/records.h"

// R6, once the plan is complete. From the list of runways or approaches it goes on to the procedures, which the
// periodic refresh shows; from these to LEGS.
void InsertProcedures(bool& firstView);

// The two sides share the lists, so the other one may have loaded another airport's or changed this one. A row key then
// chooses nothing and has the lists loaded again.
bool ListsAreForAnother(const Text<4>& airport);
