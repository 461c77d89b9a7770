#include "mcdu/panel/scratchpad.h"

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/panel/modMacro.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"

namespace {

// Messages have several words; entries hold no blank.
bool HoldsBlank(const std::string& text) {
  return TrimEnd(text).find(' ') != std::string_view::npos;
}

void ToggleSign(std::string& text) {
  if (text.ends_with('+')) {
    text.back() = '-';
  } else if (text.ends_with('-')) {
    text.back() = '+';
  } else {
    text += '+';
  }
}

void Clear(bool messageRemoved) {
  std::string& text = side.ScratchText;
  MacroRecord("KEYCLR");
  screen.MsgShown = false;
  if (!screen.MessageText.empty()) {
    text = screen.MessageText;
    screen.MessageText.clear();
  }
  if (text.empty()) {
    if (!messageRemoved) text = "CLR";  // a line-select key now deletes the value of its line
    return;
  }
  const size_t word = text.find_first_not_of(' ');
  const bool deletion = word != std::string::npos && text.substr(word) == "CLR";
  if (text == "OVFY" || deletion || text.starts_with("NOT ") || HoldsBlank(text)) {
    text.clear();
    return;
  }
  text = TrimEnd(text);
  if (!text.empty()) text.pop_back();
  screen.LastScratchKey = 0;  // what is left of an entry deletes nothing, even if it reads CLR
}

}  // namespace

bool AlternativeLayout() {
  return !settings.FscAddr1.empty() || settings.ThalesKeyboardOn;
}

bool TakeDeletionBack(int index) {
  const bool deletion = ClrKey();
  if (deletion) side.ScratchText.clear();
  screen.LastScratchKey = static_cast<int16_t>(index);
  return deletion;
}

void lett_Click(int index) {
  std::string& text = side.ScratchText;
  const bool messageRemoved = HoldsBlank(text);
  if (messageRemoved) text.clear();
  if (TakeDeletionBack(index) && index == kKeyClr) return;
  if (text.starts_with('*') || screen.MsgShown || text == "DELETE ") text.clear();
  screen.MsgShown = false;

  if (index < kKeyMinus) {
    text += static_cast<char>('A' - 1 + index);
  } else if (index == kKeyMinus) {
    text += AlternativeLayout() ? '/' : '-';
  } else if (index == kKeyPlus) {
    text += AlternativeLayout() ? ' ' : '+';
  } else if (index == kKeyOvfy) {
    text = "OVFY";
  } else if (index == kKeyClr) {
    Clear(messageRemoved);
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
  if (side.ScratchText.empty()) side.ScratchText = screen.MessageText;
}
