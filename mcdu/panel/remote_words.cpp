/*
 * Passes what the remote side needs to the simulator's offsets: two numbers as integers, and texts
 * as blocks of eight characters packed into doubles. The station's name goes the other way, from
 * the platform into the session.
 */
#include "mcdu/panel/remote_words.h"

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/bytes.h"
#include "mcdu/state/session.h"
#include "platform/process.h"

namespace {

constexpr size_t kFieldLength = 8, kScratchLength = 24;

// Eight characters travel in the eight bytes of a double.
void WriteField(int32_t offset, std::string text) {
  // Cuts as well as pads: "LEGS" gets four blanks, and a ninth character is dropped.
  text.resize(kFieldLength, ' ');
  fsWriteD(offset, BytesToDouble(text));
}

}  // namespace

void SetRemoteLoad(int code) {
  WriteOffsetI(offset::kRemoteLoad, code);
}

void SetRemoteCommand(int command) {
  WriteOffsetI(offset::kRemoteCommand, command);
}

void SetRemotePage(std::string_view page) {
  WriteField(offset::kRemotePage, std::string(page));
}

void SetRemoteScratch(std::string_view text) {
  std::string line(text);
  line.resize(kScratchLength, ' ');
  // Three fields, at 0, 8 and 16 bytes; a short text sends blanks in the rest, which overwrite an
  // older, longer one.
  for (size_t at = 0; at < kScratchLength; at += kFieldLength)
    WriteField(offset::kRemoteScratch + static_cast<int32_t>(at), line.substr(at, kFieldLength));
}

void GetStationName() {
  session.ComputerName = platform::ComputerName();
}
