// The periodic work of the panel beside the data cycle. All of it runs on the one thread.
#pragma once

// Starts the background cycle, the clock, the thrust cycle and the second window's timer.
void StartCycles();
void StopCycles();

void Thrust_Timer();  // works the climb N1 limit out at once, after an entry

// Writes the switches of the SIM I/O page for the simulator's interface program. false: it failed, which is traced.
bool SimIoExec();
