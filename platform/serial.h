// A serial port: raw bytes, no flow control, for one program at a time. Time limits count real time.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace platform {

class Port {
 public:
  enum class Step { open, settings, apply, done };  // where opening stopped

  Port() = default;
  ~Port() { Close(); }
  Port(const Port&) = delete;
  Port& operator=(const Port&) = delete;

  // "COM3:" is the device of the mapping "COM3" (files.h), else the computer's third port. The settings are speed,
  // parity (N, E, O), data bits (5 to 8) and stop bits (1, 2): "57600,N,8,1". A device that is missing, in use or no
  // serial port stops at `open`. Short of `done` the port is closed, and LastError tells why.
  Step Open(const std::string& name, const std::string& settings);
  bool IsOpen() const { return descriptor >= 0; }
  bool Gone() const;  // it is open and its device has been taken away; it stays of no use when the device comes back

  size_t Write(std::string_view bytes);  // the count written; takes at most 1 ms a byte and 1 ms more
  std::string Read(size_t most);         // what waits, at once
  void Drain();                          // waits until what was written has left, no longer than Write would
  void Close();

 private:
  Step Prepare(const std::string& settings);

  int descriptor = -1;
};

}  // namespace platform
