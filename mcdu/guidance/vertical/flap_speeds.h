// F, S and O: the speeds at which flaps and slats are retracted, and the best one with a clean wing.
#pragma once

// Take-off and approach keep different margins above the stall; the go-around follows the flap schedule alone.
enum class FlapSpeedRules { takeOff, approach, goAround };

// Sets FlapRetractSpeed, SlatRetractSpeed and CleanSpeed of aircraftType for the present weight. A type without the
// tables gets speeds near 0. Pages and guidance share the three: whoever reads them sets them first.
void SetFlapSpeeds(FlapSpeedRules rules);

int CleanHoldSpeed();  // kt of a hold for which nobody has published one

bool ZeroFuelWeightKnown();  // without it the pages show no F, S and O
