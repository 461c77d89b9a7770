// Byte streams between two programs of this computer, and a signal between threads. All waits are in real time.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace platform {

// missing: nobody listens there. busy: the listener has too many waiting. broken: not open, or the other end is gone.
enum class Pipes { done, missing, busy, broken, timeout, failed };

// A path is "\\host\pipe\name". The host only tells pipes apart; a host or name that could lead out of the run folder
// gives failed. One thread may read while another writes or calls Break; all else needs the pipe for itself.
class Pipe {
 public:
  Pipe() = default;
  ~Pipe() { Close(); }
  Pipe(const Pipe&) = delete;
  Pipe& operator=(const Pipe&) = delete;

  Pipes Open(const std::string& path);    // never waits
  Pipes Listen(const std::string& path);  // busy: another program listens there
  Pipes Accept(int ms);                   // the next client takes the place of the present one
  Pipes Accept(Pipe& client, int ms);     // the next client goes to that pipe, while this one listens on

  Pipes Read(void* to, size_t n, size_t& got, int ms);  // what waits, 1 to n bytes
  Pipes Write(const void* from, size_t n, int ms);      // all of it; after a timeout a part may have gone
  void Break();  // ends the connection for both ends; what has arrived can still be read
  void Close();

 private:
  int connection = -1, listener = -1;
};

// Resets itself when a wait succeeds.
class Event {
 public:
  Event();
  ~Event();
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  void Set();
  bool Wait(int ms);
  // A descriptor that is readable while the event is set; reading its 8 bytes resets it. -1: the system had none.
  intptr_t Handle() const { return descriptor; }

 private:
  int descriptor;
};

}  // namespace platform
