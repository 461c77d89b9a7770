// Texts are single bytes in code page 1252; every byte value occurs and passes unchanged.
#pragma once

#include <string>
#include <string_view>

namespace platform {

std::string Upper(std::string_view text);  // letters of code page 1252, nothing else
std::string Lower(std::string_view text);
bool Same(std::string_view a, std::string_view b);  // without regard to case

// Bytes without a character of their own map to the control code of the same value, so that all survive both ways.
char32_t Unicode(char c);
std::string ToUtf8(std::string_view text);
bool FromUtf8(std::string_view utf8, std::string& text);  // false: a character that code page 1252 cannot hold

// Names of folders, windows and printers can be in any language. A character that code page 1252 lacks stands in them
// as UTF-8 has it, behind a mark of its own: Upper and Lower leave it alone, and ToUtf8 gives it back. Bytes that are
// no UTF-8 pass unchanged.
std::string NameFromUtf8(std::string_view utf8);
// A line of a file that people write: in UTF-8, perhaps behind a byte order mark, or else in code page 1252.
std::string NameFromLine(std::string_view line);
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
std::string Legible(std::string_view name);  // for a page: with "?" for each such character

}  // namespace platform
