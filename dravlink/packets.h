// The payloads of the pipes, byte by byte. Numbers have their low byte first.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace dravlink {

constexpr size_t kLongestText = 254;      // characters
constexpr size_t kLongestPayload = 4096;  // bytes, of one that is received

struct DisplayPacket {
  bool positionType = false, flag = false;
  uint8_t font = 0;  // 0-15
  uint8_t size = 0, red = 0, green = 0, blue = 0;
  uint16_t x = 0, y = 0;
  std::string text;  // as it travels, with the closing 0 where the writer counts one
};
std::string Payload(const DisplayPacket& packet);

enum class Control : uint8_t { keys = 1, clearScreen = 3, sync = 4 };
std::string Payload(Control subtype, bool flag);

// X, Y and header: what tells display packets apart, and an echo which one it answers.
using PacketKey = std::array<uint8_t, 8>;
std::optional<PacketKey> KeyOf(std::string_view payload);  // nothing: no display packet

// The codes of a key packet, no more than it really holds. Nothing: another kind of packet.
std::optional<std::string_view> KeyCodes(std::string_view payload);

std::string LogPayload(std::string_view line);  // UTF-16 with a closing 0

}  // namespace dravlink
