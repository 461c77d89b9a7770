// Flight plans shared with the simulator, in the folder "fsplans" at the root of its drive or computer.
#pragma once

#include <string>

constexpr char kNoSimFolder[] = "FS PATH NOT FOUND";

// Begins a new flight, on INIT, with the plan that was saved there last. Without a folder or a sound plan nothing
// changes. Returns the answer that is still to be shown, empty when there is none: an entry made meanwhile counts
// again.
std::string ImportSimPlan();

// Puts the plan on display there, in place of the one that was put there before and under the next number; a copy stays
// in the unit's folder. false: it has not arrived, and the one before stands.
bool ShareSimPlan();
