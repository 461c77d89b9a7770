// Any offset by its number: reads that make an exchange of their own, writes that travel with the next one, and buffers
// that the next poll fills or sends.
#include <array>
#include <cstring>

#include "cdu/cache.h"
#include "cdu/export.h"

namespace cdu {
namespace {

// Answers land here first: a failed read is carried out again by a later exchange, when the caller's variable is gone.
std::array<char, 1024> answers;

// Room for one write: another fsGenWrite before the poll replaces it.
struct {
  uint32_t offset = 0;  // 0: none
  uint32_t size = 0;
  double value = 0;
} pendingWrite;

// The poll fills all 257 bytes of a slot's buffer; UseSlot hands out the first 256.
constexpr int kSlotSize = 256;
struct ReadSlot {
  uint32_t next = 0;      // offset that the next poll reads; 0: none
  uint32_t previous = 0;  // offset that the last poll read
  char buffer[kSlotSize + 1] = {};
};
std::array<ReadSlot, 5> readSlots;

// Sends the whole chain, including writes queued earlier. When no answer comes or the server
// reports a failure, the chain is kept and goes out again with the next exchange.
bool ExchangeNow() {
  if (!state.LinkClient.Process()) return false;
  state.LinkClient.Begin();
  return true;
}

// The size must not exceed the 1024 bytes of answers. The caller's value is left untouched unless
// the result is kDone.
int32_t ReadNow(uint32_t offset, void* value, uint32_t size) {
  if (!state.SimConnected) return kNotConnected;
  const bool hasRoom = state.LinkClient.Read(offset, size, answers.data());
  // The exchange comes first in the condition so that it runs even when the read was refused: it
  // empties a full chain, and a later read finds room again.
  if (!ExchangeNow() || !hasRoom) return kFailed;
  std::memcpy(value, answers.data(), size);
  return kDone;
}

// kDone means queued, not carried out. The bytes are copied into the chain at once, so the
// caller's variable may change or vanish afterwards.
int32_t WriteNext(uint32_t offset, const void* value, uint32_t size) {
  if (!state.SimConnected) return kNotConnected;
  return state.LinkClient.Write(offset, size, value) ? kDone : kFailed;
}

// Some exports do not tell a refused write from a queued one.
int32_t Unchecked(int32_t status) {
  return status == kFailed ? kDone : status;
}

// The answer lags one poll behind the request. A call with next = 0x1000 gets the previous offset
// and its bytes; after the poll, the following call gets 0x1000 and the bytes read there. With
// previous = 0 the last poll read nothing, and the buffer still holds older bytes.
int32_t UseSlot(ReadSlot& slot, uint32_t next, uint32_t* previous, char* buffer) {
  if (!state.SimConnected) return kNotConnected;
  *previous = slot.previous;
  slot.next = next;
  std::memcpy(buffer, slot.buffer, kSlotSize);
  return kDone;
}

}  // namespace

void QueuePendingWrite() {
  const auto [offset, size, value] = pendingWrite;
  // Cleared before anything is checked, so a write is tried once, even if its size is not handled
  // or the chain is full.
  pendingWrite.offset = 0;
  if (offset == 0) return;
  // Eight bytes carry the double as it is; 1, 2 and 4 carry a whole number, and other sizes are
  // dropped.
  if (size == 8) {
    state.LinkClient.Write(offset, size, &value);
  } else if (size == 1 || size == 2 || size == 4) {
    const int64_t whole = Whole(value);
    // A whole of 300 is 0x012C: size 2 sends 2C 01, size 1 just 2C.
    state.LinkClient.Write(offset, size, &whole);  // the low bytes come first
  }
}

void QueueReadSlots() {
  for (ReadSlot& slot : readSlots) {
    slot.previous = slot.next;
    // A request is good for one poll; without another call the next poll skips the slot.
    slot.next = 0;
    if (slot.previous) state.LinkClient.Read(slot.previous, sizeof slot.buffer, slot.buffer);
  }
}

EXPORT fsReadD(const uint32_t* offset, double* value) {
  return ReadNow(*offset, value, sizeof *value);
}

EXPORT fsReadL(const uint32_t* offset, int32_t* value) {
  return ReadNow(*offset, value, sizeof *value);
}

// Both values come from one exchange, with the answers side by side at bytes 0 and 4. If either
// read is refused, neither variable is changed.
EXPORT fsReadIL(const uint32_t* offset1, int32_t* value1, const uint32_t* offset2, int32_t* value2) {
  if (!state.SimConnected) return kNotConnected;
  char* answer2 = answers.data() + sizeof *value1;
  const bool hasRoom = state.LinkClient.Read(*offset1, sizeof *value1, answers.data()) &&
                       state.LinkClient.Read(*offset2, sizeof *value2, answer2);
  if (!ExchangeNow() || !hasRoom) return kFailed;
  std::memcpy(value1, answers.data(), sizeof *value1);
  std::memcpy(value2, answer2, sizeof *value2);
  return kDone;
}

EXPORT fsReadI(const uint32_t* offset, int16_t* value) {
  return ReadNow(*offset, value, sizeof *value);
}

EXPORT fsReadB(const uint32_t* offset, int16_t* value) {
  int16_t word;
  const int32_t status = ReadNow(*offset, &word, sizeof word);
  // Two bytes are read and the low one is kept without its sign: 0xFFFE gives 254.
  if (status == kDone) *value = word & 0xFF;
  return status;
}

EXPORT fsReadKB(const uint32_t* offset, char* buffer) {
  return ReadNow(*offset, buffer, 1024);
}

// A full chain is reported as kDone here; only a missing connection shows.
EXPORT fsWriteL(const uint32_t* offset, const int32_t* value) {
  return Unchecked(WriteNext(*offset, value, sizeof *value));
}

EXPORT fsWriteF(const uint32_t* offset, const double* value) {
  // The server gets four bytes, so the value is rounded to single precision.
  const auto single = static_cast<float>(*value);
  return Unchecked(WriteNext(*offset, &single, sizeof single));
}

EXPORT fsWriteI(const uint32_t* offset, const int16_t* value) {
  return WriteNext(*offset, value, sizeof *value);
}

EXPORT fsWriteB(const uint32_t* offset, const uint8_t* value) {
  return WriteNext(*offset, value, sizeof *value);
}

EXPORT fsWriteD(const uint32_t* offset, const double* value) {
  return WriteNext(*offset, value, sizeof *value);
}

EXPORT fsWrite100(const uint32_t* offset, const char* buffer) {
  return WriteNext(*offset, buffer, 100);
}

EXPORT fsWrite101(const uint32_t* offset, const char* buffer) {
  return WriteNext(*offset, buffer, 101);
}

EXPORT fsWrite120(const uint32_t* offset, const char* buffer) {
  return WriteNext(*offset, buffer, 120);
}

EXPORT fsWriteKB(const uint32_t* offset, const char* buffer) {
  return Unchecked(WriteNext(*offset, buffer, 1024));
}

// Nothing enters the chain yet, so kDone says nothing about the size or the room for it. An offset
// of 0 cancels a write that is still waiting.
EXPORT fsGenWrite(const uint32_t* offset, const uint32_t* size, const double* value) {
  if (!state.SimConnected) return kNotConnected;
  pendingWrite = {*offset, *size, *value};
  return kDone;
}

EXPORT PushRemote(const char* page) {
  if (!state.SimConnected) return kNotConnected;
  std::memcpy(At<700>(0x5C00, Sent(0x5C00)).Bytes(), page, 700);
  Ask(Sent(0x5C00));
  return kDone;
}

EXPORT PopRemote(char* page) {
  if (!state.SimConnected) return kNotConnected;
  // The page is copied before the new request is made, so it dates from an earlier poll; callers
  // repeat the call to keep it current.
  std::memcpy(page, At<700>(0x5C00).Bytes(), 700);
  Ask(0x5C00);
  return kDone;
}

EXPORT PopLocks(char* locks) {
  if (!state.SimConnected) return kNotConnected;
  std::memcpy(locks, At<60>(0x5F00).Bytes(), 60);
  Ask(0x5F00);
  return kDone;
}

EXPORT fsWriteNetDir(const char* folder) {
  if (!state.SimConnected) return kNotConnected;
  // Copies 128 bytes however short the text is, so the caller's buffer must be that long.
  std::memcpy(At<128>(0x5B00, Sent(0x5B00)).Bytes(), folder, 128);
  Ask(Sent(0x5B00));
  return kDone;
}

// A request of 0 asks for nothing.
EXPORT fsReadNetDir(const uint16_t* request, char* folder) {
  if (!state.SimConnected) return kNotConnected;
  // The folder is handed out as last fetched, even when the request is 0.
  std::memcpy(folder, At<128>(0x5B00).Bytes(), 128);
  Ask(0x5B00, *request);
  return kDone;
}

// The slots: 256 bytes at an offset, one poll later, together with the offset that they come from.
EXPORT fsRead256(const uint32_t* next, uint32_t* previous, char* buffer) {
  return UseSlot(readSlots[0], *next, previous, buffer);
}

// Each of these exports has a slot of its own, so five offsets can be under way at once without
// disturbing each other.
EXPORT fsRead256bis(const uint32_t* next, uint32_t* previous, char* buffer) {
  return UseSlot(readSlots[1], *next, previous, buffer);
}

EXPORT fsRead256tris(const uint32_t* next, uint32_t* previous, char* buffer) {
  return UseSlot(readSlots[2], *next, previous, buffer);
}

EXPORT fsRead56256(const uint32_t* next, uint32_t* previous, char* buffer) {
  return UseSlot(readSlots[3], *next, previous, buffer);
}

EXPORT fsRead57256(const uint32_t* next, uint32_t* previous, char* buffer) {
  return UseSlot(readSlots[4], *next, previous, buffer);
}

}  // namespace cdu
