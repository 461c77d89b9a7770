// Speeds of the aircraft in the standard atmosphere. Knots, feet, degrees Celsius.
#pragma once

namespace simulator {

double Temperature(double altitude);
double MachOf(double ias, double altitude);
double IasOf(double mach, double altitude);
double TasOf(double mach, double altitude, double warmer = 0);  // degrees warmer than standard

}  // namespace simulator
