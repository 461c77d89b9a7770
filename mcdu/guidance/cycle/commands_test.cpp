/*
 * Sends words to a Commands object, a new one for each test, and compares the calls that reach the
 * unit recorder. The order of the words within a test matters: a word acts by differing from the
 * one before it, and the first is normally only remembered.
 */
#include "mcdu/guidance/cycle/commands.h"

#include "mcdu/guidance/cycle/cycle_fixture.h"
#include "mcdu/state/aircraft.h"
#include "platform/process.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct CommandsTest : CycleTest {
  CommandsTest() {
    platform::Recorders recorders;
    recorders.powerOff = [] { unitRecorder.calls.push_back("PowerOff"); };
    platform::Record(recorders);
  }
  ~CommandsTest() override { platform::Record({}); }

  // Empties the recorder as well, so that each expectation sees only the calls of its own word.
  std::vector<std::string> Command(int word) {
    commands.Obey({.command = word});
    return std::exchange(unitRecorder.calls, {});
  }
  std::vector<std::string> Key(int word) {
    commands.Obey({.key = word});
    return std::exchange(unitRecorder.calls, {});
  }

  Commands commands;
};

TEST_F(CommandsTest, ACommandActsWhenItComes) {
  EXPECT_THAT(Command(99), IsEmpty());  // it was there before the program
  EXPECT_THAT(Command(99), IsEmpty());
  EXPECT_THAT(Command(0), IsEmpty());
  EXPECT_THAT(Command(99), ElementsAre("ExitProgram"));
  EXPECT_THAT(Command(99), IsEmpty());
  // The word has changed, but no simulator is connected here from which a host window could be
  // read.
  EXPECT_THAT(Command(10), IsEmpty());
  EXPECT_THAT(Command(10004), ElementsAre("PowerOff", "ExitProgram"));
}

TEST_F(CommandsTest, TheCommandToEnterAWindowMayStandFromBeforeTheStart) {
  Connect();
  server->Put<int32_t>(0x5556, 0x600003);
  EXPECT_THAT(Command(10), ElementsAre("EmbedMainWindow 6291459"));
  EXPECT_THAT(Command(10), IsEmpty());
}

TEST_F(CommandsTest, AKeyIsPressedOnceForEachWord) {
  EXPECT_THAT(Key(0x0071), IsEmpty());
  EXPECT_THAT(Key(0x0070), ElementsAre("Form_KeyDown 112 0"));
  EXPECT_THAT(Key(0x0070), IsEmpty());
  // A high byte of 4 is no modifier, but it makes a new word for the same key.
  EXPECT_THAT(Key(0x0470), ElementsAre("Form_KeyDown 112 0"));
  EXPECT_THAT(Key(0x0270), ElementsAre("Form_KeyDown 112 2"));
  EXPECT_THAT(Key(0), IsEmpty());
}

TEST_F(CommandsTest, TheParkingPositionEndsTheProgram) {
  aircraft.AcLat = -59.7;
  // The position rounds to -60 and 7; the word 0 itself is only remembered.
  aircraft.AcLon = 7.2;
  EXPECT_THAT(Command(0), ElementsAre("ExitProgram"));
}

}  // namespace
