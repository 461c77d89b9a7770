/*
 * Carries out chains of read and write requests on a flat array of bytes. Carry walks through the
 * client's buffer entry by entry, copies bytes into the space or answers into the buffer, and
 * reports each entry to logged and then to onRequest, until it meets the end mark. TestServer uses
 * logged to fill its log and registers its own carrier with platform::Answer, so the code under
 * test reaches it in the same process.
 */
#include "simulator/offset_server.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "cdu/request.h"
#include "platform/simlink.h"

namespace simulator {
namespace {

constexpr uint32_t kFailure = 2;

std::string Header(const Request& request) {
  char text[40];
  // The longest text, with eight hexadecimal and ten decimal digits, takes 24 bytes with its end.
  std::snprintf(text, sizeof text, "%c 0x%04X:%u", request.write ? 'W' : 'R', request.offset, request.size);
  return text;
}

}  // namespace

std::string ToText(const Request& request) {
  std::string text = Header(request);
  for (const char byte : request.bytes) {
    char digits[8];
    // Without the cast a byte such as C8 could be negative as a char and print as FFFFFFC8.
    std::snprintf(digits, sizeof digits, " %02X", static_cast<unsigned char>(byte));
    text += digits;
  }
  return text;
}

std::optional<uint32_t> OffsetServer::Carry(const std::string& /*client*/, char* data, size_t size) {
  if (mode == Mode::silent) return {};
  size_t next = 0;
  while (next + cdu::kEndMarkSize <= size) {
    uint32_t fields[3] = {};  // kind, offset, size
    // An end mark at the end of the buffer may be shorter than the three fields, so no more is
    // copied than is there; the missing fields stay 0.
    std::memcpy(fields, data + next, std::min(sizeof fields, size - next));
    const auto [kind, offset, length] = fields;
    if (kind == cdu::endMark) return mode == Mode::fails ? kFailure : cdu::kSuccess;

    const size_t header = kind == cdu::readRequest ? cdu::kReadHeaderSize : cdu::kWriteHeaderSize;
    // An unknown kind or an entry that reaches beyond the buffer ends the walk with a failure. The
    // entries before it have been carried out by then and stay so.
    if (kind > cdu::writeRequest || next + header + length > size) break;
    char* bytes = data + next + header;
    // The part of the entry that lies within the space: 4 bytes at offset 65534 give 2. The
    // comparison comes first because kSize - offset would wrap around for a larger offset.
    const uint32_t inside = offset < kSize ? std::min(length, kSize - offset) : 0;
    if (kind == cdu::writeRequest) {
      std::memcpy(space.data() + (inside ? offset : 0), bytes, inside);
    } else {
      // Cleared in full first, so that the part of the answer beyond the space reads as 0.
      std::memset(bytes, 0, length);
      std::memcpy(bytes, space.data() + (inside ? offset : 0), inside);
    }
    if (logged || onRequest) {
      // Made after the copying, so for a read it holds the answer. It copies the bytes, hence only
      // when somebody wants it.
      const Request request{kind == cdu::writeRequest, offset, length, std::string(bytes, length)};
      if (logged) logged(request);
      if (onRequest) onRequest(request);
    }
    next += header + length;
  }
  return kFailure;  // the chain is damaged
}

TestServer::TestServer(const std::string& windowTitle, int classNumber) : title(windowTitle), serverClass(classNumber) {
  logged = [this](const Request& request) {
    if (request.write || logsReads) log.push_back(request);
  };
  Start();
}

TestServer::~TestServer() {
  // The registered carrier holds this object's address, so it must be withdrawn before the object
  // goes.
  Stop();
}

void TestServer::Start() {
  const auto carrier = [this](const std::string& client, char* data, size_t size) {
    clients.push_back(client);
    return Carry(client, data, size);
  };
  platform::Answer(carrier, serverClass, title);
}

void TestServer::Stop() {
  platform::Answer(nullptr);
}

void TestServer::Restart() {
  Stop();
  // Cleared while no carrier is registered. The log, the list of clients and the callbacks are
  // kept.
  for (uint32_t offset = 0; offset < kSize; ++offset) Put<char>(offset, 0);
  Start();
}

std::vector<std::string> TestServer::TakeLog() {
  std::vector<std::string> texts;
  // The exchange empties the log and keeps the old entries alive for the length of the loop.
  for (const Request& request : std::exchange(log, {})) texts.push_back(Header(request));
  return texts;
}

}  // namespace simulator
