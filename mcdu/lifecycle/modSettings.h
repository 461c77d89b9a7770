// The user's settings in "mcdu.ini": one key, "=" and a value a line, with remarks for the reader.
#pragma once

#include <string>

// Takes the values of the file into the settings: those of lifecycle, SetData.Preflight, FullText.FullFrameWord and the
// main window's title. A setting that no line names keeps its value; so do all when there is no file.
void ReadIni();
bool Configured(const std::string& key);  // a line of the file, as read, says what this setting is; lower case

// Writes the whole file anew from the settings and pauses for a second. Lines that the user has written stay as they
// are, unless he has changed the setting with a key. When a step fails the old file stays.
void SaveIni();
