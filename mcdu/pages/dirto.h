// DIR TO lists the waypoints ahead, four at a time.
#pragma once

#include <string>

#include "mcdu/common/records.h"

// What the page writes for a waypoint of its list, behind the arrow. Its line-select keys know the waypoint by it.
std::string DirToRowText(const LegRec& leg);
