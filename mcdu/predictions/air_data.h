// Air data of the standard atmosphere. Speeds are in knots, altitudes in feet.
#pragma once

// True airspeed of a calibrated airspeed, with the temperature deviation that the pilot entered and without wind.
// Leaves the standard temperature of that altitude in runs.IsaTemp.
double AirData(double cas, double altitude);

// Calibrated airspeed of a Mach number; 400 below 20000 ft, where Mach numbers are not flown.
double MachCas(double mach, double altitude);

// Degrees per second of a turn with this bank angle at this true airspeed.
double TurnRate(double bank, double tas);
