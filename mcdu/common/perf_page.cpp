/*
 * Decides which PERF page a side shows and what it may offer, from the side's stored choice and
 * the shared aircraft and flight data. ApproachOffered builds on PhaseActive, and for a go-around
 * adds the lever and level-off tests.
 */
#include "mcdu/common/perf_page.h"

#include <cmath>

#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// Some missed approaches end below the acceleration altitude, and some climb there in steps. Where the unit does not
// want the aircraft level, the pilot does.
bool LevelAfterGoAround() {
  constexpr double kAtAltitude = 100, kLevel = 300, kWellAbove = 1000;  // ft, ft/min, ft above the ground
  if (std::abs(aircraft.AcVS) >= kLevel) return false;
  // CmdAlt counts in tens of feet: 300 stands for 3000 ft. Away from that altitude, level flight
  // counts only when more than 1000 ft above the ground.
  if (std::abs(aircraft.AcAlt - flight.CmdAlt * 10) >= kAtAltitude) return aircraft.AcRadarAlt > kWellAbove;
  const List<LegRec>& legs = plan.FlightLegs;
  for (int i = SetData.ActiveLeg; i <= legs.Last(); ++i) {
    // A constraint of -4000 at 3000 ft gives 4000 > 3100: a climb is still ahead.
    if (-legs[i].AltCstr > aircraft.AcAlt + kAtAltitude) return false;
  }
  return true;
}

}  // namespace

void ChoosePerfPage(PerfPage page) {
  side.PerfPage = static_cast<int16_t>(page);
}

PerfPage ShownPerfPage() {
  const auto chosen = static_cast<PerfPage>(side.PerfPage);
  // TAKE OFF is 1, so a stored 0 or 1 goes on to the height test.
  if (chosen > PerfPage::takeOff) return chosen;
  return CduData.AccAlt != 0 && aircraft.AcRadarAlt > CduData.AccAlt ? PerfPage::climb : PerfPage::takeOff;
}

bool AboveAcceleration(double elevation) {
  return aircraft.AcAlt > elevation + CduData.AccAlt;
}

bool PhaseActive(PerfPage page) {
  constexpr double kRolling = 20;  // kt
  if (page == PerfPage::takeOff) return aircraft.AcIAS > kRolling;
  if (page == PerfPage::climb && !AboveAcceleration(SetData.OrigElevation)) return false;
  // A page number is one above its phase: climb, 2, matches FlightPhase 1.
  return flight.FlightPhase == static_cast<int>(page) - 1;
}

bool ApproachOffered(PerfPage page) {
  if (page == PerfPage::takeOff || page == PerfPage::approach || !PhaseActive(page)) return false;
  if (page != PerfPage::goAround) return true;
  return !GoAroundThrust() && (AboveAcceleration(SetData.DestElevation) || LevelAfterGoAround());
}

bool GoAroundThrust() {
  constexpr int kMctDetent = 5;
  return aircraft.ThrustLeverPos >= kMctDetent;
}
