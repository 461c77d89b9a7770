// The compressor of the pages for a remote unit. Other programs read its streams, so every byte is fixed:
//   stored  "HE0" CR, the text
//   coded   "HE3" CR, the exclusive or of all bytes, their number (4 bytes), the number of different ones (2), each of
//           these with the length of its code, the bits of these codes, the bits of the text
// Numbers have their low byte first; bits fill a byte from its lowest, and each of the two runs begins a new byte.
#pragma once

#include <string>
#include <string_view>

std::string HuffEncodeString(std::string_view text);  // the stream may hold bytes of 0
