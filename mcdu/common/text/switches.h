// Switches in the text files that the user edits.
#pragma once

#include <string>
#include <string_view>

// On for "yes", "on" and every other piece of "yeson", the empty text included. The text is in lower case.
inline bool IsOn(std::string_view value) {
  return std::string_view("yeson").find(value) != std::string_view::npos;
}

inline std::string SaveValue(bool on) {
  return on ? "On" : "Off";
}
