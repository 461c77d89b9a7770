// "route.bin" and "outroute.bin": the flight and its remaining legs as text, for the display programs.
#pragma once

// Both are replaced whole; a folder that cannot be reached leaves the old files.
void WriteRouteTexts();

// Seconds of the day at which a leg is reached, from the time to go that the predictions store in it.
double ArrivalTime(int eta);
