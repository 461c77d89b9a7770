#include "dravlink/pipe_channel.h"

#include <algorithm>
#include <array>
#include <chrono>

#include "dravlink/packets.h"

namespace dravlink {
namespace {

using platform::Pipes;
using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

constexpr size_t kLongestPath = 49, kLengthBytes = 4;
constexpr int kLongestWait = 1000;  // ms that a server may hold up a writer
constexpr milliseconds kRound{10}, kConnectRound{20};

}  // namespace

bool CPipeChannel::BuildPipeName(const std::string& host, const std::string& pipeName, End end) {
  std::string path = "\\\\" + (host.empty() ? "." : host) + "\\pipe\\" + pipeName;
  if (pipeName.empty() || path.size() > kLongestPath) path.clear();
  return Choose(path, end);
}

bool CPipeChannel::TakePipeName(const CPipeChannel& other) {
  return Choose(other.name, End::client);
}

bool CPipeChannel::Choose(const std::string& path, End end) {
  if (path != name || end != ownEnd) {
    Close();
    name = path;
    ownEnd = end;
  }
  return !name.empty();
}

bool CPipeChannel::ConnectPipe() {
  return Opened(kLongestWait) != nullptr;
}

void CPipeChannel::StartConnecting(int ms) {
  if (name.empty()) return;
  if (!connectThread.joinable()) {
    connectThread = std::thread([this] {
      while (!stop && !Opened(0)) std::this_thread::sleep_for(kConnectRound);
    });
  }
  const auto end = Clock::now() + milliseconds(ms);
  while (!Opened(0) && Clock::now() < end) std::this_thread::sleep_for(kRound);
}

bool CPipeChannel::WritePipe(std::string_view payload) {
  if (!connected) return true;
  std::string message;
  for (size_t byte = 0; byte < kLengthBytes; ++byte) message += static_cast<char>(payload.size() >> 8 * byte);
  message += payload;

  const std::lock_guard lock(writeLock);
  for (int attempt = 0; attempt < 2; ++attempt) {
    const Connection connection = Opened(gaveUp ? 0 : kLongestWait);
    if (!connection) return false;
    const Pipes result = connection->Write(message.data(), message.size(), kLongestWait);
    if (result == Pipes::done) return true;
    Drop(connection);  // half a message may stand in it
    if (result == Pipes::timeout) {
      gaveUp = true;
      break;
    }
  }
  return false;
}

std::optional<std::string> CPipeChannel::ReadPipe(int ms) {
  if (auto message = TakeMessage()) return message;
  // A connection that a writer has dropped is read to its end first: keys may wait in it.
  if (!reading && connected) reading = Opened(0);
  std::array<char, kLongestPayload> bytes;
  size_t got = 0;
  if (!reading || reading->Read(bytes.data(), bytes.size(), got, ms) == Pipes::broken) {
    if (reading) Drop(reading);
    reading.reset();
    received.clear();
    toSkip = 0;
    std::this_thread::sleep_for(kRound);
    return {};
  }
  received.append(bytes.data(), got);
  return TakeMessage();
}

std::optional<std::string> CPipeChannel::TakeMessage() {
  while (true) {
    const size_t skipped = std::min(toSkip, received.size());
    received.erase(0, skipped);
    toSkip -= skipped;
    if (received.size() < kLengthBytes) return {};
    size_t length = 0;
    for (size_t byte = 0; byte < kLengthBytes; ++byte)
      length |= size_t{static_cast<uint8_t>(received[byte])} << 8 * byte;
    if (length > kLongestPayload) {
      toSkip = kLengthBytes + length;
      continue;
    }
    if (received.size() < kLengthBytes + length) return {};
    std::string message = received.substr(kLengthBytes, length);
    received.erase(0, kLengthBytes + length);
    return message;
  }
}

CPipeChannel::Connection CPipeChannel::Opened(int busyMs) {
  const auto end = Clock::now() + milliseconds(busyMs);
  while (true) {
    std::unique_lock lock(openLock);
    if (pipe) return pipe;
    const Connection fresh = std::make_shared<platform::Pipe>();
    const Pipes result = Open(*fresh);
    if (result == Pipes::done) {
      ++openings;
      connected = true;
      gaveUp = false;
      return pipe = fresh;
    }
    if (result != Pipes::busy || busyMs == 0) return nullptr;
    if (Clock::now() >= end) {
      gaveUp = true;
      return nullptr;
    }
    lock.unlock();
    std::this_thread::sleep_for(kRound);
  }
}

Pipes CPipeChannel::Open(platform::Pipe& fresh) {
  if (ownEnd == End::client) return fresh.Open(name);
  if (!listener) {
    const Connection made = std::make_shared<platform::Pipe>();
    if (made->Listen(name) != Pipes::done) return Pipes::failed;
    listener = made;
  }
  return listener->Accept(fresh, 0);
}

void CPipeChannel::Drop(const Connection& broken) {
  broken->Break();
  const std::lock_guard lock(openLock);
  if (pipe == broken) pipe.reset();
}

void CPipeChannel::Close() {
  stop = true;
  if (connectThread.joinable()) connectThread.join();
  stop = connected = gaveUp = false;
  pipe = listener = reading = nullptr;
  received.clear();
  toSkip = 0;
}

}  // namespace dravlink
