// The aircraft type: its text file, what is worked out from it, its record and its publication.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/flaps.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/lifecycle/type/speed_tables.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/library.h"
#include "platform/test_folder.h"
#include "tests/fresh_state.h"
#include "tests/full_disk.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

std::vector<std::pair<int32_t, int16_t>> offsetWrites;
int32_t linkStatus = 0;
// Stands in for the library's "fsWriteI". A write is recorded only while linkStatus is 0; any
// other status is handed back to the caller as the result, and nothing is recorded.
int32_t RecordWrite(const int32_t* offset, const int16_t* value) {
  if (linkStatus == 0) offsetWrites.emplace_back(*offset, *value);
  return linkStatus;
}

class Type : public testing::Test {
 protected:
  // The clock is set by hand to 36000 s, which the tests of save times and of stale loads count
  // on. LoadStartTime lies far before it, so that no load seems to have just begun.
  Type() {
    platform::ByHand({2024, 5, 31}, 36000);
    platform::Provide("cdu", "fsWriteI", reinterpret_cast<void*>(RecordWrite));
    offsetWrites.clear();
    Restart();
    lifecycle.LoadStartTime = -100;
  }
  ~Type() {
    Restart();
    platform::ByClock();
  }

  // Clears the state in memory but leaves the files of the test folder. Loops call it between
  // cases, because tables and speeds of an earlier type file can outlive a file that has none.
  static void Restart() {
    ForgetState();
    guidance = {};
    lifecycle = {};
    side = {};
    SetData = {};
    CduData = {};
  }

  // LoadType also takes CduData from "CduType.bin" when that file is there. A test that sets
  // fields of CduData therefore saves them first, or the load may replace them.
  static void Load(const std::string& typeText) {
    WriteBytes("cdutype.txt", typeText);
    LoadType();
  }

  // Goes four folders up from this source file to the root and from there to data/types, so the
  // sources must still be in place when the test runs.
  static std::string SampleType() {
    const auto sources = std::filesystem::path(__FILE__).parent_path().parent_path().parent_path().parent_path();
    std::ifstream file(sources / "data" / "types" / "OR150.txt");
    return std::string(std::istreambuf_iterator<char>(file), {});
  }

  platform::TestFolder folder;
};

TEST_F(Type, TheSampleTypeGivesEveryValue) {
  SetData.GrossWeight = 145000;
  CduData.LdgConf = "3";
  entries.FlapsThs = "2/UP1.0";
  aircraft.OutsideAirTemp = 15;
  StoreTypeRecord();
  Load(SampleType());
  // The flap position is set only after the first load; the second load reads the same text again
  // and finds the row for it.
  guidance.FlapsPos = 8192;  // CONF 2
  LoadType();

  EXPECT_EQ(CduData.AircraftType, "ORVANE 150");
  EXPECT_EQ(aircraftType.MaxCrzAlt, 39800);
  EXPECT_EQ(lifecycle.FlapRowCount, 6);
  EXPECT_EQ(aircraftType.FlapSetting, 2);
  EXPECT_EQ(aircraftType.FlapIndex, 4);
  EXPECT_EQ(aircraftType.V1Speed, 138);
  EXPECT_EQ(aircraftType.VrSpeed, 140);
  EXPECT_EQ(aircraftType.V2Speed, 144);
  EXPECT_EQ(CduData.V2Entry, 144);
  EXPECT_EQ(aircraftType.VrefSpeed, 139);
  EXPECT_EQ(lifecycle.StallSpeed, 117);
  // VLS for landing is 1.23 times the stall speed of the landing configuration, here 113, and not
  // of the clean wing, whose 117 is in StallSpeed.
  EXPECT_NEAR(aircraftType.VlsLanding, 1.23 * 113, 0.01);
  EXPECT_EQ(aircraftType.FlapSchedule[5][2], 137 + 50);  // VREF of FULL, the first table
  EXPECT_NEAR(CduData.N1FlexRef, 88.6, 0.05);
  EXPECT_EQ(aircraftType.N1ClbTable[0], "OK");
  EXPECT_EQ(aircraftType.N1ClbTable[2].substr(0, 7), "c\t-1000");
  EXPECT_EQ(aircraftType.N1ClbTable[aircraftType.N1ClbTable.Last()], "end");
  EXPECT_EQ(CduData.ClbSpeed, 272);
  EXPECT_FLOAT_EQ(CduData.DesMach, 0.74f);
  EXPECT_EQ(aircraftType.DescentAngle, 2.6);
  EXPECT_EQ(ReadBytes("cdutype.txt"), SampleType());  // nothing had to be added
}

// Without a type file a load still stores a full record, but it creates no text file. The N1 of
// 91.3 is also what later cases expect when no table supplies a value.
TEST_F(Type, AFreshFolderGetsTheDefaults) {
  LoadType();
  EXPECT_FLOAT_EQ(CduData.N1FlexRef, 91.3f);
  EXPECT_EQ(CduData.ThrRedAlt, 1500);
  EXPECT_EQ(CduData.AccAlt, 3000);
  EXPECT_EQ(CduData.AccAlt1Eng, 1500);
  EXPECT_EQ(CduData.FlchPct, 100);
  EXPECT_EQ(aircraftType.MaxMach, 0.85);
  EXPECT_EQ(FileSize("CduType.bin"), 10531);
  EXPECT_FALSE(FileExists("cdutype.txt"));
  EXPECT_FALSE(aircraftType.LoadBusy);
}

TEST_F(Type, LinesOfTheTypeFile) {
  // Covers a remark behind a value, a line that is only a remark, a second value after a tab, and
  // "kgs", which counts although its value is empty. The engine name arrives in lower case and is
  // expected in capitals.
  Load("  MaxMach = 0.82 ; remark\r\n;maxmach=0.5\r\nceiling=39000\t41000\r\nkgs=\r\nengine = ot-5b6\r\nnothing=1\r\n");
  EXPECT_EQ(aircraftType.MaxMach, 0.82);
  EXPECT_EQ(aircraftType.MaxCrzAlt, 39000);
  EXPECT_TRUE(SetData.WeightUnits);
  EXPECT_TRUE(CduData.WeightInKg);
  EXPECT_EQ(CduData.EngineType, "OT-5B6");
  Load("engine=ot-5b6\r\n");
  EXPECT_EQ(aircraftType.MaxCrzAlt, 45000) << "not that of the type before";
}

// No type file is written here, so the speeds come from the built-in table. The last case, with a
// negative cost index, must leave the 280 and 0.5 set before the load.
TEST_F(Type, EconomySpeedsLieBetweenTheRows) {
  struct Case {
    float costIndex;
    int speed;
    float mach;
  };
  for (const Case& test : {Case{50, 277, 0.794875f}, Case{21, 276, 0.74295f}, Case{150, 280, 0.833f},
                           Case{0, 271, 0.723f}, Case{-1, 280, 0.5f}}) {
    SCOPED_TRACE(test.costIndex);
    CduData.CostIndex = test.costIndex;
    CduData.ClbSpeed = 280;
    CduData.ClbMach = 0.5f;
    // Without this save the load would bring back the record of the case before.
    SaveType();
    LoadType();
    EXPECT_EQ(CduData.ClbSpeed, test.speed);
    EXPECT_FLOAT_EQ(CduData.ClbMach, test.mach);
  }
}

// The load that adds the table to the file still works with the built-in one, so Mach is 0.723 at
// cost index 0. Only the next load reads the added row "0 271/.760" and gives 0.76.
TEST_F(Type, ATypeFileWithoutCostIndexTableGetsOneThatCounts) {
  Load("maxmach=0.8");
  EXPECT_THAT(ReadBytes("cdutype.txt"), testing::StartsWith("maxmach=0.8\r\n \r\nCostIndex\r\n0 271/.760"));
  EXPECT_FLOAT_EQ(CduData.ClbMach, 0.723f);
  LoadType();
  EXPECT_FLOAT_EQ(CduData.ClbMach, 0.76f);
  EXPECT_EQ(lifecycle.CostIndexTable.Last(), 4);

  Load("costindex\r\n0 280/.76 280/.76\r\nend\r\n");  // another shape: the speeds stay
  EXPECT_FLOAT_EQ(CduData.ClbMach, 0.76f);
}

const char* const kTakeoffTable =
    "n1totable\r\nC\t0\t2000\t4000\t6000\r\n30\t90.0\t91.0\t92.0\t93.0\r\n10\t88.0\t89.0\t90.0\t91.0\r\nend\r\n";

// At 1000 ft, halfway between the columns for 0 and 2000, the rows give 90.5 for 30 degrees and
// 88.5 for 10. An outside temperature of 20 thus gives 89.5, and the entry 110, which means 10
// degrees, gives 88.5. Above the last temperature the hottest row holds; below the coldest there
// is no value and 91.3 stays, as it does in flight and with an entered N1.
TEST_F(Type, TakeoffN1FollowsTheConditions) {
  struct Case {
    const char* name;
    std::function<void()> set;
    float n1;
  };
  for (const Case& test :
       std::initializer_list<Case>{{"table", [] {}, 89.5f},
                                   {"climb N1 is another", [] { CduData.N1ClbRef = 95; }, 89.5f},
                                   {"in flight", [] { aircraft.AcRadarAlt = 300; }, 91.3f},
                                   {"entered temperature", [] { SetData.N1TempEntry = 110; }, 88.5f},
                                   {"hotter than the table", [] { aircraft.OutsideAirTemp = 50; }, 90.5f},
                                   {"colder than the table", [] { aircraft.OutsideAirTemp = 0; }, 91.3f},
                                   {"entered N1", [] { CduData.N1ToRef = -95; }, 91.3f},
                                   {"flex 50", [] { CduData.FlexTemp = 50, aircraft.OutsideAirTemp = 15; }, 89.25f},
                                   {"flex 30", [] { CduData.FlexTemp = 30, aircraft.OutsideAirTemp = 15; }, 91.85f}}) {
    Restart();
    aircraft.OutsideAirTemp = 20;
    aircraft.AcAlt = 1000;
    test.set();
    SaveType();
    Load(kTakeoffTable);
    EXPECT_FLOAT_EQ(CduData.N1FlexRef, test.n1) << test.name;
  }
}

// At 15000 ft the value lies halfway between 85 and 90. At 25000 ft the last two rows are
// continued: 85 + 5 * 15000 / 10000 = 92.5. Below the first row its 80 holds. The negative
// N1ClbRef is the pilot's and must survive each load.
TEST_F(Type, ClimbN1ByAltitude) {
  CduData.N1ClbRef = -92;
  SaveType();
  for (const auto& [altitude, n1] : {std::pair(15000.0, 87.5f), {25000.0, 92.5f}, {-500.0, 80.0f}}) {
    aircraft.AcAlt = altitude;
    Load("n1climb\r\n0 80\r\n10000 85\r\n20000 90\r\nend\r\nclb2-reduction\r\n3, 8000, 8000\r\n");
    EXPECT_EQ(CduData.N1CrzRef, n1);
    EXPECT_EQ(CduData.N1ClbRef, -92);
  }
  // The line "3, 8000, 8000" fills the last three elements; as its altitudes are equal, the upper
  // one is raised by 5000 to 13000.
  EXPECT_THAT(aircraftType.ClbReduction, ElementsAre(0, 3, 10000, 15000, 3, 8000, 13000));
}

// Tables with weights are interpolated and hold their end values outside the rows: 50000 lies
// between 120 and 140 and gives 130. Other tables name an earlier one and a factor, so "vss11
// 0.95" gives 95 from the 100 read just before it. Empty lines and tabs inside a table must do no
// harm.
TEST_F(Type, StallSpeedsByWeight) {
  const std::string tables =
      "vss=0\r\n40000 120\r\n\r\n60000\t140\r\nvssend\r\n"
      "vss=1\r\nvss0 0.9\r\nvssend\r\n"
      "vss=11\r\n40000 100\r\nvssend\r\n"
      "vss=2\r\nvss11 0.95\r\nvssend\r\n";
  for (const auto& [weight, clean] : {std::pair(50000, 130.0), {30000, 120.0}, {70000, 140.0}}) {
    SetData.GrossWeight = weight;
    Load(tables);
    EXPECT_EQ(lifecycle.StallSpeed, clean);
    EXPECT_NEAR(aircraftType.VssValues[2], clean * 0.9, 1e-9);
    EXPECT_EQ(aircraftType.VssValues[4], 95);
  }
  // With 20000 against 50000 from the simulator, the simulator's weight counts, and the stall
  // speed is again 130 and not the 120 of the lowest row.
  SetData.GrossWeight = 20000;  // less than half of what the simulator says
  aircraft.WeightValues[0] = 50000;
  Load(tables);
  EXPECT_EQ(lifecycle.StallSpeed, 130);
  Load("maxmach=0.8\r\n");
  EXPECT_EQ(aircraftType.VssKeys.Last(), 4);  // no such tables: the earlier ones stay
}

// Walks through the table weights in steps of 1000 for both landing configurations. The steepest
// stall table changes by 0.52 a step, which is 0.64 in VLS, so a difference above 2 would mean
// that the speed comes from another source at some weight.
TEST_F(Type, TheLandingSpeedOfALightAircraftHasNoJump) {
  const std::string tables =
      "vss=3\r\n90000 86.5\r\n100000 91.2\r\nvssend\r\nvss=4\r\n90000 84.9\r\n100000 90.1\r\nvssend\r\n"
      "vref=4\r\n90000 106\r\n100000 112\r\nvrefend\r\n";
  for (const char* configuration : {"3", "4"}) {
    CduData.LdgConf = configuration;
    SaveType();
    double before = 0;
    for (int weight = 89000; weight <= 101000; weight += 1000) {
      SetData.GrossWeight = weight;
      Load(tables);
      // Zero marks the first weight, which has nothing to be compared with.
      if (before != 0) {
        EXPECT_NEAR(aircraftType.VlsLanding, before, 2) << configuration << " at " << weight;
      }
      before = aircraftType.VlsLanding;
    }
  }
}

// Each case tells by its number which source has served: 85 is the figure of a stall table, 88
// that of the VREF table, and 75 stands in neither. The fifth case has a stall table for the
// configuration, but one without rows.
TEST_F(Type, WithoutAStallSpeedForTheLandingAnotherTableServes) {
  const std::string vref = "vref=4\r\n50000 88\r\nvrefend\r\n";
  const struct {
    const char* configuration;
    std::string tables;
    double stall;
  } cases[] = {
      {"4", "vss=3\r\n50000 85\r\nvssend\r\n", 75}, {"4", "vss=3\r\n50000 85\r\nvssend\r\n" + vref, 75},
      {"3", "vss=2\r\n50000 85\r\nvssend\r\n", 85}, {"3", "vss=2\r\n50000 85\r\nvssend\r\n" + vref, 88},
      {"4", "vss=4\r\nvssend\r\n" + vref, 88},
  };
  for (const auto& c : cases) {
    // Stall tables stay when a file brings none, so without this a case could be served by those
    // of the case before.
    Restart();
    CduData.LdgConf = c.configuration;
    SaveType();
    Load(c.tables);
    EXPECT_NEAR(aircraftType.VlsLanding, 1.23 * c.stall, 1e-6) << c.configuration << " " << c.tables;
  }
}

// For flaps 2 at 55000 each speed is the middle of its two rows: 115, 120 and 125. At 45000 and
// 70000 the nearest row is taken as it is. Without an entry the table of flaps 1 serves, and
// "1+F/UP2.0" selects the same one.
TEST_F(Type, TakeoffSpeedsOfTheChosenFlaps) {
  const std::string tables =
      "vr=1\r\n50000 120 125 130\r\n60000 130 135 140\r\nend\r\n"
      "vr=2\r\n50000 110 115 120\r\n60000 120 125 130\r\nend\r\n"
      "vr=3\r\n50000 90 105 110\r\n60000 100 115 120\r\nend\r\n";
  struct Case {
    int weight;
    std::string flaps;
    int v1, vr, v2;
  };
  for (const Case& test : std::initializer_list<Case>{{55000, "", 125, 130, 135},
                                                      {55000, "1+F/UP2.0", 125, 130, 135},
                                                      {55000, "2", 115, 120, 125},
                                                      {45000, "2", 110, 115, 120},
                                                      {70000, "2", 120, 125, 130},
                                                      {55000, "3", 90, 110, 115}}) {
    SCOPED_TRACE(test.flaps);
    SetData.GrossWeight = test.weight;
    entries.FlapsThs = test.flaps;
    Load(tables);
    EXPECT_EQ(aircraftType.V1Speed, test.v1);
    EXPECT_EQ(aircraftType.VrSpeed, test.vr);
    EXPECT_EQ(aircraftType.V2Speed, test.v2);
  }
  // In flight the tables no longer set the speeds: V2 keeps the 115 of the last case instead of
  // the 135 that flaps 1 would give.
  aircraft.AcRadarAlt = 300;
  entries.FlapsThs = "1";
  Load(tables);
  EXPECT_EQ(aircraftType.V2Speed, 115);
}

// Order matters in this text. The first "vmin" comes before any flap row, and the second refers to
// a VREF whose table is still to come, so it gives 0. Afterwards, with landing configuration 3 at
// 55000, VREF is 135, halfway between 130 and 140, and "vref+10" gives 145.
TEST_F(Type, FlapRowsAgainstVref) {
  SetData.GrossWeight = 55000;
  CduData.LdgConf = "3";
  SaveType();
  Load(
      "vmin=5\r\nflppos=0\r\nflpset=0\r\nvmin=vref+5\r\nvmax=250\r\n"
      "vref=4\r\n50000 120\r\n60000 130\r\nvrefend\r\nvref=3\r\n50000 130\r\n60000 140\r\nvrefend\r\n"
      "flppos=20\r\nflpset=1+F\r\nvmin=vref+10\r\nvret=vref\r\nvext=vref+7\r\n"
      "flppos=40\r\nflpset=2\r\nvext=vref3+20\r\n");
  EXPECT_EQ(aircraftType.VrefSpeed, 135);
  EXPECT_THAT(std::vector(lifecycle.VrefValues.begin(), lifecycle.VrefValues.end()), ElementsAre(130, 140));
  const auto& flaps = aircraftType.FlapSchedule;
  EXPECT_EQ(flaps[3][1], 0);  // no VREF yet
  EXPECT_EQ(flaps[6][1], 250);
  EXPECT_EQ(flaps[3][2], 145);
  EXPECT_EQ(flaps[4][2], 135);
  // The "vext" lines count from the figures in VrefValues: 130 + 7 here, and 140 + 20 for
  // "vref3+20" in the next row.
  EXPECT_EQ(flaps[5][2], 137);
  EXPECT_EQ(flaps[5][3], 160);

  side.CurrentPage = "TAKEOFF";
  guidance.FlapsPos = 8192;
  FindFlapRow();
  // The setting "1+F" is held as the number 11.
  EXPECT_EQ(aircraftType.FlapSetting, 11);
  EXPECT_EQ(aircraftType.FlapIndex, 2);
  guidance.FlapsPos = 0;
  FindFlapRow();
  // PageText holds what both calls have written, first 11 and then UP, since nothing clears it in
  // between.
  EXPECT_EQ(screen.PageText, "[tl4] 11[tl4]UP");
}

// A third of the headwind is added to VLS, which is 1.23 * 100 = 123, but at least 5 and at most
// 15. A wind of 20 on the nose gives 6.7; 60 would give 20 and is held at 15; wind from the side
// or none gives 5. A speed of 999 does not count as wind.
TEST_F(Type, ApproachSpeedWithTheWind) {
  SetData.DestRwy = "27";
  SetData.DestRwyCourse = 270;
  for (const auto& [direction, speed, correction] :
       {std::tuple(270, 20, 20 / 3.0), {270, 60, 15.0}, {180, 20, 5.0}, {0, 0, 5.0}, {270, 999, 5.0}}) {
    CduData.LdgWindDir = static_cast<int16_t>(direction);
    CduData.LdgWindSpeed = static_cast<int16_t>(speed);
    CduData.LdgConf = "4";
    SaveType();
    Load("vss=4\r\n0 100\r\nvssend\r\n");
    EXPECT_NEAR(lifecycle.VappLanding, 123 + correction, 1e-6);
  }
}

// A negative entry is the pilot's and stays; the positive V2 is replaced by the table's 130.
TEST_F(Type, APilotsSpeedStays) {
  CduData.V1Entry = -131;
  CduData.V2Entry = 1;
  SaveType();
  Load("vr=\r\n50000 120 125 130\r\nend\r\n");
  EXPECT_EQ(CduData.V1Entry, -131);
  EXPECT_EQ(CduData.V2Entry, 130);

  // In this state the load sets the entered speeds to -1 in memory only. The file must keep its
  // bytes, which the comparison with the stored copy shows.
  SetData.Preflight = true;
  CduData.ZeroFuelWeight = 2356;
  SaveType();
  const std::string stored = ReadBytes("CduType.bin");
  LoadType();
  EXPECT_EQ(CduData.V1Entry, -1);
  EXPECT_EQ(CduData.VappEntry, -1);
  EXPECT_EQ(ReadBytes("CduType.bin"), stored);
}

// Follows one record through a failed write, a shortened file and a file of another layout, each
// step building on the one before.
TEST_F(Type, TheRecordOutlivesEveryFault) {
  CduData.VsLearnTable[3][2][1] = 77;
  CduData.CostIndex = 51;
  SaveType();
  {
    // While the disk counts as full the save fails and the file keeps the older record. The load
    // must then leave memory alone, or the -140 would be lost. Writing works again once this block
    // ends.
    FullDisk disk;
    CduData.V1Entry = -140;
    SaveType();
    LoadType();
    EXPECT_EQ(CduData.V1Entry, -140);  // not undone by the older file
  }
  SaveType();
  // Memory is emptied so that the values can only come back from the file.
  CduData = {};
  LoadType();
  EXPECT_EQ(CduData.V1Entry, -140);
  EXPECT_EQ(CduData.VsLearnTable[3][2][1], 77);

  // The first 5000 bytes still hold V1Entry, while CostIndex lies behind the cut and comes back as
  // 0 instead of 51.
  WriteBytes("CduType.bin", ReadBytes("CduType.bin").substr(0, 5000));  // cut short
  LoadType();
  EXPECT_EQ(CduData.V1Entry, -140);
  EXPECT_EQ(CduData.CostIndex, 0);

  CduData.TypeName = "OR150";
  // The first byte is not the tag of the present layout, so the record is blanked except for the
  // type's name, and the load writes the file anew in its proper size.
  WriteBytes("CduType.bin", "A" + std::string(20000, 'x'));  // another layout
  LoadType();
  EXPECT_EQ(CduData.TypeName, "OR150");
  EXPECT_EQ(CduData.V1Entry, 0);
  EXPECT_EQ(FileSize("CduType.bin"), 10531);
}

// A save refreshes a library copy only if that ".bin" exists. The second name would lead out of
// the folder and must not touch "outside.bin"; the third has only a text file beside it, and no
// record may be created for it.
TEST_F(Type, TheLibraryCopyStaysInItsFolder) {
  platform::MakeFolder("Types");
  for (const std::string file : {"Types\\OR150.bin", "outside.bin", "Types\\new.txt"}) WriteBytes(file, "old");
  for (const std::string name : {"OR150", "..\\outside", "new"}) {
    CduData.TypeName = name;
    SaveType();
  }
  EXPECT_EQ(FileSize("Types\\OR150.bin"), 10531);
  EXPECT_EQ(ReadBytes("outside.bin"), "old");
  EXPECT_FALSE(FileExists("Types\\new.bin"));
}

// The shared folder is served only once it holds a type file, so the first save writes no digest.
// After that a save puts both the digest and a copy of the record there.
TEST_F(Type, ASaveIsPublishedInTheSharedFolder) {
  platform::MakeFolder("shared");
  settings.DataDir = "shared\\";
  SaveType();
  EXPECT_EQ(aircraftType.LastTypeSave, 36000);
  EXPECT_FALSE(FileExists("thrust.bin"));  // the folder holds no type file

  WriteBytes("shared\\cdutype.txt", "x");
  Load("flppos=0\r\nflpset=0\r\nvmin=200\r\nvmax=250\r\nflppos=20\r\nvss=0\r\n0 110\r\nvssend\r\ntogapitch=12.5\r\n");
  offsetWrites.clear();
  CduData.ThrRedAlt = 2350;
  CduData.DhMda = -450;
  CduData.Spd1Pct = 10;
  CduData.Spd2Pct = 801;
  CduData.LimPct = 800;
  CduData.PreselSpeed = 99;
  aircraft.AcAlt = 10000;
  SaveType();

  // The value written is 1000 plus the height in hundreds of feet: 2350 gives 23.5, rounded to 24.
  // The load before may have written too, which is why the list was cleared.
  EXPECT_THAT(offsetWrites, ElementsAre(std::pair(0x051A, 1024)));
  EXPECT_EQ(CduData.Spd1Pct, 100);
  EXPECT_EQ(CduData.Spd2Pct, 100);
  EXPECT_EQ(CduData.LimPct, 800);
  EXPECT_EQ(CduData.PreselSpeed, 0);
  const std::string digest = ReadBytes("shared\\thrust.bin");
  // The negative DhMda appears as an MDA of 450 with a DH of 0. Two flap rows give F1 and F2, and
  // no F3 may follow.
  for (const char* lines :
       {"N1ref= 91.3\r\n", "mda= 450\r\ndh=0\r\n", "TRAlt= 2350\r\n", "TogaPitch= 12.5\r\n",
        "MaxMach=0.850\r\nSpeedProtect=On\r\nvmax= 270\r\nvmin= 180\r\nvmaxls= 250\r\nvminls= 146\r\n",
        "AutoVNAV=Off\r\n\r\nF1= 0\r\nF2= 8192\r\n"})
    EXPECT_THAT(digest, HasSubstr(lines));
  EXPECT_THAT(digest, Not(HasSubstr("F3")));
  EXPECT_THAT(digest, HasSubstr("vminprot= 126.86"));
  EXPECT_NEAR(lifecycle.Vls, 132.48, 1e-9);
  EXPECT_EQ(ReadBytes("shared\\CDUType.bin"), ReadBytes("CduType.bin"));
}

TEST_F(Type, ANewReductionHeightIsAnnouncedForASecondInWhichTheUnitGoesOn) {
  settings.DataDir = platform::CurrentFolder() + "\\";
  WriteBytes("cdutype.txt", "x");
  // The clock is set by hand and moves on only when something sleeps, so an equal time before and
  // after shows that the save has not waited.
  const auto save = [](int16_t height) {
    const float before = platform::SecondsOfDay();
    CduData.ThrRedAlt = height;
    SaveType();
    EXPECT_EQ(platform::SecondsOfDay(), before);
  };
  // The second save has the same height and writes nothing. The new height comes 0.7 s later,
  // before the second is over, and starts the time again: 0.7 s after it there is still no closing
  // 0.
  save(1500), save(1500);
  Sleep(0.7);
  save(2000);
  Sleep(0.7);
  EXPECT_THAT(offsetWrites, ElementsAre(std::pair(0x051A, 1015), std::pair(0x051A, 1020)));
  // The closing 0 falls due while writes fail. It must be tried again and arrive exactly once
  // after the link is back.
  linkStatus = 2;  // the link is closed for a moment, as at the exit
  Sleep(1);
  linkStatus = 0;
  Sleep(3);
  EXPECT_THAT(offsetWrites, ElementsAre(std::pair(0x051A, 1015), std::pair(0x051A, 1020), std::pair(0x051A, 0)));
}

// A load that began 4 s ago counts as still running, so this one does nothing and AccAlt stays 0.
// One that began 6 s ago is taken for dead, and the load goes through to the default of 3000.
TEST_F(Type, ALoadInsideALoadReturnsAtOnce) {
  aircraftType.LoadBusy = true;
  lifecycle.LoadStartTime = 35996;
  LoadType();
  EXPECT_EQ(CduData.AccAlt, 0);
  lifecycle.LoadStartTime = 35994;  // stale
  LoadType();
  EXPECT_EQ(CduData.AccAlt, 3000);
}

}  // namespace
