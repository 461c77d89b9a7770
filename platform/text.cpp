/*
 * Converts between single-byte text and UTF-8, and folds case through plain arithmetic on byte
 * values instead of the system's locale. TakeCharacter decodes one character and CodeOf looks for
 * its byte; FromUtf8 refuses what has none, while NameFromUtf8 keeps it in UTF-8 behind kShiftOut.
 * ForeignCharacter recognises such a marked sequence again, so that the case functions, ToUtf8 and
 * Legible can step over it as a unit.
 */
#include "platform/text.h"

#include <algorithm>
#include <iterator>
#include <optional>

namespace platform {
namespace {

// Characters of the codes 0x80 to 0x9F; all other codes are their own characters.
constexpr char32_t kMiddle[32] = {0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                  0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x008D, 0x017D, 0x008F,
                                  0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                  0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

unsigned char LowerCode(unsigned char c) {
  // 0xD7 and, in UpperCode, 0xF7 are the signs for times and divided by, which lie among the
  // letters but have no case. 0xDF stays as it is, since the code page has no capital for it.
  const bool letter = (c >= 'A' && c <= 'Z') || (c >= 0xC0 && c <= 0xDE && c != 0xD7);
  if (letter) return c + 0x20;
  if (c == 0x8A || c == 0x8C || c == 0x8E) return c + 0x10;
  return c == 0x9F ? 0xFF : c;
}

unsigned char UpperCode(unsigned char c) {
  const bool letter = (c >= 'a' && c <= 'z') || (c >= 0xE0 && c <= 0xFE && c != 0xF7);
  if (letter) return c - 0x20;
  if (c == 0x9A || c == 0x9C || c == 0x9E) return c - 0x10;
  return c == 0xFF ? 0x9F : c;
}

// Takes the first character off a text in UTF-8; false: not well-formed.
bool TakeCharacter(std::string_view& utf8, char32_t& character) {
  const auto lead = static_cast<unsigned char>(utf8[0]);
  // A lead byte of 0x80 to 0xBF can only continue a character, so it gets length 0 and is refused.
  const size_t length = lead < 0x80 ? 1 : lead < 0xC0 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF8 ? 4 : 0;
  if (length == 0 || length > utf8.size()) return false;
  // The shift leaves the payload bits of the lead byte: 0x1F for two bytes, 0x0F for three, 0x07
  // for four. For C3 A9 that gives 3, then 3 << 6 | 0x29 = 0xE9.
  character = length == 1 ? lead : lead & (0x7F >> length);
  for (size_t i = 1; i < length; i++) {
    const auto next = static_cast<unsigned char>(utf8[i]);
    if ((next & 0xC0) != 0x80) return false;
    character = character << 6 | (next & 0x3F);
  }
  // The view has already moved on when the overlong test below fails, so a caller that wants to go
  // on after false must pass a copy.
  utf8.remove_prefix(length);
  constexpr char32_t kShortest[] = {0, 0, 0x80, 0x800, 0x10000};
  return character >= kShortest[length];
}

std::optional<char> CodeOf(char32_t character) {
  if (character < 0x80 || (character >= 0xA0 && character <= 0xFF)) return static_cast<char>(character);
  // Of the characters 0x80 to 0x9F, just the five that stand for themselves in the table are
  // found. 0x20AC is at index 0 and becomes 0x80.
  const auto found = std::find(std::begin(kMiddle), std::end(kMiddle), character);
  if (found == std::end(kMiddle)) return {};
  return static_cast<char>(0x80 + (found - std::begin(kMiddle)));
}

// "Shift out": stands before a character that the code page lacks, which then follows as UTF-8 has it.
constexpr char kShiftOut = 0x0E;

// The foreign character that the text begins with, without its mark; empty: it begins with none.
std::string_view ForeignCharacter(std::string_view text) {
  if (text.size() < 2 || text[0] != kShiftOut) return {};
  text.remove_prefix(1);
  char32_t character;
  std::string_view rest = text;
  // A mark before a character that has a code is no mark but an ordinary byte 0x0E, and so is one
  // before malformed UTF-8.
  return TakeCharacter(rest, character) && !CodeOf(character) ? text.substr(0, text.size() - rest.size()) : "";
}

std::string InCase(std::string_view text, unsigned char (*code)(unsigned char)) {
  std::string result(text);
  for (size_t i = 0; i < result.size(); i++) {
    const size_t foreign = ForeignCharacter(text.substr(i)).size();
    if (foreign == 0) result[i] = static_cast<char>(code(static_cast<unsigned char>(result[i])));
    // Skips the UTF-8 bytes, and the loop's own step accounts for the mark: for 0E C5 82 at 0, i
    // becomes 2 and then 3.
    i += foreign;
  }
  return result;
}

}  // namespace

std::string Upper(std::string_view text) {
  return InCase(text, UpperCode);
}

std::string Lower(std::string_view text) {
  return InCase(text, LowerCode);
}

bool Same(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](char x, char y) { return LowerCode(x) == LowerCode(y); });
}

char32_t Unicode(char c) {
  // Where char is signed, 0xE9 would otherwise be negative and miss the table range.
  const auto code = static_cast<unsigned char>(c);
  return code >= 0x80 && code < 0xA0 ? kMiddle[code - 0x80] : code;
}

std::string ToUtf8(std::string_view text) {
  std::string utf8;
  for (size_t i = 0; i < text.size(); i++) {
    const char32_t character = Unicode(text[i]);
    // This has to come before the test for ASCII, because the mark itself is below 0x80 and would
    // be copied along.
    if (const std::string_view foreign = ForeignCharacter(text.substr(i)); !foreign.empty()) {
      utf8 += foreign;
      i += foreign.size();
    } else if (character < 0x80) {
      utf8 += text[i];
    } else if (character < 0x800) {
      utf8 += static_cast<char>(0xC0 | character >> 6);
      utf8 += static_cast<char>(0x80 | (character & 0x3F));
    } else {
      // Three bytes are enough, as no entry of kMiddle exceeds 0xFFFF. 0x20AC becomes E2 82 AC.
      utf8 += static_cast<char>(0xE0 | character >> 12);
      utf8 += static_cast<char>(0x80 | (character >> 6 & 0x3F));
      utf8 += static_cast<char>(0x80 | (character & 0x3F));
    }
  }
  return utf8;
}

bool FromUtf8(std::string_view utf8, std::string& text) {
  std::string result;
  while (!utf8.empty()) {
    char32_t character;
    if (!TakeCharacter(utf8, character)) return false;
    const std::optional<char> code = CodeOf(character);
    if (!code) return false;
    result += *code;
  }
  // Assigned only after the last character, so a refusal halfway leaves the caller's text as it
  // was.
  text = result;
  return true;
}

std::string NameFromUtf8(std::string_view utf8) {
  std::string name;
  while (!utf8.empty()) {
    char32_t character;
    std::string_view rest = utf8;
    if (!TakeCharacter(rest, character)) {
      // Drops one byte and not the whole failed sequence, so decoding can resume at the very next
      // byte.
      rest = utf8.substr(1);
      name += utf8[0];
    } else if (const std::optional<char> code = CodeOf(character)) {
      name += *code;
    } else {
      name.append(1, kShiftOut).append(utf8.substr(0, utf8.size() - rest.size()));
    }
    utf8 = rest;
  }
  return name;
}

std::string NameFromLine(std::string_view line) {
  if (line.starts_with(kByteOrderMark)) line.remove_prefix(kByteOrderMark.size());
  const std::string name = NameFromUtf8(line);
  // Only a line that was UTF-8 comes back the same. "M\xFCller" returns as "M\xC3\xBCller", which
  // differs, so its bytes are taken as code page text.
  return ToUtf8(name) == line ? name : std::string(line);
}

std::string Legible(std::string_view name) {
  std::string text;
  for (size_t i = 0; i < name.size(); i++) {
    const size_t foreign = ForeignCharacter(name.substr(i)).size();
    // The mark and its bytes together give one "?".
    text += foreign > 0 ? '?' : name[i];
    i += foreign;
  }
  return text;
}

}  // namespace platform
