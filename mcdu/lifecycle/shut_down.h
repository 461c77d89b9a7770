// ExitProgram is in common/unit.h.
#pragma once

// Stores the window's place, the flight and the configuration, as the shut-down does. It closes the simulator link and
// pauses for a second.
void SaveEverything();
