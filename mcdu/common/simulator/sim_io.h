// The switches of the simulator's interface program.
#pragma once

// Writes the switches of the SIM I/O page for the simulator's interface program. false: it failed, which is traced.
bool SimIoExec();
