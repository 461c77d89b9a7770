// Where compass needles point.
#pragma once

// Degrees at sea level, east positive: true course = magnetic course + variation. By the World Magnetic Model, whose
// numbers stand in the source. Not for the poles themselves.
double MagneticVariation(double lat, double lon);
