// HOLD: the pattern that flight.HoldData describes.
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"

namespace {

// The fix stands behind the [pag] tag, so one string fills both the title and the page field. The
// padding blanks depend on settings.UseOpenGL.
std::string Title(const HoldRec& hold) {
  const std::string fix = "[pag]&gr" + PlainText(hold.Fix.Str());
  if (hold.Active) return (settings.UseOpenGL ? "ACTIVE HOLD " : "ACTIVE HOLD     ") + fix + "   ";
  return settings.UseOpenGL ? "&yeHOLD AT" + fix : "HOLD     " + fix + "   ";
}

std::string Pattern(const HoldRec& hold) {
  // A pending change alters the style code of all three values, and the length below gets a blank
  // in front of it.
  const std::string style = ifexec() ? "&ye|sm" : "&bl";
  // A leg time above 0 decides for time: 1.5 gives "1.5/---". Otherwise the distance is shown, so
  // 5 gives "---/5.0".
  const std::string length =
      hold.LegTime > 0 ? Format(hold.LegTime, "0.0") + "/---" : "---/" + Format(hold.LegDistance, "0.0");
  return "[sl1]INB CRS[sl2]TURN[sl3]TIME/DIST[tl1]" + style + Degrees(hold.InboundCourse) + "[tl2]" + style +
         Plain(hold.Turn) + "[tl3]" + style + (ifexec() ? " " : "") + length;
}

// The keys read them.
const char* Prompts(const HoldRec& hold) {
  // The pending change is tested first, so an active hold offers EXIT* or EXITING again once
  // nothing waits for execution.
  if (ifexec()) return "[sl6]&ye TMPY[sr6]&amTMPY [tl6]&ye{F-PLN[tr6]&amINSERT*";
  if (hold.Active) return flight.HoldExit != 0 ? "[tl6]&am{ERASE[tr6]&maEXITING" : "[tl6]&am{ERASE[tr6]&amEXIT*";
  return "[tl6]&am{ERASE[tr6]&amMODIFY*";
}

}  // namespace

void BuildHold() {
  const HoldRec& hold = flight.HoldData;
  std::string& page = screen.PageText;
  // This assignment drops the old text; the lines below append, so it has to come first.
  page = "[clr][tit]" + Title(hold);
  if (ifexec()) page += "[tr1]&yeCOMPUTED";
  page += "[tr2]&blDATABASE" + Pattern(hold);
  page += "[tc4]|sm  LAST EXIT[sc5] UTC   FUEL[tc5] ---- ----";
  page += Prompts(hold);
  page += "[sr3]ENTRY [tr3]" + Plain(hold.Entry) + "[sr4]PHASE [tr4]" + SignedText(hold.Phase);
}
