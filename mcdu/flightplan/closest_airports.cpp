/*
 * Runs over all runways once for each of the three alternates and keeps the nearest airport not
 * chosen yet. Exactly 7000 ft is too short, and of two airports equally far the first in the
 * database wins.
 */
#include "mcdu/flightplan/closest_airports.h"

#include <string_view>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr float kShortestRunway = 7000;  // ft
constexpr double kFarthest = 1000;       // NM
constexpr double kNear = 250;            // NM; up to here height counts as distance, as the aircraft has to come down
constexpr double kFeetDownPerMile = 400;

// The destination counts as chosen, so it never becomes its own alternate.
bool Chosen(std::string_view airport) {
  for (int k = 1; k <= 3; ++k) {
    if (navdata.Navaids[plan.Alternates[k]].Ident == airport) return true;
  }
  return SetData.DestIcao == airport;
}

}  // namespace

void FindClosest() {
  // Cleared first because Chosen reads all three entries: old ones would shut out their airports.
  plan.Alternates.fill(0);
  for (int k = 1; k <= 3; ++k) {
    double best = kFarthest;
    for (const RunwayRec& runway : navdata.Runways) {
      if (!(runway.Length > kShortestRunway) || runway.Airport.Blank() || runway.Airport.First() == 0) continue;
      double distance = GCDistance(SetData.DestLat, SetData.DestLon, runway.Lat, runway.Lon);
      // At 40000 ft this adds 100 NM, so an airport 60 NM away competes as one at 160.
      if (distance < kNear) distance += aircraft.AcRadarAlt / kFeetDownPerMile;
      if (!(distance < best) || Chosen(runway.Airport.Trim())) continue;
      best = distance;
      const int navaid = FindAirport(runway.Airport.Trim());
      if (navaid != 0) plan.Alternates[k] = navaid;
    }
  }
}
