// The periodic work of the panel beside the data cycle. All of it runs on the one thread.
#pragma once

// Starts the background cycle, the clock, the thrust cycle and the second window's timer. From then on the keys
// of the cockpit units act.
void StartCycles();
void StopCycles();
