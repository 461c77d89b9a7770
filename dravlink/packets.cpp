#include "dravlink/packets.h"

#include <algorithm>
#include <initializer_list>

namespace dravlink {
namespace {

constexpr int kControl = 0, kDisplay = 1, kTypeBits = 3;  // in the header's first byte; its other three are 0
constexpr int kPositionTypeShift = 2, kFontShift = 3, kFlagShift = 7;
constexpr size_t kSubtypeAt = 4, kCountAt = 5, kCodesAt = 7, kXAt = 8;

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
      kDisplay | packet.positionType << kPositionTypeShift | packet.font << kFontShift | packet.flag << kFlagShift;
  return Bytes({header, 0, 0, 0, packet.size, packet.red, packet.green, packet.blue, packet.x, packet.x >> 8, packet.y,
                packet.y >> 8, static_cast<int>(packet.text.size())}) +
         packet.text;
}

std::string Payload(Control subtype, bool flag) {
  return Bytes({kControl | flag << kFlagShift, 0, 0, 0, static_cast<int>(subtype)});
}

std::optional<PacketKey> KeyOf(std::string_view payload) {
  if ((At(payload, 0) & kTypeBits) != kDisplay) return {};
  PacketKey key;
  constexpr size_t kHalf = PacketKey().size() / 2;
  for (size_t i = 0; i < kHalf; ++i) {
    key[i] = At(payload, kXAt + i);
    key[kHalf + i] = At(payload, i);
  }
  return key;
}

std::optional<std::string_view> KeyCodes(std::string_view payload) {
  if ((At(payload, 0) & kTypeBits) != kControl || Control{At(payload, kSubtypeAt)} != Control::keys) return {};
  return payload.substr(std::min(kCodesAt, payload.size()), At(payload, kCountAt));
}

std::string LogPayload(std::string_view line) {
  std::string utf16;
  for (const char character : line) utf16 += {character, 0};
  return utf16.append(2, 0);
}

}  // namespace dravlink
