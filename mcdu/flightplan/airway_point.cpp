#include "mcdu/flightplan/airway_point.h"

#include <algorithm>

#include "mcdu/common/files/airway_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int32_t kMostOfOneIdent = 50;
constexpr double kFarthest = 10000;  // NM

GeoPosition EndOfRoute() {
  const RouteExtraRec& row = plan.RouteExtra[plan.RouteExtra.Last() - 1];
  if (row.Lat == 0 && row.Lon == 0) return {SetData.OrigLat, SetData.OrigLon};
  return {row.Lat, row.Lon};
}

}  // namespace

std::optional<AirwayPoint> FindAirwayPoint(std::string_view ident) {
  AirwayFixes fixes;
  return FindAirwayPoint(fixes, ident);
}

std::optional<AirwayPoint> FindAirwayPoint(AirwayFixes& fixes, std::string_view ident) {
  ident = TrimEnd(ident);
  if (ident.empty() || ident[0] == '(' || ident[0] == '+') return {};
  if (fixes.Count() < 2) return {};  // the first record stands for "no fix"

  const int32_t first = FirstRecordNotBefore(fixes, [&](const AwyFixRec& fix) { return fix.Ident.Trim() < ident; }) - 1;
  const GeoPosition reference = EndOfRoute();
  std::optional<AirwayPoint> nearest;
  double least = kFarthest;
  for (int32_t fixNo = first; fixNo < std::min(first + kMostOfOneIdent, fixes.Count()); ++fixNo) {
    const auto fix = fixes.Fix(fixNo);
    if (!fix || fix->Ident != ident) break;
    if (const double distance = reference.DistanceTo({fix->Lat, fix->Lon}); distance < least) {
      least = distance;
      nearest = AirwayPoint{fixNo, *fix};
    }
  }
  return nearest;
}
