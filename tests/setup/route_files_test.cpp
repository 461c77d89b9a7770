// SAVE COROUTE and CO ROUTE: a plan goes into files and comes back, and a load that fails leaves it alone.
#include <algorithm>
#include <array>
#include <cmath>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <limits>
#include <string>
#include <tuple>
#include <utility>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/setup/sim_plan_file.h"
#include "mcdu/setup/text_route.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "tests/full_disk.h"
#include "tests/rig.h"

namespace {

using testing::HasSubstr;
using testing::StartsWith;

// Keys are pressed on the display, and the plan is compared as one string of idents before and
// after its trip through a file. Where a test empties the plan between save and load, the idents
// it finds afterwards can only have come from the file. RouteFiles enters a route from EDDF to
// LSZH before each test, and Exports adds a data folder and checks the written route lists against
// the rows of the F-PLN page. FoundRoute begins at program start instead and takes one route
// through publishing, saving, export and import. Key presses are followed by Pass where the
// program needs time to work.
constexpr char kRoute[] = "ANEKI HERBI NATOR LSZH ";

// Every name is followed by a space and no match gives an empty string, so comparing the whole
// result also shows that no further file fits the pattern.
std::string FilesLike(const std::string& pattern) {
  std::string names;
  for (const platform::Found& file : platform::List(pattern)) names += file.name + " ";
  return names;
}

class RouteFiles : public Unit {
 protected:
  void Prepare() override {
    platform::ReadMappings("platform.txt");
    platform::MakeFolder("routes");
  }

  // Only ANEKI and NATOR are typed. HERBI comes in from the airway UY163 between them, which is
  // why kRoute has it. The plan is executed here, so tests start without a pending change and on
  // the INIT page.
  void SetUp() override {
    Unit::SetUp();
    session.SimFolder = session.FsPath = "C:\\SIM\\";
    Press("INIT"), Enter("EDDF/LSZH", "R1"), Enter("240", "L6");
    ShowPage("ROUTE"), Enter("ANEKI", "R4"), Enter("UY163.NATOR", "L5"), Press("EXEC"), Pass(2);
    ShowPage("INIT");
  }

  // What the key has written over the screen for a moment.
  std::string OnLoadSave(const std::string& key) {
    // Declared before the timer, because the timer's callback writes to it and must be gone first
    // when the function ends.
    std::string shown;
    // The message page has no title and is replaced before Press returns, so a timer has to catch
    // row 3 while the key is still at work. The last text seen is returned, or an empty string if
    // the key showed no such page, as with an import that answers in the scratchpad.
    platform::Timer look([&] {
      if (Title().empty()) shown = Left(3);
    });
    look.Interval(200), look.Enable(true);
    ShowPage("LOADSAV"), Press(key);
    return shown;
  }

  void List() { side.ScratchText.clear(), ShowSavedRoutes("INIT"); }

  // The scratchpad is emptied first, so that a message left by an earlier step does not mix with
  // the typed entry.
  void OnInit(const std::string& entry, const std::string& key) {
    side.ScratchText.clear();
    ShowPage("INIT"), Enter(entry, key);
  }

  // Plan() leaves out the origin, so the two airports are checked apart from the legs. Callers
  // must still have the route of SetUp loaded, as it is the one expected to be untouched.
  void ExpectRefusedWith(const std::string& answer) {
    EXPECT_THAT(side.ScratchText, HasSubstr(answer));
    EXPECT_EQ(Plan(), kRoute);
    EXPECT_EQ(SetData.OrigIcao.Str() + SetData.DestIcao.Str(), "EDDFLSZH");
  }
};

TEST_F(RouteFiles, ASavedRouteComesBackFromTheList) {
  SetData.CoRouteName = "EDDFL";  // too short to be listed
  OnLoadSave("L1");
  EXPECT_EQ(Title() + Plan(), std::string("INIT") + kRoute);
  // R1 empties the plan and the airports. Later tests use it before a load for that reason.
  EXPECT_EQ(OnLoadSave("R1"), "DATA FLUSHED");
  EXPECT_EQ(Plan(), "");
  List();
  // The file is listed as EDDFLSZH although the name was EDDFL, so the save has built the name
  // from the two airports.
  ASSERT_EQ(Title() + Left(1), "CO ROUTE<EDDFLSZH");
  // Only one route is listed, so the second row is empty and its key must leave the list open.
  Press("L2");
  EXPECT_EQ(Title(), "CO ROUTE");
  // Leftovers of another flight are planted here, and the load must clear each of them: the active
  // leg goes back to 1, and the arrival's name and the missed approach legs go away.
  SetData.ActiveLeg = 3, SetData.StarName = "OLD1A", plan.MissedLegs.Add({});
  Press("L1"), Pass(2);
  EXPECT_EQ(Right(1) + Plan(), std::string("EDDF/LSZH") + kRoute);
  EXPECT_EQ(SetData.ActiveLeg, 1);
  EXPECT_TRUE(SetData.StarName.Blank() && plan.MissedLegs.Empty());
  // The airway by which a fix is reached must survive the file too, not just the ident and
  // position.
  EXPECT_EQ(plan.RouteExtra[2].Via, "UY163");
  EXPECT_EQ(SetData.DestElevation, 1416);
}

// The file has the legs of the procedures, but not their names.
TEST_F(RouteFiles, ANewStarTakesThePlaceOfASavedOneAlone) {
  // The legs are those expected between NATOR and OSNEM, with --- for a discontinuity. NO STAR
  // leaves just the gap, so the whole plan reads ANEKI HERBI NATOR --- OSNEM MILNI RW14 LSZH14.
  const struct {
    const char *star, *legs;
  } cases[] = {{"AMIK1Z", "--- BODEN AMIKI "}, {"RILA1Z", "--- NATOR RILAX "}, {"NO STAR", "--- "}};
  Arrivals(), Choose("ILS14"), Choose("RILA1Z"), Press("R6");
  OnLoadSave("L1");
  for (const auto& c : cases) {
    SCOPED_TRACE(c.star);
    OnLoadSave("R1"), List(), Press("L1"), Pass(2);
    const std::string saved = Plan();
    // Without the legs of the saved arrival in the loaded plan, the replacement below would prove
    // nothing.
    ASSERT_THAT(saved, HasSubstr("RILAX OSNEM"));
    Press("F-PLN"), Press("L6"), Press("R1"), Choose("ILS14"), Choose(c.star);
    EXPECT_EQ(side.CurrentPage + " " + Plan(),
              "STAR ANEKI HERBI NATOR " + std::string(c.legs) + "OSNEM MILNI RW14 LSZH14 ");
    // L6 on LEGS drops the change that was not executed, and the loaded plan must return whole,
    // with the legs of the saved arrival.
    ShowPage("LEGS"), Press("L6");
    EXPECT_EQ(Plan(), saved);
  }
}

// The same departure is held twice, once as chosen by keys with its names and once as loaded from
// the file. Each change is made to both copies and must give the same plan, so no expected legs
// need to be written out.
TEST_F(RouteFiles, ASavedDepartureIsOneLikeAnyOther) {
  const std::initializer_list<std::function<void()>> changes = {
      [&] { Choose("07C"); }, [&] { Choose("25C"), Press("R6"); }, [&] { Press("R6"); }, [&] { Press("L1"); }};
  Departures(), Choose("25C"), Choose("ANEK1F"), Press("R6");
  OnLoadSave("L1");
  // The pair copies both objects, so the key presses that follow cannot alter the snapshot.
  const auto named = std::pair(plan, SetData);
  OnLoadSave("R1"), List(), Press("L1"), Pass(2);
  const auto saved = std::pair(plan, SetData);
  for (const auto& change : changes) {
    // The functions have no names, so the trace shows the index of the case, taken from its place
    // in the list's array.
    SCOPED_TRACE(&change - changes.begin());
    std::string plans[2];
    for (const bool fromFile : {false, true}) {
      // The flag doubles as the index: false puts the plan built by keys into plans[0], and true
      // puts the one from the file into plans[1].
      std::tie(plan, SetData) = fromFile ? saved : named;
      ASSERT_THAT(Plan(), HasSubstr("DF401"));
      Departures(), change(), Pass(1);
      plans[fromFile] = Plan();
    }
    EXPECT_EQ(plans[1], plans[0]);
  }
}

TEST_F(RouteFiles, ANewSidTakesThePlaceOfASavedOne) {
  Departures(), Choose("25C"), Choose("ANEK1F"), Press("R6");
  OnLoadSave("L1");
  // The file holds the legs of ANEK1F. Choosing it again must not double them, and choosing SULU1F
  // must leave no DF401 behind, giving (1200) FFM SULUS ANEKI HERBI NATOR LSZH.
  for (const auto& [sid, legs] : {std::pair{"ANEK1F", "(1200) DF401 "}, {"SULU1F", "(1200) FFM SULUS "}}) {
    OnLoadSave("R1"), List(), Press("L1"), Pass(2);
    Departures(), Choose("25C"), Choose(sid), Press("R6"), Pass(1);
    EXPECT_EQ(Plan(), std::string(legs) + kRoute);
  }
}

TEST_F(RouteFiles, ANewAirportTakesTheNameAwaySoThatTheSaveSparesTheOtherRoute) {
  OnLoadSave("L1");
  const std::string saved = ReadFile("routes/EDDFLSZH.cfp");
  const auto revise = [&] { Press("F-PLN"), Press("L2"); };
  // Each case changes an airport in another way, and name is the file name expected afterwards,
  // four letters of the origin and four of the destination. ENABLE ALTN, for instance, makes the
  // alternate EDDH the destination, hence EDDFEDDH.
  const struct {
    const char* way;
    std::function<void()> change;
    std::string name;
  } cases[] = {
      {"FROM/TO", [&] { OnInit("EDDF/EDDM", "R1"); }, "EDDFEDDM"},
      {"destination alone", [&] { OnInit("/LOWW", "R1"); }, "EDDFLOWW"},
      {"origin", [&] { OnInit("EDDM/LSZH", "R1"); }, "EDDMLSZH"},
      {"origin on ROUTE", [&] { ShowPage("ROUTE"), Enter("LOWW", "L1"); }, "LOWWLSZH"},
      {"destination on ROUTE", [&] { ShowPage("ROUTE"), Enter("EHAM", "R1"); }, "EDDFEHAM"},
      {"NEW DEST", [&] { revise(), Enter("EGLL", "R4"); }, "EDDFEGLL"},
      {"ENABLE ALTN", [&] { OnInit("EDDH", "L2"), revise(), Press("L4"); }, "EDDFEDDH"},
      {"secondary", [&] { ShowPage("SINDEX"), Press("L1"), OnInit("/LFPG", "R1"); }, "EDDFLFPG"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.way);
    // The first file is written afresh and loaded in each round, so the plan bears the name
    // EDDFLSZH before the change and one failed case does not spoil the next.
    WriteBytes("routes\\EDDFLSZH.cfp", saved);
    ASSERT_TRUE(LoadRouteByName("EDDFLSZH"));
    c.change(), Press("EXEC"), OnLoadSave("L1");
    // The pattern ends in a star, so the check fails as well if a second file beginning with the
    // new name was written.
    EXPECT_EQ(FilesLike("routes\\" + c.name + "*"), c.name + ".cfp ");
    EXPECT_TRUE(ReadFile("routes/EDDFLSZH.cfp") == saved);
  }
}

TEST_F(RouteFiles, TheNameStaysWithTheSameDestinationAndComesBackWithErase) {
  OnLoadSave("L1");
  // Entering the same pair again is no new route, so the name stays and the next save goes to the
  // same file.
  OnInit("EDDF/LSZH", "R1"), Press("EXEC");
  EXPECT_EQ(SetData.CoRouteName, "EDDFLSZH");
  // The new destination is not executed. L6 on LEGS takes it back, and the name has to return
  // together with LSZH.
  OnInit("/EDDM", "R1"), ShowPage("LEGS"), Press("L6");
  EXPECT_EQ(SetData.CoRouteName.Str() + " " + SetData.DestIcao.Str(), "EDDFLSZH LSZH");
}

// Three sources can answer to a name: the catalogue, a plan file and a text file. The files are
// deleted one by one to show the order: the very name in the catalogue, then the plan file, then
// the text file, and last a catalogue route that merely begins with the name.
TEST_F(RouteFiles, ASavedRouteOfExactlyTheNameTypedComesBeforeOneThatOnlyBeginsSo) {
  const auto load = [&](const std::string& name) {
    OnLoadSave("R1"), OnInit(name, "L1"), Pass(1);
    return Plan();
  };
  OnLoadSave("L1");
  platform::Copy("routes\\EDDFLSZH.cfp", "routes\\EDDFLSZH1.cfp");
  WriteFile("routes/EDDF-LSZH.sbp", "EDDF:LSZH:400\nI:DKB:49.14:10.24\n");
  const std::string ofCatalogue = load("EDDFLSZH1");
  // A saved file does not keep the names of procedures, so a SID name shows that the catalogue's
  // route was loaded and not the copy made above.
  EXPECT_EQ(SetData.SidName, "ANEK1F") << "the catalogue has the very name";
  EXPECT_EQ(load("EDDFLSZH"), kRoute);
  platform::Delete("routes\\EDDFLSZH.cfp");
  // The text file is called EDDF-LSZH but is found under the name without the hyphen.
  EXPECT_EQ(load("EDDFLSZH"), "DKB LSZH ");
  platform::Delete("routes\\EDDF-LSZH.sbp");
  EXPECT_EQ(load("EDDFLSZH"), ofCatalogue);
}

// Madrid and Barcelona are not in the sample.
TEST_F(RouteFiles, AnAirportThatTheDatabaseLacksLiesWhereTheFileSaysOrIsRefused) {
  const auto point = [](const char* ident, double lat, double lon, int16_t code = 0) {
    LegRec leg = ClearedLeg();
    leg.Ident = ident, leg.Lat = lat, leg.Lon = lon, leg.Code = code;
    return leg;
  };
  // A plan file is nothing but packed leg records one after another, so a test can build one by
  // joining them.
  const auto planFile = [](const std::string& name, std::initializer_list<LegRec> legs) {
    std::string bytes;
    for (const LegRec& leg : legs) bytes += Pack(leg);
    WriteBytes("routes\\" + name + ".cfp", bytes);
  };
  // Each of the next four files leaves one airport without a usable place: it is missing from the
  // text, has a blank first record, or is given as 0/0, which counts as no position. The load must
  // be refused, not put the airport at 0/0.
  const LegRec frankfurt = point("EDDF", 50, 8.5), fix = point("DKB", 49.14, 10.24), madrid = point("LEMD", 40.5, -3.5);
  WriteFile("routes/EDDF-LEMD1.sbp", "x\nI:DKB:49.14:10.24\n");
  WriteFile("routes/LEMD-EDDF1.sbp", "x\nI:LEMD:0:0\nI:DKB:49.14:10.24\n");
  planFile("LEBLLEMD1", {{}, fix, madrid});
  planFile("EDDFLEBL1",
           {frankfurt, fix, point("EDDF", 50, 8.5, kTrailerOrigin), point("LEBL", 0, 0, kTrailerDestination)});
  for (const char* name : {"EDDFLEMD1", "LEMDEDDF1", "LEBLLEMD1", "EDDFLEBL1"}) {
    SCOPED_TRACE(name);
    OnInit(name, "L1");
    ExpectRefusedWith("NOT IN DATA BASE");
  }

  // These files do place the unknown airports, as first and last fix or in the trailer records at
  // the end of a plan file. In LEBLLEMD4 the first record is blank, so the origin can only come
  // from its trailer.
  WriteFile("routes/EDDF-LEMD.sbp", "x\nI:DKB:49.14:10.24\nI:LEMD:40.5:-3.5\n");
  WriteFile("routes/LEBL-LEMD2.sbp", "x\nI:LEBL:41.25:2\nI:DKB:49.14:10.24\nI:LEMD:40.5:-3.5\n");
  planFile("LEBLLEMD3", {point("LEBL", 41.25, 2), fix, madrid});
  planFile("LEBLLEMD4",
           {{}, fix, point("LEBL", 41.25, 2, kTrailerOrigin), point("LEMD", 40.5, -3.5, kTrailerDestination)});
  for (const std::string name : {"EDDFLEMD", "LEBLLEMD2", "LEBLLEMD3", "LEBLLEMD4"}) {
    SCOPED_TRACE(name);
    // Another destination is executed first, so the place of LEMD cannot be left over from the
    // round before.
    OnInit("EDDF/LOWW", "R1"), Press("EXEC"), OnInit(name, "L1"), Pass(1);
    EXPECT_EQ(Right(1) + Plan(), name.substr(0, 4) + "/LEMDDKB LEMD ");
    EXPECT_EQ(std::pair(Leg("LEMD").Lat, Leg("LEMD").Lon), std::pair(40.5, -3.5));
    // The numbers 40.5, -3.5 and 41.25 are exact in binary, so they can be compared without a
    // tolerance. The files give no elevation for the airport, and it must be 0 and not that of
    // LOWW.
    EXPECT_EQ(std::pair(SetData.DestLat, SetData.DestElevation), std::pair(40.5, 0.0));
    // EDDF is in the database, so its latitude is taken from there. In the other cases the origin
    // is LEBL, at the place the file gives.
    EXPECT_EQ(SetData.OrigLat, name == "EDDFLEMD" ? 50.0333 : 41.25);
  }
}

TEST_F(RouteFiles, ASavedRouteFromAnotherOriginBeginsANewFlight) {
  OnLoadSave("L1");
  OnInit("LSZH/EDDM", "R1"), Press("EXEC"), OnLoadSave("L1");
  WriteFile("routes/LSZH-LOWW.sbp", "x\nI:DKB:49.14:10.24\n");
  WriteFile("routes/EDDF-LOWW.sbp", "x\nI:DKB:49.14:10.24\n");
  const auto byLoadKey = [&] { Pass(1), ShowPage("ROUTE"), Enter("LSZHLOWW", "L2"), Press("R6"); };
  // The flag anew says whether the data of the flight must go. It is true where the primary plan
  // gets another origin, also when the old route was cleared before, and false for the same origin
  // or a load into the secondary plan.
  const struct {
    const char* way;
    std::function<void()> load;
    const char* planned;
    bool anew;
  } cases[] = {
      {"plan file", [&] { OnInit("LSZHEDDM", "L1"); }, "--- EDDM ", true},
      {"text file", [&] { OnInit("LSZHLOWW", "L1"); }, "DKB LOWW ", true},
      {"ROUTE", byLoadKey, "DKB LOWW ", true},
      {"list, the old route cleared", [&] { ShowPage("INIT"), Press("CLR"), Press("L1"), List(), Press("L3"); },
       "--- EDDM ", true},
      {"same origin", [&] { OnInit("EDDFLOWW", "L1"); }, "DKB LOWW ", false},
      {"secondary", [&] { ShowPage("SINDEX"), Press("L1"), OnInit("LSZHLOWW", "L1"), BackToPrimaryPlan(); }, kRoute,
       false},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.way);
    // Puts the origin back to EDDF, so that each case starts from the same flight whatever the one
    // before has loaded.
    ASSERT_TRUE(LoadRouteByName("EDDFLSZH"));
    OnInit("LH1", "L3");
    CduData.DhMda = 1800, CduData.ApprQnh = 1003, CduData.V1Entry = CduData.VappEntry = 141;
    c.load(), Pass(1);
    EXPECT_EQ(Plan(), c.planned);
    // Each entry is true if that value was kept. All five must agree, so a load that clears only
    // some of them fails in either direction.
    EXPECT_THAT((std::array{CduData.DhMda == 1800, CduData.ApprQnh == 1003, CduData.V1Entry == 141,
                            CduData.VappEntry == 141, SetData.FlightNumber == "LH1"}),
                testing::Each(!c.anew));
  }
}

TEST_F(RouteFiles, TheListPagesAndItsKeysLoadTheFileThatWasListed) {
  OnLoadSave("L1");
  for (char c = 'A'; c < 'J'; ++c)
    platform::Copy("routes\\EDDFLSZH.cfp", std::string("routes\\EDDFLSZH_") + c + ".cfp");
  // Neither of these may be listed: the first belongs to another pair of airports than the one
  // entered, and the second has too short a name.
  for (const char* other : {"EDDFEDDM.cfp", "LSZH.cfp"})
    platform::Copy("routes\\EDDFLSZH.cfp", "routes\\" + std::string(other));
  // Only DKB should remain as a fix. EDDF is the origin, TWICE lies on the same spot as DKB, one
  // line has no ident and NOWHERE has no position.
  WriteFile("routes/EDDF-LSZH.sbp",
            "x\nI:EDDF:50.03:8.57\nI:DKB:49.14:10.24\nI:TWICE:49.14:10.24\nI::1:1\nI:NOWHERE\n");
  List();
  EXPECT_EQ(Left(1) + Left(2) + Left(3) + Right(5) + Right(6), "<EDDFLSZH<EDDFLSZH<EDDFLSZH_AEDDFLSZH_H>MORE>");
  Press("R6");
  EXPECT_EQ(Left(1) + Left(2), "<EDDFLSZH_I");
  // R6 on the last page goes round to the first. The two top rows read the same, and L2 must load
  // the text file, not the plan file of that name.
  Press("R6"), Press("L2"), Pass(2);
  EXPECT_EQ(Plan(), "DKB LSZH ");
  // The first line of the text file holds no level, so the FL240 entered in SetUp remains.
  EXPECT_EQ(SetData.CruiseAlt, 24000);
  // R1 is the sixth row: two files named EDDFLSZH, then A, B and C on the left, then D.
  List(), Press("R1");
  EXPECT_EQ(SetData.CoRouteName, "EDDFLSZH_D");
}

TEST_F(RouteFiles, ALoadThatFailsSaysSoAndChangesNothing) {
  OnLoadSave("L1");
  const std::string whole = ReadBytes("routes\\EDDFLSZH.cfp");
  // Each file is spoilt in its own way. Here the last record is incomplete, next come whole
  // records without the trailer, then records of zeros and an empty file.
  WriteBytes("routes\\EDDMLOWW.cfp", whole.substr(0, whole.size() - 7));
  WriteBytes("routes\\EDDMLSGG.cfp", whole.substr(0, 3 * PackedSize<LegRec>));
  WriteBytes("routes\\EDDMEDDF.cfp", std::string(9 * PackedSize<LegRec>, 0));
  WriteBytes("routes\\EDDMEDDH.cfp", "");
  // Both copies are sound records with a single bad number each, a longitude of 1000 or a course
  // that is not a number, so the values must be checked and not just the size.
  auto farAirport = UnpackAll<LegRec>(whole), noCourse = farAirport;
  for (LegRec& leg : farAirport)
    if (leg.Code == kTrailerDestination) leg.Lat = 0, leg.Lon = 1000;
  noCourse[1].Course = std::numeric_limits<float>::quiet_NaN();
  WriteBytes("routes\\EDDMEGLL.cfp", PackAll(farAirport));
  WriteBytes("routes\\EDDMEHAM.cfp", PackAll(noCourse));
  // A good file outside the routes folder, so that ../OUTSIDE1 can only be refused for its name.
  WriteBytes("OUTSIDE1.cfp", whole);
  WriteFile("routes/LOWW-EDDM.sbp", "LOWW:EDDM\nnothing\n");
  WriteFile("routes/LOWW-EDDF.sbp", "LOWW:EDDF\nI:FAR:491.4:10\n");
  for (const char* name :
       {"EDDFXXXX9", "EDDMLOWW", "EDDMLSGG", "EDDMEDDF", "EDDMEDDH", "EDDMEGLL", "EDDMEHAM", "LOWWEDDM", "LOWWEDDF"}) {
    SCOPED_TRACE(name);
    EXPECT_FALSE(LoadRouteByName(name));
    ExpectRefusedWith("ROUTE NOT FOUND");
  }
  for (const char* name : {"../OUTSIDE1", "EDDF????", "EDDFLS*H", ".EDDFLSZH", "EDDF\b\b\b\b"}) {
    SCOPED_TRACE(name);
    EXPECT_FALSE(LoadRouteByName(name));
    ExpectRefusedWith("NOT ALLOWED");
  }
}

TEST_F(RouteFiles, ASaveThatFailsSaysSoAndKeepsTheOlderFile) {
  // All three kinds of file are written once while there is room, so that the failing saves have
  // something older to keep.
  for (const char* key : {"L1", "L4", "L5"}) OnLoadSave(key);
  const std::string saved = ReadFile("routes/EDDFLSZH.cfp");
  for (const char* key : {"L1", "L4", "L5"}) {
    // Lives for one round of the loop, so the disk is full just while this key is tried.
    const FullDisk full;
    EXPECT_EQ(OnLoadSave(key), "ERROR SAVING FP") << key;
  }
  EXPECT_EQ(Plan(), kRoute);
  EXPECT_EQ(ReadFile("routes/EDDFLSZH.cfp"), saved);
  // The failed export has neither removed the older file nor moved on to the next number.
  EXPECT_EQ(FilesLike("C:\\fsplans\\1qx*"), "1qxflight000.PLN ");

  SetData.CoRouteName = "../OUTSIDE";
  OnLoadSave("L1");
  // From the routes folder this name leads to the current one, so no plan file may turn up there.
  EXPECT_EQ(side.ScratchText + FilesLike("*.cfp"), "NOT ALLOWED");
  OnLoadSave("R1"), OnLoadSave("L1");
  EXPECT_EQ(side.ScratchText, "NO NAME ENTERED");
  EXPECT_EQ(OnLoadSave("L5"), "FP NOT ACTIVATED");
}

TEST_F(RouteFiles, TheTextRouteLoadsAgain) {
  // The text form has no line for a discontinuity, so this leg must be left out and not written as
  // a fix.
  plan.FlightLegs.Insert(2, DiscontinuityLeg());
  EXPECT_EQ(OnLoadSave("L4"), "FP SAVED");
  const std::string text = ReadBytes("1qxflight.sbp");
  EXPECT_THAT(text, StartsWith("EDDF:LSZH:400\r\nI:EDDF:50.033300:8.570600:0:0:0\r\nI:ANEKI:49.316700:"));
  // One heading and five points, EDDF, ANEKI, HERBI, NATOR and LSZH, make six lines.
  EXPECT_EQ(std::ranges::count(text, '\n'), 6);
  WriteBytes("routes\\EDDF-LSZH.sbp", text);
  OnLoadSave("R1");
  EXPECT_TRUE(LoadRouteByName("EDDFLSZH"));
  Pass(2);
  EXPECT_EQ(Plan(), kRoute);
}

TEST_F(RouteFiles, AnExportedPlanIsImportedAsItWas) {
  // The version selects one of two forms of the file. The number in the name goes up by one, from
  // 004 to 005, and starts again at 000 after 901. The file before must be gone after the export.
  const struct {
    int version;
    const char *before, *after, *line;
  } cases[] = {
      {0, "1qxflight004.PLN", "1qxflight005.PLN",
       "\nwaypoint.1=AAANEKI, I+LOCWAY, N49* 19.00', E8* 28.84', 000000.00, DIRECT\r"},
      {7, "1qxflight901.PLN", "1qxflight000.PLN",
       "\nwaypoint.4=, LSZH, , LSZH, A, N47* 27.49', E8* 32.88', 001416.00,\r"},
  };
  platform::Delete("C:\\fsplans\\EDDFLSZH.pln");
  // A copy, because the import below replaces the legs of the plan.
  const LegRec herbi = Leg("HERBI");
  for (const auto& c : cases) {
    const std::string shared = "C:\\fsplans\\";
    WriteBytes(shared + c.before, "old");
    aircraft.SimVersion = c.version;
    EXPECT_EQ(OnLoadSave("L5"), "FP SAVED");
    EXPECT_EQ(FilesLike(shared + "*"), c.after + std::string(" "));
    EXPECT_THAT(ReadBytes(shared + c.after), HasSubstr(c.line));
    OnLoadSave("R4"), Pass(10);
    EXPECT_EQ(Right(1) + Left(6).substr(0, 5) + Plan(), std::string("EDDF/LSZHFL240") + kRoute);
    // The file gives minutes with two decimals. Rounding is off by at most 0.005 minutes, about
    // 0.00008 degrees, which stays within the tolerance.
    EXPECT_NEAR(Leg("HERBI").Lat, herbi.Lat, 1e-4);
    EXPECT_NEAR(Leg("HERBI").Lon, herbi.Lon, 1e-4);
    EXPECT_NE(predictions.PubTodLat, -1);
    // The destination must have an altitude from the predictions, near its elevation of 1416 and
    // not the cruise level.
    EXPECT_LT(Leg("LSZH").Alt, 3000);
    platform::Delete(shared + c.after);
  }
}

TEST_F(RouteFiles, TheNewestPlanIsImported) {
  OnLoadSave("L5");
  // One hour ahead of the clock makes this file newer than the export just written, however coarse
  // the file times are.
  std::filesystem::last_write_time(platform::Native("C:\\fsplans\\EDDFLSZH.pln"),
                                   std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
  OnLoadSave("R4"), Pass(2);
  // The older plan of the sample has no HERBI, which tells it from the exported one.
  EXPECT_EQ(Right(1) + Plan(), "EDDF/LSZHANEKI NATOR LSZH ");
  EXPECT_EQ(SetData.OrigElevation, 364);
}

TEST_F(RouteFiles, XmlPositionsAreReadInEveryHemisphereOrNotAtAll) {
  // The degree sign comes as one byte and as UTF-8, and the tags in both cases. BAD has no
  // readable position and is dropped. W7 5' 3.00" is 7 + 5/60 + 3/3600, so -7.08417.
  WriteFile("simpc/fsplans/EDDFLSZH.pln",
            "<?xml?>\n<Document>\n<ATCWaypoint id=\"ZERO\">\n<WorldPosition>N0\xB0 0' 0.00\",W7\xB0 5' "
            "3.00\",+0</WorldPosition>\n"
            "<ATCWaypoint id=\"BAD\">\n<WorldPosition>unknown</WorldPosition>\n<ATCWaypoint id=\"SOUTH\">\n"
            "<worldposition>S33\xC2\xB0 56' 6.4\",E151\xC2\xB0 10' 0.00\",+0</worldposition>\n</Document>\n");
  OnLoadSave("R4");
  // An airport keeps four letters, so SOUTH becomes SOUT as the destination while the leg has its
  // full ident.
  EXPECT_EQ(SetData.OrigIcao.Str() + SetData.DestIcao.Str() + Plan(), "ZEROSOUTSOUTH ");
  EXPECT_NEAR(SetData.OrigLon, -7.08417, 1e-5);
  EXPECT_NEAR(SetData.DestLat, -33.93511, 1e-5);
}

// A coordinate of 0 also stands for a missing position, so points with a true 0 must pass through
// each kind of file and still count as placed. A difference below 0.00001 degrees is allowed.
TEST_F(RouteFiles, AWaypointOnTheEquatorOrTheZeroMeridianKeepsItsPlaceInEveryFile) {
  const struct {
    const char* entry;
    double lat, lon;
  } points[] = {{"N00/E010", 0, 10}, {"N05/E000", 5, 0}, {"S0030.0/W00030.0", -0.5, -0.5}};
  OnInit("EDDFLSZH", "R1"), Press("F-PLN");
  // The first row is the origin, so the points go in from L2 down, and expectPoints finds them
  // from index 1 of the legs.
  for (int row = 2; const auto& point : points) Enter(point.entry, "L" + std::to_string(row++));
  Press("EXEC"), Pass(1);
  const auto expectPoints = [&](const char* file) {
    SCOPED_TRACE(file + (": " + Plan()));
    Pass(1);
    for (int row = 1; const auto& point : points) {
      const LegRec& leg = plan.FlightLegs[row++];
      EXPECT_TRUE(HasPosition(leg));
      EXPECT_LT(std::abs(leg.Lat - point.lat) + std::abs(leg.Lon - point.lon), 1e-5);
    }
  };
  platform::Delete("C:\\fsplans\\EDDFLSZH.pln");
  for (const int version : {0, 7}) {
    aircraft.SimVersion = version;
    OnInit("LH1", "L3"), OnLoadSave("L5"), OnLoadSave("R4"), expectPoints("INI");
  }
  // The last export goes, so that OWN.pln is the plan to import.
  platform::Delete("C:\\fsplans\\1qxflight001.PLN");
  std::string xml = "<?xml?>\n<Document>\n";
  for (const auto& [ident, lat, lon] : {std::array{"EDDF", "N50\xB0 2", "E8\xB0 34"},
                                        {"A", "S0\xB0 0", "E10\xB0 0"},
                                        {"B", "N5\xB0 0", "W0\xB0 0"},
                                        {"C", "S0\xB0 30", "W0\xB0 30"},
                                        {"LSZH", "N47\xB0 27", "E8\xB0 32"}}) {
    xml += std::string("<ATCWaypoint id=\"") + ident + "\">\n<WorldPosition>" + lat + "' 0\"," + lon + "' 0\"\n";
  }
  WriteFile("simpc/fsplans/OWN.pln", xml + "</Document>");
  OnLoadSave("R4"), expectPoints("XML");

  WriteFile("routes/EDDF-LSZH.sbp", "x\nI:A:0.000000:10\nI:B:5:0\nI:C:-0.5:-0.5\n");
  OnInit("EDDFLSZH", "L1"), expectPoints("text");
  plan.FlightLegs[1].Lat = 0;  // as another program writes it
  OnLoadSave("L1"), LoadRouteByName("EDDFLSZH"), expectPoints("plan file");
  plan.FlightLegs[1].Lat = 0;
  ShowPage("PRESET"), Enter("TRIP", "L1"), Enter("TRIP", "R1"), expectPoints("preset");

  // Both airports lie on the equator. Their latitude must be stored as something other than 0, or
  // they would be taken for missing.
  WriteFile("routes/AAAA-BBBB.sbp", "x\nI:AAAA:0:9\nI:BBBB:0:12\n");
  OnInit("AAAABBBB", "L1");
  EXPECT_TRUE(SetData.OrigLat != 0 && SetData.DestLat != 0) << "0 stands for no airport";
}

TEST_F(RouteFiles, AFileThatIsCutOffAnywhereGivesNoWrongPlace) {
  const auto write = [](const std::string& text) {
    WriteBytes("CUT", text, platform::Lasts::thisRun);
    return "CUT";
  };
  // Comparing the packed bytes covers each field that goes into a record, not just ident and
  // position.
  const auto same = [](const LegRec& a, const LegRec& b) { return Pack(a) == Pack(b); };
  plan.FlightLegs[2].Ident = "EDDM";  // an airport on the way is not the end
  aircraft.SimVersion = 0;
  const std::string oldForm = SimPlanText();
  aircraft.SimVersion = 7;
  const std::string newForm = SimPlanText(), xml = ReadFile("simpc/fsplans/EDDFLSZH.pln");
  for (const std::string& text : {oldForm, newForm, newForm.substr(newForm.find("waypoint.0")), xml}) {
    const SimPlan whole = ReadSimPlan(write(text)).value();
    // Every shorter length is tried. A cut file may be refused or give exactly the whole list of
    // waypoints, for instance when just the end of the last line is lost, but not a shorter list
    // or a changed position.
    for (size_t length = 0; length < text.size(); ++length) {
      const auto read = ReadSimPlan(write(text.substr(0, length)));
      ASSERT_TRUE(!read || std::ranges::equal(read->Waypoints, whole.Waypoints, same)) << text.substr(0, length);
    }
  }
  // A text route need not name its airports, so nothing tells that whole lines are missing.
  WriteTextRoute("CUT");
  const std::string text = ReadBytes("CUT");
  const TextRouteFile whole = ReadTextRoute("CUT").value();
  for (size_t length = text.find("I:ANEKI"); length < text.size(); ++length) {
    const auto read = ReadTextRoute(write(text.substr(0, length)));
    // This form of equal stops at the end of the fixes that were read, so missing ones at the end
    // are accepted, but each one read must be the same as in the whole file.
    ASSERT_TRUE(!read || std::equal(read->Fixes.begin(), read->Fixes.end(), whole.Fixes.begin(), same))
        << text.substr(0, length);
  }
}

TEST_F(RouteFiles, AnImportThatFailsSaysSoAndChangesNothing) {
  const std::string xml = ReadFile("simpc/fsplans/EDDFLSZH.pln");
  std::string oneLine = xml, noEnd = xml, noStart = xml;
  std::erase_if(oneLine, [](char c) { return c == '\r' || c == '\n'; });
  // The replacement is as long as what it replaces, so the rest of the text stays in place and one
  // position alone becomes unreadable.
  noEnd.replace(xml.find("N47"), 5, "lost!");
  noStart.replace(xml.find("N50"), 5, "lost!");
  const std::string munich = "waypoint.0=EDDM, A, N48* 21.23', E11* 47.17', 0,\n";
  // Among these are headings without waypoints, a single waypoint, a line cut within a position,
  // and a file whose heading names LOWW while its waypoints end at LOWL.
  for (const std::string& text : std::initializer_list<std::string>{
           "", "[flightplan]\ntitle=waypoint.0\n", "<?xml?>\n<Document>\n", munich,
           munich + "waypoint.1=AADKB, V+LOCWAY, N49* 8", xml.substr(0, xml.rfind("<ATCWaypoint id")), oneLine, noEnd,
           noStart,
           "destination_id=LOWW, N48* 6', E16* 34'\n" + munich + "waypoint.1=LOWL, A, N48* 14', E14* 11', 0,\n"}) {
    SCOPED_TRACE(text);
    WriteFile("simpc/fsplans/EDDFLSZH.pln", text);
    // These refusals answer in the scratchpad and show no message page, unlike the missing path
    // below.
    EXPECT_EQ(OnLoadSave("R4"), "");
    ExpectRefusedWith("ROUTE NOT FOUND");
  }
  session.SimFolder = session.FsPath = "";
  EXPECT_EQ(OnLoadSave("R4"), "FS PATH NOT FOUND");
  EXPECT_EQ(SmallLeft(6) + Left(5) + Right(4) + Plan(), std::string("NO FS PATH FOUND") + kRoute);
}

TEST_F(RouteFiles, ThePredictionsPublishTheTable) {
  settings.DataDir = platform::CurrentFolder() + "\\";
  predictions.PredictionsDue = true;
  Pass(10);
  const std::string table = ReadBytes(settings.DataDir + "plan.bin");
  EXPECT_THAT(table, StartsWith("EDDF DCT ANEKI UY163 HERBI LSZH \r\n"));
  // The count includes the line break in front, so the row itself is 64 characters wide.
  EXPECT_EQ(table.find("\r\n", table.find("\nNATOR")) - table.find("\nNATOR"), 65u);
}

// The data folder is the current one, so the tests can read the exported lists by their bare
// names.
class Exports : public RouteFiles {
 protected:
  void SetUp() override {
    RouteFiles::SetUp();
    settings.DataDir = platform::CurrentFolder() + "\\";
  }

  // Of each line that has the mark, the text from there to the end mark.
  static std::string Idents(const std::string& text, const std::string& mark, char end) {
    std::string idents;
    for (size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + 1)) {
      // If the end mark is missing, the length becomes huge and substr takes the rest of the text.
      const size_t begin = at + mark.size(), length = text.find(end, begin) - begin;
      // A mark at the very end of the text, such as the last line break, has nothing after it and
      // must not add an empty entry.
      if (begin < text.size()) idents += std::string(Trim(text.substr(begin, length))) + " ";
    }
    return idents;
  }

  void ExpectListed(const std::string& rows) {
    const std::string text = ReadFile("outroute.bin");
    // Reading starts at the route list, because the line breaks in the sections before it would
    // count as rows too.
    EXPECT_EQ(Idents(text.substr(text.find("[routelist]")), "\n", ','), rows);
    EXPECT_EQ(Idents(ReadFile("routeoutA.xml"), "<id=\"", '"'), rows);
    EXPECT_EQ(Idents(ReadFile("routexmlA.xml"), "<id>", '<'), rows);
  }

  std::string RowsOfLegs() {
    // The rows compared are those the F-PLN page has filled, so the page must be opened first.
    Press("F-PLN");
    std::string rows;
    for (const LegRec& entry : screen.PlanLegs) rows += entry.Ident.Str() + " ";
    return rows;
  }
};

TEST_F(Exports, ListTheRouteLoadedLastThoughNobodyHasLookedAtIt) {
  WriteFile("routes/LOWW-EDDM.sbp", "x\nI:DKB:49.14:10.24\n");
  for (const char* name : {"EDDFLSZH1", "LOWWEDDF1"}) {
    SCOPED_TRACE(name);
    // No page of the route is opened between the load and the pass of time, so the lists must
    // follow the load by themselves.
    OnInit(name, "L1"), Pass(2);
    ExpectListed(RowsOfLegs());
  }
  CduData.ZeroFuelWeight = 120000, predictions.PredictionsDue = true, Pass(2);
  // Makes sure that the first route has a top of descent, as otherwise its absence after the next
  // load would show nothing.
  ASSERT_THAT(RowsOfLegs(), HasSubstr("(T/D)"));
  OnInit("LOWWEDDM", "L1"), Pass(2);
  EXPECT_THAT(ReadFile("routexmlA.xml"), HasSubstr("<id>DKB</id>"));
  EXPECT_THAT(ReadFile("routexmlA.xml"), testing::Not(HasSubstr("(T/"))) << "those of the route before";
}

TEST_F(Exports, FollowTheAlternateAtOnce) {
  OnInit("EDDM", "L2"), Pass(1);
  ExpectListed(RowsOfLegs());
  ShowPage("ALTNIN"), Press("R6"), Pass(1);
  ASSERT_FALSE(plan.AltnLegs.Empty());
  ExpectListed(RowsOfLegs());
}

TEST_F(Exports, KeepNothingOfARouteThatIsGone) {
  for (const char* key : {"L1", "R1"}) {
    SCOPED_TRACE(key);
    OnInit("EDDFLSZH1", "L1"), Pass(2);
    ASSERT_THAT(ReadFile("outroute.bin"), HasSubstr("NATOR"));
    // CLR followed by either key on INIT must empty the route, and all five files have to follow.
    side.ScratchText.clear(), Press("CLR"), Press(key), Pass(2);
    ASSERT_EQ(Plan(), "");
    for (const char* file : {"outroute.bin", "route.bin", "plan.bin", "routeoutA.xml", "routexmlA.xml"})
      EXPECT_THAT(ReadFile(file), testing::Not(HasSubstr("NATOR"))) << file;
  }
}

TEST_F(Exports, ListTheFlightWhateverEitherSideLooksAt) {
  OnInit("EHAMLOWW1", "L1"), Enter("330", "L6");
  CduData.ZeroFuelWeight = 120000;
  Press("SEC F-PLN"), Press("R1"), Enter("LFPGEDDM1", "L1"), Press("F-PLN");
  const LegRec passed = Leg("MARUN");
  // Leg gives a reference into the plan's own legs, so the distance from the first one is the
  // index.
  SetData.ActiveLeg = static_cast<int16_t>(&Leg("UNOKO") - &plan.FlightLegs[0]);
  flight.FromLeg = passed;
  PlaceAircraft(passed.Lat, passed.Lon, 180, 33000), Pass(2);
  const auto predict = [&] { predictions.PredictionsDue = true, Pass(0.3); };
  predict(), predict();
  const std::string rows = RowsOfLegs();
  ASSERT_THAT(rows, testing::AllOf(StartsWith("MARUN UNOKO "), HasSubstr("(T/D)")));

  const auto secondary = [] { keySECFPLN_Click(), bl_Click(2); };
  // Either side opens the secondary plan or the DIR page while the predictions run, and the lists
  // must still show the primary flight. LEGS then puts that side back for the next round.
  for (const std::function<void()>& look : std::initializer_list<std::function<void()>>{secondary, keyDIR_Click}) {
    for (const bool second : {false, true}) {
      second ? ForSecondSide(look) : look();
      predict(), ExpectListed(rows);
      second ? ForSecondSide(keyLEGS_Click) : keyLEGS_Click();
    }
  }
  // The timer is due before the calculation starts and switches itself off at its first call. It
  // turns to the secondary plan in the middle of the run, which must still list the primary one.
  platform::Timer pilot([&] { pilot.Enable(false), secondary(); });
  pilot.Interval(1), pilot.Enable(true), platform::Hold(2);
  CalcPredictions();
  ASSERT_TRUE(plan.SecondaryShown) << "in a pause of the run";
  ExpectListed(rows);
}

class FoundRoute : public Unit {
 protected:
  void Prepare() override {
    platform::ReadMappings("platform.txt");
    start.folder = "C:\\SIM\\";
    SessionBefore([this] { Pass(31); });  // the first start has no shared folder
  }

  void OnLoadSave(const std::string& key) {
    while (Title() != "PRESETS" && presses_++ < kMostPresses) Press("INIT");
    Press("R4"), Press(key);
  }

 private:
  static constexpr int kMostPresses = 20;
  // Counted over the whole test and not set back between calls, so a page that cannot be reached
  // ends the loop instead of hanging the test.
  int presses_ = 0;
};

TEST_F(FoundRoute, IsPublishedSavedExportedAndLoadedAgain) {
  Pass(31);
  Press("INIT"), Enter("EDDF/LOWW", "R1"), Press("L1"), Enter("350", "L6"), Press("EXEC"), Pass(10);
  // The route is not typed but found by the program, so this string serves as the measure for the
  // saved and the exported file alike.
  const std::string found = Plan();
  ASSERT_THAT(found, StartsWith("SULUS WUR "));
  EXPECT_THAT(ReadBytes(settings.DataDir + "plan.bin"), StartsWith("EDDF DCT SULUS UZ669 "));

  for (const char* key : {"L1", "L4", "L5"}) OnLoadSave(key);
  // The three lists are joined to show that each key wrote exactly one file of its kind, each in
  // its own folder.
  EXPECT_EQ(FilesLike("routes\\*.cfp") + FilesLike("*.sbp") + FilesLike("C:\\fsplans\\1qx*"),
            "EDDFLOWW0A.cfp 1qxflight.sbp 1qxflight000.PLN ");

  OnLoadSave("R1"), Press("L1");
  ASSERT_EQ(Left(1), "<EDDFLOWW0A") << Screen();
  Press("L1"), Pass(2);
  // Only the part from the active leg on is compared with the route as it was found.
  EXPECT_EQ(Plan(SetData.ActiveLeg), found);

  OnLoadSave("R4"), Pass(10);
  EXPECT_EQ(Right(1) + Left(6).substr(0, 5) + Plan(), "EDDF/LOWWFL350" + found);
  EXPECT_NE(predictions.PubTodLat, -1);
}

}  // namespace
