/*
 * Builds a small database of airports and runways around a destination at 50 N 8 E and checks
 * which alternates FindClosest picks, and in what order.
 */
#include "mcdu/flightplan/closest_airports.h"

#include <gtest/gtest.h>

#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/fresh_state.h"

namespace {

// The plan, the database and the aircraft are global, so the destructor clears them; otherwise
// runways of one test would turn up in the next.
class ClosestAirports : public testing::Test {
 protected:
  ClosestAirports() {
    SetData.DestIcao = "EDDF";
    SetData.DestLat = 50;
    SetData.DestLon = 8;
  }
  ~ClosestAirports() {
    ForgetState();
    SetData = {};
  }

  // Each runway lies on the meridian of the destination, so a degree of latitude is 60 NM.
  static void Runway(const char* airport, double lat, float length) {
    RunwayRec runway;
    runway.Airport = airport;
    runway.Lat = lat;
    runway.Lon = 8;
    runway.Length = length;
    navdata.Runways.Add(runway);
  }
  // The airport goes into Navaids, and its index there into AirportIndex.
  static void Airport(const char* ident) {
    NavaidRec airport;
    airport.Kind = "ICA";
    airport.Ident = ident;
    navdata.AirportIndex.Add(navdata.Navaids.Add(airport));
  }
  static std::string Alternate(int k) { return navdata.Navaids[plan.Alternates[k]].Ident.Str(); }
};

// EDDF drops out as the destination, EDFM because its runway is not longer than 7000 ft, LIRF by
// distance. EDDK has two runways but may fill one place only.
TEST_F(ClosestAirports, LongRunwaysNearTheDestinationCount) {
  for (const char* ident : {"EDDF", "EDDS", "EDDK", "EDFM", "EDDN", "LIRF"}) Airport(ident);
  Runway("EDDF", 50, 13000);
  Runway("EDFM", 50.1, 7000);
  Runway("EDDN", 52, 8000);
  Runway("EDDK", 49, 12000);
  Runway("EDDK", 49.01, 8000);
  Runway("EDDS", 49, 11000);
  Runway("LIRF", 33, 11000);  // 1020 NM
  FindClosest();
  EXPECT_EQ(Alternate(1), "EDDK");  // as near as EDDS, but first in the database
  EXPECT_EQ(Alternate(2), "EDDS");
  EXPECT_EQ(Alternate(3), "EDDN");
}

TEST_F(ClosestAirports, NoneWithoutADatabase) {
  // Old entries must give way to 0 even if no runway is found.
  plan.Alternates.fill(7);
  FindClosest();
  for (const int32_t alternate : plan.Alternates) EXPECT_EQ(alternate, 0);
}

TEST_F(ClosestAirports, HeightKeepsThemAway) {
  Airport("EDDS");
  Airport("EDDH");
  Runway("EDDS", 49, 11000);    // 60 NM, 160 NM from 40000 ft
  Runway("EDDH", 54.2, 11000);  // 252 NM
  // Adds 200 NM to EDDS, making 260. EDDH at 252 lies beyond the 250 within which height counts,
  // and so comes first.
  aircraft.AcRadarAlt = 80000;
  FindClosest();
  EXPECT_EQ(Alternate(1), "EDDH");
}

}  // namespace
