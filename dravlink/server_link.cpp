#include "dravlink/server_link.h"

#include <utility>

#include "dravlink/packets.h"

namespace dravlink {
namespace {

constexpr int kServerWait = 500, kClientWait = 300;  // ms for the other end to come
constexpr int kReadWait = 50;                        // ms after which the receive thread looks whether it shall end

}  // namespace

CServerLink::~CServerLink() {
  Disconnect();
  LinkLog("Dravlink shutdown\n");
  LinkLog("disconnect");
}

void CServerLink::Connect(const CPipeChannel* logSource, const std::string& host, End end, Receiver receiver) {
  if (logSource && log.TakePipeName(*logSource)) {
    log.StartConnecting(kServerWait);
    logEnabled = true;
  }
  Start(host, end, std::move(receiver), nullptr);
}

void CServerLink::ConnectWithContext(const CPipeChannel* logSource, const std::string& host, End end, Receiver receiver,
                                     void* context) {
  callbackContext = context;
  Connect(logSource, host, end, std::move(receiver));
}

void CServerLink::ConnectServer(const std::string& host, Receiver receiver, std::function<void()> opened) {
  Start(host, End::client, std::move(receiver), std::move(opened));
}

bool CServerLink::SendMessage(std::string_view payload) {
  LinkLog("CServerLink::SendMessage()\n");
  return data.WritePipe(payload);
}

void CServerLink::Disconnect() {
  if (!running.exchange(false)) return;
  receiveThread.join();
  LinkLog("Disconnecting from server\n");
  LinkLog("disconnect");
}

void CServerLink::Start(const std::string& host, End end, Receiver receiver, std::function<void()> opened) {
  LinkLog(end == End::client ? "$$LOGNAME=CDU<->SRV log" : "$$LOGNAME=SRV<->CDU log");
  data.BuildPipeName(host, "CDU_COMM", end);
  LinkLog("Waiting for connection...");
  data.StartConnecting(end == End::client ? kServerWait : kClientWait);
  LinkLog("success\n");
  running = true;
  receiveThread = std::thread(&CServerLink::RcvThread, this, std::move(receiver), std::move(opened));
}

void CServerLink::RcvThread(const Receiver& receiver, const std::function<void()>& opened) {
  LinkLog("in RcvThread\n");
  for (uint32_t known = 0; running;) {
    if (const uint32_t present = Openings(); std::exchange(known, present) != present && opened) opened();
    if (const auto payload = data.ReadPipe(kReadWait)) {
      LinkLog("Data recieved\n");
      if (receiver) receiver(callbackContext, *payload);
    } else if (data.ReadFailed()) {
      LinkLog("ERROR recieve\n");
    }
  }
}

void CServerLink::LinkLog(std::string_view line) {
  if (logEnabled) log.WritePipe(LogPayload(line));
}

}  // namespace dravlink
