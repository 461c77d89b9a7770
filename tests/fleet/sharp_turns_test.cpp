// A fix close behind a sharp turn: whoever turned back to it would lose minutes.
#include <ostream>
#include <string>

#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "tests/fleet/pilot.h"

namespace {

struct SharpTurn {
  const char* name;
  Trip trip;
  std::string directTo;  // in the cruise, with the points abeam; the turn is the one behind it
  double minutes;        // from take-off to touchdown
};
void PrintTo(const SharpTurn& turn, std::ostream* out) {
  *out << turn.name;
}
class SharpTurns : public FleetFlight, public testing::WithParamInterface<SharpTurn> {};

TEST_P(SharpTurns, CostNoFullCircleAndAreForetoldWithoutOne) {
  SetFlightUp(GetParam().trip);
  TakeOff();
  if (!GetParam().directTo.empty()) {
    FlyUntil([] { return flight.FlightPhase == 2; }, 60);
    Press("DIR"), Enter(GetParam().directTo, "L1"), Press("R3"), Press("R6"), Pass(1);
  }
  const double predicted = time + plan.FlightLegs[plan.FlightLegs.Last()].Eta * 10;
  FlyUntil([this] { return standIn->OnGround(); }, 180);
  EXPECT_NEAR(time / 60, GetParam().minutes, 1.5);
  EXPECT_NEAR(predicted / 60, time / 60, 2.5);
}
INSTANTIATE_TEST_SUITE_P(
    Flights, SharpTurns,
    testing::Values(SharpTurn{"BehindADirectTo", {"LSZH/EDDF", "350", "VOR25L", "SPES1L", "32", "VEBI2N"}, "TAU", 63},
                    SharpTurn{"OnTheRoute", {"EGLL/LSZH", "270", "VOR28", "", "27R", "DVR4G"}, "", 96}),
    [](const auto& turn) { return turn.param.name; });

}  // namespace
