// Target speed and the way to it.
#include <algorithm>
#include <cmath>

#include "mcdu/common/text/numbers.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/run/run.h"

namespace {

// A limit of 0 is none.
void LimitTo(double& speed, double limit) {
  if (limit != 0) speed = std::min(speed, limit);
}

}  // namespace

int PredictionRun::PhaseFlown() const {
  return Descending() ? kDescentPhase : PosAlt < CruiseAlt ? kClimbPhase : kCruisePhase;
}

void PredictionRun::SetTargetSpeed() {
  const int phase = PhaseFlown();
  const PhaseSpeeds& speeds = Speeds[static_cast<size_t>(phase)];
  TgtIas = std::min(speeds.Knots, MachCas(speeds.Mach, PosAlt));

  const auto distanceTo = [this](int row) { return TrackTo(row) - TurnInDescent(row, PosAlt); };
  const auto knotsOf = [this](int speed) { return KnotsOf(speed, PosAlt); };
  LimitTo(TgtIas, SpeedLimitAtFixes(PredLegs, in.SetData, {LegIdx, phase, PosAlt, TgtIas, distanceTo, knotsOf}));

  // An aircraft that levels at the altitude of the limit stays a few feet below it.
  if (!Descending()) {
    if (PosAlt <= in.SetData.SpdLimAlt) LimitTo(TgtIas, in.SetData.SpdLimSpeed);
    return;
  }
  if (PosAlt <= in.CduData.SpeedLimitAlt) LimitTo(TgtIas, in.CduData.SpeedLimit);
  const double height = PosAlt - in.SetData.DestElevation;
  LimitTo(TgtIas, LandingSpeed(height, TrackTo(PredLegs.Last()), ReferenceSpeed(in.CduData, in.VrefSpeed)));
}

void PredictionRun::ChangeSpeed() {
  constexpr double kRate = 1.5, kTakeoffRate = 4;  // kt per second
  constexpr double kTakeoffEnd = 160;              // kt
  const bool takeoff = PredIas < kTakeoffEnd && PredIas < TgtIas && !Descending();
  const double change = (takeoff ? kTakeoffRate : kRate) * TimeStep;
  PredIas = std::clamp(TgtIas, PredIas - change, PredIas + change);
}

// Knots, or the Mach number where that governs.
int16_t PredictionRun::SpeedShown() const {
  constexpr double kBehind = 5;  // kt; the speed follows a Mach number with some delay
  const PhaseSpeeds& speeds = Speeds[static_cast<size_t>(PhaseFlown())];
  const double mach = MachCas(speeds.Mach, PosAlt);
  const bool governs = mach < speeds.Knots && PredIas > mach - kBehind;
  return Whole<int16_t>(governs ? MachSpeed(speeds.Mach) : PredIas);
}
