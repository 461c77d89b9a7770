#include "mcdu/flightplan/secondary.h"

#include "mcdu/flightplan/plan_fixture.h"

using SecondaryTest = PlanTest;

TEST_F(SecondaryTest, EditsOfTheSecondaryPlanStayThere) {
  SetPlan({{"VRA"}, {"VRB"}}, 2);
  flightplan.SecLegs = flightplan.FlightLegs;
  flightplan.SecSetData.ActiveLeg = 1;
  flightplan.RouteExtra.Resize(2);
  SetPlan({{"ALFAA"}, {"BRAVO"}, {"EXXB"}}, 3);

  SetSecondary();  // the pilot does not look at it
  EXPECT_FALSE(flightplan.SecondaryShown);
  side.ShowSecondary = true;
  SetSecondary();
  SetSecondary();
  EXPECT_EQ(Plan(), "VRA VRB");
  EXPECT_EQ(SetData.ActiveLeg, 1);
  RemoveLeg(1);
  CduData.CostIndex = 31;
  flightplan.RouteExtra.Clear();
  ReSetSecondary();
  ReSetSecondary();
  EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB");
  EXPECT_EQ(Idents(flightplan.SecLegs), "VRB");
  EXPECT_EQ(SetData.ActiveLeg, 3);
  EXPECT_EQ(CduData.CostIndex, 0);
  EXPECT_EQ(flightplan.SecCduData.CostIndex, 31);
  EXPECT_EQ(flightplan.RouteExtra.Last(), 2);
  EXPECT_TRUE(side.ShowSecondary);
}
