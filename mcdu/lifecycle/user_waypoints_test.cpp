/*
 * Checks the reading of "userdata.txt" through its effect on navdata: the forms of a position, the
 * rule for repeated idents, the logging of bad lines and the fields of a runway. Each test writes
 * a small file into its own folder, loads it and looks at the lists, which ForgetState empties
 * before and after.
 */
#include "mcdu/lifecycle/user_waypoints.h"

#include <gmock/gmock.h>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/navdata.h"
#include "platform/test_folder.h"
#include "tests/fresh_state.h"

namespace {

class UserWaypoints : public testing::Test {
 protected:
  UserWaypoints() { ForgetState(); }
  ~UserWaypoints() { ForgetState(); }

  // Works only while NavDir leads to the working folder, as it does after ForgetState.
  static void Load(const std::string& text) {
    WriteBytes("userdata.txt", text);
    LoadUserData();
  }

  platform::TestFolder folder;
};

TEST_F(UserWaypoints, PositionsOfEveryForm) {
  struct Case {
    std::string position;
    double lat, lon;
  };
  for (const Case& test :
       std::initializer_list<Case>{{"N47 27.5:E008 32.9", 47 + 27.5 / 60, 8 + 32.9 / 60},
                                   {"s473030:w0083015", -(47 + 30 / 60. + 30 / 3600.), -(8 + 30 / 60. + 15 / 3600.)},
                                   {"N452030.5:E0083030.5", 45 + 20 / 60. + 30.5 / 3600, 8 + 30 / 60. + 30.5 / 3600},
                                   {"N4727.5:E00832.9", 47 + 27 / 60. + 0.5 / 3600, 8 + 32 / 60. + 0.9 / 3600}}) {
    SCOPED_TRACE(test.position);
    // Lists are added to, so without this the next case would find the waypoint already there and
    // keep the old position.
    ForgetState();
    Load("ident:" + test.position);
    ASSERT_EQ(navdata.SupNavaids.Last(), 1);
    EXPECT_EQ(navdata.SupNavaids[1].Ident, "IDENT");
    EXPECT_NEAR(navdata.SupNavaids[1].Lat, test.lat, 1e-9);
    EXPECT_NEAR(navdata.SupNavaids[1].Lon, test.lon, 1e-9);
  }
}

TEST_F(UserWaypoints, TheFirstDefinitionOfAnIdentWins) {
  NavaidRec stored;
  stored.Ident = "ALFA";
  navdata.SupNavaids.Add(stored);
  // ALFA is already stored, both long names become BRAVO, and the line with a remark is dropped,
  // so only one waypoint is added to the stored one.
  Load("ALFA:N47000:E008000\r\nBRAVOONE:N47000:E008000\r\nBRAVOTWO:N48000:E008000\r\nCHAR:N47000:E008000 ; no\r\n");
  ASSERT_EQ(navdata.SupNavaids.Last(), 2);
  EXPECT_EQ(navdata.SupNavaids[2].Ident, "BRAVO");
  EXPECT_EQ(navdata.SupNavaids[2].Name, "BRAVOONE");
}

TEST_F(UserWaypoints, ALineWithoutAPositionIsTracedAndAddsNothing) {
  // "N4700" has two characters after the degrees, which fits no form, and the last line has no
  // fields at all. Neither keeps the first waypoint from being added.
  Load("ALFA:N47000:E008000\r\nBRAVO:N4700:E008000\r\nNONSENSE\r\n");
  EXPECT_EQ(navdata.SupNavaids.Last(), 1);
  EXPECT_THAT(ReadBytes("lifecycle_test.log"), testing::HasSubstr("BRAVO:N4700:E008000"));
}

TEST_F(UserWaypoints, ARunwayAddsItsAirport) {
  Load("xdkb: 9/27: N47000: E008000: 1420.0: 87.5: 8 200.0 : 150.0\r\n");
  ASSERT_EQ(navdata.Runways.Last(), 1);
  const RunwayRec& runway = navdata.Runways[1];
  EXPECT_EQ(runway.Name.Full().substr(0, 8), "09 /27  ");
  EXPECT_EQ(runway.Airport, "XDKB");
  EXPECT_EQ(runway.Elevation, 1420);
  // The course is expected just as it was written, so the variation must be zero in this state.
  EXPECT_EQ(runway.Course, 87.5);
  EXPECT_EQ(runway.Length, 8200);
  EXPECT_EQ(runway.Width, 150);
  EXPECT_EQ(navdata.Navaids.Last(), 1);
  EXPECT_EQ(navdata.Navaids[1].Ident, "XDKB");
  EXPECT_EQ(navdata.Navaids[1].Elevation, 1420);
}

}  // namespace
