// What RADIO NAV and SELECTED NAVAIDS both show of the radios.
#pragma once

#include <string>

// Brings the received idents and the frequency texts in `pages` up to date. Without a simulator they stay.
void ReadRadios();

std::string Vor1Ident();  // as markup; the simulator knows nothing of this receiver
