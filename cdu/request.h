// The request chain as client and server see it in the block they share: entries one directly after the other, without
// padding, ended by a 32-bit 0. All numbers are 32 bits wide and little-endian.
//
//   read:   1, offset, size, index in the client's own list, then size bytes for the answer
//   write:  2, offset, size, then the size bytes to store
#pragma once

#include <cstddef>
#include <cstdint>

namespace cdu {

enum RequestKind : uint32_t { endMark = 0, readRequest = 1, writeRequest = 2 };

constexpr size_t kEndMarkSize = 4;
constexpr size_t kReadHeaderSize = 16;
constexpr size_t kWriteHeaderSize = 12;
constexpr uint32_t kSuccess = 1;  // the server's answer when it has carried out the whole chain

}  // namespace cdu
