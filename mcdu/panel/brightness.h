// Brightness of the screen.
#pragma once

#include <cstdint>

// The colour (0x00BBGGRR) as the labels show it at the present brightness: black (1) while the screen is dark,
// unchanged while a cockpit unit shows the screen.
int32_t setBrite(int32_t colour);

// Changes the brightness, from lowest to 1, and draws the page on display with it.
void ChangeBrightness(double by, double lowest);
