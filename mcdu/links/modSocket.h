// What the network links share: connecting, paced sending, and records that arrive in pieces. All of it blocks the
// thread while it waits and runs no events. A socket of 0 or -1 is none.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

uint32_t HostAddr(const std::string& text);  // of a dotted address; names are not looked up
bool PingHost(const std::string& address);

int SockCreate();                                                         // -1, traced: the system gives none
bool SockConnect(int socket, const std::string& address, uint16_t port);  // within 3 s; else the socket is closed

// false: the text is lost, which is traced. A peer that takes nothing for 1 s loses its socket. While an FSC unit is
// connected and during shut-down the call then waits, since the units need time between two records.
bool SockSend(int socket, const std::string& text);

std::string SockRecv(int socket);  // up to 1024 bytes of what waits

// What a peer has sent and its link has not handled yet.
class Inbox {
 public:
  void Add(const std::string& received) { text += received; }
  void Receive(int socket);  // adds what waits, unless whole records may still be left
  std::string_view Text() const { return text; }
  std::string Take(size_t count);  // removes the first bytes

  // Calls takeRecord, which returns false when the text is no more than the beginning of a record, for a tenth of a
  // second at most: the cycles and the other units wait meanwhile. What is left then is the next poll's. The beginning
  // of a record is dropped when it has waited for its rest for more than 1 s.
  void Serve(const std::function<bool()>& takeRecord);

 private:
  void AwaitRest();

  bool behind = false;  // the last Serve ran out of time
  std::string text;
  float waitingSince = 0;  // s
};
