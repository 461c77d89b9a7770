// Climb and cruise.
#include <algorithm>
#include <cmath>

#include "mcdu/common/text/numbers.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/run/run.h"

// Stays level while the speed is not above RefSpd and still short of its target.
void PredictionRun::Climb() {
  if (Descending() || (PredIas <= RefSpd && PredIas < TgtIas)) return;
  if (PosAlt < CruiseAlt) {
    const double downThePath = PosAlt - StepDist * kFeetPerMile * DescentSine;  // to a limit entered below the aircraft
    // A target below the aircraft is not jumped to: the descent path bounds the loss in one pass.
    PosAlt = std::max(std::min(PosAlt + ClimbStep(), AltTarget), downThePath);
  } else {
    Cruise();
  }
}

// Feet in this pass, from the rates that the aircraft has learnt for its speed and altitude.
double PredictionRun::ClimbStep() {
  constexpr int kUsable = 50;  // 10 ft/min
  constexpr double kFactor = 1.33;
  constexpr double kTakeoffEnd = 50, kTakeoffRate = 1000;  // s, ft/min
  const auto index = [](double value) { return static_cast<size_t>(std::clamp(Whole(value), 0, 10)); };
  // Steps of 5000 ft and 10 kt: 10000 ft and 255 kt give the indexes 2 and 8.
  int16_t& rate = in.CduData.VsLearnTable[0][index(PosAlt / 5000)][index((TgtIas + 5 - 180) / 10)];

  if (std::abs(rate) <= kUsable) return in.CduData.ClbRate / 60.0 * TimeStep;
  // Since rate is a reference, the cap also goes into the run's table.
  if (std::abs(rate) > kHighestRate) rate = kHighestRate;
  const double feetPerMinute = PredTime < kTakeoffEnd ? kTakeoffRate : std::abs(rate) * 10.0;
  // A learnt 150 is 1500 ft/min, which gives about 166 ft in 5 s.
  return feetPerMinute / 60 * TimeStep * kFactor;
}

void PredictionRun::Cruise() {
  if (PosAlt != AltTarget) {
    PosAlt = std::max(PosAlt - in.CduData.DesRate / 60.0 * TimeStep, AltTarget);
    return;
  }
  if (AltTarget != CruiseAlt) return;
  // Compared in whole thousands, so 34600 ft counts as level with 35000.
  const bool aircraftBelow = RoundEven(in.aircraft.AcAlt / 1000) < RoundEven(CruiseAlt / 1000);
  if (aircraftBelow) PlaceTopOfClimb();
}

void PredictionRun::PlaceTopOfClimb() {
  if (TocLat != 0) return;
  FillRecord(PosAlt);
  if (in.flight.FlightPhase < kCruisePhase) {
    ReusePoint("(T/C)", PosAlt).Speed = SpeedShown();
    if (in.CduData.ZeroFuelWeight > 1) path.AppendPair("T/C");
  }
  // Marks the point as placed, so that later passes return at once.
  TocLat = PosLat;
}
