// What the keys of SID and STAR have in common.
#pragma once

// R6, once the plan is complete. From the list of runways or approaches it goes on to the procedures, which the
// periodic refresh shows; from these to LEGS.
void InsertProcedures(bool& firstView);
