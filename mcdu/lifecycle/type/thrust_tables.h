// The N1 tables and thrust reductions of the aircraft type file. Each procedure takes its table from the line after the
// key line on.
#pragma once

#include <array>

#include "mcdu/lifecycle/type/type_file.h"

// Sets CduData.N1ToRef and N1FlexRef for the present conditions, unless they are the pilot's. false: the table has
// given no take-off N1.
bool ReadN1Takeoff(TypeFile& file);
void ReadN1Climb(TypeFile& file);     // by altitude alone: sets CduData.N1ClbRef and N1CrzRef
void ReadN1ClbTable(TypeFile& file);  // keeps the lines for the thrust cycle

// Percent, lower and upper altitude, into three elements from first on.
void ReadReduction(TypeFile& file, std::array<double, 7>& reductions, size_t first);
