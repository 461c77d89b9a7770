// "dravlink.ini": sections in brackets, one "key=value" a line, names in any case. Each call reads the file.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace dravlink {

class IniFile {
 public:
  IniFile();  // the one beside the library, whatever the current folder

  std::string Text(std::string_view section, std::string_view key) const;  // the first 48 characters; "" when missing
  int32_t Number(std::string_view section, std::string_view key, int32_t missing) const;  // 0 for what is no number

 private:
  std::string IniPath;
};

}  // namespace dravlink
