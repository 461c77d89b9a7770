// The numbered scratchpad messages that watch the flight.
#pragma once

void WatchFlight();  // posts a message while its condition holds, and removes it afterwards. Events may run meanwhile
