#include "mcdu/panel/scratchpad.h"

#include <utility>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/panel/modMacro.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"

namespace {

void ToggleSign(std::string& text) {
  if (text.ends_with('+')) {
    text.back() = '-';
  } else if (text.ends_with('-')) {
    text.back() = '+';
  } else {
    text += '+';
  }
}

// The next key takes the place of the deletion entry. true: that stood there.
bool TakeDeletionBack(int index) {
  const bool deletion = ClrKey();
  if (deletion) side.ScratchText.clear();
  screen.LastScratchKey = static_cast<int16_t>(index);
  return deletion;
}

// Takes back what has been typed, character by character, or the one message that is shown.
void Clear() {
  std::string& text = side.ScratchText;
  MacroRecord("KEYCLR");
  RestoreScratchpad();
  if (text.empty()) {
    text = "CLR";  // a line-select key now deletes the value of its line
  } else if (IsMessage(text)) {
    if (text == screen.MessageText) screen.MessageText.clear();
    text.clear();
  } else if (text == "OVFY") {
    text.clear();
  } else {
    text = TrimEnd(text);
    if (!text.empty()) text.pop_back();
    screen.LastScratchKey = 0;  // what is left of an entry deletes nothing, even if it reads CLR
  }
}

}  // namespace

bool AlternativeLayout() {
  return !settings.FscAddr1.empty() || settings.ThalesKeyboardOn;
}

void lett_Click(int index) {
  std::string& text = side.ScratchText;
  if (TakeDeletionBack(index) && index == kKeyClr) return;
  if (index == kKeyClr) return Clear();
  if (IsMessage(text) || text == "DELETE ") text.clear();

  if (index < kKeyMinus) {
    text += static_cast<char>('A' - 1 + index);
  } else if (index == kKeyMinus) {
    text += AlternativeLayout() ? '/' : '-';
  } else if (index == kKeyPlus) {
    text += AlternativeLayout() ? ' ' : '+';
  } else if (index == kKeyOvfy) {
    text = "OVFY";
  } else if (index < kKeyZero) {
    text += static_cast<char>('1' + index - kKeyOne);
  } else if (index == kKeyZero) {
    text += '0';
  } else if (index == kKeyDot) {
    text += '.';
  } else if (AlternativeLayout()) {
    ToggleSign(text);
  } else {
    text += '/';
  }
}

void RestoreScratchpad() {
  std::string& text = side.ScratchText;
  if (screen.SecondSide || (!text.empty() && text != screen.MessageText)) return;
  if (!screen.LateAnswer.empty()) return Refuse(std::exchange(screen.LateAnswer, ""));
  text = screen.MessageText;
}
