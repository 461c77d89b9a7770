#include "dravlink/packets.h"

#include <algorithm>
#include <initializer_list>

namespace dravlink {
namespace {

constexpr int CONTROL = 0, DISPLAY = 1, TYPE_BITS = 3;  // in the header's first byte; its other three are 0
constexpr int POSITION_TYPE_SHIFT = 2, FONT_SHIFT = 3, FLAG_SHIFT = 7;
constexpr size_t SUBTYPE_AT = 4, COUNT_AT = 5, CODES_AT = 7, X_AT = 8;

std::string Bytes(std::initializer_list<int> values) {
  std::string bytes;
  for (const int value : values) bytes += static_cast<char>(value);
  return bytes;
}

// A payload that is too short reads as if filled with 0.
uint8_t At(std::string_view payload, size_t index) {
  return index < payload.size() ? static_cast<uint8_t>(payload[index]) : 0;
}

}  // namespace

std::string Payload(const DisplayPacket& packet) {
  const int header =
      DISPLAY | packet.positionType << POSITION_TYPE_SHIFT | packet.font << FONT_SHIFT | packet.flag << FLAG_SHIFT;
  return Bytes({header, 0, 0, 0, packet.size, packet.red, packet.green, packet.blue, packet.x, packet.x >> 8, packet.y,
                packet.y >> 8, static_cast<int>(packet.text.size())}) +
         packet.text;
}

std::string Payload(Control subtype, bool flag) {
  return Bytes({CONTROL | flag << FLAG_SHIFT, 0, 0, 0, static_cast<int>(subtype)});
}

std::optional<PacketKey> KeyOf(std::string_view payload) {
  if ((At(payload, 0) & TYPE_BITS) != DISPLAY) return {};
  PacketKey key;
  constexpr size_t half = PacketKey().size() / 2;
  for (size_t i = 0; i < half; ++i) {
    key[i] = At(payload, X_AT + i);
    key[half + i] = At(payload, i);
  }
  return key;
}

std::optional<std::string_view> KeyCodes(std::string_view payload) {
  if ((At(payload, 0) & TYPE_BITS) != CONTROL || Control{At(payload, SUBTYPE_AT)} != Control::keys) return {};
  return payload.substr(std::min(CODES_AT, payload.size()), At(payload, COUNT_AT));
}

std::string LogPayload(std::string_view line) {
  std::string utf16;
  for (const char character : line) utf16 += {character, 0};
  return utf16.append(2, 0);
}

}  // namespace dravlink
