#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/cycle/cycle_fixture.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/stored.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

constexpr int kBuildWord = 0x5404, kVor1Word = 0x5494;

struct DataCycleTest : CycleTest {
  // CycleTest is set up before this member and the first tick is half a second away, so a test
  // body can still prepare the state before anything is read.
  DataCycle cycle;
};

// Reactions wait for the second exchange in a row. The entered 110000 lb therefore meets the fuel
// at once, and no load is made for a gross weight without it.
TEST_F(DataCycleTest, FindsASimulatorThatStartsLater) {
  CduData.ZeroFuelWeight = 110000;
  Pass(5);
  EXPECT_FALSE(aircraft.LinkActive);
  StartSimulator();
  Pass(2.3);
  EXPECT_TRUE(aircraft.LinkActive);
  EXPECT_TRUE(aircraft.OnGround);
  EXPECT_NEAR(aircraft.AcLat, 50, 1e-6);
  EXPECT_THAT(Calls({"LoadType"}), SizeIs(2));  // for one new weight, not for half of the aircraft first
}

TEST_F(DataCycleTest, LivesOnWithoutTheSimulatorAndFindsItAgain) {
  StartSimulator();
  Pass(3);
  TakeOff();
  Pass(1);
  const double longitude = aircraft.AcLon;
  ASSERT_GT(longitude, 8.01);
  EXPECT_EQ(server->Get<uint16_t>(kVor1Word), 0x1240);

  server->Stop();
  Pass(0.2);
  EXPECT_FALSE(aircraft.LinkActive);
  // What is recorded from here on comes without a simulator.
  unitRecorder.calls.clear();
  Pass(3);
  EXPECT_EQ(aircraft.AcLon, longitude);
  EXPECT_THAT(unitRecorder.calls, Contains("ShowPage INIT"));

  server->Restart();
  standIn.emplace(*server, simulator::Start{.latitude = 51});
  Pass(2.5);
  EXPECT_TRUE(aircraft.LinkActive);
  EXPECT_NEAR(aircraft.AcLat, 51, 1e-6);
  EXPECT_EQ(server->Get<uint16_t>(kVor1Word), 0x1240);
  EXPECT_GT(server->Get<uint16_t>(kBuildWord), 0);
}

TEST_F(DataCycleTest, ReadsTheAircraft) {
  StartSimulator();
  server->Put<uint16_t>(0x0350, 0x0950);
  server->Put<uint16_t>(0x0352, 0x1360);
  server->Put<uint16_t>(0x0C4E, 249);
  server->Put<uint16_t>(0x5518, 210);
  server->Put<uint16_t>(0x5550, 1);
  server->Put<uint16_t>(0x5580, 7);
  server->Put<uint16_t>(0x0522, 3300);  // the altitude target, which its panel shows
  standIn->Pass(10);                    // the flaps run out
  Pass(3);
  // Zero-fuel weight plus fuel: 110000 + 33500 = 143500 lb.
  EXPECT_NEAR(aircraft.WeightValues[0], 143500, 100);
  EXPECT_NEAR(aircraft.WeightValues[1], 110000, 1);
  EXPECT_NEAR(aircraft.FuelOnBoard, 33500, 100);
  EXPECT_NEAR(aircraft.EngineValues[1], 60, 0.5);
  EXPECT_EQ(aircraft.OutsideAirTemp, 15);
  EXPECT_EQ(aircraft.FlapsPosRaw, 8192);
  EXPECT_EQ(radios.Nav1FreqBcd, 0x0950);
  EXPECT_EQ(radios.Nav2FreqBcd, 0x1360);
  EXPECT_EQ(radios.Nav1Course, 249);
  EXPECT_EQ(aircraft.McpModeValues[0], 330);
  EXPECT_EQ(aircraft.GreenDotSpeed, 210);
  EXPECT_EQ(aircraft.InstStation, 7);
  EXPECT_EQ(aircraft.EngineCode, 2);
  EXPECT_EQ(aircraft.ApModeWord2, 0x1000);
  EXPECT_EQ(aircraft.SimVersion, 10);
  EXPECT_EQ(aircraft.AcMagHdg, 90);
  EXPECT_TRUE(aircraft.SpdManaged && aircraft.PanelBit64 && aircraft.StandAloneMode);
  EXPECT_TRUE(SetData.SimViaMcp);
}

TEST_F(DataCycleTest, TheAltitudeIsWhatTheAltimeterReads) {
  struct Case {
    double altitude;  // ft
    int reading;
    double taken;
  };
  StartSimulator();
  Pass(3);
  // A reading that matches the altitude in metres (10668 for 35000 ft, 183 for 600 ft) gives way
  // to the altitude itself. One in feet is taken even where it lies 2593 ft lower.
  for (const Case& c : {Case{35000, 32407, 32407},  // the air is 20 degrees warmer than standard
                        {35000, 10668, 35000},      // metres
                        {600, 560, 560},
                        {600, 183, 600},
                        {400, 0, 400},  // the simulator has no such word
                        {-20, -20, -20}}) {
    // Metres in units of 1/2^32: 35000 ft goes in as about 10667.5 times 4294967296.
    server->Put(0x0570, static_cast<int64_t>(c.altitude / 3.281 * 4294967296));
    server->Put(0x3324, c.reading);
    Pass(0.5);
    EXPECT_NEAR(aircraft.AcAlt, c.taken, 0.1) << c.altitude << " " << c.reading;
  }
}

// Everything falls due at once and a single tick runs, so the list shows the order within it:
// reactions, the simulator's commands, the remote unit, then the pages. 0x0070 is the 112 of
// Form_KeyDown.
TEST_F(DataCycleTest, DoesItsWorkInAFixedOrder) {
  StartSimulator();
  Pass(3);
  CduData.ZeroFuelWeight = 120000;        // reactions
  server->Put<uint16_t>(0x04FE, 0x0070);  // a key of the simulator side
  server->Put<uint16_t>(0x5432, 131);     // the remote unit's INIT
  screen.LastDisplayTime = 0;             // the pages
  CduData.CostIndex = 0;
  unitRecorder.calls.clear();
  Pass(0.1);
  EXPECT_THAT(
      Calls({"LoadType", "Form_KeyDown", "key", "ShowPage"}),
      ElementsAre("LoadType", "LoadType", "Form_KeyDown 112 0", "keyINIT_Click", "ShowPage INIT", "ShowPage IDENT"));
}

TEST_F(DataCycleTest, AsksForTheAlignment) {
  flight.IrsAligned = false;
  StartSimulator();
  Pass(3);
  screen.MsgCheckTime = 0;  // as a key does
  Pass(0.1);
  EXPECT_EQ(screen.MessageText, "&amALIGN IRS");
  SetData.OrigIcao = SetData.DestIcao = "\b\b\b\b";
  // The next check comes some 20 s after the last, so 19.5 s leave the old text and one more
  // second brings the new one.
  Pass(19.5);
  EXPECT_EQ(screen.MessageText, "&amALIGN IRS");
  Pass(1);
  EXPECT_EQ(screen.MessageText, "&amA/C POS INVALID");
  flight.IrsAligned = true;
  Pass(21);
  EXPECT_EQ(screen.MessageText, "");
  // Only the prompts about the alignment are withdrawn; one that asks for something else must
  // stay.
  screen.MessageText = "&amENTER DESTINATION DATA";
  Pass(21);
  EXPECT_EQ(screen.MessageText, "&amENTER DESTINATION DATA");
}

TEST_F(DataCycleTest, TakesOffWithACostIndex) {
  CduData.CostIndex = 0;
  StartSimulator();
  Pass(3);
  EXPECT_EQ(side.ScratchText, "");
  // An index of 0 is left alone on the ground. In flight it becomes 1, and the answer must come
  // only once.
  TakeOff();
  Pass(0.2);
  EXPECT_EQ(screen.LateAnswer, "USING COST INDEX 000");
  EXPECT_EQ(CduData.CostIndex, 1);
  EXPECT_EQ(screen.MenuState[1], 1);
  EXPECT_TRUE(flight.IrsAligned);
  screen.LateAnswer.clear();
  Pass(1);
  EXPECT_EQ(screen.LateAnswer, "");
}

TEST_F(DataCycleTest, PassesMidnight) {
  platform::ByHand({2026, 5, 1}, 24 * 3600 - 5);
  StartSimulator();
  Pass(4.9);
  ASSERT_TRUE(aircraft.LinkActive);
  // The clock started at 86395 s and jumps back to 0 about 0.1 s into this loop. A waiting time
  // measured without regard to that would leave a second without its page.
  for (int second = 0; second < 5; ++second) {
    unitRecorder.calls.clear();
    Pass(1);
    EXPECT_TRUE(aircraft.LinkActive);
    EXPECT_THAT(unitRecorder.calls, Contains("ShowPage INIT"));
  }
  EXPECT_LT(platform::SecondsOfDay(), 10);
}

TEST_F(DataCycleTest, WaitsForAPredictionRunAndEndsWithTheProgram) {
  StartSimulator();
  Pass(3);
  predictions.CalcIng = true;
  server->TakeLog();
  Pass(1);
  EXPECT_THAT(server->TakeLog(), IsEmpty());
  predictions.CalcIng = false;
  Pass(1);
  EXPECT_THAT(server->TakeLog(), Not(IsEmpty()));
  session.HaltCycles = true;
  // A tick may still run its course; its traffic is taken out of the log before the silent second.
  Pass(0.2);
  server->TakeLog();
  Pass(1);
  EXPECT_THAT(server->TakeLog(), IsEmpty());
}

struct Failure : std::exception {};

TEST_F(DataCycleTest, SurvivesAFailingStep) {
  StartSimulator();
  Pass(3);
  platform::OnFailure([](const std::exception&) {});
  // AddMsg is recorded although the exception cuts the step short, and later ticks must go on
  // showing pages.
  unitRecorder.duringPause = [] { throw Failure(); };
  aircraft.FailureCode = 2400030;  // the message about it fails
  Pass(1);
  EXPECT_THAT(unitRecorder.calls, Contains("AddMsg 4 1"));
  unitRecorder.duringPause = {};
  Pass(1);
  EXPECT_THAT(unitRecorder.calls, Contains("ShowPage INIT"));
  aircraft.FailureCode = 0;
  Pass(0.2);
  EXPECT_THAT(unitRecorder.calls, Contains("RemoveMsg 4"));
  platform::OnFailure({});
}

TEST_F(DataCycleTest, NamesTheNdbOnTheSecondAdf) {
  example::AddNavaid(example::Navaid("NDB", "FFM", 50.1, 8.1, 345.5f));
  StartSimulator();
  // Tenths of a kHz: 3455 / 10 = 345.5, the NDB added above. A changed word brings a new lookup,
  // and one that finds nothing empties the ident.
  server->Put<uint16_t>(0x5554, 3455);
  Pass(3);
  EXPECT_EQ(radios.Adf2Ident, "FFM");
  server->Put<uint16_t>(0x5554, 10004);  // 1000.4 kHz is no command
  Pass(0.2);
  EXPECT_EQ(radios.Adf2Ident, "");
  EXPECT_THAT(unitRecorder.calls, Not(Contains("ExitProgram")));
}

// The pilot looks at the secondary plan while the aircraft flies the other.
TEST_F(DataCycleTest, KeepsToTheAircraftsOwnPlan) {
  constexpr int kTrackWord = 0x0528, kWeight = 0x30C0;
  // Two degrees north of the start, while the aircraft flies east, so steering for it shows in the
  // track word.
  LegRec north = ClearedLeg();
  north.Ident = "NORTH";
  north.Lat = 52;
  north.Lon = 8;
  plan.FlightLegs.Add(north);
  StartSimulator();
  Pass(3);
  TakeOff();
  CduData.V2Entry = 140;
  plan.SecCduData.V2Entry = 150;
  side.ShowSecondary = true;
  SetSecondary();
  ASSERT_EQ(CduData.V2Entry, 150);
  plan.RouteExtra.Add({});
  SetData.OrigIcao = "EXXB";
  // This falls in weight band 75, where 143500 lb was in 71. The change must clear the computed V2
  // of the aircraft's own plan and leave the 150 on the pages.
  server->Put<double>(kWeight, 150000);
  Pass(0.3);
  EXPECT_GT(server->Get<uint16_t>(kTrackWord), 3100);  // back to the leg, northwards
  EXPECT_TRUE(plan.SecondaryShown);
  EXPECT_EQ(CduData.V2Entry, 150);
  EXPECT_EQ(plan.RouteExtra.Last(), 1);
  // Back in the aircraft's own plan, the V2 of 140 is gone with the old weight.
  ReSetSecondary();
  EXPECT_EQ(CduData.V2Entry, 0);
  EXPECT_EQ(SetData.GrossWeight, 150000);
}

}  // namespace
