// The far ends of connections, for tests. They live in the test's own thread and never wait.
#pragma once

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <termios.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>
#include <stdexcept>
#include <string>

namespace platform {

inline std::string ReadAllWaiting(int descriptor) {
  std::string bytes;
  char piece[4096];
  for (ssize_t count; (count = read(descriptor, piece, sizeof piece)) > 0;) bytes.append(piece, piece + count);
  return bytes;
}

// A server for one client at a time. The units' ports are fixed and tests run side by side, so each has an address of
// this computer to itself, made of the process number and `which`, 0 to 3.
class TcpPeer {
 public:
  TcpPeer(uint16_t port, uint32_t which, int backlog = 8) {
    sockaddr_in own{};
    own.sin_family = AF_INET;
    own.sin_port = htons(port);
    own.sin_addr.s_addr = htonl(127u << 24 | static_cast<uint32_t>(getpid()) << 2 | which);
    address = inet_ntoa(own.sin_addr);
    SwitchOn(listener, SOL_SOCKET, SO_REUSEADDR);
    if (bind(listener, reinterpret_cast<sockaddr*>(&own), sizeof own) != 0 || listen(listener, backlog) != 0)
      throw std::runtime_error("cannot listen on " + address);
  }
  ~TcpPeer() { Leave(); }
  TcpPeer(const TcpPeer&) = delete;
  TcpPeer& operator=(const TcpPeer&) = delete;

  const std::string& Address() const { return address; }
  int Connections() const { return connections; }  // that Read or Send have found

  std::string Read() {
    std::string bytes = ReadAllWaiting(client);
    while (Accept()) bytes += ReadAllWaiting(client);
    return bytes;
  }
  void Send(const std::string& bytes) {
    if (client < 0) Accept();
    send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL);
  }
  void Leave() {  // closes the connection and listens no more
    close(client);
    close(listener);
    client = listener = -1;
  }

 private:
  static void SwitchOn(int descriptor, int level, int option) {
    const int on = 1;
    setsockopt(descriptor, level, option, &on, sizeof on);
  }

  bool Accept() {
    const int next = accept4(listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (next < 0) return false;
    close(client);
    client = next;
    SwitchOn(client, IPPROTO_TCP, TCP_NODELAY);
    ++connections;
    return true;
  }

  int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0), client = -1;
  int connections = 0;
  std::string address;
};

// The other end of a serial line: a pseudo-terminal. Map a port's name to Device.
class SerialPeer {
 public:
  SerialPeer() {
    if (grantpt(master) != 0 || unlockpt(master) != 0) throw std::runtime_error("no pseudo-terminal");
  }
  ~SerialPeer() { Leave(); }
  SerialPeer(const SerialPeer&) = delete;
  SerialPeer& operator=(const SerialPeer&) = delete;

  std::string Device() const { return ptsname(master); }
  speed_t Speed() const {
    termios line{};
    tcgetattr(master, &line);
    return cfgetospeed(&line);
  }

  std::string Read() { return ReadAllWaiting(master); }
  void Send(const std::string& bytes) {
    if (write(master, bytes.data(), bytes.size()) < 0) throw std::runtime_error("the line takes nothing");
  }
  void Leave() {
    close(master);
    master = -1;
  }

 private:
  int master = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
};

}  // namespace platform
