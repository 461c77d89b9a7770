#include "mcdu/common/weights.h"

#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/stored.h"

double ShownWeight(double pounds) {
  return SetData.WeightUnits ? pounds * kKilogramsPerPound : pounds;
}

std::string WeightText(double pounds) {
  return Format(ShownWeight(pounds) / 1000, "0.0");
}

double ToPounds(double weight) {
  return SetData.WeightUnits ? weight / kKilogramsPerPound : weight;
}

double EnteredWeight(double number, double least) {
  return ToPounds(number < least ? number * 1000 : number);
}

double SimulatorFuel() {
  return aircraft.WeightValues[kGrossWeight] - aircraft.WeightValues[kZeroFuelWeight];
}
