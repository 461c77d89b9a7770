// The fuel that the last prediction run leaves at the destination, as the pages show it.
#pragma once

#include <cstdint>
#include <string>

bool FuelPredicted();         // false: pages leave out whatever follows from the predicted fuel
int32_t FuelAtDestination();  // lb; 0 without predictions

// The same in thousands of the selected unit. While a run hands its results back, or has no fuel left, the last text
// stays: pages.DestEfobText, empty at first.
std::string DestinationFuelText();
