// Brightness of the screen.
#pragma once

// Changes the brightness, from lowest to 1, and draws the page on display with it.
void ChangeBrightness(double by, double lowest);
