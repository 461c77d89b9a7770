// SAVE COROUTE: the plan goes into files and comes from the simulator's.
#include <string>

#include "mcdu/labels/markup.h"
#include "mcdu/pages/builders.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "platform/text.h"

void BuildLoadSave() {
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_SAVE COROUTE[tl1]<SAVE[tr1]FLUSH>[sr4]SHARE AS FSPLANS";
  text += "[sl5] " + PlainText(platform::Upper(session.FsPath));
  if (session.FsPath != session.SimFolder) text += "[sl6] " + PlainText(platform::Upper(session.SimFolder));
  text += "[tl4]<SAVE SBP[tr3]&blPRESETS>";
  // A folder of blanks counts as missing, and one filled folder is enough to get both flight plan
  // prompts.
  const bool noFolder = TrimEnd(session.SimFolder).empty() && TrimEnd(session.FsPath).empty();
  text += noFolder ? "[sl6]NO FS PATH FOUND" : "[tl5]<SAVE FS PLN[tr4]LOAD FS PLAN>";
}
