#include "mcdu/labels/columns.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <string_view>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/side.h"

namespace {

using Place = RowText::Place;

struct PageLayout {
  std::string_view page;
  int centre = 8, inner = 15;  // columns
  Crowding crowding{};
};

constexpr PageLayout kTakeOffPerformance{.page = "PERF", .centre = 6, .inner = 11};
constexpr std::array<PageLayout, 6> kPageLayouts{{
    {.page = "LEGS", .centre = 9},
    {.page = "PERF", .centre = 9, .inner = 11},  // TIME ends before DEST EFOB
    // Computed speeds stand under their headings, clear of temperatures, weight and flaps.
    {.page = "TAKEOFF", .centre = 13},
    {.page = "APPR", .centre = 19, .inner = 14, .crowding{.spacedOut = true}},
    {.page = "NAVSUMM", .crowding{.rightAbove = true}},
    {.page = "FULL", .crowding{.rightAbove = true}},
}};

PageLayout ShownLayout() {
  if (side.CurrentPage == "PERF" && ShownPerfPage() == PerfPage::takeOff) return kTakeOffPerformance;
  const auto found = std::ranges::find(kPageLayouts, side.CurrentPage, &PageLayout::page);
  return found != kPageLayouts.end() ? *found : PageLayout{};
}

int Length(std::string_view text) {
  return static_cast<int>(text.size());
}

int LeadingBlanks(std::string_view text) {
  return Length(TrimEnd(text)) - Length(Trim(text));
}

RowText TextOf(const ScreenField& label, Place place) {
  return {&label, place, label->Text()};
}

// `taken` is the last column of the texts before. A text that ends in a slash is meant to touch the right one.
int ClearOfRight(int column, std::string_view text, std::string_view right, int taken, int width) {
  text = TrimEnd(text);
  if (text.empty() || text.ends_with('/')) return column;
  const int rightWidth = Trim(right).empty() ? 0 : Length(right) - LeadingBlanks(right) + 1;
  const int first = (taken == 0 ? 1 : taken + 2) - LeadingBlanks(text), last = width + 1 - rightWidth - Length(text);
  return std::min(column, std::max({first, last, 1}));
}

// Two texts may meet without a blank where a sign parts them: "250/FL100", "DISCONTINUITY--".
bool RunTogether(char before, char after) {
  return std::isalnum(before) && std::isalnum(after);
}

// PERF writes the beginning of a text once more, in another colour.
bool Recolours(const RowText& text, const RowText& below) {
  return text.column == below.column && below.text.starts_with(TrimEnd(text.text));
}

bool Collide(const RowText& earlier, const RowText& later) {
  const auto at = [&earlier](int column) {
    const int index = column - earlier.column;
    return index >= 0 && index < Length(earlier.text) ? earlier.text[index] : ' ';
  };
  if (Recolours(later, earlier)) return false;
  for (int index = 0; index < Length(later.text); ++index) {
    const char character = later.text[index];
    const int column = later.column + index;
    if (character == ' ') continue;
    if (at(column) != ' ' || RunTogether(at(column - 1), character) || RunTogether(character, at(column + 1)))
      return true;
  }
  return false;
}

// ---- The labels

// Inner texts that the markup sets flush end where the right text begins.
void ArrangeLine(Row& row, int width) {
  Arrange(row, width);
  for (RowText& text : row)
    if (text.label->FlushRight) text.column = row.back().column - Length(TrimEnd(text.text));
}

// The title stands in the middle as far as the page number lets it; on LEGS it is the heading of the first waypoint.
void ArrangeTitle(Row& row, int width) {
  Arrange(row, width);
  RowText& title = row[1];
  const int middle = side.CurrentPage == "LEGS" ? 1 : std::max(1 + (width - Length(title.text)) / 2, 1);
  title.column = ClearOfRight(middle, title.text, row.back().text, Length(TrimEnd(row.front().text)), width);
}

// Some pages set their headings in by three blanks. As many keep two headings from being read as one.
constexpr std::string_view kIndent = "   ";

bool HasMiddleText(const Row& row) {
  return std::any_of(row.begin() + 1, row.end() - 1, [](const RowText& text) { return !Trim(text.text).empty(); });
}

// The columns in which a left and a right heading stand well apart; 0 for any other row.
int ColumnsApart(const Row& row) {
  const std::string &left = row.front().text, &right = row.back().text;
  if (HasMiddleText(row) || Trim(left).empty() || Trim(right).empty()) return 0;
  return Length(left) + Length(kIndent) + Length(right);
}

bool CrowdedByIndent(const Row& row) {
  return ColumnsApart(row) > kScreenColumns && row.front().text.starts_with(kIndent) &&
         row.back().text.ends_with(kIndent);
}

void DropIndents(Row& row) {
  if (HasMiddleText(row)) return;
  std::string &left = row.front().text, &right = row.back().text;
  if (left.starts_with(kIndent)) left.erase(0, kIndent.size());
  if (right.ends_with(kIndent)) right.resize(right.size() - kIndent.size());
}

// `line` is a label as long as the line. `apart` are the columns wanted if the row has to be narrowed anyway.
void PlaceRow(Row row, void (*arrange)(Row&, int), const ScreenField& line, int apart = 0) {
  constexpr int kMostColumns = 60;  // narrower characters could not be read
  // Spaced-out headings in columns of half the width are as long as they would be closed up.
  const int step = PageCrowding().spacedOut ? kScreenColumns : 1;
  int width = kScreenColumns;
  arrange(row, width);
  while (!Fits(row, width) && width + step <= kMostColumns) arrange(row, width += step);
  if (width > kScreenColumns && width < apart) arrange(row, width = apart);
  const double left = line->Left(), lineWidth = line->Width(), pitch = lineWidth / width;
  for (const RowText& text : row) {
    const ScreenField& label = *text.label;
    const int dropped = Length(label->Text()) - Length(text.text);  // these blanks stand outside the line
    const bool right = text.place == Place::right;
    const double before = right ? 0 : (text.column - 1 - dropped) * pitch, behind = right ? dropped * pitch : 0;
    label->Pitch(pitch);
    label->Left(left + before);
    label->Width(lineWidth - before + behind);
  }
}

}  // namespace

Row SmallRow(const ScreenFields& fields, int line) {
  return {TextOf(fields.sl[line], Place::left), TextOf(fields.si[line], Place::inner),
          TextOf(fields.sc[line], Place::centre), TextOf(fields.sr[line], Place::right)};
}

Row LargeRow(const ScreenFields& fields, int line) {
  return {TextOf(fields.tl[line], Place::left), TextOf(fields.mr[line], Place::centre),
          TextOf(fields.tc[line], Place::centre), TextOf(fields.ti[line], Place::inner),
          TextOf(fields.tr[line], Place::right)};
}

void Arrange(Row& row, int width) {
  const PageLayout layout = ShownLayout();
  int taken = 0;
  for (RowText& text : row) {
    if (text.place == Place::left) {
      text.column = 1;
    } else if (text.place == Place::right) {
      text.column = width + 1 - Length(text.text);
    } else {
      const int home = text.place == Place::centre ? layout.centre : layout.inner;
      text.column = ClearOfRight(1 + (home - 1) * width / kScreenColumns, text.text, row.back().text, taken, width);
    }
    if (!Trim(text.text).empty()) taken = std::max(taken, text.column - 1 + Length(TrimEnd(text.text)));
  }
}

bool Fits(const Row& row, int width) {
  for (auto text = row.begin(); text != row.end(); ++text) {
    if (Trim(text->text).empty()) continue;
    if (text->column < 1 || text->column - 1 + Length(TrimEnd(text->text)) > width) return false;
    if (std::any_of(row.begin(), text, [&](const RowText& earlier) { return Collide(earlier, *text); })) return false;
  }
  return true;
}

Crowding PageCrowding() {
  return ShownLayout().crowding;
}

void PlaceOnColumns(const ScreenFields& window) {
  const ScreenField& anchor = window.tl[1];
  PlaceRow({TextOf(window.sl[0], Place::left), TextOf(window.title, Place::centre), TextOf(window.page, Place::right)},
           ArrangeTitle, anchor);
  std::vector<Row> headings;
  for (int line = 1; line <= 6; ++line) {
    headings.push_back(SmallRow(window, line));
    PlaceRow(LargeRow(window, line), ArrangeLine, anchor);
  }
  // In all rows or in none, so that the headings stay one below the other.
  if (std::ranges::any_of(headings, CrowdedByIndent)) std::ranges::for_each(headings, DropIndents);
  for (const Row& row : headings) PlaceRow(row, ArrangeLine, anchor, ColumnsApart(row));
  window.UpDownText->Pitch(anchor->Width() / kScreenColumns);
}

void PlaceScratchpad(platform::Element& label, double lineWidth) {
  constexpr int kArrows = 2;
  label.Pitch(lineWidth / kScreenColumns);
  label.Width((kScreenColumns - kArrows) * label.Pitch());
}
