/*
 * Builds an approach with AddWpt, then has SetMissedApp cut the plan behind the runway. The tests
 * check what stays in the plan, where legs without a position are placed, and which pattern the
 * closing hold gets in flight.HoldData.
 */
#include "mcdu/editing/missed_approach.h"

#include "mcdu/common/geometry.h"
#include "mcdu/editing/leg_lines.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/plan_fixture.h"

class MissedApproachTest : public PlanTest {
 protected:
  void SetUp() override {
    PlanTest::SetUp();
    SetData.DestRwyCourse = 270;
    SetPlan({{"VRB", 8}, {"EXXB27", 0, 8}});
  }
};

TEST_F(MissedApproachTest, ThePlanEndsAtTheRunway) {
  aircraft.GreenDotSpeed = 215;
  AddWpt("*>   DELTA RW27 (3000) BRAVO .HLD");
  SetMissedApp();
  EXPECT_EQ(Plan(), "VRB DELTA RW27 EXXB27");
  EXPECT_EQ(Idents(plan.MissedLegs), "(3000) BRAVO HOLD AT");
  for (const LegRec& leg : plan.MissedLegs) EXPECT_EQ(leg.Kind, 3200);

  // 2500 ft above the runway: 5 NM ahead of it.
  const LegRec& climb = plan.MissedLegs[1];
  EXPECT_NEAR(GCDistance(climb.Lat, climb.Lon, 51.0, 10.55), 5, 0.05);
  EXPECT_LT(climb.Lon, 10.55);

  const LegRec& hold = plan.MissedLegs[3];
  // The hold is a copy of the BRAVO leg: it keeps the position, but its code is replaced by the
  // hold bit alone.
  EXPECT_EQ(hold.Code, 128);
  EXPECT_EQ(hold.Lat, 50.6);
  EXPECT_EQ(flight.HoldData.Fix, "BRAVO");
  EXPECT_EQ(flight.HoldData.Speed, 215) << "with a clean wing";
  EXPECT_EQ(flight.HoldData.LegTime, 1);
  EXPECT_EQ(flight.HoldData.Turn, "R");
  EXPECT_NEAR(flight.HoldData.InboundCourse, CourseTo(climb.Lat, climb.Lon, 50.6, 8.8), 1);
}

TEST_F(MissedApproachTest, ThePublishedHoldingIsTaken) {
  NavaidRec published = example::Navaid("HLD", "BRAVO", 50.6, 8.8);
  published.Name = "BRAVO/120/D50 L ";
  example::AddNavaid(published);
  // BRAVO stands before the runway, so nothing is cut behind it. The hold mark names the last fix
  // that is no runway, and SetMissedApp adds BRAVO from that.
  AddWpt("*>   BRAVO RW27 @02000 .HLD");
  SetMissedApp();
  EXPECT_EQ(Idents(plan.MissedLegs), "BRAVO HOLD AT");
  EXPECT_EQ(flight.HoldData.InboundCourse, 120);
  EXPECT_EQ(flight.HoldData.LegDistance, 5);
  EXPECT_EQ(flight.HoldData.LegTime, 0);
  EXPECT_EQ(flight.HoldData.Turn, "L");
}

TEST_F(MissedApproachTest, AnInterceptLiesOnBothCourses) {
  // North from the runway until the course of 090 to the next fix is met.
  example::AddNavaid(example::Navaid("FIX", "NORTH", 51.5, 11.5));
  AddWpt("*>   DELTA RW27 (INTC) .CRS360 NORTH .CRS090");
  SetMissedApp();
  const LegRec& intercept = plan.MissedLegs[1];
  // Without a crossing the leg would stay at the runway, at latitude 51.0; due north it meets
  // NORTH's inbound course near 51.5.
  EXPECT_NEAR(intercept.Lon, 10.55, 0.01);
  EXPECT_NEAR(intercept.Lat, 51.5, 0.02);
}

TEST_F(MissedApproachTest, WithoutOneNothingIsLeftOfTheLast) {
  // A leftover that must go although this approach has no legs behind its runway.
  plan.MissedLegs.Add(MakeLeg({"BRAVO"}));
  AddWpt("*>   DELTA RW27");
  SetMissedApp();
  EXPECT_TRUE(plan.MissedLegs.Empty());
  EXPECT_EQ(Plan(), "VRB DELTA RW27 EXXB27");
}
