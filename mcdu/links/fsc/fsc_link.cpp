#include "mcdu/links/fsc/fsc_link.h"

#include <charconv>
#include <string>
#include <string_view>

#include "mcdu/common/elan_port.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/times.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/links/fsc/state.h"
#include "mcdu/links/network_keys.h"
#include "mcdu/links/serial/elan_link.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/side.h"
#include "platform/net.h"

namespace {

constexpr uint16_t kPort = 1745;
constexpr size_t kWord = 5;                                        // "!" and the command word
constexpr size_t kKeyRecord = kWord + 1, kKnobRecord = kWord + 2;  // without the "^"

void FscConnect(FscUnit& unit) {
  if (unit.Tried) return;
  unit.Tried = true;
  if (!PingHost(unit.Address)) return;
  unit.Socket = SockCreate();
  if (unit.Socket < 0) return;
  if (!SockConnect(unit.Socket, unit.Address, kPort)) return WriteLog("FSC Winsock Failed" + SignedText(unit.Number));
  SockSend(unit.Socket, unit.Number == 1 ? "!Wr14@ASTART PROG A^" : "!Wr14@ASTART PROG B^");
  unit.Connected = true;
  WriteLog("Connected to FSC Hardware " + NumText(unit.Number) + " sock:" + SignedText(unit.Socket));
  for (const char* command : {"BkLt64", "KbLt64", "RdTr"}) unit.Send(command);
}

void ServeLights(FscUnit& unit) {
  const std::string lights = session.NetDirFailed && !screen.DarkScreen ? "01000" : "00000";
  if (lights == unit.Lights) return;
  unit.Send("StLD" + lights);
  if (screen.DarkScreen) {  // unit 2 gets no screen without unit 1, and would stay lit
    fscUnits[1].Send("BkLt00");
    fscUnits[1].Send("KbLt00");
  }
  unit.Lights = lights;
}

// ---- What a unit sends

// Both backlights follow the unit's knob.
void FollowKnob(const FscUnit& unit, std::string_view digits) {
  uint8_t value = 0;
  const char* const end = digits.data() + digits.size();
  if (std::from_chars(digits.data(), end, value, 16).ptr != end) value = 0;
  const std::string level = (value < 0x10 ? "0" : "") + HexText(value);
  unit.Send("KbLt" + level);
  unit.Send("BkLt" + level);
}

const std::string& ScratchpadOf(const FscUnit& unit) {
  return unit.Number == 1 ? side.ScratchText : otherSide.ScratchText;
}

void OnItsSide(const FscUnit& unit, const std::function<void()>& work) {
  const auto workAndDraw = [&work] {
    work();
    screen.LastDisplayTime = 0;  // not every key shows what it has changed
  };
  unit.Number == 1 ? workAndDraw() : ForSecondSide(workAndDraw);
}

// Unless the user has a page of this name, the unit gets the content that is on display.
void ShowGreeting() {
  if (screen.PageText.empty()) screen.PageText = otherSide.PageText;
  ShowPage("MENZ");
}

void TakeKey(FscUnit& unit, bool pressed, int code, bool greeting) {
  unit.ClrHeld = pressed && !greeting && code == kFscHeldClr ? Now() : 0;
  if (greeting) {
    OnItsSide(unit, ShowGreeting);
  } else if (pressed) {
    OnItsSide(unit, [code] { PressUnitKey(FscKey(code)); });
  }
  if (pressed) unit.WriteScratchpad(ScratchpadOf(unit));
}

bool IsKey(std::string_view text) {
  return text.starts_with("!KeyP") || text.starts_with("!KeyR");
}

// Of a knob that is being turned only the last position matters.
bool NewerTrimWaits(const FscUnit& unit) {
  const std::string_view text = unit.Received.Text();
  const size_t at = text.find("!Trim");
  return at != text.npos && at + kKnobRecord <= text.size();
}

void TakeRecord(FscUnit& unit, const std::string& record) {
  const bool first = !unit.Greeted;
  unit.Greeted = true;
  if (IsKey(record)) {
    TakeKey(unit, record.starts_with("!KeyP"), record[kWord], first && unit.Number == 2);
  } else if (record.starts_with("!RdTr") || (record.starts_with("!Trim") && !NewerTrimWaits(unit))) {
    FollowKnob(unit, record.substr(kWord, kKnobRecord - kWord));
  }
}

// A record counts as soon as its arguments are there. It ends at its "^", or where the next one begins.
bool TakeNextRecord(FscUnit& unit) {
  Inbox& inbox = unit.Received;
  inbox.Take(inbox.Text().find('!'));
  const std::string_view text = inbox.Text();
  const bool key = IsKey(text);
  const size_t end = text.find_first_of("^!", key ? kKeyRecord : 1);  // a key's code may be any byte
  if (end == text.npos && text.size() < (key ? kKeyRecord : kKnobRecord)) return false;
  TakeRecord(unit, inbox.Take(end));
  return true;
}

void FscReceive(FscUnit& unit) {
  unit.Received.Receive(unit.Socket);
  unit.Received.Serve([&unit] { return TakeNextRecord(unit); });
  if (unit.ClrHeld != 0 && platform::net::Ended(unit.Socket)) unit.ClrHeld = 0;  // its release will never come
}

// Messages come without a key.
void FollowScratchpad(FscUnit& unit) {
  const std::string& scratchpad = ScratchpadOf(unit);
  if (!unit.Dark && scratchpad != unit.LastScratchpad) unit.WriteScratchpad(scratchpad);
}

void Poll(FscUnit& unit) {
  if (session.Exiting) return;
  RestElanLink();
  if (!unit.Connected) return FscConnect(unit);
  ServeLights(unit);
  FscReceive(unit);
  FollowScratchpad(unit);
}

}  // namespace

void FscPoll1() {
  Poll(fscUnits[0]);
}

void FscPoll2() {
  Poll(fscUnits[1]);
}

void FscClose() {
  for (FscUnit& unit : fscUnits) {
    const std::string empty = unit.Number == 1 ? "@A " : "@A  ";
    unit.Send("StLD00000");
    unit.Send("Wr01" + empty);
    unit.Send("Wr14" + empty);
    for (const char* command : {"BkLt00", "KbLt00", "Wr01 ", "Wr14 "}) unit.Send(command);
    unit.Connected = false;
  }
}
