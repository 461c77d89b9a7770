/*
 * Writes one page of names as tagged lines: on page 1, names 11 to 15 go to tl1 to tl5 and names
 * 16 to 20 to tr1 to tr5.
 */
#include "mcdu/pages/name_list.h"

#include "mcdu/pages/page_text.h"

std::string NameLines(const List<std::string>& names, int16_t& page, const NamePrompts& prompts) {
  constexpr int kLines = kNamesOnPage / 2;
  // List places count from 1, pages from 0. The reset reaches the caller's own page number.
  if (!names.Has(page * kNamesOnPage + 1)) page = 0;
  std::string text;
  for (int place = 1; place <= kNamesOnPage; ++place) {
    const std::string name = PlainText(names[page * kNamesOnPage + place]);
    if (TrimEnd(name).empty()) continue;
    text += place <= kLines ? Tag("tl", place) + prompts.BeforeLeft + name
                            : Tag("tr", place - kLines) + prompts.BeforeRight + name + prompts.BehindRight;
  }
  return text;
}
