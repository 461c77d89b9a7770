#include "mcdu/guidance/vertical/altitude_targets.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kFinalAngle = 3;       // deg
constexpr int16_t kNoVertSpeed = 8000;  // ft/min; the autopilot climbs as it likes

constexpr int kArrival = 8, kFirstAirway = 16;  // of LegRec.Kind

// The first constraint ahead of the kind asked for; 0 = none.
template <class Kind>
double FirstConstraint(Kind counts) {
  const List<LegRec>& legs = plan.FlightLegs;
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= legs.Last(); ++i) {
    const double altitude = VerticalProfile::Constraint(legs[i]);
    if (altitude != 0 && counts(legs[i])) return altitude;
  }
  return 0;
}

double ClimbTarget(const VerticalProfile& profile) {
  constexpr double kPassed = 300;  // ft; a constraint farther below is not flown back to
  const List<LegRec>& legs = plan.FlightLegs;
  double lowest = CruiseAltOf(SetData);
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= legs.Last(); ++i) {
    const double altitude = VerticalProfile::Constraint(legs[i]);
    if (altitude > aircraft.AcAlt - kPassed && profile.LimitsClimb(legs[i])) lowest = std::min(lowest, altitude);
  }
  return lowest;
}

// Without a constraint well above the acceleration height, from where the pilot can return to the approach.
double GoAroundTarget() {
  constexpr double kUsualHeight = 3000, kAboveAcceleration = 500;  // ft
  const double constraint = FirstConstraint([](const LegRec&) { return true; });
  if (constraint != 0) return constraint;
  return SetData.DestElevation + std::max(kUsualHeight, CduData.AccAlt + kAboveAcceleration);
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

// Far below the path this levels the aircraft until it meets it.
void Descend(const VerticalProfile& profile) {
  constexpr double kFeetPerMinute = 101.27;  // of a knot
  constexpr double kCorrection = 2;          // ft/min for each foot beside the path
  constexpr double kSteepest = -4000;        // ft/min
  const double path = profile.PathAltitude(0);
  if (!std::isfinite(path)) {  // neither constraint nor destination ahead: the altitude is kept
    flight.CmdVS = 0;
    return;
  }
  const double constraint = FirstConstraint([](const LegRec& leg) { return !(leg.Code & kLegBelow); });
  const double target = constraint != 0 ? std::min<double>(constraint, CruiseAltOf(SetData)) : SetData.DestElevation;
  Assign(flight.CmdAlt, target / 10);

  flight.AltDeviation = path - aircraft.AcAlt;
  const double onPath = -aircraft.AcGroundSpeed * kFeetPerMinute * TanD(aircraftType.DescentAngle);
  const double wanted = std::clamp(onPath + kCorrection * flight.AltDeviation, kSteepest, 0.0);
  Assign(flight.CmdVS, RoundEven(wanted / 100) * 100);
}

}  // namespace

double FinalPathAltitude(double distance) {
  return SetData.DestElevation + distance * kFeetPerMile * SinD(kFinalAngle);
}

int16_t GoAroundClimb() {
  return guidance.GoAroundToga ? kTogaClimb : kSoftClimb;
}

void SetAltitudeTargets() {
  const VerticalProfile profile;
  flight.AltDeviation = 0;
  switch (flight.FlightPhase) {
    case kCruisePhase:
      return Climb(CruiseAltOf(SetData), kNoVertSpeed);
    case kDescentPhase:
    case kApproachPhase:
      return Descend(profile);
    case kGoAroundPhase:
      return Climb(GoAroundTarget(), GoAroundClimb());
    default:
      return Climb(ClimbTarget(profile), kNoVertSpeed);
  }
}

VerticalProfile::VerticalProfile()
    : cruise(CruiseAltOf(SetData)), slope(kFeetPerMile * SinD(aircraftType.DescentAngle)) {}

double VerticalProfile::Constraint(const LegRec& leg) {
  return HasConstraint(leg) && !(leg.Code & kLegAltitude) ? -leg.AltCstr : 0;
}

bool VerticalProfile::LimitsClimb(const LegRec& leg) const {
  const double altitude = Constraint(leg);
  if (flight.FlightPhase > kClimbPhase || altitude == 0 || leg.Code & kLegAboveToo) return false;
  const bool arrival =
      (leg.Kind & kArrival && leg.Kind < kFirstAirway) || leg.Kind >= kKindApproach || leg.Code & kDestinationBits;
  // The predictions mark legs of the climb for the descent too; it counts only where the descent can have begun.
  const bool descent = leg.Phase == kDescentPhase && leg.CumDist * slope < cruise - SetData.DestElevation;
  if (arrival || descent) return false;
  return leg.Code & kLegBelow || IsSidLeg(leg) || altitude + leg.DistToGo * slope < cruise;
}

// The end of the plan lies no longer ahead once it has been passed.
double VerticalProfile::DistanceTo(int leg) const {
  const bool passed = guidance.Memory.LastLegPassed && leg == plan.FlightLegs.Last();
  return passed ? 0 : plan.FlightLegs[leg].DistToGo;
}

double VerticalProfile::PathAltitude(double ahead) const {
  const List<LegRec>& legs = plan.FlightLegs;
  double lowest = std::numeric_limits<double>::infinity();
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= legs.Last(); ++i) {
    const double altitude = Constraint(legs[i]);
    if (altitude == 0 || legs[i].Code & kLegAboveToo || LimitsClimb(legs[i])) continue;
    lowest = std::min(lowest, altitude + std::max(0.0, DistanceTo(i) - ahead) * slope);
  }
  if (IdentSet(SetData.DestIcao) && !legs.Empty()) {
    lowest = std::min(lowest, FinalPathAltitude(std::max(0.0, DistanceTo(legs.Last()) - ahead)));
  }
  return lowest;
}
