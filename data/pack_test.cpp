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

class SampleData : public testing::Test {
 protected:
  void SetUp() override {
    folder = fs::path(testing::TempDir()) / ("sample_data_" + std::to_string(getpid()));
    ASSERT_EQ(PackTables(TABLES, folder), "");
  }
  void TearDown() override { fs::remove_all(folder); }

  template <class T>
  std::vector<T> Records(const char* name) const {
    std::ifstream in(folder / "Data" / name, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(in), {}};
    EXPECT_EQ(bytes.size() % PackedSize<T>, 0u) << name;
    std::vector<T> records;
    for (size_t at = 0; at < bytes.size(); at += PackedSize<T>) records.push_back(Unpack<T>(bytes.substr(at)));
    return records;
  }

  fs::path folder;
};

TEST_F(SampleData, EveryWordOfEveryProcedureIsAPlace) {
  std::set<std::string> places;
  for (const auto& navaid : Records<NavaidRec>("cdu.nav")) places.insert(navaid.Ident.Str());
  for (const char* name : {"siddata.txt", "stardata.txt", "appdata.txt"}) {
    std::ifstream in(folder / "Data" / name);
    for (std::string line; std::getline(in, line);) {
      if (line.size() < 2 || line[1] != '>') continue;
      std::istringstream words(line.substr(2));
      for (std::string word; words >> word;) {
        if (word.find_first_of("@./+-()&") != std::string::npos || word.starts_with("RW")) continue;
        EXPECT_TRUE(places.contains(word)) << name << ": " << line;
      }
    }
  }
}

TEST_F(SampleData, ARunwayHasItsThresholdAtTheApproachEnd) {
  for (const auto& runway : Records<RunwayRec>("cdu.rwy")) {
    if (runway.Airport != "EGLL" || runway.Name != "27R") continue;
    EXPECT_NEAR(runway.Course, 269.7, 0.01);
    EXPECT_GT(runway.Lon, -0.4614) << "landing to the west begins in the east";
    return;
  }
  FAIL() << "no runway 27R";
}

TEST_F(SampleData, AirwayFilesPointAtEachOther) {
  const auto fixes = Records<AwyFixRec>("cdu.awn");
  const auto points = Records<AwyPointRec>("cdu.awp");
  const auto airways = Records<AwyIndexRec>("cdu.awi");
  for (size_t i = 1; i < fixes.size(); ++i) EXPECT_LE(fixes[i - 1].Ident.Trim(), fixes[i].Ident.Trim());
  for (const auto& use : Records<AwyFixIndexRec>("cdu.awo"))
    EXPECT_EQ(points[static_cast<size_t>(use.PointRecord) - 1].Fix, use.Fix);
  for (size_t i = 0; i < airways.size(); ++i)
    EXPECT_EQ(points[static_cast<size_t>(airways[i].FirstPoint) / 10].Airway, static_cast<int16_t>(i + 1));
}

TEST_F(SampleData, AWrongTableLineIsNamed) {
  const fs::path tables = folder / "tables";
  fs::copy(TABLES, tables, fs::copy_options::recursive);
  std::ofstream(tables / "nav" / "airways.txt") << "# none\nUL1 DVR NOWHERE\n";
  EXPECT_EQ(PackTables(tables, folder), "airways.txt:2: unknown place: NOWHERE");
}

}  // namespace
