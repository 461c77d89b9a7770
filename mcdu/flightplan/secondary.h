// The secondary plan. All pages and editors work on the working stores, so its own are swapped in while it is shown.
#pragma once

// Swaps the secondary plan in, when the pilot looks at it and it is not in yet.
void SetSecondary();

// Swaps it out again, when it is in; side.ShowSecondary stays. Also before the plan is stored in a file.
void ReSetSecondary();

// The pilot leaves the secondary plan: it is swapped out and stays out.
void BackToPrimaryPlan();

void CopyToSecondary();     // legs, missed approach and records of the plan in the working stores
bool SecondaryHasOrigin();  // asked while it is swapped out
