#include "mcdu/guidance/cycle/polling.h"

#include <utility>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/guidance/resumption.h"
#include "mcdu/guidance/state.h"
#include "mcdu/routes/preset_list.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

void Polling::ReadData() {
  if (screen.ShowActivity) ShowLamp(Lamp::PosIng, true);
  const bool wasActive = aircraft.LinkActive;
  link.Exchange();
  // Much of the aircraft is only asked for in the first cycle and arrives with the next one.
  const bool wasComplete = std::exchange(complete, aircraft.LinkActive && wasActive);
  if (complete && !wasComplete) {
    WithOwnPlan(ResumeFlight);
    predictions.PredictionsDue = true;  // those made meanwhile knew neither the aircraft's place nor its fuel
  }
  if (complete) PlacePreset();
  if (aircraft.LinkActive) FollowAircraft();
  getFSPath();
  ListPresets(false);
  if (complete) WithOwnPlan([this] { tuning.Tune(); });
  refresh.Run(link.words.check);
  if (screen.TvrkActive && side.PlanViewStep == 0) side.PlanViewStep = SetData.ActiveLeg;
  UpdateGuidance();  // the secondary plan is only tidied
  if (plan.SecondaryShown) WithOwnPlan(UpdateGuidance);
  ShowLamp(Lamp::PosIng, false);
}

void Polling::FollowAircraft() {
  if (!aircraft.OnGround) {
    screen.MenuState[1] = 1;
    flight.IrsAligned = true;
  }
  FindAdf2Station();
  if (complete) {
    guidance.Memory.LastLat = aircraft.AcLat;
    guidance.Memory.LastLon = aircraft.AcLon;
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
  if (radios.Adf2FreqTenths == adf2Frequency) return;
  adf2Frequency = radios.Adf2FreqTenths;
  // Not into the list of the pilot's own lookups.
  const List<NavaidRec> found = SearchNavs("", 1, "NDB", adf2Frequency / 10, aircraft.AcLat, aircraft.AcLon);
  radios.Adf2Ident = found.Empty() ? "" : found[1].Ident.Str();
}
