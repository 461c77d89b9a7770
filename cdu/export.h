// How the library's functions are declared. Every export has a plain name, takes pointers only and returns a status.
#pragma once

#include <cmath>
#include <cstdint>

#define EXPORT extern "C" __attribute__((visibility("default"))) int32_t

namespace cdu {

constexpr int32_t kDone = 0;
constexpr int32_t kFailed = 1;
constexpr int32_t kNotConnected = 2;

// What some exports answer although they have done their work. The family's programs were written against that answer,
// so it is part of the interface; it tells them nothing about the link.
constexpr int32_t kDoneUnconfirmed = kNotConnected;

// Numbers become integers by truncation toward zero; of what does not fit, the low bits remain.
inline int64_t Whole(double value) {
  constexpr double kLimit = 9223372036854775808.0;  // 2^63
  return std::abs(value) < kLimit ? static_cast<int64_t>(value) : 0;
}
inline uint8_t Whole8(double value) {
  return static_cast<uint8_t>(Whole(value));
}
inline uint16_t Whole16(double value) {
  return static_cast<uint16_t>(Whole(value));
}
inline uint32_t Whole32(double value) {
  return static_cast<uint32_t>(Whole(value));
}

}  // namespace cdu
