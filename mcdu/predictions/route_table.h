// "plan.bin": the plan in use as a table of plain text, for whoever wants to read it outside the unit.
#pragma once

#include <string>

void DumpPlan();  // replaces the file in the shared folder; without one, or when that fails, the old table stays

// The route in one line, a blank behind each word: "EGLL SID1A.DEF GHI UL9 JKL TRN.STAR1A ". An airway is followed by
// its first fix.
std::string BuildRouteString();

std::string FormatLatLon(double lat, double lon);  // "N51.47 W000.46", cut off; entry boxes for -99 and -999
