// Names that become part of a path.
#pragma once

#include <algorithm>
#include <string_view>

constexpr char kAutomaticNetDir[] = "QXData\\";  // the shared folder that is made in the simulator's own

// A name from outside. It names one file that is not hidden, and cannot lead out of its folder.
inline bool IsPlainFileName(std::string_view name) {
  const auto isControl = [](unsigned char c) { return c < ' ' || c == 127; };
  return !name.empty() && name.front() != '.' && name.find_first_of("/\\:*?") == name.npos &&
         name.find("..") == name.npos && std::ranges::none_of(name, isControl);
}
