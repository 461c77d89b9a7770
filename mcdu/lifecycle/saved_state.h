// What outlives the program: the flight data "mcdu.set", the text geometry "torvex.max" and the plan "cdu.rou". They
// are written by SaveSettings (common/unit.h).
#pragma once

// Reads "mcdu.set" into SetData. A record that is not ours is dropped: SetData is then blank and
// lifecycle.SettingsReset is on. The file stays.
void ReadSettings();

// Reads "torvex.max" into settings.FullText, or sets the standard geometry when there is none. To be called after
// ReadIni and before the second window is made.
void ReadFullText();
