// The prediction run as the rest of the program starts it.
#pragma once

// Flies the plan in use ahead in memory, hands the predicted values back to the plan, the pages and the guidance, and
// publishes the plan files for the display programs. While a modification waits for EXEC it only publishes the plan.
// Lets events run now and then; a call made meanwhile returns at once. What an event changes in the plan stays changed.
void CalcPredictions();
