// The maintenance index, the built-in tests, and the pages that set the unit up among the cockpit's computers.
#include <array>
#include <string>

#include "mcdu/common/files/file_names.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/text.h"

namespace {

void SetMainWindow(platform::State state) {
  if (labels.MainFields) labels.MainFields->Window.WindowState(state);
}

// Turns the simulator's autopilot on and off and winds its heading up, for the user to watch there.
void TestAutopilotLink() {
  constexpr int kRounds = 10;
  SetMainWindow(platform::State::minimised);
  for (int round = 1; round <= kRounds; ++round) {
    setAPHdg(2.0 * round);
    Sleep(1);
    setAPMaster(1.0);
    Sleep(1);
    setAPMaster(0.0);
  }
  SetMainWindow(platform::State::normal);
}

// A hexadecimal number; false: it has more than 32 bits.
bool ReadHex(const std::string& digits, double& value) {
  constexpr size_t kMostDigits = 8;
  value = Val("&h" + digits);
  return digits.size() <= kMostDigits;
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

// The data cycle looks the simulator's folder up again and then publishes the data folder, or makes one there.
void UseDataDir(bool configured) {
  session.UseConfiguredDataDir = configured;
  settings.DisableAutoNetDir = false;
  session.SimFolder.clear();
}

std::string NetdirBelow(const std::string& folder) {
  return platform::Lower(folder + "\\Netdir\\");
}

// The current folder as other computers reach it, through this computer's share of its drive.
std::string FolderOnNetwork() {
  std::string folder = platform::CurrentFolder();
  if (folder.size() > 2 && folder[1] == ':') folder.erase(0, 3);
  return "\\\\" + session.ComputerName + "\\C\\" + folder;
}

// What this page has put into "mcdu.ini" gives way to the next choice. A folder that the user has named there stays,
// for USE CDU.INI NETDIR and the next start.
void DropLastChoice() {
  for (const std::string& own :
       {NetdirBelow(platform::CurrentFolder()), NetdirBelow(FolderOnNetwork()), session.FsPath + kAutomaticNetDir})
    if (platform::Same(settings.NetDir, own)) settings.NetDir.clear();
}

void ShareFolder(const std::string& folder) {
  settings.DataDir = NetdirBelow(folder);
  checknetdir(settings.DataDir);
  DropLastChoice();
  if (settings.NetDir.empty()) settings.NetDir = settings.DataDir;
  UseDataDir(true);
}

}  // namespace

bool MaintKeys(int key) {
  static constexpr std::array<const char*, 13> kLeadsTo{"",     "FLAPS", "N1",    "AT",     "AP",      "EFISL", "EFISL",
                                                        "KEYS", "FULL",  "GATES", "NETDIR", "MONITOR", "IPC"};
  constexpr int16_t kCaptain = 0, kFirstOfficer = 100;
  if (!IsLineKey(key)) return false;
  if (key == L5) pages.EfisCommandBase = kCaptain;
  if (key == L6) pages.EfisCommandBase = kFirstOfficer;
  ShowPage(kLeadsTo[static_cast<size_t>(key)]);
  return true;
}

bool FmcsKeys(int key) {
  if (key == L2) ShowPage("CDUTEST");
  if (key == R3) ShowPage("PERFFCT");
  if (key == L6) ShowPage("INDEX");
  return (key >= L1 && key <= L6) || key == R3 || key == R4;
}

bool CduTestKeys(int key) {
  if (key == L1) TestAutopilotLink();
  if (key == L6) ShowPage("FMCS");
  return true;
}

bool PerfFactorKeys(int key) {
  if (key == L6) ShowPage("INDEX");
  return IsLineKey(key);
}

bool GatesKeys(int key) {
  if (key >= L1 && key <= L6 && aircraft.LinkActive) {
    fsWriteB(offset::kThrustLever, static_cast<uint8_t>(7 - key));
    fsRequest();
  }
  ShowPage("GATES");
  return true;
}

bool NoKeys(int) {
  return true;
}

bool IpcKeys(int key) {
  switch (key) {
    case L1: {
      double offset = 0;
      const bool fits = ReadHex(side.ScratchText, offset) && Assign(pages.IpcOffset, offset);
      fits ? side.ScratchText.clear() : Refuse();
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

bool NetdirKeys(int key) {
  switch (key) {
    case L1:
      if (!settings.NetDir.empty()) settings.DataDir = settings.NetDir;
      UseDataDir(true);
      return true;
    case L3:
      ShareFolder(FolderOnNetwork());
      return true;
    case L4:
      ShareFolder(platform::CurrentFolder());
      return true;
    case R2:
      DropLastChoice();
      UseDataDir(false);
      return true;
    case L6:
      ShowPage("MAINT");
      return true;
  }
  return false;
}
