// The user's settings in "mcdu.ini": one key, "=" and a value a line, with remarks for the reader.
#pragma once

// Takes the values of the file into the settings: those of lifecycle, SetData.Preflight, FullText.FullFrameWord and the
// main window's title. A setting that no line names keeps its value; so do all when there is no file.
void ReadIni();

// Writes the whole file anew from the settings and pauses for a second. When a step fails the old file stays.
void SaveIni();
