/*
 * Replaces a text byte by byte with the unit's characters.
 */
#include "mcdu/links/unit_text.h"

#include "mcdu/labels/markup.h"

namespace {

constexpr char kEntryBox = 8, kDelete = 0x7F;

}  // namespace

std::string UnitText(std::string text, std::string_view symbols, std::string_view codes) {
  const std::string own = FromPlainText(text);
  for (size_t i = 0; i < text.size(); ++i) {
    // Looked up in the text as it came, not in `own`, which must be at least as long.
    const size_t symbol = symbols.find(text[i]);
    const bool control = (own[i] < ' ' && own[i] != kEntryBox) || own[i] == kDelete;
    text[i] = symbol != symbols.npos ? codes[symbol] : control ? ' ' : own[i];
  }
  return text;
}
