/*
 * Draws the screen model on the display unit through calls to its library, and turns the unit's
 * key codes into UnitKeys. SfsScreen clears the unit and sends all runs afresh in the order of
 * FrameRuns; a Screen cuts each run at its colour marks, since size, colour and position are set
 * by calls of their own ahead of the text. What is written also goes into a picture of the screen
 * in memory, which ends the trace. Only the text size is remembered here from one screen to the
 * next.
 */
#include "mcdu/links/sfs/modSFS.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <string>
#include <string_view>
#include <utility>

#include "mcdu/common/dravlink_link.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/links/unit_frame.h"
#include "mcdu/links/unit_key.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "platform/files.h"
#include "platform/loop.h"

using namespace dravlink;

namespace {

constexpr uint8_t kLargeSize = 32, kSmallSize = 20;
constexpr size_t kColourDigits = 6, kTraceLines = 25, kTraceColumns = 30;

bool SfsLastBig = false;

// The unit has no codes for the digits from 4, for CLR and for EXEC.
UnitKey KeyOf(int code) {
  using K = UnitKey;
  // In the order of the codes: 1 is `dir`, 16 is `down`. The length has to stay kLetterA - 1, as
  // the index is checked against that alone.
  constexpr std::array kPageKeys{K::dir,     K::prog,    K::perf, K::init,    K::data, K::legs, K::radNav, K::fuelPred,
                                 K::secFpln, K::atcComm, K::menu, K::airport, K::next, K::prev, K::up,     K::down};
  constexpr int kLetterA = 17, kLetterZ = 42;
  constexpr std::array<std::pair<int, int>, 9> kScratchpadKeys{{{43, kKeySlash},
                                                                {45, kKeyOvfy},
                                                                {47, kKeyOne},
                                                                {48, kKeyOne + 1},
                                                                {49, kKeyOne + 2},
                                                                {56, kKeyZero},
                                                                {57, kKeyDot},
                                                                {58, kKeyMinus},
                                                                {59, kKeyPlus}}};
  if (code >= 1 && code < kLetterA) return kPageKeys[code - 1];
  // 17 gives index 1 and 42 gives 26.
  if (code >= kLetterA && code <= kLetterZ) return K::Scratchpad(code - kLetterA + 1);
  for (const auto& [known, index] : kScratchpadKeys)
    if (known == code) return K::Scratchpad(index);
  return {};
}

// One screen on its way to the unit, and its trace.
class Screen {
 public:
  Screen() {
    trace.Open("sfs.txt", true);  // the unit is served without it
    // Full of blanks, so that a text can go straight to its column: `replace` throws for a place
    // beyond the end of the string.
    SfsLines.fill(std::string(kTraceColumns, ' '));
  }

  // Cuts the run before each colour mark. With green "AB  " and white "CD" from column 1, AB goes
  // to 1 and CD to 5: the blanks behind AB are not sent, but still count for the column.
  void SfsWriteLine(std::string_view text, int column, int line, bool big) {
    std::string_view colour;
    do {
      // Of several marks in a row only the last takes effect.
      while (text.starts_with(kSfsColourMark)) {
        colour = text.substr(1, kColourDigits);
        text.remove_prefix(1 + colour.size());
      }
      const std::string_view segment = text.substr(0, text.find(kSfsColourMark));
      text.remove_prefix(segment.size());
      SelectSize(big);
      // Sent even when no text follows, since the unit carries the colour on to the next run.
      if (!colour.empty()) SelectColour(colour);
      if (!Write(TrimEnd(segment), column, line)) return;
      column += static_cast<int>(segment.size());
    } while (!text.empty());
  }

  void TraceLines() {
    trace.Line("[display start]");
    for (const std::string& line : SfsLines) trace.Line(line);
    trace.Line("[display end]");
  }

 private:
  void SelectSize(bool big) {
    // The exchange stores the new size and returns the old one, so the unit is told only of a
    // change.
    if (big == std::exchange(SfsLastBig, big)) return;
    const uint8_t size = big ? kLargeSize : kSmallSize;
    Dravlink_SetFontSize(size);
    trace.Line("SetFontSize " + NumText(size));
  }

  void SelectColour(std::string_view digits) {
    uint32_t colour = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), colour, 16);
    Dravlink_SetFontColor(colour);
    trace.Line("SetFontColor " + std::string(digits));
  }

  // false: the unit has no such column.
  bool Write(std::string_view segment, int column, int line) {
    // A run may end in a colour mark with no text behind it, which is no failure.
    if (segment.empty()) return true;
    const size_t blanks = segment.find_first_not_of(' ');
    const std::string text(segment.substr(blanks));
    column += static_cast<int>(blanks);
    Dravlink_SetTextPositionX(static_cast<uint16_t>(column));
    Dravlink_SetTextPositionY(static_cast<uint16_t>(line));
    trace.Line("SetTextPositionX" + SignedText(column));
    trace.Line("SetTextPositionY" + SignedText(line));
    // With column 0 the index below would wrap round to a huge number, and `replace` would throw.
    if (column < 1) return false;
    SfsLines[line - 1].replace(column - 1, text.size(), text);
    Dravlink_WriteTextA(text.c_str());
    trace.Line("WriteTextA" + text);
    return true;
  }

  platform::TextOut trace;
  std::array<std::string, kTraceLines> SfsLines;  // what the unit shows, line 1 first
};

}  // namespace

void SfsInit() {
  Dravlink_Init();
  Dravlink_SetFont(0);
  Dravlink_SetFontPositionType(0);
  Dravlink_SetFontSize(kLargeSize);
}

void SfsKeys() {
  // Counted once: keys that come during the loop wait for the next call.
  for (int waiting = Dravlink_GetKeyNum(); waiting > 0; --waiting) {
    PressUnitKey(KeyOf(Dravlink_GetKeyCode()));
    platform::RunPending();  // the other cycles do not wait for a long row of keys
  }
}

void SfsClose() {
  Dravlink_Destroy();
}

void SfsScreen() {
  Screen unit;
  Dravlink_CLS(0);
  for (const FrameRun& run : FrameRuns(FrameFor::displayUnit))
    unit.SfsWriteLine(run.text, run.column, run.line, run.large);
  Dravlink_SYNC(0);
  unit.TraceLines();
}
