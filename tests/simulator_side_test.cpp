// What other programs ask of the unit through the simulator.
#include <sstream>

#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

namespace {

constexpr int kCommandWord = 0x5552, kKeyWord = 0x04FE, kRemoteCommand = 0x5432, kRemotePage = 0x5434;

TEST_F(Unit, ARemoteUnitWorksOnASideOfItsOwn) {
  Press("PERF");
  Type("250");
  Pass(1);
  const std::string title = Title();
  server->Put<uint16_t>(kRemoteCommand, 131);  // INIT
  Pass(3);
  EXPECT_EQ(Title(), title);
  EXPECT_EQ(Scratchpad(), "250");
  EXPECT_EQ(server->Get<uint32_t>(kRemotePage), 0x54494E49u);  // "INIT"
  EXPECT_TRUE(cockpit.SlowPoll);
}

TEST_F(Unit, TheSimulatorSidePressesKeysAndEndsTheProgram) {
  Press("INIT");
  Type("ABC");
  server->Put<uint16_t>(kKeyWord, 0x0008);  // Backspace
  Pass(1);
  EXPECT_EQ(Scratchpad(), "AB");
  server->Put<uint16_t>(kCommandWord, 99);
  EXPECT_ANY_THROW(Pass(20));  // as the rig ends the process
  EXPECT_FALSE(aircraft.LinkActive);
}

TEST_F(Unit, ASimulatorThatComesBackIsToldAgainWhatHasNotChanged) {
  SetData.AutoTuneNavs = 0;  // or the ILS is tuned again near the destination anyway
  Press("INIT"), Enter("EDDFLSZH1", "L1"), Pass(3);
  Arrivals(), Choose("ILS14"), Press("R6");
  CduData.DhMda = -1600;
  Press("RAD NAV"), Enter("116", "L2");
  PlaceAircraft(49.5, 8.5, 180, 15000);
  Pass(15);
  const auto words = [&] {
    std::vector<int16_t> values;
    for (const int32_t word : {offset::kMinimums, offset::kDescentMinimum, offset::kDestinationElevation,
                               offset::kNav1Frequency, offset::kNav1Course, offset::kVor1Course})
      values.push_back(server->Get<int16_t>(word));
    return values;
  };
  const std::vector<int16_t> before = words();
  // A zero would also be found in a simulator that was told nothing, and the comparison after the
  // restart would then prove nothing.
  ASSERT_THAT(before, testing::Each(testing::Ne(0)));

  server->Stop();
  Pass(5);
  server->Restart();
  Pass(5);
  ASSERT_TRUE(aircraft.LinkActive);
  EXPECT_EQ(words(), before);
  EXPECT_NE(server->Get<int16_t>(offset::kN1Limit), 0);
}

class WithItsTrace : public Unit {
 protected:
  std::string Simulators() const {  // what the trace says of them
    std::istringstream trace(ReadFile("unit_test.log"));
    std::string said;
    for (std::string line; std::getline(trace, line);)
      if (const size_t at = line.find(" Simulator "); at != line.npos)
        said += line.substr(at + 11, line.size() - at - 12) + " ";
    return said;
  }
};

TEST_F(WithItsTrace, EachComingAndGoingOfTheSimulatorIsTracedOnce) {
  SaveSettings();  // closes the link for a moment
  Pass(10);
  server->Stop();
  Pass(10);
  server->Restart();
  Pass(10);
  // The short closing by SaveSettings leaves no mark of its own, or there would be a second pair
  // of lost and found.
  EXPECT_EQ(Simulators(), "found lost found ");
}

class WithoutASimulator : public WithItsTrace {
  void Prepare() override { simulatorRuns = false; }
};

TEST_F(WithoutASimulator, TheTraceSaysSoOnce) {
  Pass(10);
  EXPECT_EQ(Simulators(), "missing ");
}

}  // namespace

TEST_F(Unit, TheSimulatorLogsWhatItIsToldWhileItsAircraftObeys) {
  // Empties the log, so that only what follows is looked at.
  server->TakeLog();
  WriteOffsetI(offset::kSimRate, 512);
  Pass(0.5);
  EXPECT_THAT(server->TakeLog(), testing::Contains("W 0x0C1A:2"));
}
