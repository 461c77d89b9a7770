#include "mcdu/guidance/resumption.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <type_traits>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/perf_page.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/lateral/sequencing.h"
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

// Until the first complete poll.
struct Waiting {
  FlightProgress kept, atStart;  // as the last session ended, and what the variables held before
};
std::optional<Waiting> waiting;

// Each variable with its copies. What the pilot enters on the pages:
template <class Visit, class... Progress>
void ForEachEntry(Visit visit, Progress&... kept) {
  visit(entries.ClbSpeedEntry, kept.ClbSpeedEntry...);
  visit(entries.CrzSpeedEntry, kept.CrzSpeedEntry...);
  visit(entries.DesSpeedEntry, kept.DesSpeedEntry...);
  visit(CduData.V1Entry, kept.V1Entry...);
  visit(CduData.VrEntry, kept.VrEntry...);
  visit(CduData.V2Entry, kept.V2Entry...);
  visit(CduData.VappEntry, kept.VappEntry...);
  visit(CduData.ZeroFuelWeight, kept.ZeroFuelWeight...);
}

// How the flight stands:
template <class Visit, class... Progress>
void ForEachState(Visit visit, Progress&... kept) {
  GuidanceMemory& memory = guidance.Memory;
  visit(flight.FlightPhase, kept.FlightPhase...);
  visit(flight.TakingOff, kept.TakingOff...);
  visit(flight.ClbLimPassed, kept.ClbLimPassed...);
  visit(flight.DesLimPassed, kept.DesLimPassed...);
  visit(flight.DecelPassed, kept.DecelPassed...);
  visit(memory.HighAboveDest, kept.HighAboveDest...);
  visit(flight.ApprPhaseActivated, kept.ApprPhaseActivated...);
  visit(flight.GoAroundMode, kept.GoAroundMode...);
  visit(guidance.GoAroundToga, kept.GoAroundToga...);
  visit(flight.MissedAppActive, kept.MissedAppActive...);
  visit(flight.LnavOn, kept.LnavOn...);
  visit(memory.TurnPending, kept.TurnPending...);
  visit(memory.ParallelReturn, kept.ParallelReturn...);
  visit(memory.LastAlt, kept.LastAlt...);
  visit(memory.LastLat, kept.Lat...);
  visit(memory.LastLon, kept.Lon...);
  visit(flight.JoinedRadial, kept.JoinedRadial...);
  visit(flight.FromLeg, kept.FromLeg...);
  visit(flight.HoldData, kept.HoldData...);
  visit(flight.HoldExit, kept.HoldExit...);
  visit(memory.HoldLat, kept.HoldLat...);
  visit(memory.HoldLon, kept.HoldLon...);
  visit(plan.MissedLegs, kept.MissedLegs...);
  visit(flight.ApprPlanLegs, kept.ApprPlanLegs...);
  visit(flight.ApprMissedLegs, kept.ApprMissedLegs...);
  visit(flight.UpperLimits, kept.UpperLimits...);
}

constexpr auto kCopy = [](const auto& variable, auto& copy) { copy = variable; };
constexpr auto kRestore = [](auto& variable, const auto& kept) {
  if constexpr (std::is_same_v<decltype(variable), std::string&>) {
    variable = kept.Str();
  } else {
    variable = kept;
  }
};

// The pilot has entered it since the start. The type's tables fill in the speeds at any time; the pilot's are negative.
template <class Variable>
bool Entered(const Variable& variable, const Variable& atStart) {
  return variable != atStart;
}
bool Entered(int16_t speed, int16_t) {
  constexpr int16_t kNone = -1;
  return speed < kNone;
}

template <class A, class B>
bool Same(const A& a, const B& b) {
  return a == b;
}
template <Record T>
bool Same(const T& a, const T& b) {
  return Pack(a) == Pack(b);
}
bool Same(const List<LegRec>& a, const List<LegRec>& b) {
  return PackAll(a) == PackAll(b);
}

// While progress waits, with its entries where the pilot has made none since.
FlightProgress Present() {
  FlightProgress present;
  ForEachEntry(kCopy, present);
  ForEachState(kCopy, present);
  present.ArrIlsFreq = radios.ArrIlsFreq;
  present.ArrIlsCourse = radios.ArrIlsCourse;
  if (!waiting) return present;
  const auto takeEntry = [](const auto&, auto& entry, const auto& kept, const auto& atStart) {
    if (!Entered(entry, atStart)) entry = kept;
  };
  ForEachEntry(takeEntry, present, waiting->kept, waiting->atStart);
  return present;
}

// The simulator may have flown on for some minutes while the unit was away. An aircraft that has hardly moved has not
// changed its height much.
bool IsAboutWhereItWas(const FlightProgress& kept) {
  constexpr double kLongest = 10, kUsualSpeed = 300;  // min, kt
  constexpr double kRoom = 3000, kSteepest = 500;     // ft, ft/NM
  if (kept.Lat == 0 && kept.Lon == 0) return true;
  const double moved = DistanceTo({kept.Lat, kept.Lon});
  return moved < std::max(aircraft.AcGroundSpeed, kUsualSpeed) * kLongest / 60 &&
         std::abs(aircraft.AcAlt - kept.LastAlt) < kRoom + moved * kSteepest;
}

}  // namespace

std::optional<FlightProgress> PresentProgress() {
  if (!waiting && (!guidance.Memory.FlightSeen || !InFlight())) return {};
  return Present();
}

void OfferProgress(const FlightProgress& progress) {
  waiting = {progress, Present()};
  waiting->atStart.MissedLegs = progress.MissedLegs;  // they belong to the plan, however far the flight has come
  ForEachState(kRestore, progress);
  radios.ArrIlsFreq = progress.ArrIlsFreq;
  radios.ArrIlsCourse = progress.ArrIlsCourse;
}

bool ProgressWaits() {
  return waiting.has_value();
}

void ForgetProgress() {
  if (!waiting) return;
  const auto takeBack = [](auto& variable, const auto& kept, const auto& atStart) {
    if (Same(variable, kept)) variable = atStart;  // else the pilot has changed it
  };
  ForEachState(takeBack, waiting->kept, waiting->atStart);
  if (!aircraft.LinkActive) aircraft.OnGround = true;  // only that flight was in the air
  waiting.reset();
}

void ResumeFlight() {
  if (!waiting) return;
  if (!InFlight() || !IsAboutWhereItWas(waiting->kept)) return ForgetProgress();
  const FlightProgress present = Present();  // with the entries of both sessions
  ForEachEntry(kRestore, present);
  // A direct-to made meanwhile began at a place that was not known yet.
  if (!Same(flight.FromLeg, waiting->kept.FromLeg)) StartFromAircraft(flight.FromLeg.Ident.Str().c_str());
  waiting.reset();
  StoreTypeRecord();  // or the next load of the type would clear the speeds again
  radios.ArrIlsTuned = false;
  if (!GoAroundThrust()) guidance.GoAroundToga = false;  // the levers have been moved meanwhile
}
