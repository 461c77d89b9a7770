// The link between a display unit's server and its client: the data pipe, the thread that reads it, and a log of its
// own. The library is the client and keeps no such log; Connect also gives the server's side.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <thread>

#include "dravlink/pipe_channel.h"

namespace dravlink {

// Each of the three ways to connect is for a link that is disconnected. It waits at most 500 ms for the other end; one
// that comes later is found too.
class CServerLink {
 public:
  using End = CPipeChannel::End;
  using Receiver = std::function<void(void* context, std::string_view payload)>;  // runs on the receive thread

  ~CServerLink();

  // The link's log goes to the pipe of logSource, when that is given and has one. The receiver may be empty.
  void Connect(const CPipeChannel* logSource, const std::string& host, End end, Receiver receiver);
  // The context goes to this and to every later receiver.
  void ConnectWithContext(const CPipeChannel* logSource, const std::string& host, End end, Receiver receiver,
                          void* context);
  // As a client. The receive thread calls `opened` whenever the pipe has opened anew.
  void ConnectServer(const std::string& host, Receiver receiver, std::function<void()> opened);

  bool SendMessage(std::string_view payload);  // as WritePipe
  uint32_t Openings() const { return data.Openings(); }
  void Disconnect();  // ends the receive thread; the pipe stays open

 private:
  void Start(const std::string& host, End end, Receiver receiver, std::function<void()> opened);
  void RcvThread(const Receiver& receiver, const std::function<void()>& opened);
  void LinkLog(std::string_view line);

  CPipeChannel data, log;
  bool logEnabled = false;
  void* callbackContext = nullptr;
  std::atomic<bool> running = false;
  std::thread receiveThread;
};

}  // namespace dravlink
