// A stand-in for the simulator's offset server: a flat space of offsets that clients read and write in chains of
// requests.
#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace simulator {

// One entry of a chain that was carried out.
struct Request {
  bool write;
  uint32_t offset;
  uint32_t size;
  std::string bytes;  // written or answered
};
std::string ToText(const Request& request);  // "W 0x07CC:4 67 41 00 00"

class OffsetServer {
 public:
  static constexpr uint32_t kSize = 65536;  // what lies beyond reads as 0 and takes no writes

  template <typename T>
  T Get(uint32_t offset) const {
    T value{};
    if (offset + sizeof value <= kSize) std::memcpy(&value, &space[offset], sizeof value);
    return value;
  }
  template <typename T>
  void Put(uint32_t offset, T value) {
    if (offset + sizeof value <= kSize) std::memcpy(&space[offset], &value, sizeof value);
  }

  // How a chain is answered. It is carried out in any case but silence.
  enum class Mode { succeeds, fails, silent };
  Mode mode = Mode::succeeds;

  std::function<void(const Request&)> onRequest;  // after each entry

  // Carries out a client's chain, in order, as a platform::Carrier.
  std::optional<uint32_t> Carry(const std::string& client, char* data, size_t size);

 protected:
  std::function<void(const Request&)> logged;  // before onRequest, which a test may replace

 private:
  std::array<char, kSize> space{};
};

// The server in the same process, for tests. It keeps a log of everything that its clients ask.
class TestServer : public OffsetServer {
 public:
  explicit TestServer(const std::string& title = "Simulator", int serverClass = 1);
  ~TestServer();
  TestServer(const TestServer&) = delete;
  TestServer& operator=(const TestServer&) = delete;

  void Stop();     // as if the simulator had ended: nobody finds it or gets an answer
  void Restart();  // with all offsets 0

  // The log in short: "R 0x0020:4", "W 0x07CC:4" and so on. Empties it.
  std::vector<std::string> TakeLog();

  bool logsReads = true;  // an hour of polling is millions of them
  std::vector<Request> log;
  std::vector<std::string> clients;  // name of the block of each exchange

 private:
  void Start();

  std::string title;
  int serverClass;
};

}  // namespace simulator
