// Names from outside that become part of a path.
#pragma once

#include <string_view>

// It names a file and cannot lead out of its folder.
inline bool IsPlainFileName(std::string_view name) {
  return !name.empty() && name.find_first_of("/\\:") == name.npos && name.find("..") == name.npos;
}
