/*
 * Keeps three texts in step: a side's scratchpad, its last answer and the standing message in the
 * shared screen state. Post goes through Stand, and Stand through Withdraw, so an old message
 * leaves both scratchpads before the new one is set.
 */
#include "mcdu/common/scratch_entry.h"

#include <utility>

#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "platform/clock.h"

std::string TakeEntry() {
  return std::exchange(side.ScratchText, "");
}

std::string TakeValue() {
  // Asked before TakeEntry empties the scratchpad, since ClrKey reads that text.
  const bool deleted = ClrKey();
  const std::string entry = TakeEntry();
  return deleted ? "" : entry;
}

bool ClrKey() {
  return side.ScratchText == "CLR" && screen.LastScratchKey == kKeyClr;
}

void Refuse(std::string_view answer) {
  side.ScratchText = side.Answer = answer;
}

void DropAnswer() {
  // The answer is forgotten either way, but the scratchpad is cleared only if it still holds it.
  if (side.ScratchText == std::exchange(side.Answer, "")) side.ScratchText.clear();
}

bool IsMessage(std::string_view scratchpad) {
  return scratchpad.starts_with('*') || TrimEnd(scratchpad).find(' ') != std::string_view::npos;
}

void Post(std::string_view message) {
  Stand(message);
  screen.MsgCheckTime = platform::SecondsOfDay();
}

void Stand(std::string_view message) {
  if (screen.MessageText == message) return;
  // The copy matters: Withdraw clears MessageText first, and a view into it would then no longer
  // match the scratchpads.
  Withdraw(std::string(screen.MessageText));
  screen.MessageText = message;
}

void Withdraw(std::string_view message) {
  for (std::string* text : {&screen.MessageText, &side.ScratchText, &otherSide.ScratchText})
    if (*text == message) text->clear();
}
