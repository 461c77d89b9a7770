// Ordinary flights, on which the pilot changes nothing: each lands on its runway, passes every fix, keeps its limits
// and is predicted in time.
//
// The ordinary run flies a few. MCDU_WHOLE_FLEET=1 adds every company route, and found routes to every approach, some
// in wind and in warm or cold air; tools/fly_fleet flies them all and sums their figures up.
#include <algorithm>
#include <cstdio>
#include <functional>
#include <iterator>
#include <ostream>
#include <string>
#include <vector>

#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/fleet/pilot.h"

void PrintTo(const Trip& trip, std::ostream* out) {
  *out << trip.Name();
}

namespace {

class Fleet : public FleetFlight, public testing::WithParamInterface<Trip> {};

TEST_P(Fleet, FliesFromRunwayToRunway) {
  SetFlightUp(GetParam());
  const std::string planned = Plan();
  ASSERT_THAT(planned, testing::Not(testing::HasSubstr("---")));
  TakeOff();
  FlyUntil([this] { return standIn->OnGround(); }, 4 * 60);
  ASSERT_FALSE(HasFatalFailure()) << planned;
  watch->NoteLanding(SetData.DestIcao.Str(), std::string(SetData.DestRwy.Trim()));
  std::printf("figures|%s\n", watch->Figures().c_str());
  EXPECT_EQ(Plan(), planned);
  EXPECT_GE(SetData.ActiveLeg, plan.FlightLegs.Last() - 1);
  EXPECT_LT(DistanceTo(PointOf(plan.FlightLegs[plan.FlightLegs.Last()])), 1.5);
  EXPECT_LT(watch->Of(Check::besideRunway).value, 0.05);
  EXPECT_NEAR(watch->Highest(), SetData.CruiseAlt, 300);
  EXPECT_EQ(watch->Faults(), "") << planned;
  if (!GetParam().approach.empty()) {
    EXPECT_THAT(GetParam().approach, testing::EndsWith(SetData.DestRwy.Str()));
  }
}

std::vector<Trip> Trips() {
  std::vector<Trip> trips = {{"LOWWEDDF1", "340", "", "", "29"},
                             {"EDDFLSZH1", "240", "ILS14", "RILA1Z", "25C", "ANEK1F"},
                             {"LOWW/EDDM", "300", "VOR26L", "NAPS1A"},
                             {"LOWW/EDDM", "300", "VOR26L", "NAPS1A", "", "", {0, 100}},
                             {"EGLLLOWW1", "350", "ILS16", "MABO1W", "27R", "DET1J", {0, 0, -20}}};
  if (FromEnvironment("MCDU_WHOLE_FLEET", 0) == 0) return trips;
  trips.insert(trips.end(), {{"EGLLLOWW1", "370"},
                             {"EDDFLSZH1", "240"},
                             {"LOWWEDDF1", "340"},
                             {"LFPGEDDM1", "350"},
                             {"EHAMLOWW1", "390"},
                             {"EHAM/EGLL", "310", "ILS27R", "LOGA2H", "24", "LOGA1V"}});
  const auto listed = [&](const Trip& trip) {
    return std::any_of(trips.begin(), trips.end(), [&](const Trip& other) { return other.Name() == trip.Name(); });
  };
  for (const auto& more : {CompanyTrips(), FoundTrips(), WeatherTrips()})
    std::copy_if(more.begin(), more.end(), std::back_inserter(trips), std::not_fn(listed));
  return trips;
}
INSTANTIATE_TEST_SUITE_P(Trips, Fleet, testing::ValuesIn(Trips()), [](const auto& trip) { return trip.param.Name(); });

}  // namespace
