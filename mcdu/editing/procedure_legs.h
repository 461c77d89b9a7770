// Takes procedures out of the plan, and leaves what other parts of it still need.
#pragma once

#include "mcdu/flightplan/parts.h"

// Removes the legs of these parts. A fix that one of them shares with a part that stays remains as that part has it,
// with what the pilot has entered there and with a hold at it. A hold that is being flown remains in any case, as a leg
// of the route. SetData must still name the procedures and their runways: they are looked up in the files.
void RemoveParts(const Parts& leaving);
