/*
 * Keeps the FSC unit of the current side in step with the screen model. FscScreen first obeys a
 * long press of CLR, then a change of the dark state, and only for a lit unit goes on to the ping
 * and the page. PageRecord turns the model into one record, and SendPage compares it with the last
 * one sent to avoid repeats.
 */
#include "mcdu/links/fsc/fsc_screen.h"

#include <map>
#include <string>

#include "mcdu/common/times.h"
#include "mcdu/common/unit.h"
#include "mcdu/links/fsc/state.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/state.h"
#include "mcdu/links/unit_text.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

namespace {

constexpr double kClrHoldTime = 1, kPingInterval = 60;  // s
constexpr double kWakingTime = 2;                       // s in which a unit may miss a screen, so that each is sent

// Red is in the low byte, so 0x0000FF gives 'r' and 0xFFBB00, blue with green, gives 'c'. A colour
// not listed becomes 'w'.
char ColourCode(int32_t colour) {
  static const std::map<int32_t, char> kCodes{{0xFFBB00, 'c'}, {0xFFFF00, 'c'}, {0x3399FF, 'a'}, {0x00FF00, 'g'},
                                              {0x00EE00, 'g'}, {0x00FFFF, 'y'}, {0x0000FF, 'r'}, {0xFF00FF, 'm'}};
  const auto found = kCodes.find(colour);
  return found == kCodes.end() ? 'w' : found->second;
}

// All rows in one record, without anything between them. A code is "@" and a letter.
class PageRecord {
 public:
  PageRecord() {
    for (int row = 1; row < kScreenLines; ++row) AddRow(row);
  }
  std::string text = "Wr01@A";

 private:
  static constexpr char kLarge = 'b', kSmall = 's';

  // Merges the large and small line cell by cell; a cell blank in both keeps the current size.
  // Large "A " over small " b" gives "@bA@sb" if no colours are set. The converted lines are read
  // at the same index as the originals, so conversion must keep their length. CellColor counts its
  // columns from 1.
  void AddRow(int row) {
    const auto shown = [](const std::string& line) { return FscText(UnitText(line, "y", "~")); };
    const std::string &large = links.LargeLine[row], &small = links.SmallLine[row];
    const std::string largeShown = shown(large), smallShown = shown(small);
    char size = large[0] == ' ' && small[0] != ' ' ? kSmall : kLarge;
    AddCode(size);
    for (size_t at = 0; at < large.size(); ++at) {
      const char wanted = large[at] != ' ' ? kLarge : small[at] != ' ' ? kSmall : size;
      if (wanted != size) AddCode(size = wanted);
      if (const int32_t colour = links.CellColor[row][at + 1]) AddCode(ColourCode(colour));
      text += size == kLarge ? largeShown[at] : smallShown[at];
    }
  }

  // Sizes and colours share lastCode, so a colour is sent again after a change of size.
  void AddCode(char code) {
    if (code != lastCode) text += {'@', code};
    lastCode = code;
  }

  char lastCode = 'A';
};

// Once a press: a unit whose cable is pulled holds its key for ever.
void ObeyHeldClr(FscUnit& unit) {
  if (unit.ClrHeld == 0 || !Older(unit.ClrHeld, kClrHoldTime)) return;
  unit.ClrHeld = 0;
  side.ScratchText.clear();
  unit.WriteScratchpad(" ");
  // WriteScratchpad has just stored " "; cleared, it equals the empty scratchpad, which is then
  // not sent a second time.
  unit.LastScratchpad.clear();
}

void FollowDark(FscUnit& unit) {
  unit.DarkChangeTime = Now();
  // Must be set before ShowPage, which leads back to FscScreen; with the old value that call would
  // end up here again.
  unit.Dark = screen.DarkScreen;
  unit.LastPage.clear();  // the dark wipes the unit's screen
  unit.LastScratchpad.clear();
  if (unit.Dark) {
    for (const char* command : {"StLD00000", "BkLt00", "KbLt00", "Wr01@A  ", "Wr14@A  "}) unit.Send(command);
  } else {
    for (const char* command : {"KbLt64", "BkLt64", "RdTr"}) unit.Send(command);
    ShowPage("IDENT");
  }
}

// One time serves both units, whichever is drawn next.
void KeepAlive() {
  static float FscPingTime = 0;
  if (!Older(FscPingTime, kPingInterval)) return;
  for (const FscUnit& unit : fscUnits) unit.Send("Ping");
  FscPingTime = Now();
}

void SendPage(FscUnit& unit) {
  for (FscUnit& each : fscUnits)
    if (each.DarkChangeTime == 0) each.DarkChangeTime = Now();
  const std::string record = PageRecord().text;
  // An unchanged page is skipped only once 2 s have passed since the dark state changed: at 1 s it
  // is still sent, at 3 s it is not.
  if (record == unit.LastPage && Older(unit.DarkChangeTime, kWakingTime)) return;
  unit.Send(record);
  unit.LastPage = record;
}

}  // namespace

void FscScreen() {
  FscUnit& unit = fscUnits[screen.SecondSide ? 1 : 0];
  if (!cockpit.Fsc1Connected || !unit.Connected) return;
  ObeyHeldClr(unit);
  if (unit.Dark != screen.DarkScreen) return FollowDark(unit);
  if (unit.Dark) return;
  KeepAlive();
  SendPage(unit);
}
