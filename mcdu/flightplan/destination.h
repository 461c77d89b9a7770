// A new destination, and a plan begun afresh.
#pragma once

// Makes an airport the destination and ends the plan there, behind the selected leg and a discontinuity. Begins the
// modification itself. An index that is no entry of Navaids changes nothing.
void SetDest(int navaid);

// Empties the route. Weights, speeds, flight number, alternate and secondary plan stay.
void FlushRoute();
