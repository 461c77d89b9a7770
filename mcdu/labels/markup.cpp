#include "mcdu/labels/markup.h"

#include <string_view>

namespace {

constexpr std::string_view kAmberCode = "&am";

// Characters that the display font shows as a symbol of the unit or that the markup reads, and the codes at which the
// font has their own shapes. No page uses these codes itself, and text from outside keeps no control character.
constexpr std::string_view kSpecial = "`{}^$y[&|_,";
constexpr std::string_view kStandIns = "\x0E\x0F\x10\x11\x12\x13\x14\x15\x16\x17\x18";

std::string Replace(std::string text, std::string_view characters, std::string_view others) {
  for (char& character : text)
    if (size_t at = characters.find(character); at != characters.npos) character = others[at];
  return text;
}

}  // namespace

std::string PlainText(const std::string& text) {
  std::string printable = text;
  for (char& character : printable)
    if (character < ' ' || character == 0x7F) character = ' ';
  return Replace(printable, kSpecial, kStandIns);
}

std::string FromPlainText(const std::string& plain) {
  return Replace(plain, kStandIns, kSpecial);
}

bool IsAmberLine(std::string_view line) {
  return line.starts_with(kAmberCode);
}

std::string WithoutAmberCode(std::string_view line) {
  return std::string(line.substr(IsAmberLine(line) ? kAmberCode.size() : 0));
}
