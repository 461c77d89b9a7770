// The links to the two FSC units: their keys, lights and brightness knobs. Unit 2 works on the second side.
#pragma once

// One round for a unit: connects, once a run; then serves its lights and presses the keys that have come. Events run
// in it, but must not call it again.
void FscPoll1();
void FscPoll2();

void FscClose();  // at shut-down: the units are left empty and dark
