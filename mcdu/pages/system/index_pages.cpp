// INIT / REF INDEX, the identification and LATERAL OFFSET.
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/version.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/builders.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

// Builds the index, identification and lateral offset pages. The index and identification texts
// vary with the aircraft data in CduData, and the latter also with the loaded navigation database.
void BuildIndex() {
  const bool thrustLimits = Contains(CduData.AircraftType, "74");
  screen.PageText =
      "[clr][tit]_5_INIT / REF INDEX"
      "[tl1]< IDENT[tl2]< POS[tl3]< PERF[tl4]< TAKEOFF[tl5]< APPROACH[tl6]< OFFSET"
      "[tr1]NAV DATA >[tr2]MESSAGES >[tr3]ALTN DEST >[pag]1/1" +
      std::string(thrustLimits ? "[tr4]THRUST LIM >" : "[tr4]N1 LIMIT >") + "[tr5]MENU >[tr6]MAINT >";
}

void BuildIdent() {
  std::string& text = screen.PageText;
  text = "[clr][tit]&wh|lr" + PlainText(CduData.AircraftType.Str());
  // The build number is padded to three digits, so 7 reads 007.
  text += "[sl2]&wh ACTIVE DATA BASE [tr2]&gr|smQX569" + Format(kBuildNumber, "000");
  // An empty active text means that no database is loaded. The second one is then left out as
  // well, whatever SecondDbText holds.
  if (navdata.ActiveDbText.empty()) {
    text += "[tl2]DEMO NAVDATA";
  } else {
    text += "[tl2]&db " + PlainText(std::string(TrimEnd(navdata.ActiveDbText)));
    text += "[tl3]|sm&db{" + PlainText(std::string(TrimEnd(navdata.SecondDbText)));
  }
  text += "[sl1]&wh ENG[tl1]&lg" + PlainText(CduData.EngineType.Str());
  text += "[sl3]&wh SECOND DATA BASE[tl6]<MODEL SELECT[sr6]&whPERF FACTOR [tr6]&db|sm0.0_1_[pag] ";
}

void BuildOffset() {
  screen.PageText =
      "[clr][tit]_5_LATERAL OFFSET[pag]1/1"
      "[sl2]_3_OFFSET DIST[tl2]- - - . -[sl3]_3_START WAYPOINT[tl3]- - - - - -[sl4]_3_END WAYPOINT[tl4]- - - - - -"
      "[tl6]< INDEX";
}
