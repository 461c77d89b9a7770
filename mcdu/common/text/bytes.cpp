/*
 * Turns numbers into byte strings and back through the packing routines, which put the least
 * significant byte first. The functions for the opposite order reverse the string after packing or
 * before unpacking. The lock lights are passed on to the platform by key code.
 */
#include "mcdu/common/text/bytes.h"

#include <algorithm>

#include "mcdu/state/packing.h"
#include "platform/process.h"

namespace {

constexpr int kScrollLockKey = 0x91, kNumLockKey = 0x90;  // key codes of the PC keyboard

template <class T>
std::string ToBytes(T value) {
  std::string bytes;
  PutField(bytes, value);
  return bytes;
}

template <class T>
T FromBytes(std::string_view bytes) {
  T value;
  TakeField(bytes, value);
  return value;
}

std::string Reversed(std::string_view bytes) {
  return {bytes.rbegin(), bytes.rend()};
}

}  // namespace

std::string DoubleToBytes(double value) {
  return ToBytes(value);
}

double BytesToDouble(std::string_view bytes) {
  return FromBytes<double>(bytes);
}

std::string LongToBytes(int32_t value) {
  return ToBytes(value);
}

std::string IntToBytesBE(int16_t value) {
  return Reversed(ToBytes(value));
}

int16_t BytesBEToInt(std::string_view bytes) {
  if (bytes.empty()) return 0;
  // The bytes are swapped for the decoder. A single byte is both first and last, so "\x05" gives
  // 0x0505.
  return FromBytes<int16_t>(std::string{bytes.back(), bytes.front()});
}

std::string LongToBytesBE(int32_t value) {
  return Reversed(ToBytes(value));
}

std::optional<int32_t> BytesBEToLong(std::string_view bytes) {
  if (bytes.size() < sizeof(int32_t)) return std::nullopt;
  // The cut comes before the reversal; the other way round, longer input would be read from its
  // end.
  return FromBytes<int32_t>(Reversed(bytes.substr(0, sizeof(int32_t))));
}

void SetScrollLock(bool on) {
  platform::SetLockLight(kScrollLockKey, on);
}

void SetNumLock(bool on) {
  platform::SetLockLight(kNumLockKey, on);
}
