// The fuel that the last prediction run leaves at the destination, as the pages show it.
#pragma once

#include <cstdint>
#include <string>

// For the plan on display; the secondary plan has no predictions. false: pages leave out what follows from them.
bool FuelPredicted();
int32_t FuelAtDestination();  // lb; 0 without predictions

// The same in thousands of the selected unit. While a run hands its results back, or has no fuel left, the last text
// stays: pages.DestEfobText, empty at first.
std::string DestinationFuelText();
