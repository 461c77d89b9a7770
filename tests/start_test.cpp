// The unit from its start to its end.
#include "mcdu/common/side.h"
#include "mcdu/lifecycle/state.h"
#include "tests/rig.h"

namespace {

using testing::HasSubstr;

TEST_F(Unit, StartsWithTheMenuAndTheDatabase) {
  EXPECT_EQ(Title(), "MCDU MENU") << Screen();
  EXPECT_EQ(Left(1), "<FMGC");
  EXPECT_GT(lifecycle.AirportIndex.Last(), 30);
  EXPECT_THAT(ReadFile("unit_test.log"), HasSubstr("MCDU loaded ok"));
}

TEST_F(Unit, APageKeyShowsItsPage) {
  Press("DATA");
  EXPECT_EQ(Title(), "DATA INDEX");
  Type("DKB");
  EXPECT_EQ(Scratchpad(), "DKB");
}

class WithoutSimulator : public Unit {
  void Prepare() override { simulatorRuns = false; }
};

TEST_F(WithoutSimulator, ReachesTheMenuAllTheSame) {
  EXPECT_EQ(Title(), "MCDU MENU");
}

}  // namespace
