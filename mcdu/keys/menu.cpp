// MCDU MENU and the pages of the unit's own system level.
#include <utility>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/side.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/state.h"
#include "mcdu/panel/state.h"
#include "platform/clock.h"
#include "platform/loop.h"
#include "platform/process.h"

namespace {

constexpr int16_t kSelected = 1, kRequested = 2;
constexpr int kFmgc = 1, kAcars = 2;

void Select(int system) {
  const auto i = static_cast<size_t>(system);
  // A second press on the FMGC while it answers does not start its time again.
  if (system != kFmgc || keys.MenuState[i] == 0) keys.MenuSelTime[i] = platform::SecondsOfDay();
  keys.MenuState[i] = kSelected;
}

void SystemKey(int system) {
  const auto i = static_cast<size_t>(system);
  const bool selected = keys.MenuState[i] == kSelected;
  if (system == kFmgc && selected && keys.MenuSelTime[i] == 0) return ShowPage("DATA");
  if (system == kAcars && selected) return ShowPage("DLINK");
  Select(system);
}

void UnlockedKey(int key) {
  switch (key) {
    case L5:
      return ShowPage("CMSPAGE1");
    case L6:
      return ShowPage("CMD");
    case R2:
      return ShowPage("POS");
    case R3:
      return ShowPage("SIMSET");
    case R4:
      return ShowPage("SETTING");
    case R5:
      return ShowPage("MAINT");
    case R6:
      return ShowPage("DISPLAY");
  }
}

void LockedKey(int key) {
  switch (key) {
    case L5:
      keys.MenuState = {};
      keys.MenuSelTime = {};
      break;
    case R2:
    case R3:
    case R4:
      keys.MenuState[static_cast<size_t>(key - R2 + kAcars)] = kRequested;
      break;
    case R6:
      if (!panel.ReturnPage.empty()) ShowPage(panel.ReturnPage);
      break;
  }
}

// A hexadecimal number; false: it has more than 32 bits.
bool ReadHex(const std::string& digits, double& value) {
  constexpr size_t mostDigits = 8;
  value = Val("&h" + digits);
  return digits.size() <= mostDigits;
}

// Writes the number of the entry, decimal or hexadecimal behind "0X", to the offset chosen. false: it does not fit the
// width chosen.
bool WriteValue(const std::string& entry) {
  if (keys.IpcSize == 0) return true;
  double value = Val(entry);
  if (entry.size() > 2 && entry.starts_with("0X")) {
    if (!ReadHex(entry.substr(2), value)) return false;
    // The highest bit stands for the sign: 0XFFFF fills a word.
    const double values = keys.IpcSize == 4 ? 0x1p32 : 0x1p16;
    if (value >= values / 2 && value < values) value -= values;
  }
  int32_t whole = 0;
  int16_t word = 0;
  if (!Assign(whole, value) || (keys.IpcSize != 4 && !Assign(word, value))) return false;
  if (keys.IpcSize == 1) fsWriteB(keys.IpcOffset, static_cast<uint8_t>(word & 0xFF));
  if (keys.IpcSize == 2) fsWriteI(keys.IpcOffset, word);
  if (keys.IpcSize == 4) fsWriteL(keys.IpcOffset, whole);
  return true;
}

void SwitchOff() {
  WriteLog("power off");
  platform::PowerOff();
}

// Tells the simulator's computers to shut down; the word is sent three times, since one of them may be busy.
void SwitchAllOff() {
  const auto send = [] {
    fsWriteI(0x3320, static_cast<int16_t>(0xABCD));
    fsRequest();
  };
  SaveSettings();
  fsInitialize(0.0);
  fsInitialize(1.0);
  Sleep(1);
  send();
  send();
  Sleep(1);
  send();
  Sleep(1);
  fsInitialize(0.0);
  Sleep(6);
  SwitchOff();
  Sleep(4);
  ExitProgram();
}

}  // namespace

bool MenuKeys(int key) {
  if (key >= L1 && key <= L4) {
    SystemKey(key);
  } else if (key == R1) {
    ShowPage("IDENT");
  } else if (panel.MenuUnlocked) {
    UnlockedKey(key);
  } else {
    LockedKey(key);
  }
  return true;
}

bool IpcKeys(int key) {
  switch (key) {
    case L1: {
      double offset = 0;
      const bool fits = ReadHex(side.ScratchText, offset) && Assign(keys.IpcOffset, offset);
      side.ScratchText = fits ? "" : "NOT ALLOWED";
      break;
    }
    case L2:
    case L3:
    case L4:
      keys.IpcSize = static_cast<int16_t>(1 << (key - L2));
      break;
    case R2: {
      const std::string entry = std::exchange(side.ScratchText, "");
      platform::RunPending();
      if (!WriteValue(entry)) side.ScratchText = "NOT ALLOWED";
      break;
    }
    case L6:
      ShowPage("MENU");
      break;
  }
  return true;
}

bool ExitKeys(int key) {
  if (key == L1) {
    SaveSettings();
    ExitProgram();
  } else if (key == L4) {
    SaveSettings();
    SwitchOff();
  } else if (key == R5) {
    SwitchAllOff();
  }
  return true;
}

bool NoKeys(int) {
  return true;
}
