// The unit's switches: DISPLAY, SETTINGS, PROTECTION, AUTOBRAKES, and EXIT/SHUTDOWN.
#include "mcdu/pages/system/settings.h"

#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"

namespace {

std::string Swapped(bool inverted) {
  return inverted ? "INVERT />" : "NORM />";
}

std::string StandbyQnh() {
  // Zero stands for no entry; the dashes take the shape of the chosen unit.
  if (entries.StbyQnh == 0) return SetData.QnhUnits ? "----" : "--.--";
  // The entry is held in hPa and divided for inches: 1013 / (1013 / 29.92) gives 29.92.
  return SetData.QnhUnits ? FormatNum(entries.StbyQnh, "0000.0")
                          : FormatNum(entries.StbyQnh / kStbyHpaPerInch, "00.00");
}

}  // namespace

void BuildDisplayOptions() {
  const bool ownScreen = settings.FscAddr1.empty();  // a hardware unit has its own screen and keys
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_DISPLAY";
  if (ownScreen) {
    // ON or OFF here is the present state of the switch.
    text += "[tl1]<FULL SCREEN[tl2]<OPENGL " + OnOff(settings.UseOpenGL);
    text += "[tl3]<THALES " + OnOff(settings.ThalesKeyboardOn);
  }
  // This label and that of the font name the other choice: with the bold font on, the key reads
  // NORMAL.
  text += settings.KeyDirAlt ? "[tl4]<KEYDIR NRM" : "[tl4]<KEYDIR INV";
  if (ownScreen) text += settings.FontBold ? "[sl5]_3_FONT[tl5]<NORMAL" : "[sl5]_3_FONT[tl5]<BOLD";
  text += "[sr1] KEYB +-/[tr1]" + Swapped(settings.InvertSlash) + "[sr2] THALES +-/";
  if (settings.ThalesKeyboardOn) text += "[tr2]" + Swapped(settings.ThalesInvert);
  if (ownScreen) text += "[tr4]FULL BRITE>[tr5]RESET SIZE>";
  text += "[tl6]<MENU";
}

void BuildSettings() {
  std::string& text = screen.PageText;
  text = "[clr][tit]SETTINGS[pag] [sl2] FAF MILES[sl3] STBY QNH[tl6]<MENU";
  // The tags carry the position, so the pieces of text need not follow the order of the lines.
  text += "[tl2]&bl" + NumText(SetData.FafMiles) + " NM[tl3]&bl" + StandbyQnh();
  text += "[sl4]MIN RWY LN[tl4]&bl" + NumText(CduData.RunwayLength);
  text += "[sr1]QNH [sr2]FUEL [tr3]&blAUTOBRAKES>[sr4]PREFLIGHT [sr5]FLUSH [sl5]SHOW COM/XPDR ";
  text += "[tl5]&bl<" + OnOff(settings.ShowComXpdr);
  // The same flag chooses the format in StandbyQnh, so the unit shown here and the standby value
  // change together.
  text += SetData.QnhUnits ? "[tr1]&blHPA/MB>" : "[tr1]&blIN>";
  text += SetData.WeightUnits ? "[tr2]&blKGS>" : "[tr2]&blLBS>";
  // This setting is compared with 0, so any other number shows as on.
  text += "[sl1] AUTO TUNE NAVS[tl1]&bl<" + OnOff(SetData.AutoTuneNavs != 0);
  text += "[tr4]&bl" + OnOff(SetData.Preflight) + ">[tr5]&bl" + OnOff(settings.FlushOnStart) + ">";
}

void BuildProtection() {
  std::string& text = screen.PageText;
  text =
      "[clr][tit]_5_PROTECTION[tl6]< SETTINGS[sl1]_3_AUTO FLAP RETRACT[sl2]_3_AUTO FLAP EXTRACT"
      "[sl3]_3_V/S SPEED PROTECT[sl4]_3_LIMIT MCP SPEEDS";
  // The four values belong to the labels above by line number; moving one means changing both
  // tags.
  text += "[tl1]< " + OnOff(settings.AutoFlapRetract) + "[tl2]< " + OnOff(settings.AutoFlapExtract);
  text += "[tl3]< " + OnOff(settings.SpeedProtectOn) + "[tl4]< " + OnOff(settings.LimitFcuSpeed);
}

void BuildAutobrakes() {
  // The text is fixed and does not mark which autobrake setting is in use.
  screen.PageText = "[clr][tit]_5_AUTOBRAKES[tl1]&bl<RTO[tl2]&bl<OFF[tl3]&bl<1[tl4]&bl<2[tl5]&bl<3";
}

void BuildExit() {
  screen.PageText = "[clr][tit]_5_EXIT/SHUTDOWN[tl1]<EXIT PROGRAM[tl4]<SHUTDOWN THIS PC[tr5]SHUTDOWN ALL PCS>";
}
