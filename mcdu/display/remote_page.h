// The second side's page on its way to a remote unit, which meets this program in the simulator's offsets only.
#pragma once

#include <string>

// Sends the page unless it is the one sent last, and keeps its large lines for the line-select keys. The load word goes
// out at once, the page with the next poll: a reader tells a new page by its first byte, which counts from 1 to 30.
void PushRemotePage(const std::string& markup);
