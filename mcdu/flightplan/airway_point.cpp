/*
 * Looks up an ident in the file of airway fixes and takes the nearest of its namesakes. The search
 * in an open file does the work; the other functions differ in the position they give it and in
 * how far off a hit may lie. The end of the route allows for distant fixes, whereas a leg or a row
 * of ROUTE must be met within kSameFixWithin.
 */
#include "mcdu/flightplan/airway_point.h"

#include "mcdu/common/files/airway_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kFarthest = 10000;   // NM
constexpr double kFarNamesake = 120;  // NM; no less than the range within which AIRWAYS offers entry points

// The nearest namesake decides: if that lies 45 NM away, the others are farther still and the
// answer is none.
std::optional<AirwayPoint> PointAt(std::string_view ident, double lat, double lon) {
  AirwayFixes fixes;
  const auto point = FindAirwayPoint(fixes, ident, lat, lon);
  if (!point || GCDistance(lat, lon, point->Fix.Lat, point->Fix.Lon) > kSameFixWithin) return {};
  return point;
}

}  // namespace

std::optional<AirwayPoint> FindAirwayPoint(std::string_view ident) {
  AirwayFixes fixes;
  const RouteExtraRec& row = plan.RouteExtra[plan.RouteExtra.Last() - 1];
  // A row at 0/0 has no position, so the origin takes its place.
  const bool fromOrigin = row.Lat == 0 && row.Lon == 0;
  const double lat = fromOrigin ? SetData.OrigLat : row.Lat, lon = fromOrigin ? SetData.OrigLon : row.Lon;
  const auto point = FindAirwayPoint(fixes, ident, lat, lon);
  // With the fix 400 NM away and a navaid of its ident at 50 NM, the difference of 350 exceeds 120
  // and the fix is refused. Where no navaid has the ident the difference is 0, and distance alone
  // refuses nothing.
  if (!point || BeyondNearestNavaid(point->Fix, lat, lon) > kFarNamesake) return {};
  return point;
}

std::optional<AirwayPoint> FindAirwayPoint(AirwayFixes& fixes, std::string_view ident, double lat, double lon) {
  ident = TrimEnd(ident);
  if (ident.empty() || ident[0] == '(' || ident[0] == '+') return {};
  if (fixes.Count() < 2) return {};  // the first record stands for "no fix"

  // Record numbers count from 1, fix numbers from 0. The file has to be sorted by ident: the loop
  // below starts at the first namesake and stops at the first other ident.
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

// Negative when the fix is the nearer of the two.
double BeyondNearestNavaid(const AwyFixRec& fix, double lat, double lon) {
  const List<NavaidRec> nearest = SearchNavs(fix.Ident.Trim(), 1, "", 0, lat, lon);
  if (nearest.Empty()) return 0;
  return GCDistance(lat, lon, fix.Lat, fix.Lon) - GCDistance(lat, lon, nearest[1].Lat, nearest[1].Lon);
}

std::optional<AirwayPoint> AirwayPointOf(const LegRec& leg) {
  return PointAt(leg.Ident.Trim(), leg.Lat, leg.Lon);
}

std::optional<AirwayPoint> AirwayPointOf(const RouteExtraRec& row) {
  return PointAt(row.To.Trim(), row.Lat, row.Lon);
}
