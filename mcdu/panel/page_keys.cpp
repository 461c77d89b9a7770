/*
 * Carries out the keys that open a page. Most handlers call BackToPrimaryPlan before showing
 * anything, then set where a return leads and any state of the page, and show the page after that,
 * so that it is built from the new values. A second press of some keys goes further: INIT leads on
 * to PRESET, and MENU leads to SIMSET by way of LeadsOn. keyLEGS_Click also presses EXEC in
 * passing through ConfirmOwnModification.
 */
#include "mcdu/panel/page_keys.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/panel/modMacro.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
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

// MCDU MENU on the MENU page opens the system entries first and then leads on. true: it has led on.
bool LeadsOn() {
  const bool started = std::abs(platform::SecondsOfDay() - session.LoadTime) > kMenuLockedTime;
  if (settings.MenuLocked) {
    const std::string& entry = side.ScratchText;
    if (entry.find(' ') != std::string::npos ||
        !platform::CheckPassword(platform::Upper(entry), settings.MenuLockPassword)) {
      screen.MenuUnlocked = false;
      return false;
    }
    side.ScratchText.clear();  // or the next one at the unit could read it and go on with it
  }
  if (started && screen.MenuUnlocked) {
    ShowPage("SIMSET");
    if (settings.MenuLocked) screen.MenuUnlocked = false;
    return true;
  }
  if (started) screen.MenuUnlocked = true;
  return false;
}

}  // namespace

void ShowAfresh(const std::string& page) {
  ShowPage("CLEAR");
  ShowPage(page);
}

// With nothing pending on either side EXEC is pressed too; only a change pending on the other side
// alone holds it back.
void ConfirmOwnModification() {
  if (side.ExecPending || !otherSide.ExecPending) keyEXEC_Click();
}

void keyRADNAV_Click() {
  BackToPrimaryPlan();
  ShowPage("FREQ");
}

void keyATCCOMM_Click() {
  ShowPage("DLINK");
}

void keyDATA_Click() {
  BackToPrimaryPlan();
  side.ReturnPage = "DATA";
  plan.RouteLoading = false;
  ShowPage("DATA");
}

void keyFUELPRED_Click() {
  BackToPrimaryPlan();
  BlankScreen();
  side.ScratchText.clear();
  ShowPage("PRED");
}

void keySECFPLN_Click() {
  BackToPrimaryPlan();
  ShowPage("SINDEX");
}

void keyPROG_Click() {
  BackToPrimaryPlan();
  ShowAfresh("PROG");
}

void keyPERF_Click() {
  BackToPrimaryPlan();
  side.ReturnPage = "PERF";
  // Below 300 ft this is page 1; from there up, phase 2 for example opens page 3.
  side.PerfPage = aircraft.AcRadarAlt < kLowHeight ? int16_t{1} : static_cast<int16_t>(flight.FlightPhase + 1);
  BlankScreen();
  ShowPage("PERF");
}

void keyINIT_Click() {
  if (side.ShowSecondary) side.CurrentPage = "INITS";  // not INIT: the key leads to INIT and not on to PRESET
  BackToPrimaryPlan();
  side.ReturnPage = "INIT";
  if (!settings.InitBAlways && !aircraft.OnGround) {
    Refuse();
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
  if (aircraft.OnGround) {
    Refuse();
    return;
  }
  // A direct-to starts from the confirmed plan. One that is being prepared goes on.
  if (!plan.DirectToWaits) plan.DirToLeg = {};
  if (side.ExecPending && !plan.DirectToWaits) {
    exec(Exec::confirm);
    predictions.PredictionsDue = true;
  }
  // Comes after the refusal on the ground, so a refused press does not enter the macro.
  MacroRecord("DIRTO");
  side.DirToMode = true;
  BlankScreen();
  ShowPage("DIRTO");
}

void keyLEGS_Click() {
  // Has to come first: later the page is no longer DIRTO, and ConfirmOwnModification would confirm
  // the pending direct-to instead of dropping it.
  if (side.CurrentPage == "DIRTO" && side.ExecPending) EraseDirectTo();
  side.ReturnPage = "LEGS";
  BackToPrimaryPlan();
  side.DirToMode = false;
  side.LegsScroll = 0;
  if (side.CurrentPage == "LEGS") {
    ShowPage("LEGS");
    return ConfirmOwnModification();
  }
  BlankScreen();
  side.CurrentPage = "LEGS";
  ShowPage("LEGS");
  ConfirmOwnModification();
}

void keyHOLD_Click() {
  HoldRec& hold = flight.HoldData;
  if (hold.HoldKeyToggle) {
    hold.HoldKeyToggle = false;
    return ShowAfresh("LEGS");
  }
  BackToPrimaryPlan();  // the pattern is that plan's
  const List<LegRec>& legs = plan.FlightLegs;
  // A hold already in the plan opens the HOLD page. Without one, LEGS is shown and HoldKeyToggle
  // set, so that the next press only resets it and shows LEGS again.
  if (std::any_of(legs.begin(), legs.end(), [](const LegRec& leg) { return leg.Code & kLegHold; })) {
    hold.Armed = -1;
    return ShowAfresh("HOLD");
  }
  hold.Active = false;
  hold.Armed = 0;
  hold.Entry = "";
  hold.HoldKeyToggle = true;
  ShowAfresh("LEGS");
}

void keyAIRPORT_Click() {
  if (side.CurrentPage != "LEGS") return;
  const int pseudoWaypoints = plan.SecondaryShown ? 0 : predictions.PublishedPseudoLegs.Last();
  const auto end = static_cast<int16_t>(plan.FlightLegs.Last() + pseudoWaypoints - 5);
  // Goes to and fro between the end and the top: with 20 legs and 3 pseudo waypoints, 20 + 3 - 5 =
  // 18, and the next press gives 0.
  side.LegsScroll = side.LegsScroll == end ? int16_t{0} : end;
  ShowPage("LEGS");
}

void keyMENU_Click() {
  BackToPrimaryPlan();
  if (side.CurrentPage == "SIMSET") {
    screen.MenuUnlocked = false;
    return ShowPage("MENU");
  }
  const bool onMenu = side.CurrentPage == "MENU";
  // Coming from another page starts the two presses of LeadsOn over.
  if (!onMenu) screen.MenuUnlocked = false;
  side.ReturnPage = side.CurrentPage;
  if (onMenu && LeadsOn()) return;
  if (settings.KeyLayout == "DI") {
    ShowAfresh("LEGS");
  } else {
    ShowPage("MENU");
  }
}
