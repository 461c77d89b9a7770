// SELECTED NAVAIDS and POSITION MONITOR: where the position comes from.
#include <algorithm>
#include <string>

#include "mcdu/common/text/texts.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/performance/radio_nav.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/screen.h"

namespace {

// A receiver with the ident of its station, as markup.
std::string Receiver(int line, const std::string& ident, const std::string& frequency) {
  // A receiver without an ident shows N/A, but its frequency is written all the same.
  return Tag("tl", line) + (ident.empty() ? "<N/A" : "&bl<" + ident) + Tag("tc", line) + "&gr|sm" + frequency;
}

std::string Deselected() {
  constexpr int kLines = 6;
  const List<std::string>& idents = radios.DeselectedNavaids;
  // The prompt for a new ident sits on the first free line: with two idents it is on tr3, and with
  // six there is none.
  std::string text = idents.Last() < kLines ? Tag("tr", idents.Last() + 1) + "&bl`  ]*" : "";
  // Idents count from 1, like the lines, and any beyond the sixth are left out.
  for (int line = 1; line <= std::min(idents.Last(), kLines); ++line)
    text += Tag("tr", line) + "&lg" + PlainText(idents[line]);
  return text;
}

}  // namespace

void BuildSelNav() {
  // Must stay ahead of the Receiver lines, which take their idents and frequencies from shared
  // state.
  ReadRadios();
  std::string& text = screen.PageText;
  text = "[clr][tit]SELECTED NAVAIDS[pag] ";
  text += "[sl1] VOR/DME[sl2] VOR/DME[sl3] VOR/DME[sl4] ILS/DME[sr1] AUTO  DESELECT [sl5] SELECT";
  text += Receiver(1, Vor1Ident(), pages.Vor1FreqText);
  text += Receiver(2, PlainText(pages.TunedIdent2), pages.Nav2FreqText);
  text += Receiver(4, PlainText(pages.TunedIdent1), pages.Nav1FreqText);
  text += "[tl3]<N/A[tl5]&bl{GPS[tl6]<RETURN" + Deselected();
}

// Every source has the simulator's position.
void BuildPosMon() {
  std::string& text = screen.PageText;
  text = "[clr][tit]POSITION MONITOR[pag] [sc2]3IRS/DME/DME";
  // All four rows repeat one position; only the labels on the left differ.
  for (int line = 1; line <= 4; ++line)
    text += Tag("tr", line) + "&gr" + LatText(aircraft.AcLat) + "/" + LonText(aircraft.AcLon);
  text += "[sc3]3IRS/DME/DME[tl1]|smFMGC1[tl2]|smFMGC2[tl3]|smRADIO[tl4]|smMIX IRS";
  text += "[sl5] IRS1[sc5]   IRS2[sr5] IRS3 [tl5]|sm&gr NAV 0.0 NAV 0.0[tr5]|sm&grNAV0.0 ";
  text += "[tl6]&bl{FREEZE[sr6]SEL [tr6]NAVAIDS}";
}
