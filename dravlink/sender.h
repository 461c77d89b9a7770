// The way of display packets to the server. In direct mode each is sent at once. In resend mode the newest one for each
// place is kept, and a thread sends it again and again until the server has echoed it twice or it has grown too old.
#pragma once

#include <atomic>
#include <chrono>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "dravlink/ini_file.h"
#include "dravlink/main_log.h"
#include "dravlink/packets.h"
#include "dravlink/server_link.h"
#include "platform/pipe.h"

namespace dravlink {

class Sender {
 public:
  Sender(const IniFile& ini, CServerLink& link, MainLog& log);

  void Start();
  void Stop();  // what is pending is forgotten

  void Apply(const DisplayPacket& packet);
  void ClearScreen(bool flag);  // no older text follows it
  void Sync(bool flag);

  // From the receive thread.
  void CountEcho(const PacketKey& key);
  // A host sends its screen only when it changes, and cannot know of a server that is new. So the last clear and what
  // has followed it go out again, unless the pipe has been open since before it.
  void RepeatScreen();

 private:
  using Clock = std::chrono::steady_clock;
  struct Pending {
    std::string payload;
    Clock::time_point queued;
    uint32_t echoes = 0;
    bool sent = false;
  };

  void KeepForScreen(const std::string& payload);
  void SenderThread();
  void SenderPass();

  CServerLink& link;
  MainLog& log;
  const bool ResendEnabled;
  const int ResendInterval;  // ms: the longest time between two passes, and the age limit of a packet
  std::atomic<bool> running = false;
  std::thread thread;
  platform::Event SenderWake;
  std::mutex MapLock;  // taken before the write lock of any channel
  std::map<PacketKey, Pending> PendingPackets;
  std::vector<std::string> screen;  // payloads from the last clear on; under MapLock
  uint32_t screenOpening = 0;       // of the pipe that has had them all
};

}  // namespace dravlink
