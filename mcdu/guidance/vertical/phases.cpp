#include "mcdu/guidance/vertical/phases.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>
#include <utility>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/altitude_targets.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"

namespace {

constexpr double kAtCruise = 200;     // ft
constexpr double kDescending = -300;  // ft/min

// An aircraft that has been put into the air, on a final approach perhaps, has not taken off.
void WatchTakeOff() {
  constexpr double kJump = 500;  // ft in one cycle
  const bool placed = std::abs(aircraft.AcAlt - guidance.Memory.LastAlt) > kJump;
  const bool low = flight.TakingOff && !placed && !AboveAcceleration(SetData.OrigElevation);
  flight.TakingOff = flight.FlightPhase <= kClimbPhase && (aircraft.OnGround || low);
}

// The speed limits of climb and descent count from the moment in which their altitude is crossed.
void WatchSpeedLimits() {
  const double before = guidance.Memory.LastAlt, now = aircraft.AcAlt;
  const auto rises = [&](double altitude) { return before < altitude && now >= altitude; };
  const auto falls = [&](double altitude) { return before >= altitude && now < altitude; };
  if (rises(SetData.SpdLimAlt)) flight.ClbLimPassed = true;
  if (falls(SetData.SpdLimAlt)) flight.ClbLimPassed = false;
  if (falls(CduData.SpeedLimitAlt)) flight.DesLimPassed = true;
  if (rises(CduData.SpeedLimitAlt)) flight.DesLimPassed = false;
  guidance.Memory.LastAlt = now;
}

void WatchDeceleration() {
  constexpr double kDecelerate = 7200, kWellAbove = 8000;  // ft above the destination
  const double height = aircraft.AcAlt - SetData.DestElevation;
  bool& high = guidance.Memory.HighAboveDest;
  if (height > kWellAbove) {
    high = true;
    flight.DecelPassed = false;
  } else if (high && height < kDecelerate) {
    high = false;
    flight.DecelPassed = true;
  }
}

// Stands for the top of descent as it was when the aircraft came near: a run made meanwhile publishes none, and the
// point would come and go.
void WatchTopOfDescent() {
  constexpr double kNear = 50, kLeft = 60;  // NM
  const GeoPoint published{predictions.PubTodLat, predictions.PubTodLon};
  GuidanceMemory& memory = guidance.Memory;
  if (flight.FlightPhase != kCruisePhase) {
    flight.NearTod = false;
  } else if (flight.NearTod) {
    flight.NearTod = DistanceTo({memory.TodLat, memory.TodLon}) <= kLeft;
  } else if (published.Lat != -1 && DistanceTo(published) < kNear) {
    flight.NearTod = true;
    memory.TodLat = published.Lat;
    memory.TodLon = published.Lon;
  }
}

bool DescentDue() {
  constexpr double kLead = 2;                       // NM
  constexpr double kNear = 200, kWellBelow = 1000;  // NM, ft
  if (flight.TakingOff) return false;
  if (VerticalProfile().PathAltitude(kLead, aircraft.AcAlt) < aircraft.AcAlt) return true;
  return flight.FlightPhase == kCruisePhase && DistanceToDestination() < kNear &&
         aircraft.AcAlt < CruiseAltOf(SetData) - kWellBelow && aircraft.AcVS < kDescending;
}

void MoveOn() {
  int16_t& phase = flight.FlightPhase;
  if (phase == 0) phase = kClimbPhase;
  if (phase == kClimbPhase && std::abs(aircraft.AcAlt - CruiseAltOf(SetData)) < kAtCruise) phase = kCruisePhase;
  if ((phase == kClimbPhase || phase == kCruisePhase) && DescentDue()) phase = kDescentPhase;
  if (phase == kDescentPhase && flight.DecelPassed) {
    phase = kApproachPhase;
    KeepApproach();
  }
}

// Behind the top of descent an aircraft may be far below its path for good reasons. A correction of the plan leaves it
// there, unless it takes away what has brought the aircraft down before its arrival.
bool DescentIsOrdinary(double path) {
  constexpr double kRaised = 1000;  // ft
  if (path >= CruiseAltOf(SetData)) return false;
  const double pathBefore = aircraft.AcAlt + flight.AltDeviation;
  return path < pathBefore + kRaised || flight.FlightPhase == kApproachPhase ||
         IsOfArrival(plan.FlightLegs[SetData.ActiveLeg - 1]);
}

void LeaveDescent(PilotChange change) {
  constexpr double kWellAbove = 2000;  // ft
  const bool belowCruise = aircraft.AcAlt < CruiseAltOf(SetData) - kAtCruise;
  // On its way down to the cruise level before, the aircraft would soon be taken for one that begins its descent.
  const bool sinking = flight.FlightPhase == kCruisePhase && belowCruise && aircraft.AcVS < kDescending;
  if (!Descending() && !sinking) return;
  const double path = VerticalProfile().PathAltitude(0);
  if (path < aircraft.AcAlt + kWellAbove || (change == PilotChange::takenBack && DescentIsOrdinary(path))) return;
  flight.FlightPhase = belowCruise ? kClimbPhase : kCruisePhase;
  ForgetApproachPhase();
  predictions.PredictionsDue = true;
}

void SetFlightOver(bool over) {
  predictions.FlightOver = over;
  predictions.PredictionsDue = true;
  guidance.Memory.PlanFlown = over ? PlanAsEntered() : "";
}

// A change that still waits for EXEC may be erased.
void WatchForNextFlight() {
  if (!predictions.FlightOver) return;
  if (InFlight() || (!ifexec() && PlanAsEntered() != guidance.Memory.PlanFlown)) SetFlightOver(false);
}

bool AtDestination() {
  constexpr double kNear = 5;  // NM; a large airport
  return DistanceTo({SetData.DestLat, SetData.DestLon}) < kNear;
}

// No file tells of a landing before the start. But then the plan comes back begun, with a fix passed or a direct-to
// made, and the aircraft stands at its destination.
void WatchForEarlierLanding() {
  bool& seen = guidance.Memory.FlightSeen;
  seen = seen || (aircraft.LinkActive && InFlight());  // before the first poll the aircraft is not on the ground
  const bool begun = SetData.ActiveLeg > 1 || plan.FlightLegs[0].Ident != SetData.OrigIcao.Trim();
  if (seen || !begun || plan.FlightLegs.Empty() || !aircraft.OnGround || !AtDestination()) return;
  seen = true;
  SetFlightOver(true);
}

void EndFlight() {
  if (AtDestination()) SetFlightOver(true);
  flight.FlightPhase = kClimbPhase;
  flight.GoAroundMode = false;
  flight.MissedAppActive = false;
  ForgetApproachPhase();
  flight.ClbLimPassed = flight.DesLimPassed = flight.NearTod = false;
}

void WatchLanding() {
  constexpr double kSlow = 40;                  // kt
  constexpr int64_t kStopped = 30'000'000'000;  // ns
  int64_t& since = guidance.Memory.StoppingSince;
  const bool stopping = aircraft.OnGround && aircraft.AcGroundSpeed < kSlow && flight.FlightPhase >= kCruisePhase;
  if (!stopping) {
    since = 0;
  } else if (since == 0) {
    since = platform::Ticks();
  } else if (platform::Ticks() - since >= kStopped) {
    EndFlight();
  }
}

}  // namespace

bool Descending() {
  return flight.FlightPhase == kDescentPhase || flight.FlightPhase == kApproachPhase;
}

void FollowFlightPhase() {
  const int16_t before = flight.FlightPhase;
  const std::optional<PilotChange> change = std::exchange(guidance.Memory.Change, std::nullopt);
  UpdateUpperLimits();
  WatchTakeOff();
  WatchSpeedLimits();
  WatchDeceleration();
  if (InFlight()) MoveOn();
  if (InFlight() && change) LeaveDescent(*change);
  WatchTopOfDescent();
  WatchLanding();
  WatchForEarlierLanding();
  WatchForNextFlight();
  if (flight.FlightPhase != before) UpdateUpperLimits();
}

void ReconsiderPhase(PilotChange change) {
  std::optional<PilotChange>& asked = guidance.Memory.Change;
  if (!plan.SecondaryShown && asked != PilotChange::newGoal) asked = change;
}

void ActivateApproachPhase() {
  flight.FlightPhase = kApproachPhase;
  flight.ApprPhaseActivated = true;
  KeepApproach();
}

void ForgetApproachPhase() {
  flight.ApprPhaseActivated = flight.DecelPassed = false;
  flight.ApprPlanLegs.Clear();
}

// The legs already flown are left out, or the aircraft would later turn back to the first fix of the flight.
void KeepApproach() {
  const List<LegRec>& legs = plan.FlightLegs;
  flight.ApprPlanLegs.Clear();
  flight.ApprPlanLegs[0] = legs[0];
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= legs.Last(); ++i) flight.ApprPlanLegs.Add(legs[i]);
  flight.ApprMissedLegs = plan.MissedLegs;
}

double DistanceToDestination() {
  return plan.FlightLegs[plan.FlightLegs.Last()].DistToGo;
}

std::string PlanAsEntered() {
  std::string text = SetData.OrigIcao.Str() + " " + NumText(SetData.ActiveLeg);
  for (const LegRec& leg : plan.FlightLegs) {
    text += " " + leg.Ident.Str() + NumText(std::min<double>(leg.AltCstr, 0)) + NumText(std::min<int>(leg.Speed, 0));
  }
  return text;
}
