/*
 * Follows the kinds of legs and the tags of ROUTE rows through removal, merging and renumbering. A
 * test sets up the legs with SetPlan and, where rows matter, adds rows with the same tags, then
 * compares the outcome as text. The tags tie the two together: 16 belongs to row 1, 32 to row 2,
 * and 1 to a SID.
 */
#include "mcdu/flightplan/route_rows.h"

#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/plan_fixture.h"

class RouteRowsTest : public PlanTest {
 protected:
  static void AddRow(const char* via, const char* to, int tag) {
    RouteExtraRec row;
    row.Via = via;
    row.To = to;
    row.RowTag = static_cast<int16_t>(tag);
    plan.RouteExtra.Add(row);
  }
  // "DIRECT AAA 16, UL9 CCC 32"
  static std::string Rows() {
    std::string line;
    for (const RouteExtraRec& row : plan.RouteExtra) {
      if (!line.empty()) line += ", ";
      // A blank row gives two spaces and its tag, hence the three spaces behind a comma in the
      // expected texts.
      line += row.Via.Str() + " " + row.To.Str() + " " + std::to_string(row.RowTag);
    }
    return line;
  }
};

TEST_F(RouteRowsTest, ARowGoesWithItsLegsAndAllLaterOnes) {
  SetPlan({{"AAA", 16}, {"AAA", 32}, {"BBB", 32}, {"CCC", 32}, {"---"}, {"DDD", 1600}, {"EXXB", 0, 13}});
  AddRow("DIRECT", "AAA", 16);
  AddRow("UL9", "CCC", 32);
  // Row 1 ends with AAA, where the airway of row 2 begins. That leg goes back to kind 16 and is
  // merged with its neighbour, while BBB, CCC and the gap are removed.
  RemoveEmptyRouteExtra(2);
  EXPECT_EQ(PlanKinds(), "AAA 16, DDD 1600, EXXB 0");
  CleanUpRouteExtra();
  EXPECT_EQ(Rows(), "DIRECT AAA 16");
}

TEST_F(RouteRowsTest, EqualNeighboursAreMerged) {
  const struct {
    PlanLeg first, second;
    int active;
    const char* kinds;
  } cases[] = {
      {{"COMPT", 1}, {"COMPT", 16}, 1, "COMPT 1"},
      {{"COMPT", 16}, {"COMPT", 32}, 1, "COMPT 32"},
      {{"COMPT", 16, 128}, {"COMPT", 32}, 1, "COMPT 16"},
      {{"COMPT", 16}, {"COMPT", 16, 128}, 1, "COMPT 16, COMPT 16"},
      {{"COMPT", 16}, {"COMPT", 0}, 2, "COMPT 16, COMPT 0"},  // a direct-to back to the fix just passed
  };
  for (const auto& c : cases) {
    // The later leg stays, unless the earlier one is a SID's (kind 1) or has a hold (code 128).
    // Nothing is merged when the later one has the hold or is active.
    SetPlan({c.first, c.second}, c.active);
    RemoveEmptyRouteExtra(-1);
    EXPECT_EQ(PlanKinds(), c.kinds);
  }
}

TEST_F(RouteRowsTest, TheMergedLegKeepsTheConstraint) {
  SetPlan({{"COMPT", 16, 17 + 512}, {"COMPT", 32}});
  plan.FlightLegs[1].AltCstr = -5000;
  plan.FlightLegs[1].Speed = -250;
  RemoveEmptyRouteExtra(0);
  EXPECT_EQ(plan.FlightLegs[1].AltCstr, -5000);
  EXPECT_EQ(plan.FlightLegs[1].Code, 529);
  EXPECT_EQ(plan.FlightLegs[1].Speed, -250);
  // One of its own wins.
  SetPlan({{"COMPT", 16}, {"COMPT", 32}});
  plan.FlightLegs[1].AltCstr = -5000;
  plan.FlightLegs[2].AltCstr = -7000;
  RemoveEmptyRouteExtra(0);
  EXPECT_EQ(plan.FlightLegs[1].AltCstr, -7000);
}

TEST_F(RouteRowsTest, TheGapsAroundAnApproachGoWithIt) {
  // The gap between ALFAA and BRAVO has no approach leg beside it and stays.
  SetPlan({{"ALFAA"}, {"---"}, {"BRAVO"}, {"", 1600}, {"---"}, {"EXXB", 0, 8}});
  RemoveEmptyRouteExtra(-1);
  EXPECT_EQ(Plan(), "ALFAA --- BRAVO EXXB");
}

TEST_F(RouteRowsTest, RowsFollowTheLegs) {
  SetData.SidName = "TEST1A";
  SetPlan({{"ALFAA", 1}, {"BRAVO", 3}, {"VRA", 48}, {"VRB", 64}, {"EXXB", 0, 13}});
  AddRow("TEST1A.GONE", "GONE", 1);
  AddRow("", "", 1);
  AddRow("UL9", "LOST", 48);   // its last fix has gone, an earlier one is left
  AddRow("UM1", "AWAY", 320);  // nothing is left of it
  AddRow("DIRECT", "VRB", 64);
  AddRow("", "", 0);
  CleanUpRouteExtra();
  EXPECT_EQ(Rows(), "TEST1A.BRAVO BRAVO 1,   1, UL9 VRA 48, DIRECT VRB 64,   0");
  // Without a SID its two rows go, and UL9 moves up from row 3 to row 1: its tag changes from 48
  // to 16, and the kind of VRA with it.
  SetData.SidName = "";
  CleanUpRouteExtra();
  EXPECT_EQ(Rows(), "UL9 VRA 16, DIRECT VRB 32,   0");
  EXPECT_EQ(PlanKinds(), "ALFAA 1, BRAVO 3, VRA 16, VRB 32, EXXB 0");
}

TEST_F(RouteRowsTest, ASidThatEndsAtTheDirectRowTakesItsPlace) {
  SetData.SidName = "TEST1A";
  SetPlan({{"COMPT", 1}, {"COMPT", 48}, {"MID", 64}, {"KONAN", 64}, {"EXXB", 0, 13}});
  AddRow("TEST1A.COMPT", "COMPT", 1);
  AddRow("", "", 1);
  AddRow("DIRECT", "COMPT", 48);
  AddRow("UL9", "KONAN", 64);
  // Neither call changes anything: the direct row ends at COMPT and not at MID, and row 1 is not
  // blank.
  CheckforLink(2, "MID");
  CheckforLink(1, "COMPT");
  EXPECT_EQ(plan.RouteExtra.Last(), 4);
  CheckforLink(2, "COMPT");
  EXPECT_EQ(Rows(), "TEST1A.COMPT COMPT 1, UL9 KONAN 32");
  // The direct row's leg now has kind 0, which is no row's, and stays until equal neighbours are
  // merged.
  EXPECT_EQ(PlanKinds(), "COMPT 1, COMPT 0, MID 32, KONAN 32, EXXB 0");
}
