#include "mcdu/guidance/go_around.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/common/perf_page.h"
#include "mcdu/common/simulator/sim_modes.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/lateral/leg_values.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/altitude_targets.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// The missed approach follows what is left of the approach, without its hold: the aircraft holds wherever the plan then
// ends. What the legs of the approach have asked for is over.
void AppendMissedApproach() {
  List<LegRec>& legs = plan.FlightLegs;
  if (plan.MissedLegs.Empty() && SetData.ApprName.Blank()) return;
  for (LegRec& leg : legs) {
    leg.AltCstr = 0;
    leg.Code = 0;
  }
  for (const LegRec& leg : plan.MissedLegs) {
    if (!(leg.Code & kLegHold)) legs.Add(leg);
  }
  for (LegRec& leg : legs) leg.Kind = 0;
  plan.MissedLegs.Clear();
  SetData.ApprName = "";
}

// Altitudes before the landing would hold the climb down.
void ForgetApproach() {
  List<LegRec>& legs = plan.FlightLegs;
  int runway = legs.Last();
  while (runway > 0 && !IsLandingPlace(legs[runway])) --runway;
  for (int i = 1; i <= runway; ++i) legs[i].AltCstr = std::max(legs[i].AltCstr, 0.0F);
}

// An aircraft over the runway must not turn back to its threshold.
void LeaveRunwayBehind() {
  constexpr double kOver = 0.5, kAbeam = 90;  // NM, deg
  const List<LegRec>& legs = plan.FlightLegs;
  const auto behind = [](const LegRec& leg) {
    const double offNose = std::abs(AngleDiff(Course(AircraftPosition(), PointOf(leg)), TrueHeading()));
    return DistanceTo(PointOf(leg)) < kOver || offNose > kAbeam;
  };
  int16_t& active = SetData.ActiveLeg;
  while (active < legs.Last() && HasPosition(legs[active]) && IsLandingPlace(legs[active]) && behind(legs[active])) {
    ++active;
  }
}

void HoldAtEnd() {
  List<LegRec>& legs = plan.FlightLegs;
  legs[legs.Last()].Code &= static_cast<int16_t>(~kLegHold);
  LegRec hold = legs[legs.Last()];
  hold.Code = HoldCode(hold);
  legs.Add(hold);
}

// Until the pilot chooses again the plan ends with the hold, and approach legs in it are those of the first attempt.
bool FliesNewArrival() {
  const List<LegRec>& legs = plan.FlightLegs;
  const int16_t kind = legs[SetData.ActiveLeg].Kind;
  return flight.MissedAppActive && !(legs[legs.Last()].Code & kLegHold) && (kind == kKindApproach || (kind & kStarBit));
}

void EndGoAround(int16_t phase) {
  flight.GoAroundMode = flight.MissedAppActive = false;
  flight.FlightPhase = phase;
  predictions.PredictionsDue = true;
}

void WatchRollOut() {
  GuidanceMemory& memory = guidance.Memory;
  const bool before = std::exchange(memory.RollsOut, aircraft.OnGround && flight.FlightPhase >= kCruisePhase);
  if (!memory.RollsOut) return;
  if (!before) NotePlanFlown();
  memory.NextPlanned = PlanHasChanged();
}

// After its landing, before the flight is over. A bounce is no lift-off, nor is being put or slewed on to a final
// again.
bool TouchedAndGone() {
  constexpr double kBounce = 100;  // ft above the ground
  GeoPoint& landed = guidance.Memory.Landed;
  if (!aircraft.LinkActive) return false;  // it may lift off in a silence of the simulator
  WatchRollOut();
  if (!InFlight() || guidance.Memory.Placed || SimulatorIs(SimMode::slewing) || DistanceTo(landed) > kAirport) {
    landed = aircraft.OnGround && flight.FlightPhase >= kDescentPhase ? AircraftPosition() : GeoPoint{};
    return false;
  }
  if (aircraft.AcRadarAlt <= kBounce || aircraft.AcVS <= 0) return false;
  landed = {};
  return true;
}

// Elsewhere, or with the next approach entered, the flight goes on as after any take-off.
void LeaveRunway() {
  if (AtDestination() && !guidance.Memory.NextPlanned) return BeginGoAround(aircraft.ThrustLeverPos == kTogaDetent);
  EndGoAround(kClimbPhase);  // that of the last touch-and-go
  flight.TakingOff = true;
  ForgetApproachPhase();
}

}  // namespace

void EndGoAroundByDiversion() {
  if (!flight.GoAroundMode) return;
  EndGoAround(kClimbPhase);
  ForgetApproachPhase();
}

void ReturnToApproach() {
  plan.FlightLegs = flight.ApprPlanLegs;
  plan.MissedLegs = flight.ApprMissedLegs;
  SetData.ActiveLeg = 1;
  EndGoAround(kApproachPhase);
  flight.ApprPhaseActivated = true;
  flight.HoldData.Active = false;
  StartFromAircraft("G-A");
  UpdateLegValues();
  predictions.PredictionsDue = true;
}

void BeginGoAround(bool toga) {
  ChoosePerfPage(PerfPage::goAround);
  otherSide.PerfPage = side.PerfPage;
  flight.FlightPhase = kGoAroundPhase;
  guidance.GoAroundToga = toga;
  flight.GoAroundMode = true;
}

void FollowGoAround() {
  if (TouchedAndGone()) LeaveRunway();
  if (flight.GoAroundMode && FliesNewArrival()) {
    EndGoAround(kApproachPhase);
    KeepApproach();
  }
  if (!flight.GoAroundMode) {
    CduData.GoAroundWord = 0;
    flight.MissedAppActive = false;
    return;
  }
  flight.FlightPhase = kGoAroundPhase;
  CduData.GoAroundWord = GoAroundClimb();
  if (flight.MissedAppActive || !InFlight() || plan.FlightLegs.Empty()) return;

  if (flight.ApprPlanLegs.Empty() || guidance.Memory.Edited) KeepApproach();  // also a change that waits for EXEC
  StartFromAircraft("G-A");
  RemoveHolds(1);  // behind the gap of one, the missed approach would never be flown
  ForgetApproach();
  AppendMissedApproach();
  LeaveRunwayBehind();
  HoldAtEnd();
  UpdateLegValues();
  flight.MissedAppActive = true;
  radios.ArrIlsTuned = false;
  predictions.PredictionsDue = true;
}
