// MCDU MENU.
#include "mcdu/pages/system/menu.h"

#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "platform/clock.h"

namespace {

// Selecting one system leaves the state of the others as it was.
void Select(int system) {
  const auto i = static_cast<size_t>(system);
  // A second press on the FMGC while it answers does not start its time again.
  if (system != kFmgc || screen.MenuState[i] == 0) screen.MenuSelTime[i] = platform::SecondsOfDay();
  screen.MenuState[i] = kSelected;
}

// The key number serves as the system number, so L1 to L4 index MenuState and MenuSelTime
// directly. A page opens only on a press that finds its system selected already, and for the FMGC
// also only once its MenuSelTime reads 0; any other press merely selects.
void SystemKey(int system) {
  const auto i = static_cast<size_t>(system);
  const bool selected = screen.MenuState[i] == kSelected;
  if (system == kFmgc && selected && screen.MenuSelTime[i] == 0) return ShowPage("DATA");
  if (system == kAcars && selected) return ShowPage("DLINK");
  Select(system);
}

void UnlockedKey(int key) {
  switch (key) {
    case L5:
      return ShowPage("CMSPAGE1");
    case L6:
      return ShowPage("CMD");
    case R2:
      return ShowPage("POS");
    case R3:
      return ShowPage("SIMSET");
    case R4:
      return ShowPage("SETTING");
    case R5:
      return ShowPage("MAINT");
    case R6:
      return ShowPage("DISPLAY");
  }
}

void LockedKey(int key) {
  switch (key) {
    case L5:
      screen.MenuState = {};
      screen.MenuSelTime = {};
      break;
    case R2:
    case R3:
    case R4:
      // R2 stands for kAcars, and R3 and R4 for the two system numbers after it.
      screen.MenuState[static_cast<size_t>(key - R2 + kAcars)] = kRequested;
      break;
    case R6:
      if (!side.ReturnPage.empty()) ShowPage(side.ReturnPage);
      break;
  }
}

}  // namespace

// L1 to L4 and R1 act alike whether the menu is unlocked or not; MenuUnlocked decides only about
// the remaining keys.
bool MenuKeys(int key) {
  if (key >= L1 && key <= L4) {
    SystemKey(key);
  } else if (key == R1) {
    ShowPage("IDENT");
  } else if (screen.MenuUnlocked) {
    UnlockedKey(key);
  } else {
    LockedKey(key);
  }
  return true;
}
