/*
 * Runs SetDest and FlushRoute on small plans and compares what is left. SetPlan fills in the legs
 * and the active row, Plan and PlanKinds give them back as text with --- for a gap, and
 * unitRecorder lists the calls that reached the unit. The cases differ mainly in which legs stay:
 * those up to the selected row, up to the old arrival, or up to the leg being flown.
 */
#include "mcdu/editing/destination.h"

#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/plan_fixture.h"

using DestinationTest = PlanTest;

constexpr int kExxa = 7, kExxb = 8;  // their places in the example database

TEST_F(DestinationTest, ANewDestinationEndsThePlan) {
  SetPlan({{"ALFAA"}, {"BRAVO"}, {"EXXB", 0, 13}}, 3);
  SetData.SelectedLeg = 1;
  SetData.StarName = "STAR1B";
  SetData.ApprName = "ILS27";
  plan.MissedLegs.Add(MakeLeg({"BRAVO"}));
  side.CurrentPage = "LEGS";
  SetDest(kExxa, KeptLegs::upToSelected);
  EXPECT_EQ(Plan(), "ALFAA --- EXXA");
  EXPECT_EQ(plan.FlightLegs[3].Code, 8);
  // The airport's elevation, positive because it is no constraint.
  EXPECT_EQ(plan.FlightLegs[3].AltCstr, 364);
  EXPECT_EQ(SetData.DestIcao, "EXXA");
  EXPECT_EQ(SetData.DestLat, 49.9);
  EXPECT_TRUE(SetData.StarName.Blank() && SetData.ApprName.Blank() && plan.MissedLegs.Empty());
  EXPECT_LE(SetData.ActiveLeg, 3);
  // The modification has to begin before anything changes, or ERASE would bring back a plan
  // already altered.
  EXPECT_EQ(unitRecorder.calls.front(), "exec 1");
  EXPECT_EQ(unitRecorder.calls.back(), "ShowPage LEGS");
}

TEST_F(DestinationTest, InitKeepsTheWayUpToTheOldArrival) {
  const struct {
    int selected, active;
    bool onGround;
    const char* planned;
  } cases[] = {{1, 1, true, "ALFAA 1, BRAVO 0, --- 0, EXXA 0"},
               {4, 1, true, "ALFAA 1, BRAVO 0, --- 0, EXXA 0"},
               {1, 3, false, "ALFAA 1, BRAVO 0, DELTA 0, --- 0, EXXA 0"}};  // DELTA is being flown to
  for (const auto& c : cases) {
    // DELTA in row 3 is the first leg of the arrival, so rows 1 and 2 stay whatever is selected.
    // In flight with row 3 active, the larger of 2 and 3 counts and DELTA stays too, but as an
    // en-route leg of kind 0.
    SetPlan({{"ALFAA", 1}, {"BRAVO"}, {"DELTA", 8}, {"VRB", 1600}, {"EXXB", 0, 13}}, c.active);
    SetData.DestIcao = "EXXB";
    SetData.SelectedLeg = static_cast<int16_t>(c.selected);
    aircraft.OnGround = c.onGround;
    SetDest(kExxa);
    EXPECT_EQ(PlanKinds(), c.planned);
    EXPECT_EQ(SetData.ActiveLeg, c.active);
  }
}

TEST_F(DestinationTest, TheLegFlownStaysWhateverIsSelected) {
  // Row 4, the old destination, is active and outweighs the selected row 1, so all four legs stay.
  SetPlan({{"ALFAA"}, {"BRAVO"}, {"DELTA"}, {"EXXB", 0, 13}}, 4);
  SetData.SelectedLeg = 1;
  aircraft.OnGround = false;
  SetDest(kExxa, KeptLegs::upToSelected);
  EXPECT_EQ(Plan(), "ALFAA BRAVO DELTA EXXB --- EXXA");
  // Of the old code 13 the destination's marks are gone.
  EXPECT_EQ(plan.FlightLegs[4].Code, 1);  // the plan has one destination
  EXPECT_EQ(SetData.ActiveLeg, 4);
}

// No leg can be kept from an empty plan, but the gap is still added, since only KeptLegs::none
// leaves it out.
TEST_F(DestinationTest, AFreshRouteBeginsWithAGap) {
  SetDest(kExxb);
  EXPECT_EQ(Plan(), "--- EXXB");
}

TEST_F(DestinationTest, AnUnknownAirportChangesNothing) {
  SetPlan({{"ALFAA"}, {"EXXB", 0, 13}});
  for (const int index : {0, 9, -1}) SetDest(index);
  EXPECT_EQ(Plan(), "ALFAA EXXB");
  // Not even the modification has begun, because the index is checked first.
  EXPECT_THAT(unitRecorder.calls, testing::ElementsAre());
}

TEST_F(DestinationTest, AFlushForgetsTheRouteAlone) {
  SetPlan({{"ALFAA"}, {"EXXB", 0, 13}}, 2);
  plan.RouteExtra.Add({});
  plan.SecLegs.Add(MakeLeg({"BRAVO"}));
  flight.HoldData.Armed = -1;
  SetData.FlightNumber = "XX123";
  SetData.AltnIcao = "EXXA";
  FlushRoute();
  EXPECT_TRUE(plan.FlightLegs.Empty() && plan.RouteExtra.Empty());
  EXPECT_EQ(SetData.OrigIcao.Full(), std::string(4, kBox));
  EXPECT_EQ(SetData.DestLat, 0);
  EXPECT_EQ(SetData.ActiveLeg, 0);
  EXPECT_EQ(SetData.LegsPage, 1);
  EXPECT_EQ(flight.HoldData.Armed, 0);
  EXPECT_EQ(SetData.FlightNumber, "XX123");
  EXPECT_EQ(SetData.AltnIcao, "EXXA");
  // The secondary plan's legs are a list of their own and keep their one entry.
  EXPECT_EQ(plan.SecLegs.Last(), 1);
}
