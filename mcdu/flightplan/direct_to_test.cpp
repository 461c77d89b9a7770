/*
 * Chooses targets on a plan of five legs with the second one active, and checks the legs left
 * over, the code and name of the new active leg and the point it starts from. A modification is
 * pending from the outset, so a choice can fall back on the saved legs.
 */
#include "mcdu/flightplan/direct_to.h"

#include "mcdu/common/packing.h"
#include "mcdu/flightplan/plan_fixture.h"

class DirectToTest : public PlanTest {
 protected:
  void SetUp() override {
    PlanTest::SetUp();
    SetPlan({{"ALFAA"}, {"BRAVO"}, {"DELTA"}, {"VRB"}, {"EXXB", 0, 13}}, 2);
    guidance.AcAlt = 12000;
    panel.SimTime = 36000;
    // What beginning a modification keeps for ERASE.
    keys.SavedLegs = flightplan.FlightLegs;
    // Its ActiveLeg tells from which row on the saved legs are searched, so it has to belong to
    // the same plan as they do.
    keys.SavedSetData = SetData;
    unitRecorder.modificationPending = true;
  }
  // MakeLeg also supplies the position, which DirtoCalc uses when the waypoint has to be inserted
  // or was moved abeam.
  static void Choose(const char* ident, const char* name = "") {
    keys.DirToLeg = MakeLeg({ident});
    keys.DirToLeg.Name = name;
    DirtoCalc();
  }
};

TEST_F(DirectToTest, TheTargetBecomesTheActiveLeg) {
  Choose("VRB");
  EXPECT_EQ(Plan(), "ALFAA VRB EXXB");
  EXPECT_EQ(SetData.ActiveLeg, 2);
  // Only the direct-to bit is left in the code.
  EXPECT_EQ(flightplan.FlightLegs[2].Code, 2);
  EXPECT_EQ(flightplan.FlightLegs[2].Name, "*ISDI");
  EXPECT_EQ(keys.DirToLeg.Name, "*ISDI");
  EXPECT_EQ(flightplan.FlightLegs[0].Ident, "T-P");
  EXPECT_EQ(guidance.FromLeg.Ident, "T-P");
  EXPECT_EQ(guidance.FromLeg.Eta, 3600);
  EXPECT_EQ(guidance.FromLeg.AltCstr, 12000);

  // Nothing confirmed yet: the next choice finds what the first one bypassed.
  Choose("DELTA");
  EXPECT_EQ(Plan(), "ALFAA DELTA VRB EXXB");
  EXPECT_EQ(SetData.ActiveLeg, 2);
  Choose("BRAVO");
  EXPECT_EQ(Plan(), "ALFAA BRAVO DELTA VRB EXXB");
  // VRA is neither in the plan nor in the copy, so it is inserted at the active row and bypasses
  // nothing.
  Choose("VRA");
  EXPECT_EQ(Plan(), "ALFAA VRA BRAVO DELTA VRB EXXB");
  EXPECT_EQ(SetData.ActiveLeg, 2);
}

TEST_F(DirectToTest, AWaypointMovedAbeamIsFlownAtItsOwnPosition) {
  Choose("VRB");
  // ABEAM PTS: the plan again, with the bypassed waypoints beside the direct course.
  flightplan.FlightLegs = keys.SavedLegs;
  // Only the plan has the moved DELTA. The saved legs still have it at 50.3, and the choice goes
  // back to them.
  flightplan.FlightLegs[3].Lat = 50.1;
  flightplan.FlightLegs[3].Name = "*ISAB";
  Choose("DELTA");
  EXPECT_EQ(Plan(), "ALFAA DELTA VRB EXXB");
  EXPECT_EQ(flightplan.FlightLegs[2].Lat, 50.3);

  // The same once EXEC has confirmed the moved one.
  flightplan.FlightLegs[2].Lat = 50.1;
  flightplan.FlightLegs[2].Name = "*ISAB";
  // Now the copy has the moved position too, so going back does not help and the latitude must
  // come from DirToLeg.
  keys.SavedLegs = flightplan.FlightLegs;
  Choose("DELTA");
  EXPECT_EQ(flightplan.FlightLegs[2].Lat, 50.3);
}

TEST_F(DirectToTest, ATargetThatTheDatabaseHoldsTwiceIsTheChosenOne) {
  SetPlan({{"ALFAA"}, {"EXXB", 0, 13}});
  // The copy from SetUp holds a DELTA. Were it left, the target would be found there and never
  // looked up in the database.
  keys.SavedLegs = flightplan.FlightLegs;
  keys.DirToLeg = MakeLeg({"DELTA"});
  keys.DirToLeg.Lat = 40;
  keys.DirToLeg.Lon = -3;
  DirtoCalc();
  EXPECT_EQ(Plan(), "DELTA ALFAA EXXB");
  EXPECT_EQ(flightplan.FlightLegs[1].Lat, 40);
  EXPECT_THAT(unitRecorder.calls, testing::ElementsAre());
}

TEST_F(DirectToTest, ConstraintsAndTheDestinationMarkStay) {
  // 529 is 512 + 16 + 1. The first two are kept by a direct-to, the 1 is dropped and the 2 for
  // direct-to is added.
  flightplan.FlightLegs[4].Code = 529;
  Choose("VRB");
  EXPECT_EQ(flightplan.FlightLegs[2].Code, 2 | 16 | 512);
  Choose("EXXB");
  EXPECT_EQ(Plan(), "ALFAA EXXB");
  // The 13 given to EXXB is 8 + 4 + 1; again only the 1 is lost.
  EXPECT_EQ(flightplan.FlightLegs[2].Code, 2 | 4 | 8);
}

TEST_F(DirectToTest, ARadialKeepsItsKind) {
  const struct {
    const char* name;
    float course;
    int inboundCourse;
    const char* start;
  } cases[] = {{"*ISIB", 270, 2700, "IN-BND"}, {"*ISOB", 90, 900, "OUT-BND"}};
  for (const auto& c : cases) {
    keys.DirToLeg = MakeLeg({"VRB"});
    keys.DirToLeg.Name = c.name;
    // Radial 90, written negative. Inbound it is flown on 270, outbound on 90, and Heading is 900
    // both times.
    keys.DirToLeg.Course = -90;
    DirtoCalc();
    const LegRec& leg = flightplan.FlightLegs[2];
    EXPECT_EQ(leg.Name, c.name);
    EXPECT_EQ(leg.Course, c.course);
    EXPECT_EQ(leg.InbdCourse, c.inboundCourse);
    EXPECT_EQ(leg.Heading, 900);
    EXPECT_EQ(leg.Code, 2048);
    EXPECT_EQ(flightplan.FlightLegs[0].Ident, c.start);
  }
}

TEST_F(DirectToTest, WithoutATargetNothingHappens) {
  const std::string before = Pack(flightplan.FlightLegs[2]) + Pack(SetData);
  // The first ident is unknown to the database and fails on insertion; the blank one is turned
  // away before the plan is searched.
  for (const char* ident : {"QQQQQ", ""}) {
    Choose(ident);
    EXPECT_EQ(Plan(), "ALFAA BRAVO DELTA VRB EXXB");
    EXPECT_EQ(SetData.ActiveLeg, 2);
    EXPECT_TRUE(guidance.FromLeg.Ident.Blank());
  }
  keys.DirToLeg = LegRec{};
  DirtoCalc();
  EXPECT_EQ(Plan(), "ALFAA BRAVO DELTA VRB EXXB");
}
