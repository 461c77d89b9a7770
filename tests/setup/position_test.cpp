// The pages that move the aircraft, and the unit's time of day.
#include "mcdu/setup/position.h"

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "tests/setup/setup_pages.h"

namespace {

using testing::HasSubstr;

// Puts the simulated aircraft in a place through the unit's pages or through SetPosition, and
// compares what the simulator reports, or what was written to its offsets, with the choice made.
// The pages fill placement.QsetTarget and a further key sends it; afterwards the word at 0x05DC
// has to be 0 again. The time-of-day test works on SetData.ClockOffset instead.
class Position : public SetupPages {
 protected:
  void SetPos() { ShowPage("POS"), Press("R5"); }

  // The added runways start at the same point, so a test can work out the other end from course
  // and length.
  void AddRunway(const char* name, double course, float length) {
    RunwayRec runway;
    runway.Airport = "LSZH";
    runway.Name = name;
    runway.Lat = 47.5;
    runway.Lon = 8.5;
    runway.Course = course;
    runway.Length = length;
    runway.Width = 45;
    navdata.Runways.Add(runway);
  }
};

TEST_F(Position, TheAircraftIsPutOnTheThresholdOfARunway) {
  ShowPage("POS");
  EXPECT_EQ(Left(2), "EDDF");
  Keys({"R5", "L3"});
  EXPECT_EQ(side.CurrentPage, "SETPOS") << "no airport yet";
  Enter("LSZH", "L1"), Press("L3");
  EXPECT_EQ(Left(1) + Left(2) + Left(6) + Right(1), "< 16< 34< 28");
  EXPECT_THAT(SmallLeft(1), HasSubstr("12139x148"));
  Press("L1");
  EXPECT_EQ(Left(3) + " " + Left(4), "16 1416");
  Press("R6"), Pass(1);
  EXPECT_NEAR(standIn->Latitude(), 47.4731, 2e-4);
  EXPECT_NEAR(standIn->Longitude(), 8.5398, 2e-4);
  EXPECT_NEAR(standIn->Heading(), 155.5, 0.01);
  EXPECT_TRUE(standIn->OnGround());
  EXPECT_EQ(Word(0x05DC), 0);
  Press("L6");
  EXPECT_EQ(Left(2), "LSZH");
}

// A record such as 09 /27 yields two ends, while H1 /H1 yields one entry because its designators
// are the same. The end 27 lies 18228 feet along course 90 from the stored point, so it is 3 NM to
// the east and its heading turns to 270.
TEST_F(Position, ARecordWithBothDesignatorsHasTwoEnds) {
  AddRunway("09 /27", 90, 18228);  // 3 NM
  AddRunway("H1 /H1", 10, 100);
  AddRunway("27L", 260, 200);
  AddRunway("09", 95, 20000), AddRunway("18 /34", 180, 20000);  // each repeats a designator
  SetPos(), Put("LSZH", "L1"), Press("L3");
  EXPECT_EQ(Left(1) + Left(2) + Left(3) + Right(3) + Right(4) + Right(5), "< 09< 27< 1627L >H1 >") << Screen();
  Press("L2");
  const LegRec& target = placement.QsetTarget;
  EXPECT_NEAR(GCDistance(47.5, 8.5, target.Lat, target.Lon), 3, 0.01);
  EXPECT_GT(target.Lon, 8.5);
  EXPECT_NEAR(target.Heading - GetMagVar(target.Lat, target.Lon), 270, 0.01);
  Keys({"L3", "R6"});
  EXPECT_EQ(Left(3), "27") << "an empty line keeps the choice";
}

TEST_F(Position, WithoutAPlaceOnlyAltitudeSpeedAndHeadingChange) {
  SetPos();
  // The steps build on one another, since a refused entry leaves the former values. 500 stays in
  // feet while 350 turns into FL350, and a heading of 0 is shown as 360.
  const struct {
    const char *entry, *key, *shown;
  } steps[] = {{"500", "L4", "500 246.0"},    {"350", "L4", "FL350 246.0"},  {"FL200", "L4", "FL200 246.0"},
               {"ABC", "L4", "NOT ALLOWED"},  {"1E99", "L4", "NOT ALLOWED"}, {"40000", "L5", "NOT ALLOWED"},
               {"EAST", "R4", "NOT ALLOWED"}, {"0", "R4", "FL200 360.0"},    {"177.0", "R4", "FL200 177.0"},
               {"XXXX", "L1", "FL200 177.0"}, {"280", "L5", "FL200 177.0"}};
  for (const auto& step : steps) {
    Put(step.entry, step.key);
    EXPECT_EQ(Scratchpad() == "NOT ALLOWED" ? Scratchpad() : Left(4) + " " + Right(4), step.shown) << step.entry;
  }
  EXPECT_EQ(Sent("R6", 0x0564), "");
  EXPECT_NEAR(standIn->Latitude(), start.latitude, 0.005);
  EXPECT_NEAR(standIn->Altitude(), 20000, 50);
  EXPECT_NEAR(standIn->Ias(), 280, 3);
  EXPECT_NEAR(standIn->Heading(), 180, 2);

  Put("DKB", "L1");
  EXPECT_EQ(SmallLeft(1) + Left(1) + Left(3) + Left(4), "AIRPORT/WAYPOINTDKBFL200");
  // Half a turn is 180 / 360 * 2^32 = 2147483648, one more than a signed 32-bit number holds.
  placement.QsetTarget.Lon = 180;
  EXPECT_EQ(Sent("R6", 0x056C), "2147483648/4 ");
}

TEST_F(Position, APresetsSpeedIsOneThatCanBeFlown) {
  const struct {
    float altitude;
    int16_t speed, kept;
    uint32_t written, gear;
  } cases[] = {{kOnTheGround, 0, 0, 1, 16384},
               {5000, 120, 250, 32000, 0},
               {2000, 120, 120, 15360, 0},
               {10000, 450, 450, 51200, 0}};
  // Working on a copy lets SetPosition change speed without touching the table. A speed of 120
  // becomes 250 at 5000 feet but stays at 2000. What is written is the speed times 128, as in 250
  // * 128 = 32000; for 450 it stops at 400 * 128 = 51200, although the caller keeps 450.
  for (auto [altitude, speed, kept, written, gear] : cases) {
    SetPosition(50, 8, altitude, speed, 90);
    EXPECT_EQ(speed, kept);
    EXPECT_EQ(server->Get<uint32_t>(0x02BC), written);
    EXPECT_EQ(server->Get<uint32_t>(0x0BE8), gear);
    EXPECT_EQ(server->Get<uint16_t>(0x0262), 1);
  }
}

TEST_F(Position, AStandAloneSimulatorIsTakenToTheOrigin) {
  server->Put<uint16_t>(0x5550, 1);
  Press("INIT"), Put("LSZH/EDDF", "R1"), Pass(1);
  Departures(), Choose("28");
  ASSERT_EQ(side.CurrentPage, "QSETPOS");
  // R1 declines the offer: nothing is written to this offset and the departure page comes back.
  EXPECT_EQ(Sent("R1", 0x05DC) + side.CurrentPage, "SID");

  Departures(), Choose("16");
  EXPECT_EQ(Sent("L1", 0x0262), "1/4 1/4 0/4 ");
  EXPECT_EQ(side.CurrentPage + pages.QsetReturnPage, "SID");
  EXPECT_NEAR(standIn->Latitude(), 47.4581, 1e-4);
  EXPECT_NEAR(standIn->Heading(), 155.5, 0.01);
  EXPECT_TRUE(standIn->OnGround());
  EXPECT_EQ(Word(0x05DC) + Word(0x055C), 0);
}

TEST_F(Position, AnOldSimulatorThatNeverSettlesIsGivenUp) {
  aircraft.SimVersion = 8;
  placement.QsetTarget = {};
  placement.QsetTarget.Name = "RWY";
  placement.QsetTarget.Lat = kNoLatitude;
  placement.QsetTarget.Lon = kNoLongitude;
  // Each request puts the same value back, so the wait sees no change and has to end by itself,
  // after about 64 seconds.
  server->onRequest = [this](const simulator::Request&) { server->Put<int32_t>(0x31E4, 100 << 16); };
  ShowPage("QSETPOS");
  const float before = platform::SecondsOfDay();
  Press("L1");
  EXPECT_NEAR(platform::SecondsOfDay() - before, 64, 2);
  EXPECT_EQ(Word(0x05DC), 0);
}

// The offsets count from noon: 930 is 2.5 hours earlier, or -9000, and 1275 is taken as 75 minutes
// past twelve, or 4500. A refused entry such as 2400 keeps the offset of the case before it, so
// the order of the cases matters.
TEST_F(Position, TheTimeOfDayIsEntered) {
  const std::pair<const char*, double> cases[] = {
      {"7", -5 * 3600}, {"13", 3600},   {"930", -9000},        {"1275", 4500}, {"2400", 4500}, {"123456", 2096},
      {"1201.5", 90},   {"2400.1", 90}, {"12345", -12 * 3600}, {"CLR", 0},     {"1E+300", 0},  {"1430", 9000}};
  ShowPage("POS");
  for (const auto& [entry, offset] : cases) {
    Put(entry, "L5");
    EXPECT_EQ(SetData.ClockOffset, offset) << entry;
  }
  Pass(2);
  EXPECT_EQ(Left(5), "1430");
  EXPECT_EQ(CduData.ClockOffsetCopy, 9000);
}

// Without the link L1 can still switch the setting on, but R1 is refused.
TEST_F(WithoutLink, TheSimPageSwitchesTheWayOfSteering) {
  ShowPage("SIM");
  Press("L1");
  EXPECT_EQ(Left(1), "< ON");
  Press("R1");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  Press("L6");
  EXPECT_EQ(side.CurrentPage, "INDEX");
}

}  // namespace
