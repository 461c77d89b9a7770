// The cruise level, which INIT and PROG both take.
#pragma once

#include <string_view>

std::string_view WithoutFl(std::string_view entry);  // "FL350" is "350"

// "FL350", "350" or "35000" becomes the cruise altitude, "CLR" takes it away; new predictions are asked for. false:
// the entry is no level, too high for the type, or would not be flown in the descent; it has been refused and the
// altitude stays.
bool EnterCruiseLevel(std::string_view entry);
