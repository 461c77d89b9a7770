#include "mcdu/flightplan/speeds.h"

#include <algorithm>
#include <cstdlib>

#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/state/flight_values.h"

namespace {

constexpr double kFastest = 400;  // kt

// NM. Level the aircraft needs less: the margin is for a descent with idle thrust.
double SlowingDistance(double from, double to, double altitude) {
  constexpr double kRate = 0.7 * 3600;     // kt per hour
  constexpr double kTrueSpeedGain = 2e-5;  // of the true airspeed over the indicated one, for each foot
  return std::max(0.0, from - to) / kRate * (from + to) / 2 * (1 + kTrueSpeedGain * altitude);
}

double LimitAhead(const List<LegRec>& legs, const SpeedLimitedFlight& flight) {
  constexpr double kFarthest = 60;  // NM; no aircraft begins to slow down so early
  double lowest = kFastest;
  bool ofClimb = flight.Phase <= kClimbPhase;
  const int active = std::max(flight.ActiveLeg, 1);
  for (int i = active; i <= legs.Last(); ++i) {
    const LegRec& leg = legs[i];
    const bool holdsClimb = ofClimb && IsDeparture(LimitsOf(leg));
    if (!holdsClimb && legs[active].CumDist - leg.CumDist > kFarthest) break;
    if (leg.Speed >= 0) continue;
    const double limit = flight.KnotsOf(leg.Speed);
    if (limit < lowest &&
        (holdsClimb || flight.DistanceTo(i) < SlowingDistance(flight.Speed, limit, flight.Altitude))) {
      lowest = limit;
    }
    if (holdsClimb) ofClimb = false;  // the next one of the SID counts behind this fix
  }
  return lowest;
}

// Only a limit of this descent: the plan may lead from a fix of the SID straight to the destination, or from the old
// arrival to an alternate far away. A higher one ahead takes its place on the leg to its fix.
double LimitBehind(const List<LegRec>& legs, const SetDataRec& data, const SpeedLimitedFlight& flight) {
  constexpr double kDescent = 300;  // ft in a NM
  if (flight.Phase != kDescentPhase && flight.Phase != kApproachPhase) return kFastest;
  const auto ofThisDescent = [&](const LegRec& leg) {
    return data.DestElevation + leg.CumDist * kDescent <= CruiseAltOf(data);
  };
  for (int row = std::min(flight.ActiveLeg, legs.Last() + 1) - 1; row >= 1 && ofThisDescent(legs[row]); --row) {
    if (legs[row].Speed >= 0) continue;
    const int next = legs[flight.ActiveLeg].Speed;
    return std::max(flight.KnotsOf(legs[row].Speed), next < 0 ? flight.KnotsOf(next) : 0);
  }
  return kFastest;
}

}  // namespace

PhaseSpeeds UsualSpeeds(int phase, const CduDataRec& type) {
  const auto usual = [](double knots, double usualKnots, double mach, double usualMach) {
    return PhaseSpeeds{knots != 0 ? knots : usualKnots, mach != 0 ? mach : usualMach};
  };
  if (phase <= kClimbPhase) return usual(type.ClbSpeed, 270, type.ClbMach, 0.71);
  if (phase == kCruisePhase) return usual(type.CrzSpeed, 250, type.CrzMach, 0.72);
  return usual(type.DesSpeed, 270, type.DesMach, 0.73);
}

PhaseSpeeds SpeedsOfPhase(int phase, const CduDataRec& type, const std::string& entry, double maxMach) {
  const double most = maxMach > 0 ? maxMach : 1;
  const double entered = Val(entry);
  PhaseSpeeds speeds = UsualSpeeds(phase, type);
  if (entered >= 1) {
    speeds.Knots = entered;
    // A speed entered for the climb is meant for its lower part, and would end beyond any Mach number.
    if (phase > kClimbPhase) speeds.Mach = most;
  } else if (entered > 0) {
    speeds.Mach = entered;
    // Climb and descent go on below the heights at which that can be flown.
    if (phase == kCruisePhase) speeds.Knots = kFastest;
  }
  speeds.Mach = std::min(speeds.Mach, most);
  return speeds;
}

int HoldSpeed(const LegRec& hold, const HoldRec& pattern) {
  constexpr int kUsual = 200;  // kt
  const int own = pattern.Speed != 0 ? pattern.Speed : kUsual;
  if (hold.Speed >= 0) return own;
  return SpeedIsPilots(hold) ? -hold.Speed : std::min(-hold.Speed, own);
}

double ReferenceSpeed(const CduDataRec& type, int vref) {
  constexpr double kSlowest = 100, kFastestApproach = 250;  // kt; the keys take any number, also a digit too many
  const double approach = std::abs(type.VappEntry);
  const bool usable = approach > kSlowest && approach <= kFastestApproach;
  return usable ? approach : std::max<double>(std::abs(vref), kSlowest);
}

double LandingSpeed(double height, double toGo, double reference) {
  constexpr double kNear = 40;  // NM
  if (toGo >= kNear) return 0;
  if (height < 1500) return reference;
  if (height < 2500) return reference + kAboveReference;
  return height < 5000 ? 200 : height < 8000 ? 220 : 0;
}

double SpeedLimitAtFixes(const List<LegRec>& legs, const SetDataRec& data, const SpeedLimitedFlight& flight) {
  const double limit = std::min(LimitAhead(legs, flight), LimitBehind(legs, data, flight));
  return limit < kFastest ? limit : 0;
}
