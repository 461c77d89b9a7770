// An aircraft that is in the air without a plan or without a cruise level, as after a situation has been loaded.
#pragma once

// Commands the altitude and the speed that it has, in place of the targets worked out before, until there are both or
// its descent to a destination begins. One that has taken off so goes on to the altitude that counts without a cruise
// level.
void KeepUnplannedFlight();
