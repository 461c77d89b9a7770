#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/ip_icmp.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <map>

#include "platform/net.h"
#include "platform/wait_posix.h"

namespace platform::net {
namespace {

std::map<int, int> descriptors;  // by handle
int lastHandle = 0;

int Descriptor(int handle) {
  const auto found = descriptors.find(handle);
  if (found != descriptors.end()) return found->second;
  errno = EBADF;
  return -1;
}

bool BeginConnect(int descriptor, uint32_t address, uint16_t port) {
  sockaddr_in peer{};
  peer.sin_family = AF_INET;
  peer.sin_addr.s_addr = address;
  peer.sin_port = htons(port);
  return connect(descriptor, reinterpret_cast<sockaddr*>(&peer), sizeof peer) == 0 || errno == EINPROGRESS;
}

// The system fills in identifier and checksum, and hands over only the answers to this socket.
bool Echo(int descriptor, uint32_t address) {
  constexpr int kMostHops = 3;
  constexpr double kEchoWait = 1;  // s
  icmphdr echo{};
  echo.type = ICMP_ECHO;
  return setsockopt(descriptor, IPPROTO_IP, IP_TTL, &kMostHops, sizeof kMostHops) == 0 &&
         BeginConnect(descriptor, address, 0) && send(descriptor, &echo, sizeof echo, 0) > 0 &&
         Deadline(kEchoWait).Await(descriptor, POLLIN) && recv(descriptor, &echo, sizeof echo, 0) > 0 &&
         echo.type == ICMP_ECHOREPLY;
}

}  // namespace

uint32_t Address(const std::string& text) {
  return inet_addr(text.c_str());
}

bool Reachable(uint32_t address) {
  if (address == kNoAddress) return false;
  const int descriptor = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, IPPROTO_ICMP);
  if (descriptor < 0) return true;
  const bool answered = Echo(descriptor, address);
  close(descriptor);
  return answered;
}

int Create() {
  const int descriptor = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  if (descriptor < 0) return -1;
  const int on = 1;  // records are short, and a pilot waits for each
  setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  descriptors[++lastHandle] = descriptor;
  return lastHandle;
}

bool Connect(int handle, uint32_t address, uint16_t port, double seconds) {
  const int descriptor = Descriptor(handle);
  if (descriptor < 0) return false;
  if (address == kNoAddress) {
    errno = EADDRNOTAVAIL;
    return false;
  }
  if (!BeginConnect(descriptor, address, port) || !Deadline(seconds).Await(descriptor, POLLOUT)) return false;
  int failure = 0;
  socklen_t size = sizeof failure;
  if (getsockopt(descriptor, SOL_SOCKET, SO_ERROR, &failure, &size) != 0) return false;
  errno = failure;
  return failure == 0;
}

Sent Send(int handle, const std::string& bytes, double seconds) {
  const int descriptor = Descriptor(handle);
  if (descriptor < 0) return Sent::failed;
  const auto put = [descriptor](const char* from, size_t count) { return send(descriptor, from, count, MSG_NOSIGNAL); };
  if (Deadline(seconds).PutAll(descriptor, bytes, put) == bytes.size()) return Sent::all;
  return errno == ETIMEDOUT ? Sent::late : Sent::failed;
}

std::string Receive(int handle, size_t most) {
  const int descriptor = Descriptor(handle);
  if (descriptor < 0) return "";
  std::string bytes(most, 0);
  const ssize_t count = recv(descriptor, bytes.data(), most, 0);
  bytes.resize(count > 0 ? static_cast<size_t>(count) : 0);
  return bytes;
}

bool Ended(int handle) {
  pollfd watched{Descriptor(handle), POLLRDHUP, 0};
  return watched.fd < 0 || poll(&watched, 1, 0) > 0;
}

void Close(int handle) {
  const int descriptor = Descriptor(handle);
  if (descriptor < 0) return;
  // With input left unread the system would reset the connection, and the peer might lose our last records.
  constexpr size_t kMostUnread = 1 << 16;
  Receive(handle, kMostUnread);
  close(descriptor);
  descriptors.erase(handle);
}

void CloseAll() {
  while (!descriptors.empty()) Close(descriptors.begin()->first);
}

}  // namespace platform::net
