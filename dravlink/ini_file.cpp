#include "dravlink/ini_file.h"

#include <charconv>

#include "platform/files.h"
#include "platform/library.h"
#include "platform/text.h"

namespace dravlink {
namespace {

constexpr size_t kLongestValue = 48;

std::string_view Trim(std::string_view text) {
  const size_t first = text.find_first_not_of(" \t");
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(" \t") + 1 - first);
}

std::string_view Unquoted(std::string_view value) {
  const bool quoted = value.size() >= 2 && value.front() == value.back() && (value[0] == '"' || value[0] == '\'');
  return quoted ? value.substr(1, value.size() - 2) : value;
}

}  // namespace

IniFile::IniFile() : IniPath(platform::OwnFolder() + "\\dravlink.ini") {}

std::string IniFile::Text(std::string_view section, std::string_view key) const {
  platform::TextIn file;
  if (!file.Open(IniPath)) return "";
  bool inSection = false;
  for (std::string whole; file.Line(whole);) {
    const std::string_view line = Trim(whole);
    const size_t sign = line.find('=');
    if (line.starts_with('[')) {
      inSection = platform::Same(Trim(line.substr(1, line.find(']') - 1)), section);
    } else if (inSection && sign != line.npos && platform::Same(Trim(line.substr(0, sign)), key)) {
      return std::string(Unquoted(Trim(line.substr(sign + 1))).substr(0, kLongestValue));
    }
  }
  return "";
}

int32_t IniFile::Number(std::string_view section, std::string_view key, int32_t missing) const {
  const std::string text = Text(section, key);
  if (text.empty()) return missing;
  int32_t number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

}  // namespace dravlink
