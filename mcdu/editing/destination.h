// A new destination, and a plan begun afresh.
#pragma once

// Makes an airport the destination and ends the plan there, behind a discontinuity. The legs up to the selected one
// stay; from INIT, which selects none, those up to the old arrival. In flight the active leg stays in any case. Begins
// the modification itself. An index that is no entry of Navaids changes nothing.
void SetDest(int navaid);

// Empties the route. Weights, speeds, flight number, alternate and secondary plan stay.
void FlushRoute();
