// Magnetic variation from the grid "cdu.mag", which learns from the simulator.
#pragma once

// Degrees, west positive: true course = magnetic course - variation. 0 where the grid says nothing, and everywhere
// while the aircraft is beyond 73 degrees north or south. While the simulator answers, a call for the aircraft's own
// position stores the variation there, every ten seconds. Quick enough for every leg in every cycle.
float GetMagVar(double lat, double lon);
