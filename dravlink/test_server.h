// For tests: the server's end of one of the library's pipes, in real time.
#pragma once

#include <optional>
#include <string>

#include "platform/pipe.h"

namespace dravlink {

class TestServer {
 public:
  static constexpr int kPatience = 20'000;  // ms, for a loaded machine

  bool Listen(const std::string& path = R"(\\.\pipe\CDU_COMM)") { return pipe.Listen(path) == platform::Pipes::done; }
  bool Accept(int ms = kPatience) { return pipe.Accept(ms) == platform::Pipes::done; }
  void Close() { pipe.Close(); }

  static std::string Framed(const std::string& payload) {
    return std::string{static_cast<char>(payload.size()), static_cast<char>(payload.size() >> 8), 0, 0} + payload;
  }
  static std::string Keys(const std::string& codes) {
    return Framed(std::string{0, 0, 0, 0, 1, static_cast<char>(codes.size()), 0} + codes);
  }
  bool Send(const std::string& bytes, int ms = kPatience) {
    return pipe.Write(bytes.data(), bytes.size(), ms) == platform::Pipes::done;
  }

  // The payload of the next message; nothing when none begins within ms.
  std::optional<std::string> Next(int ms = kPatience) {
    const auto length = Read(4, ms);
    if (!length) return {};
    return Read(static_cast<size_t>((*length)[0] | (*length)[1] << 8), kPatience);
  }

 private:
  std::optional<std::string> Read(size_t count, int ms) {
    std::string bytes(count, 0);
    for (size_t done = 0, got = 0; done < count; done += got)
      if (pipe.Read(bytes.data() + done, count - done, got, ms) != platform::Pipes::done) return {};
    return bytes;
  }

  platform::Pipe pipe;
};

}  // namespace dravlink
