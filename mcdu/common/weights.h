// Weights are kept in pounds. The pilot reads and types them in the unit that SetData.WeightUnits selects.
#pragma once

#include <string>

constexpr double kKilogramsPerPound = 0.4536;

double ShownWeight(double pounds);      // in the selected unit
std::string WeightText(double pounds);  // in thousands of the selected unit, with one decimal: "12.3"

double ToPounds(double weight);  // from the selected unit
// Pounds for a typed number. One below `least`, in whichever unit, was meant in thousands.
double EnteredWeight(double number, double least);

double SimulatorFuel();  // lb; what the simulator's aircraft weighs above its zero-fuel weight
