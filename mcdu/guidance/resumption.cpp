#include "mcdu/guidance/resumption.h"

#include <algorithm>
#include <string>
#include <type_traits>
#include <utility>

#include "mcdu/common/files/record_files.h"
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

struct Waiting {
  FlightProgress progress, atStart;  // the second: what the variables held before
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
  visit(memory.JoinedRadial, kept.JoinedRadial...);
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

FlightProgress Present() {
  FlightProgress progress;
  ForEachEntry(kCopy, progress);
  ForEachState(kCopy, progress);
  progress.ArrIlsFreq = radios.ArrIlsFreq;
  progress.ArrIlsCourse = radios.ArrIlsCourse;
  progress.Lat = aircraft.AcLat;
  progress.Lon = aircraft.AcLon;
  return progress;
}

// The pilot has entered it since the start. The type's tables fill in the speeds at any time; the pilot's are negative.
template <class Variable, class Before>
bool Entered(const Variable& variable, const Before& atStart) {
  return variable != atStart;
}
bool Entered(int16_t speed, int16_t) {
  constexpr int16_t kNone = -1;
  return speed < kNone;
}

template <class Variable, class Kept>
bool Same(const Variable& variable, const Kept& kept) {
  return variable == kept;
}
template <Record T>
bool Same(const T& variable, const T& kept) {
  return Pack(variable) == Pack(kept);
}
bool Same(const List<LegRec>& variable, const List<LegRec>& kept) {
  return PackAll(variable) == PackAll(kept);
}

void TakeEntries(const Waiting& from) {
  ForEachEntry(
      [](auto& variable, const auto& kept, const auto& atStart) {
        if (!Entered(variable, atStart)) kRestore(variable, kept);
      },
      from.progress, from.atStart);
}

// What a key has changed since stays.
void TakeStateBack(const Waiting& given) {
  ForEachState(
      [](auto& variable, const auto& kept, const auto& atStart) {
        if (Same(variable, kept)) variable = atStart;
      },
      given.progress, given.atStart);
}

// The simulator may have flown on for some minutes while the unit was away. An aircraft that has hardly moved has not
// changed its height much, and in the descent it does not climb.
bool IsAboutWhereItWas(const FlightProgress& progress) {
  constexpr double kLongest = 10, kUsualSpeed = 300;  // min, kt
  constexpr double kRoom = 3000, kSteepest = 500;     // ft, ft/NM
  if (progress.Lat == 0 && progress.Lon == 0) return true;
  const double moved = DistanceTo({progress.Lat, progress.Lon});
  const double climbed = aircraft.AcAlt - progress.LastAlt, most = kRoom + moved * kSteepest;
  return moved < std::max(aircraft.AcGroundSpeed, kUsualSpeed) * kLongest / 60 && -climbed < most &&
         climbed < (Descending() ? kRoom : most);
}

// A direct-to that the pilot has made before the aircraft's position was known.
void BeginHere() {
  LegRec &from = flight.FromLeg, &start = plan.FlightLegs[0];
  const bool ofPlan = start.Ident == from.Ident.Trim();
  from.Lat = aircraft.AcLat;
  from.Lon = aircraft.AcLon;
  if (ofPlan) start = from;
}

}  // namespace

std::optional<FlightProgress> PresentProgress() {
  if (!waiting && (!guidance.Memory.FlightSeen || !InFlight())) return {};
  FlightProgress progress = Present();
  if (waiting) {
    ForEachEntry(
        [](const auto& variable, auto& present, const auto& kept, const auto& atStart) {
          if (!Entered(variable, atStart)) present = kept;
        },
        progress, waiting->progress, waiting->atStart);
    progress.Lat = waiting->progress.Lat;
    progress.Lon = waiting->progress.Lon;
  }
  return progress;
}

void OfferProgress(const FlightProgress& progress) {
  waiting = {progress, Present()};
  ForEachState(kRestore, progress);
  radios.ArrIlsFreq = progress.ArrIlsFreq;
  radios.ArrIlsCourse = progress.ArrIlsCourse;
}

bool ProgressWaits() {
  return waiting.has_value();
}

void ForgetProgress() {
  waiting.reset();
}

void ResumeFlight() {
  if (!waiting) return;
  const Waiting found = *std::exchange(waiting, std::nullopt);
  if (!InFlight() || !IsAboutWhereItWas(found.progress)) return TakeStateBack(found);
  TakeEntries(found);
  if (!Same(flight.FromLeg, found.progress.FromLeg)) BeginHere();
  StoreTypeRecord();  // or the next load of the type would clear the speeds again
  radios.ArrIlsTuned = false;
  if (!GoAroundThrust()) guidance.GoAroundToga = false;            // the levers have been moved meanwhile
  if (flight.TakingOff) guidance.Memory.LastAlt = aircraft.AcAlt;  // it has climbed on, and was not put there
}
