// The diagnostic text of the main window.
#pragma once

#include <string>

std::string StatusText();  // how the flight stands now, in lines
