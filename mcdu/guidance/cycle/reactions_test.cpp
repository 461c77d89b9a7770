/*
 * Runs the reactions against hand-set aircraft and plan data and checks what they store, write out
 * and call. The tests share the global state that the fixture sets up: they change one value, run
 * a pass and read back the fields or the recorded calls. Most of the behaviour spans passes,
 * because a Reactions object remembers what it last saw, so the order of changes, runs and time
 * steps is part of what is tested.
 */
#include "mcdu/guidance/cycle/reactions.h"

#include "mcdu/guidance/cycle/cycle_fixture.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The first run takes the starting values as known. What it calls is dropped, so that a test sees
// only the answers to its own changes. The band fits the weight: 130000 lb / 2000 = 65.
struct ReactionsTest : CycleTest {
  ReactionsTest() {
    SetData.GrossWeight = 130000;
    aircraftType.WeightBand = 65;
    aircraft.OnGround = true;
    reactions.Run();
    unitRecorder.calls.clear();
  }

  Reactions reactions;
};

// An entry of 999 counts as none and gives the simulator's 130000. The sign of an entry does not
// matter: 105000.4 and -105000 both give 125000 with 20000 lb of fuel.
TEST_F(ReactionsTest, TheGrossWeightComesFromTheEntryOrTheSimulator) {
  aircraft.WeightValues[0] = 130000;
  aircraft.FuelOnBoard = 20000;
  struct {
    double zeroFuelWeight;
    int gross;
  } cases[] = {{-1, 130000}, {999, 130000}, {105000.4, 125000}, {-105000, 125000}};
  for (const auto& entry : cases) {
    CduData.ZeroFuelWeight = entry.zeroFuelWeight;
    EXPECT_EQ(GrossWeight(), entry.gross) << entry.zeroFuelWeight;
  }
}

// Two steps are at work. 130200 is still nearest to 130000 in steps of 500 lb, while 130300 is
// nearer to 130500 and loads the type again. V1 falls only at 132000, where the band goes from 65
// to 66. The negative V2 stays.
TEST_F(ReactionsTest, AnotherWeightGivesOtherSpeeds) {
  CduData.V1Entry = 130;
  CduData.V2Entry = -140;  // the pilot's
  CduData.PreselSpeed = 78;
  SetData.GrossWeight = 130200;
  reactions.Run();
  EXPECT_THAT(unitRecorder.calls, IsEmpty());
  SetData.GrossWeight = 130300;
  reactions.Run();
  EXPECT_THAT(unitRecorder.calls, ElementsAre("StoreTypeRecord", "LoadType"));
  EXPECT_EQ(CduData.PreselSpeed, 0);
  EXPECT_EQ(CduData.V1Entry, 130);
  SetData.GrossWeight = 132000;
  reactions.Run();
  EXPECT_EQ(CduData.V1Entry, 0);
  EXPECT_EQ(CduData.V2Entry, -140);
  unitRecorder.calls.clear();
  reactions.Run();
  EXPECT_THAT(unitRecorder.calls, IsEmpty());
}

// The news waits until the save is two seconds old: nothing at 1.9 s, done at 2.1 s, and the time
// is cleared so that it goes out once. The number sent rises by 2 up to 50 at the 25th save, and
// the 26th starts again at 2.
TEST_F(ReactionsTest, TellsOtherProgramsOfNewTypeData) {
  Connect();
  for (int save = 1; save <= 26; ++save) {
    aircraftType.LastTypeSave = platform::SecondsOfDay();
    Pass(1.9);
    reactions.Run();
    EXPECT_NE(aircraftType.LastTypeSave, 0);
    Pass(0.2);
    reactions.Run();
    EXPECT_EQ(aircraftType.LastTypeSave, 0);
    EXPECT_EQ(Sent<uint8_t>(0x0512), save <= 25 ? 2 * save : 2);
  }
}

// While the raw position changes with each run nothing is taken over. Only after it has stood at
// 200 * 30 = 6000 for a while does it count, the type is loaded for it, and a display time of 0
// makes the page due at once.
TEST_F(ReactionsTest, TakesTheFlapsWhenTheyStandStill) {
  side.CurrentPage = "TAKEOFF";
  screen.LastDisplayTime = 1;
  for (int step = 1; step <= 30; ++step) {  // 3 s
    aircraft.FlapsPosRaw = 200 * step;
    reactions.Run();
    Pass(0.1);
  }
  EXPECT_EQ(guidance.FlapsPos, 0);
  EXPECT_THAT(unitRecorder.calls, IsEmpty());
  for (int step = 1; step <= 30; ++step) {
    reactions.Run();
    Pass(0.1);
  }
  EXPECT_EQ(guidance.FlapsPos, 6000);
  EXPECT_THAT(unitRecorder.calls, ElementsAre("StoreTypeRecord", "LoadType"));
  EXPECT_EQ(screen.LastDisplayTime, 0);
}

// The course of the airport's ILS record carries the transition in hundreds of feet: 180 becomes
// -18000, 50 becomes -5000. The minus marks a value from the database, so the pilot's positive one
// survives a new destination.
TEST_F(ReactionsTest, AirportsGiveTheirTransition) {
  NavaidRec high = example::Navaid("ICA", "EXXC", 52, 9), low = example::Navaid("ICA", "EXXD", 53, 9);
  high.Course = 180;
  low.Course = 50;
  example::AddNavaid(high);
  example::AddNavaid(low);

  SetData.OrigIcao = "EXXD";
  SetData.DestIcao = "EXXC";
  reactions.Run();
  EXPECT_EQ(SetData.TransAlt, -5000);
  EXPECT_EQ(flight.OriginTransAlt, -5000);
  EXPECT_EQ(CduData.ApprTransLvl, -18000);

  SetData.TransAlt = 6000;  // by the pilot
  CduData.ApprTransLvl = 7000;
  reactions.Run();
  SetData.DestIcao = "EXXD";
  reactions.Run();
  EXPECT_EQ(SetData.TransAlt, 6000);
  EXPECT_EQ(CduData.ApprTransLvl, 7000);
  EXPECT_EQ(flight.DestTransLevel, -5000);
  // An empty level is filled on the next run, though the destination is the same as before.
  CduData.ApprTransLvl = 0;
  reactions.Run();
  EXPECT_EQ(CduData.ApprTransLvl, -5000);

  // A new object has looked up no airport yet, and its first run must not take the pilot's 6000
  // for outdated.
  Reactions afterRestart;
  afterRestart.Run();
  EXPECT_EQ(SetData.TransAlt, 6000);
  SetData.OrigIcao = "EXXC";
  SetData.TransAlt = -6000;  // the new origin takes the entry back
  afterRestart.Run();
  EXPECT_EQ(SetData.TransAlt, -18000);
}

// Index 0 stands for not found. An ident that was missed must not keep the next one from being
// looked up.
TEST_F(ReactionsTest, FindsTheAlternate) {
  SetData.AltnIcao = "EXXA";
  reactions.Run();
  EXPECT_EQ(navdata.Navaids[SetData.AltnIndex].Ident, "EXXA");
  SetData.AltnIcao = "XXXX";
  SetData.AltnIndex = 0;
  reactions.Run();
  EXPECT_EQ(SetData.AltnIndex, 0);
  SetData.AltnIcao = "EXXA";
  reactions.Run();
  EXPECT_NE(SetData.AltnIndex, 0);
}

// The rate is kept in tens of feet per minute: 1804 becomes 180. A climb of 300 is not learnt, and
// a later 900 leaves the 180 standing.
TEST_F(ReactionsTest, LearnsClimbRates) {
  aircraft.AcIAS = 292;
  aircraft.AcAlt = 21000;
  aircraft.AcVS = 300;
  auto& rate = CduData.VsLearnTable[0][4][12];
  reactions.Run();
  EXPECT_EQ(rate, 0);
  aircraft.AcVS = 1804;
  reactions.Run();
  EXPECT_EQ(rate, 180);
  aircraft.AcVS = 900;
  reactions.Run();
  EXPECT_EQ(rate, 180);
  aircraft.AcAlt = 60000;  // outside the table
  aircraft.AcIAS = 20;
  // Nothing is expected here but that the run ends without reaching past the table.
  reactions.Run();
}

// The first run may only replace the old sample, as 170000 - 140000 would pass for 30000 lb burnt.
// The next one finds 100 lb less after a good minute, 100 * 60 = 6000 lb/h, and files it under
// cruise for phase 2.
TEST_F(ReactionsTest, LearnsTheFuelFlowOfThisFlight) {
  CduData.WeightSample = 170000;  // of an earlier one
  aircraft.OnGround = false;
  flight.FlightPhase = 2;
  aircraft.WeightValues[0] = 140000;
  reactions.Run();
  Pass(61);
  aircraft.WeightValues[0] = 139900;
  EXPECT_EQ(CduData.FuelFlowNow, 0);
  reactions.Run();
  EXPECT_EQ(CduData.FuelFlowNow, 6000);
  EXPECT_EQ(CduData.FuelFlowCruise, 6000);
  EXPECT_EQ(CduData.FuelFlowClimb, 0);
}

}  // namespace
