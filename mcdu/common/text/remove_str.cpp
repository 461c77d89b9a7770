/*
 * Replaces matches in its own copy of the text. When the replacement contains the search text, the
 * search goes on behind it, since the loop would otherwise never end.
 */
#include "mcdu/common/text/remove_str.h"

std::string RemoveStr(std::string text, std::string_view search, std::string_view replacement) {
  if (search.empty()) return text;
  const bool endless = replacement.find(search) != std::string_view::npos;
  size_t from = 0;
  for (size_t at; (at = text.find(search, from)) != std::string::npos;) {
    text.replace(at, search.size(), replacement);
    if (endless) from = at + replacement.size();
  }
  return text;
}
