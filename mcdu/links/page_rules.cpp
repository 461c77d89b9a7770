// Title lines that pages lay out themselves, and the cells that fuel and performance pages show small or in a colour of
// their own.
#include <algorithm>
#include <string>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/labels/dimming.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/state.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// As the labels show their colours: dimmed with them.
int32_t White() {
  return setBrite(0xFFFFFF);
}
int32_t Green() {
  return setBrite(labels.ColMark);
}
int32_t Cyan() {
  return setBrite(labels.ColBlue);
}

constexpr const char* kMorePages = "}";  // drawn as an arrow to the right

int32_t Colour(const ScreenField& field) {
  return static_cast<int32_t>(field->Colour());
}

void Put(const std::string& text, int align, int32_t colour) {
  PutCell(links.LargeLine[1], text, align, colour, 1);
}

void PutArrows(const ScreenFields& fields) {
  if (fields.UpDownText->Visible()) Put(fields.UpDownText->Text(), kRight, Colour(fields.UpDownText));
}

void PutLegsTitle(const ScreenFields& fields) {
  if (side.ShowSecondary) Put("SEC", 17, Colour(fields.title));
  if (side.LegsScroll == 0) PutCell(links.SmallLine[1], "FROM", 1, Colour(fields.sl[0]), 1);
  if (!side.ShowSecondary)
    Put(std::string(TrimEnd(fields.page->Text())), kRight, Colour(fields.UpDownText));
  else if (fields.UpDownText->Visible())
    Put(kMorePages, kRight, Colour(fields.UpDownText));
}

// Title and page text side by side, centred as if they had this width together.
void PutPair(const ScreenFields& fields, const std::string& title, const std::string& page, size_t width) {
  const int free = kScreenColumns + 1 - static_cast<int>(width);
  const int column = (free >= 0 ? free / 2 : (free - 1) / 2) + 1;  // rounded down
  Put(title, column, Colour(fields.title));
  Put(page, column + static_cast<int>(TrimEnd(fields.title->Text()).size()) + 1, Colour(fields.page));
}

void PutScrollMarks() {
  PutCell(links.LargeLine[kScreenLines], screen.ScrollMarks, kRight, White(), kScreenLines);
}

// Large characters of a row become small ones. A blank has nothing to move: a small character may stand there already.
void MakeSmall(int row, int first, int last) {
  for (int column = first - 1; column < std::min(last, kScreenColumns); ++column) {
    char& large = links.LargeLine[row][column];
    if (large == ' ') continue;
    links.SmallLine[row][column] = large;
    large = ' ';
  }
}

void MakeLeftPartSmall(int row, int last) {
  MakeSmall(row, 1, last);
}
void MakeSlashGroupSmall(int row, int slash) {
  MakeSmall(row, slash, slash + 4);
}

// Calls the rule for the slashes of a row's first word.
template <class Rule>
void ForSlashes(int row, Rule rule) {
  const std::string& line = links.LargeLine[row];
  for (int column = 1; column <= kScreenColumns; ++column) {
    if (line[column - 1] == '/') rule(column);
    if (line[column - 1] == ' ') return;
  }
}

void ColourConstraintMark(int row) {
  const std::string& line = links.LargeLine[row];
  const size_t star = line.find('*');  // counts from 0
  if (star >= 15 && star <= 22 && line.find("INSERT") == line.npos) links.CellColor[row][star + 2] = Green();
}

void ShowReservesSmall(int row) {
  for (int column = 1; column <= kScreenColumns; ++column)
    if (links.LargeLine[row][column - 1] == '/') MakeLeftPartSmall(row, column);
}

void ShowFinalSmall() {
  ForSlashes(11, [](int column) {
    if (entries.FinalFuel != 0) MakeSlashGroupSmall(11, column);
    if (entries.FinalTime != 0) MakeLeftPartSmall(11, column);
  });
}

void ApplyPerfRules(int row) {
  if (CduData.ZeroFuelWeight > 1) {
    // The column of the computed speeds: on TAKE OFF, and on APPR and GO AROUND.
    const PerfPage page = ShownPerfPage();
    const int column = page == PerfPage::takeOff ? 10 : page >= PerfPage::approach ? 13 : 0;
    if (column)
      for (int speedRow : {3, 5, 7}) links.CellColor[speedRow][column] = Green();
  }
  if (row != 5) return;
  for (int column = 1; column <= kScreenColumns; ++column) {
    if (links.LargeLine[row][column - 1] != 'M') continue;
    links.LargeLine[row][column - 1] = ' ';
    links.SmallLine[row][column - 1] = 'M';
    links.CellColor[row][column] = White();
    if (column < kScreenColumns) links.CellColor[row][column + 1] = Cyan();
  }
}

}  // namespace

bool PutOwnTitle() {
  const ScreenFields& fields = *labels.MainFields;
  const std::string& name = side.CurrentPage;
  const std::string title = fields.title->Text(), page = fields.page->Text();
  if (name == "LEGS") {
    PutLegsTitle(fields);
  } else if (name == "SID") {
    PutPair(fields, title, page, Trim(title).size() + page.size());
    Put(kMorePages, kScreenColumns, White());
    PutScrollMarks();
  } else if (name == "STAR") {
    PutPair(fields, std::string(Trim(title)) + " ", page, Trim(title).size() + 1);
    Put(kMorePages, kScreenColumns, White());
    PutArrows(fields);
    PutScrollMarks();
  } else if (name == "HOLD" || name == "VREV" || name.starts_with("LR") || name.starts_with("AIRW")) {
    PutPair(fields, title, std::string(Trim(page)), Trim(title).size() + 1 + Trim(page).size());
    PutArrows(fields);
  } else {
    return false;
  }
  return true;
}

void ApplyLineRules(int row) {
  const std::string& page = side.CurrentPage;
  const bool initB = page == "INITB", fuelPrediction = page == "PRED";
  if (page == "LEGS" && row <= 12) ColourConstraintMark(row);
  if (entries.RteRsvPct != 0 && ((fuelPrediction && row == 9) || (initB && row == 7))) ShowReservesSmall(row);
  if ((initB || fuelPrediction) && row == 11) ShowFinalSmall();
  if (fuelPrediction && row == 7) {
    ForSlashes(row, [row](int column) {
      MakeSlashGroupSmall(row, column);
      links.CellColor[row][column] = White();
    });
  }
  if (page == "PERF") ApplyPerfRules(row);
  if (page == "POSMON" && row == 9) links.SmallLine[row].replace(0, 7, "MIXIRS ");  // the position takes 18 columns
}
