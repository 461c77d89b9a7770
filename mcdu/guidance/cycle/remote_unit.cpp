/*
 * Serves one command of a remote unit per call. The request is read and cleared in the simulator's
 * memory before any work is done; then a greeting, a farewell or a key press follows. Key presses
 * run with the second side swapped in, so that the ordinary key handlers work on it, and the
 * resulting line and page name are written back. cockpit.SlowPoll tells the rest of the program
 * that a remote unit is there.
 */
#include "mcdu/guidance/cycle/remote_unit.h"

#include <array>
#include <map>
#include <string>
#include <utility>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/text/bytes.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

namespace {

constexpr int kHello = 1, kGoodbye = 7, kReplaySession = 5001;

using PageName = Text<8>;
using ScratchLine = Text<24>;

struct Request {
  int command = 0;  // 0: none
  std::string page;
};

// What has been typed on the remote unit belongs to the second side at once: the next page that is pushed would else
// bring the old line back.
void TakeScratchpad(const std::string& text) {
  if (text == std::exchange(guidance.RemoteScratchText, text) || !cockpit.SlowPoll || cockpit.Fsc2Connected) return;
  if (text != ScratchLine(otherSide.ScratchText).Str()) otherSide.ScratchText = text;
}

// Text travels as doubles of eight characters each, so three of them make the 24 of the
// scratchpad. A failed read gives command 0, which the caller takes as nothing to do, and leaves
// the known scratchpad as it is.
Request ReadRequest() {
  double command = 0, page = 0, unused = 0;
  std::array<double, 3> scratch{};
  if (fsRemoteCDU(guidance.RemoteLoadWord, command, page, unused, scratch[0], scratch[1], scratch[2], unused) != 0)
    return {};
  std::string text;
  for (const double piece : scratch) text += DoubleToBytes(piece);
  TakeScratchpad(ScratchLine(text).Str());
  return {Whole(command), PageName(DoubleToBytes(page)).Str()};
}

// Remembers the name in the eight-character form in which ReadRequest gets it back, so that the
// two can be compared.
void NamePage(const std::string& page) {
  SetRemotePage(page);
  guidance.WrittenRemotePage = PageName(page).Str();
}

// Waits until the remote unit is ready for its first page.
void Greet() {
  SetRemoteCommand(0);
  SetRemoteLoad(1);
  fsRequest();
  Sleep(2);
  NamePage("MENU");
  guidance.LastRemoteText.clear();
  // Set on otherSide because the second side is not swapped in during a greeting.
  otherSide.CurrentPage = "MENU";
}

// Unit keys have numbers of their own from 128 up, besides 13; paging, arrow and function keys go
// to the form as key codes. Any other number, such as 133, does nothing.
void PressKey(int command) {
  static const std::map<int, void (*)()> unitKeys{
      {13, keyEXEC_Click},      {128, keyDIR_Click},     {129, keyPROG_Click},    {130, keyPERF_Click},
      {131, keyINIT_Click},     {132, keyDATA_Click},    {134, keyLEGS_Click},    {135, keyRADNAV_Click},
      {136, keyFUELPRED_Click}, {137, keySECFPLN_Click}, {138, keyATCCOMM_Click}, {139, keyMENU_Click},
      {140, keyAIRPORT_Click}};
  enum { pageUp = 33, pageDown = 34, up = 38, down = 40, f1 = 112, f12 = 123 };
  if (const auto key = unitKeys.find(command); key != unitKeys.end()) {
    key->second();
  } else if (command == pageUp || command == pageDown || command == up || command == down ||
             (command >= f1 && command <= f12)) {
    Form_KeyDown(command, 0);
  }
}

void WorkFor(const Request& request) {
  side.ScratchText = guidance.RemoteScratchText;
  screen.LastScratchKey = kKeyClr;  // it edits the line itself, where "CLR" is the key's
  DropAnswer();
  // A name that differs from the one last written means that the remote unit has changed page
  // itself. That page is shown first, so that the key works on it.
  if (!request.page.empty() && request.page != guidance.WrittenRemotePage) ShowPage(request.page);
  PressKey(request.command);
  // Written only if the key has changed the line.
  if (side.ScratchText != guidance.RemoteScratchText) SetRemoteScratch(side.ScratchText);
  NamePage(side.CurrentPage);
}

}  // namespace

void ServeRemoteUnit() {
  const Request request = ReadRequest();
  const int command = request.command;
  if (command == 0) return;
  // Cleared and sent before the work, so that the next pass does not take the same command again.
  SetRemoteCommand(0);
  fsRequest();
  if (command == kReplaySession) return SessionPresets();  // of another program; no unit asks
  if (command == kGoodbye) {
    // Only a unit that was there can leave: a farewell without a greeting keeps the pilot's line.
    if (cockpit.SlowPoll) side.ScratchText = "*SINGLE FMC OPERATION";
    cockpit.SlowPoll = false;
    return;
  }
  // Any other command counts as a sign of life, so a unit that greeted before this program started
  // is served too.
  cockpit.SlowPoll = true;
  if (command == kHello) return Greet();
  ForSecondSide([&request] { WorkFor(request); });
}
