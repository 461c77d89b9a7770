// Which fix of the airway network an ident means.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "mcdu/state/records.h"

class AirwayFixes;

// NM. Two records of an ident that lie farther apart are namesakes; nearer ones may be a VOR and its NDB.
constexpr double kSameFixWithin = 30;

inline bool IsSameFix(const AwyFixRec& a, const AwyFixRec& b) {
  return a.Ident == b.Ident && a.Lat == b.Lat && a.Lon == b.Lon;
}

struct AirwayPoint {
  int32_t FixNo = 0;  // its record in "cdu.awn" less 1, as RouteExtraRec.FixRecNo and BuildAirways take it; 0 = no fix
  AwyFixRec Fix;
};

// Of the fixes with that ident the one nearest to where the route ends: the row before the last one of plan.RouteExtra,
// else the origin. None: no airway has such a fix, or only a far namesake of the one that is meant there.
std::optional<AirwayPoint> FindAirwayPoint(std::string_view ident);

// The one nearest to a position, in a file already open.
std::optional<AirwayPoint> FindAirwayPoint(AirwayFixes& fixes, std::string_view ident, double lat, double lon);

// NM by which the fix lies farther from a position than the nearest navaid of its ident. Where that navaid is off the
// airways, they may still hold a namesake, which is told by this.
double BeyondNearestNavaid(const AwyFixRec& fix, double lat, double lon);

// The leg's own fix. None: no airway passes it, whatever they do with its namesakes.
std::optional<AirwayPoint> AirwayPointOf(const LegRec& leg);

// The fix at which a row of ROUTE ends. The number in the row may be of an older "cdu.awn": it is stored with the plan.
std::optional<AirwayPoint> AirwayPointOf(const RouteExtraRec& row);
