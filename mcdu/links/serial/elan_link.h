// The link to the Elan unit on a serial port. In the standard protocol it shows the screen and sends its keys; in the
// fast one it is a keyboard only. ElanProc, its poll, and ElanShowFailure stand in common/unit.h.
// Each frame blocks the thread for 0.16 s, which the unit needs to draw it; keys wait meanwhile.
#pragma once

#include <string>

void ElanShowPage(bool cleared);                      // from the main window's labels; cleared: it replaces the screen
void ElanShowScratchpad(const std::string& caption);  // at each change of the label

void ElanClose();  // at shut-down: the end frame, which nothing follows, and a pause of 3 s
