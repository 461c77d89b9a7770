#include "mcdu/links/screen_model.h"

#include <algorithm>
#include <string_view>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/labels/dimming.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/state.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

namespace {

int InnerColumn() {
  if (side.CurrentPage == "PERF") return 11;  // TIME must end before DEST EFOB
  if (side.CurrentPage == "APPR") return 14;  // and FLAPS before VREF
  return 15;
}

int CentreColumn() {
  if (side.CurrentPage == "LEGS") return 9;
  // TAKE OFF has three columns of its own.
  if (side.CurrentPage == "PERF") return ShownPerfPage() == PerfPage::takeOff ? 6 : 9;
  // Computed speeds stand clear of temperatures, weight and flaps.
  if (side.CurrentPage == "TAKEOFF") return 13;
  if (side.CurrentPage == "APPR") return 19;
  return 8;
}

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
    PutCell(line, std::string(TrimEnd(fields.page->Text())), kRight, static_cast<int32_t>(fields.page->Colour()), 1);
  }
  if (fields.UpDownText->Visible()) Put(line, fields.UpDownText, kRight, 1);
}

// Headings are set in by blanks. Where the left and the right one don't fit side by side, the blanks give way;
// if one would still overwrite the other, last words do, so that no figure is shown in part.
void SetApart(std::string& left, std::string& right) {
  left.resize(TrimEnd(left).size());
  const auto crowded = [&] { return !left.empty() && left.size() + right.size() + 1 > kScreenColumns; };
  while (crowded() && left.starts_with(' ')) left.erase(0, 1);
  if (crowded()) right.resize(TrimEnd(right).size());
  if (left.size() + right.size() <= kScreenColumns) return;
  while (crowded()) {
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
    const bool secondBlank = i > 0 && spaced[i - 1] == ' ' && !text.ends_with(' ');
    if (spaced[i] != ' ' || secondBlank) text += spaced[i];
  }
  return text;
}

// The column for a text in the middle of a row. One that would run into the right text, or off the screen, moves to the
// left as far as the texts placed before it leave room. One that ends in a slash is meant to touch.
int ClearOfRight(int column, std::string_view text, std::string_view right, int row) {
  text = TrimEnd(text);
  if (text.empty() || text.ends_with('/')) return column;
  const auto length = [](std::string_view part) { return static_cast<int>(part.size()); };
  const int blanks = length(text) - length(Trim(text));
  const int rightWidth = Trim(right).empty() ? 0 : length(right.substr(right.find_first_not_of(' '))) + 1;
  const int taken = std::max(length(TrimEnd(links.LargeLine[row])), length(TrimEnd(links.SmallLine[row])));
  const int first = (taken == 0 ? 1 : taken + 2) - blanks, last = kScreenColumns + 1 - rightWidth - length(text);
  return std::min(column, std::max({first, last, 1}));
}

void PutSmallTexts(const ScreenFields& fields, int number) {
  const int row = 2 * number;
  std::string& line = links.SmallLine[row];
  const auto put = [&](const ScreenField& field, const std::string& text, int align) {
    PutCell(line, text, align, static_cast<int32_t>(field->Colour()), row);
  };
  std::string left = fields.sl[number]->Text(), inner = fields.si[number]->Text(), right = fields.sr[number]->Text();
  // The spaced-out headings of APPROACH REF would overwrite each other.
  if (side.CurrentPage == "APPR" && number == 1) left = ClosedUp(left), inner = ClosedUp(inner);
  if (side.CurrentPage == "APPR" && (number == 1 || number == 4)) right = ClosedUp(right);
  SetApart(left, right);
  put(fields.sl[number], left, 1);
  put(fields.si[number], inner, ClearOfRight(InnerColumn(), inner, right, row));
  Put(line, fields.sc[number], ClearOfRight(CentreColumn(), fields.sc[number]->Text(), right, row), row);
  put(fields.sr[number], right, kRight);
}

// A large line's text in the small size goes to the small layer.
void PutLargeTexts(const ScreenFields& fields, int number) {
  const int row = 2 * number + 1;
  auto put = [&](const ScreenField& field, int align) {
    const bool large = field->Size() == fields.LScratch->Size();
    Put(large ? links.LargeLine[row] : links.SmallLine[row], field, align, row);
  };
  // A stored waypoint and its position fill the line: DEL stands above it.
  const bool rightAbove = side.CurrentPage == "NAVSUMM";
  const std::string right = rightAbove ? "" : fields.tr[number]->Text();
  auto putBetween = [&](const ScreenField& field, int column) {
    put(field, ClearOfRight(column, field->Text(), right, row));
  };
  put(fields.tl[number], 1);
  put(fields.mr[number], CentreColumn());
  putBetween(fields.tc[number], CentreColumn());
  putBetween(fields.ti[number], InnerColumn());
  if (rightAbove) return Put(links.SmallLine[row - 1], fields.tr[number], kRight, row - 1);
  put(fields.tr[number], kRight);
}

void PutScratchpad(ScreenFields& fields) {
  std::string text = fields.LScratch->Text();
  int32_t colour = labels.ColWhite;
  if (text.starts_with("&am")) {
    text.erase(0, 3);
    colour = labels.ColAmber;
  }
  colour = setBrite(colour);
  fields.LScratch->Colour(colour);
  PutCell(links.LargeLine[kScreenLines], text, 1, colour, kScreenLines);
}

}  // namespace

void BuildScreen() {
  constexpr char kEntryBox = 8;  // an entry that was never made
  if (side.ScratchText.starts_with(kEntryBox)) side.ScratchText.clear();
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
    start = Whole(13 - static_cast<double>(text.size()) / 2);
  } else if (align == kRight) {
    start = kScreenColumns + 1 - static_cast<int>(text.size());
  } else {
    const size_t blanks = text.find_first_not_of(' ');
    text.erase(0, blanks);
    start = align + static_cast<int>(blanks);
  }
  if (start >= 0 && start <= kScreenColumns) links.CellColor[row][start] = colour;
  if (start < 1 || start > kScreenColumns) return;
  const size_t length = std::min<size_t>(text.size(), kScreenColumns + 1 - start);
  line.replace(start - 1, length, text, 0, length);
}
