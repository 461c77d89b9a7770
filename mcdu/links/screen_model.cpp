/*
 * Lays the texts of the labels out on a grid of characters in two layers, large and small, and
 * notes a colour at the column where a text begins. BuildScreen blanks the grid, then places the
 * title, six pairs of small and large rows and the scratchpad; the page rules follow each row, as
 * they work on characters already placed. Texts that collide are closed up, shortened or moved
 * before PutCell writes them. What is written later covers what stood there.
 */
#include "mcdu/links/screen_model.h"

#include <algorithm>
#include <string_view>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/state.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

namespace {

// Before start-up has read the settings nobody knows whether the surface will ever be shown.
void HideCoveredLabels(ScreenFields& fields) {
  if (!links.dcOpenGL || !links.dcOpenGL->Visible()) return;
  for (FieldGroup ScreenFields::*group : {&ScreenFields::tl, &ScreenFields::sl, &ScreenFields::tr, &ScreenFields::sr})
    for (const ScreenField& field : fields.*group)
      if (field) field->Visible(false);
  fields.LScratch->Visible(false);
}

void Put(std::string& line, const ScreenField& field, int align, int row) {
  PutCell(line, field->Text(), align, static_cast<int32_t>(field->Colour()), row);
}

void PutTitle(const ScreenFields& fields) {
  std::string& line = links.LargeLine[1];
  if (side.CurrentPage == "INIT" && side.ShowSecondary)
    PutCell(line, "SEC", 2, static_cast<int32_t>(fields.title->Colour()), 1);
  if (PutOwnTitle()) return;
  Put(line, fields.title, kCentred, 1);
  if (fields.page->Visible()) {
    // Right alignment counts trailing blanks, which would push the text away from the last column.
    PutCell(line, std::string(TrimEnd(fields.page->Text())), kRight, static_cast<int32_t>(fields.page->Colour()), 1);
  }
  if (fields.UpDownText->Visible()) Put(line, fields.UpDownText, kRight, 1);
}

// Headings are set in by blanks. Where the left and the right one don't fit side by side, the blanks give way;
// if one would still overwrite the other, last words do, so that no figure is shown in part.
void SetApart(std::string& left, std::string& right) {
  left.resize(TrimEnd(left).size());
  // One blank must remain between the two, so together they may take 23 columns.
  const auto crowded = [&] { return !left.empty() && left.size() + right.size() + 1 > kScreenColumns; };
  while (crowded() && left.starts_with(' ')) left.erase(0, 1);
  if (crowded()) right.resize(TrimEnd(right).size());
  // Exactly 24 characters touch but do not overwrite each other, so no word is given up for the
  // missing blank.
  if (left.size() + right.size() <= kScreenColumns) return;
  while (crowded()) {
    // At equal length the right one gives way. A single word is never cut: the loop ends there,
    // even if the two still collide.
    std::string& longer = left.size() > right.size() ? left : right;
    const size_t lastBlank = longer.rfind(' ');
    if (lastBlank == longer.npos) return;
    longer.resize(TrimEnd(std::string_view(longer).substr(0, lastBlank)).size());
  }
}

// "G R O S S   W T" as "GROSS WT".
std::string ClosedUp(std::string_view spaced) {
  std::string text;
  for (size_t i = 0; i < spaced.size(); ++i) {
    // A single blank is dropped as spacing between letters. Of several in a row the second one
    // stays, as the gap between words.
    const bool secondBlank = i > 0 && spaced[i - 1] == ' ' && !text.ends_with(' ');
    if (spaced[i] != ' ' || secondBlank) text += spaced[i];
  }
  return text;
}

// From the right, and no more of them than need be: a left heading may be an ordinary one.
void CloseUp(Row& headings) {
  for (auto heading = headings.rbegin(); heading != headings.rend(); ++heading) {
    // The columns depend on the texts, so they are worked out anew before each test. After the
    // last heading is closed up, the caller does it.
    Arrange(headings);
    if (Fits(headings)) return;
    heading->text = ClosedUp(heading->text);
  }
}

void Put(std::string& line, const RowText& text, int row) {
  const int align = text.place == RowText::Place::right ? kRight : text.column;
  PutCell(line, text.text, align, static_cast<int32_t>((*text.label)->Colour()), row);
}

void PutSmallTexts(const ScreenFields& fields, int number) {
  const int row = 2 * number;
  Row texts = SmallRow(fields, number);
  if (PageCrowding().spacedOut) CloseUp(texts);
  SetApart(texts.front().text, texts.back().text);
  Arrange(texts);
  for (const RowText& text : texts) Put(links.SmallLine[row], text, row);
}

// A large line's text in the small size goes to the small layer.
void PutLargeTexts(const ScreenFields& fields, int number) {
  const int row = 2 * number + 1;
  Row texts = LargeRow(fields, number);
  Arrange(texts);
  // The small row above is complete by now, so the right text covers the end of its heading.
  // Emptied here, it is passed over by PutCell in the loop below.
  if (PageCrowding().rightAbove && !Fits(texts)) {
    Put(links.SmallLine[row - 1], texts.back(), row - 1);
    texts.back().text.clear();
    Arrange(texts);
  }
  for (const RowText& text : texts) {
    // The scratchpad's character size is the measure of what counts as large.
    const bool large = (*text.label)->Size() == fields.LScratch->Size();
    Put(large ? links.LargeLine[row] : links.SmallLine[row], text, row);
  }
}

void PutScratchpad(const ScreenFields& fields) {
  const ScratchpadLine shown = ReadScratchpad(fields);
  // The label takes the colour too, so that it agrees with the drawn line.
  fields.LScratch->Colour(static_cast<uint32_t>(shown.colour));
  PutCell(links.LargeLine[kScreenLines], shown.text, 1, shown.colour, kScreenLines);
}

}  // namespace

void BuildScreen() {
  constexpr char kEntryBox = 8;  // an entry that was never made
  if (side.ScratchText.starts_with(kEntryBox)) side.ScratchText.clear();
  // Must stand before the blanking below, or the screen that should stay would be lost.
  if (screen.SecondSide && !cockpit.Fsc2Connected) return;
  links.CellColor = {};
  links.LargeLine.fill(std::string(kScreenColumns, ' '));
  links.SmallLine.fill(std::string(kScreenColumns, ' '));
  if (!labels.MainFields) return;
  ScreenFields& fields = *labels.MainFields;
  HideCoveredLabels(fields);

  PutTitle(fields);
  ApplyLineRules(1);
  for (int number = 1; number <= 6; ++number) {
    PutSmallTexts(fields, number);
    ApplyLineRules(2 * number);
    PutLargeTexts(fields, number);
    ApplyLineRules(2 * number + 1);
  }
  PutScratchpad(fields);
  ApplyLineRules(kScreenLines);
}

void PutCell(std::string& line, std::string text, int align, int32_t colour, int row) {
  if (text.find_first_not_of(' ') == text.npos) return;
  if (align != kRight) text.resize(TrimEnd(text).size());
  int start;
  if (align == kCentred) {
    // 8 characters begin at 9 and end at 16. Leading blanks count in the length and so move the
    // visible part to the right.
    start = Whole(13 - static_cast<double>(text.size()) / 2);
  } else if (align == kRight) {
    start = kScreenColumns + 1 - static_cast<int>(text.size());
  } else {
    const size_t blanks = text.find_first_not_of(' ');
    text.erase(0, blanks);
    start = align + static_cast<int>(blanks);
  }
  // Column 0 takes a colour but no character. A right-aligned text of 25 characters begins there,
  // and is left out as a whole instead of being cut.
  if (start >= 0 && start <= kScreenColumns) links.CellColor[row][start] = colour;
  if (start < 1 || start > kScreenColumns) return;
  // The line keeps its 24 characters: from column 20 on, at most 5 are replaced.
  const size_t length = std::min<size_t>(text.size(), kScreenColumns + 1 - start);
  line.replace(start - 1, length, text, 0, length);
}
