// Colours at the brightness that the pilot has set.
#pragma once

#include <cstdint>

// The colour (0x00BBGGRR) as the labels show it at the present brightness: black (1) while the screen is dark,
// unchanged while a cockpit unit shows the screen.
int32_t setBrite(int32_t colour);
