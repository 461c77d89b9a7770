// The way to the simulator's offset server: a program hands over a block of its memory that holds requests, the server
// carries them out in place and answers with one number.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace platform {

// A server belongs to one of two classes, 1 or 2, and is known by that number; one of each can run.
int FindServer();               // the first class that has a server; 0: none
std::string Title(int server);  // "" also when the server does not say
uint32_t WindowOf(int server);  // the number of its window on the display; 0: none, or it does not say

// Memory shared with a server and nobody else; it vanishes with the last process that uses it.
class Block {
 public:
  Block() = default;
  ~Block() { Close(); }
  Block(const Block&) = delete;
  Block& operator=(const Block&) = delete;

  bool Create(const std::string& name, size_t bytes);  // filled with 0; false: no memory, or one is open already
  void Close();                                        // in any state

  char* Data() const { return data; }  // nullptr: closed
  size_t Size() const { return size; }
  const std::string& Name() const { return name; }
  int Descriptor() const { return descriptor; }

 private:
  std::string name;
  char* data = nullptr;
  size_t size = 0;
  int descriptor = -1;
};

// Has the server carry out the requests in the block; runs no events. false: no answer within ms milliseconds, and the
// late one reaches nobody.
bool Ask(int server, const Block& block, int ms, uint32_t& answer);

// What a server does with a client's block, and what it answers. Nothing: it stays silent.
using Carrier = std::function<std::optional<uint32_t>(const std::string& name, char* data, size_t size)>;

// Tests: a server in this process, in place of all others. Without a carrier there is none again.
void Answer(Carrier carrier, int server = 1, const std::string& title = "Simulator", uint32_t window = 0);

class Server {
 public:
  Server();
  ~Server();  // clients then find no server

  // false: one of this class is running, or there is no run folder.
  bool Open(int which, const std::string& title, uint32_t window = 0);
  bool Serve(int ms, const Carrier& carrier);  // waits for one client and serves it; false: none came within ms

 private:
  struct State;
  std::unique_ptr<State> state;
};

}  // namespace platform
