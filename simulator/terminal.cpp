/*
 * Carries out one typed line and returns the text to print. A word for the aircraft becomes writes
 * to the thrust offsets and is answered with the aircraft's state; anything else must be a
 * hexadecimal offset, with or without a decimal value to write. Writes take the same way as those
 * of a client: first into the offsets, then to the aircraft as a request.
 */
#include "simulator/terminal.h"

#include <charconv>
#include <cstdio>
#include <sstream>

namespace simulator {

const char* const kTerminalHelp =
    "takeoff     the aircraft takes off\n"
    "toga        thrust levers to TO GA: with flaps out in flight, a go-around\n"
    "climb       thrust levers back to CLB\n"
    "state       where the aircraft is and what it does; an empty line does the same\n"
    "088C        prints the 16-bit word at this hexadecimal offset\n"
    "088C 16383  writes it";

namespace {

constexpr uint32_t kThrottle = 0x088C, kThrustDetent = 0x48F2;
constexpr int kFullThrottle = 16383, kClb = 4, kToga = 6;

template <class Number>
bool Read(const std::string& text, Number& number, int base) {
  const char* const end = text.data() + text.size();
  const auto [after, error] = std::from_chars(text.data(), end, number, base);
  // The whole word must be used up, so "5584h" is no number.
  return error == std::errc() && after == end;
}

}  // namespace

std::string Answer(const std::string& line, OffsetServer& offsets, Aircraft& aircraft) {
  const auto write = [&](uint32_t offset, int value) {
    offsets.Put(offset, static_cast<uint16_t>(value));
    // The request carries no bytes; the value stands only in the offsets, so it must be put there
    // first.
    aircraft.Obey({.write = true, .offset = offset, .size = sizeof(uint16_t), .bytes = {}});
  };
  std::string first, second;
  std::istringstream(line) >> first >> second;

  if (first == "takeoff") write(kThrottle, kFullThrottle);
  if (first == "takeoff" || first == "climb") write(kThrustDetent, kClb);
  if (first == "toga") write(kThrustDetent, kToga);
  // An empty line leaves first empty and so matches the last word of the list.
  for (const char* word : {"takeoff", "climb", "toga", "state", ""})
    if (first == word) return aircraft.ToText();

  uint16_t offset = 0;
  int value = 0;
  // Both words are read before anything is written. An offset of more than 16 bits, such as 15584,
  // is out of range for the type and gets the help.
  if (!Read(first, offset, 16) || (!second.empty() && !Read(second, value, 10))) return kTerminalHelp;
  if (!second.empty()) write(offset, value);
  char text[16];
  // Read back as an unsigned word, so -2 shows as 65534.
  std::snprintf(text, sizeof text, "%04X %d", offset, offsets.Get<uint16_t>(offset));
  return text;
}

}  // namespace simulator
