#include "simulator/terminal.h"

#include <charconv>
#include <cstdio>
#include <sstream>

namespace simulator {

const char* const TERMINAL_HELP =
    "takeoff     the aircraft takes off\n"
    "toga        thrust levers to TO GA: with flaps out in flight, a go-around\n"
    "climb       thrust levers back to CLB\n"
    "state       where the aircraft is and what it does; an empty line does the same\n"
    "088C        prints the 16-bit word at this hexadecimal offset\n"
    "088C 16383  writes it";

namespace {

constexpr uint32_t THROTTLE = 0x088C, THRUST_DETENT = 0x48F2;
constexpr int FULL_THROTTLE = 16383, CLB = 4, TOGA = 6;

template <class Number>
bool Read(const std::string& text, Number& number, int base) {
  const char* const end = text.data() + text.size();
  const auto [after, error] = std::from_chars(text.data(), end, number, base);
  return error == std::errc() && after == end;
}

}  // namespace

std::string Answer(const std::string& line, OffsetServer& offsets, Aircraft& aircraft) {
  const auto write = [&](uint32_t offset, int value) {
    offsets.Put(offset, static_cast<uint16_t>(value));
    aircraft.Obey({.write = true, .offset = offset, .size = sizeof(uint16_t), .bytes = {}});
  };
  std::string first, second;
  std::istringstream(line) >> first >> second;

  if (first == "takeoff") write(THROTTLE, FULL_THROTTLE);
  if (first == "takeoff" || first == "climb") write(THRUST_DETENT, CLB);
  if (first == "toga") write(THRUST_DETENT, TOGA);
  for (const char* word : {"takeoff", "climb", "toga", "state", ""})
    if (first == word) return aircraft.ToText();

  uint16_t offset = 0;
  int value = 0;
  if (!Read(first, offset, 16) || (!second.empty() && !Read(second, value, 10))) return TERMINAL_HELP;
  if (!second.empty()) write(offset, value);
  char text[16];
  std::snprintf(text, sizeof text, "%04X %d", offset, offsets.Get<uint16_t>(offset));
  return text;
}

}  // namespace simulator
