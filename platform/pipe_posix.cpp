/*
 * Carries pipes over Unix stream sockets whose files lie in the run folder, and events over an
 * eventfd. Open and Listen both turn the path into an Address, so the two ends meet at the same
 * file. The descriptors do not block; where a call may wait, a Deadline does the waiting and the
 * outcome becomes a Pipes value. A Pipe can hold a listener and a connection at once, with -1 for
 * none.
 */
#include <fcntl.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <string_view>
#include <utility>

#include "platform/pipe.h"
#include "platform/process.h"
#include "platform/text.h"
#include "platform/wait_posix.h"

namespace platform {
namespace {

constexpr int kWaitingClients = 4;

void Release(int& descriptor) {
  // The variable is -1 before close runs, so a second Release does nothing and cannot close a
  // number that the system has given out again.
  if (descriptor >= 0) close(std::exchange(descriptor, -1));
}

bool Harmless(std::string_view part) {
  const auto forbidden = [](char c) { return c == '/' || c == '\\' || c < ' ' || c == 0x7F; };
  // A single "." passes: it is the host in "\\.\pipe\TEST" and adds a step that stays in the same
  // folder.
  return !part.empty() && part.find("..") == part.npos && std::ranges::none_of(part, forbidden);
}

// Where the socket of a pipe lies: "pipe/host/name" in the run folder. Valid while the object lives.
class Address {
 public:
  explicit Address(std::string_view path) {
    constexpr std::string_view kStart = "\\\\", kMiddle = "\\pipe\\";
    // The search begins behind the first two backslashes, so split - 2 cannot fall below zero. For
    // "\\.\pipe\TEST" split is 3, the host is "." and the name begins at 3 + 6 = 9.
    const size_t split = path.find(kMiddle, kStart.size());
    if (!path.starts_with(kStart) || split == path.npos) return;
    const std::string_view host = path.substr(kStart.size(), split - kStart.size());
    const std::string_view name = path.substr(split + kMiddle.size());
    std::string place = RunFolder();
    if (!Harmless(host) || !Harmless(name) || place.empty()) return;
    for (const std::string& part : {std::string("pipe"), ToUtf8(host)}) mkdir((place += "/" + part).c_str(), 0700);
    const std::string file = "/" + ToUtf8(name);
    // A path too long for sun_path, with its closing zero, goes through the descriptor of its
    // folder instead. That descriptor must stay open as long as the address is in use, so it is a
    // member.
    if (place.size() + file.size() >= sizeof address.sun_path) {
      folder = open(place.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
      place = "/proc/self/fd/" + std::to_string(folder);
    }
    if (place.size() + file.size() >= sizeof address.sun_path) return;
    // Set only when the path fits: the family stays 0 after each early return, and that is what
    // operator bool tests.
    address.sun_family = AF_UNIX;
    (place + file).copy(address.sun_path, sizeof address.sun_path);
  }
  ~Address() { Release(folder); }
  Address(const Address&) = delete;
  Address& operator=(const Address&) = delete;

  explicit operator bool() const { return address.sun_family == AF_UNIX; }
  const sockaddr* Socket() const { return reinterpret_cast<const sockaddr*>(&address); }
  const char* File() const { return address.sun_path; }

 private:
  sockaddr_un address{};
  int folder = -1;
};

int NewSocket() {
  return socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
}

}  // namespace

Pipes Pipe::Open(const std::string& path) {
  Close();
  const Address address(path);
  if (!address) return Pipes::failed;
  connection = NewSocket();
  if (connect(connection, address.Socket(), sizeof(sockaddr_un)) == 0) return Pipes::done;
  // Kept before Close, which may change errno.
  const int failure = errno;
  Close();
  // The listener's queue is full; a socket that blocks would wait here.
  if (failure == EAGAIN) return Pipes::busy;
  return failure == ENOENT || failure == ECONNREFUSED ? Pipes::missing : Pipes::failed;
}

Pipes Pipe::Listen(const std::string& path) {
  // The socket file of a listener that has ended stays, so only an answer counts.
  const Pipes other = Open(path);
  Close();
  // Both done and busy show that somebody listens, so both become busy.
  if (other != Pipes::missing) return other == Pipes::failed ? other : Pipes::busy;
  const Address address(path);
  // Nobody answered, so a file found here is left over; bind would fail while it exists.
  unlink(address.File());
  listener = NewSocket();
  if (bind(listener, address.Socket(), sizeof(sockaddr_un)) == 0 && listen(listener, kWaitingClients) == 0)
    return Pipes::done;
  Close();
  return Pipes::failed;
}

Pipes Pipe::Accept(int ms) {
  return Accept(*this, ms);
}

Pipes Pipe::Accept(Pipe& client, int ms) {
  if (listener < 0) return Pipes::failed;
  if (!Deadline(ms / 1000.0).Await(listener, POLLIN)) return Pipes::timeout;
  // Only after a client has come: a timeout leaves the present connection as it was.
  Release(client.connection);
  client.connection = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
  return client.connection >= 0 ? Pipes::done : Pipes::failed;
}

Pipes Pipe::Read(void* to, size_t n, size_t& got, int ms) {
  got = 0;
  if (connection < 0) return Pipes::broken;
  if (!Deadline(ms / 1000.0).Await(connection, POLLIN)) return Pipes::timeout;
  const ssize_t count = recv(connection, to, n, 0);
  if (count < 0 && (errno == EAGAIN || errno == EINTR)) return Pipes::timeout;
  // 0 means that the other end has closed and all it sent has been read.
  if (count <= 0) return Pipes::broken;
  got = static_cast<size_t>(count);
  return Pipes::done;
}

Pipes Pipe::Write(const void* from, size_t n, int ms) {
  if (connection < 0) return Pipes::broken;
  // Without MSG_NOSIGNAL a write to a closed peer would raise SIGPIPE, which ends the process by
  // default.
  const auto put = [this](const char* bytes, size_t count) { return send(connection, bytes, count, MSG_NOSIGNAL); };
  if (Deadline(ms / 1000.0).PutAll(connection, {static_cast<const char*>(from), n}, put) == n) return Pipes::done;
  return errno == ETIMEDOUT ? Pipes::timeout : Pipes::broken;
}

void Pipe::Break() {
  // The descriptor stays open, so a thread that is reading wakes up and its number cannot pass to
  // another file meanwhile.
  if (connection >= 0) shutdown(connection, SHUT_RDWR);
}

void Pipe::Close() {
  Release(connection);
  Release(listener);
}

Event::Event() : descriptor(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {}

Event::~Event() {
  Release(descriptor);
}

void Event::Set() {
  eventfd_write(descriptor, 1);
}

bool Event::Wait(int ms) {
  eventfd_t count = 0;
  // One read takes the whole count and sets it to 0, so several Sets let one Wait succeed. If
  // another thread reads first, this read fails and the result is false.
  return Deadline(ms / 1000.0).Await(descriptor, POLLIN) && eventfd_read(descriptor, &count) == 0;
}

}  // namespace platform
