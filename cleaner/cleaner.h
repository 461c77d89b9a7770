// Cleans cached data files of the programs in the current folder and installs a downloaded program update.
#pragma once

#include <string>

// What the program was started with: the keyword of an update ("mcduupd"), or a command line that holds "copy" and is
// run as it stands. Takes up to 15 s.
void Clean(const std::string& commandLine);
