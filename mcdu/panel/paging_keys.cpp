/*
 * Turns and scrolls the page that is showing. The key handlers pick a branch by side.CurrentPage,
 * change the counter or view flag that belongs to that page, and mostly show the page again at
 * once, on an emptied screen where ShowAfresh is used. The slew keys go through Slew, which
 * applies the direction setting. A page without a branch ignores the key. Some counters go round
 * at their ends, by limits worked out from the lists of the moment.
 */
#include <algorithm>
#include <cmath>

#include "mcdu/common/paging.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/name_list.h"
#include "mcdu/panel/modMacro.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/panel/scratchpad.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kEnginesStopped = 40;  // % N2; below it INIT B opens
constexpr int kRouteRowsOnPage = 5, kLegsOnPage = 5;

int AirwayPages() {
  return PagesFor(routes.AwyEntries.Last(), kAirwaysOnPage);
}

// Counts one page more for every 5 rows beyond the second: 2 rows give 2 pages, 6 still give 2 and
// 7 give 3. Dividing as a double lets floor round down below 2 rows as well, so an empty list
// gives 1.
int RoutePages() {
  return static_cast<int>(std::floor(1 + (plan.RouteExtra.Last() - 2.0) / kRouteRowsOnPage)) + 1;
}

bool InitBOpens() {
  return settings.InitBAlways ||
         (aircraft.EngineValues[kN2Engine1] < kEnginesStopped && aircraft.EngineValues[kN2Engine2] < kEnginesStopped);
}

void ScrollProcedures(int step) {
  side.ProcScroll = static_cast<int16_t>(std::max(side.ProcScroll + step, 0));
}

// The display product centres its plan on a leg ahead; like LEGS, it goes round.
void StepPlanView(int step) {
  // With the active leg 3 and the last 12, a step up from 12 gives 3 and a step down from 3 gives
  // 12.
  const int first = SetData.ActiveLeg, last = plan.FlightLegs.Last(), wanted = side.PlanViewStep + step;
  Assign(side.PlanViewStep, wanted > last ? first : wanted < first ? last : wanted);
}

// One step of a slew key: 1 for the up key, -1 for the down key, by the direction that the pilot has set.
void Slew(int key) {
  const int step = settings.KeyDirAlt ? -key : key;
  const std::string page = side.CurrentPage;
  // The extra step follows the drawing. With 4 procedures and a step of 1 for the down key, a
  // press at 4 draws 5 and leaves 6, and the next one draws 7.
  if (page == "SID" || page == "STAR") {
    ScrollProcedures(step);
    ShowPage(page);
    // Below the last procedure only the transitions go on; there the down key moves by two.
    if (key < 0 && side.ProcScroll > routes.ProcList.Last()) ScrollProcedures(step);
  } else if (page == "DIRTO" || page == "LEGS") {
    screen.LastDisplayTime = 0;
    side.LegsScroll = static_cast<int16_t>(side.LegsScroll + step);
    if (page == "LEGS" && screen.TvrkActive) StepPlanView(step);
    ShowPage(page);
  }
}

void PreviousLegs() {
  const int active = SetData.ActiveLeg;
  if (screen.TvrkActive) {
    StepPlanView(-1);
    // Finds the page that holds the centred leg: with active leg 3 and view 9, 6 / 5 rounds down
    // to 1, which is page 2.
    SetData.LegsPage = static_cast<int16_t>(std::floor(double(side.PlanViewStep - active) / kLegsOnPage) + 1);
    return ShowPage("LEGS");
  }
  // Going back from page 1 leads to the last one: active leg 3 and end leg 20 give 17 / 5 + 1 = 4.
  // max keeps an end before the active leg at page 1.
  if (--SetData.LegsPage < 1)
    SetData.LegsPage = static_cast<int16_t>(std::max(SetData.PlanEndLeg - active, 0) / kLegsOnPage + 1);
  ShowAfresh("LEGS");
}

}  // namespace

void keyMOVEUP_Click() {
  MacroRecord("KEYUP");
  Slew(1);
}

void keyMOVEDOWN_Click() {
  MacroRecord("KEYDOWN");
  Slew(-1);
}

void KeyEx2_Click() {
  Slew(-1);
}

void KeyEx1_Click() {
  if (AlternativeLayout()) keyNEXT_Click();
}

void keyNEXT_Click() {
  MacroRecord("KEYNEXT");
  const std::string page = side.CurrentPage;
  if (page == "FUEL" || page == "PRED" || page == "FREQ" || page == "LEGS") {
    Refuse();
  } else if (page == "INIT") {
    if (InitBOpens()) return ShowPage("INITB");
    Refuse();
  } else if (page == "INITB") {
    ShowPage("INIT");
  } else if (page == "PRINTF" || page == "AOCF") {
    ShowPage(page + "2");
  } else if (page == "PRINTF2" || page == "AOCF2") {
    ShowPage(page.substr(0, page.size() - 1));
  } else if (page == "AIRWAYS") {
    if (++side.AwyPage > AirwayPages()) side.AwyPage = 1;
    ShowPage(page);
  } else if (page == "ROUTE") {
    // Page 0 counts as page 1, so the first press goes on to 2.
    side.RoutePage = std::max<int16_t>(side.RoutePage, 1);
    if (++side.RoutePage > RoutePages()) side.RoutePage = 1;
    ShowPage(page);
  } else if (page == "CORTES") {
    ++side.CoRoutePage;
    ShowPage(page);
  } else if (page == "MODEL") {
    ++side.ModelPage;
    ShowPage(page);
  } else if (page == "LPRESET") {
    ++side.PresetPage;
    ShowPage(page);
  } else if (page == "DATA") {
    ShowAfresh("DATA2");
  } else if (page == "DATA2" || page == "DATA3") {
    ShowAfresh("DATA");
  } else if (page == "NAVSUMM") {
    ++side.NavSummPage;
    ShowAfresh(page);
  } else if (page == "MESSAGE") {
    ++side.MessagePage;
    ShowAfresh(page);
  } else if (page == "SID") {
    side.SidRwyView = !side.SidRwyView;  // the periodic refresh shows it
    side.ProcScroll = 0;
  } else if (page == "STAR") {
    side.StarApprView = !side.StarApprView;
    side.ProcScroll = 0;
    ShowAfresh(page);
  }
}

void keyPREV_Click() {
  const std::string page = side.CurrentPage;
  if (page == "AIRWAYS") {
    if (--side.AwyPage < 1) side.AwyPage = static_cast<int16_t>(AirwayPages());
    ShowPage(page);
  } else if (page == "MODEL") {
    side.ModelPage = 0;
    ShowPage(page);
  } else if (page == "LPRESET") {
    side.PresetPage = 0;
    ShowPage(page);
  } else if (page == "ROUTE") {
    // Stops at page 1, where NEXT goes round.
    side.RoutePage = std::max<int16_t>(static_cast<int16_t>(side.RoutePage - 1), 1);
    ShowPage(page);
  } else if (page == "CORTES") {
    // Counts from 0: with 3 pages, a press on 0 gives 3 - 1 = 2.
    if (--side.CoRoutePage < 0)
      side.CoRoutePage = static_cast<int16_t>(PagesFor(routes.CoRouteList.Last(), kNamesOnPage) - 1);
    ShowPage(page);
  } else if (page == "LEGS") {
    PreviousLegs();
  } else if (page == "DATA") {
    ShowAfresh("DATA2");
  } else if (page == "DATA2") {
    ShowAfresh("DATA");
  } else if (page == "NAVSUMM") {
    if (--side.NavSummPage < 0) side.NavSummPage = 1;
    ShowAfresh(page);
  } else if (page == "MESSAGE") {
    --side.MessagePage;
    ShowAfresh(page);
  } else if (page == "SID" || page == "STAR") {
    // Moves back by several rows at once; ScrollProcedures stops at 0.
    ScrollProcedures(page == "SID" ? -kSidRows : -kStarRows);
    ShowAfresh(page);
  }
}
