// Who this station is. The words by which a second unit follows this one are in common/unit.h.
#pragma once

#include "mcdu/common/unit.h"

void GetStationName();  // this computer's name into session.ComputerName
