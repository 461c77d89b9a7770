// MCDU MENU.
#include "mcdu/pages/system/menu.h"

#include <array>
#include <string>

#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/screen.h"

namespace {

// The prompt of one of the four systems that share the unit.
std::string SystemPrompt(size_t system) {
  // The empty first name lets the system numbers, which start at 1, serve as the index.
  static constexpr std::array<const char*, 5> kNames{"", "FMGC", "ACARS", "AIDS", "CFDS"};
  const std::string tag = Tag("tl", static_cast<int>(system)), name = std::string("<") + kNames[system];
  if (screen.MenuState[system] == kRequested) return tag + "&gr" + name + " (REQ)";
  if (screen.MenuState[system] != kSelected) return tag + name;
  // A selected system reads (SEL) while its selection time is set, and goes back to its bare name
  // once that is 0.
  const bool answering = screen.MenuSelTime[system] != 0;
  return answering ? tag + "&bl" + name + " (SEL)" : tag + "&gr" + name;
}

}  // namespace

void BuildMenu() {
  screen.PageText = "[clr][tit]  MCDU MENU[pag] ";
  for (size_t system = 1; system <= 4; ++system) screen.PageText += SystemPrompt(system);
  // Unlocking adds the unit's own pages on the lines the systems leave free. Locked, the menu
  // offers only RETURN> besides them.
  screen.PageText += screen.MenuUnlocked
                         ? "[tl5]<CMS[sl6] FMC[tl6]<COMMAND[tr1]IDENT>[tr2]POS>[tr3]EXTRAS>[tr4]SETTINGS>"
                           "[tr5]MAINT>[tr6]DISPLAY>"
                         : "[tr6]RETURN>";
}
