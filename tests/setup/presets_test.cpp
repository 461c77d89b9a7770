// Presets, the choice of an aircraft type, and sessions that another program leaves.
#include <filesystem>
#include <functional>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/setup/preset_file.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/stored.h"
#include "tests/full_disk.h"
#include "tests/setup/setup_pages.h"

namespace {

using testing::HasSubstr;

// Drives the preset pages by key presses and compares the flight that a load brings back with the
// one that was saved, by its legs, its entries and the bytes of the files. Save and Load type a
// name beside a key of the preset page, while Replay leaves a session file and signals it to the
// unit. Between saving and loading, many tests change or clear the flight, so that a value left
// over would show. Some later fixtures run an earlier session first, or start without the
// simulator, to test what survives a start.
class PresetPages : public SetupPages {
 protected:
  void Save(const std::string& name) { Presets(), Put(name, "L1"); }
  void Load(const std::string& name) { Presets(), Put(name, "R1"); }
  bool Exists(const std::string& name) const { return std::filesystem::exists(folder.Path() / name); }

  // The file has to be there before 5001 is put at the offset, for the unit takes it in during the
  // Pass that follows.
  void Replay(const std::string& lines) {
    WriteFile("session.bin", lines);
    server->Put<int16_t>(0x5432, 5001);
    Pass(1);
  }
};

// Overwrites the four bytes at a position with the number as this machine stores it. The string is
// taken by value, so calls can be nested and the original stays as it was; the position must lie
// within the string.
std::string With(std::string bytes, size_t at, int32_t value) {
  return bytes.replace(at, sizeof value, reinterpret_cast<const char*>(&value), sizeof value);
}

TEST_F(PresetPages, AFlightComesBackAsItWasSaved) {
  EnterFlight();
  Press("PERF"), Put("2", "R3");
  flight.HoldData.InboundCourse = 123;
  LegRec leg = Leg("SULUS");
  leg.Ident = "MISS", plan.MissedLegs.Add(leg);
  leg.Ident = "ALTN", plan.AltnLegs.Add(leg);
  leg.Ident = "SEC", plan.SecLegs.Add(leg);
  plan.SecSetData.DestIcao = "EGLL";
  SetData.AltnIndex = 1;  // as of an older database
  // Last() is an index counted from an entry 0 that the lists carry, so the four lists hold four
  // records more than the sum. A record takes 119 bytes in the file.
  const int legs = plan.FlightLegs.Last() + plan.SecLegs.Last() + plan.MissedLegs.Last() + plan.AltnLegs.Last() + 4;
  Save("TRIP1");
  const std::string file = ReadFile("Presets/TRIP1.preset");
  EXPECT_EQ(file.size(), 11837u + 119 * legs);
  // Writing the expected numbers over the file's first words and finding it unchanged proves that
  // they were there already.
  EXPECT_EQ(file, With(With(With(With(file, 4, 89), 8, 698), 12, 1307), 16, 11838));
  EXPECT_EQ(ReadFile("presets.bin"), "TRIP1/EDDF LOWW\r\n");

  // A different flight, type name and weight unit are set up before the load: the flight's values
  // must give way to the saved ones, while type name and weight unit must stay.
  Press("R5");
  ASSERT_EQ(Plan(), "");
  Press("INIT"), Put("EGLL/LFPG", "R1"), Put("200", "L6");
  flight.HoldData.InboundCourse = 0;
  CduData.TypeName = "OTHER";
  SetData.WeightUnits = !SetData.WeightUnits;
  const bool kilograms = SetData.WeightUnits;
  Load("TRIP1");
  EXPECT_EQ(side.CurrentPage, "INIT");
  EXPECT_FALSE(ifexec());
  LoadType(), Pass(2);
  EXPECT_EQ(Plan(), "SULUS --- LOWW ");
  for (const char* shown : {"EDDF/LOWW", "FL350", "EDDM"}) EXPECT_THAT(Screen(), HasSubstr(shown));
  EXPECT_EQ(Left(5), "30");
  EXPECT_EQ(CduData.ToFlaps, "2");
  EXPECT_EQ(CduData.TypeName, "OTHER");
  EXPECT_EQ(SetData.WeightUnits, kilograms);
  EXPECT_EQ(navdata.Navaids[SetData.AltnIndex].Ident, "EDDM");
  EXPECT_EQ(flight.HoldData.InboundCourse, 123);
  EXPECT_EQ(plan.MissedLegs[1].Ident.Str() + plan.AltnLegs[1].Ident.Str() + plan.SecLegs[1].Ident.Str(), "MISSALTNSEC");
  EXPECT_EQ(plan.SecSetData.DestIcao, "EGLL");
  EXPECT_TRUE(flight.IrsAligned);
}

TEST_F(PresetPages, AKeyBesideAnEmptyLineOfTheListDoesNothing) {
  EnterFlight();
  Save("TRIP1");
  Presets(), Press("R1");
  const std::string listed = Screen();
  ASSERT_THAT(listed, HasSubstr("TRIP1"));
  for (const char* key : {"L4", "R5"}) {
    Press(key), Pass(0.5);
    EXPECT_EQ(Screen(), listed) << key;
  }
}

TEST_F(PresetPages, AnEnteredTransitionAltitudeComesBackWithItsOriginAndWithNoOther) {
  // TransAlt above 0 marks an altitude that was entered; otherwise the page shows the one of the
  // origin. Loading TRIP1 at the end of each round brings the 9000 back, so the next case again
  // starts with an entered altitude.
  const auto shown = [&] {
    Pass(1), Press("PERF");
    return Left(4) + (SetData.TransAlt > 0 ? " entered" : "");
  };
  Press("INIT"), Put("EGLL/LFPG", "R1");
  const std::string ofLondon = shown();
  ShowPage("LOADSAV"), Press("L1");
  Put("EDDF/LOWW", "R1"), Save("PLAIN");
  Press("PERF"), Put("9000", "L4"), Save("TRIP1");
  const struct {
    const char *page, *entry, *key;
    std::string shown;
  } cases[] = {
      {"PRESET", "PLAIN", "R1", "5000"},     {"INIT", "EDDF/EDDM", "R1", "9000 entered"},
      {"INIT", "EGLL/LFPG", "R1", ofLondon}, {"INIT", "EGLLLOWW1", "L1", ofLondon},
      {"INIT", "EGLLLFPG", "L1", ofLondon},  {"ROUTE", "EGLL", "L1", ofLondon},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.entry);
    ShowPage(c.page), Put(c.entry, c.key);
    EXPECT_EQ(shown(), c.shown);
    Load("TRIP1");
    EXPECT_EQ(shown(), "9000 entered");
  }
  Press("INIT"), Put("EDDFLSZH1", "L1");
  EXPECT_EQ(shown(), "5000") << "a new flight from the same airport";
}

TEST_F(PresetPages, RowsTrimAndClimbSpeedComeBackToo) {
  Press("INIT"), Put("EDDF/LSZH", "R1");
  ShowPage("ROUTE"), Put("ANEKI", "R4"), Put("UY163.NATOR", "L5"), Press("EXEC");
  Press("PERF"), Put("2/1.5UP", "R3"), Press("R6"), Put("280", "L4");
  ASSERT_EQ(entries.ClbSpeedEntry, "280") << Screen();
  CduData.PreselSpeed = 240;  // as it is near the cruise level, with a cruise speed entered
  Save("TRIP1"), Press("R5"), Load("TRIP1");
  // The entry says 280 while PreselSpeed says 240, so a text rebuilt from the speed would fail
  // here.
  EXPECT_EQ(entries.FlapsThs + " " + entries.ClbSpeedEntry, "2/1.5UP 280");
  ShowPage("ROUTE"), Press("NEXT PAGE"), Put("UY163.TRA", "L1"), Pass(2);
  EXPECT_EQ(Plan(), "ANEKI HERBI NATOR TRA LSZH ") << "the next row joins the last one";
}

TEST_F(PresetPages, TheSecondaryPlanComesBackWithThePerformanceOfTheFlight) {
  EnterFlight();
  ShowPage("INITB"), Put("112/28", "R1");
  Press("PERF"), Put("140", "L1"), Put("145", "L3");
  const auto performance = [this] {
    Pass(2);
    return NumText(CduData.ZeroFuelWeight) + NumText(CduData.V1Entry) + NumText(CduData.V2Entry) +
           NumText(CduData.CostIndex);
  };
  // The speeds are held as negative numbers and the cost index one above its entry: 140 gives
  // -140, 145 gives -145 and 30 gives 31.
  ASSERT_EQ(performance(), "112000-140-14531");
  plan.MissedLegs.Add(Leg("SULUS"));
  Keys({"SEC F-PLN", "L1"});
  Save("TRIP1"), Press("R5"), Load("TRIP1");
  Keys({"SEC F-PLN", "L4"});
  EXPECT_EQ(performance(), "112000-140-14531");
  EXPECT_EQ(plan.MissedLegs[1].Ident, "SULUS");
  Press("F-PLN"), Pass(2);
  EXPECT_THAT(ShownText(&ScreenFields::tc, 2), testing::MatchesRegex("[0-9]+")) << Screen();
}

// Of a preset that was saved after the plan had lost it, and of a secondary plan with an approach of its own.
TEST_F(PresetPages, EachPlanComesBackWithTheMissedApproachOfItsApproach) {
  EnterFlight();
  // Works on the plan that is shown, so after SEC F-PLN the second approach goes into the
  // secondary plan and the flown one keeps ILS16.
  const auto insert = [this](const char* approach) {
    Arrivals(), Choose(approach), Press("R6"), Press("EXEC"), Pass(1);
  };
  const auto missed = [] { return plan.MissedLegs[2].Ident.Str() + " " + plan.SecMissedLegs[2].Ident.Str(); };
  insert("ILS16"), Keys({"SEC F-PLN", "L1"}), insert("ILS29"), Press("F-PLN"), Pass(1);
  ASSERT_EQ(missed(), "SNU STO");
  // The preset is saved without the flown plan's missed approach, so the load has to build it
  // again from ILS16.
  plan.MissedLegs.Clear();
  Save("TRIP1"), Press("R5"), Load("TRIP1");
  EXPECT_EQ(missed(), "SNU STO");
}

TEST_F(PresetPages, ACruiseLevelAboveTheCeilingOfAnotherTypeBecomesTheCeiling) {
  EnterFlight();
  const auto choose = [this](const char* key) { ShowPage("MODEL"), Press(key), Pass(1); };
  Press("INIT"), Put("398", "L6"), Pass(1);
  ASSERT_EQ(SetData.CruiseAlt, 39800);
  Keys({"SEC F-PLN", "L1"}), Save("HIGH");
  choose("L2");
  EXPECT_EQ(SetData.CruiseAlt, 39000);
  Keys({"SEC F-PLN", "L4"}), Pass(1);
  EXPECT_EQ(SetData.CruiseAlt, 39000) << "of the secondary plan";
  // 20000 is below the ceiling, so the 39000 that follows must come from the preset's 39800, cut
  // down to what the type can reach.
  SetData.CruiseAlt = 20000;
  Load("HIGH"), Pass(1);
  EXPECT_EQ(SetData.CruiseAlt, 39000) << "of a preset";
  ShowPage("INIT");
  EXPECT_THAT(Left(6), testing::StartsWith("FL390/-62"));
  choose("L1"), ShowPage("INIT"), Put("398", "L6"), Pass(1);
  EXPECT_EQ(SetData.CruiseAlt, 39800);
}

TEST_F(PresetPages, NothingDoneToTheSecondaryPlanTouchesTheFlownOne) {
  platform::ReadMappings("platform.txt");
  session.FsPath = "C:\\SIM\\";
  EnterFlight();
  ShowPage("LOADSAV"), Press("L1");
  Press("PERF"), Put("2", "R3");
  const struct {
    const char *page, *entry, *key, *secondary;
  } cases[] = {
      {"PRESET", "", "R5", ""},
      {"PRESET", "", "R6", ""},
      {"LOADSAV", "", "R1", ""},
      {"LOADSAV", "", "R4", "ANEKI NATOR LSZH "},
      {"INIT", "EDDFLOWW", "L1", "SULUS --- LOWW "},
      {"INIT", "", "L1", "ANEKI HERBI NATOR LSZH "},
      {"ROUTE", "ANEKI", "R4", "ANEKI LSZH "},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.page) + " " + c.key);
    // Every round begins with a new secondary plan from EDDF to LSZH, so that no case works on the
    // legs of the one before.
    Keys({"SEC F-PLN", "R1", "CLR", "R1"}), Put("EDDF/LSZH", "R1");
    ASSERT_TRUE(plan.SecondaryShown);
    ShowPage(c.page), Put(c.entry, c.key), Pass(2);
    EXPECT_EQ(Plan(), c.secondary);
    Press("INIT"), Pass(2);
    EXPECT_EQ(Right(1) + Left(5) + entries.FlapsThs + Plan(), "EDDF/LOWW302SULUS --- LOWW ");
    EXPECT_TRUE(plan.RouteExtra.Empty());
    side.ScratchText.clear();
  }
  Keys({"SEC F-PLN", "R1"}), Type("/FLUSH"), Pass(3), Press("INIT");
  EXPECT_EQ(Plan(), "") << "this command means the whole flight";
}

TEST_F(PresetPages, APresetWithoutACostIndexGetsTheUsualOne) {
  Save("BARE"), Load("BARE"), LoadType();
  // The index is held one higher than it is entered, so 21 stands for 20.
  EXPECT_EQ(CduData.CostIndex, 21);
}

TEST_F(PresetPages, WhatCannotBeLoadedLeavesTheFlight) {
  Save("GOOD");
  const std::string good = ReadFile("Presets/GOOD.preset");
  // These presets are packed in the regular way but have a latitude or longitude of 1e9, so the
  // refusal has to come from the values and not from the length.
  Preset offGlobe;
  LegRec& far = offGlobe.FlightLegs[offGlobe.FlightLegs.Add({})];
  far.Ident = "FAR";
  far.Lat = 1e9;
  Preset farDestination, farSecondaryOrigin;
  farDestination.SetData.DestLat = farSecondaryOrigin.SecSetData.OrigLon = 1e9;
  EnterFlight();
  // The other files are empty, cut short, even by a single byte, or carry an impossible number in
  // one of their words. The load must refuse them before it changes anything, since the flight is
  // compared afterwards.
  for (const std::string& bytes :
       {std::string(), good.substr(0, 50), good.substr(0, good.size() - 1), With(good, 4, 0), With(good, 12, INT32_MAX),
        With(good, 16, INT32_MIN), With(good, 60, -1), With(good, 60, INT32_MAX), PackPreset(offGlobe),
        PackPreset(farDestination), PackPreset(farSecondaryOrigin)}) {
    WriteBytes("Presets\\BAD.preset", bytes);
    Load("BAD");
    EXPECT_EQ(Scratchpad(), "PRESET FILE NOT FOUND") << bytes.size();
    EXPECT_EQ(side.CurrentPage + " " + Plan(), "PRESET SULUS --- LOWW ");
  }
  Load("NONE");
  EXPECT_EQ(Scratchpad(), "PRESET FILE NOT FOUND");
  EXPECT_FALSE(Exists("Presets/NONE.preset"));

  // Setting the two numbers at 24 and 28 to 0 and cutting 2 * 119 = 238 bytes leaves a file
  // without its last two lists, which held one record apiece.
  WriteBytes("Presets\\OLD.preset", With(With(good, 24, 0), 28, 0).substr(0, good.size() - 2 * 119));
  Load("OLD");
  EXPECT_EQ(side.CurrentPage + Plan(), "INIT") << "the last two blocks may be absent";
}

TEST_F(PresetPages, NoNameLeadsOutOfTheFolderAndNoFailedSaveLosesAPreset) {
  Save("KEPT");
  const std::string kept = ReadFile("Presets/KEPT.preset");
  // This file lies one folder above the presets, where ../OUT would find it or write over it.
  WriteBytes("OUT.preset", kept);
  EnterFlight();
  for (const char* name : {"A/B", "../OUT", "..\\OUT", ".A", "K*"}) {
    for (const char* key : {"L1", "R1"}) {
      Presets(), Put(name, key);
      EXPECT_EQ(Scratchpad() + " " + Plan(), "NOT ALLOWED SULUS --- LOWW ") << name << " " << key;
    }
  }
  Save("");
  EXPECT_EQ(Scratchpad(), "&amNO NAME SPECIFIED");
  {
    // The disk is full until this block ends, and the files are compared after it. A single file
    // in the folder means that no partly written one stayed behind.
    const FullDisk full;
    Save("KEPT");
  }
  EXPECT_EQ(platform::List("Presets\\*.*").size(), 1u);
  EXPECT_EQ(ReadFile("Presets/KEPT.preset"), kept);
  EXPECT_EQ(ReadFile("OUT.preset"), kept);
}

TEST_F(PresetPages, TheListLoadsAndDeletesTheFileOfItsLine) {
  // These ten are saved without a flight and K.X with one, so the plan after a load tells whether
  // the right file was taken.
  for (const char* name : {"A_B", "B", "C", "D", "E", "F", "G", "H", "I", "J"}) Save(name);
  EnterFlight();
  Save("K.X");
  Keys({"R6", "R1"});
  EXPECT_EQ(Left(1) + Right(1) + Right(5) + Left(6) + Plan(), "{A_BF}J}<INIT");
  Press("NEXT PAGE");
  // The line shows K for K.X, yet L1 must load the file with the full name.
  EXPECT_EQ(Left(1) + Left(2), "{K");
  Press("L1");
  EXPECT_EQ(side.CurrentPage + " " + Plan(), "INIT SULUS --- LOWW ");

  // K.X was the single entry of the second page, so deleting it takes the list back to the first
  // page. F goes next, being the first on the right after five names on the left.
  Presets(), Press("R1"), Put("CLR", "L1");
  EXPECT_EQ(Left(1), "{A_B") << "the second page has gone";
  Put("CLR", "R1");
  EXPECT_FALSE(Exists("Presets/F.preset") || Exists("Presets/K.X.preset"));
  for (int left = 9; left > 0; --left) {
    EXPECT_EQ(std::ranges::count(ReadFile("presets.bin"), '\n'), left);
    Put("CLR", "L1");
  }
  EXPECT_EQ(ReadFile("presets.bin") + Left(1), "");
}

TEST_F(PresetPages, WithSetPosTheAircraftIsPutBackAndPaused) {
  Pass(11);  // the unit learns the variation here
  Save("HERE");
  GoToZurich();
  Load("HERE"), Pass(1);
  EXPECT_NEAR(standIn->Latitude(), 47.47, 0.02) << "SET POS is off";

  Presets(), Press("R2"), Pass(1);
  EXPECT_EQ(Right(2), "ON>");
  Load("HERE"), Pass(1);
  EXPECT_NEAR(standIn->Latitude(), start.latitude, 1e-4);
  EXPECT_NEAR(standIn->Longitude(), start.longitude, 1e-4);
  EXPECT_NEAR(standIn->Heading(), start.heading, 0.6);
  EXPECT_TRUE(standIn->OnGround());
  EXPECT_EQ(Word(0x0264), 1);
  EXPECT_EQ(Word(0x05DC), 0);
}

// A flight to Vienna that has been saved on its way to Sulus.
class PresetOfACruise : public PresetPages {
 protected:
  // Without a simulator the aircraft cannot be taken past the fixes, so the fixture further down
  // saves its preset in an earlier session instead.
  void SetUp() override {
    PresetPages::SetUp();
    if (simulatorRuns) SaveInCruise();
  }
  void SaveInCruise() {
    EnterFlight();
    InsertFixes({"CHA", "WUR"}), exec(Exec::confirm);
    // Placing the aircraft at CHA and then at WUR takes them off the legs ahead, which leaves
    // SULUS as the active leg when the preset is saved.
    for (const char* fix : {"CHA", "WUR"}) Place(Leg(fix).Lat, Leg(fix).Lon, 35000, 280);
    ASSERT_EQ(Ahead(), "SULUS --- LOWW ");
    Save("CRUISE");
  }
  // The simulator puts the aircraft there and holds it.
  void Place(double latitude, double longitude, double altitude, double speed) {
    PlaceAircraft(latitude, longitude, 110, altitude, speed);
    // The pause keeps the aircraft from moving on during the Pass in which the unit takes in the
    // new place.
    server->Put<int16_t>(offset::kPauseCommand, 1);
    Pass(6);
  }
  static std::string Ahead() { return Plan(SetData.ActiveLeg); }
};

TEST_F(PresetOfACruise, BeginsAtTheOriginOnTheGroundAndGoesOnInTheAir) {
  Load("CRUISE"), Pass(1);
  EXPECT_EQ(Ahead(), "SULUS --- LOWW ");
  Place(50.0333, 8.5706, 364, 0);
  for (int time = 0; time < 2; ++time) {
    Load("CRUISE"), Pass(1);
    EXPECT_EQ(Ahead(), "CHA WUR SULUS --- LOWW ");
    EXPECT_FALSE(FlightIsOver());
  }
  Presets(), Press("R2");
  Load("CRUISE"), Pass(1);
  ASSERT_FALSE(aircraft.OnGround);
  EXPECT_EQ(Ahead(), "SULUS --- LOWW ") << "SET POS puts the aircraft back on its way";
}

// With SET POS off. Then the simulator's own saved flight, or a take-off.
TEST_F(PresetOfACruise, GoesOnInTheAirOnlyWhenTheAircraftIsPutThere) {
  const std::string whole = "CHA WUR SULUS --- LOWW ", rest = "SULUS --- LOWW ";
  const auto loadAtTheGate = [&] {
    Place(50.0333, 8.5706, 364, 0);
    Load("CRUISE"), Pass(3);
    ASSERT_EQ(Ahead(), whole);
  };
  // The progress saved in the preset waits for the aircraft to be put in the air, and an entry
  // that is pending, erased or adds one more fix does not disturb this. New airports, a route
  // loaded anew or a take-off end the wait, and the flight then keeps its legs from the start.
  const struct {
    const char* name;
    std::function<void()> meanwhile;
    std::string ahead;
  } cases[] = {
      {"at once", [] {}, rest},
      {"while an entry waits for EXEC", [] { exec(Exec::begin); }, rest},
      {"after an entry that is erased", [&] { Press("F-PLN"), Put("DKB", "L3"), Pass(1), Press("L6"), Pass(1); }, rest},
      {"after a further fix", [&] { InsertFixes({"TAU"}), exec(Exec::confirm), Pass(1); }, rest},
      {"after the airports", [&] { ShowPage("INIT"), Put("/LOWW", "R1"), Press("EXEC"), Pass(1); }, whole},
      {"after the same route",
       [&] { SaveRouteAs("EDDFLOWW2"), SetData.CoRouteName = "", ShowPage("INIT"), Put("EDDFLOWW2", "L1"), Pass(1); },
       whole},
      {"after a take-off",
       [&] {
         // The climb goes in small steps from 364 feet and counts as a take-off, whereas the
         // single jump to 35000 in the other cases counts as being put there.
         for (const double altitude : {370., 420., 700., 1200.}) Place(50.03, 8.6, altitude, 160);
       },
       whole},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    loadAtTheGate();
    c.meanwhile();
    Place(49.6, 11.5, 35000, 280);
    EXPECT_EQ(Ahead(), c.ahead);
  }
}

class PresetBeforeTheSimulator : public PresetOfACruise, public testing::WithParamInterface<bool> {
  // SessionBefore saves the preset first; then simulatorRuns is cleared, which also keeps SetUp
  // from saving it again.
  void Prepare() override {
    PresetOfACruise::Prepare();
    SessionBefore([this] { SaveInCruise(); });
    simulatorRuns = false;
  }
};

TEST_P(PresetBeforeTheSimulator, BeginsWhereTheAircraftTurnsOutToBe) {
  const bool inFlight = GetParam();
  aircraft.OnGround = true;  // as it is taken to be until the simulator answers
  Load("CRUISE"), Pass(2);
  EXPECT_EQ(Ahead(), "CHA WUR SULUS --- LOWW ");
  EXPECT_FALSE(FlightIsOver()) << "or the next entry would clear it";
  // An entry is left open while the simulator starts, so the place has to be applied to the plan
  // being changed and to the one that ERASE brings back.
  exec(Exec::begin);
  StartSimulator();
  if (inFlight) PlaceAircraft(49.6, 11.5, 110, 35000);
  Pass(11);
  ASSERT_NE(aircraft.OnGround, inFlight);
  const std::string ahead = inFlight ? "SULUS --- LOWW " : "CHA WUR SULUS --- LOWW ";
  EXPECT_EQ(Ahead(), ahead);
  exec(Exec::erase);
  EXPECT_EQ(Ahead(), ahead) << "after ERASE";
}
INSTANTIATE_TEST_SUITE_P(Aircraft, PresetBeforeTheSimulator, testing::Bool(),
                         [](const auto& test) { return test.param ? "InFlight" : "AtTheGate"; });

TEST_F(PresetPages, ASessionIsEnteredAsByThePilot) {
  Press("SEC F-PLN"), Press("L2");
  screen.MenuState[1] = 0;
  // Blanks, small letters, an unknown key and an empty line do not disturb the rest, and CI=40=1
  // counts as 40. The unknown alternate XXXX leaves LSZH in force, the name ../X is refused, and
  // mine is saved as MINE.
  Replay(
      "FROM=EDDF\n to = eddm \nFLTNBR=XY123\nWHAT=1\n\nCI=40=1\nCRZFL=240\nCRZTEMP=-40\nALTN=LSZH\nALTN=XXXX\nZFW=115\n"
      "ZFWCG=28\nFOB=15\nV1=140\nVR=143\nV2=147\nFLAPS=2\nFLEX=45\nSAVEPRESET=../X\nSAVEPRESET=mine\n");
  EXPECT_EQ(SetData.OrigIcao.Str() + SetData.DestIcao.Str() + SetData.FlightNumber.Str(), "EDDFEDDMXY123");
  EXPECT_EQ(navdata.Navaids[SetData.AltnIndex].Ident.Str() + SetData.AltnIcao.Str(), "LSZHLSZH");
  EXPECT_EQ(CduData.CostIndex, 41);
  EXPECT_EQ(SetData.CruiseAlt, 24000);
  EXPECT_EQ(entries.CrzTemp, -40);
  EXPECT_EQ(CduData.ZeroFuelWeight, 115000);
  EXPECT_EQ(CduData.ZfwCg, 28);
  EXPECT_EQ(CduData.BlockFuel, 15000);
  EXPECT_EQ(CduData.FlexTemp, 45);
  EXPECT_EQ(CduData.ToFlaps, "2");
  Press("PERF");
  EXPECT_THAT(Left(1) + Left(2) + Left(3), testing::ContainsRegex("140.*143.*147")) << Screen();
  EXPECT_EQ(ReadFile("presets.bin"), "MINE/EDDF EDDM\r\n");
  EXPECT_FALSE(Exists("session.bin") || Exists("session.txt") || Exists("X.preset"));

  // When the preset cannot be found, the airports of the session apply; when it loads, it takes
  // their place, so EGLL and LFPG are passed over.
  Replay("PRESET=NONE\nFROM=EGLL\nTO=LFPG\n");
  EXPECT_EQ(SetData.OrigIcao.Str() + SetData.DestIcao.Str(), "EGLLLFPG");
  Replay("PRESET=mine\nFROM=EGLL\nTO=LFPG\n");
  EXPECT_EQ(SetData.OrigIcao.Str() + SetData.DestIcao.Str() + side.CurrentPage, "EDDFEDDMINIT");

  Replay("FROM=EGLL\nTO=LFPG\n" + std::string(65'536, ' '));
  EXPECT_EQ(SetData.OrigIcao.Str() + SetData.DestIcao.Str(), "EDDFEDDM") << "too large for a session";
}

TEST_F(PresetPages, OnlyABadTemperatureOfASessionIsRefused) {
  // The sessions run one after another on the same flight: the last one, with the letter O in
  // place of a zero, must leave the 24000 and -40 of the second.
  const struct {
    const char* lines;
    int level, temperature;
    const char* answer;
  } cases[] = {{"FROM=EDDF\nTO=EDDM\nCRZTEMP=-45\n", 0, -45, ""},
               {"CRZFL=240\nCRZTEMP=-40\n", 24000, -40, ""},
               {"CRZTEMP=-5O\n", 24000, -40, "NOT ALLOWED"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.lines);
    Replay(c.lines), Pass(1);
    EXPECT_EQ(SetData.CruiseAlt, c.level);
    EXPECT_EQ(entries.CrzTemp, c.temperature);
    EXPECT_EQ(Scratchpad(), c.answer);
  }
}

TEST_F(PresetPages, ThePilotLoadsNothingWhileASessionIsEntered) {
  EnterFlight();
  Save("TRIP1");
  bool tried = false;
  // The timer fires while the session is being entered. The flag is set before Load begins, so
  // there is one attempt even if the timer fires again meanwhile.
  platform::Timer pilot([&] {
    if (SetData.DestIcao == "LFPG" && !std::exchange(tried, true)) Load("TRIP1");
  });
  pilot.Interval(100);
  pilot.Enable(true);
  Replay("FROM=EGLL\nTO=LFPG\nCI=40\n");
  EXPECT_TRUE(tried);
  EXPECT_EQ(SetData.DestIcao, "LFPG");
  EXPECT_EQ(CduData.CostIndex, 41);
}

TEST_F(PresetPages, EachAircraftTypeKeepsItsOwnRecord) {
  const auto choose = [this](const char* key) { ShowPage("IDENT"), Keys({"L6", key}); };
  const auto shortestRunway = [this](const char* feet) { ShowPage("SETTING"), Put(feet, "L4"), LoadType(); };
  platform::MakeFolder("shared");
  settings.DataDir += "shared\\";
  // The copy adds a second type with the same title. Its name comes from the file, so L1 is OR150,
  // L2 is OR150.V2 and L3 is OR190.
  platform::Copy("Types\\OR150.txt", "Types\\or150.v2.txt");
  choose("L1");
  shortestRunway("8000");
  EXPECT_EQ(CduData.RunwayLength, 8000);

  choose("L3");
  EXPECT_EQ(Title(), "ORVANE 190");
  EXPECT_EQ(ReadFile("shared/CduType.txt"), ReadFile("Types/OR190.txt"));
  shortestRunway("9000");
  EXPECT_EQ(CduData.RunwayLength, 6000) << "its file has the last word";

  choose("L2");
  EXPECT_EQ(Title() + " " + CduData.TypeName.Str(), "ORVANE 150 OR150.V2");
  choose("L1");
  EXPECT_EQ(CduData.RunwayLength, 8000);

  SetData.Preflight = true;
  ShowPage("INITB"), Put("112", "R1");
  choose("R1");
  EXPECT_EQ(side.CurrentPage + " " + CduData.TypeName.Str(), "MODEL OR150") << "beside an empty line";
  EXPECT_EQ(CduData.ZeroFuelWeight, 112000);
  // The type is still in the list on the page when its file goes, so the choice must fail and keep
  // the present type.
  platform::Delete("Types\\OR190.txt");
  Press("L3");
  EXPECT_EQ(Scratchpad() + " " + CduData.TypeName.Str(), "NOT ALLOWED OR150");
}

TEST_F(PresetPages, AnotherAircraftTypeLeavesTheFlightAsItIs) {
  const auto choose = [this](const char* key) { ShowPage("MODEL"), Press(key), Pass(3); };
  // Every number of the flight is made of these two digits.
  const auto enter = [this](const std::string& digits, float climbSpeed) {
    Press("INIT"), Put(digits, "L5");
    ShowPage("INITB"), Put("0." + digits, "L1"), Put("1." + digits, "L3");
    side.PerfPage = 5, ShowPage("PERF"), Put("10" + digits, "L1"), Put("1" + digits + "/" + digits, "L3");
    Put(digits + "0", "R2");
    entries.ClbSpeedEntry = NumText(climbSpeed), Assign(CduData.PreselSpeed, climbSpeed), KeepTypeRecord();
  };
  const auto entered = [] {
    const auto list = [](auto... numbers) { return ((NumText(numbers) + " ") + ...); };
    return list(CduData.CostIndex, CduData.TaxiFuel, CduData.RteRsvFuel, CduData.ApprQnh, CduData.LdgWindSpeed,
                CduData.DhMda, CduData.PreselSpeed);
  };
  EnterFlight(), choose("L1"), enter("12", 250);
  const std::string last = entered();
  // The first type's record still holds the numbers made of 12; coming back to it must keep those
  // made of 15 that the flight has now.
  choose("L2"), enter("15", 280);
  const std::string present = entered();
  choose("L1");
  EXPECT_EQ(entered(), present) << "last flown with " << last;
}

TEST_F(PresetPages, AFlightThatComesBackLeavesTheUnitAndTheAircraftAsTheyAre) {
  const auto unitAndAircraft = [this] {
    std::string shown = CduData.TypeName.Str() + NumText(CduData.BaroUnitCode) + NumText(CduData.FuelFlowCruise);
    for (const char* page : {"IDENT", "SETTING", "AT", "FREQ"}) ShowPage(page), shown += Screen();
    return shown;
  };
  const struct {
    const char* way;
    std::function<void()> store, bringBack;
  } cases[] = {
      {"ACTIVATE SEC",
       [&] {
         Keys({"SEC F-PLN", "L1"});
       },
       [&] {
         Keys({"SEC F-PLN", "L4"});
       }},
      {"SEC F-PLN",
       [&] {
         Keys({"SEC F-PLN", "L1"});
       },
       [&] {
         Keys({"SEC F-PLN", "L2"});
       }},
      {"ERASE", [&] { Press("F-PLN"), Put("DKB", "L2"); }, [&] { ShowPage("LEGS"), Press("L6"); }},
      {"preset", [&] { Save("TRIP1"); }, [&] { Load("TRIP1"); }},
  };
  EnterFlight();
  int round = 0;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.way);
    ++round;
    c.store();
    // The type changes between storing and bringing back, with L2 in odd rounds and L1 in even
    // ones, and round makes the settings differ: the first round enters 11, 7001 and 111.
    Press("DATA"), ShowPage("MODEL"), Press(round % 2 != 0 ? "L2" : "L1");
    ShowPage("SETTING"), Put(NumText(10 + round), "L2"), Put(NumText(7000 + round), "L4"), Press("R1");
    ShowPage("AT"), Put(NumText(110 + round), "L1");
    CduData.FuelFlowCruise = 5000 + round;
    CduData.Vor1CourseSet = !CduData.Vor1CourseSet;
    KeepTypeRecord();
    // This is the record of the type that is not in use now; bringing back a flight that was
    // stored under it must not write to it.
    const std::string otherType = round % 2 != 0 ? "Types/OR150.bin" : "Types/OR190.bin";
    const std::string before = unitAndAircraft(), otherRecord = ReadFile(otherType);
    c.bringBack();
    EXPECT_EQ(unitAndAircraft(), before);
    EXPECT_TRUE(ReadFile(otherType) == otherRecord);
  }
}

// The flight of the last session, with places of an older navigation database.
class AfterAnUpdateOfTheDatabase : public PresetPages {
  void Prepare() override {
    SessionBefore([this] {
      Press("INIT"), Put("EDDF/LSZH", "R1"), Put("EDDM", "L2");
      ShowPage("ROUTE"), Put("ANEKI", "R4"), Put("UY163.NATOR", "L5"), Press("EXEC"), Pass(1);
    });
    // The stored index and the row references are moved by hand, as if the tables had been
    // renumbered, so the places have to be found again by other means than these numbers.
    SetDataRec record = Unpack<SetDataRec>(ReadFile("mcdu.set"));
    record.AltnIndex = 7;
    WriteBytes("mcdu.set", Pack(record));
    List<LegRec> legs = ReadRecords<LegRec>("Data/cdu.rou");
    for (LegRec& leg : legs) {
      if (leg.Code == kTrailerRouteRow && leg.DistToGo != 0) leg.DistToGo += 5;
    }
    WriteBytes("Data/cdu.rou", PackAll(legs));
  }
};

TEST_F(AfterAnUpdateOfTheDatabase, ItsPlacesAreLookedUpAnew) {
  Press("F-PLN"), Keys({"UP", "UP", "UP", "UP"}), Pass(1);
  EXPECT_EQ(Left(3) + Right(3), "EDDM 1490") << Screen();
  ShowPage("ROUTE"), Press("NEXT PAGE"), Press("L1"), Pass(1);
  EXPECT_EQ(Left(1) + " " + Left(2) + Left(3), "UY163.TRA UY163.ANEKI") << Screen();
}

class AfterARestart : public PresetPages {
  void Prepare() override {
    // The keys turn on SET POS, set the weight unit and choose the second type, so that stored
    // values differ from what the first session began with.
    SessionBefore([this] {
      EnterFlight();
      Save("TRIP1"), Press("R2");
      ShowPage("SETTING"), Press("R2");
      ShowPage("MODEL"), Press("L2");
    });
  }
};

TEST_F(AfterARestart, TypeSettingsPlanAndPresetAreStillThere) {
  Pass(1);
  EXPECT_EQ(ReadFile("presets.bin"), "TRIP1/EDDF LOWW\r\n");
  EXPECT_EQ(Plan(), "SULUS --- LOWW ");
  EXPECT_TRUE(settings.PresetPos);
  EXPECT_TRUE(SetData.WeightUnits);
  ShowPage("IDENT");
  EXPECT_EQ(Title() + " " + CduData.TypeName.Str(), "ORVANE 190 OR190");
}

}  // namespace
