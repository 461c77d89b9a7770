#include "mcdu/panel/page_keys.h"

#include <cmath>

#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/plan_edits.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/macros.h"
#include "mcdu/panel/state.h"
#include "mcdu/predictions/state.h"
#include "platform/clock.h"
#include "platform/loop.h"
#include "platform/text.h"
#include "platform/trust.h"

namespace {

constexpr double kLowHeight = 300;     // ft; below it PERF opens at TAKE OFF
constexpr float kMenuLockedTime = 30;  // s after start in which MCDU MENU leads nowhere else

void BlankScreen() {
  Display("[clr][end]");
}

void BackToPrimaryPlan() {
  if (side.ShowSecondary) ReSetSecondary();
  side.ShowSecondary = false;
}

// Row of the active leg in the list that LEGS shows; 0: none.
int ActiveRow() {
  const Text<8>& ident = flightplan.FlightLegs[SetData.ActiveLeg].Ident;
  for (int row = 1; row <= pages.PlanLegs.Last() && row <= flightplan.FlightLegs.Last(); ++row)
    if (pages.PlanLegs[row].Ident == ident) return row;
  return 0;
}

// MCDU MENU on the MENU page opens the system entries first and then leads on. true: it has led on.
bool LeadsOn() {
  const bool started = std::abs(platform::SecondsOfDay() - lifecycle.LoadTime) > kMenuLockedTime;
  if (lifecycle.MenuLocked) {
    const std::string& entry = side.ScratchText;
    if (entry.find(' ') != std::string::npos ||
        !platform::CheckPassword(platform::Upper(entry), lifecycle.MenuLockPassword)) {
      panel.MenuUnlocked = false;
      return false;
    }
  }
  if (started && panel.MenuUnlocked) {
    ShowPage("SIMSET");
    if (lifecycle.MenuLocked) panel.MenuUnlocked = false;
    return true;
  }
  if (started) panel.MenuUnlocked = true;
  if (lifecycle.MenuLocked) side.ScratchText.clear();
  return false;
}

}  // namespace

void ShowAfresh(const std::string& page) {
  ShowPage("CLEAR");
  ShowPage(page);
}

void keyRADNAV_Click() {
  ShowPage("FREQ");
}

void keyATCCOMM_Click() {
  ShowPage("DLINK");
}

void keyDATA_Click() {
  panel.ReturnPage = "DATA";
  flightplan.RouteLoading = false;
  ShowPage("DATA");
}

void keyFUELPRED_Click() {
  BlankScreen();
  side.ScratchText.clear();
  ShowPage("PRED");
}

void keySECFPLN_Click() {
  BackToPrimaryPlan();
  ShowPage("SINDEX");
}

void keyPROG_Click() {
  if (side.ShowSecondary) ReSetSecondary();
  ShowAfresh("PROG");
}

void keyPERF_Click() {
  BackToPrimaryPlan();
  panel.ReturnPage = "PERF";
  side.PerfPage = guidance.AcRadarAlt < kLowHeight ? int16_t{1} : static_cast<int16_t>(guidance.FlightPhase + 1);
  BlankScreen();
  ShowPage("PERF");
}

void keyINIT_Click() {
  if (side.ShowSecondary) side.CurrentPage = "INITS";  // not INIT: the key leads to INIT and not on to PRESET
  BackToPrimaryPlan();
  panel.ReturnPage = "INIT";
  if (!lifecycle.InitBAlways && !guidance.OnGround) {
    side.ScratchText = "NOT ALLOWED";
    return;
  }
  if (side.CurrentPage == "INIT") return ShowPage("PRESET");
  BlankScreen();
  ShowPage("INIT");
}

void keyDIR_Click() {
  platform::RunPending();
  BackToPrimaryPlan();
  side.LegsScroll = 0;
  if (guidance.OnGround) {
    side.ScratchText = "NOT ALLOWED";
    return;
  }
  MacroRecord("DIRTO");
  panel.DirToMode = true;
  BlankScreen();
  ShowPage("DIRTO");
}

void keyLEGS_Click() {
  if (side.CurrentPage == "DIRTO" && ifexec()) EraseDirectTo();
  panel.ReturnPage = "LEGS";
  BackToPrimaryPlan();
  panel.DirToMode = false;
  side.LegsScroll = 0;
  if (side.CurrentPage == "LEGS") {
    ShowPage("LEGS");
    return keyEXEC_Click();
  }
  BlankScreen();
  side.CurrentPage = "LEGS";
  ShowPage("LEGS");
  const int row = ActiveRow();
  if (row != 0 && row == pages.PlanLegs.Last()) side.LegsScroll = -1;
  keyEXEC_Click();
}

void keyAIRPORT_Click() {
  if (side.CurrentPage != "LEGS") return;
  const auto end = static_cast<int16_t>(flightplan.FlightLegs.Last() + predictions.PublishedPseudoLegs.Last() - 5);
  side.LegsScroll = side.LegsScroll == end ? int16_t{0} : end;
  ShowPage("LEGS");
}

void keyMENU_Click() {
  if (side.CurrentPage == "SIMSET") {
    panel.MenuUnlocked = false;
    return ShowPage("MENU");
  }
  const bool onMenu = side.CurrentPage == "MENU";
  if (!onMenu) panel.MenuUnlocked = false;
  panel.ReturnPage = side.CurrentPage;
  if (onMenu && LeadsOn()) return;
  if (lifecycle.KeyLayout == "DI") {
    ShowAfresh("LEGS");
  } else {
    ShowPage("MENU");
  }
}
