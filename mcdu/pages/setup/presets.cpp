// PRESETS and PRESET SELECT.
#include "mcdu/pages/builders.h"
#include "mcdu/pages/file_list.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/routes/preset_list.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"

// Builds the two preset pages: the first is fixed prompts plus the PresetPos switch, the second
// lists the files that match the preset path.
void BuildPresets() {
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_PRESETS[tl1]<SAVE[tr1]LOAD>[sl2]ENTER NAME IN[tl2]|smSCRATCHPAD";
  text += "[sr2]SET POS[tr2]&lg" + OnOff(settings.PresetPos) + ">";
  text += "[tr4]&blCOROUTE>[tr5]&blFLUSH ALL>[tr6]&blFLUSH ROUTE>[pag] ";
}

void BuildPresetList() {
  // Read anew at each build and kept in routes, so the stored list matches the lines shown.
  routes.PresetList = FileNames(PresetPath("*"));
  screen.PageText =
      "[clr][tit]_5_PRESET SELECT[tl6]<INIT" + FileLines(routes.PresetList, side.PresetPage, {"&lb{", "&lb", "}"});
}
