// The link to an EHID server, over which a cockpit unit sends its keys and gets its lights and power.
#pragma once

// One round: connects, four times a run at most and never again once the server has answered; then serves the lights
// and presses the keys that have come. Events run in it, but must not call it again.
void EhidPoll();

void EhidClose();  // at shut-down: an empty screen, then the unit's power goes off
