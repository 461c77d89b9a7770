#include "mcdu/flightplan/airway_point.h"

#include "mcdu/common/files/airway_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kFarthest = 10000;  // NM

}  // namespace

std::optional<AirwayPoint> FindAirwayPoint(std::string_view ident) {
  AirwayFixes fixes;
  const RouteExtraRec& row = plan.RouteExtra[plan.RouteExtra.Last() - 1];
  if (row.Lat == 0 && row.Lon == 0) return FindAirwayPoint(fixes, ident, SetData.OrigLat, SetData.OrigLon);
  return FindAirwayPoint(fixes, ident, row.Lat, row.Lon);
}

std::optional<AirwayPoint> FindAirwayPoint(AirwayFixes& fixes, std::string_view ident, double lat, double lon) {
  ident = TrimEnd(ident);
  if (ident.empty() || ident[0] == '(' || ident[0] == '+') return {};
  if (fixes.Count() < 2) return {};  // the first record stands for "no fix"

  const int32_t first = FirstRecordNotBefore(fixes, [&](const AwyFixRec& fix) { return fix.Ident.Trim() < ident; }) - 1;
  const GeoPosition reference(lat, lon);
  std::optional<AirwayPoint> nearest;
  double least = kFarthest;
  for (int32_t fixNo = first; fixNo < fixes.Count(); ++fixNo) {
    const auto fix = fixes.Fix(fixNo);
    if (!fix || fix->Ident != ident) break;
    if (const double distance = reference.DistanceTo({fix->Lat, fix->Lon}); distance < least) {
      least = distance;
      nearest = AirwayPoint{fixNo, *fix};
    }
  }
  return nearest;
}

std::optional<AirwayPoint> AirwayPointOf(const LegRec& leg) {
  AirwayFixes fixes;
  const auto point = FindAirwayPoint(fixes, leg.Ident.Trim(), leg.Lat, leg.Lon);
  if (!point || GCDistance(leg.Lat, leg.Lon, point->Fix.Lat, point->Fix.Lon) > kSameFixWithin) return {};
  return point;
}
