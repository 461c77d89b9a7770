// Presets: all that the pilot has set up for a flight, and where the aircraft stood, under a name.
//
// Both procedures work on routes.PresetName and return to the primary plan. They answer "NOT ALLOWED" to a name that is
// no plain file name, and show no page.
#pragma once

// Replaces a preset of that name, and empties the name; without a name nothing happens. When the file cannot be written
// the pilot is told, and the older one stands.
void SavePreset();

// Replaces the flight, without a modification, and with settings.PresetPos also moves the aircraft. On the ground the
// flight begins at its origin, in the air it goes on at the fix that was flown to. The aircraft type and the unit's own
// settings stay. false: nothing has changed; the pilot is told of a missing or damaged file.
bool LoadPreset();
