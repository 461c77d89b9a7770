// MCDU MENU and the two DATA INDEX pages.
#include <array>

#include "mcdu/pages/builders.h"
#include "mcdu/state/screen.h"

namespace {

// The prompt of one of the four systems that share the unit.
std::string SystemPrompt(size_t system) {
  // The empty name at index 0 lets a system's number serve as its index here, in MenuState and
  // MenuSelTime, and as its left line.
  static constexpr std::array<const char*, 5> names{"", "FMGC", "ACARS", "AIDS", "CFDS"};
  const std::string tag = "[tl" + std::to_string(system) + "]", name = std::string("<") + names[system];
  constexpr int selected = 1, requested = 2;
  // Any state other than 1 or 2 shows the bare name. A selected system carries (SEL) as long as
  // its MenuSelTime is not 0, and its name alone after that.
  if (screen.MenuState[system] == requested) return tag + "&gr" + name + " (REQ)";
  if (screen.MenuState[system] != selected) return tag + name;
  const bool answering = screen.MenuSelTime[system] != 0;
  return answering ? tag + "&bl" + name + " (SEL)" : tag + "&gr" + name;
}

}  // namespace

void BuildMenu() {
  screen.PageText = "[clr][tit]  MCDU MENU[pag] ";
  // Numbers run from 1 to 4, the range that SystemPrompt has names for; a fifth system needs a new
  // name there and a free line here.
  for (size_t system = 1; system <= 4; ++system) screen.PageText += SystemPrompt(system);
  screen.PageText += screen.MenuUnlocked
                         ? "[tl5]<CMS[sl6] FMC[tl6]<COMMAND[tr1]IDENT>[tr2]POS>[tr3]EXTRAS>[tr4]SETTINGS>"
                           "[tr5]MAINT>[tr6]DISPLAY>"
                         : "[tr6]RETURN>";
}

void BuildData() {
  screen.PageText =
      "[clr][tit]DATA INDEX[pag]1/2}"
      "[sl1] POSITION[tl1]<MONITOR[sl2] IRS[tl2]<MONITOR[sl3] GPS[tl3]<MONITOR[tl4]<A/C STATUS"
      "[sl5] CLOSEST[tl5]<AIRPORTS[sl6] EQUITIME[tl6]<POINT"
      "[sr5]PRINT [tr5]FUNCTION>[sr6]AOC [tr6]FUNCTION>";
}

void BuildData2() {
  screen.PageText =
      "[clr][tit]DATA INDEX[pag]&wh2/2}"
      "[tl1]<WAYPOINTS[tl2]<NAVAIDS[tl3]<RUNWAYS[tl4]<ROUTES"
      "[sl5] ACTIVE F-PLN[tl5]<WINDS[sl6] SEC F-PLN[tl6]<WINDS"
      "[sr1]PILOTS [tr1]WAYPOINTS>[sr2]PILOTS [tr2]NAVAIDS>[sr3]PILOTS [tr3]RUNWAYS>[sr4]PILOTS [tr4]ROUTES>";
}
