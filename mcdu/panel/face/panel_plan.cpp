/*
 * Works out places, legends and actions for one window size. The constants describe the usual
 * window of 373 by 568 pixels, and Place stretches them to the real one, while unit takes the
 * smaller of the two factors so that corners and lines don't grow too thick. The constructor
 * appends the line, function, slew and character keys in this order. Order and number must not
 * depend on the layout, because frmCDU pairs the keys with its elements by index.
 */
#include "mcdu/panel/face/panel_plan.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/panel/scratchpad.h"

namespace {

using platform::Rect;

// Keys in equal columns and rows.
struct Grid {
  Rect area;
  int columns, rows;
  double across, down;  // gaps

  // Gaps lie only between cells, so the outer cells touch the edges of the area. Seven functions
  // in 315 pixels are (315 - 6 * 5) / 7 = 40.7 wide, and each column starts 45.7 after the one
  // before.
  Rect Cell(int column, int row) const {
    const double width = (area.width - (columns - 1) * across) / columns;
    const double height = (area.height - (rows - 1) * down) / rows;
    return {area.left + column * (width + across), area.top + row * (height + down), width, height};
  }
};

// All for the usual window, in pixels.
constexpr double kWidth = 373, kHeight = 568;
constexpr Rect kAnnunciators{47, 7, 279, 14}, kScreen{43, 28, 287, 232};
constexpr Rect kFailLamp{9, 352, 12, 54}, kFmgcLamp{9, 420, 12, 54}, kMenuLamp{352, 352, 12, 122};
constexpr Rect kSecondWindowArea{8, 376, 25, 25};
constexpr double kKeysLeft = 29, kKeysWidth = 315, kLettersWidth = 204, kLettersTop = 346, kLettersHeight = 210;
constexpr Grid kFunctions{{kKeysLeft, 273, kKeysWidth, 63}, 7, 2, 5, 5};
// Ends flush with the functions at the right: 29 + 315 - 204 = 140 is its left edge.
constexpr Grid kLetters{
    {kKeysLeft + kKeysWidth - kLettersWidth, kLettersTop, kLettersWidth, kLettersHeight}, 5, 6, 6, 6};

// The block to the left of the letters: slew keys in two columns, in line with the functions above them, and below them
// four rows of digits in three. Keypads with the alternative keys have one more row.
Grid LeftBlock(int columns, bool alternative) {
  // The right edge of the second function key bounds the block, which makes it 2 * 40.7 + 5 = 86.4
  // pixels wide for two columns and three alike.
  const Rect second = kFunctions.Cell(1, 0);
  const Rect area{kKeysLeft, kLettersTop, second.left + second.width - kKeysLeft, kLettersHeight};
  return {area, columns, alternative ? 7 : 6, 5, alternative ? 5.0 : 6.0};
}

// Gives a click handler without arguments the form that PanelKey::press needs; the index is
// ignored. DropAnswer runs before the handler, so the handler starts with that already done.
template <void (*click)()>
void Press(int) {
  DropAnswer();
  click();
}

}  // namespace

PanelPlan::PanelPlan(double width, double height, bool alternative)
    : width(width), height(height), unit(std::min(width / kWidth, height / kHeight)) {
  annunciators = Place(kAnnunciators);
  screen = Place(kScreen);
  failLamp = Place(kFailLamp);
  fmgcLamp = Place(kFmgcLamp);
  menuLamp = Place(kMenuLamp);
  secondWindowKey = Place(kSecondWindowArea);
  AddLineKeys();
  AddFunctionKeys();
  AddSlewKeys(alternative);
  AddCharacterKeys(alternative);
}

Rect PanelPlan::Place(const Rect& usual) const {
  // Each direction has its own factor. At 746 by 568 a line key of 29 by 18 becomes 58 by 18.
  const double across = width / kWidth, down = height / kHeight;
  return {std::round(usual.left * across), std::round(usual.top * down), std::round(usual.width * across),
          std::round(usual.height * down)};
}

void PanelPlan::AddKey(const char* name, const char* legend, const Rect& cell, void (*press)(int)) {
  keys.push_back({name, legend, KeyStyle::function, Place(cell), press, 0});
}

void PanelPlan::AddLineKeys() {
  constexpr double kKeyWidth = 29, kKeyHeight = 18, kMargin = 7;
  constexpr double kHalfCapital = 0.025;  // of the screen's height
  // Numbers 1 to 6 run down the left side and 7 to 12 down the right, and bl_Click receives them:
  // 8 is named R2.
  for (int index = 1; index <= 12; ++index) {
    const bool left = index <= 6;
    const int line = left ? index : index - 6;
    const double middle = kScreen.top + kScreen.height * (ScreenBaseline(2 * line + 1) - kHalfCapital);
    const Rect face{left ? kMargin : kWidth - kMargin - kKeyWidth, middle - kKeyHeight / 2, kKeyWidth, kKeyHeight};
    keys.push_back({(left ? "L" : "R") + std::to_string(line), "", KeyStyle::line, Place(face), bl_Click, index});
  }
}

void PanelPlan::AddFunctionKeys() {
  auto cell = [](int column, int row) { return kFunctions.Cell(column, row); };
  AddKey("DIR", "DIR", cell(0, 0), Press<keyDIR_Click>);
  AddKey("PROG", "PROG", cell(1, 0), Press<keyPROG_Click>);
  AddKey("PERF", "PERF", cell(2, 0), Press<keyPERF_Click>);
  AddKey("INIT", "INIT", cell(3, 0), Press<keyINIT_Click>);
  AddKey("DATA", "DATA", cell(4, 0), Press<keyDATA_Click>);
  // DIM and BRT have no press function, which makes frmCDU hand them to LetDim; it tells them
  // apart by the name BRT.
  AddKey("DIM", "DIM", cell(5, 0), nullptr);
  AddKey("BRT", "BRT", cell(6, 0), nullptr);
  AddKey("F-PLN", "F-PLN", cell(0, 1), Press<keyLEGS_Click>);
  AddKey("RAD NAV", "RAD\nNAV", cell(1, 1), Press<keyRADNAV_Click>);
  AddKey("FUEL PRED", "FUEL\nPRED", cell(2, 1), Press<keyFUELPRED_Click>);
  AddKey("SEC F-PLN", "SEC\nF-PLN", cell(3, 1), Press<keySECFPLN_Click>);
  AddKey("ATC COMM", "ATC\nCOMM", cell(4, 1), Press<keyATCCOMM_Click>);
  AddKey("MCDU MENU", "MCDU\nMENU", cell(5, 1), Press<keyMENU_Click>);
  const Rect exec = cell(6, 1);
  AddKey("EXEC", "\nEXEC", exec, Press<keyEXEC_Click>);  // its light takes the upper line
  execLamp = Place({exec.left + 6, exec.top + 5, exec.width - 12, 5});
}

void PanelPlan::AddSlewKeys(bool alternative) {
  const Grid block = LeftBlock(2, alternative);
  // The alternative keys shift the arrows from rows 0 and 1 to rows 1 and 2.
  const int up = alternative ? 1 : 0;
  AddKey("AIRPORT", "AIR\nPORT", block.Cell(0, 0), Press<keyAIRPORT_Click>);
  AddKey("NEXT PAGE", "NEXT\nPAGE", block.Cell(0, 1), Press<keyNEXT_Click>);
  AddKey("UP", "^", block.Cell(1, up), Press<keyMOVEUP_Click>);
  AddKey("DOWN", "$", block.Cell(1, up + 1), Press<keyMOVEDOWN_Click>);
  // Added in both layouts, so that the indexes of the keys after it agree. The empty rectangle
  // keeps its width of 0 through Place, and drawing and pressing take that as a missing key.
  AddKey("NEXT", "}", alternative ? block.Cell(0, 2) : Rect{}, Press<KeyEx1_Click>);
}

void PanelPlan::AddCharacterKeys(bool alternative) {
  auto add = [this](int index, const std::string& legend, const Rect& cell) {
    // The legend is also the name, so a key is found by what is written on it: "/" is kKeySlash
    // usually, but kKeyMinus with the alternative keys.
    keys.push_back({legend, legend, KeyStyle::character, Place(cell), lett_Click, index});
  };
  auto legendOf = [alternative](int index) -> std::string {
    switch (index) {
      case kKeyMinus:
        return alternative ? "/" : "-";
      case kKeyPlus:
        return alternative ? "SP" : "+";
      case kKeyOvfy:
        return "OVFY";
      case kKeyClr:
        return "CLR";
      default:
        return std::string(1, static_cast<char>('A' - 1 + index));
    }
  };
  for (int index = 1; index <= kKeyClr; ++index) {
    // Fills row by row from the left: index 8 goes to column 7 % 5 = 2 and row 7 / 5 = 1.
    add(index, legendOf(index), kLetters.Cell((index - 1) % kLetters.columns, (index - 1) / kLetters.columns));
  }
  const Grid digits = LeftBlock(3, alternative);
  // Counts on the indexes from kKeyOne up to the one before kKeyZero being the digits 1 to 9 in
  // order.
  for (int index = kKeyOne; index < kKeyZero; ++index) {
    const int digit = index - kKeyOne;
    // Rows count from the bottom, since the slew keys above take one row more in the alternative
    // layout. Key 5 has digit 4 and stands in column 1, in row 3 of 6 or row 4 of 7.
    add(index, std::to_string(digit + 1), digits.Cell(digit % 3, digits.rows - 4 + digit / 3));
  }
  add(kKeyDot, ".", digits.Cell(0, digits.rows - 1));
  add(kKeyZero, "0", digits.Cell(1, digits.rows - 1));
  add(kKeySlash, alternative ? "+/-" : "/", digits.Cell(2, digits.rows - 1));
}
