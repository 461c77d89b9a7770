// What RADIO NAV and SELECTED NAVAIDS both show of the radios.
#pragma once

// Brings the received idents and the frequency texts in `pages` up to date. Without a simulator they stay.
void ReadRadios();
