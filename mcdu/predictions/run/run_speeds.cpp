// Target speed and the way to it.
#include <algorithm>
#include <cmath>

#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/run/run.h"

namespace {

constexpr double kSlowest = 100;  // kt

// A limit of 0 is none.
void LimitTo(double& speed, double limit) {
  if (limit != 0) speed = std::min(speed, limit);
}

}  // namespace

// The last speeds before landing; a type without a reference speed gets the slowest one.
double PredictionRun::ReferenceSpeed() const {
  return std::max(static_cast<double>(std::abs(in.VrefSpeed)), kSlowest);
}

// Knots of a leg's speed.
double PredictionRun::SpeedOf(int speed) const {
  speed = std::abs(speed);
  return IsMach(speed) ? MachIas(speed / 1000.0, PosAlt) : speed;
}

void PredictionRun::SetTargetSpeed() {
  constexpr double kUsualLimit = 250;  // kt
  const LegRec& leg = To();
  const double limit = in.SetData.SpdLimSpeed;
  const bool climbing = PreDescentRun > 0;

  if (leg.Speed < 0) {
    TgtIas = ConsSpd != 0 && !IsMach(leg.Speed) ? ConsSpd : SpeedOf(leg.Speed);
  } else if (ConsSpd != 0) {
    TgtIas = climbing ? (limit != 0 ? limit : kUsualLimit) : std::min(TgtIas, ConsSpd);
  } else if (climbing && PosAlt < in.SetData.SpdLimAlt && limit != 0) {
    TgtIas = limit;
  }
  KeepSpeedLimits();

  if (leg.Code & kLegDestinationEnd && LongStepOk) {
    constexpr double kNear = 20;  // NM
    DistToFix = DistanceTo(LegIdx);
    if (DistToFix < kNear) TgtIas = ReferenceSpeed();
  }
  if (TgtIas == 0) TgtIas = kSlowest;
}

void PredictionRun::KeepSpeedLimits() {
  if (PreDescentRun > 0) {
    if (PosAlt < in.SetData.SpdLimAlt) LimitTo(TgtIas, in.SetData.SpdLimSpeed);
  } else if (PosAlt < in.CduData.SpeedLimitAlt) {
    LimitTo(TgtIas, in.CduData.SpeedLimit);
  }
}

void PredictionRun::ChangeSpeed() {
  constexpr double kRate = 1.5, kTakeoffRate = 4;  // kt per second
  constexpr double kTakeoffEnd = 160;              // kt
  constexpr double kReached = 2;                   // kt
  const bool takeoff = PredIas < kTakeoffEnd && PredIas < TgtIas && !Descending();
  const double change = (takeoff ? kTakeoffRate : kRate) * TimeStep;
  if (PredIas < TgtIas) {
    PredIas += change;
  } else if (PredIas > TgtIas) {
    PredIas -= change;
  }
  if (std::abs(TgtIas - PredIas) < kReached) PredIas = TgtIas;
}

// In the climb the next confirmed speed governs every leg up to its fix; later it governs the leg to its fix and those
// behind it. The result counts from the next pass on.
void PredictionRun::FindSpeedConstraint() {
  const LegRec& leg = To();
  if (in.FlightLegs[LegIdx].Phase < kCruisePhase) ConsSpd = 0;
  if (leg.Phase >= kCruisePhase) {
    if (leg.Speed < 0) ConsSpd = std::abs(leg.Speed);
    return;
  }
  if (LegIdx != SpeedLeg) {
    SpeedLeg = LegIdx;
    SpeedAhead = 0;
    for (int i = std::max(ActiveLeg(), LegIdx); i <= PredLegs.Last() && SpeedAhead == 0; ++i) {
      if (PredLegs[i].Phase == leg.Phase && PredLegs[i].Speed < 0) SpeedAhead = std::abs(PredLegs[i].Speed);
    }
  }
  if (SpeedAhead != 0) ConsSpd = SpeedAhead;
}
