// MONITOR DATA and FLAP TOOL: the flaps as the simulator has them, against the schedule of the aircraft type.
#include "mcdu/pages/system/flaps.h"

#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

// Compares the flaps reported by the simulator with the schedule of the aircraft type. Both pages
// draw their scheduled figures from here and turn raw units into degrees with FlapAngle. A row
// outside the schedule gives 0, and a negative row is caught too, because as an unsigned number it
// exceeds any size.
double Scheduled(FlapColumn column, int row) {
  const auto& rows = aircraftType.FlapSchedule[column];
  return static_cast<size_t>(row) < rows.size() ? rows[static_cast<size_t>(row)] : 0;
}

// Settings with slats and flaps combined have codes of their own: 11 reads 1+F and 21 reads 2+F.
// Setting 4 reads FULL, and the rest show as their number.
std::string SettingName() {
  switch (aircraftType.FlapSetting) {
    case 11:
      return " 1+F";
    case 21:
      return " 2+F";
    case 4:
      return " FULL";
  }
  return SignedText(aircraftType.FlapSetting);
}

// Shows raw units with the angle in brackets: 8192 of 16383 units is half of 40 degrees, so 20.
std::string UnitsAndAngle(double units) {
  return Polled(NumText(units) + "(" + NumText(FlapAngle(units)) + ")");
}

}  // namespace

void BuildMonitor() {
  // Every scheduled value on this page comes from the row of the current FlapIndex.
  const auto now = [](FlapColumn column) { return SignedText(Scheduled(column, aircraftType.FlapIndex)); };
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_MONITOR DATA[pag] [sl1]_3_FLAPS[tl1]" + SettingName();
  text += "[sl2] VMIN[tl2]" + now(kFlapMinimum) + "[sl3] VMAX[tl3]" + now(kFlapMaximum);
  text += "[sl4] VRET[tl4]" + now(kFlapRetract) + "[sl5] VEXT[tl5]" + now(kFlapExtend);
  text += "[sr1]CURR. FLAPS [tr1]" + SignedText(aircraftType.FlapSetting);
  text += "[sr2]FLAP REL. POS [tr2]" + now(kFlapLever);
  text += "[sr4]REAL FS POS [tr4]" + Polled(SignedText(FlapAngle(aircraft.FlapsPosRaw)));
  // Two raw readings share this field: the flap position first, then the flap command.
  text += "[tr3]" + Polled(SignedText(aircraft.FlapsPosRaw) + SignedText(aircraft.ControlsInValues[0]));
  text += "[sr3]UNITS0=UP40=FULL[tr5]ROC LOG>[tr6]ROUTE LOG>[tl6]<MENU";
}

void BuildFlapTool() {
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_FLAP TOOL[pag] ";
  text += "[sl1]FLAP POS[tl1]" + UnitsAndAngle(aircraft.FlapsPosRaw);
  text += "[sl2]FLAP CMD[tl2]" + UnitsAndAngle(aircraft.ControlsInValues[0]);
  text += "[sl3]CURR FLAPS[tl3]" + SignedText(aircraftType.FlapSetting) + "[sr1]USE FOR FLAP";
  for (int line = 1; const char* setting : {"1>", "1+F>", "2>", "3>"}) {
    // The first prompt therefore takes row 2 and the fourth row 5.
    const double angle = Scheduled(kFlapLever, line + 1);  // row 1 is flaps up
    text += Tag("ti", line) + Format(angle, "00") + Tag("tr", line) + setting;
    ++line;
  }
  text += "[tl4]|smSET SIM FLAP[sl5]SELECT LSK[tl5]|smTO SAVE[sl6] FILE[tl6]";
  // WRITE> belongs to the second branch alone, so it is offered only when a type name is there to
  // write to.
  text += CduData.TypeName.Blank() ? "NO FILE - USE IDENT PAGE" : Plain(CduData.TypeName) + "[tr6]WRITE>";
}
