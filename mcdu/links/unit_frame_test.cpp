/*
 * Checks the runs for both units from one small screen that has a line for each case: large text
 * alone, a colour carried over from the line before, both sizes side by side and a scratchpad that
 * must stay out.
 */
#include "mcdu/links/unit_frame.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "mcdu/common/text/remove_str.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/state.h"
#include "mcdu/state/side.h"

namespace {

using testing::ElementsAre;

// "column,line size text", with ";" for the colour mark, "|" for ESC and "~" for the blanks that were left over.
std::vector<std::string> Runs(FrameFor unit) {
  std::vector<std::string> runs;
  for (FrameRun run : FrameRuns(unit)) {
    std::ranges::replace(run.text, kSfsColourMark, ';');
    std::ranges::replace(run.text, '\x1B', '|');
    runs.push_back(std::to_string(run.column) + "," + std::to_string(run.line) + (run.large ? " L " : " S ") +
                   RemoveStr(RemoveStr(RemoveStr(run.text, "  ", "~"), "~ ", "~"), "~~", "~"));
  }
  return runs;
}

TEST(UnitFrame, EachUnitGetsTheRunsInItsOwnCodesAndColumns) {
  constexpr int32_t kGreen = 0x00EE00, kWhite = 0xFFFFFF, kUnknown = 0x123456;
  // The model is a global, so the test first blanks all cells and lines that it relies on.
  links.CellColor = {};
  links.LargeLine.fill(std::string(kScreenColumns, ' '));
  links.SmallLine = links.LargeLine;
  side.CurrentPage = "LEGS";
  PutCell(links.LargeLine[1], "TITLE", 5, kGreen, 1);
  PutCell(links.SmallLine[2], "SAME", 1, kGreen, 2);
  PutCell(links.LargeLine[3], "DKB", 1, kWhite, 3);
  // No table entry has this colour, so no code stands before 250.
  PutCell(links.LargeLine[3], "250", 16, kUnknown, 3);
  PutCell(links.SmallLine[3], "/FL80", kRight, kGreen, 3);
  PutCell(links.LargeLine[kScreenLines], "TYPED", 1, kWhite, kScreenLines);

  EXPECT_THAT(Runs(FrameFor::displayUnit),
              ElementsAre("1,1 L ~;00FF00TITLE~", "1,2 S SAME~", "1,3 L ;FFFFFFDKB~250 ;00FF00~",
                          "19,3 S ;FFFFFF;00FF00/FL80", "14,3 L 250"));
  EXPECT_THAT(Runs(FrameFor::ehid), ElementsAre("-1,0 L |[31m~|[32mTITLE~", "0,1 S |[32mSAME~",
                                                "0,2 L |[34mDKB~250 |[32m~", "19,2 S |[34m|[32m/FL80", "14,2 L 250"));
}

}  // namespace
