// Remote control of the cockpit's displays: EFIS, ND, weather radar, terrain, TCAS and EICAS.
#include <array>
#include <string>

#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/screen.h"

// Builds the remote control pages for the cockpit displays, mostly as fixed prompts. Two of them
// depend on the shared pages state: EFIS takes its side from EfisCommandBase, and TCAS shows the
// chosen mode, range and filter.
void BuildEfis() {
  // The thousands hold the key press count and are dropped to find the side: 3000 is left, 3100 is
  // right.
  screen.PageText = pages.EfisCommandBase % 1000 == 0 ? "[clr][tit]_5_EFIS L" : "[clr][tit]_5_EFIS R";
  screen.PageText +=
      "[tl1]<PFD[tl2]<ND[tl3]<TCAS[tl4]<WXR[tl5]<TERRAIN[tr5]DATA OVERVIEW>"
      "[tr1]PFD/ND>[tr2]PFD/ECAM>[tr3]STANDBY/ECAM>[tr4]ECAM>[tl6]<BACK";
}

void BuildNd() {
  screen.PageText =
      "[clr][tit]_5_ND[tl1]<ROSE LS[tl2]<ROSE VOR[tl3]<ROSE NAV[tl4]<MAP ARC[tl5]<PLAN[tl6]<MENU"
      "[tr1]RANGE DEC>[tr2]RANGE INC>";
}

void BuildWeatherRadar() {
  screen.PageText =
      "[clr][tit]_5_WXR[tl1]<ON[tl2]<OFF[tl3]<GAIN 1 (INOP)[tl4]<GAIN 2 (INOP)[tl5]<GAIN 3 (INOP)[tl6]<BACK";
}

void BuildTerrain() {
  screen.PageText =
      "[clr][tit]_5_TERRAIN[tl1]<ON[tl2]<OFF[tl3]<TYPE[tl4]<COLOUR[tl5]<SIZE[tr1]3D>[tr3]HDD>[tr4]VERT>[tl6]<BACK";
}

void BuildTcas() {
  static constexpr std::array kModes{"<TEST", "<STBY", "<XPDR", "<TA ONLY", "<TA/RA"};
  static constexpr std::array kRanges{"5 NM>", "10 NM>", "20 NM>", "40 NM>"};
  static constexpr std::array kFilters{"BELOW>", "ALL>", "ABOVE>", "CALLSIGN>"};
  std::string& text = screen.PageText;
  const auto offer = [&](const char* column, const auto& prompts, int chosen) {
    for (int line = 1; const char* prompt : prompts) {
      text += Tag(column, line) + prompt + (line == chosen ? "&lb" : "");
      ++line;
    }
  };
  text = "[clr][tit]_5_TCAS MODES";
  offer("tl", kModes, pages.TcasMode);
  offer("tr", kRanges, pages.TcasRange);
  text += "[sr5]CS/ALL/ABV/BLW";
  if (const auto filter = static_cast<size_t>(pages.TcasFilter - 1); filter < kFilters.size())
    text += std::string("[tr5]") + kFilters[filter];
}

void BuildEicas() {
  screen.PageText =
      "[clr][tit]_5_EICAS[tl1]<PAGE DEC[tl2]<PAGE INC[tl4]<CONTROLS ON/OFF[tl5]<STANDBY ON/OFF[tl6]< MENU";
}
