// Index, messages, network folder and simulator switches.
#include <array>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/sim_io.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/pages/builders.h"
#include "mcdu/panel/messages.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/text.h"

namespace {

// The data cycle looks the simulator's folder up again and then publishes the data folder, or makes one there.
void UseDataDir(bool configured) {
  session.UseConfiguredDataDir = configured;
  settings.DisableAutoNetDir = false;
  session.SimFolder.clear();
}

// Stores the new folder in lower case and hands it to checknetdir() before UseDataDir() marks it
// as the configured one.
void ShareFolder(const std::string& folder) {
  settings.DataDir = platform::Lower(folder + "\\Netdir\\");
  checknetdir(settings.DataDir);
  UseDataDir(true);
}

// The current folder as other computers reach it, through this computer's share of its drive.
std::string FolderOnNetwork() {
  std::string folder = platform::CurrentFolder();
  // Cuts the drive letter, colon and backslash, so "C:\sim" becomes "sim"; a path without a drive
  // stays whole.
  if (folder.size() > 2 && folder[1] == ':') folder.erase(0, 3);
  return "\\\\" + session.ComputerName + "\\C\\" + folder;
}

}  // namespace

bool IndexKeys(int key) {
  // Indexed by key number; place 0 is a filler because L1 is 1. R1 (7) thus leads to NAVDATA and
  // R6 (12) to MAINT.
  static constexpr std::array<const char*, 13> leadsTo{
      "", "IDENT", "POS", "PERF", "TAKEOFF", "APPR", "OFFSET", "NAVDATA", "MESSAGE", "ALTERN", "N1", "MENU", "MAINT"};
  if (key < L1 || key > R6) return false;
  if (key == R2) side.MessagePage = 1;
  ShowPage(leadsTo[static_cast<size_t>(key)]);
  return true;
}

bool MessageKeys(int key) {
  if (key >= R1 && key <= R5) {
    // Pages and entries both count from 1: R1 on page 1 is entry 1, and on page 2 it is the first
    // entry after kMessagesOnPage.
    const int entry = (side.MessagePage - 1) * kMessagesOnPage + key - R1 + 1;
    // A key beside an empty line finds no entry and clears nothing; the page is shown again all
    // the same.
    if (screen.MsgQueue.Has(entry)) ClearMsg(screen.MsgQueue[entry].Number);
    ShowPage("MESSAGE");
  } else if (key == L6) {
    ShowPage("INDEX");
  }
  return true;
}

bool OffsetKeys(int key) {
  if (key == L6) ShowPage("INDEX");
  return true;
}

bool GatesKeys(int key) {
  if (key >= L1 && key <= L6 && aircraft.LinkActive) {
    // Counts down from the top key: L1 writes 6, L6 writes 1.
    fsWriteB(offset::kThrustLever, static_cast<uint8_t>(7 - key));
    fsRequest();
  }
  ShowPage("GATES");
  return true;
}

// L1 and R2 only choose whether the configured folder is used; L3 and L4 also replace it, with the
// network path or the local path of the current folder.
bool NetdirKeys(int key) {
  switch (key) {
    case L1:
      UseDataDir(true);
      return true;
    case L3:
      ShareFolder(FolderOnNetwork());
      return true;
    case L4:
      ShareFolder(platform::CurrentFolder());
      return true;
    case R2:
      UseDataDir(false);
      return true;
    case L6:
      ShowPage("MAINT");
      return true;
  }
  return false;
}

bool SimIoKeys(int key) {
  // Gives the switch for each key, 0 for none: L1 and L2 are 1 and 2, R1 is 3, R4 is 5 and R5 is
  // 4.
  static constexpr std::array<size_t, 13> switchOf{0, 1, 2, 0, 0, 0, 0, 3, 0, 0, 5, 4, 0};
  if (key == L6) {
    ShowPage("MENU");
    return true;
  }
  // The range is tested before the lookup, since a handler can also get 0, 13 or a macro's number.
  const size_t number = key >= L1 && key <= R6 ? switchOf[static_cast<size_t>(key)] : 0;
  if (number == 0) return false;
  SetData.SimIoSwitches[number] = !SetData.SimIoSwitches[number];
  SimIoExec();
  ShowPage("SIMIO");
  return true;
}

bool SimRateKeys(int key) {
  if (key >= L1 && key <= L4) {
    // Each key down doubles the value: 256 at L1, 512, 1024, then 2048 at L4.
    WriteOffsetI(offset::kSimRate, 256 << (key - L1));
    return true;
  }
  if (key != L6) return false;
  ShowPage("PUSHB");
  return true;
}

bool CommandKeys(int key) {
  // On false, bl_Click() refuses the key.
  if (key != L6) return false;
  ShowPage("MENU");
  return true;
}
