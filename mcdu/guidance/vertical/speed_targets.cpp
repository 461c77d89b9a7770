#include "mcdu/guidance/vertical/speed_targets.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/parts.h"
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

constexpr double kFastest = 400;  // kt; a larger command is a Mach number x 1000

// A speed that limits can only lower. It stays a Mach number until a lower speed in knots takes its place.
class SpeedTarget {
 public:
  explicit SpeedTarget(double speed) : knots(std::min(speed, kFastest)) {}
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
  double Command() const { return mach != 0 ? mach * 1000 : knots; }

 private:
  double knots;
  double mach = 0;
};

// Speeds of a flight phase, and what the pilot has entered in their place.
struct PhaseSpeeds {
  double speed, mach;
  const std::string& entry;
};

double OrUsual(double value, double usual) {
  return value != 0 ? value : usual;
}

double CruiseMach() {
  return OrUsual(CduData.CrzMach, 0.72);
}

PhaseSpeeds SpeedsOfPhase() {
  if (flight.FlightPhase <= kClimbPhase) {
    return {OrUsual(CduData.ClbSpeed, 270), OrUsual(CduData.ClbMach, 0.71), entries.ClbSpeedEntry};
  }
  if (flight.FlightPhase == kCruisePhase) return {OrUsual(CduData.CrzSpeed, 250), CruiseMach(), entries.CrzSpeedEntry};
  return {OrUsual(CduData.DesSpeed, 270), OrUsual(CduData.DesMach, 0.73), entries.DesSpeedEntry};
}

SpeedTarget PhaseTarget() {
  const PhaseSpeeds phase = SpeedsOfPhase();
  const double entry = Val(phase.entry);
  SpeedTarget target = entry <= 0  ? SpeedTarget(phase.speed)
                       : entry < 1 ? SpeedTarget::Mach(entry)
                                   : SpeedTarget(entry);
  // A speed entered for the climb is meant for its lower part, and would end beyond any Mach number.
  if (entry <= 0 || flight.FlightPhase <= kClimbPhase) target.LimitToMach(phase.mach);
  target.LimitToMach(aircraftType.MaxMach);
  return target;
}

constexpr double kSlowest = 100;  // kt

// VAPP, entered or computed, else VREF. A type without either gets the slowest speed.
double ReferenceSpeed() {
  constexpr double kFastest = 250;  // kt; the keys take any number, also one with a digit too many
  const double approach = std::abs(CduData.VappEntry);
  return approach > kSlowest && approach <= kFastest ? approach
                                                     : std::max<double>(std::abs(aircraftType.VrefSpeed), kSlowest);
}
constexpr double kAboveReference = 15;  // kt

SpeedTarget TargetWithoutLimits() {
  constexpr double kUsualHold = 200, kGoAround = 220;                   // kt
  constexpr double kLeastV2 = 80, kUsualClimbOut = 150, kAboveV2 = 10;  // kt
  const double v2 = std::abs(CduData.V2Entry);
  if (flight.HoldData.Active) return SpeedTarget(OrUsual(flight.HoldData.Speed, kUsualHold));
  if (flight.FlightPhase <= kClimbPhase && aircraft.AcAlt < SetData.OrigElevation + CduData.AccAlt) {
    return SpeedTarget(v2 < kLeastV2 ? kUsualClimbOut : v2 + kAboveV2);
  }
  if (flight.FlightPhase == kGoAroundPhase) {
    const bool low = aircraft.AcAlt < SetData.DestElevation + CduData.AccAlt;
    return SpeedTarget(low ? ReferenceSpeed() + kAboveReference : kGoAround);
  }
  return PhaseTarget();
}

// Below an altitude no faster than this. The aircraft needs some way to slow down before it.
double AltitudeLimit() {
  constexpr double kSlowDown = 1000;  // ft
  if (Descending()) return aircraft.AcAlt < CduData.SpeedLimitAlt + kSlowDown ? CduData.SpeedLimit : 0;
  const bool counts = flight.FlightPhase == kClimbPhase || flight.FlightPhase == kCruisePhase;
  return counts && aircraft.AcAlt < SetData.SpdLimAlt ? SetData.SpdLimSpeed : 0;
}

double ConstraintOf(const LegRec& leg) {
  return leg.Speed < 0 ? KnotsOf(-leg.Speed) : 0;
}

void KeepConstraints(SpeedTarget& target) {
  const List<LegRec>& legs = plan.FlightLegs;
  const int active = SetData.ActiveLeg;
  if (!legs.Has(active)) return;
  target.LimitTo(ConstraintOf(legs[active]));
  if (flight.FlightPhase == kClimbPhase) {
    const auto departure = std::find_if(legs.begin() + active - 1, legs.end(),
                                        [](const LegRec& leg) { return leg.Speed < 0 && IsDeparture(LimitsOf(leg)); });
    if (departure != legs.end()) target.LimitTo(ConstraintOf(*departure));
  }
  // In the descent a constraint goes on until the next one.
  if (Descending() && legs[active].Speed >= 0 && active > 1) target.LimitTo(ConstraintOf(legs[active - 1]));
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
  constexpr double kNear = 40;  // NM
  if (!Descending() || DistanceToDestination() >= kNear) return;
  const double height = aircraft.AcAlt - SetData.DestElevation;
  if (height < 1500) {
    target.LimitTo(ReferenceSpeed());
  } else if (height < 8000) {
    const double speed = height < 2500 ? ReferenceSpeed() + kAboveReference : height < 5000 ? 200 : 220;
    // Not O for the clean wing: it can lie above the speed at which the first flaps may come out.
    target.LimitTo(std::max(speed, SpeedForFlaps(aircraft.GreenDotSpeed)));
  }
}

// Once the pilot has activated the approach, each step of the flaps brings the next speed: O, S, F and VAPP.
void SlowDownWithFlaps(SpeedTarget& target) {
  if (!flight.ApprPhaseActivated || flight.FlightPhase != kApproachPhase) return;
  const int flaps = aircraftType.FlapSetting;
  const bool landingFlaps = flaps == 4 || (flaps == 3 && CduData.LdgConf != "4");
  const double speed = landingFlaps ? ReferenceSpeed() : SpeedForFlaps(aircraftType.CleanSpeed);
  if (speed >= kSlowest) target.LimitTo(std::max(speed, ReferenceSpeed()));  // else the type has no table for it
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
  const std::array<double, 3> inputs{CruiseMach(), static_cast<double>(aircraftType.MaxCrzAlt), StallSpeed("0")};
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
  target.LimitTo(AltitudeLimit());
  KeepConstraints(target);
  SlowDownForLanding(target);
  SlowDownWithFlaps(target);
  Assign(flight.CmdSpeed, target.Command());
}

double KnotsOf(int speed) {
  return IsMach(speed) ? MachCas(std::abs(speed) / 1000.0, aircraft.AcAlt) : std::abs(speed);
}
