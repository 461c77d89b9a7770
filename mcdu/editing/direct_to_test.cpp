/*
 * Runs DirtoCalc on a small plan and checks which legs remain, which row is active and what the
 * target leg and the point of departure store. Choose fills plan.DirToLeg and calls DirtoCalc
 * without beginning a new modification, so repeated choices start from the same saved legs. A test
 * that swaps in another plan therefore renews plan.SavedLegs itself.
 */
#include "mcdu/editing/direct_to.h"

#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/packing.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/plan_fixture.h"

class DirectToTest : public PlanTest {
 protected:
  void SetUp() override {
    PlanTest::SetUp();
    // Row 2 is active: BRAVO is being flown to and ALFAA lies behind, so a target further on
    // bypasses the rows between.
    SetPlan({{"ALFAA"}, {"BRAVO"}, {"DELTA"}, {"VRB"}, {"EXXB", 0, 13}}, 2);
    aircraft.AcAlt = 12000;
    aircraft.SimTime = 36000;
    // What beginning a modification keeps for ERASE.
    plan.SavedLegs = plan.FlightLegs;
    plan.SavedSetData = SetData;
    unitRecorder.modificationPending = true;
  }
  static void Choose(const char* ident, const char* name = "") {
    plan.DirToLeg = MakeLeg({ident});
    plan.DirToLeg.Name = name;
    DirtoCalc();
  }
};

TEST_F(DirectToTest, TheTargetBecomesTheActiveLeg) {
  Choose("VRB");
  EXPECT_EQ(Plan(), "ALFAA VRB EXXB");
  EXPECT_EQ(SetData.ActiveLeg, 2);
  EXPECT_EQ(plan.FlightLegs[2].Code, 2);
  EXPECT_EQ(plan.FlightLegs[2].Name, "*ISDI");
  EXPECT_EQ(plan.DirToLeg.Name, "*ISDI");
  EXPECT_EQ(plan.FlightLegs[0].Ident, "T-P");
  EXPECT_EQ(flight.FromLeg.Ident, "T-P");
  EXPECT_EQ(flight.FromLeg.Eta, 3600);
  EXPECT_EQ(flight.FromLeg.AltCstr, 12000);

  // Nothing confirmed yet: the next choice finds what the first one bypassed.
  Choose("DELTA");
  EXPECT_EQ(Plan(), "ALFAA DELTA VRB EXXB");
  EXPECT_EQ(SetData.ActiveLeg, 2);
  Choose("BRAVO");
  EXPECT_EQ(Plan(), "ALFAA BRAVO DELTA VRB EXXB");
  // VRA is not in the plan, so it goes in at the active row and bypasses nothing.
  Choose("VRA");
  EXPECT_EQ(Plan(), "ALFAA VRA BRAVO DELTA VRB EXXB");
  EXPECT_EQ(SetData.ActiveLeg, 2);
}

TEST_F(DirectToTest, AWaypointMovedAbeamIsFlownAtItsOwnPosition) {
  Choose("VRB");
  // ABEAM PTS: the plan again, with the bypassed waypoints beside the direct course.
  plan.FlightLegs = plan.SavedLegs;
  plan.FlightLegs[3].Lat = 50.1;
  plan.FlightLegs[3].Name = "*ISAB";
  Choose("DELTA");
  EXPECT_EQ(Plan(), "ALFAA DELTA VRB EXXB");
  EXPECT_EQ(plan.FlightLegs[2].Lat, 50.3);

  // The same once EXEC has confirmed the moved one.
  plan.FlightLegs[2].Lat = 50.1;
  plan.FlightLegs[2].Name = "*ISAB";
  // From here on neither list holds DELTA's own latitude of 50.3.
  plan.SavedLegs = plan.FlightLegs;
  Choose("DELTA");
  EXPECT_EQ(plan.FlightLegs[2].Lat, 50.3);
}

// The position in DirToLeg decides between equal idents, so no page or message asks for a choice.
TEST_F(DirectToTest, ATargetThatTheDatabaseHoldsTwiceIsTheChosenOne) {
  SetPlan({{"ALFAA"}, {"EXXB", 0, 13}});
  plan.SavedLegs = plan.FlightLegs;
  plan.DirToLeg = MakeLeg({"DELTA"});
  plan.DirToLeg.Lat = 40;
  plan.DirToLeg.Lon = -3;
  DirtoCalc();
  EXPECT_EQ(Plan(), "DELTA ALFAA EXXB");
  EXPECT_EQ(plan.FlightLegs[1].Lat, 40);
  EXPECT_THAT(unitRecorder.calls, testing::ElementsAre());
}

TEST_F(DirectToTest, ConstraintsAndTheDestinationMarkStay) {
  plan.FlightLegs[4].Code = 529;
  Choose("VRB");
  // 529 is 512 + 16 + 1: the 1 gives way to the 2 of a direct-to, the rest stays. EXXB goes from
  // 13 to 14 likewise.
  EXPECT_EQ(plan.FlightLegs[2].Code, 2 | 16 | 512);
  Choose("EXXB");
  EXPECT_EQ(Plan(), "ALFAA EXXB");
  EXPECT_EQ(plan.FlightLegs[2].Code, 2 | 4 | 8);
}

TEST_F(DirectToTest, ARadialKeepsItsKind) {
  const struct {
    const char* name;
    float course;
    int inboundCourse;
    const char* start;
  } cases[] = {{"*ISIB", 270, 2700, "IN-BND"}, {"*ISOB", 90, 900, "OUT-BND"}};
  for (const auto& c : cases) {
    plan.DirToLeg = MakeLeg({"VRB"});
    plan.DirToLeg.Name = c.name;
    plan.DirToLeg.Course = -90;
    DirtoCalc();
    const LegRec& leg = plan.FlightLegs[2];
    EXPECT_EQ(leg.Name, c.name);
    // Radial 090 is flown inbound on 090 + 180 = 270 and outbound on 090. InbdCourse is that
    // course in tenths; Heading keeps the radial in both cases.
    EXPECT_EQ(leg.Course, c.course);
    EXPECT_EQ(leg.InbdCourse, c.inboundCourse);
    EXPECT_EQ(leg.Heading, 900);
    EXPECT_EQ(leg.Code, 2048);
    EXPECT_EQ(plan.FlightLegs[0].Ident, c.start);
  }
}

TEST_F(DirectToTest, WithoutATargetNothingHappens) {
  const std::string before = Pack(plan.FlightLegs[2]) + Pack(SetData);
  for (const char* ident : {"QQQQQ", ""}) {
    Choose(ident);
    EXPECT_EQ(Plan(), "ALFAA BRAVO DELTA VRB EXXB");
    EXPECT_EQ(SetData.ActiveLeg, 2);
    // A blank FromLeg shows that the point of departure is not stored before a target is found.
    EXPECT_TRUE(flight.FromLeg.Ident.Blank());
  }
  plan.DirToLeg = LegRec{};
  DirtoCalc();
  EXPECT_EQ(Plan(), "ALFAA BRAVO DELTA VRB EXXB");
}
