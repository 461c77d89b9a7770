#include "dravlink/server_link.h"

#include <utility>

namespace dravlink {
namespace {

constexpr int CONNECT_WAIT = 500;  // ms
constexpr int READ_WAIT = 50;      // ms after which the receive thread looks whether it shall end

}  // namespace

void CServerLink::ConnectServer(const std::string& host, Receiver receiver) {
  data.BuildPipeName(host, "CDU_COMM");
  data.StartConnecting(CONNECT_WAIT);
  running = true;
  receiveThread = std::thread([this, receiver = std::move(receiver)] { RcvThread(receiver); });
}

void CServerLink::Disconnect() {
  running = false;
  if (receiveThread.joinable()) receiveThread.join();
}

void CServerLink::RcvThread(const Receiver& receiver) {
  while (running)
    if (const auto payload = data.ReadPipe(READ_WAIT)) receiver(*payload);
}

}  // namespace dravlink
