#include "mcdu/guidance/vertical/speed_targets.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/speeds.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/flap_speeds.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

// A speed that limits can only lower. It stays a Mach number until a lower speed in knots takes its place.
class SpeedTarget {
 public:
  explicit SpeedTarget(double speed) : knots(std::min<double>(speed, kMostKnots)) {}
  static SpeedTarget Mach(double mach) {
    SpeedTarget target(MachCas(mach, aircraft.AcAlt));
    target.mach = mach;
    return target;
  }
  void LimitTo(double limit) {  // 0 = no limit
    if (limit > 0 && limit < knots) *this = SpeedTarget(limit);
  }
  void LimitToMach(double limit) {  // 0 = no limit
    const SpeedTarget limited = Mach(limit);
    if (limit > 0 && (mach != 0 ? limit < mach : limited.knots < knots)) *this = limited;
  }
  double Knots() const { return knots; }
  double Command() const { return mach != 0 ? MachSpeed(mach) : knots; }

 private:
  double knots;
  double mach = 0;
};

const std::string& SpeedEntry() {
  if (flight.FlightPhase <= kClimbPhase) return entries.ClbSpeedEntry;
  return flight.FlightPhase == kCruisePhase ? entries.CrzSpeedEntry : entries.DesSpeedEntry;
}

SpeedTarget PhaseTarget() {
  const PhaseSpeeds speeds = SpeedsOfPhase(flight.FlightPhase, CduData, SpeedEntry(), aircraftType.MaxMach);
  SpeedTarget target(speeds.Knots);
  target.LimitToMach(speeds.Mach);
  return target;
}

double ReferenceSpeed() {
  return ReferenceSpeed(CduData, aircraftType.VrefSpeed);
}

SpeedTarget TargetWithoutLimits() {
  constexpr double kGoAround = 220;                                     // kt
  constexpr double kLeastV2 = 80, kUsualClimbOut = 150, kAboveV2 = 10;  // kt
  const double v2 = std::abs(CduData.V2Entry);
  if (flight.HoldData.Active) {
    const int speed = HoldSpeed(plan.FlightLegs[SetData.ActiveLeg], flight.HoldData);
    SpeedTarget target = IsMach(speed) ? SpeedTarget::Mach(speed / 1000.0) : SpeedTarget(speed);
    target.LimitToMach(aircraftType.MaxMach);
    return target;
  }
  if (flight.TakingOff) return SpeedTarget(v2 < kLeastV2 ? kUsualClimbOut : v2 + kAboveV2);
  if (flight.FlightPhase == kGoAroundPhase) {
    const bool low = aircraft.AcAlt < SetData.DestElevation + CduData.AccAlt;
    return SpeedTarget(low ? ReferenceSpeed() + kAboveReference : kGoAround);
  }
  return PhaseTarget();
}

// An aircraft that levels there keeps the limit, or its speed would change with every foot.
bool StaysBelow(double altitude) {
  static bool below = false;
  below = aircraft.AcAlt < altitude + (below ? kWaver : 0);
  return below;
}

// Below an altitude no faster than this. The aircraft needs some way to slow down before it, also when a limit brings
// it back down in the climb.
double AltitudeLimit(double unlimited) {
  constexpr double kLeastWay = 1000, kRate = 1;  // ft, kt per second
  const auto way = [unlimited](double limit) { return -aircraft.AcVS / 60 * (unlimited - limit) / kRate; };
  if (Descending()) {
    const double begin = CduData.SpeedLimitAlt + std::max(kLeastWay, way(CduData.SpeedLimit));
    return StaysBelow(begin) ? CduData.SpeedLimit : 0;
  }
  const bool counts = flight.FlightPhase == kClimbPhase || flight.FlightPhase == kCruisePhase;
  const bool comesBack = flight.CmdAlt * 10 <= SetData.SpdLimAlt;
  const double begin = SetData.SpdLimAlt + (comesBack ? std::max(0.0, way(SetData.SpdLimSpeed)) : 0);
  return counts && StaysBelow(begin) ? SetData.SpdLimSpeed : 0;
}

void KeepLimitsAtFixes(SpeedTarget& target, double unlimited) {
  const auto distanceTo = [](int row) { return plan.FlightLegs[row].DistToGo - TurnAnticipation(row); };
  const auto knotsOf = [](int speed) { return KnotsOf(speed, aircraft.AcAlt); };
  target.LimitTo(
      SpeedLimitAtFixes(plan.FlightLegs, SetData,
                        {SetData.ActiveLeg, flight.FlightPhase, aircraft.AcAlt, unlimited, distanceTo, knotsOf}));
}

// The speed that goes with the flaps as they stand; 0 when they are fully out.
double SpeedForFlaps(double clean) {
  switch (aircraftType.FlapSetting) {
    case 0:
      return clean;
    case 1:
    case 11:
      return aircraftType.SlatRetractSpeed;
    case 2:
    case 21:
    case 3:
      return aircraftType.FlapRetractSpeed;
    default:
      return 0;
  }
}

void SlowDownForLanding(SpeedTarget& target) {
  constexpr double kFinal = 1500;  // ft
  if (!Descending()) return;
  const double height = aircraft.AcAlt - SetData.DestElevation;
  const double speed = LandingSpeed(height, DistanceToDestination(), ReferenceSpeed());
  // Not O for the clean wing: it can lie above the speed at which the first flaps may come out.
  const double withFlaps = speed == 0 || height < kFinal ? 0 : SpeedForFlaps(aircraft.GreenDotSpeed);
  target.LimitTo(std::max(speed, withFlaps));
}

// Once the pilot has activated the approach, each step of the flaps brings the next speed: O, S, F and VAPP.
void SlowDownWithFlaps(SpeedTarget& target) {
  if (!flight.ApprPhaseActivated || flight.FlightPhase != kApproachPhase) return;
  constexpr double kSlowest = 100;  // kt; a type without a table for these flaps has no speed for them
  const int flaps = aircraftType.FlapSetting;
  const bool landingFlaps = flaps == 4 || (flaps == 3 && CduData.LdgConf != "4");
  const double speed = landingFlaps ? ReferenceSpeed() : SpeedForFlaps(aircraftType.CleanSpeed);
  if (speed >= kSlowest) target.LimitTo(std::max(speed, ReferenceSpeed()));
}

// Stall speed with these flaps at the present weight; 0 when the type has no table for them.
double StallSpeed(const char* flaps) {
  for (int i = 1; i <= aircraftType.VssKeys.Last(); ++i) {
    if (aircraftType.VssKeys[i] == flaps) return aircraftType.VssValues[i];
  }
  return 0;
}

// The highest altitude with a good margin above the stall. The stall speed follows the weight in steps of 500 lb.
void SetOptimumAltitude() {
  constexpr double kMargin = 1.55;                    // by stall speed
  constexpr double kBelowCeiling = 500, kStep = 100;  // ft
  const double cruiseMach = SpeedsOfPhase(kCruisePhase, CduData, "", 0).Mach;
  const std::array<double, 3> inputs{cruiseMach, static_cast<double>(aircraftType.MaxCrzAlt), StallSpeed("0")};
  if (inputs == guidance.Memory.OptAltInputs) return;
  guidance.Memory.OptAltInputs = inputs;
  const auto [mach, ceiling, stall] = inputs;
  double altitude = std::floor((ceiling - kBelowCeiling) / kStep) * kStep;
  while (altitude > 0 && MachCas(mach, altitude) < kMargin * stall) altitude -= kStep;
  flight.OptAlt = altitude;
  flight.RecMaxAlt = altitude + kBelowCeiling;
}

}  // namespace

void SetSpeedTarget() {
  SetFlapSpeeds(FlapSpeedRules::approach);
  SetOptimumAltitude();
  SpeedTarget target = TargetWithoutLimits();
  const double unlimited = target.Knots();
  target.LimitTo(AltitudeLimit(unlimited));
  KeepLimitsAtFixes(target, unlimited);
  SlowDownForLanding(target);
  SlowDownWithFlaps(target);
  Assign(flight.CmdSpeed, target.Command());
}
