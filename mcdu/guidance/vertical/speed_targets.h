// The speed to fly, and the altitude at which the aircraft flies best.
#pragma once

// Sets flight.CmdSpeed, the F, S and O speeds, and flight.OptAlt with RecMaxAlt.
void SetSpeedTarget();
