// The guidance cycle.
#pragma once

// Tidies the plan in use, sequences it and works out where, how high and how fast to fly. Runs in every data cycle and
// after every edit of the plan.
void UpdateGuidance();

// In the middle of an edit: the plan is tidied, but no leg of it is begun or passed.
void TidyUnfinishedPlan();
