// The folder "Types": for each aircraft type on offer its text file, and its record as it was last used.
#pragma once

#include <string>

#include "mcdu/common/files/file_names.h"
#include "platform/files.h"

inline std::string TypeLibrary() {  // ends in "\"
  return platform::CurrentFolder() + "\\Types\\";
}

// Empty for a name that could lead out of the folder: type names also arrive in stored records.
inline std::string TypeLibraryFile(const std::string& type, const std::string& ending) {
  return IsPlainFileName(type) ? TypeLibrary() + type + ending : "";
}
