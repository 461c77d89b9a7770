// The cost-index table of the aircraft type file and the speed schedule that follows from it.
#pragma once

#include "mcdu/lifecycle/type/type_file.h"

void ReadCostIndexTable(TypeFile& file);  // from the line after the key line on
void UseStandardCostIndexTable();         // for a type without one

// Sets the climb, cruise and descent speeds and the descent angle for CduData.CostIndex, unless that is negative.
void SetEconomySpeeds(bool interpolate);
