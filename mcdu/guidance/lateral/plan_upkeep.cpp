#include "mcdu/guidance/lateral/plan_upkeep.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/flightplan/leg_text.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/guidance/vertical/altitude_targets.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

// A hold stands behind its fix, and a waypoint entered again behind the one just passed is to be flown once more.
bool IsRepeat(const LegRec& kept, const LegRec& leg, bool active) {
  if (!IsOneFix(kept, leg) || leg.Ident.Blank()) return false;
  return !(leg.Code & kLegHold) && !(active && leg.Code != 0);
}

void RemoveDeadLegs() {
  List<LegRec>& legs = plan.FlightLegs;
  int kept = 0;
  for (int i = 1; i <= legs.Last(); ++i) {
    LegRec& leg = legs[i];
    if (kept != 0 && IsRepeat(legs[kept], leg, i == SetData.ActiveLeg)) {
      MergeInto(kept, leg);
      leg.Ident[0] = 0;
    }
    if (leg.Ident.First() != 0) kept = i;
  }
  for (int i = legs.Last(); i >= 1; --i) {
    if (legs[i].Ident.First() == 0) RemoveLeg(i);
  }
}

void EndAtDestination() {
  List<LegRec>& legs = plan.FlightLegs;
  const std::string_view destination = SetData.DestIcao.Trim();
  const bool missedApproach = flight.FlightPhase == kGoAroundPhase || flight.MissedAppActive;
  if (!IdentSet(SetData.DestIcao) || missedApproach) return;
  if (!legs.Empty() && legs[legs.Last()].Ident.Trim().find(destination) != std::string_view::npos) return;
  legs.Add(DestinationLeg());
}

// Altitude constraint on the final path at this distance from the runway.
double FinalConstraint(double distance) {
  return -FinalPathAltitude(distance);
}

// The pilot may set another distance: the constraint moves along unless it is one of his own.
void KeepCourseFix() {
  constexpr double kSame = 10;  // ft
  for (LegRec& leg : plan.FlightLegs) {
    if (!IsCourseFix(leg)) continue;
    const double before = GCDistance(leg.Lat, leg.Lon, SetData.DestLat, SetData.DestLon);
    const bool entered = HasConstraint(leg) && std::abs(leg.AltCstr - FinalConstraint(before)) > kSame;
    leg.Lat = SetData.DestLat;
    leg.Lon = SetData.DestLon;
    PlaceBrgDist(leg.Lat, leg.Lon, SetData.DestRwyCourse + 180, SetData.FafMiles);
    if (!entered) leg.AltCstr = static_cast<float>(FinalConstraint(SetData.FafMiles));
  }
}

// A hold has the constraints of its fix. Until that is passed, the pilot's keys reach the fix alone.
void KeepHoldConstraints() {
  List<LegRec>& legs = plan.FlightLegs;
  for (int row = std::max<int>(SetData.ActiveLeg, 1); row < legs.Last(); ++row) {
    if (!HoldFollows(row)) continue;
    LegRec& hold = legs[row + 1];
    if (HasConstraint(hold)) ClearAltitudeConstraint(hold);
    hold.Speed = std::max<int16_t>(hold.Speed, 0);
    hold.Phase = legs[row].Phase;
    ImposeConstraints(hold, legs[row]);
  }
}

// The flight begins at the origin, or where a direct-to or a go-around began.
void KeepStartingPoint() {
  LegRec& start = plan.FlightLegs[0];
  if (BeganAtAircraft(start)) return;
  start.Ident = SetData.OrigIcao.Trim();
  start.Lat = SetData.OrigLat;
  start.Lon = SetData.OrigLon;
}

// A type with a lower ceiling has been chosen, or a flight that was stored with another type has come back.
void KeepBelowCeiling() {
  if (SetData.CruiseAlt <= aircraftType.MaxCrzAlt) return;
  SetData.CruiseAlt = aircraftType.MaxCrzAlt;
  entries.CrzTemp = kNoCruiseTemp;
  predictions.PredictionsDue = true;
}

}  // namespace

void TidyPlan() {
  RemoveDeadLegs();
  EndAtDestination();
  KeepCourseFix();
  KeepHoldConstraints();
  KeepStartingPoint();
  KeepBelowCeiling();

  const int last = plan.FlightLegs.Last();
  SetData.ProcFlags = 0;
  for (const LegRec& leg : plan.FlightLegs) SetData.ProcFlags |= leg.Kind;
  SetData.ActiveLeg = static_cast<int16_t>(std::min(std::max<int>(SetData.ActiveLeg, 1), last));
  if (SetData.LegsPage == 0) SetData.LegsPage = 1;
  SetData.PlanEndLeg = static_cast<int16_t>(last);
}
