/*
 * Turns each line of the model into at most three runs: its large text, its small text and, on the
 * LEGS page, the speed once more. For each line Build first works out which colour code stands
 * before which character; AddRuns then joins the codes to the texts and chooses the order, which
 * matters because a later run is written over an earlier one. The two units differ in their codes,
 * in counting from 1 or 0 and in whether a colour lasts beyond its line.
 */
#include "mcdu/links/unit_frame.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

#include "mcdu/links/screen_model.h"
#include "mcdu/links/state.h"
#include "mcdu/links/unit_text.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/side.h"

namespace {

struct UnitColour {
  int32_t value;  // 0x00BBGGRR
  std::string_view displayUnit, ehid;
};
// The greens 00FF00 and 00EE00 become one on both units, and the EHID unit has a single code for
// FFBB00 and FFFF00.
constexpr std::array<UnitColour, 9> kColours{{{0xFFFFFF, "FFFFFF", "\x1B[34m"},
                                              {0xFFBB00, "FFBB00", "\x1B[36m"},
                                              {0x3399FF, "3399FF", "\x1B[38m"},
                                              {0x00FF00, "00FF00", "\x1B[32m"},
                                              {0x00EE00, "00FF00", "\x1B[32m"},
                                              {0x00FFFF, "00FFFF", "\x1B[33m"},
                                              {0x0000FF, "0000FF", "\x1B[31m"},
                                              {0xFF00FF, "FF00FF", "\x1B[35m"},
                                              {0xFFFF00, "FFFF00", "\x1B[36m"}}};
constexpr std::string_view kEhidLineStart = "\x1B[31m";

bool HasText(std::string_view text) {
  return !TrimEnd(text).empty();
}

// Good for one Build, which moves the runs out.
class Frame {
 public:
  explicit Frame(FrameFor unit) : ehid(unit == FrameFor::ehid) {}

  std::vector<FrameRun> Build() {
    // Stops short of the last line, the scratchpad.
    for (line = 1; line < kScreenLines; ++line) {
      WorkOutCodes();
      AddRuns(Characters(links.LargeLine[line]), Characters(links.SmallLine[line]));
    }
    return std::move(runs);
  }

 private:
  std::string Characters(const std::string& text) const { return ehid ? text : UnitText(text, "`", "["); }

  // The display unit keeps its colour from line to line; the EHID unit is told it on every line.
  void WorkOutCodes() {
    codes = {};
    if (ehid) {
      // Gives way to the code of a known colour that begins in the first cell.
      codes[0] = kEhidLineStart;
      running = 0;
    }
    for (size_t at = 0; at < codes.size(); ++at) {
      const int32_t colour = links.CellColor[line][at + 1];
      // 0 means that no colour begins here; it is tested first, so that the exchange cannot store
      // it as the running one.
      if (colour == 0 || colour == std::exchange(running, colour)) continue;
      const auto known = std::ranges::find(kColours, colour, &UnitColour::value);
      // By now the unknown colour is the running one, so the known colour that follows is coded
      // even if the unit still has it.
      if (known == kColours.end()) continue;
      codes[at] = ehid ? std::string(known->ehid) : kSfsColourMark + std::string(known->displayUnit);
    }
  }

  void AddRuns(const std::string& large, const std::string& small) {
    if (!HasText(large) || !HasText(small)) {
      // Row 0, column 0 would be sent without a position.
      if (HasText(large)) Add(Coded(large), ehid && line == 1 ? -1 : LeftEdge(), true);
      if (HasText(small)) Add(Coded(small), LeftEdge(), false);
    } else if (large.starts_with(' ')) {
      Add(!ehid && line == 1 ? AllCodes() + small : Coded(small), LeftEdge(), false);
      AddRight("", large, true);
    } else {
      Add(Coded(large), LeftEdge(), true);
      // The large run has left the line's last colour in force; codes[0] sets the first one again,
      // where there is one.
      AddRight(codes[0], small, false);
      if (side.CurrentPage == "LEGS") AddLegsOverlay(large);
    }
  }

  // Both units take the number of blanks before the text as its column.
  void AddRight(const std::string& firstCode, const std::string& text, bool large) {
    const size_t blanks = text.find_first_not_of(' ');
    Add(firstCode + Coded(TrimEnd(text), blanks), static_cast<int>(blanks), large);
  }

  // The small run has just been written over the speed.
  void AddLegsOverlay(const std::string& large) {
    constexpr size_t kSpeedAt = 14, kSpeedLength = 4;
    // Counted from 0. With 250 in columns 16 to 18 this cuts out " 250"; the blank is then erased,
    // and the text still goes out with column 14.
    std::string speed = large.substr(kSpeedAt, kSpeedLength);
    if (!HasText(speed)) return;
    speed.erase(0, speed.find_first_not_of(' '));
    Add(ehid ? std::string(TrimEnd(speed)) : speed, kSpeedAt, true);
  }

  std::string Coded(std::string_view text, size_t from = 0) const {
    std::string coded;
    // Characters beyond the last column are dropped, as `codes` has no place for them.
    for (size_t at = from; at < std::min(text.size(), codes.size()); ++at) coded += codes[at] + text[at];
    return coded;
  }

  std::string AllCodes() const {
    std::string all;
    for (const std::string& code : codes) all += code;
    return all;
  }

  int LeftEdge() const { return ehid ? 0 : 1; }

  void Add(const std::string& text, int column, bool large) {
    runs.push_back({text, column, ehid ? line - 1 : line, large});
  }

  const bool ehid;
  int line = 1;
  int32_t running = 0;                            // the colour in force
  std::array<std::string, kScreenColumns> codes;  // before each character of the line
  std::vector<FrameRun> runs;
};

}  // namespace

std::vector<FrameRun> FrameRuns(FrameFor unit) {
  return Frame(unit).Build();
}
