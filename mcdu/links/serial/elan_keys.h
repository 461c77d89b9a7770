// What the bytes of the Elan unit mean in its two protocols. One without a key gives the UnitKey that presses nothing.
#pragma once

#include "mcdu/links/unit_key.h"

UnitKey ElanStandardKey(char code);
UnitKey ElanFastKey(char code);
