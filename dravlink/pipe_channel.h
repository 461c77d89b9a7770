// One end of a pipe that carries whole messages, each a 32-bit length and that many bytes. It opens the pipe again when
// the other end has gone and come back.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>

#include "platform/pipe.h"

namespace dravlink {

// Any thread may write, one thread reads. BuildPipeName and TakePipeName need the channel for themselves.
class CPipeChannel {
 public:
  enum class End { client, server };  // the server end makes the pipe, and serves one client at a time

  ~CPipeChannel() { Close(); }

  // Chooses the pipe, and closes the present one when it is another. An empty host is this computer. false: no name, or
  // a path of more than 49 characters; the channel then has no pipe.
  bool BuildPipeName(const std::string& host, const std::string& pipeName, End end = End::client);
  bool TakePipeName(const CPipeChannel& other);  // the same, as a further client of that channel's pipe

  bool ConnectPipe();  // one attempt; a busy pipe is waited for at most 1 s
  // Keeps trying on a thread of its own until the pipe has opened once, and waits for that at most ms.
  void StartConnecting(int ms);
  uint32_t Openings() const { return openings; }  // rises each time the pipe opens

  // false: not written within 1 s, or the other end is gone. Until the pipe has opened once, the message is dropped and
  // counts as written.
  bool WritePipe(std::string_view payload);

  // Nothing: no message was complete within ms; what has come of one is kept. A message above kLongestPayload is
  // skipped.
  std::optional<std::string> ReadPipe(int ms);
  bool ReadFailed() const { return !reading; }  // for the reader: its last ReadPipe found no open pipe

 private:
  using Connection = std::shared_ptr<platform::Pipe>;  // stays open for whoever still uses it

  bool Choose(const std::string& path, End end);
  platform::Pipes Open(platform::Pipe& fresh);
  Connection Opened(int busyMs);  // the present connection or a new one; empty: none to be had
  void Drop(const Connection& broken);
  std::optional<std::string> TakeMessage();
  void Close();

  std::string name;
  End ownEnd = End::client;
  std::atomic<uint32_t> openings = 0;
  std::atomic<bool> connected = false;  // has been open at some time
  std::atomic<bool> gaveUp = false;     // a wait ran out: no further one until the pipe is open again
  std::atomic<bool> stop = false;
  std::thread connectThread;
  std::mutex writeLock;  // for a whole message; taken before openLock
  std::mutex openLock;
  Connection pipe, listener;  // under openLock; only the server end listens

  // The reader's own.
  Connection reading;
  std::string received;
  size_t toSkip = 0;
};

}  // namespace dravlink
