/*
 * Fills common.Alternates[1] to [3] with the navaid numbers of airports near the destination that
 * have a long runway; 0 stands for none. Each of three passes goes through all runways for the
 * nearest one whose airport is not chosen yet, so the passes depend on what the earlier ones
 * stored.
 */
#include "mcdu/common/closest_airports.h"

#include <string_view>

#include "mcdu/common/geometry.h"
#include "mcdu/common/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"

namespace {

constexpr float shortestRunway = 7000;  // ft
constexpr double farthest = 1000;       // NM
constexpr double near = 250;            // NM; up to here height counts as distance, as the aircraft has to come down
constexpr double feetPerMile = 400;

// The destination counts as chosen, so it is never its own alternate.
bool Chosen(std::string_view airport) {
  for (int k = 1; k <= 3; ++k) {
    if (lifecycle.Navaids[common.Alternates[k]].Ident == airport) return true;
  }
  return SetData.DestIcao == airport;
}

int32_t NavaidOf(std::string_view airport) {
  for (const int32_t navaid : lifecycle.AirportIndex) {
    if (lifecycle.Navaids[navaid].Ident == airport) return navaid;
  }
  return 0;
}

}  // namespace

void FindClosest() {
  // Chosen looks at all three places in every pass, so an old entry left here would bar its
  // airport from being found again.
  common.Alternates.fill(0);
  for (int k = 1; k <= 3; ++k) {
    double best = farthest;
    for (const RunwayRec& runway : lifecycle.Runways) {
      if (!(runway.Length > shortestRunway) || runway.Airport.Blank() || runway.Airport.First() == 0) continue;
      double distance = GCDistance(SetData.DestLat, SetData.DestLon, runway.Lat, runway.Lon);
      // With 8000 ft, 100 NM counts as 100 + 20 = 120.
      if (distance < near) distance += guidance.AcRadarAlt / feetPerMile;
      if (!(distance < best) || Chosen(runway.Airport.Trim())) continue;
      best = distance;
      const int32_t navaid = NavaidOf(runway.Airport.Trim());
      if (navaid != 0) common.Alternates[k] = navaid;
    }
  }
}
