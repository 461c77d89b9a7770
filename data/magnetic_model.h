// Where compass needles point.
#pragma once

// Degrees at sea level, east positive: true course = magnetic course + variation. By the World Magnetic Model, which
// the tables of coefficients in the source stand for; near the poles no compass follows it.
double MagneticVariation(double lat, double lon);
