// A flight goes on as it flew when the unit is ended and started again. lifecycle/ keeps its progress in a file.
#pragma once

#include <cstdint>
#include <optional>
#include <tuple>
#include <vector>

#include "mcdu/state/flight.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// How far a flight has come, beyond what its plan and the stored records tell. The fields are copies of those of the
// same names in flight, guidance, entries, radios, plan and CduData.
struct FlightProgress {
  int16_t FlightPhase = 0;
  Flag TakingOff, ClbLimPassed, DesLimPassed, DecelPassed, HighAboveDest, ApprPhaseActivated;
  Flag GoAroundMode, GoAroundToga, MissedAppActive;
  Flag LnavOn, TurnPending, ParallelReturn;
  double LastAlt = 0, JoinedRadial = 0;
  LegRec FromLeg;
  HoldRec HoldData;
  int16_t HoldExit = 0;
  double HoldLat = 0, HoldLon = 0;
  double ArrIlsFreq = 0, ArrIlsCourse = 0;  // after a go-around the plan names no approach to look them up by
  Text<24> ClbSpeedEntry, CrzSpeedEntry, DesSpeedEntry;
  // Every start clears these for a new flight.
  int16_t V1Entry = 0, VrEntry = 0, V2Entry = 0, VappEntry = 0;
  double ZeroFuelWeight = 0;
  List<LegRec> MissedLegs, ApprPlanLegs, ApprMissedLegs;
  std::vector<UpperLimit> UpperLimits;
  double Lat = 0, Lon = 0;  // deg; the aircraft. Not in the file, and 0 when not known

  template <class Self>
  static constexpr auto Fields(Self& r) {  // all but the lists
    return std::tie(r.FlightPhase, r.TakingOff, r.ClbLimPassed, r.DesLimPassed, r.DecelPassed, r.HighAboveDest,
                    r.ApprPhaseActivated, r.GoAroundMode, r.GoAroundToga, r.MissedAppActive, r.LnavOn, r.TurnPending,
                    r.ParallelReturn, r.LastAlt, r.JoinedRadial, r.FromLeg, r.HoldData, r.HoldExit, r.HoldLat,
                    r.HoldLon, r.ArrIlsFreq, r.ArrIlsCourse, r.ClbSpeedEntry, r.CrzSpeedEntry, r.DesSpeedEntry,
                    r.V1Entry, r.VrEntry, r.V2Entry, r.VappEntry, r.ZeroFuelWeight);
  }
};

// Of the flight under way, or of the one that still waits to be resumed. Nothing when the aircraft is not in flight.
std::optional<FlightProgress> PresentProgress();

// At the start, with the plan that the progress belongs to in use. The flight then stands as it did at the end of the
// last session, also for the keys, but nobody flies it until the first complete poll.
void OfferProgress(const FlightProgress& progress);
bool ProgressWaits();
void ForgetProgress();  // it does not count: the flight stands as after any start, but for what the pilot has changed

// After a complete poll, with the aircraft's own plan in use. Waiting progress counts when the aircraft is in flight
// and about where it was: then the entries come back too, but for those that the pilot has made anew. Else it is
// forgotten.
void ResumeFlight();
