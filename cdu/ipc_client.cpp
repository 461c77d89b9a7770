/*
 * Lays reads and writes end to end in a block shared with the server, has the server answer in
 * place, and copies the answers out. The position next and the list entries advance together in
 * Append and are reset together by Begin and Close. Process leaves both alone unless the chain
 * came back damaged, so the caller has to call Begin before starting a new chain.
 */
#include "cdu/ipc_client.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <limits>

#include "platform/process.h"

namespace cdu {
namespace {

uint32_t connections = 0;  // of this process so far; also counts the ones that failed

size_t HeaderSize(RequestKind kind) {
  return kind == readRequest ? kReadHeaderSize : kWriteHeaderSize;
}

}  // namespace

bool IpcClient::Open(int newServer, size_t bytes, uint32_t newTimeout) {
  if (IsOpen()) return false;
  server = newServer;
  timeout = newTimeout;
  char name[40];
  // The process id tells processes apart and the counter tells the clients within one apart.
  std::snprintf(name, sizeof name, "FSASMLIB:IPC:%X:%X", static_cast<unsigned>(platform::ProcessId()), connections++);
  return bytes >= kEndMarkSize && block.Create(name, bytes);
}

void IpcClient::Close() {
  block.Close();
  entries.clear();
  next = 0;
}

bool IpcClient::Begin() {
  entries.clear();
  next = 0;
  return IsOpen();
}

bool IpcClient::Read(uint32_t offset, uint32_t size, void* destination) {
  return Append(readRequest, offset, size, destination) != nullptr;
}

bool IpcClient::Write(uint32_t offset, uint32_t size, const void* source) {
  char* data = Append(writeRequest, offset, size, nullptr);
  if (data) std::memcpy(data, source, size);
  return data != nullptr;
}

// Where the entry's own bytes belong; nullptr when it was refused.
char* IpcClient::Append(RequestKind kind, uint32_t offset, uint32_t size, void* destination) {
  const size_t header = HeaderSize(kind);
  // The end mark's room is reserved here, so Process can write it unchecked. In an empty block of
  // 256 bytes a write of 240 just fits: 0 + 12 + 240 + 4 = 256.
  if (!IsOpen() || size == 0 || next + header + size + kEndMarkSize > block.Size()) return nullptr;
  // The header size decides how many of these words are copied: a write's 12 bytes leave out the
  // last, the entry's index.
  const uint32_t fields[] = {kind, offset, size, static_cast<uint32_t>(entries.size())};
  char* entry = block.Data() + next;
  std::memcpy(entry, fields, header);
  entries.push_back({kind, size, destination});
  next += header + size;
  return entry + header;
}

bool IpcClient::Process() {
  if (!IsOpen()) return false;
  // next stays before the mark, so an entry appended after a failed exchange overwrites it and
  // continues the chain.
  std::memset(block.Data() + next, 0, kEndMarkSize);
  // Ask takes an int; a larger timeout would turn negative in the cast.
  const auto wait = std::min<uint32_t>(timeout, std::numeric_limits<int>::max());
  uint32_t answer = 0;
  if (!platform::Ask(server, block, static_cast<int>(wait), answer)) return false;
  if (!TakeAnswers()) {
    Begin();
    return false;
  }
  return answer == kSuccess;
}

// false: an entry no longer says what was asked.
bool IpcClient::TakeAnswers() {
  const char* entry = block.Data();
  for (const Entry& asked : entries) {
    uint32_t fields[3];
    std::memcpy(fields, entry, sizeof fields);
    // The walk relies on the sizes in entries, never on those in the block. Answers before a
    // damaged entry have already been copied by then.
    if (fields[0] != asked.kind || fields[2] != asked.size) return false;
    entry += HeaderSize(asked.kind);
    if (asked.kind == readRequest) std::memcpy(asked.destination, entry, asked.size);
    entry += asked.size;
  }
  uint32_t end;
  std::memcpy(&end, entry, sizeof end);
  return end == endMark;
}

}  // namespace cdu
