// Builds the chain of reads and writes that the simulator's offset server carries out in one exchange.
#pragma once

#include <cstdint>
#include <vector>

#include "cdu/request.h"
#include "platform/simlink.h"

namespace cdu {

// Open, Begin, then any number of rounds of Read and Write, Process, Begin. All return false when the client is closed.
class IpcClient {
 public:
  bool Open(int server, size_t bytes, uint32_t timeout);  // timeout in ms; false also when it is open: nothing changes
  void Close();
  bool IsOpen() const { return block.Data() != nullptr; }

  bool Begin();  // a new, empty chain

  // Append an entry. false: size 0, or no room for it and the end mark; the chain is as before.
  // A read's destination must outlive the exchange, also a failed one, whose entries are sent again by the next.
  bool Read(uint32_t offset, uint32_t size, void* destination);
  bool Write(uint32_t offset, uint32_t size, const void* source);  // the source is copied at once

  // Has the server carry out the chain and copies every answer to its destination. false: no answer in time, the server
  // reports a failure (the answers are copied all the same), or the chain came back damaged and is empty now.
  bool Process();

 private:
  // What was asked, kept out of the server's reach: it can write over the chain, but not move an answer elsewhere.
  struct Entry {
    RequestKind kind;
    uint32_t size;
    void* destination;
  };

  char* Append(RequestKind kind, uint32_t offset, uint32_t size, void* destination);
  bool TakeAnswers();

  platform::Block block;
  std::vector<Entry> entries;
  size_t next = 0;  // where the next entry is appended
  int server = 0;
  uint32_t timeout = 1000;
};

}  // namespace cdu
