/*
 * Takes plans through files and back: a full one, an empty one, cut and senseless ones, and writes
 * that fail. The plan lives in global state, so the fixture clears it before and after each test,
 * and a test clears it midway to prove that the values come from the file. A leg takes 119 bytes,
 * and the sizes below are multiples of that.
 */
#include "mcdu/common/files/plan_files.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/test_folder.h"
#include "tests/fresh_state.h"
#include "tests/full_disk.h"

namespace {

class PlanFiles : public testing::Test {
 protected:
  PlanFiles() { Forget(); }
  ~PlanFiles() { Forget(); }

  static void Forget() {
    ForgetState();
    SetData = {};
    side = {};
  }

  // DKB, a discontinuity and TANGO, with two rows on the ROUTE page.
  static void EnterPlan() {
    SetData.OrigIcao = "EDDF";
    SetData.OrigRwy = "25C";
    SetData.OrigLat = 50.03;
    SetData.OrigElevation = 364;
    // Not a usable airport name, but it has to come back from the file character for character.
    SetData.DestIcao = "\b\b\b\b";
    SetData.DestRwyCourse = 86.5;
    for (const char* ident : {"DKB", "\b", "TANGO"}) {
      LegRec leg;
      leg.Ident = ident;
      leg.Lat = 49.1;
      leg.AltCstr = -12000;
      plan.FlightLegs.Add(leg);
    }
    // Element 0 exists beside the added legs, which are 1 to 3.
    plan.FlightLegs[0].Ident = "EDDF";
    for (const char* airway : {"UL607", "DIRECT"}) {
      RouteExtraRec row;
      row.Via = airway;
      row.To = "TANGO";
      row.RowFlag = 1;
      row.RowTag = 16;
      // Above 32767 and carried in a float field, so it shows a loss in either step.
      row.FixRecNo = 60000;
      row.Lon = 9.7;
      plan.RouteExtra.Add(row);
    }
  }

  platform::TestFolder folder;
};

TEST_F(PlanFiles, APlanComesBackWithItsAirportsAndRouteRows) {
  EnterPlan();
  EXPECT_TRUE(WritePlan("cdu.rou"));
  // Packing adds the trailers to this list and has to remove them again.
  EXPECT_EQ(plan.FlightLegs.Last(), 3);
  // Elements 0 to 3, two airports and two rows.
  EXPECT_EQ(FileSize("cdu.rou"), 8 * 119);

  Forget();
  // A page other than 1, so that the reset by ReadPlan shows.
  side.RoutePage = 3;
  ReadPlan("cdu.rou");
  ASSERT_EQ(plan.FlightLegs.Last(), 3);
  EXPECT_EQ(plan.FlightLegs[0].Ident, "EDDF");
  EXPECT_TRUE(IsDiscontinuity(plan.FlightLegs[2]));
  EXPECT_EQ(plan.FlightLegs[3].Ident, "TANGO");
  EXPECT_EQ(plan.FlightLegs[3].AltCstr, -12000);
  EXPECT_EQ(SetData.OrigIcao, "EDDF");
  EXPECT_EQ(SetData.OrigRwy, "25C");
  EXPECT_EQ(SetData.OrigLat, 50.03);
  EXPECT_EQ(SetData.OrigElevation, 364);
  EXPECT_EQ(SetData.DestIcao.Full(), "\b\b\b\b");
  EXPECT_EQ(SetData.DestRwyCourse, 86.5);
  ASSERT_EQ(plan.RouteExtra.Last(), 2);
  EXPECT_EQ(plan.RouteExtra[1].Via, "UL607");
  EXPECT_EQ(plan.RouteExtra[1].To, "TANGO");
  EXPECT_EQ(plan.RouteExtra[2].RowFlag, 1);
  EXPECT_EQ(plan.RouteExtra[2].RowTag, 16);
  EXPECT_EQ(plan.RouteExtra[2].FixRecNo, 60000);
  EXPECT_EQ(plan.RouteExtra[2].Lon, 9.7);
  EXPECT_EQ(side.RoutePage, 1);
}

TEST_F(PlanFiles, RouteRowsOfThePlanBeforeDoNotStay) {
  EXPECT_TRUE(WritePlan("empty.cfp"));
  // Element 0 and the two airport trailers, which are written even for an empty plan.
  EXPECT_EQ(FileSize("empty.cfp"), 3 * 119);
  // Entered after the write, so that the read has legs and rows to remove.
  EnterPlan();
  ReadPlan("empty.cfp");
  EXPECT_TRUE(plan.FlightLegs.Empty());
  EXPECT_TRUE(plan.RouteExtra.Empty());
  ReadPlan("missing.cfp");
  EXPECT_TRUE(plan.FlightLegs.Empty());
}

// Whatever is left of a file, and whatever stands in it, reading it ends in a plan.
TEST_F(PlanFiles, DamagedFilesAreRead) {
  EnterPlan();
  WritePlan("cdu.rou");
  const std::string whole = ReadBytes("cdu.rou");
  // 119 is 17 times 7, so the cuts fall on every record boundary and on 16 places within each
  // record.
  for (size_t size = 0; size < whole.size(); size += 7) {
    WriteBytes("cut.rou", whole.substr(0, size));
    ReadPlan("cut.rou");
    // One more than the three legs: an origin trailer cut so that its code is missing cannot be
    // told from a leg.
    EXPECT_LE(plan.FlightLegs.Last(), 3 + 1) << size;
    EXPECT_EQ(plan.FlightLegs[0].Ident.Blank(), size < 60) << size;  // less than half a leg is none
  }
  // Bytes of 0xFF make floating-point fields NaN, and 0x7F makes them huge. Five records and 60
  // bytes count as six, as 60 is more than half of 119.
  for (const char filler : {'\xFF', '\x7F', '\x27'}) {
    WriteBytes("junk.rou", std::string(5 * 119 + 60, filler));
    ReadPlan("junk.rou");
    EXPECT_TRUE(WritePlan("again.rou"));
  }
  // The incomplete records were traced.
  EXPECT_GT(FileSize("common_test.log"), 0);
}

TEST_F(PlanFiles, AFailedWriteIsReportedAndKeepsTheOldPlan) {
  EnterPlan();
  ASSERT_TRUE(WritePlan("cdu.rou"));
  const std::string before = ReadBytes("cdu.rou");
  // Makes the plan differ from the file, so that a write that got through would show in the bytes.
  plan.FlightLegs.Add({});
  EXPECT_FALSE(WritePlan("no folder\\cdu.rou"));

  {
    // The disk counts as full only within this block.
    const FullDisk full;
    EXPECT_FALSE(WritePlan("cdu.rou"));
  }
  EXPECT_EQ(ReadBytes("cdu.rou"), before);
  // Three legs and the one added: the trailers are taken off after a failed write too.
  EXPECT_EQ(plan.FlightLegs.Last(), 4);
  EXPECT_FALSE(std::filesystem::exists("cdu.rou.new"));
}

}  // namespace
