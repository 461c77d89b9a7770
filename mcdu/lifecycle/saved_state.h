// What outlives the program: the flight data "mcdu.set", the text geometry "torvex.max", the plan "cdu.rou" and, of a
// flight under way, its progress "cdu.flt". They are written by SaveSettings (common/unit.h), and by nothing that ends
// the unit while it still starts.
#pragma once

// Reads "mcdu.set" into SetData. A record that is not ours is dropped: SetData is then blank and
// lifecycle.SettingsReset is on. The file stays.
void ReadSettings();

// Offers the guidance the progress in "cdu.flt" when that is sound and belongs to the plan in use.
void ReadProgress();

// Deletes "cdu.flt" once the unit has started: after a run that ends without saving, it would tell of a moment long
// past. A start that is cut off leaves it to the next one.
void DropProgressFile();

// Near the cruise level the stored type record holds the cruise speed in the place of the climb speed, and the next
// start would take it for that. Puts the climb speed back.
void StoreClimbSpeed();

// Reads "torvex.max" into settings.FullText, or sets the standard geometry when there is none. To be called after
// ReadIni and before the second window is made.
void ReadFullText();
