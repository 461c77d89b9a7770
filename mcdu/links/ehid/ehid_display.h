// The display of the EHID unit. It takes text with escape sequences that look like a terminal's and are none: positions
// have the column first and count from 0, 50 and 51 choose small and large characters, 34 is white and 38 amber.
#pragma once

#include <string>

// Adds a run of text to the screen that EhidDisplay sends. "|" stands for ESC. Column 0 of row 0 gives no position,
// column -1 forces it; an attribute or size of 0 is left out.
void AnsiLine(const std::string& text, int column, int row, int attribute, int size);
void EhidDisplay();  // what has been collected is sent, or dropped while the unit's display is not known

void EhidText(const std::string& scratchpad);  // sends the bottom line at once; a message's code makes it amber

// ShowScreen's steps for this unit, in its order.
void EhidFollowScratchpad(const std::string& caption);  // sends it when it is new
void EhidSwitchPower(bool dark);                        // blocks for 0.6 s
bool EhidScreenOwed();                                  // the unit has had no whole screen yet
void EhidScreen();                                      // lines 1 to 13 of the screen model
