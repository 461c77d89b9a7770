/*
 * Runs the serial line by polling: each ElanProc either sees to the port, or reads what has come
 * and takes one step of the handshake or at most one key. A standard unit must answer three
 * requests before ElanReady lets its keys and the scratchpad through, while a fast one gets a
 * single request and then only sends. All that goes out passes ElanSend, which holds the thread
 * and falls silent once ElanClose has set `ended`.
 */
#include "mcdu/links/serial/elan_link.h"

#include <utility>

#include "mcdu/common/elan_port.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/times.h"
#include "mcdu/common/unit.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/serial/ARCComm.h"
#include "mcdu/links/serial/elan_frames.h"
#include "mcdu/links/serial/elan_keys.h"
#include "mcdu/links/state.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/settings.h"
#include "platform/loop.h"

namespace {

constexpr double kRetryInterval = 2, kGreetingTime = 3;  // s
constexpr int kDrawingTime = 160;                        // ms
constexpr char kAcknowledge = 0x06, kStartOfHeading = 0x01;

// The answer that the unit owes. The fast protocol has no answers: it is done after its one request.
enum class Handshake { nothingSent, firstAnswer, secondAnswer, thirdAnswer, done };

ARCComm ARCComm1;
Handshake ElanHandshake = Handshake::nothingSent;
float ElanRetryTime = 0;   // s; when the port last failed to open
std::string ElanReceived;  // waits to be decoded
bool ended = false;

bool InUse() {
  return ElanPortInUse() != 0;
}

bool Fast() {
  return settings.ExperimentalPort != 0;
}

// Text for a port that is not usable is dropped, not kept for later.
void ElanSend(const std::string& text) {
  if (!ARCComm1.Usable() || ended) return;
  ARCComm1.WriteData(text);
  platform::Hold(kDrawingTime);
}

bool OpenPort() {
  // After a failure the port is left alone for 2 s, however often the poll comes.
  if (!Older(ElanRetryTime, kRetryInterval)) return false;
  ARCComm1.ComPort = "COM" + NumText(settings.ElanPort) + ":";
  ARCComm1.ComSettings = Fast() ? "115200,N,8,1" : "57600,N,8,1";
  const bool open = ARCComm1.InitCom();
  if (open) links.ElanOn = true;
  if (!open) ElanRetryTime = Now();
  platform::RunPending();
  return open;
}

// An adapter that was pulled and plugged in again. A standard unit shakes hands once a run, and only needs its screen.
void ReopenPort() {
  ARCComm1.FinCom();  // at once: while it is held, the device comes back under another name
  if (ended || !OpenPort()) return;
  if (Fast()) ElanHandshake = Handshake::nothingSent;
  if (cockpit.ElanReady) ElanShowPage(true);
}

void Request(const std::string& text, Handshake next) {
  ElanHandshake = next;
  ElanSend(text);
}

// Only the first byte of what this poll brought is judged; without the expected one the step
// stands and nothing is sent.
void ShakeHands(const std::string& received) {
  if (ElanHandshake == Handshake::nothingSent) {
    Request("\x05", Handshake::firstAnswer);
  } else if (ElanHandshake == Handshake::firstAnswer && received.starts_with(kAcknowledge)) {
    Request("!b\x05", Handshake::secondAnswer);
  } else if (ElanHandshake == Handshake::secondAnswer && received.starts_with(kAcknowledge)) {
    Request("%", Handshake::thirdAnswer);
  } else if (ElanHandshake == Handshake::thirdAnswer && received.starts_with(kStartOfHeading)) {
    Request(ElanStartFrame(), Handshake::done);
    cockpit.ElanReady = true;
    Sleep(kGreetingTime);
  }
}

void TakeStandardKey() {
  if (ElanReceived.empty()) return;
  const char code = ElanReceived.front();
  // Taken out before the press: events may run during it, and a poll among them would find the
  // same byte again.
  ElanReceived.erase(0, 1);
  PressUnitKey(ElanStandardKey(code));
}

void TakeFastKey() {
  constexpr size_t kRecord = 3;
  // An octal escape ends after three digits, so the text goes on with 100; after \x02 those digits
  // would count as part of the escape.
  if (ElanHandshake == Handshake::nothingSent) return Request("\002100;100;100;100;100;FF;FF\003", Handshake::done);
  if (ElanReceived.size() < kRecord) return;
  const bool whole = ElanReceived[0] == kStartOfHeading && ElanReceived[2] == 0;
  const char code = ElanReceived[1];
  // A record is 01, code, 00. Otherwise a single byte goes, until a record stands in front: from
  // 'x' 01 'e' 00 one poll drops 'x' and the next presses F1.
  ElanReceived.erase(0, whole ? kRecord : 1);
  if (whole) PressUnitKey(ElanFastKey(code));
}

}  // namespace

void ElanProc() {
  constexpr size_t kMostWaiting = 4096;  // bytes; no pilot is so far ahead, only a noisy line
  if (!InUse()) return;
  if (!links.ElanOn) {
    OpenPort();
    return;
  }
  if (!ARCComm1.Usable()) return ReopenPort();
  ARCComm1.CommTime_Tick();
  const std::string received = ARCComm1.GetData();
  // The limit is tested before the bytes are added, so one poll may overshoot it; from then on new
  // bytes are lost until enough has been taken out.
  if (ElanReceived.size() < kMostWaiting) ElanReceived += received;
  if (Fast()) {
    TakeFastKey();
  } else if (cockpit.ElanReady) {
    TakeStandardKey();
  } else {
    ShakeHands(received);
  }
}

void ElanShowFailure(bool lit) {
  if (cockpit.ElanReady && (InUse() || settings.KeyboardLights)) ElanSend(lit ? "\x1F\r" : "\x1C\r");
}

void ElanShowPage(bool cleared) {
  if (links.ElanOn && !Fast() && labels.MainFields) ElanSend(ElanPageFrame(cleared && cockpit.ElanReady));
}

void ElanShowScratchpad(const std::string& caption) {
  static std::string ElanScratchSent;
  // The exchange gives back the caption before, so a repeated one costs no frame.
  if (std::exchange(ElanScratchSent, caption) != caption && cockpit.ElanReady) ElanSend(ElanScratchpadFrame(caption));
}

void ElanClose() {
  if (!InUse()) return;
  // Before `ended` is set, since ElanSend drops all text afterwards.
  if (!Fast()) ElanSend(ElanEndFrame());
  ended = true;
  Sleep(kGreetingTime);
  if (cockpit.ElanReady) ARCComm1.FinCom();
}
