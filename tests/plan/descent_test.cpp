// The predicted descent on the sample routes, whose at-or-below limits lie above the path.
#include <ostream>

#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

namespace {

struct Arrival {
  const char *name, *route, *level;
  const char *approach = nullptr, *star = nullptr;  // none: the route as it comes
};

void PrintTo(const Arrival& arrival, std::ostream* out) {
  *out << arrival.name;
}

class PredictedDescent : public Unit, public testing::WithParamInterface<Arrival> {
 protected:
  void CloseGap() {
    for (int i = 0; i < 20 && !Left(3).starts_with("---F-PLN"); ++i) Press("DOWN");
    Press("CLR"), Press("L3"), Press("EXEC");
  }
};

TEST_P(PredictedDescent, EndsNearTheRunway) {
  const Arrival& arrival = GetParam();
  Press("INIT");
  Enter(arrival.route, "L1");
  Enter("30", "L5");
  Enter(arrival.level, "L6");
  if (arrival.approach) {
    Arrivals(), Choose(arrival.approach), Choose(arrival.star), Press("R6");
    CloseGap();
  }
  ASSERT_THAT(Plan(), testing::Not(testing::HasSubstr("---")));
  Pass(5);
  constexpr double kTooHigh = 999;  // ft; from here on F-PLN marks an altitude as missed
  EXPECT_NEAR(plan.FlightLegs[plan.FlightLegs.Last()].Alt, SetData.DestElevation, kTooHigh) << Plan();
}

constexpr Arrival kArrivals[] = {{"Zurich", "EDDFLSZH1", "240"},
                                 {"Munich", "LFPGEDDM1", "350"},
                                 {"ZurichByIls", "EDDFLSZH1", "240", "ILS14", "RILA1Z"}};
INSTANTIATE_TEST_SUITE_P(Routes, PredictedDescent, testing::ValuesIn(kArrivals),
                         [](const auto& arrival) { return arrival.param.name; });

}  // namespace
