// The PC keyboard, and every other input that sends its keys as key codes.
#include <array>
#include <optional>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/simulator/sim_modes.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/face/brightness.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/panel/scratchpad.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/loop.h"
#include "platform/process.h"

namespace {

constexpr int kNoModifier = 0;

// Windows virtual key codes. Letters and digits of the main row have their character as code and
// need no entry here; the keypad sends codes of its own, so padMinus and minus are different keys.
enum Code {
  backspace = 0x08,
  enter = 0x0D,
  pauseKey = 0x13,
  escape = 0x1B,
  space = 0x20,
  pageUp = 0x21,
  pageDown = 0x22,
  home = 0x24,
  leftArrow = 0x25,
  upArrow = 0x26,
  rightArrow = 0x27,
  downArrow = 0x28,
  insert = 0x2D,
  deleteKey = 0x2E,
  pad0 = 0x60,
  pad9 = 0x69,
  padPlus = 0x6B,
  padMinus = 0x6D,
  padDot = 0x6E,
  padSlash = 0x6F,
  f1 = 0x70,
  f6 = 0x75,
  f11 = 0x7A,
  f12 = 0x7B,
  semicolon = 0xBA,
  equals = 0xBB,
  comma = 0xBC,
  minus = 0xBD,
  dot = 0xBE,
  slash = 0xBF,
  openBracket = 0xDB,
  backslash = 0xDC,
  closeBracket = 0xDD,
};

struct Key {
  int code, modifiers;
  // The modifiers must match exactly: Ctrl+Shift+R is not Ctrl+R. Steps that compare code alone
  // accept the key with any modifiers.
  bool Is(int wantedModifiers, int wantedCode) const { return code == wantedCode && modifiers == wantedModifiers; }
  bool Letter() const { return code >= 'A' && code <= 'Z'; }
  bool Function() const { return code >= f1 && code <= f12; }
};

using PageKey = void (*)();
// With Ctrl, F1 to F12.
constexpr std::array<PageKey, 12> kPageKeys{keyDIR_Click,     keyPROG_Click, keyPERF_Click,    keyINIT_Click,
                                            keyDATA_Click,    keyLEGS_Click, keyRADNAV_Click,  keyFUELPRED_Click,
                                            keySECFPLN_Click, keyMENU_Click, keyATCCOMM_Click, keyAIRPORT_Click};
// In the order of settings.PageKeyCodes: the user's own codes have MCDU MENU and ATC COMM the other way round.
constexpr std::array<PageKey, 12> kUserPageKeys{keyDIR_Click,     keyPROG_Click,    keyPERF_Click,   keyINIT_Click,
                                                keyDATA_Click,    keyLEGS_Click,    keyRADNAV_Click, keyFUELPRED_Click,
                                                keySECFPLN_Click, keyATCCOMM_Click, keyMENU_Click,   keyAIRPORT_Click};

// ---- Commands that press no key of the unit

void SwitchFullScreen() {
  settings.UseOpenGL = settings.UseOpenGLFull = false;
  PlaceGL(kFullScreen);
  settings.SetOpenGLFull = !settings.SetOpenGLFull;
  // Without a main window only the settings change.
  if (labels.MainFields) {
    labels.MainFields->Window.WindowState(settings.SetOpenGLFull ? platform::State::maximised
                                                                 : platform::State::normal);
  }
  platform::RunPending();
}

// Moves and stretches the text of the full OpenGL screen.
bool TuneFullScreen(Key key) {
  // Runs only while the full OpenGL screen is in use, and before the usual meaning of the keys.
  // Ctrl with the up arrow therefore moves the text there, while elsewhere it slews the page.
  struct Change {
    int modifiers, code;
    float SettingsState::*value;
    float by;
  };
  static constexpr std::array<Change, 12> kChanges{{{kCtrl, padPlus, &SettingsState::OpenGLFullZ, -5},
                                                    {kCtrl, padMinus, &SettingsState::OpenGLFullZ, 5},
                                                    {kCtrl, upArrow, &SettingsState::OpenGLFullY, 5},
                                                    {kCtrl, downArrow, &SettingsState::OpenGLFullY, -5},
                                                    {kCtrl, leftArrow, &SettingsState::OpenGLFullX, -5},
                                                    {kCtrl, rightArrow, &SettingsState::OpenGLFullX, 5},
                                                    {kAlt, padMinus, &SettingsState::OpenGLFullFontSize, -5},
                                                    {kAlt, padPlus, &SettingsState::OpenGLFullFontSize, 5},
                                                    {kAlt, downArrow, &SettingsState::OpenGLFullHeight, 0.1f},
                                                    {kAlt, upArrow, &SettingsState::OpenGLFullHeight, -0.1f},
                                                    {kAlt, leftArrow, &SettingsState::OpenGLFullWidth, -0.3f},
                                                    {kAlt, rightArrow, &SettingsState::OpenGLFullWidth, 0.3f}}};
  for (const Change& change : kChanges) {
    if (!key.Is(change.modifiers, change.code)) continue;
    settings.*change.value += change.by;
    return true;
  }
  return false;
}

void SwitchComputerOff() {
  // Before the power goes off, as nothing can be saved afterwards.
  SaveSettings();
  WriteLog("Power off by the keyboard");
  platform::PowerOff();
}

void SwitchActivity() {
  screen.ShowActivity = !screen.ShowActivity;
  // Copies the new state instead of toggling by itself, so the two cannot drift apart here.
  settings.FlightPathLog = screen.ShowActivity;
  if (screen.ShowActivity) return;  // the lamps appear when their owners next show them
  for (Lamp lamp : {Lamp::CalcIng, Lamp::PosIng, Lamp::RoutIng}) ShowLamp(lamp, false);
  ShowRunTime("");
}

// For the programs that share the simulator with this one.
void SendFamilyCommand(int command) {
  // Without a link the command is dropped, not kept for later.
  if (!aircraft.LinkActive) return;
  WriteOffsetI(offset::kPanelCommand, command);
  fsRequest();
}

void SetLnav(bool on) {
  flight.LnavOn = on;
  RefreshPanel();
}

// ---- Scratchpad

// The scratchpad key that a character key means.
std::optional<int> ScratchKey(int code) {
  // Gives the index that lett_Click takes: A is 1 and Z is 26. The digits 1 to 9 follow one
  // another from kKeyOne, so pad 3 (0x63) gives kKeyOne + 2, just as '3' does; zero has an index
  // of its own. No value means that the key types nothing, which Dispatch also uses to decide
  // about DropAnswer.
  if (code >= 'A' && code <= 'Z') return code - 'A' + 1;
  if (code >= '1' && code <= '9') return kKeyOne + code - '1';
  if (code > pad0 && code <= pad9) return kKeyOne + code - pad0 - 1;
  // Either setting is enough to swap the keys for slash and minus; both together do not swap them
  // back.
  const bool exchanged = settings.ThalesInvert || settings.InvertSlash;
  switch (code) {
    case '0':
    case pad0:
      return kKeyZero;
    case padPlus:
    case equals:
      return AlternativeLayout() ? kKeySlash : kKeyPlus;
    case slash:
      return exchanged ? kKeySlash : kKeyMinus;
    case minus:
    case padMinus:
      return exchanged ? kKeyMinus : kKeySlash;
    case space:
      return AlternativeLayout() ? kKeyPlus : kKeyMinus;
    case backspace:
    case deleteKey:
      return kKeyClr;
    case dot:
    case padDot:
      return kKeyDot;
    default:
      return std::nullopt;
  }
}

// ---- Other keyboards

// Encoders with few keys send these in place of the usual codes.
Key FromAlternateInput(Key key) {
  // Each key is exchanged once at most: page up becomes page down and is not turned into the down
  // arrow as well. The order of the two lines does not matter for that reason.
  if (key.Is(kNoModifier, pageDown)) return {downArrow, kNoModifier};
  if (key.Is(kNoModifier, pageUp)) return {pageDown, kNoModifier};
  if (key.Is(kCtrl, f11) || key.Is(kCtrl, f12)) return {upArrow, kCtrl};
  return key;
}

Key FromCockpitEncoder(Key key) {
  // Indexed by the keypad digit, giving the number of the function key: pad 3 gives 8, so Ctrl+F8,
  // which presses FUEL PRED through kPageKeys. The ten digits leave out 6 and 11, which the two
  // brackets below supply, so all twelve page keys can be reached.
  constexpr std::array<int, 10> kFunctionOfDigit{10, 1, 2, 8, 4, 5, 12, 7, 9, 3};
  if (key.code >= pad0 && key.code <= pad9)
    return {f1 - 1 + kFunctionOfDigit[static_cast<size_t>(key.code - pad0)], kCtrl};
  switch (key.code) {
    case insert:
      // Enter then presses EXEC, and the backspace made from escape below presses CLR.
      return {enter, kNoModifier};
    case openBracket:
      return {f6, kCtrl};
    case closeBracket:
      return {f11, kCtrl};
    case escape:
      return {backspace, kNoModifier};
    default:
      return key;
  }
}

// ---- The road of a key: each step returns true when the key ends there

// The key test page takes every key, until A is pressed twice.
bool TestKeys(Key key) {
  if (side.CurrentPage != "KEYS") return false;
  // LastKeyCode still holds the previous key, so any other key between the two presses of A starts
  // the count again.
  if (key.code == 'A' && pages.LastKeyCode == 'A') {
    ShowPage("MAINT");
    return true;
  }
  pages.LastKeyCode = static_cast<int16_t>(key.code);
  pages.LastKeyShift = static_cast<int16_t>(key.modifiers);
  ShowPage("KEYS");
  return true;
}

bool ObeyEncoderCommand(Key key) {
  const bool first = key.code == semicolon || key.code == backslash;
  // Looks at the code alone. As the key ends here, equals does not type a plus while the cockpit
  // encoder is supported.
  if (!first && key.code != equals && key.code != comma) return false;
  SendFamilyCommand(first ? 27 : 26);
  return true;
}

bool ChangeScreen(Key key) {
  // Steps of 0.01, finer than the 0.05 of the brightness keys on the panel.
  constexpr double kStep = 0.01, kLowest = 0.1;
  if (key.Is(kCtrl, 'M')) {
    SwitchActivity();
  } else if (key.Is(kCtrl, 'Z')) {
    ChangeBrightness(-kStep, kLowest);
    panel.BrightKeyHeld = false;
  } else if (key.Is(kCtrl, 'X')) {
    ChangeBrightness(kStep, kLowest);
  } else {
    return false;
  }
  return true;
}

bool ChangeWindow(Key key) {
  // Plain and shifted letters went to the scratchpad earlier in Dispatch, so O and A arrive here
  // only with Ctrl or Alt. PlaceGL gets the modifiers to tell the variants apart.
  if (key.code == 'O' && key.modifiers != kNoModifier) {
    PlaceGL(key.modifiers);
  } else if (key.code == 'A' && key.modifiers != kNoModifier) {
    settings.FontSmoothViaPolygons = !settings.FontSmoothViaPolygons;
  } else if (key.Is(kCtrl + kShift, 'R')) {
    FitPanelProportions();
  } else if (key.Is(kCtrl, 'R')) {
    ResetPanelWindow();
  } else if (key.Is(kCtrl, 'W') && session.StartupDone) {
    ToggleTitleBar();
    ResetPanelWindow();
  } else if (key.Is(kCtrl, 'Q') || key.Is(kAlt, 'Q')) {
    ExitProgram();
  } else if (key.Is(kCtrl, 'L') || key.Is(kAlt, 'L')) {
    // Ctrl switches LNAV on and Alt switches it off, so pressing the same combination twice
    // changes nothing.
    SetLnav(key.modifiers == kCtrl);
  } else {
    return false;
  }
  return true;
}

bool PressArrowOrExec(Key key) {
  // The arrows, home and enter are recognised by code alone, which lets the Ctrl with the up arrow
  // from FromAlternateInput slew the page.
  if (key.code == upArrow) {
    keyMOVEUP_Click();
  } else if (key.code == downArrow) {
    keyMOVEDOWN_Click();
  } else if (key.code == home) {
    lett_Click(kKeyOvfy);
  } else if (key.code == enter || key.Is(kCtrl, 'E')) {
    keyEXEC_Click();
  } else {
    return false;
  }
  return true;
}

void PressFunctionKey(Key key) {
  if (!key.Function()) return;
  // Ctrl alone selects a page key, any other combination a line key: Ctrl+F3 calls entry 2, PERF,
  // and F3 calls bl_Click(3).
  if (key.modifiers == kCtrl)
    kPageKeys[static_cast<size_t>(key.code - f1)]();
  else
    bl_Click(key.code - f1 + 1);
}

void PressUserKeys(int code) {
  // Keeps a key without a code from matching an entry that is 0.
  if (code == 0) return;
  for (size_t i = 0; i < kUserPageKeys.size(); ++i)
    if (settings.PageKeyCodes[i + 1] == code) kUserPageKeys[i]();
}

void PressCharacterKey(Key key) {
  // Page up and page down have no scratchpad key, so they get past this line to the two below.
  if (const std::optional<int> index = ScratchKey(key.code)) return lett_Click(*index);
  if (key.code == pageUp) keyPREV_Click();
  if (key.code == pageDown) keyNEXT_Click();
}

// No pause on the way to the scratchpad: a later character could get there first.
void Dispatch(Key key) {
  if (key.Is(kCtrl, 'B')) SetData.Brightness = 1;
  if (key.Is(kAlt, 'F')) return SwitchFullScreen();
  if (key.Is(kCtrl, 'F')) ShowPage("FONT");
  if (key.code == pauseKey) return SwitchPause("Pause via Pause/Break Key");
  predictions.LastPredictionsTime = platform::SecondsOfDay();  // the periodic prediction waits while keys are pressed
  if (TestKeys(key)) return;
  // Before FromAlternateInput, so the Ctrl with the up arrow that it makes from Ctrl+F11 slews the
  // page and does not shift the text of the full screen.
  if (settings.UseOpenGLFull && TuneFullScreen(key)) return;
  if (key.Is(kCtrl, 'S') || key.Is(kCtrl + kAlt, 'Q')) return SwitchComputerOff();
  // A second press of the same key on PERF confirms.
  if (side.CurrentPage != "PERF" || key.code != f6) side.ApprConfirmPending = false;
  if (settings.AltKeyIn) key = FromAlternateInput(key);
  if (key.Is(kAlt, 'A')) SetData.AutoTuneNavs = SetData.AutoTuneNavs == 0;
  const bool plain = key.modifiers == kNoModifier || key.modifiers == kShift;
  // ScratchKey has a value for every letter, so it can be read without a check. Letters end here,
  // before the exchange for the cockpit encoder and before ReturnFocus.
  if (plain && key.Letter()) return lett_Click(*ScratchKey(key.code));
  // The slash of the keypad is a slash whatever the settings that exchange slash and minus say;
  // ScratchKey does not know this code.
  if (key.code == padSlash) return lett_Click(kKeySlash);
  if (ChangeScreen(key)) return;
  if (settings.CfiSupport) {
    // From here on the steps see the exchanged key. The keypad digits now mean pages, while the
    // digits of the main row still type.
    key = FromCockpitEncoder(key);
    if (ObeyEncoderCommand(key)) return;
  }
  ReturnFocus();
  // Judged by the exchanged key: an escape from the encoder is a CLR by now and leaves the answer
  // alone.
  if (!ScratchKey(key.code)) DropAnswer();
  if (ChangeWindow(key) || PressArrowOrExec(key)) return;
  PressFunctionKey(key);
  PressUserKeys(key.code);
  PressCharacterKey(key);
  platform::RunPending();  // not before: a key that waits would be typed ahead of this one
}

}  // namespace

void Form_KeyDown(int code, int modifiers) {
  // Dispatch returns early in many places; showing the scratchpad out here covers all of them.
  Dispatch({code, modifiers});
  ShowScratchpad();  // at once, not only with the next background cycle
}
