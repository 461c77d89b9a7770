// Fuel that the pilot types goes into the simulator's tanks.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// Pounds for an entry in the selected unit, or in thousands of it; "CLR" and an empty entry are 0. Nothing for a
// negative number or one too large to store: the key refuses it.
std::optional<double> EnteredFuel(std::string_view entry);

// Fills the main tanks first, then the centre tank, then the auxiliary ones, empties all others and sends that at once.
// What does not fit is not loaded.
void LoadTanks(double pounds);

void SetTankLevel(int32_t levelOffset, double percent);  // goes out with the next exchange
