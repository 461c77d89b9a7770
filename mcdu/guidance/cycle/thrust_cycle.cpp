#include "mcdu/guidance/cycle/thrust_cycle.h"

#include <cmath>

#include "mcdu/common/n1_table.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int kFirstInterval = 10000, kInterval = 1000;  // ms
constexpr double kFlexReduction = 0.16;                  // % N1 for each degree of flex temperature
constexpr int kTableHeader = 2;                          // its line in the stored section, behind the key line

void NoFactorIsOne(double& factor) {
  if (factor == 0) factor = 1;
}

void InterpolateN1() {
  const auto n1 = N1FromTable(aircraftType.N1ClbTable, kTableHeader, aircraft.OutsideAirTemp, aircraft.AcAlt);
  if (!n1) return;
  const double corrected = (*n1 - kFlexReduction * CduData.FlexTemp) * aircraftType.N1TableFactor;
  const auto reference = static_cast<float>(RoundEven(corrected * 10) / 10);
  // A negative reference is the pilot's.
  if (CduData.N1ClbRef >= 0) CduData.N1ClbRef = reference;
  if (CduData.N1CrzRef >= 0) CduData.N1CrzRef = reference;
}

// The climb limit with the reduction that the pilot has chosen: full up to its lower altitude, none from the upper on.
double Reduced(double limit) {
  if (CduData.ThrustWord != 1 && CduData.ThrustWord != 2) return limit;
  const double* const reduction = &aircraftType.ClbReduction[CduData.ThrustWord == 1 ? 1 : 4];
  const double percent = reduction[0], lower = reduction[1], upper = reduction[2], altitude = aircraft.AcAlt;
  if (altitude < lower) return std::abs(limit) - percent;
  if (altitude > lower && altitude < upper)
    return std::abs(limit) - percent * (1 - (altitude - lower) / (upper - lower));
  return limit;
}

// Publishes the limit, whoever has changed it. true: it was changed here.
bool FollowN1Limit() {
  if (std::abs(CduData.N1CrzRef) > 120) CduData.N1CrzRef = 0;
  if (aircraft.AcRadarAlt < 0 || aircraftType.N1ClbTable[0] != "OK") return false;

  const float before = CduData.N1ClbRef;
  InterpolateN1();
  for (int i = 0; i < 2; ++i)  // stored in tenths or hundredths of a percent by an older version
    if (std::abs(CduData.N1ClbRef) > 600) CduData.N1ClbRef /= 10;
  const int word = Whole(std::abs(Reduced(CduData.N1ClbRef) * aircraftType.N1TableFactor) * 10);
  if (guidance.N1LimitWord.IsNews(word)) WriteOffsetI(offset::kN1Limit, word);
  return CduData.N1ClbRef != before;
}

}  // namespace

ThrustCycle::ThrustCycle() {
  timer.Interval(kFirstInterval);
  timer.Enable(true);
}

void ThrustCycle::Tick() {
  if (aircraft.LinkActive) timer.Interval(kInterval);
  Thrust_Timer();
}

void Thrust_Timer() {
  if (predictions.CalcIng) return;
  NoFactorIsOne(aircraftType.N1TableFactor);
  NoFactorIsOne(aircraftType.N1TableFactorTo);
  if (!aircraft.LinkActive) return;
  bool changed = false;
  WithOwnPlan([&] { changed = FollowN1Limit(); });
  if (changed && side.CurrentPage == "N1") ShowPage("N1");
}
