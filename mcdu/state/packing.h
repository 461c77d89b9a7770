// The packed form of the records: every field in order, little-endian, without padding. It is derived from the one
// list of fields that each record gives in Fields(); no struct is ever read or written as raw memory.
#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>

#include "mcdu/state/fixed_text.h"

static_assert(std::endian::native == std::endian::little, "record files are little-endian");

// A truth value as the records store it: 16 bits, -1 for true. Any value but 0 counts as true and is kept as it is.
class Flag {
 public:
  constexpr Flag() = default;
  constexpr Flag(bool on) : word_(on ? -1 : 0) {}
  constexpr operator bool() const { return word_ != 0; }

 private:
  template <class T>
  friend void PutField(std::string&, const T&);
  template <class T>
  friend void TakeField(std::string_view&, T&);
  int16_t word_ = 0;
};

template <class T>
concept Record = requires(T& r) {
  T::Fields(r);
};

namespace packing {

template <class T>
struct Size {
  static constexpr size_t value = sizeof(T);
};
template <size_t N>
struct Size<Text<N>> {
  static constexpr size_t value = N;
};
template <class T, size_t N>
struct Size<std::array<T, N>> {
  static constexpr size_t value = N * Size<T>::value;
};
template <class... F>
struct Size<std::tuple<F&...>> {
  static constexpr size_t value = (Size<F>::value + ... + 0);
};
template <Record T>
struct Size<T> {
  static constexpr size_t value = Size<decltype(T::Fields(std::declval<T&>()))>::value;
};

template <class T>
struct IsArray : std::false_type {};
template <class T, size_t N>
struct IsArray<std::array<T, N>> : std::true_type {};
template <class T>
struct IsText : std::false_type {};
template <size_t N>
struct IsText<Text<N>> : std::true_type {};

}  // namespace packing

template <class T>
constexpr size_t PackedSize = packing::Size<T>::value;

template <class T>
void PutField(std::string& out, const T& field) {
  if constexpr (Record<T>) {
    std::apply([&](const auto&... f) { (PutField(out, f), ...); }, T::Fields(field));
  } else if constexpr (packing::IsArray<T>::value) {
    for (const auto& element : field) PutField(out, element);
  } else if constexpr (packing::IsText<T>::value) {
    out += field.Full();
  } else if constexpr (std::is_same_v<T, Flag>) {
    PutField(out, field.word_);
  } else {
    static_assert(std::is_arithmetic_v<T>);
    out.append(reinterpret_cast<const char*>(&field), sizeof field);
  }
}

// Takes the field from the front of the bytes; where they end, the rest of the field is 0.
template <class T>
void TakeField(std::string_view& in, T& field) {
  const auto take = [&in](char* to, size_t size) {
    const size_t there = std::min(size, in.size());
    std::memset(to, 0, size);
    std::memcpy(to, in.data(), there);
    in.remove_prefix(there);
  };
  if constexpr (Record<T>) {
    std::apply([&](auto&... f) { (TakeField(in, f), ...); }, T::Fields(field));
  } else if constexpr (packing::IsArray<T>::value) {
    for (auto& element : field) TakeField(in, element);
  } else if constexpr (packing::IsText<T>::value) {
    take(field.Data(), PackedSize<T>);
  } else if constexpr (std::is_same_v<T, Flag>) {
    TakeField(in, field.word_);
  } else {
    static_assert(std::is_arithmetic_v<T>);
    take(reinterpret_cast<char*>(&field), sizeof field);
  }
}

template <Record T>
std::string Pack(const T& record) {
  std::string bytes;
  bytes.reserve(PackedSize<T>);
  PutField(bytes, record);
  return bytes;
}

// The record that begins at the first byte; fields that the bytes do not reach are 0.
template <Record T>
T Unpack(std::string_view bytes) {
  T record;
  TakeField(bytes, record);
  return record;
}
