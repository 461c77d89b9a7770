// The screens of the FSC units.
#pragma once

// Brings the unit of the side that is in up to date with lines 1 to 13 of the screen model and with the dark state.
// Without unit 1 neither gets a screen. A unit that lights up asks for a page, which leads back here.
void FscScreen();
