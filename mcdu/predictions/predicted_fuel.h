// The fuel that the last prediction run leaves at the destination.
#pragma once

#include <cstdint>

// For the plan on display; the secondary plan has no predictions. false: pages leave out what follows from them.
bool FuelPredicted();
int32_t FuelAtDestination();  // lb; 0 when the tanks run dry on the way, and without predictions
