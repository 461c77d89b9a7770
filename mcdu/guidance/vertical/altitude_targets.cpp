#include "mcdu/guidance/vertical/altitude_targets.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/flightplan/speeds.h"
#include "mcdu/flightplan/upper_limits.h"
#include "mcdu/guidance/state.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kFinalAngle = 3;  // deg

// Feet that the descent loses in a NM.
double DescentSlope() {
  return kFeetPerMile * SinD(aircraftType.DescentAngle);
}

// Without a constraint well above the acceleration height, from where the pilot can return to the approach. An edit may
// have taken the constraint out of the plan: its level still counts.
double GoAroundTarget() {
  constexpr double kUsualHeight = 3000, kAboveAcceleration = 500;  // ft
  constexpr double kWholeLevel = 100;  // ft; a leg that ends at an altitude has led a little above it
  const List<LegRec>& legs = plan.FlightLegs;
  for (int row = std::max<int>(SetData.ActiveLeg, 1); row <= legs.Last(); ++row) {
    // A new arrival, perhaps one that still waits for EXEC, ends the go-around only when the aircraft flies to it.
    const double constraint = VerticalProfile::Constraint(legs[row]);
    if (constraint != 0 && !IsArrival(LimitsOf(legs[row]))) return constraint;
  }
  const double usual = SetData.DestElevation + std::max(kUsualHeight, CduData.AccAlt + kAboveAcceleration);
  const bool begun = flight.CmdVS >= kSoftClimb;  // else in this cycle, or in the session before
  const double level = begun ? flight.CmdAlt * 10 : aircraft.AcAlt;
  return std::max(usual, std::floor(level / kWholeLevel) * kWholeLevel);
}

// A leg that ends at an altitude must reach it, whatever is asked for behind it.
double PastAltitudeLeg(double target) {
  constexpr double kSurely = 50;  // ft
  const LegRec& leg = plan.FlightLegs[SetData.ActiveLeg];
  return leg.Code & kLegAltitude ? std::max(target, std::abs(leg.AltCstr) + kSurely) : target;
}

void Climb(double target, int16_t vertSpeed) {
  Assign(flight.CmdAlt, PastAltitudeLeg(target) / 10);
  flight.CmdVS = vertSpeed;
}

// ft/min down a path that lies at this altitude now, and leads to the next one in so many NM. Far below it the aircraft
// stays level until it meets it.
double SinkAlong(double path, double left) {
  constexpr double kFeetPerMinute = 101.27;  // of a knot
  const double onPath = aircraft.AcGroundSpeed * kFeetPerMinute * TanD(aircraftType.DescentAngle);
  return SinkRate(onPath, aircraft.AcAlt - path, left / std::max(aircraft.AcGroundSpeed, 1.0) * 60);
}

void Sink(double rate) {
  Assign(flight.CmdVS, -RoundEven(rate / 100) * 100);
}

// To the cruise level, or to the lowest limit that holds the climb. To one entered below it the aircraft comes back.
void ClimbOrCruise(const VerticalProfile& profile) {
  const UpperLimit* lowest = nullptr;
  double target = CruiseAltOf(SetData);
  for (const UpperLimit& limit : flight.UpperLimits) {
    if (limit.role != UpperLimit::Role::holdsClimb || limit.Altitude >= target) continue;
    lowest = &limit;
    target = limit.Altitude;
  }
  Climb(target, kNoVertSpeed);
  if (lowest && aircraft.AcAlt > flight.CmdAlt * 10 + kAtLimit) {
    Sink(SinkAlong(std::min(profile.PathTo(*lowest, 0), aircraft.AcAlt), 0));
  }
}

// The aircraft stays level wherever it is, also when the pilot has flown it elsewhere meanwhile.
void KeepAltitude() {
  const bool elsewhere = std::abs(aircraft.AcAlt - flight.CmdAlt * 10) > kAtLimit;
  if (flight.CmdVS != 0 || elsewhere) Assign(flight.CmdAlt, aircraft.AcAlt / 10);
  flight.CmdVS = 0;
}

void StayInHold(const VerticalProfile& profile) {
  constexpr double kCorrection = 2;  // ft/min for each foot above the level
  const double pathAtFix = profile.PathAltitude(profile.DistanceTo(SetData.ActiveLeg));
  const double level = std::max(pathAtFix, LowerLimitAhead(plan.FlightLegs, SetData.ActiveLeg));
  flight.AltDeviation = level - aircraft.AcAlt;
  if (flight.AltDeviation > 0) return KeepAltitude();
  Assign(flight.CmdAlt, level / 10);
  Sink(std::clamp(-kCorrection * flight.AltDeviation, 0.0, kSinkInHold));
}

void Descend(const VerticalProfile& profile) {
  const double path = profile.PathAltitude(0);
  // Neither constraint nor destination ahead, or the flight is over and its path lies on the ground: who has taken off
  // again and activates the approach keeps his altitude until he joins the final.
  if (!std::isfinite(path) || predictions.FlightOver) return KeepAltitude();
  if (flight.HoldData.Active) return StayInHold(profile);
  const double constraint = LowerLimitAhead(plan.FlightLegs, SetData.ActiveLeg);
  const double target = constraint != 0 ? std::min(constraint, CruiseAltOf(SetData, flight)) : SetData.DestElevation;
  Assign(flight.CmdAlt, target / 10);

  flight.AltDeviation = path - aircraft.AcAlt;
  double rate = SinkAlong(path, plan.FlightLegs[plan.FlightLegs.Last()].DistToGo);
  for (const UpperLimit& limit : flight.UpperLimits) {
    const double toLimit = profile.PathTo(limit, 0);
    if (limit.role == UpperLimit::Role::onDescentPath)
      rate = std::max(rate, SinkAlong(std::max(toLimit, path), (toLimit - limit.Altitude) / DescentSlope()));
  }
  Sink(rate);
}

LegRec StartOfActiveLeg() {
  const GeoPoint& start = guidance.Memory.Beginning.Place;
  LegRec from = ClearedLeg();
  from.Ident = "FROM";
  from.Lat = start.Lat;
  from.Lon = start.Lon;
  return from;
}

}  // namespace

double FinalPathAltitude(double distance) {
  return SetData.DestElevation + distance * kFeetPerMile * SinD(kFinalAngle);
}

int16_t GoAroundClimb() {
  return guidance.GoAroundToga ? kTogaClimb : kSoftClimb;
}

void UpdateUpperLimits() {
  flight.UpperLimits = ChooseUpperLimits(plan.FlightLegs, SetData, aircraft, flight, DescentSlope());
}

void SetAltitudeTargets() {
  const VerticalProfile profile;
  flight.AltDeviation = 0;
  switch (flight.FlightPhase) {
    case kDescentPhase:
    case kApproachPhase:
      return Descend(profile);
    case kGoAroundPhase:
      return Climb(GoAroundTarget(), GoAroundClimb());
    default:
      return ClimbOrCruise(profile);
  }
}

VerticalProfile::VerticalProfile()
    : slope(DescentSlope()),
      way(plan.FlightLegs, SetData, CduData, flight.UpperLimits,
          {StartOfActiveLeg(), aircraft.AcGroundSpeed / std::max(aircraft.AcTAS, 100.0),
           SpeedsOfPhase(kDescentPhase, CduData, entries.DesSpeedEntry, aircraftType.MaxMach),
           ReferenceSpeed(CduData, aircraftType.VrefSpeed), slope, aircraftType.TurnBank, KnotsOf, AirData}) {}

double VerticalProfile::Constraint(const LegRec& leg) {
  return HasConstraint(leg) && !(leg.Code & kLegAltitude) ? -leg.AltCstr : 0;
}

// The end of the plan lies no longer ahead once it has been passed.
double VerticalProfile::DistanceTo(int leg) const {
  const bool passed = guidance.Memory.LastLegPassed && leg == plan.FlightLegs.Last();
  return passed ? 0 : plan.FlightLegs[leg].DistToGo + guidance.Memory.Detour - way.Saved(SetData.ActiveLeg, leg);
}

// A limit counts until its leg ends, which is miles before the fix where the plan turns.
double VerticalProfile::PathTo(const UpperLimit& limit, double ahead) const {
  return limit.Altitude + std::max(0.0, DistanceTo(limit.Row) - way.TurnBegins(limit.Row) - ahead) * slope;
}

double VerticalProfile::PathAltitude(double ahead) const {
  const List<LegRec>& legs = plan.FlightLegs;
  double lowest = std::numeric_limits<double>::infinity();
  for (const UpperLimit& limit : flight.UpperLimits) {
    if (limit.role == UpperLimit::Role::onDescentPath) lowest = std::min(lowest, PathTo(limit, ahead));
  }
  if (IdentSet(SetData.DestIcao) && !legs.Empty()) {
    lowest = std::min(lowest, FinalPathAltitude(std::max(0.0, DistanceTo(legs.Last()) - ahead)));
  }
  return lowest;
}
