#include "mcdu/guidance/resumption.h"

#include <string>
#include <utility>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/stored.h"

namespace {

std::optional<FlightProgress> waiting;
std::string waitingPlan;  // as entered

// Each field with the variable that it is a copy of.
template <class Visit>
void ForEachField(FlightProgress& kept, Visit visit) {
  GuidanceMemory& memory = guidance.Memory;
  visit(kept.FlightPhase, flight.FlightPhase);
  visit(kept.TakingOff, flight.TakingOff);
  visit(kept.ClbLimPassed, flight.ClbLimPassed);
  visit(kept.DesLimPassed, flight.DesLimPassed);
  visit(kept.DecelPassed, flight.DecelPassed);
  visit(kept.HighAboveDest, memory.HighAboveDest);
  visit(kept.ApprPhaseActivated, flight.ApprPhaseActivated);
  visit(kept.GoAroundMode, flight.GoAroundMode);
  visit(kept.GoAroundToga, guidance.GoAroundToga);
  visit(kept.MissedAppActive, flight.MissedAppActive);
  visit(kept.LnavOn, flight.LnavOn);
  visit(kept.TurnPending, memory.TurnPending);
  visit(kept.ParallelReturn, memory.ParallelReturn);
  visit(kept.LastAlt, memory.LastAlt);
  visit(kept.JoinedRadial, memory.JoinedRadial);
  visit(kept.FromLeg, flight.FromLeg);
  visit(kept.HoldData, flight.HoldData);
  visit(kept.HoldExit, flight.HoldExit);
  visit(kept.HoldLat, memory.HoldLat);
  visit(kept.HoldLon, memory.HoldLon);
  visit(kept.ArrIlsFreq, radios.ArrIlsFreq);
  visit(kept.ArrIlsCourse, radios.ArrIlsCourse);
  visit(kept.ClbSpeedEntry, entries.ClbSpeedEntry);
  visit(kept.CrzSpeedEntry, entries.CrzSpeedEntry);
  visit(kept.DesSpeedEntry, entries.DesSpeedEntry);
  visit(kept.V1Entry, CduData.V1Entry);
  visit(kept.VrEntry, CduData.VrEntry);
  visit(kept.V2Entry, CduData.V2Entry);
  visit(kept.VappEntry, CduData.VappEntry);
  visit(kept.ZeroFuelWeight, CduData.ZeroFuelWeight);
  visit(kept.MissedLegs, plan.MissedLegs);
  visit(kept.ApprPlanLegs, flight.ApprPlanLegs);
  visit(kept.ApprMissedLegs, flight.ApprMissedLegs);
  visit(kept.UpperLimits, flight.UpperLimits);
}

template <class Kept, class Variable>
void Restore(const Kept& kept, Variable& variable) {
  variable = kept;
}
void Restore(const Text<24>& kept, std::string& variable) {
  variable = kept.Str();
}

}  // namespace

std::optional<FlightProgress> PresentProgress() {
  if (ProgressWaits()) return waiting;
  if (!guidance.Memory.FlightSeen || !InFlight()) return {};
  FlightProgress progress;
  ForEachField(progress, [](auto& kept, const auto& variable) { kept = variable; });
  return progress;
}

void OfferProgress(FlightProgress progress) {
  waiting = std::move(progress);
  waitingPlan = PlanAsEntered();
}

bool ProgressWaits() {
  if (!waiting || plan.SecondaryShown) return false;
  if (PlanAsEntered() != waitingPlan) waiting.reset();
  return waiting.has_value();
}

void ResumeFlight() {
  if (ProgressWaits() && InFlight()) {
    ForEachField(*waiting, [](const auto& kept, auto& variable) { Restore(kept, variable); });
    StoreTypeRecord();  // or the next load of the type would clear the speeds again
    radios.ArrIlsTuned = false;
    if (!GoAroundThrust()) guidance.GoAroundToga = false;            // the levers have been moved meanwhile
    if (flight.TakingOff) guidance.Memory.LastAlt = aircraft.AcAlt;  // it has climbed on, and was not put there
  }
  waiting.reset();
}
