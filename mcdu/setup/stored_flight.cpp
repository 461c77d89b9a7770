/*
 * Checks the records of a stored flight before they are used. The checks for a leg list and for
 * SetData both demand positions on the globe and numbers of a believable size; one bad value
 * refuses the whole.
 */
#include "mcdu/setup/stored_flight.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

#include "mcdu/common/geometry.h"

namespace {

// The bound is wide in every unit: a sound file must never be refused.
bool AreMeasures(std::initializer_list<double> values) {
  constexpr double kLargest = 1e12;
  // The comparison is false for NaN and for infinity too, so both are refused.
  return std::ranges::all_of(values, [](double value) { return std::abs(value) < kLargest; });
}

bool IsFlyable(const LegRec& leg) {
  // The trailers are checked even if HasPosition denies them a position; other legs without one
  // skip only the globe check.
  const bool placed = HasPosition(leg) || leg.Code == kTrailerOrigin || leg.Code == kTrailerDestination;
  return (!placed || IsOnGlobe(leg.Lat, leg.Lon)) &&
         AreMeasures({leg.Lat, leg.Lon, leg.Heading, leg.Course, leg.Dme, leg.AltCstr, leg.MagVar});
}

}  // namespace

bool IsFlyable(const List<LegRec>& legs) {
  for (int i = 0; i <= legs.Last(); ++i)
    if (!IsFlyable(legs[i])) return false;
  return true;
}

bool IsFlyable(const SetDataRec& data) {
  return IsOnGlobe(data.OrigLat, data.OrigLon) && IsOnGlobe(data.DestLat, data.DestLon) &&
         AreMeasures({data.OrigRwyCourse, data.DestRwyCourse, data.OrigElevation, data.DestElevation,
                      data.OrigRwyLength, data.DestRwyLength});
}
