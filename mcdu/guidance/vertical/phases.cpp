#include "mcdu/guidance/vertical/phases.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/speeds.h"
#include "mcdu/flightplan/upper_limits.h"
#include "mcdu/guidance/lateral/sequencing.h"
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

bool AtCruiseLevel() {
  return std::abs(aircraft.AcAlt - CruiseAltOf(SetData)) < kAtCruise;
}

// A cruise level below the acceleration altitude ends the take-off too, and so does the final of a circuit flown there.
// An aircraft that has been put into the air, on a final approach perhaps, has not taken off.
void WatchTakeOff() {
  GuidanceMemory& memory = guidance.Memory;
  const bool lowCruise = CruiseAltOf(SetData) < SetData.OrigElevation + CduData.AccAlt && AtCruiseLevel();
  const bool low =
      flight.TakingOff && !memory.Placed && !memory.OnFinal && !lowCruise && !AboveAcceleration(SetData.OrigElevation);
  const bool stands = aircraft.LinkActive && aircraft.OnGround;  // until the simulator answers that is only assumed
  flight.TakingOff = flight.FlightPhase <= kClimbPhase && (stands || low);
  if (stands) memory.TookOffAt = AircraftPosition();
  if (memory.Placed) memory.TookOffAt = {};

  // For F-PLN, until a waypoint has been passed, and again when the route has been flushed. One that has been put into
  // the air begins its flight there.
  LegRec& from = flight.FromLeg;
  if (!from.Ident.Blank()) return;
  int16_t& tookOff = guidance.Memory.TookOff;
  const bool onRunway = flight.TakingOff && aircraft.OnGround;
  if (onRunway || (from.Eta == 0 && tookOff == 0)) Assign(tookOff, aircraft.SimTime / 10);
  if (onRunway || from.Eta == 0) from.Eta = tookOff;
  tookOff = from.Eta;
}

// A hop on the runway has not begun the flight, nor has an aircraft that the simulator is about to place somewhere. The
// time in the air counts anew for each flight.
void WatchForBeginning() {
  constexpr double kHop = 100;                // ft above the ground
  constexpr int64_t kMoment = 5'000'000'000;  // ns
  int64_t& since = guidance.Memory.AirborneSince;
  if (SetData.FlightBegun != 0 || !InFlight() || aircraft.AcRadarAlt < kHop) {
    since = 0;
  } else if (since == 0) {
    since = platform::Ticks();
  } else if (platform::Ticks() - since >= kMoment) {
    SetData.FlightBegun = 1;
  }
}

// The speed limits of climb and descent count from the moment in which their altitude is crossed. A climb that is held
// there has not passed its own.
void WatchSpeedLimits() {
  const double before = guidance.Memory.LastAlt, now = aircraft.AcAlt;
  const auto rises = [&](double altitude) { return before < altitude && now >= altitude; };
  const auto falls = [&](double altitude) { return before >= altitude && now < altitude; };
  flight.ClbLimPassed = now >= SetData.SpdLimAlt + (flight.ClbLimPassed ? 0 : kWaver);
  if (falls(CduData.SpeedLimitAlt)) flight.DesLimPassed = true;
  if (rises(CduData.SpeedLimitAlt)) flight.DesLimPassed = false;
  guidance.Memory.LastAlt = now;
}

// In the climb the aircraft is as low. A cruise may be too: then the point counts from where others reach it.
void WatchDeceleration() {
  constexpr double kDecelerate = 7200, kWellAbove = 8000;  // ft above the destination
  constexpr double kNear = 23;                             // NM; where the path to the runway lies so high
  const double height = aircraft.AcAlt - SetData.DestElevation;
  bool& high = guidance.Memory.HighAboveDest;
  if (height > kWellAbove) {
    high = true;
    flight.DecelPassed = false;
  } else if (height < kDecelerate &&
             (high || (flight.FlightPhase == kDescentPhase && DistanceToDestination() < kNear))) {
    high = false;
    flight.DecelPassed = true;
  }
}

bool PathLiesBelow() {
  constexpr double kLead = 2;  // NM
  return VerticalProfile().PathAltitude(kLead) < aircraft.AcAlt;
}

// Always on a flight back to its origin.
bool NearerToDestination() {
  const double fromOrigin = DistanceTo({SetData.OrigLat, SetData.OrigLon});
  return !IdentSet(SetData.OrigIcao) || DistanceTo({SetData.DestLat, SetData.DestLon}) < fromOrigin + kAirport;
}

// With the autopilot panel, before the top of descent. A controller who has stopped the climb may also want the
// aircraft lower for a while: that is a descent only where the way down to the destination is near, and the origin is
// not.
bool PilotDescends() {
  constexpr double kNear = 200, kBeforeTop = 50, kWellBelow = 1000;  // NM, NM, ft
  if (aircraft.AcVS >= kDescending) return false;
  if (flight.FlightPhase == kCruisePhase)
    return DistanceToDestination() < kNear && aircraft.AcAlt < CruiseAltOf(SetData) - kWellBelow;
  const double highest = guidance.Memory.HighestInClimb;
  return IdentSet(SetData.DestIcao) && !plan.FlightLegs.Empty() && NearerToDestination() &&
         aircraft.AcAlt < highest - kWellBelow && FinalPathAltitude(DistanceToDestination() - kBeforeTop) < highest;
}

// The highest level counts anew while the unit itself leads the aircraft down to a limit, and when the pilot has taken
// his descent back.
void WatchClimb() {
  GuidanceMemory& memory = guidance.Memory;
  memory.TakenBack = aircraft.AcVS < kDescending && (memory.TakenBack || memory.NewGoal);
  const bool ledDown = aircraft.AcAlt > flight.CmdAlt * 10 + kAtLimit;
  const bool climbs = flight.FlightPhase == kClimbPhase && !flight.TakingOff && !memory.Placed && !memory.TakenBack;
  memory.HighestInClimb = climbs && !ledDown ? std::max(memory.HighestInClimb, aircraft.AcAlt) : aircraft.AcAlt;
}

void MoveOn() {
  int16_t& phase = flight.FlightPhase;
  if (phase == 0) phase = kClimbPhase;
  if (flight.TakingOff) return;
  if (phase == kClimbPhase && AtCruiseLevel()) phase = kCruisePhase;
  if (phase == kClimbPhase || phase == kCruisePhase) {
    // Behind its last leg the path lies at the airport's elevation. Nobody is led down there who has taken off again.
    if (predictions.FlightOver) return;
    const bool topPassed = PathLiesBelow();
    const bool endsCircuit = phase == kClimbPhase && guidance.Memory.OnFinal;  // also far below the path
    if (!topPassed && !endsCircuit && !PilotDescends()) return;
    phase = kDescentPhase;
    guidance.Memory.TopPassed = topPassed;
  }
  if (phase == kDescentPhase && flight.DecelPassed) phase = kApproachPhase;
  // After an edit that is not yet judged, JudgeEdits does it.
  if (phase == kApproachPhase && flight.ApprPlanLegs.Empty() && !guidance.Memory.Edited) KeepApproach();
}

bool LiesWellAbove(double path, double altitude) {
  constexpr double kWellAbove = 2000;  // ft
  return path >= altitude + kWellAbove;
}

bool WellBelowPath() {
  return LiesWellAbove(VerticalProfile().PathAltitude(0), aircraft.AcAlt);
}

// No climb is worth while for a top of descent only just ahead. A plan without a cruise level has none.
bool TopLiesAhead(double path) {
  return SetData.CruiseAlt != 0 && LiesWellAbove(path, std::max<double>(SetData.CruiseAlt, aircraft.AcAlt));
}

// An edit that puts the top of descent, once passed, ahead of the aircraft again takes the descent back. Beyond it an
// aircraft below its path stays level until that comes down, and one that the pilot has brought down early stays low.
// A new goal takes the descent back wherever the path lies well above the aircraft.
void LeaveDescent(bool newGoal) {
  const bool belowCruise = aircraft.AcAlt < CruiseAltOf(SetData) - kAtCruise;
  // On its way down to the cruise level before, the aircraft would soon be taken for one that begins its descent.
  const bool sinking = flight.FlightPhase == kCruisePhase && belowCruise && aircraft.AcVS < kDescending;
  if (!Descending() && !(newGoal && sinking)) return;
  const bool climbs =
      newGoal ? WellBelowPath() : guidance.Memory.TopPassed && TopLiesAhead(VerticalProfile().PathAltitude(0));
  if (!climbs) return;
  flight.FlightPhase = belowCruise ? kClimbPhase : kCruisePhase;
  ForgetApproachPhase();
  predictions.PredictionsDue = true;
}

// An edit is judged when it is complete and no longer waits for EXEC. A new goal counts at once.
void JudgeEdits() {
  GuidanceMemory& memory = guidance.Memory;
  const bool newGoal = std::exchange(memory.NewGoal, false), complete = memory.Edited && !ifexec();
  if (newGoal || complete) LeaveDescent(newGoal);
  if (complete) {
    memory.Edited = false;
    if (flight.FlightPhase == kApproachPhase) KeepApproach();
  } else if (!memory.Edited) {  // the deviation is that of the last cycle
    memory.TopPassed = Descending() && !TopLiesAhead(aircraft.AcAlt + flight.AltDeviation);
  }
}

// What the pilot can change of a plan, without what the predictions write into it.
std::string PlanAsEntered(const List<LegRec>& legs, const SetDataRec& data) {
  const LegRec& start = legs[0];  // of a direct-to, it is where the aircraft was
  std::string text = data.OrigIcao.Str() + " " + NumText(data.ActiveLeg) + " " + NumText(start.Lat);
  for (const LegRec& leg : legs) {
    text += " " + leg.Ident.Str() + NumText(std::min<double>(leg.AltCstr, 0)) + NumText(std::min<int>(leg.Speed, 0));
  }
  return text;
}

void SetFlightOver(bool over) {
  predictions.FlightOver = over;
  predictions.PredictionsDue = true;
}

// Nothing is left of the way but the airport at which the aircraft has taken off, and the path lies on the ground. On a
// first flight without a gap the pilot wants to go round and land.
bool LeadsBack() {
  const List<LegRec>& legs = plan.FlightLegs;
  const GeoPoint destination{SetData.DestLat, SetData.DestLon};
  if (!InFlight() || guidance.Memory.OnFinal || legs.Empty()) return false;
  if (Distance(guidance.Memory.TookOffAt, destination) > kAirport) return false;
  const auto ofAirport = [](const LegRec& leg) { return IsGap(leg) || IsLandingPlace(leg); };
  if (!std::all_of(legs.begin() + SetData.ActiveLeg - 1, legs.end(), ofAirport)) return false;
  return !flight.FromLeg.Ident.Blank() || IsGap(legs[SetData.ActiveLeg]);
}

// Also when the aircraft takes off again with a part of the route still ahead.
void WatchForNextFlight() {
  if (!predictions.FlightOver) return;
  const LegRec& active = plan.FlightLegs[SetData.ActiveLeg];
  const bool ahead = SetData.ActiveLeg < plan.FlightLegs.Last() && !IsOfArrival(active);
  const bool goesOn = InFlight() && ahead && !LeadsBack();
  if (guidance.Memory.Placed || goesOn || PlanHasChanged()) SetFlightOver(false);
}

// No file tells of a landing before the start. But then the plan comes back begun, with a fix passed or a direct-to
// made, and the aircraft stands at its destination.
void WatchForEarlierLanding() {
  if (!aircraft.LinkActive) return;  // nobody has told yet where it stands
  GuidanceMemory& memory = guidance.Memory;
  bool& seen = memory.FlightSeen;
  if (!seen && InFlight() && !BeganAtAircraft(flight.FromLeg)) memory.TookOffAt = PointOf(flight.FromLeg);  // perhaps
  if (!predictions.FlightOver && flight.FlightPhase <= kCruisePhase && LeadsBack()) {
    NotePlanFlown();
    SetFlightOver(true);
  }
  seen = seen || InFlight();
  const bool begun = SetData.ActiveLeg > 1 || plan.FlightLegs[0].Ident != SetData.OrigIcao.Trim();
  if (seen || !begun || plan.FlightLegs.Empty() || !aircraft.OnGround || !AtDestination()) return;
  seen = true;
  NotePlanFlown();
  SetFlightOver(true);
}

// Who has landed by hand or by sight has not flown what was left of the approach, or the missed one. A change that
// still waits for EXEC stays.
void EndPlan() {
  List<LegRec>& legs = plan.FlightLegs;
  SetFlightOver(true);
  if (ifexec()) return;
  if (flight.MissedAppActive) {
    const int first = std::max<int>(SetData.ActiveLeg, 1);  // each removal may move the active leg
    for (int row = legs.Last(); row >= first; --row) RemoveLeg(row);
    legs.Add(DestinationLeg());
    SetData.ActiveLeg = static_cast<int16_t>(legs.Last());
  }
  while (SetData.ActiveLeg < legs.Last() && IsOfArrival(legs[SetData.ActiveLeg])) ++SetData.ActiveLeg;
  NotePlanFlown();
}

// What the pilot has entered while the aircraft rolled out is for the next flight.
void EndFlight() {
  if (AtDestination() && !PlanHasChanged()) EndPlan();
  flight.FlightPhase = kClimbPhase;
  flight.GoAroundMode = false;
  flight.MissedAppActive = false;
  ForgetApproachPhase();
  flight.ClbLimPassed = flight.DesLimPassed = false;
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

// A direct-to is only the way to its fix this time: the copy has it as before, behind the fixes of the approach that
// have been skipped. One by which the pilot begins the approach again changes nothing.
void KeepFix(LegRec leg, const List<LegRec>& before) {
  List<LegRec>& kept = flight.ApprPlanLegs;
  leg.Code &= ~kLegHold;
  const auto isSkipped = [&](const LegRec& fix) {
    return fix.Kind == kKindApproach && HasPosition(fix) && FindWaypoint(kept, fix, 1) == 0;
  };
  const bool directTo = leg.Code & kLegDirectTo || Contains(leg.Name.Full(), kDirectToMark);
  const int same = directTo ? FindWaypoint(before, leg, 1) : 0;
  if (directTo && !before.Empty() && (same == 0 || FindWaypoint(kept, leg, 1) != 0)) return;
  int row = same;
  while (row > 1 && isSkipped(before[row - 1])) --row;
  for (; row < same; ++row) kept.Add(before[row]);
  kept.Add(same != 0 ? before[same] : leg);
}

}  // namespace

bool Descending() {
  return flight.FlightPhase == kDescentPhase || flight.FlightPhase == kApproachPhase;
}

// After the take-off roll only an aircraft that has flown is in another phase than the climb.
bool FlightUnderWay() {
  return InFlight() || flight.FlightPhase >= kCruisePhase;
}

void NotePlanFlown() {
  guidance.Memory.PlansFlown = {PlanAsEntered(plan.FlightLegs, SetData),
                                ifexec() ? PlanAsEntered(plan.SavedLegs, plan.SavedSetData) : ""};
}

bool PlanHasChanged() {
  const auto& flown = guidance.Memory.PlansFlown;
  return !ifexec() && std::ranges::count(flown, PlanAsEntered(plan.FlightLegs, SetData)) == 0;
}

bool AtDestination() {
  return DistanceTo({SetData.DestLat, SetData.DestLon}) < kAirport;
}

void FollowFlightPhase() {
  const int16_t before = flight.FlightPhase;
  UpdateUpperLimits();
  WatchTakeOff();
  WatchForBeginning();
  WatchSpeedLimits();
  WatchDeceleration();
  WatchClimb();
  WatchForEarlierLanding();
  // An aircraft that the simulator puts elsewhere may have its top of descent ahead again, as after an edit.
  if (guidance.Memory.Placed && Descending()) guidance.Memory.Edited = true;
  if (InFlight() && guidance.Memory.KeysAtWork == 0) {
    JudgeEdits();
    MoveOn();
  }
  WatchLanding();
  WatchForNextFlight();
  if (flight.FlightPhase != before) UpdateUpperLimits();
}

void LeaveEarlyDescent() {
  guidance.Memory.TopPassed = true;
}

void ReconsiderPhase() {
  if (!plan.SecondaryShown) guidance.Memory.NewGoal = true;
}

bool NewLevelIsFlown() {
  if (plan.SecondaryShown || !InFlight() || !Descending()) return true;
  UpdateUpperLimits();  // the plan may have changed since the last cycle
  return WellBelowPath();
}

PlanEdit::PlanEdit() {
  ++guidance.Memory.KeysAtWork;
}

PlanEdit::~PlanEdit() {
  --guidance.Memory.KeysAtWork;
  guidance.Memory.Edited = true;
}

void ActivateApproachPhase() {
  flight.FlightPhase = kApproachPhase;
  flight.ApprPhaseActivated = true;
}

void ForgetApproachPhase() {
  flight.ApprPhaseActivated = flight.DecelPassed = false;
  flight.ApprPlanLegs.Clear();
}

// The legs already flown are left out, or the aircraft would later turn back to the first fix of the flight. But one
// that comes in low begins the phase within its approach, of which it needs the fixes before, and a later copy needs
// those of the one that it replaces. Holds are left out too: of the one that is being flown the fix remains.
void KeepApproach() {
  const List<LegRec>& legs = plan.FlightLegs;
  List<LegRec>& kept = flight.ApprPlanLegs;
  const List<LegRec> before = std::exchange(kept, {});
  const auto belongs = [&](const LegRec& fix, const LegRec& next) {
    const bool leadsOn = next.Kind == kKindApproach || next.Code & kDestinationBits;
    const bool bothOfApproach = fix.Kind == kKindApproach && leadsOn && HasPosition(next);
    return HasPosition(fix) && (bothOfApproach || FindWaypoint(before, fix, 1) != 0);
  };
  int first = std::max<int>(SetData.ActiveLeg, 1);
  while (first > 1 && belongs(legs[RowOfFix(first - 1)], legs[first])) first = RowOfFix(first - 1);
  kept[0] = legs[0];
  for (int row = first; row <= legs.Last(); row = RowBehind(row)) KeepFix(legs[row], before);
  flight.ApprMissedLegs = plan.MissedLegs;
}

double DistanceToDestination() {
  return plan.FlightLegs[plan.FlightLegs.Last()].DistToGo;
}
