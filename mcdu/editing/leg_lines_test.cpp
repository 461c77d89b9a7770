/*
 * Runs lines of text through AddWpt and checks the resulting legs, constraints, labels and
 * messages. The lines of a test work on one shared plan, so later expectations rest on the legs
 * that earlier lines have placed.
 */
#include "mcdu/editing/leg_lines.h"

#include <algorithm>

#include "mcdu/flightplan/route_rows.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/stored.h"
#include "tests/plan_fixture.h"

class LegLinesTest : public PlanTest {
 protected:
  void SetUp() override {
    PlanTest::SetUp();
    SetData.SidName = "TEST1A";
    SetData.StarName = "STAR1B";
    SetData.ApprName = "ILS27";
    SetPlan({{"EXXB", 0, 13}});
  }
  static long MissingMessages() {
    return std::count(unitRecorder.calls.begin(), unitRecorder.calls.end(), "AddMsg 1 1");
  }
};

TEST_F(LegLinesTest, ProceduresGoWhereTheyBelong) {
  AddWpt("1>   RW18 ALFAA @5000A  BRAVO &O");
  EXPECT_EQ(PlanKinds(), "ALFAA 1, BRAVO 1, EXXB 0");
  EXPECT_EQ(plan.FlightLegs[1].AltCstr, -5000);
  EXPECT_EQ(plan.FlightLegs[1].Code, 529);
  EXPECT_EQ(plan.FlightLegs[2].Code, 65);
  EXPECT_EQ(plan.FlightLegs[2].Name, "/trTEST1A");
  EXPECT_EQ(SetData.SelectedLeg, 2);

  // BRAVO already ends the SID and is shared, not inserted twice; only VRA is new, at row 3.
  AddWpt("3>   BRAVO VRA @250/");
  EXPECT_EQ(PlanKinds(), "ALFAA 1, BRAVO 1, VRA 3, EXXB 0");
  EXPECT_EQ(plan.FlightLegs[3].Speed, -250);

  AddWpt("X1>   VRB @FL100B");
  EXPECT_EQ(PlanKinds(), "ALFAA 1, BRAVO 1, VRA 3, VRB 8, EXXB 0");
  EXPECT_EQ(plan.FlightLegs[4].AltCstr, -10000);
  EXPECT_EQ(plan.FlightLegs[4].Code, 33);

  // With this bit X1 means a transition: DELTA goes before VRB, the first STAR leg, which the
  // line's last word then shares.
  SetData.ProcFlags = 8;
  AddWpt("X1>   DELTA VRB");
  EXPECT_EQ(PlanKinds(), "ALFAA 1, BRAVO 1, VRA 3, DELTA 12, VRB 8, EXXB 0");
  EXPECT_EQ(plan.FlightLegs[4].Lat, 50.3);  // of two DELTA the one near the airport
  EXPECT_EQ(plan.FlightLegs[5].Code, 33);
  EXPECT_EQ(MissingMessages(), 0);
  EXPECT_FALSE(plan.AutoPickNearest || plan.RouteLoading);
}

TEST_F(LegLinesTest, AStarJoinsTheApproachAndLeavesTheGapBehindTheRoute) {
  SetPlan({{"VRA"}, {"---"}, {"DELTA", 1600}, {"RW27", 1600}, {"EXXB27", 0, 8}});
  // The search for a row stops at DELTA, the first approach leg, so VRB lands behind the gap and
  // DELTA keeps kind 1600.
  AddWpt("X1>   VRB DELTA");
  EXPECT_EQ(PlanKinds(), "VRA 0, --- 0, VRB 8, DELTA 1600, RW27 1600, EXXB27 0");
}

TEST_F(LegLinesTest, AnApproachRunsThroughTheRunwayToItsHold) {
  SetData.ApprVia = "VRB";
  AddWpt("*>   DELTA @3000 RW27 @550 (3000) .HDG270 (INTC) .CRS180 BRAVO/ARC .HLD +");
  EXPECT_EQ(PlanKinds(), "DELTA 1600, RW27 1600, (3000) 1600, (INTC) 1600, BRAV/ARC 1600, EXXB 0");
  EXPECT_EQ(plan.FlightLegs[1].Name, "/trILS27|VRB");
  EXPECT_EQ(plan.FlightLegs[2].Lon, 10.55);
  EXPECT_EQ(plan.FlightLegs[2].AltCstr, -550);
  EXPECT_EQ(plan.FlightLegs[3].Code, 321 | 1024);
  EXPECT_EQ(plan.FlightLegs[4].Code, 2049);
  EXPECT_EQ(plan.FlightLegs[4].Course, 180);
  // The leg's ident is cut to BRAV to make room for the arc mark; the hold needs the whole one.
  EXPECT_EQ(plan.ProcHoldText, "BRAVO");
}

TEST_F(LegLinesTest, ACompanyRouteIsInsertedInThreeParts) {
  SetPlan({});
  routes.CoRouteLoading = true;
  AddWpt("1> RW18 ALFAA BRAVO");
  AddWpt("R> EXXA BRAVO VRA EXXB");
  SetData.ProcFlags = 8;
  // A bare X stays the STAR itself, kind 8, even with the transition bit set.
  AddWpt("X>  VRA VRB");
  EXPECT_EQ(PlanKinds(), "ALFAA 1, BRAVO 1, VRA 0, VRB 8");
  EXPECT_TRUE(plan.FlightLegs[1].Name.Blank());
  EXPECT_EQ(MissingMessages(), 0);
}

TEST_F(LegLinesTest, EqualIdentsAlongARouteFollowTheWayFlown) {
  SetPlan({});
  example::AddNavaid(example::Navaid("FIX", "SOUTH", 41, -2));
  AddWpt("R> SOUTH DELTA");
  // SOUTH, at 41, is the reference for the next lookup, so the DELTA at 40 wins over the one at
  // 50.3.
  EXPECT_EQ(plan.FlightLegs[2].Lat, 40);
}

TEST_F(LegLinesTest, AWordWithoutALegIsReportedOnceForTheLine) {
  AddWpt("1>   ALFAA QQQQQ @3000 QQQQR BRAVO &X .FOO");
  EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB");
  EXPECT_EQ(plan.FlightLegs[1].AltCstr, 0);  // the constraint belonged to the missing fix
  EXPECT_EQ(MissingMessages(), 1);
  // No words, no '>', or one too far along to end a head: neither legs nor a second message.
  for (const char* line : {"1>       ", "", "NO TRANS", "ALFAA > VRA"}) AddWpt(line);
  EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB");
  EXPECT_EQ(MissingMessages(), 1);
}
