#include "mcdu/keys/performance/tanks.h"

#include <algorithm>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/weights.h"
#include "mcdu/state/aircraft.h"

namespace {

constexpr double kUsualGallon = 16503 / 2500.0;  // lb

// What the tanks hold when they are full, in pounds. The right side is taken to be like the left one.
struct Capacities {
  double mains, centre, auxiliaries;
};

Capacities ReadCapacities() {
  int16_t gallonWord = 0;
  int32_t main = 0, centre = 0, auxiliary = 0;
  if (aircraft.LinkActive) {
    fsReadI(offset::kFuelWeight, gallonWord);
    fsReadL(offset::kLeftMainCapacity, main);
    fsReadL(offset::kLeftAuxCapacity, auxiliary);
    fsReadL(offset::kCentreCapacity, centre);
  }
  const double gallon = gallonWord > 0 ? gallonWord / 256.0 : kUsualGallon;
  return {2 * gallon * std::max(main, 1), gallon * centre, 2 * gallon * auxiliary};
}

// Takes what fits from the fuel that is left, and says how full that makes the tank, in percent.
double Fill(double capacity, double& left) {
  if (capacity <= 0) return 0;
  const double taken = std::min(left, capacity);
  left -= taken;
  return taken / capacity * 100;
}

}  // namespace

std::optional<double> EnteredFuel(std::string_view entry) {
  constexpr double kLeast = 500;  // less is meant in thousands
  const double pounds = EnteredWeight(Val(entry), kLeast);
  int32_t stored = 0;
  if (pounds < 0 || !Assign(stored, pounds)) return std::nullopt;
  return pounds;
}

void LoadTanks(double pounds) {
  using namespace offset;
  const Capacities capacities = ReadCapacities();
  const double mains = Fill(capacities.mains, pounds);
  const double centre = Fill(capacities.centre, pounds);
  const double auxiliaries = Fill(capacities.auxiliaries, pounds);
  for (const int32_t tank : {kLeftMainLevel, kRightMainLevel}) SetTankLevel(tank, mains);
  SetTankLevel(kCentreLevel, centre);
  for (const int32_t tank : {kLeftAuxLevel, kRightAuxLevel}) SetTankLevel(tank, auxiliaries);
  for (const int32_t tank :
       {kCentre2Level, kCentre3Level, kExternal1Level, kExternal2Level, kLeftTipLevel, kRightTipLevel})
    SetTankLevel(tank, 0);
  fsRequest();
}

void SetTankLevel(int32_t levelOffset, double percent) {
  fsWriteL(levelOffset, Whole<int32_t>(percent / 100 * kFullTank));
}
