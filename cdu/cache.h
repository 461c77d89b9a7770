// What the last polls brought, and what the next one is to fetch or send.
//
//   u16(0x0898)             the 16-bit word at offset 0x0898
//   u16({0x0BD0, 0x0BB2})   the polls read this offset twice: the image of the group that begins with 0x0BB2
//   Ask(0x0898)             the next poll fetches the group that begins with 0x0898
//   Put({0x07E2, Sent(0x07E2)}, value), Ask(Sent(0x07E2))   the next poll sends it
//
// Offsets are looked up when the library is compiled. One that no poll reads, or that is not unique, does not compile.
#pragma once

#include <cstdint>
#include <cstring>

#include "cdu/layout.h"
#include "cdu/state.h"

namespace cdu {

// A value in the cache, so many bytes wide.
template <int width>
struct At {
  consteval At(int offset, int source = kAnyImage) : position(Find(offset, width, source)) {}
  char* Bytes() const { return &state.OffsetCache[position]; }
  int position;
};

template <typename T>
T Get(At<sizeof(T)> at) {
  T value;
  std::memcpy(&value, at.Bytes(), sizeof value);
  return value;
}

template <typename T>
void Put(At<sizeof(T)> at, T value) {
  std::memcpy(at.Bytes(), &value, sizeof value);
}

inline int byte(At<1> at) {
  return Get<uint8_t>(at);
}
inline int u16(At<2> at) {
  return Get<uint16_t>(at);
}
inline int s16(At<2> at) {
  return Get<int16_t>(at);
}
inline uint32_t u32(At<4> at) {
  return Get<uint32_t>(at);
}
inline int32_t s32(At<4> at) {
  return Get<int32_t>(at);
}
inline float f32(At<4> at) {
  return Get<float>(at);
}
inline double dbl(At<8> at) {
  return Get<double>(at);
}

constexpr int Sent(int group) {
  return group | kStaged;
}

struct Group {
  consteval Group(int offset) : flag(FlagOf(offset)) {
    if (flag < 0) NoSuchImage();
  }
  int flag;
};

inline void Ask(Group group, uint16_t request = 1) {
  state.RequestFlags[group.flag] = request;
}

// Queues a value at once; the next exchange of any kind carries it.
template <typename T>
bool WriteAt(uint32_t offset, T value) {
  return state.LinkClient.Write(offset, sizeof value, &value);
}

}  // namespace cdu
