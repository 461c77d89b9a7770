// How a key changes the plan, so that EXEC confirms the change and ERASE takes it back.
#pragma once

#include <functional>

// The edit tells whether it has changed anything. One that has not, such as a refused entry, begins no modification.
void Modify(const std::function<bool()>& edit);

// Begins a direct-to, or goes on with the one that is being prepared. ERASE takes it back alone: what the other side
// still works on waits beneath it.
void ModifyByDirectTo();

// The scratchpad's entry beside that row of the plan. A refused one stays there or is answered, as WptInput does it.
void ModifyByEntry(int row);
