/*
 * Checks how GetMagVar finds a cell of the grid file and how it stores the simulator's value
 * there. The fixture points NavDir at the test folder and moves the clock by hand, because both
 * the rereading of the file and the storing depend on elapsed time.
 */
#include "mcdu/common/magvar.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/bytes.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/test_folder.h"
#include "tests/fresh_state.h"

namespace {

constexpr int64_t kSecond = 1000000000;

// 10 degrees west is -1820 in the grid.
class MagVar : public testing::Test {
 protected:
  MagVar() {
    navdata.NavDir = platform::CurrentFolder() + "\\";
    aircraft.AcLat = aircraft.AcLon = aircraft.AcMagVar = 0;
    platform::ByHand({2024, 5, 31}, 1000);
  }
  ~MagVar() {
    ForgetState();
    navdata.NavDir.clear();
    platform::ByClock();
  }

  // Writes a whole grid of zeros with one cell filled. Column 8 and row 140 start at byte 2 * (8 *
  // 181 + 140) = 3176.
  static void Store(int column, int row, int16_t value) {
    std::string bytes(2 * 360 * 181, '\0');
    bytes.replace(2 * static_cast<size_t>(column * 181 + row), 2, LongToBytes(value).substr(0, 2));
    WriteBytes("cdu.mag", bytes);
  }

  platform::TestFolder folder;
};

TEST_F(MagVar, APositionFindsItsCell) {
  struct Case {
    int column, row;
    double lat, lon;
  };
  // Row 140 is 50N, counted from -90. The halves 45.5 and 46.5 land in rows 135 and 137, two
  // apart.
  const Case cases[] = {{8, 140, 50, 8},      {8, 135, 45.5, 8},     {8, 137, 46.5, 8},     {352, 140, 50, -8},
                        {0, 0, -90, 0},       {179, 140, 50, 179.4}, {180, 140, 50, 179.6}, {180, 140, 50, 180},
                        {180, 140, 50, -180}, {180, 140, 50, -179.6}};
  for (const Case& c : cases) {
    Store(c.column, c.row, -1820);
    // The grid is kept for a second; without this step the previous case's file would still
    // answer.
    platform::Pass(kSecond);
    EXPECT_NEAR(GetMagVar(c.lat, c.lon), 9.998, 1e-3) << c.lat << " " << c.lon;
    EXPECT_EQ(GetMagVar(c.lat - 2, c.lon), 0);
  }
  EXPECT_EQ(GetMagVar(-99, -999), 0);
  EXPECT_EQ(GetMagVar(NAN, 1e300), 0);
}

TEST_F(MagVar, TheGridLearnsFromTheSimulatorEveryTenSeconds) {
  platform::Pass(20 * kSecond);
  aircraft.AcLat = 50.2;
  aircraft.AcLon = 7.8;
  aircraft.AcMagVar = 10;
  EXPECT_EQ(GetMagVar(50, 8), 0) << "no simulator has answered yet";
  aircraft.LinkActive = true;
  aircraft.AcMagVar = 0;
  // The value equals the stored one, so nothing is written, yet the ten seconds start anew.
  EXPECT_EQ(GetMagVar(50, 8), 0);
  EXPECT_FALSE(std::filesystem::exists("cdu.mag"));

  aircraft.AcMagVar = 10;
  EXPECT_EQ(GetMagVar(50, 8), 0);  // the check of these ten seconds is over
  platform::Pass(11 * kSecond);
  EXPECT_NEAR(GetMagVar(50, 8), 10, 0.003);
  // Storing drops the grid in memory, so this second call reads the value back from the file.
  EXPECT_NEAR(GetMagVar(50, 8), 10, 0.003);
  EXPECT_EQ(GetMagVar(51.5, 8), 0);
  // The file ends right behind the cell that was written.
  EXPECT_EQ(std::filesystem::file_size("cdu.mag"), 2u * (8 * 181 + 140 + 1));

  // The aircraft's own latitude decides, not that of the position asked for.
  aircraft.AcLat = 73.5;
  EXPECT_EQ(GetMagVar(50, 8), 0);
}

}  // namespace
