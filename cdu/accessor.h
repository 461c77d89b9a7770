// Most exports are accessors: they hand out values of the last poll and ask the next one to fetch them again. They
// stand in tables, one row each:
//
//   ACCESSOR(name, link, asks, result, outputs in order...);
//
//   link     kCached: answers without a link too; kLinked: returns 2 then, and does nothing
//   asks     Asks(0x0898) for the groups that the next poll shall fetch, Asks() for none
//   outputs  doubles, or 32-bit integers where Long(...) or 16-bit ones where Short(...) stands
#pragma once

#include <cstring>
#include <initializer_list>

#include "cdu/cache.h"
#include "cdu/export.h"
#include "cdu/units.h"

namespace cdu {

enum Link : bool { kCached, kLinked };

// One output: the value, and how many bytes of the caller's variable it fills.
struct Output {
  template <typename Number>
  Output(Number number) : value(static_cast<double>(number)) {}
  Output(double number, int bytes) : value(number), width(bytes) {}
  double value;
  int width = sizeof(double);
};
inline Output Long(double value) {
  return {value, sizeof(int32_t)};
}
inline Output Short(double value) {
  return {value, sizeof(int16_t)};
}

inline void Give(std::initializer_list<void*> variables, std::initializer_list<Output> outputs) {
  const Output* output = outputs.begin();
  for (void* variable : variables) {
    if (output->width == sizeof(double)) {
      std::memcpy(variable, &output->value, sizeof(double));
    } else {
      const int64_t whole = Whole(output->value);
      std::memcpy(variable, &whole, output->width);  // the low bytes come first
    }
    ++output;
  }
}

// The first flag counts 1, the next 2, then 4 and so on.
inline int Bits(std::initializer_list<bool> bits) {
  int sum = 0, value = 1;
  for (const bool bit : bits) {
    if (bit) sum += value;
    value *= 2;
  }
  return sum;
}

inline void Asks() {}
inline void Asks(Group group) {
  Ask(group);
}
inline void Asks(Group first, Group second) {
  Ask(first), Ask(second);
}
inline void Asks(Group first, Group second, Group third) {
  Ask(first), Ask(second), Ask(third);
}

}  // namespace cdu

// clang-format off
// The parameter list has one pointer for each output: for three of them "void* o, void* o1, void* o11". The preprocessor
// does not repeat by itself, so REPEAT makes it look again and again at what is left.
#define REPEAT(...) AGAIN_16(AGAIN_16(AGAIN_16(AGAIN_16(__VA_ARGS__))))
#define AGAIN_16(...) AGAIN_4(AGAIN_4(AGAIN_4(AGAIN_4(__VA_ARGS__))))
#define AGAIN_4(...) AGAIN(AGAIN(AGAIN(AGAIN(__VA_ARGS__))))
#define AGAIN(...) __VA_ARGS__
#define NOTHING
#define POINTERS(name, output, ...) void* name __VA_OPT__(, MORE_POINTERS NOTHING ()(name##1, __VA_ARGS__))
#define MORE_POINTERS() POINTERS
#define NAMES(name, output, ...) name __VA_OPT__(, MORE_NAMES NOTHING ()(name##1, __VA_ARGS__))
#define MORE_NAMES() NAMES

#define ACCESSOR(name, link, asks, result, ...)                  \
  EXPORT name(REPEAT(POINTERS(o, __VA_ARGS__))) {                \
    if (link == kLinked && !state.SimConnected) return kNotConnected; \
    asks;                                                        \
    Give({REPEAT(NAMES(o, __VA_ARGS__))}, {__VA_ARGS__});        \
    return result;                                               \
  }
// clang-format on
