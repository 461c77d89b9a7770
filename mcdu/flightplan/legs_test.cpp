/*
 * Sets up short plans and checks how InsertLegs and RemoveLeg move whatever points at a row of
 * FlightLegs. Expected values are rows, counted from 1.
 */
#include "mcdu/flightplan/legs.h"

#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"
#include "tests/plan_fixture.h"

using LegsTest = PlanTest;

TEST_F(LegsTest, TheActiveLegStaysTheSameLeg) {
  const struct {
    int active, row, count;  // a negative count removes the row
    int expected;
  } cases[] = {{3, 2, 2, 5}, {3, 3, 2, 3}, {3, 9, 1, 3}, {3, 1, -1, 2}, {3, 3, -1, 3}, {4, 4, -1, 3}, {2, 9, -1, 2}};
  // With row 3 active, two legs inserted at row 2 push it to 5, while two at row 3 leave 3, now a
  // new leg. Removing the active last leg of four gives 3.
  for (const auto& c : cases) {
    SetPlan({{"ALFAA"}, {"BRAVO"}, {"VRB"}, {"EXXB"}}, c.active);
    c.count < 0 ? RemoveLeg(c.row) : InsertLegs(c.row, c.count);
    EXPECT_EQ(SetData.ActiveLeg, c.expected) << c.active << " " << c.row << " " << c.count;
  }
}

TEST_F(LegsTest, NewLegsAreClearedAndInsertedWithinThePlan) {
  SetPlan({{"ALFAA"}, {"BRAVO"}});
  InsertLegs(9, 1);
  InsertLegs(-3, 1);
  ASSERT_EQ(plan.FlightLegs.Last(), 4);
  EXPECT_EQ(Plan(), "ALFAA BRAVO ");
  // Code 0 would have guidance remove the leg before it is filled.
  EXPECT_EQ(plan.FlightLegs[1].Ident.Full(), "        ");
}

TEST_F(LegsTest, WhatPointsAtALaterRowMovesWithIt) {
  SetPlan({{"ALFAA"}, {"BRAVO"}, {"VRB"}, {"EXXB"}}, 4);
  SetData.SelectedLeg = 3;
  for (const int16_t row : {1, 2, 4}) {
    LegRec pseudo;
    pseudo.Code = row;
    // Code holds a row here. Removing row 2 turns 1, 2, 4 into 1, 2, 3: what pointed at the
    // removed row then means its successor.
    predictions.PublishedPseudoLegs.Add(pseudo);
  }
  RemoveLeg(2);
  EXPECT_EQ(SetData.SelectedLeg, 2);
  EXPECT_EQ(predictions.PublishedPseudoLegs[1].Code, 1);
  EXPECT_EQ(predictions.PublishedPseudoLegs[2].Code, 2);
  EXPECT_EQ(predictions.PublishedPseudoLegs[3].Code, 3);
}
