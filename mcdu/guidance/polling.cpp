#include "mcdu/guidance/polling.h"

#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/state.h"

void Polling::ReadData() {
  if (panel.ShowActivity) ShowLamp(Lamp::PosIng, true);
  const bool wasActive = guidance.LinkActive;
  link.Exchange();
  // Much of the aircraft is only asked for in the first cycle and arrives with the next one.
  complete = guidance.LinkActive && wasActive;
  if (guidance.LinkActive) FollowAircraft();
  getFSPath();
  if (complete) WithOwnPlan([this] { radios.Tune(); });
  refresh.Run(link.words.check);
  if (pages.TvrkActive && side.PlanViewStep == 0) side.PlanViewStep = SetData.ActiveLeg;
  RunGuidance();  // the secondary plan is only tidied
  if (flightplan.SecondaryShown) WithOwnPlan(RunGuidance);
  ShowLamp(Lamp::PosIng, false);
}

void Polling::FollowAircraft() {
  if (!guidance.OnGround) {
    keys.MenuState[1] = 1;
    pages.IrsAligned = true;
  }
  FindAdf2Station();
  if (complete) {
    const auto keepFlightData = [this] {
      SetData.SimViaMcp = link.words.familyAutopilot;
      SetData.GrossWeight = GrossWeight();
    };
    keepFlightData();  // the plan on the pages has its own copy
    WithOwnPlan([&] {
      keepFlightData();
      reactions.Run();
    });
  }
  commands.Obey(link.words);
  ServeRemoteUnit();
}

void Polling::FindAdf2Station() {
  if (guidance.Adf2FreqTenths == adf2Frequency) return;
  adf2Frequency = guidance.Adf2FreqTenths;
  // Not into the list of the pilot's own lookups.
  const List<NavaidRec> found = SearchNavs("", 1, "NDB", adf2Frequency / 10, guidance.AcLat, guidance.AcLon);
  guidance.Adf2Ident = found.Empty() ? "" : found[1].Ident.Str();
}
