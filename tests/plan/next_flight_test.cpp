// The next flight has nothing of the last one.
#include <utility>

#include "mcdu/common/text/numbers.h"
#include "mcdu/state/entries.h"
#include "tests/plan/flight_to_vienna.h"

namespace {

constexpr char kEntered[] = "140 2/1.5UP 50 30.12 200", kNothing[] = "0  0 0.00 0";

class NextFlight : public FlightToVienna {
 protected:
  void Enter(const std::string& page, const std::string& entry, const std::string& key, int perfPage = 1) {
    side.PerfPage = static_cast<int16_t>(perfPage);
    ShowPage(page), Pass(0.5);
    Put(entry, key), Pass(0.5);
  }
  void EnterPerformance() {
    Enter("PERF", "140", "L1"), Enter("PERF", "2/1.5UP", "R3"), Enter("PERF", "50", "R4");
    Enter("PERF", "30.12", "L1", 5), Enter("PERF", "200", "R3", 5);
    ASSERT_EQ(Performance(), kEntered);
  }
  static std::string Performance() {
    return NumText(CduData.V1Entry < -1 ? -CduData.V1Entry : 0) + " " + entries.FlapsThs + " " +
           NumText(CduData.FlexTemp) + " " + Format(CduData.ApprQnh, "0.00") + " " + NumText(CduData.DhMda);
  }
};

TEST_F(NextFlight, OnTheSecondaryPlanHasNoPerformanceOfThisOne) {
  EnterPerformance();
  for (const auto& [entry, key] : {std::pair{"LOWW/EDDF", "R1"}, {"LOWWEDDF1", "L1"}}) {
    SCOPED_TRACE(entry);
    Press("SEC F-PLN"), Pass(0.5), Put("", "L1"), Pass(0.5);
    EXPECT_EQ(Performance(), kEntered) << "a copy has them";
    Press("SEC F-PLN"), Pass(0.5), Put("", "R1"), Pass(0.5);
    Put(entry, key), Pass(0.5);
    EXPECT_EQ(Performance(), kNothing);
    Press("F-PLN"), Pass(0.5);
    EXPECT_EQ(Performance(), kEntered) << "this flight keeps them";
  }
  Press("SEC F-PLN"), Pass(0.5), Put("", "L4"), Pass(0.5);
  EXPECT_EQ(Performance(), kNothing);
}

}  // namespace
