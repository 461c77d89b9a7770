// The key codes of the network units. Both makes number their page keys, line keys, digits and letters alike; the
// other keys differ. A code without a key gives the UnitKey that presses nothing.
#pragma once

#include "mcdu/links/unit_key.h"

UnitKey EhidKey(int code);
UnitKey FscKey(int code);

constexpr int kFscHeldClr = 0x09;  // the CLR key that empties the scratchpad when it is held
