#include "mcdu/guidance/phases.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/flight_values.h"
#include "mcdu/display/state.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/altitude_targets.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/steering.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/predictions/state.h"
#include "platform/clock.h"

namespace {

// The speed limits of climb and descent count from the moment in which their altitude is crossed.
void WatchSpeedLimits() {
  const double before = guidance.Memory.LastAlt, now = guidance.AcAlt;
  const auto rises = [&](double altitude) { return before < altitude && now >= altitude; };
  const auto falls = [&](double altitude) { return before >= altitude && now < altitude; };
  if (rises(SetData.SpdLimAlt)) guidance.ClbLimPassed = true;
  if (falls(SetData.SpdLimAlt)) guidance.ClbLimPassed = false;
  if (falls(CduData.SpeedLimitAlt)) guidance.DesLimPassed = true;
  if (rises(CduData.SpeedLimitAlt)) guidance.DesLimPassed = false;
  guidance.Memory.LastAlt = now;
}

void WatchDeceleration() {
  constexpr double kDecelerate = 7200, kWellAbove = 8000;  // ft above the destination
  const double height = guidance.AcAlt - SetData.DestElevation;
  bool& high = guidance.Memory.HighAboveDest;
  if (height > kWellAbove) {
    high = true;
    guidance.DecelPassed = false;
  } else if (high && height < kDecelerate) {
    high = false;
    guidance.DecelPassed = true;
  }
}

// Stands for the top of descent as it was when the aircraft came near: a run made meanwhile publishes none, and the
// point would come and go.
void WatchTopOfDescent() {
  constexpr double kNear = 50, kLeft = 60;  // NM
  const GeoPoint published{predictions.PubTodLat, predictions.PubTodLon};
  GuidanceMemory& memory = guidance.Memory;
  if (guidance.FlightPhase != kCruisePhase) {
    guidance.NearTod = false;
  } else if (guidance.NearTod) {
    guidance.NearTod = DistanceTo({memory.TodLat, memory.TodLon}) <= kLeft;
  } else if (published.Lat != -1 && DistanceTo(published) < kNear) {
    guidance.NearTod = true;
    memory.TodLat = published.Lat;
    memory.TodLon = published.Lon;
  }
}

bool DescentDue() {
  constexpr double kLead = 2;                       // NM
  constexpr double kNear = 200, kWellBelow = 1000;  // NM, ft
  constexpr double kDescending = -300;              // ft/min
  if (VerticalProfile().PathAltitude(kLead) < guidance.AcAlt) return true;
  return guidance.FlightPhase == kCruisePhase && DistanceToDestination() < kNear &&
         guidance.AcAlt < CruiseAltOf(SetData) - kWellBelow && guidance.AcVS < kDescending;
}

void MoveOn() {
  constexpr double kAtCruise = 200;  // ft
  int16_t& phase = guidance.FlightPhase;
  if (phase == 0) phase = kClimbPhase;
  if (phase == kClimbPhase && std::abs(guidance.AcAlt - CruiseAltOf(SetData)) < kAtCruise) phase = kCruisePhase;
  if ((phase == kClimbPhase || phase == kCruisePhase) && DescentDue()) phase = kDescentPhase;
  if (phase == kDescentPhase && guidance.DecelPassed) phase = kApproachPhase;
}

void EndFlight() {
  guidance.FlightPhase = kClimbPhase;
  display.GoAroundMode = false;
  guidance.MissedAppActive = false;
  keys.ApprPhaseActivated = false;
  guidance.ClbLimPassed = guidance.DesLimPassed = guidance.DecelPassed = guidance.NearTod = false;
}

void WatchLanding() {
  constexpr double kSlow = 40;                  // kt
  constexpr int64_t kStopped = 30'000'000'000;  // ns
  int64_t& since = guidance.Memory.StoppingSince;
  const bool stopping = guidance.OnGround && guidance.AcGroundSpeed < kSlow && guidance.FlightPhase >= kCruisePhase;
  if (!stopping) {
    since = 0;
  } else if (since == 0) {
    since = platform::Ticks();
  } else if (platform::Ticks() - since >= kStopped) {
    EndFlight();
  }
}

// The pilot can come back to this approach after a go-around. The legs already flown are left out, or the aircraft
// would then turn back to the first fix of the flight.
void KeepApproach() {
  bool& kept = guidance.Memory.ApproachKept;
  if (keys.ApprPhaseActivated && !kept) {
    const List<LegRec>& legs = flightplan.FlightLegs;
    keys.ApprPlanLegs.Clear();
    keys.ApprPlanLegs[0] = legs[0];
    for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= legs.Last(); ++i) keys.ApprPlanLegs.Add(legs[i]);
    keys.ApprMissedLegs = flightplan.MissedLegs;
  }
  kept = keys.ApprPhaseActivated;
}

}  // namespace

bool Descending() {
  return guidance.FlightPhase == kDescentPhase || guidance.FlightPhase == kApproachPhase;
}

void FollowFlightPhase() {
  WatchSpeedLimits();
  WatchDeceleration();
  if (InFlight()) MoveOn();
  WatchTopOfDescent();
  WatchLanding();
  KeepApproach();
}

double DistanceToDestination() {
  return flightplan.FlightLegs[flightplan.FlightLegs.Last()].DistToGo;
}
