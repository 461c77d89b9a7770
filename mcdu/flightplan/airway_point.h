// Which fix of the airway network an ident means.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "mcdu/state/records.h"

class AirwayFixes;

struct AirwayPoint {
  int32_t FixNo = 0;  // its record in "cdu.awn" less 1, as RouteExtraRec.FixRecNo and BuildAirways take it; 0 = no fix
  AwyFixRec Fix;
};

// Of the fixes with that ident the one nearest to where the route ends: the row before the last one of plan.RouteExtra,
// else the origin. None: no airway has such a fix.
std::optional<AirwayPoint> FindAirwayPoint(std::string_view ident);
std::optional<AirwayPoint> FindAirwayPoint(AirwayFixes& fixes, std::string_view ident);  // in a file already open
