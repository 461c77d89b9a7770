// Air data of the standard atmosphere. Speeds are in knots, altitudes in feet.
#pragma once

// True airspeed of a calibrated airspeed, with the temperature deviation that the pilot entered and without wind.
double AirData(double cas, double altitude);

double MachCas(double mach, double altitude);  // calibrated airspeed of a Mach number
double KnotsOf(int speed, double altitude);    // the same of a leg's speed or a commanded one, Mach or not
