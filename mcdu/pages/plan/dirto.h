// DIR TO lists the waypoints ahead, four at a time.
#pragma once

#include <string>

#include "mcdu/state/records.h"

// What the page writes for a waypoint of its list, behind the arrow. Its line-select keys know the waypoint by it.
std::string DirToRowText(const LegRec& leg);

// Course (deg true) on which the aircraft reaches the waypoint when it flies straight there. RADIAL IN proposes it, and
// the keys of both radials take it when nothing has been typed.
double StraightCourse(const LegRec& target);
