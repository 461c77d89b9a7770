/*
 * Translates the key codes of the two kinds of network units into UnitKey values. EhidKey and
 * FscKey first handle the codes whose meaning is their own and pass the rest to CommonKey,
 * together with the choice of slew keys. The settings are read at each key, so a change takes
 * effect with the next one.
 */
#include "mcdu/links/network_keys.h"

#include <map>

#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"

namespace {

using Keys = std::map<int, UnitKey>;

constexpr int kBackspace = 0x08, kDelete = 0x2E, kPadPlus = 0x6B, kPeriod = 0xBE;  // of the PC keyboard

UnitKey CommonKey(int code, bool thalesSlewKeys) {
  constexpr int kFirstLineKey = 0x90, kLastLineKey = 0x9B;
  // 0x8D and 0x8F are left out, since their meaning depends on the slew keys.
  static const Keys kPages{{0x80, UnitKey::dir},     {0x81, UnitKey::prog},     {0x82, UnitKey::perf},
                           {0x83, UnitKey::init},    {0x84, UnitKey::data},     {0x86, UnitKey::legs},
                           {0x87, UnitKey::radNav},  {0x88, UnitKey::fuelPred}, {0x89, UnitKey::secFpln},
                           {0x8A, UnitKey::atcComm}, {0x8B, UnitKey::menu},     {0x8C, UnitKey::airport},
                           {0x8E, UnitKey::next}};
  static const Keys kUsual{{0x8D, UnitKey::up}, {0x8F, UnitKey::down}};
  static const Keys kThales{{0x8F, UnitKey::up}, {0xA0, UnitKey::next}, {0xA1, UnitKey::down}};
  for (const Keys* keys : {&kPages, thalesSlewKeys ? &kThales : &kUsual})
    if (keys->contains(code)) return keys->at(code);
  // 0x90 gives line key 1 and 0x9B line key 12.
  if (code >= kFirstLineKey && code <= kLastLineKey) return UnitKey::LineSelect(code - kFirstLineKey + 1);
  if ((code >= '0' && code <= ';') || (code >= 'A' && code <= 'Z')) return UnitKey::Keyboard(code);
  // The character '.' is 0x2E, the same number as kDelete, so passing it on unchanged would
  // delete.
  if (code == '.') return UnitKey::Keyboard(kPeriod);
  return {};
}

}  // namespace

UnitKey EhidKey(int code) {
  const bool inverted = settings.ThalesInvert;
  switch (code) {
    case 0x09:
      return UnitKey::Keyboard(kDelete);
    case '/':
      return UnitKey::Scratchpad(inverted ? kKeyMinus : kKeySlash);
    case '+':
      return UnitKey::Scratchpad(inverted ? kKeySlash : kKeyPlus);
    case '-':
      return UnitKey::Scratchpad(inverted ? kKeySlash : kKeyMinus);
    case '@':
      return UnitKey::Scratchpad(kKeyOvfy);
    default:
      return CommonKey(code, settings.ThalesKeyboardOn);
  }
}

UnitKey FscKey(int code) {
  switch (code) {
    case kFscHeldClr:
      return UnitKey::Keyboard(kBackspace);
    case 0x0A:
      return UnitKey::Keyboard(kDelete);
    case ' ':
      return UnitKey::Scratchpad(kKeyMinus);
    case '+':
      return UnitKey::Keyboard(kPadPlus);
    case '/':
      return UnitKey::Scratchpad(kKeyOvfy);
    default:
      // A configured FscAddr1 selects the Thales slew keys even when ThalesKeyboardOn is off.
      return CommonKey(code, settings.ThalesKeyboardOn || !settings.FscAddr1.empty());
  }
}
