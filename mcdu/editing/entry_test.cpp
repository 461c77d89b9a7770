/*
 * Feeds typed texts to WptInput and checks the resulting plan, the scratchpad and the recorded
 * page and message calls. Most tests start from ALFAA BRAVO EXXB with BRAVO selected, so an
 * inserted leg lands in row 2 and pushes BRAVO down. The table tests rebuild that plan for each
 * entry, because an accepted entry changes the legs and the calls add up in unitRecorder. Pilot
 * and program entries are told apart by the second argument of Enter.
 */
#include "mcdu/editing/entry.h"

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/test_folder.h"
#include "tests/plan_fixture.h"

using testing::ElementsAre;

class EntryTest : public PlanTest {
 protected:
  void SetUp() override {
    PlanTest::SetUp();
    SetExamplePlan();
  }
  static void SetExamplePlan() {
    SetPlan({{"ALFAA"}, {"BRAVO"}, {"EXXB", 0, 13}});
    SetData.SelectedLeg = 2;
    side.CurrentPage = "LEGS";
    // Cleared last, so that a test sees just the calls its own entry causes.
    unitRecorder.calls.clear();
  }
  static void Enter(const char* entry, EnteredBy by = EnteredBy::pilot) { WptInput(entry, by); }
};

TEST_F(EntryTest, PutsPointsIntoThePlan) {
  // VRA lies at 50, 8. 60 NM are one degree of arc, which at latitude 50 spans 1 / cos 50 = 1.556
  // degrees of longitude, hence 9.5555; the great circle drops slightly below the parallel.
  // E00845.5 is 8 + 45.5 / 60 = 8.758333.
  const struct {
    const char *entry, *planned;
    double lat, lon;
    int code;
  } cases[] = {
      {"VRB", "ALFAA VRB BRAVO EXXB", 50.5, 9.5, 1},
      {"VRA/090/60", "ALFAA PBD01 BRAVO EXXB", 49.98960, 9.55550, 1},
      {"VRA-045/VRB-300", "ALFAA PBX01 BRAVO EXXB", 50.66274, 9.05298, 1},
      {"N5030/E00845.5", "ALFAA LLX01 BRAVO EXXB", 50.5, 8.758333, 1},
      {"S33/W070", "ALFAA LLX01 BRAVO EXXB", -33, -70, 1},
      {"EXXB27", "ALFAA RW27 BRAVO EXXB", 51.0, 10.55, 1},
      {"(3000)", "ALFAA (3000) BRAVO EXXB", 0, 0, 321},
      {"(FL120)", "ALFAA (12000) BRAVO EXXB", 0, 0, 321},
  };
  for (const auto& c : cases) {
    SetExamplePlan();
    Enter(c.entry);
    EXPECT_EQ(Plan(), c.planned) << c.entry;
    const LegRec& leg = plan.FlightLegs[2];
    EXPECT_NEAR(leg.Lat, c.lat, 1e-5) << c.entry;
    EXPECT_NEAR(leg.Lon, c.lon, 1e-5) << c.entry;
    EXPECT_EQ(leg.Code, c.code) << c.entry;
    EXPECT_EQ(plan.FoundNavs.Last(), 1) << c.entry;
    EXPECT_EQ(side.ScratchText, "") << c.entry;
    EXPECT_THAT(unitRecorder.calls, ElementsAre("ShowPage LEGS")) << c.entry;
    EXPECT_TRUE(SetData.RouteModified && predictions.PredictionsDue);
  }
}

// An altitude leg such as (3000) has zero coordinates, yet a real latitude of zero must still
// count as a position. The tolerance admits a value just off zero.
TEST_F(EntryTest, APointOnTheEquatorIsFlown) {
  Enter("N00/W030");
  EXPECT_TRUE(HasPosition(plan.FlightLegs[2]));
  EXPECT_NEAR(plan.FlightLegs[2].Lat, 0, 1e-5);
}

TEST_F(EntryTest, SetsConstraintsAndPaths) {
  // Typed speeds, altitudes and DME distances are stored negative. Behind a fix a number below 400
  // is a speed, so BRAVO/210 gives -210 but VRB/410 gives -41000; with nothing before the slash,
  // 120 is an altitude. CRS090 keeps course 90 and stores the opposite direction in tenths, 2700;
  // RAD090.LF is flown on 270 and stores 900. The DME leg also gets the 16 that FL100A sets.
  const struct {
    const char *entry, *planned;
    int code, speed;
    float altitude, course, dme;
    int inbound;
  } cases[] = {
      {"250/FL120B", "ALFAA BRAVO EXXB", 33, -250, -12000, 0, 0, 0},
      {"/5000", "ALFAA BRAVO EXXB", 1, 0, -5000, 0, 0, 0},
      {"/120", "ALFAA BRAVO EXXB", 1, 0, -12000, 0, 0, 0},
      {"/410B", "ALFAA BRAVO EXXB", 33, 0, -41000, 0, 0, 0},
      {"VRB/410", "ALFAA VRB BRAVO EXXB", 1, 0, -41000, 0, 0, 0},
      {"210/", "ALFAA BRAVO EXXB", 1, -210, 0, 0, 0, 0},
      {"BRAVO/210", "ALFAA BRAVO EXXB", 1, -210, 0, 0, 0, 0},
      {"BRAVO/.78", "ALFAA BRAVO EXXB", 1, -780, 0, 0, 0, 0},
      {"VRB/FL100A", "ALFAA VRB BRAVO EXXB", 529, 0, -10000, 0, 0, 0},
      {"VRB.CRS090", "ALFAA VRB BRAVO EXXB", 2049, 0, 0, 90, 0, 2700},
      {"VRB.RAD090.LF", "ALFAA VRB BRAVO EXXB", 2049 + 8192, 0, 0, 270, 0, 900},
      {"VRB.HDG180", "ALFAA VRB BRAVO EXXB", 1025, 0, 0, 180, 0, 0},
      {"VRB.DME12", "ALFAA VRB BRAVO EXXB", 4113, 0, 0, 0, -12, 0},
  };
  for (const auto& c : cases) {
    SetExamplePlan();
    Enter(c.entry);
    EXPECT_EQ(Plan(), c.planned) << c.entry;
    const LegRec& leg = plan.FlightLegs[2];
    EXPECT_EQ(leg.Code, c.code) << c.entry;
    EXPECT_EQ(leg.Speed, c.speed) << c.entry;
    EXPECT_EQ(leg.AltCstr, c.altitude) << c.entry;
    EXPECT_EQ(leg.Course, c.course) << c.entry;
    EXPECT_EQ(leg.Dme, c.dme) << c.entry;
    EXPECT_EQ(leg.InbdCourse, c.inbound) << c.entry;
    EXPECT_EQ(side.ScratchText, "") << c.entry;
  }
}

TEST_F(EntryTest, ARefusedEntryIsAnsweredAndChangesNothing) {
  // The form is judged before the range: N50303 cannot be read as a latitude, while N5060 can and
  // fails on its 60 minutes. VRA-225 and VRB-300 are readable too, but the two bearings do not
  // cross.
  const struct {
    const char *entry, *answer;
  } cases[] = {
      {"VRA-225/VRB-300", "*INVALID ENTRY*"},
      {"A/B/C/D", "*INVALID ENTRY*"},
      {"N50303/E0084", "*INVALID ENTRY*"},
      {"/", "*INVALID ENTRY*"},
      {"450/FL100", "*INVALID ENTRY*"},
      {"28/FL230", "*INVALID ENTRY*"},
      {"VRB/28", "*INVALID ENTRY*"},
      {"VRA/X/60", "*INVALID ENTRY*"},
      {"VRB/", "*INVALID ENTRY*"},
      {"N9030/E00845", "*ENTRY OUT OF RANGE*"},
      {"N5060/E00845", "*ENTRY OUT OF RANGE*"},
      {"VRA/361/60", "*ENTRY OUT OF RANGE*"},
      {"VRA/090/0", "*ENTRY OUT OF RANGE*"},
      {"VRA/090/1000", "*ENTRY OUT OF RANGE*"},
      {"VRA-400/VRB-300", "*ENTRY OUT OF RANGE*"},
  };
  for (const auto& c : cases) {
    SetExamplePlan();
    Enter(c.entry);
    EXPECT_EQ(side.ScratchText, c.answer) << c.entry;
    EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB") << c.entry;
    EXPECT_TRUE(plan.FoundNavs.Empty()) << c.entry;
    EXPECT_THAT(unitRecorder.calls, ElementsAre()) << c.entry;
  }
  // Row 2 is now a discontinuity, which cannot carry a constraint.
  SetPlan({{"ALFAA"}, {"---"}, {"EXXB"}});
  Enter("250/");
  EXPECT_EQ(side.ScratchText, "*NOT ALLOWED*");
}

TEST_F(EntryTest, AnUnknownIdentPostsTheMessage) {
  // XYZ is no path token, so VRB.XYZ is looked up whole as an ident. In the crossing the first
  // place is found and the second is not, which must leave no record of the first in FoundNavs.
  for (const char* entry : {"QQQQQ", "QQQQQ/090/10", "VRA-045/QQQQQ-300", "VRB.XYZ", "QQQQQ/FL100"}) {
    SetExamplePlan();
    Enter(entry);
    EXPECT_THAT(unitRecorder.calls, ElementsAre("AddMsg 1 1")) << entry;
    EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB") << entry;
    EXPECT_TRUE(plan.FoundNavs.Empty()) << entry;
  }
}

TEST_F(EntryTest, SeveralCandidatesAreLeftToThePilot) {
  Enter("DELTA");
  EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB");
  EXPECT_EQ(plan.FoundNavs.Last(), 2);
  EXPECT_EQ(plan.SelWptPage, 1);
  // The entry stays because the insertion stops before Accept, which would empty the scratchpad.
  EXPECT_EQ(side.ScratchText, "DELTA");
  EXPECT_THAT(unitRecorder.calls, ElementsAre("ShowPage SELWPT"));
}

TEST_F(EntryTest, TheRowsOwnIdentIsNotInsertedAgain) {
  side.CurrentPage = "LRWPT";
  Enter("BRAVO");
  EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB");
  // The record is made from the leg in the row, without a search of the database.
  EXPECT_EQ(plan.FoundNavs[1].Lat, 50.6);
  EXPECT_EQ(side.ScratchText, "");
  EXPECT_THAT(unitRecorder.calls, ElementsAre("ShowPage CLEAR", "ShowPage LEGS"));
  // The waypoint just passed, on the other hand, is flown again.
  SetData.ActiveLeg = SetData.SelectedLeg = 2;
  // Only the selected row is compared, so ALFAA in row 1 does not count. The new leg takes row 2
  // and is thereby the active one, with ActiveLeg unchanged.
  Enter("ALFAA");
  EXPECT_EQ(Plan(), "ALFAA ALFAA BRAVO EXXB");
  EXPECT_EQ(SetData.ActiveLeg, 2);
}

TEST_F(EntryTest, OnlyTheClrKeyDeletes) {
  // Without the key, CLR is an ident like others and is not found.
  Enter("CLR");
  EXPECT_THAT(unitRecorder.calls, ElementsAre("AddMsg 1 1"));
  screen.LastScratchKey = 30;
  SetData.SelectedLeg = 2;
  Enter("CLR", EnteredBy::program);
  EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB");
  Enter("CLR");
  EXPECT_EQ(Plan(), "ALFAA EXXB");
  // Row 9 is limited to 3, one behind the two remaining legs. There is no leg to delete there, and
  // EXXB must not go in its place.
  SetData.SelectedLeg = 9;
  Enter("CLR");
  EXPECT_EQ(Plan(), "ALFAA EXXB");
}

TEST_F(EntryTest, ARowBehindThePlanMeansItsEnd) {
  SetData.SelectedLeg = 9;
  Enter("VRB");
  EXPECT_EQ(Plan(), "ALFAA BRAVO EXXB VRB");
  EXPECT_EQ(SetData.SelectedLeg, 4);
}

// PBD01 is only in the saved legs but counts as used, so the entries become PBD02 and PBD03. The
// selected row stays 2, which puts the later point first.
TEST_F(EntryTest, MadePointsAreNumberedPastThoseThatEraseBringsBack) {
  plan.SavedLegs.Add(MakeLeg({"PBD01"}));
  Enter("VRA/090/60");
  Enter("VRA/090/70");
  EXPECT_EQ(Plan(), "ALFAA PBD03 PBD02 BRAVO EXXB");
}

TEST_F(EntryTest, AProgramsCallShowsNothing) {
  side.ScratchText = "KEPT";
  // Only VRB changes the plan. The others are unknown, ambiguous, out of range, or a constraint
  // without a fix, which a program may not put on the selected row.
  for (const char* entry : {"VRB", "QQQQQ", "DELTA", "VRA/400/10", "250/FL100"}) Enter(entry, EnteredBy::program);
  EXPECT_EQ(Plan(), "ALFAA VRB BRAVO EXXB");
  EXPECT_EQ(plan.FlightLegs[2].Speed, 0);
  EXPECT_EQ(side.ScratchText, "KEPT");
  EXPECT_THAT(unitRecorder.calls, ElementsAre());
}

TEST_F(EntryTest, BearingsAreMagneticAtThePlace) {
  const platform::TestFolder folder;
  navdata.NavDir = platform::CurrentFolder() + "\\";
  std::string grid;
  for (int cell = 0; cell < 360 * 181; ++cell) grid += "\xE4\xF8";  // -1820: 10 degrees west
  ASSERT_TRUE(WriteBytes("cdu.mag", grid));
  aircraft.AcMagVar = 9.998;

  Enter("VRA/090/60");
  double lat = 50, lon = 8;
  // Variation west counts positive and is subtracted: 090 magnetic is 90 - 10 = 80 true.
  PlaceBrgDist(lat, lon, 80, 60);
  EXPECT_NEAR(plan.FlightLegs[2].Lat, lat, 1e-3);
  Enter("VRB.HDG180");
  EXPECT_NEAR(plan.FlightLegs[2].Course, 170, 0.01);
  // VRB already stands in the selected row, so its path is replaced and no second leg appears.
  // Course keeps the 90 as typed, while InbdCourse is true and in tenths: 90 + 180 - 10 = 260.
  Enter("VRB.CRS090");
  EXPECT_EQ(plan.FlightLegs[2].Course, 90);
  EXPECT_EQ(plan.FlightLegs[2].InbdCourse, 2600);
}
