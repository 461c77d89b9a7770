// The keys of the cockpit units act as the panel's own.
#pragma once

#include "mcdu/links/unit_key.h"

void ObeyUnitKey(UnitKey key);
