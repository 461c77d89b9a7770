// The small pieces that pages are written from.
#pragma once

#include <string>
#include <string_view>

#include "mcdu/common/text/numbers.h"
#include "mcdu/labels/markup.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/records.h"
#include "mcdu/state/screen.h"

inline std::string Boxes(size_t count) {  // an entry that the pilot must make
  return std::string(count, kBox);
}
inline std::string Dashes(size_t count) {  // a value that is not known
  return std::string(count, '-');
}

inline std::string Degrees(double course) {  // "090" and the degree mark
  return Format(course, "000") + screen.DegreeMark;
}

inline std::string OnOff(bool on) {
  return on ? "ON" : "OFF";
}

// A value that only the simulator knows: dashes while there is no link to it.
inline std::string Polled(const std::string& value) {
  return aircraft.LinkActive ? value : Dashes(3);
}

// A stored text in its full width, shown character for character.
template <size_t N>
std::string Plain(const Text<N>& text) {
  return PlainText(std::string(text.Full()));
}

// The same for the code of an airport, which is entry boxes until it is set.
inline std::string Icao(const Text<4>& code) {
  return code.First() == kBox ? Boxes(4) : Plain(code);
}

// The tag of a field whose line is worked out: Tag("tl", 3) is "[tl3]".
inline std::string Tag(std::string_view selector, int line) {
  return "[" + std::string(selector) + std::to_string(line) + "]";
}
