// The secondary plan. All pages and editors work on the working stores, so its own are swapped in while it is shown.
#pragma once

// Swaps the secondary plan in, when the pilot looks at it and it is not in yet.
void SetSecondary();

// Swaps it out again, when it is in; side.ShowSecondary stays. Also before the plan is stored in a file.
void ReSetSecondary();

// The pilot leaves the secondary plan: it is swapped out and stays out.
void BackToPrimaryPlan();

// Between the working stores and those of the secondary plan: legs, records and all else that a plan has of its own.
void CopyToSecondary();
void CopyFromSecondary();

bool SecondaryHasOrigin();        // asked while it is swapped out
bool ShownPlanBeginsElsewhere();  // the secondary plan is in, and its origin is not that of the flight
