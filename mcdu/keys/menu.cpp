// MCDU MENU and the pages of the unit's own system level.
#include <utility>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "platform/clock.h"
#include "platform/loop.h"
#include "platform/process.h"

namespace {

constexpr int16_t kSelected = 1, kRequested = 2;
constexpr int kFmgc = 1, kAcars = 2;

void Select(int system) {
  const auto i = static_cast<size_t>(system);
  // A second press on the FMGC while it answers does not start its time again.
  if (system != kFmgc || screen.MenuState[i] == 0) screen.MenuSelTime[i] = platform::SecondsOfDay();
  screen.MenuState[i] = kSelected;
}

void SystemKey(int system) {
  const auto i = static_cast<size_t>(system);
  const bool selected = screen.MenuState[i] == kSelected;
  if (system == kFmgc && selected && screen.MenuSelTime[i] == 0) return ShowPage("DATA");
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
      screen.MenuState = {};
      screen.MenuSelTime = {};
      break;
    case R2:
    case R3:
    case R4:
      screen.MenuState[static_cast<size_t>(key - R2 + kAcars)] = kRequested;
      break;
    case R6:
      if (!screen.ReturnPage.empty()) ShowPage(screen.ReturnPage);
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
  if (pages.IpcSize == 0) return true;
  double value = Val(entry);
  if (entry.size() > 2 && entry.starts_with("0X")) {
    if (!ReadHex(entry.substr(2), value)) return false;
    // The highest bit stands for the sign: 0XFFFF fills a word.
    const double values = pages.IpcSize == 4 ? 0x1p32 : 0x1p16;
    if (value >= values / 2 && value < values) value -= values;
  }
  int32_t whole = 0;
  int16_t word = 0;
  if (!Assign(whole, value) || (pages.IpcSize != 4 && !Assign(word, value))) return false;
  if (pages.IpcSize == 1) fsWriteB(pages.IpcOffset, static_cast<uint8_t>(word & 0xFF));
  if (pages.IpcSize == 2) fsWriteI(pages.IpcOffset, word);
  if (pages.IpcSize == 4) fsWriteL(pages.IpcOffset, whole);
  return true;
}

void SwitchOff() {
  WriteLog("power off");
  platform::PowerOff();
}

// Tells the simulator's computers to shut down; the word is sent three times, since one of them may be busy.
void SwitchAllOff() {
  const auto send = [] {
    fsWriteI(offset::kShutDown, static_cast<int16_t>(0xABCD));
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
  } else if (screen.MenuUnlocked) {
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
      const bool fits = ReadHex(side.ScratchText, offset) && Assign(pages.IpcOffset, offset);
      side.ScratchText = fits ? "" : kNotAllowed;
      break;
    }
    case L2:
    case L3:
    case L4:
      pages.IpcSize = static_cast<int16_t>(1 << (key - L2));
      break;
    case R2: {
      const std::string entry = TakeEntry();
      platform::RunPending();
      if (!WriteValue(entry)) Refuse();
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
