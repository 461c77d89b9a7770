// Indexes, identification and two reference pages.
#include "mcdu/common/numbers.h"
#include "mcdu/common/version.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/builders.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

void BuildIndex() {
  // The aircraft type decides one label: a type text with "74" anywhere in it gets THRUST LIM on
  // the fourth right line, any other gets N1 LIMIT.
  const bool thrustLimits = CduData.AircraftType.Full().find("74") != std::string_view::npos;
  // The choice sits in a std::string because two plain literals cannot be joined with +.
  screen.PageText =
      "[clr][tit]_5_INIT / REF INDEX"
      "[tl1]< IDENT[tl2]< POS[tl3]< PERF[tl4]< TAKEOFF[tl5]< APPROACH[tl6]< OFFSET"
      "[tr1]NAV DATA >[tr2]MESSAGES >[tr3]ALTN DEST >[pag]1/1" +
      std::string(thrustLimits ? "[tr4]THRUST LIM >" : "[tr4]N1 LIMIT >") + "[tr5]MENU >[tr6]MAINT >";
}

void BuildIdent() {
  std::string& text = screen.PageText;
  text = "[clr][tit]&wh|lr" + PlainText(CduData.AircraftType.Str());
  text += "[sl2]&wh ACTIVE DATA BASE [tr2]&gr|smQX569" + Format(kBuildNumber, "000");
  // An empty active text also keeps the second data base off the page, even if that one has a
  // text.
  if (navdata.ActiveDbText.empty()) {
    text += "[tl2]DEMO NAVDATA";
  } else {
    // Both texts lose the blanks at their end and pass through PlainText, as they are data and not
    // markup of this page.
    text += "[tl2]&db " + PlainText(std::string(TrimEnd(navdata.ActiveDbText)));
    text += "[tl3]|sm&db{" + PlainText(std::string(TrimEnd(navdata.SecondDbText)));
  }
  text += "[sl1]&wh ENG[tl1]&lg" + PlainText(CduData.EngineType.Str());
  // The factor is part of the literal and is not read from any stored value.
  text += "[sl3]&wh SECOND DATA BASE[tl6]<MODEL SELECT[sr6]&whPERF FACTOR [tr6]&db|sm0.0_1_[pag] ";
}

void BuildMaint() {
  screen.PageText =
      "[clr][tit]_5_MAINT INDEX[pag] "
      "[tl1]<FLAP TOOL[tl2]<THRUST[tl3]<AT[tl4]<AP[tl5]&ye<EFIS L[tl6]&ye<EFIS R"
      "[tr1]&yeKEYPRESS>[tr2]&yeFULL SCREEN>[tr3]&yeTHR GATES>[tr4]&yeNETDIR>[tr5]&yeMONITOR>[tr6]&yeIPC>";
}

void BuildFmcs() {
  screen.PageText =
      "[clr][tit]_5_FMCS BITE[pag]1/1"
      "[tl1]< INFLIGHT FAULT[tl2]< CDU TEST[tl3]< SENSORS[tl4]< DISCRETES[tl5]< FIXED OUTPUTS[tl6]< INDEX"
      "[tr3]&yePERF FACTR >[tr4]IRS MONITR >";
}

void BuildOffset() {
  screen.PageText =
      "[clr][tit]_5_LATERAL OFFSET[pag]1/1"
      "[sl2]_3_OFFSET DIST[tl2]- - - . -[sl3]_3_START WAYPOINT[tl3]- - - - - -[sl4]_3_END WAYPOINT[tl4]- - - - - -"
      "[tl6]< INDEX";
}

// Every figure here is constant text, so the page comes out the same whatever aircraft or engine
// type is set.
void BuildPerfFactors() {
  screen.PageText =
      "[clr][tit]_5_PERF FACTORS[pag]1/1"
      "[sl1]_3_PERF CODE[tl1]1000[sl2]_3_DRAG FACTOR[tl2]+0.0[sl3]_3_F-F FACTOR[tl3]+0.0"
      "[sl4]_3_MNVR MARGIN[tl4]1.30[sl5]_3_MIN CRZ TIME[tl5]1[tl6]< INDEX"
      "[sr1]OPTION CODE_3_[tr1]000000000001[tr2]MIN R/C[sr3]CLB_3_[tr3]300[sr4]CRZ_3_[tr4]100"
      "[sr5]ENG OUT_3_[tr5]100[tr6]---";
}
