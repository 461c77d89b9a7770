/*
 * Swaps a secondary plan in, edits it and swaps it out, to see that each plan keeps its own legs,
 * records and rows.
 */
#include "mcdu/flightplan/secondary.h"

#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/plan_fixture.h"

using SecondaryTest = PlanTest;

TEST_F(SecondaryTest, EditsOfTheSecondaryPlanStayThere) {
  SetPlan({{"VRA"}, {"VRB"}}, 2);
  plan.SecLegs = plan.FlightLegs;
  plan.SecSetData.ActiveLeg = 1;
  plan.RouteExtra.Resize(2);
  SetPlan({{"ALFAA"}, {"BRAVO"}, {"EXXB"}}, 3);

  SetSecondary();  // the pilot does not look at it
  EXPECT_FALSE(plan.SecondaryShown);
  side.ShowSecondary = true;
  SetSecondary();
  // A second call must not keep the secondary plan as the active one.
  SetSecondary();
  EXPECT_EQ(Plan(), "VRA VRB");
  EXPECT_EQ(SetData.ActiveLeg, 1);
  RemoveLeg(1);
  CduData.CostIndex = 31;
  plan.RouteExtra.Clear();
  ReSetSecondary();
  // Nor may this one copy the active plan over the secondary.
  ReSetSecondary();
  EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB");
  EXPECT_EQ(Idents(plan.SecLegs), "VRB");
  EXPECT_EQ(SetData.ActiveLeg, 3);
  EXPECT_EQ(CduData.CostIndex, 0);
  EXPECT_EQ(plan.SecCduData.CostIndex, 31);
  EXPECT_EQ(plan.RouteExtra.Last(), 2);
  EXPECT_TRUE(side.ShowSecondary);
}
