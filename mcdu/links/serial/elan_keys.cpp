/*
 * Turns one byte from the unit into the key it stands for, with separate rules for each of the two
 * protocols. Unbroken ranges of codes are worked out by arithmetic from the first key of a row,
 * and single codes are looked up in a map. Nothing is pressed here; that is left to the caller.
 */
#include "mcdu/links/serial/elan_keys.h"

#include <map>
#include <string_view>

#include "mcdu/common/unit.h"
#include "mcdu/state/screen.h"

namespace {

using Keys = std::map<char, UnitKey>;

// Of the PC keyboard.
constexpr int kPageDown = 0x22, kUp = 0x26, kDown = 0x28, kDelete = 0x2E, kF1 = 0x70, kF10 = 0x79, kEquals = 0xBB,
              kMinus = 0xBD, kPeriod = 0xBE, kSlash = 0xBF;

bool Between(char code, char first, char last) {
  return code >= first && code <= last;
}

// A code that the map lacks gives a default UnitKey, of kind none, which PressUnitKey passes over.
UnitKey Find(const Keys& keys, char code) {
  return keys.contains(code) ? keys.at(code) : UnitKey();
}

}  // namespace

UnitKey ElanStandardKey(char code) {
  static const Keys kOthers{{'W', UnitKey::Keyboard(kF10, kCtrl)}, {'Y', UnitKey::Keyboard(kDown, kCtrl)},
                            {'!', UnitKey::Keyboard(kUp, kCtrl)},  {'Z', UnitKey::Keyboard(kPageDown)},
                            {'/', UnitKey::Keyboard(kPeriod)},     {'.', UnitKey::Keyboard(kSlash)},
                            {'+', UnitKey::Keyboard(kEquals)},     {'-', UnitKey::Keyboard(kMinus)},
                            {'#', UnitKey::Keyboard(kDelete)}};
  // 'A' gives F1 and 'L', eleven further, F12; this counts on the F keys having consecutive codes.
  if (Between(code, 'A', 'L')) return UnitKey::Keyboard(kF1 + code - 'A');         // the line-select keys
  // 'M' begins again at F1, now with Ctrl: 'P' is 3 further and gives Ctrl+F4.
  if (Between(code, 'M', 'V')) return UnitKey::Keyboard(kF1 + code - 'M', kCtrl);  // the page keys
  // The keyboard code of a letter is that of its capital, so 'c' becomes 'C'.
  if (Between(code, 'a', 'z')) return UnitKey::Keyboard('A' + code - 'a');
  if (Between(code, '0', '9')) return UnitKey::Keyboard(code);
  return Find(kOthers, code);
}

UnitKey ElanFastKey(char code) {
  constexpr std::string_view kLineKeys = "ehfigjxwyvzu";  // L1 to R6
  static const Keys kOthers{{'t', UnitKey::Keyboard(kDelete)},
                            {'-', UnitKey::Scratchpad(kKeyMinus)},
                            {'+', UnitKey::Scratchpad(kKeyPlus)},
                            {'}', UnitKey::Scratchpad(kKeyOvfy)},
                            {'.', UnitKey::Scratchpad(kKeyDot)},
                            {'/', UnitKey::Scratchpad(kKeySlash)},
                            {'d', UnitKey::dir},
                            {'c', UnitKey::legs},
                            {'b', UnitKey::airport},
                            {'a', UnitKey::next},
                            {'n', UnitKey::prog},
                            {'m', UnitKey::radNav},
                            {'l', UnitKey::up},
                            {'k', UnitKey::down},
                            {'o', UnitKey::perf},
                            {'{', UnitKey::fuelPred},
                            {'q', UnitKey::init},
                            {'p', UnitKey::secFpln},
                            {'r', UnitKey::data},
                            {'|', UnitKey::atcComm},
                            {'s', UnitKey::menu}};
  // Capitals are the typed letters in this protocol; the small ones stand for the unit's other
  // keys.
  if (Between(code, 'A', 'Z') || Between(code, '0', '9')) return UnitKey::Keyboard(code);
  // The place in the string is the distance from F1: 'e' at 0 gives F1, 'x' at 6 gives F7 and 'u'
  // at 11 gives F12.
  if (const size_t line = kLineKeys.find(code); line != kLineKeys.npos)
    return UnitKey::Keyboard(kF1 + static_cast<int>(line));
  return Find(kOthers, code);
}
