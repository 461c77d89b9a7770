// DIR TO lists the waypoints ahead, four at a time.
#pragma once

#include <string>

#include "mcdu/state/records.h"

// What the page writes for a waypoint of its list, behind the arrow. Its line-select keys know the waypoint by it.
std::string DirToRowText(const LegRec& leg);

int DirToEntryOn(int line);  // the entry of screen.PlanLegs that a line shows

// The radial of the waypoint on which the aircraft stands, in whole degrees, magnetic there. RADIAL IN proposes it and
// takes it when nothing has been typed; RADIAL OUT then takes the opposite one.
double PresentRadial(const LegRec& target);
