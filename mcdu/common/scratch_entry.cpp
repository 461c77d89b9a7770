#include "mcdu/common/scratch_entry.h"

#include <utility>

#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "platform/clock.h"

std::string TakeEntry() {
  return std::exchange(side.ScratchText, "");
}

bool ClrKey() {
  return side.ScratchText == "CLR" && screen.LastScratchKey == kKeyClr;
}

void Refuse(std::string_view answer) {
  side.ScratchText = answer;
}

void Post(std::string_view message) {
  screen.MessageText = message;
  screen.MsgCheckTime = platform::SecondsOfDay();
}
