// Everything that the library keeps between two calls, for as long as it is loaded. Closing the link resets none of it
// but what the link itself needs.
#pragma once

#include <array>
#include <cstdint>

#include "cdu/ipc_client.h"
#include "cdu/layout.h"

namespace cdu {

struct State {
  IpcClient LinkClient;
  bool SimConnected = false;  // also false while LinkClient is open on a server that no longer answers
  int32_t SimWindow = 0;      // number of the server last found
  int SimTitle = 0;           // first character of its title, -128 to 127
  uint16_t SimKind = 0;       // 0, 1 or 2
  uint16_t ReadMask = 0;      // bits that choose blocks of the poll
  uint16_t LayerHeight = 0;   // height for the weather layers
  std::array<char, kLayout.size> OffsetCache{};
  std::array<uint16_t, kRowCount> RequestFlags{};  // not 0: the next poll reads or sends the row's group
};
extern State state;

}  // namespace cdu
