// What the guidance tells the autopilot and the family's other programs.
#pragma once

// Writes the command words that have changed, all of them after the link has come back. Without the family's autopilot
// it steers the simulator's own by its heading, while LNAV is on; altitude and speed then are the pilot's.
void WriteGuidanceWords();
