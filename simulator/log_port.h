// A port of this computer at which anybody can listen to the log.
#pragma once

#include <string>
#include <vector>

namespace simulator {

class LogPort {
 public:
  LogPort() = default;
  ~LogPort();
  LogPort(const LogPort&) = delete;
  LogPort& operator=(const LogPort&) = delete;

  bool Open(int port);                  // false: the port is taken
  void Write(const std::string& line);  // to all who listen; whoever reads too slowly is cut off

 private:
  int door = -1;
  std::vector<int> listeners;
};

}  // namespace simulator
