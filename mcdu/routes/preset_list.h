// The folder "Presets", and its list "presets.bin" for the other programs of the cockpit: a line "TRIP1/EDDF LOWW" for
// each preset. Without a shared data folder no list is written.
#pragma once

#include <string>

constexpr char kPresetFolder[] = "Presets";

std::string PresetPath(const std::string& name);  // the name must be a plain file name, or "*" for a listing

// Both leave an older list alone while there is no preset.
void ListPresets(bool force);  // once a run, unless forced
void RefreshPresets();         // and clears routes.PresetsDirty

void DeletePreset(const std::string& name);  // from the folder and from the list; a missing one is no error
