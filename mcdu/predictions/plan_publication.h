// The plan files that the cockpit's display programs read in the shared data folder. Each is written in the program's
// own folder first and then put into its place in one step, so that no reader ever sees half a file.
#pragma once

#include <string>

#include "mcdu/state/records.h"

// "tmp.pln": the plan in use while a modification waits for EXEC. Also tells the display programs.
void PublishTemporaryPlan();

// "sec.pln": the secondary plan while it is on display on either side; otherwise the file is removed. Returns the
// record that was written last, all 0 without a file.
LegRec PublishSecondaryPlan();

// "pfd.pln" of a plan without legs: one record that says so.
void PublishEmptyPath();

enum class Published { yes, tooLarge, failed };

// "pfd.pln": the predicted path, packed records. A path that is too large is traced, and the old file stays.
Published PublishPath();
void WritePathFile(const std::string& records);  // its work file

void RemoveTemporaryPlan();
void RemovePathFile();
void RemoveRouteTexts();  // "plan.bin", "route.bin" and "outroute.bin", which have no form for a plan without legs

// A plan file is fresh: the next number of the counter that the display programs watch, and no request for it is left.
void NotePublication();
