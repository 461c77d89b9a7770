/*
 * Packs the sample tables into a temporary folder and reads the results back, binary ones as
 * records and procedure texts line by line. The fixture packs before each test body, so every test
 * begins with a good set of files. The first three tests check that files agree with each other or
 * with known values. The last two work on a copy of the tables, change it and pack again: one with
 * rows in a loose style that must pass, one with rows that must be refused with an exact message.
 */
#include "data/pack.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>
#include <iterator>
#include <set>
#include <sstream>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/state/records.h"

namespace fs = std::filesystem;

namespace {

// GoogleTest makes a new object for each test, so a test may change its folder without disturbing
// the next one.
class SampleData : public testing::Test {
 protected:
  void SetUp() override {
    // The process id keeps test programs that run at the same time out of each other's folder.
    folder = fs::path(testing::TempDir()) / ("sample_data_" + std::to_string(getpid()));
    // When this fails, GoogleTest skips the test body but still calls TearDown.
    ASSERT_EQ(PackTables(TABLES, folder), "");
  }
  void TearDown() override { fs::remove_all(folder); }

  // Reads a whole file as records laid end to end, without a header. A file that cannot be opened
  // reads as empty and gives no records.
  template <class T>
  std::vector<T> Records(const char* name) const {
    std::ifstream in(folder / "Data" / name, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(in), {}};
    // A remainder means that the size of a record and the file no longer agree. The check does not
    // stop the test, so the loop below still runs.
    EXPECT_EQ(bytes.size() % PackedSize<T>, 0u) << name;
    std::vector<T> records;
    // Unpack gets all the bytes from this record to the end of the file, not just those of one
    // record.
    for (size_t at = 0; at < bytes.size(); at += PackedSize<T>) records.push_back(Unpack<T>(bytes.substr(at)));
    return records;
  }

  fs::path folder;
};

// Collects the identifiers in cdu.nav and looks up each plain word of the leg lines there. In "1>
// TAU @210/500A RW07R" only TAU is looked up.
TEST_F(SampleData, EveryWordOfEveryProcedureIsAPlace) {
  std::set<std::string> places;
  for (const auto& navaid : Records<NavaidRec>("cdu.nav")) places.insert(navaid.Ident.Str());
  for (const char* name : {"siddata.txt", "stardata.txt", "appdata.txt"}) {
    std::ifstream in(folder / "Data" / name);
    for (std::string line; std::getline(in, line);) {
      // Legs stand on lines such as "1> GRE", with ">" as the second character. Headings and
      // airports are passed over, and the size is tested first so that line[1] exists.
      if (line.size() < 2 || line[1] != '>') continue;
      std::istringstream words(line.substr(2));
      for (std::string word; words >> word;) {
        // One of these characters anywhere marks an attribute, an altitude, a position or a place
        // with something attached, so "TAUU/ARC" is skipped as a whole. Runways are no records of
        // cdu.nav.
        if (word.find_first_of("@./+-()&") != std::string::npos || word.starts_with("RW")) continue;
        EXPECT_TRUE(places.contains(word)) << name << ": " << line;
      }
    }
  }
}

// A row of the table names both ends, as in "07L/25R", while a record describes one direction.
// This test shows that the threshold belongs to the end named in the record.
TEST_F(SampleData, ARunwayHasItsThresholdAtTheApproachEnd) {
  for (const auto& runway : Records<RunwayRec>("cdu.rwy")) {
    if (runway.Airport != "EGLL" || runway.Name != "27R") continue;
    EXPECT_NEAR(runway.Course, 269.7, 0.01);
    // Longitudes west of Greenwich are negative, so a greater value lies farther east.
    EXPECT_GT(runway.Lon, -0.4614) << "landing to the west begins in the east";
    return;
  }
  // Reached only when no record matched, so a missing runway cannot pass unnoticed.
  FAIL() << "no runway 27R";
}

// Checks the order of the fixes and the two kinds of reference into the points, which count
// differently.
TEST_F(SampleData, AirwayFilesPointAtEachOther) {
  const auto fixes = Records<AwyFixRec>("cdu.awn");
  const auto points = Records<AwyPointRec>("cdu.awp");
  const auto airways = Records<AwyIndexRec>("cdu.awi");
  // Equal neighbours are allowed. Starting at 1 keeps i - 1 in range, also when there are no
  // fixes.
  for (size_t i = 1; i < fixes.size(); ++i) EXPECT_LE(fixes[i - 1].Ident.Trim(), fixes[i].Ident.Trim());
  // PointRecord counts from 1 and the vector from 0, hence the subtraction: record 1 is points[0].
  for (const auto& use : Records<AwyFixIndexRec>("cdu.awo"))
    EXPECT_EQ(points[static_cast<size_t>(use.PointRecord) - 1].Fix, use.Fix);
  // FirstPoint divided by 10 is an index from 0, so 30 leads to points[3]. The point found there
  // must carry the airway's own number, which counts from 1.
  for (size_t i = 0; i < airways.size(); ++i)
    EXPECT_EQ(points[static_cast<size_t>(airways[i].FirstPoint) / 10].Airway, static_cast<int16_t>(i + 1));
}

// Adds an airport with its navaid, runway and procedures, written with tabs, CR LF, lower case and
// missing "RW", and expects all of it to be accepted.
TEST_F(SampleData, TablesOfOthersArePacked) {
  const fs::path tables = folder / "tables";
  fs::copy(TABLES, tables, fs::copy_options::recursive);
  // The name holds one letter that Latin-1 has and one that it lacks, and it is longer than a
  // record keeps. Each temporary stream closes at the end of its statement, so the row is on disk
  // before the packing.
  std::ofstream(tables / "nav/airports.txt", std::ios::app)
      << "LSZG 47.18 7.41 1411 70 GR\u00C4NCHEN \u0141 REGIONAL AND INTERNATIONAL AIRPORT\n";
  std::ofstream(tables / "nav/navaids.txt", std::ios::app)
      << "GRE VOR 115.45 47.18 7.42 1411 130 GRENCHEN REGIONAL AND INTERNATIONAL\n";
  // The blanks and tabs at the ends of these lines must be gone from the packed text, which is
  // checked at the end.
  std::ofstream(tables / "nav/siddata.txt", std::ios::app) << "[LSZG] \t\r\nGRE1R RW07\t\r\n1> GRE\r\n";
  // The procedures added below need this row: without it RW07 and RW25 would be unknown runways.
  std::ofstream(tables / "nav/runways.txt", std::ios::app) << "LSZG 07/25 47.18 7.42 65 1000 - - - -\n";
  // The unit lists all of these.
  std::ofstream(tables / "nav/stardata.txt", std::ios::app)
      << "[LSZG]\nGRE2A 07\n1> GRE\nGRE3A RW25B\n1> GRE\nGRE4A\n1> GRE\nGRE4A TRA\n2> TRA GRE\n";
  // These headings give the runway in capitals, in small letters or, for the transition TRA, only
  // in the name of the approach. Their legs reach it by "RW25" or by "+".
  std::ofstream(tables / "nav/appdata.txt", std::ios::app)
      << "[LSZG]\nVORA RW25\n1> GRE RW07 GRE RW25 GRE\nVOR25 rw25\n1> GRE + GRE\nRNV25-Y RW25\n1> GRE RW25\n"
         "VOR25 TRA\n2> TRA GRE\n";
  // Packs over the files that SetUp made, so the records read below show that old files are
  // replaced.
  ASSERT_EQ(PackTables(tables, folder), "");
  std::string names;
  // Airports and navaids share cdu.nav. Joining the names checks their number, order and text at
  // once.
  for (const auto& navaid : Records<NavaidRec>("cdu.nav"))
    if (navaid.Ident == "LSZG" || navaid.Ident == "GRE") names += std::string(navaid.Name.Full()) + "|";
  // Both names are cut to 30 characters. The umlaut has become the single byte C4, and the letter
  // outside Latin-1 a "?".
  EXPECT_EQ(names, "GR\xC4NCHEN ? REGIONAL AND INTERN|GRENCHEN REGIONAL AND INTERNAT|");
  std::ifstream in(folder / "Data/siddata.txt", std::ios::binary);
  const std::string text{std::istreambuf_iterator<char>(in), {}};
  // The leading line break shows that the heading begins a line, and the rest that each line ends
  // in exactly one CR LF.
  EXPECT_NE(text.find("\r\n[LSZG]\r\nGRE1R RW07\r\n"), std::string::npos);
}

// Each case replaces one table by a few lines and leaves the other samples as they are, so the
// message must come from the replaced file.
TEST_F(SampleData, AWrongTableLineIsNamedAndNothingIsPacked) {
  struct Case {
    // The path below the tables, the whole new content of that file, and the exact message
    // expected.
    const char *file, *text, *answer;
  };
  const fs::path tables = folder / "tables";
  for (const Case& test : std::initializer_list<Case>{
           {"nav/airways.txt", "# none\nUL1 DVR NOWHERE", "airways.txt:2: unknown place: NOWHERE"},
           {"nav/airways.txt", "UL12345 DVR KOK", "airways.txt:1: more than 6 characters: UL12345"},
           {"nav/airports.txt", "LSZGG 47 7 1400 70 GRENCHEN", "airports.txt:1: no code of an airport: LSZGG"},
           {"nav/airports.txt", "LSZG 148.5 7 1400 70 GRENCHEN", "airports.txt:1: beyond 90 degrees: 148.5"},
           {"nav/airports.txt", "LSZG 47 -180.5 1400 70 GRENCHEN", "airports.txt:1: beyond 180 degrees: -180.5"},
           {"nav/navaids.txt", "GRENCHENVOR VOR 115 47 7 1400 130 GRENCHEN",
            "navaids.txt:1: more than 5 characters: GRENCHENVOR"},
           {"nav/navaids.txt", "garbage line here", "navaids.txt:1: more than 5 characters: garbage"},
           {"nav/runways.txt", "EDDF 07L/25R 50 8 69.6 2800 110.95", "runways.txt:1: a column is missing"},
           {"nav/navaids.txt", "GRN FIX 115 47 7 1400 130", "navaids.txt:1: neither a VOR nor an NDB: FIX"},
           {"nav/fixes.txt", "NEWFX TAU 90 5 7", "fixes.txt:1: a column too many: 7"},
           {"nav/holdings.txt", "TAU 250 X1.0 R", "holdings.txt:1: no length of a leg: X1.0"},
           {"nav/holdings.txt", "TAU 250 T1.0 250", "holdings.txt:1: no turn: 250"},
           {"nav/holdings.txt", "TAU 250 T1.0 R FAST", "holdings.txt:1: no number: FAST"},
           {"nav/siddata.txt", "[EDDF]\nTAU1R RW07R\n1>   (1200) TAU .RAD060 TAUU",
            "siddata.txt:3: unknown place: TAUU"},
           {"nav/appdata.txt", "[EDDF]\nILS07C RW07C\n1>TAUU/ARC", "appdata.txt:3: unknown place: TAUU"},
           {"nav/runways.txt", "EDDF 8/26 50 8 69.6 2800 - - - -", "runways.txt:1: two digits wanted: 8"},
           {"nav/appdata.txt", "[EDDF]\nILS7C RW7C\n1> TAU RW7C", "appdata.txt:2: two digits wanted: RW7C"},
           {"nav/appdata.txt", "[EDDF]\nILS07C RW07C\n1> TAU RW7C", "appdata.txt:3: two digits wanted: RW7C"},
           {"nav/appdata.txt", "[EDDF]\nILS08 RW08\n1> TAU RW08", "appdata.txt:2: unknown runway: RW08"},
           {"nav/appdata.txt", "[EDDF]\nNDB07 ALL\n1> TAU +", "appdata.txt:2: an approach has one runway, not ALL"},
           {"nav/appdata.txt", "[EDDF]\nILS07C RW07C\n1> TAU + @410 MTR", "appdata.txt:3: no leg for the runway"},
           {"nav/appdata.txt", "[EDDF]\nVOR07C RW07C\n1> TAU @3000 MTR", "appdata.txt:3: no leg for the runway"},
           {"nav/appdata.txt", "[EDDF]\nILS07C\tRW07C\n1> TAU RW07C", "appdata.txt:2: a blank wanted, not a tab"},
           {"nav/appdata.txt", "[EDDF]\nILS07C RW07C\n1> TAU RW25C MTR", "appdata.txt:3: RW07C wanted: RW25C"},
           {"nav/appdata.txt", "[EDDF]\nILS07C RW25C\n1> TAU RW25C MTR", "appdata.txt:3: RW07C wanted: RW25C"},
           {"nav/appdata.txt", "[EDDF]\nNDB07C RW25C\n1> TAU + MTR", "appdata.txt:3: RW07C wanted: RW25C"},
           {"nav/appdata.txt", "[EDDF]\nILS18 RW18\n1> TAU RW18 (900) RW36", "appdata.txt:3: RW18 wanted: RW36"},
           {"nav/appdata.txt", "[EDDF]\nVOR-A RW18\n1> TAU RW18 MTR", "appdata.txt:2: no runway behind VOR"},
           {"nav/appdata.txt", "[EDDF]\nVOR18\n1> TAU + MTR", "appdata.txt:3: no leg for the runway"},
           {"nav/siddata.txt", "[EDDF]\nTAU1R 07R\n1> TAU", "siddata.txt:2: RW07R wanted: 07R"},
           {"nav/siddata.txt", "[EDDF]\nTAU1R rw07r\n1> TAU", "siddata.txt:2: RW07R wanted: rw07r"},
           {"nav/stardata.txt", "[EDDF]\nTAU1R all\n1> TAU", "stardata.txt:2: ALL wanted: all"},
           {"nav/siddata.txt", "[EDDF]\nTAU1R\n1> TAU", "siddata.txt:2: no runway behind TAU1R"},
           {"nav/stardata.txt", "[EDDF]\nMARUN1R\n1> TAU", "stardata.txt:2: no runway behind MARUN1R"},
           {"nav/siddata.txt", "[EDDF]\nTAU1R RW19B\n1> TAU", "siddata.txt:2: unknown runway: RW19B"},
           {"nav/stardata.txt", "[EDDF]\nTAU1R 18L\n1> TAU", "stardata.txt:2: unknown runway: RW18L"},
           {"nav/siddata.txt", "[EDDX]\nTAU1R ALL\n1> TAU", "siddata.txt:1: unknown airport: EDDX"},
           {"nav/siddata.txt", "[EDDM]\nTAU1R ALL\n1> (1200) TAU", "siddata.txt:3: below the airport: (1200)"},
           {"nav/siddata.txt", "[EDDM]\nTAU1R ALL\n1> TAU @210/500A", "siddata.txt:3: below the airport: @210/500A"},
           {"nav/siddata.txt", "[EDDM]\nTAU1R ALL\n1> .HDG173 (7000)", "siddata.txt:3: no leg for .HDG173"},
           {"nav/siddata.txt", "[EDDM]\nTAU1R ALL\n1> RW08R .HDG173 TAU", "siddata.txt:3: no leg for .HDG173"},
           {"nav/siddata.txt", "[EDDM]\nTAU1R ALL\n1> TAU (MANUAL) .HDG050", "siddata.txt:3: no leg for .HDG050"},
           {"nav/siddata.txt", "[EDDM]\nTAU1R ALL\n1> TAU .RF", "siddata.txt:3: unknown word: .RF"},
           {"nav/siddata.txt", "[EDDM]\nTAU1R ALL\n1> TAU @FAST", "siddata.txt:3: unknown word: @FAST"},
           {"nav/siddata.txt", "[EDDM]\nTAU1R ALL\n1> (HOLD) TAU", "siddata.txt:3: unknown word: (HOLD)"},
           {"nav/stardata.txt", "[EDDM]\nTAU1R ALL\n1> TAU .HLD", "stardata.txt:3: unknown word: .HLD"},
           {"nav/siddata.txt", "[eddf]\nTAU1R RW07R\n1> TAU", "siddata.txt:1: no code of an airport: [eddf]"},
           {"nav/siddata.txt", "[EDDF] MAIN\nTAU1R RW07R\n1> TAU", "siddata.txt:1: no code of an airport: [EDDF] MAIN"},
           {"nav/siddata.txt", "[EDDF]\n[EDDM]\n[EDDF]", "siddata.txt:3: a second section of EDDF"},
           {"nav/stardata.txt", "[EDDF]\ngarbage line here\nTAU1R ALL\n1> TAU",
            "stardata.txt:2: neither an airport, a procedure nor its legs"},
           {"nav/stardata.txt", "[EDDF]\ngarbage line\nTAU1R ALL\n1> TAU", "stardata.txt:2: no legs follow"},
           {"nav/stardata.txt", "[EDDF]\nTAU1R ALL\n1> TAU\n2> TAU",
            "stardata.txt:4: neither an airport, a procedure nor its legs"},
           {"routes/CoRoute.txt", "/ none\ngarbage line here\n>DCT", "CoRoute.txt:2: no code of an airport: line"},
           {"routes/CoRoute.txt", "EDDFLSZH1 EDDF LSZH\nEDDFLSZH2 EDDF LSZH\n>DCT", "CoRoute.txt:2: no route"},
       }) {
    // The case before has overwritten a table. Without a new copy its fault could be reported
    // again in place of this one.
    fs::remove_all(tables);
    fs::copy(TABLES, tables, fs::copy_options::recursive);
    // Opening without std::ios::app empties the file first, unlike the test above.
    std::ofstream(tables / test.file) << test.text << '\n';
    // The target is a folder of its own, because SetUp has already filled the outer one.
    EXPECT_EQ(PackTables(tables, folder / "packed"), test.answer);
    // Not even the folder may be made. It is not removed between cases, so one case that packs by
    // mistake makes the later ones fail here too.
    EXPECT_FALSE(fs::exists(folder / "packed")) << test.answer;
  }
}

}  // namespace
