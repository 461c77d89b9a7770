// The link to the display unit's server: the data pipe and the thread that reads it.
#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <string_view>
#include <thread>

#include "dravlink/pipe_channel.h"

namespace dravlink {

class CServerLink {
 public:
  using Receiver = std::function<void(std::string_view payload)>;  // runs on the receive thread

  ~CServerLink() { Disconnect(); }

  // Waits at most 500 ms for the server; one that comes later is found too. Only while disconnected.
  void ConnectServer(const std::string& host, Receiver receiver);
  bool SendMessage(std::string_view payload) { return data.WritePipe(payload); }
  void Disconnect();  // ends the receive thread; the pipe stays open

 private:
  void RcvThread(const Receiver& receiver);

  CPipeChannel data;
  std::atomic<bool> running = false;
  std::thread receiveThread;
};

}  // namespace dravlink
