/*
 * Sends the log over TCP from non-blocking sockets bound to the loopback address. No thread is
 * needed: Open only starts to listen, and Write itself takes in whoever has connected since the
 * last line, so a newcomer gets the lines from then on.
 */
#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "simulator/log_port.h"

namespace simulator {

LogPort::~LogPort() {
  for (const int listener : listeners) close(listener);
  if (door >= 0) close(door);
}

bool LogPort::Open(int port) {
  const int yes = 1;
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  door = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  // Without this, connections of an earlier run that linger in TIME_WAIT could keep the port from
  // being bound.
  setsockopt(door, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  return bind(door, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 && listen(door, 4) == 0;
}

void LogPort::Write(const std::string& line) {
  if (door < 0) return;
  for (int next; (next = accept4(door, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK)) >= 0;)
    listeners.push_back(next);
  const std::string text = line + "\n";
  std::erase_if(listeners, [&](int listener) {
    // A full send buffer gives a short count or -1. MSG_NOSIGNAL makes a connection closed at the
    // other end an error here too, instead of a signal that ends the program.
    const bool took = send(listener, text.data(), text.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(text.size());
    if (!took) close(listener);
    return !took;
  });
}

}  // namespace simulator
