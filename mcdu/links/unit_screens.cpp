#include "mcdu/links/unit_screens.h"

#include <algorithm>

#include "mcdu/common/unit.h"
#include "mcdu/links/ehid/ehid_display.h"
#include "mcdu/links/fsc/fsc_screen.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/sfs/modSFS.h"
#include "mcdu/links/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"

namespace {

// Typing is no change: the scratchpad, the large text of the last line, reaches the units by ways of its own.
bool LinesChanged() {
  static decltype(links.LargeLine) PrevLarge, PrevSmall;
  const bool same = std::equal(PrevLarge.begin(), PrevLarge.begin() + kScreenLines, links.LargeLine.begin()) &&
                    PrevSmall == links.SmallLine;
  PrevLarge = links.LargeLine;
  PrevSmall = links.SmallLine;
  return !same;
}

}  // namespace

void ShowOnUnits() {
  if (screen.SecondSide) return FscScreen();  // the only units that show it
  static bool LastDark = false;
  bool changed = !screen.DarkScreen && LinesChanged();
  if (screen.DarkScreen) EhidFollowScratchpad("");  // while the unit still has power
  if (LastDark != screen.DarkScreen) {
    LastDark = screen.DarkScreen;
    EhidSwitchPower(LastDark);
    changed = true;
  }
  if (!screen.DarkScreen) EhidFollowScratchpad(ShownScratchpad());
  if (changed || EhidScreenOwed()) {
    if (settings.SfsComm) SfsScreen();
    EhidScreen();
  }
  FscScreen();
}
