/*
 * Runs the connection to the EHID server from EhidPoll, which either tries to connect or does one
 * round of lights, input and, if needed, a new request for the device list. Bytes from the socket
 * gather in inbox; TakeNextRecord cuts whole records from it and TakeRecord hands each to the
 * function for its type. Those functions fill the shared ehid state with device ids, which the
 * lights, the power switch and the display code then use. EhidClose needs the socket still open
 * for its last screen and the power-off.
 */
#include "mcdu/links/ehid/ehid_link.h"

#include <algorithm>
#include <string>

#include "mcdu/common/elan_port.h"
#include "mcdu/common/text/bytes.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/times.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/labels/markup.h"
#include "mcdu/links/ehid/ehid_display.h"
#include "mcdu/links/ehid/state.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/links/modSocket.h"
#include "mcdu/links/network_keys.h"
#include "mcdu/links/serial/elan_link.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "platform/loop.h"
#include "platform/net.h"

namespace {

constexpr uint16_t kPort = 21843;
constexpr int kMostAttempts = 4;
constexpr double kLightRefresh = 25, kListRetry = 5;  // s
constexpr int32_t kBaseBits = 0x3FF00000, kOurUnit = 0x31100000;
constexpr size_t kNumber = 4;  // bytes of an id or a value

enum Report { keyEvent = 0x0081, deviceValue = 0x0082, deviceList = 0x0281, version = 0x0381, aircraftName = 0x0382 };

Inbox inbox;
int EhidAttempts = 0;
bool LastFailLight = false;
float LastLightRefresh = 0;   // s
float EhidListRetryTime = 0;  // s; when the device list last named no display; 0: nothing to ask for

int32_t NumberAt(const std::string& payload, size_t at) {
  return BytesBEToLong(payload.substr(at, kNumber)).value_or(0);
}

// ---- What the server reports

void TakeDevice(int32_t id) {
  constexpr int32_t kDisplayBits = 0x83000, kLightBits = 0x82000;
  const auto has = [id](int32_t bits) { return (id & bits) == bits; };
  WriteLog("EHID Devices " + HexText(id));
  if ((id & kBaseBits) != kOurUnit) return;
  if (has(kDisplayBits)) {
    ehid.EhidDisplayId = id;
    ehid.EhidUnitBase = kOurUnit;
  }
  if (has(kLightBits)) ehid.EhidLightsId = id;
  if (has(device::kPower)) {
    ehid.EhidPowerId = id;
    EhidSet(id, device::kOn);
  }
}

void TakeDeviceList(const std::string& payload, int length) {
  WriteLog("EHID Devicelistlength " + NumText(length));
  // Only whole ids are read: 10 bytes give those at 0 and 4, and the last 2 are ignored.
  for (size_t at = 0; at + kNumber <= payload.size(); at += kNumber) TakeDevice(NumberAt(payload, at));
  if (ehid.EhidDisplayId == 0) {
    WriteLog("EHID Devicelist Invalid");
    // Starts the wait after which EhidPoll asks for the list again; the 0 below ends the asking
    // once a display is known.
    EhidListRetryTime = Now();
    return;
  }
  WriteLog("EHID Base " + HexText(ehid.EhidUnitBase));
  WriteLog("EHID Display " + HexText(ehid.EhidDisplayId));
  WriteLog("EHID Lights " + HexText(ehid.EhidLightsId));
  WriteLog("EHID Power " + HexText(ehid.EhidPowerId));
  EhidListRetryTime = 0;
}

// Needs exactly 4 bytes, which TakeRecord checks: major, minor and a two-byte build. After a
// version record the ids are not looked up but computed from the fixed base, so the display
// becomes 0x31100000 + 0x83301 = 0x31183301. The devices are requested before the first values are
// set on them.
void TakeVersion(const std::string& payload) {
  using namespace device;
  const int major = payload[0], minor = payload[1], build = BytesBEToInt(payload.substr(2));
  WriteLog("EHID Version" + SignedText(major) + SignedText(minor) + SignedText(build));
  ehid.EhidConnected = true;
  for (const int32_t offset : {kBacklight, k06001, kDisplay, k82501, kDisplay, kFailLight, k82503, kLights, kPower})
    EhidSend(EhidRequest::device, LongToBytesBE(kOurUnit + offset));
  EhidSend(EhidRequest::firstOfUnit, LongToBytesBE(kOurUnit));
  EhidSend(EhidRequest::secondOfUnit, LongToBytesBE(kOurUnit));
  ehid.EhidVersionBase = ehid.EhidUnitBase = kOurUnit;
  ehid.EhidDisplayId = kOurUnit + kDisplay;
  ehid.EhidLightsId = kOurUnit + kLights;
  ehid.EhidPowerId = kOurUnit + kPower;
  for (const int32_t offset : {kPower, k06001, kBacklight}) EhidSet(kOurUnit + offset, kOn);
}

void TakeAircraft(std::string name) {
  if (!name.empty()) name.pop_back();  // the last byte is not part of it
  WriteLog("EHID Aircraft" + FromPlainText(PlainText(name)));
  ehid.EhidConnected = true;
}

// Takes the value of the event, not its device id. A scratchpad that the key has changed goes to
// the unit at once, without waiting for the next screen.
void TakeKey(int32_t code) {
  const std::string before = side.ScratchText;
  TraceTyped("ucomm " + SignedText(code));
  PressUnitKey(EhidKey(code));
  if (side.ScratchText != before) EhidText(side.ScratchText);
}

void TakeRecord(int type, const std::string& record) {
  // A record's stated length may be shorter than the header; without the min, substr would throw
  // for it.
  const std::string payload = record.substr(std::min(kEhidHeader, record.size()));
  const bool idAndValue = payload.size() == 2 * kNumber;
  if (type == deviceList) TakeDeviceList(payload, static_cast<int>(record.size()));
  if (type == version && payload.size() == kNumber) TakeVersion(payload);
  if (type == aircraftName) TakeAircraft(payload);
  if (type == keyEvent && idAndValue) TakeKey(NumberAt(payload, kNumber));
  if (type == deviceValue && idAndValue)
    WriteLog(HexText(NumberAt(payload, 0)) + SignedText(NumberAt(payload, kNumber)));
}

// False means that the record is not complete and its bytes stay in the inbox; true means that
// something was taken and another look is worthwhile. A key event starts with 00 81 00 0C: type
// 0x81 and length 12, the 4 header bytes plus an id and a value, so nothing is taken before 12
// bytes are there.
bool TakeNextRecord() {
  constexpr int kHighestType = 1000;
  if (inbox.Text().size() < kEhidHeader) return false;
  const int type = BytesBEToInt(inbox.Text().substr(0, 2)), length = BytesBEToInt(inbox.Text().substr(2, 2));
  if (length <= 0 || type <= 0 || type > kHighestType) {
    // Dropping a single byte lets reading find the next record after stray bytes, instead of
    // sticking at them.
    inbox.Take(1);  // no record begins here
    return true;
  }
  if (static_cast<size_t>(length) > inbox.Text().size()) return false;
  TakeRecord(type, inbox.Take(static_cast<size_t>(length)));
  return true;
}

void EhidReceive() {
  inbox.Receive(ehid.Socket);
  inbox.Serve(TakeNextRecord);
}

// ---- Connecting

// Events run only at the looks, once a second. Empty: the server stays silent.
std::string AwaitFirstReply() {
  constexpr int kLookInterval = 1000;     // ms
  constexpr double kLastLookAfter = 2.5;  // s; so the fourth is the last, after 3 s
  for (const float start = Now();; platform::Hold(kLookInterval)) {
    platform::RunPending();
    const std::string reply = SockRecv(ehid.Socket);
    platform::RunPending();
    if (!reply.empty() || Older(start, kLastLookAfter)) return reply;
  }
}

void EhidConnect() {
  ehid.Socket = SockCreate();
  if (ehid.Socket < 0) return;
  const bool here = settings.EhidHost.empty() || settings.EhidHost == "localhost";
  if (!SockConnect(ehid.Socket, here ? "127.0.0.1" : settings.EhidHost, kPort)) return WriteLog("Winsock Failed");
  WriteLog("Requesting EHID Info");
  const bool asked = EhidSend(EhidRequest::version) && EhidSend(EhidRequest::aircraft);
  const std::string reply = asked ? AwaitFirstReply() : "";
  // Silence closes the socket and leaves EhidConnected unset, so a later round may try again with
  // a new one.
  if (reply.empty()) return platform::net::Close(ehid.Socket);
  // The reply was read straight from the socket, so it has to be put into the inbox by hand, where
  // a record that is still incomplete can wait for its rest.
  inbox.Add(reply);
  inbox.Serve(TakeNextRecord);
  // Any answer counts as a connection, even one without a version or aircraft record.
  ehid.EhidConnected = true;
  WriteLog("Connected to EHID");
  ehid.EhidScreenSent = false;
}

void ServeLights() {
  const int32_t base = ehid.EhidUnitBase;
  // The fail light is sent only when it changes, as 0 or 1 rather than kOff or kOn; the three
  // values below are repeated every 25 s or so without a change.
  if (session.NetDirFailed != LastFailLight) {
    LastFailLight = session.NetDirFailed;
    EhidSet(base + device::kFailLight, LastFailLight);
  }
  if (!Older(LastLightRefresh, kLightRefresh)) return;
  EhidSet(base + device::k82501, 0);
  EhidSet(base + device::k82503, 1);
  EhidSet(base + device::kLights, 1);
  LastLightRefresh = Now();
}

}  // namespace

void EhidPoll() {
  if (session.Exiting) return;
  RestElanLink();
  if (!ehid.EhidConnected) {
    if (EhidAttempts == kMostAttempts) return;
    ++EhidAttempts;
    return EhidConnect();
  }
  // The base is 0 until a version record or a listed display has set it, and the light ids are
  // offsets from it.
  if (ehid.EhidUnitBase != 0) ServeLights();
  EhidReceive();
  if (EhidListRetryTime != 0 && Older(EhidListRetryTime, kListRetry)) {
    EhidSend(EhidRequest::deviceList);
    // Restarts the wait, so that an unanswered request is repeated after another 5 s and not in
    // every round.
    EhidListRetryTime = Now();
  }
}

void EhidClose() {
  if (!ehid.EhidConnected) return;
  WriteLog("Closing EHID");
  Display("[cls][tit] [end]");
  // The empty screen has to be drawn while the power is on and the socket is open.
  ShowScreen();
  EhidSet(ehid.EhidPowerId, device::kOff);
  platform::net::Close(ehid.Socket);
}
