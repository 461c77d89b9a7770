/*
 * Wraps the platform's sockets for the links and splits what arrives into records. SockSend passes
 * through Pace after each text, so a single clock spaces the sends of every socket. An Inbox
 * collects bytes with Receive, and Serve hands them to the link's takeRecord, which removes what
 * it has handled with Take.
 */
#include "mcdu/links/modSocket.h"

#include "mcdu/common/times.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/session.h"
#include "platform/loop.h"
#include "platform/net.h"

namespace net = platform::net;

namespace {

constexpr double kConnectLimit = 3, kSendLimit = 1, kRestLimit = 1;  // s
constexpr size_t kMostReceived = 1024;

void Pace() {
  constexpr double kExitSpacing = 0.25, kFscSpacing = 0.08;  // s
  constexpr int kExitHold = 150, kFscHold = 50;              // ms
  static float LastSendTime = 0;
  if (session.Exiting) {
    // Shut-down holds once at most, while the FSC units wait in steps: a call 0.01 s after the
    // last holds twice, until 0.11 s.
    if (!Older(LastSendTime, kExitSpacing)) platform::Hold(kExitHold);
  } else if (cockpit.Fsc1Connected || cockpit.Fsc2Connected) {
    while (!Older(LastSendTime, kFscSpacing)) platform::Hold(kFscHold);
  }
  LastSendTime = Now();
}

}  // namespace

uint32_t HostAddr(const std::string& text) {
  return net::Address(text);
}

bool PingHost(const std::string& address) {
  return net::Reachable(HostAddr(address));
}

int SockCreate() {
  const int socket = net::Create();
  if (socket < 0) WriteLog("invalid socket");
  return socket;
}

bool SockConnect(int socket, const std::string& address, uint16_t port) {
  if (net::Connect(socket, HostAddr(address), port, kConnectLimit)) return true;
  net::Close(socket);
  return false;
}

bool SockSend(int socket, const std::string& text) {
  const net::Sent sent = text.empty() ? net::Sent::all : net::Send(socket, text, kSendLimit);
  if (sent == net::Sent::late) net::Close(socket);  // half a record stands in the stream
  if (sent != net::Sent::all) WriteLog("socket send failed");
  Pace();
  return sent == net::Sent::all;
}

std::string SockRecv(int socket) {
  return net::Receive(socket, kMostReceived);
}

std::string Inbox::Take(size_t count) {
  std::string taken = text.substr(0, count);
  text.erase(0, count);
  // Progress restarts the limit for an incomplete record; 0 means that none is waiting.
  if (!taken.empty()) waitingSince = 0;
  return taken;
}

void Inbox::Receive(int socket) {
  // While records are left over, new bytes stay with the system, so the text does not keep
  // growing.
  if (!behind) Add(SockRecv(socket));
}

void Inbox::Serve(const std::function<bool()>& takeRecord) {
  constexpr double kTurn = 0.1;  // s
  behind = true;
  for (const float start = Now(); behind && !Older(start, kTurn);) behind = takeRecord();
  // When time runs out, whole records may remain, so they must not age as an incomplete one.
  if (!behind) AwaitRest();
}

void Inbox::AwaitRest() {
  if (text.empty()) return;
  if (waitingSince == 0) waitingSince = Now();
  if (Older(waitingSince, kRestLimit)) Take(text.size());
}
