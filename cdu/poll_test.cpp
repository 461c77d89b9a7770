/*
 * Polls a test server that stands in for the simulator and checks what was asked, what came back
 * and what the caller is told. A test puts raw numbers at offsets, calls the exports, then
 * compares the server's log, the converted outputs in polled, or the return code. TakeLog also
 * empties the log, so a test calls it before the exchange it wants to see alone. The log keeps the
 * order of the chain, which follows kRows, so changing an unconditional row there means changing
 * the lists here. A poll returns 0 for success, 1 for a failed exchange and 44 without a link.
 */
#include "cdu/test_link.h"

USES(callActiveSky)
USES(fsAxis)
USES(fsInitializeEx)
USES(fsInitializeH)
USES(fsReadDataMin)
USES(fsReadL)
USES(fsRequest)
USES(fsWeights)
USES(fsWriteL)
USES(qxGetFix)
USES(setFS)
USES(whichFS)

namespace cdu {
namespace {

using simulator::OffsetServer;
using testing::Contains;
using testing::DoubleNear;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using testing::Not;

struct PollTest : LinkTest {};

// What a poll reads when nobody has asked for anything.
const std::vector<std::string> kQuietPoll = {
    "R 0x5400:48", "R 0x0020:4", "R 0x31E4:4", "R 0x023B:2", "R 0x0238:2", "R 0x023A:1",  "R 0x0246:2",  "R 0x0240:2",
    "R 0x0274:2",  "R 0x029C:2", "R 0x02A0:2", "R 0x0AEC:2", "R 0x0609:1", "R 0x337E:2",  "R 0x3364:2",  "R 0x02B4:12",
    "R 0x02C8:2",  "R 0x31A0:8", "R 0x0330:2", "R 0x5535:2", "R 0x0366:2", "R 0x036E:1",  "R 0x04E0:80", "R 0x0560:36",
    "R 0x0844:56", "R 0x088C:2", "R 0x0BC8:2", "R 0x0BCA:2", "R 0x0BC0:2", "R 0x0BE0:2",  "R 0x3101:7",  "R 0x0BF0:4",
    "R 0x32FC:2",  "R 0x0EC6:2", "R 0x0E8A:2", "R 0x11C6:2", "R 0x11D0:2", "R 0x1278:2",  "R 0x132C:4",  "R 0x2EE0:4",
    "R 0x2F80:1",  "R 0x3308:2", "R 0x3324:4", "R 0x5550:8", "R 0x3380:4", "R 0x5520:20", "R 0x0C1A:2"};

TEST_F(PollTest, ReadsWhatEveryPollNeeds) {
  EXPECT_EQ(Poll(), 0);
  EXPECT_THAT(server.TakeLog(), ElementsAreArray(kQuietPoll));
}

// Mask 32 does two things: it drops the rows marked "full", and it satisfies the condition 4 |
// kShortPoll, which brings in the seven blocks from 0x5430 on.
TEST_F(PollTest, TheShortPollKeepsPositionAndSharedBlocks) {
  state.ReadMask = 32;
  Poll();
  EXPECT_THAT(server.TakeLog(),
              ElementsAre("R 0x5400:48", "R 0x04E0:80", "R 0x0560:36", "R 0x5430:2", "R 0x5432:2", "R 0x5434:8",
                          "R 0x543D:8", "R 0x5446:8", "R 0x544E:8", "R 0x5456:8", "R 0x0C1A:2"));
}

// Conditions that look at polled values need a poll before them, so the first one fetches 0x0609
// and 0x5BC2, the latter inside the 48 bytes at 0x5BA0. The flags are filled again because
// one-shot groups are used up by then.
TEST_F(PollTest, EverythingTogetherFitsWellIntoTheChain) {
  Set<uint8_t>(0x0609, 3);
  Set<uint16_t>(0x5BC2, 1);
  state.RequestFlags.fill(1);
  Poll();
  state.RequestFlags.fill(1);
  state.ReadMask = 0xFFFF & ~32;
  server.TakeLog();
  EXPECT_EQ(Poll(), 0);
  // Sizes follow request.h: 4 bytes for the end mark, 16 + 48 = 64 for the read of 0x5400, 12 plus
  // the data for a write. The lower bound shows that the chain really was filled.
  size_t bytes = 4;
  for (const auto& request : server.log) bytes += (request.write ? 12 : 16) + request.size;
  EXPECT_LT(bytes, 11'000U);
  EXPECT_GT(bytes, 8'000U);
}

// The 0x5460 row is Once and the 0x30C0 row Standing, so one call each is enough to see the
// difference in the second poll.
TEST_F(PollTest, OneShotGroupsAreReadOnceAndStandingOnesForGood) {
  Doubles<3>(qxGetFix);
  Doubles<4>(fsWeights);
  Poll();
  const auto first = server.TakeLog();
  EXPECT_THAT(first, Contains("R 0x5460:24"));
  EXPECT_THAT(first, Contains("R 0x30C0:8"));
  Poll();
  const auto second = server.TakeLog();
  EXPECT_THAT(second, Not(Contains("R 0x5460:24")));
  EXPECT_THAT(second, Contains("R 0x30C0:8"));
}

// Bit 2 brings in the row with the shared block 0x332E. Adding 128 reads 0x3330 into that same
// image, so the fifth output changes from 11 to 22 without fsAxis looking elsewhere.
TEST_F(PollTest, TheMaskChoosesOneOfTwoAxisWords) {
  Set<uint16_t>(0x332E, 11);
  Set<uint16_t>(0x3330, 22);
  state.ReadMask = 2;
  Poll();
  EXPECT_EQ(Doubles<5>(fsAxis)[4], 11);
  state.ReadMask = 2 | 128;
  Poll();
  EXPECT_EQ(Doubles<5>(fsAxis)[4], 22);
}

// Signed fixed point with 32 fraction bits: 1000.5 becomes 1000 * 2^32 + 2^31. The value must stay
// within 2^31 either way, or the cast overflows.
int64_t Fixed(double value) {
  return static_cast<int64_t>(value * 4294967296);
}

// Pitch and bank change sign, and the heading output is magnetic: 90 true less 910 * 360 / 65536 =
// 4.999 gives 85.001. The other factors show in the same way: 1000.5 m * 3.281 = 3282.64, -20 * 60
// = -1200, 10239 / 20480 = 0.5.
TEST_F(PollTest, GivesTheAircraftInUnitsOfPilots) {
  Set(0x0560, Fixed(-33.5 * 10001750 / 90));
  Set(0x0568, Fixed(-70.25 * 4294967296 / 360));
  Set(0x0570, Fixed(1000.5));  // metres
  Set<uint32_t>(0x0578, -5 * 4294967296 / 360);
  Set<uint32_t>(0x057C, 10 * 4294967296 / 360);
  Set<uint32_t>(0x0580, 90 * 4294967296 / 360);
  Set<uint32_t>(0x02BC, 250.5 * 128);
  Set<uint32_t>(0x02B8, 300 * 128);
  Set(0x31A0, -20.0);
  Set<uint32_t>(0x31E4, 100 << 16);
  Set<uint16_t>(0x11C6, 10239);
  Set<uint16_t>(0x088C, 16383);
  Set<uint16_t>(0x02A0, 910);
  Poll();
  const std::array<double, 13> expected = {-33.5, -70.25, 3282.64, 85.001, 5,   -10,   250.5,
                                           300,   -1200,  328.1,   0.5,    100, -4.999};
  for (size_t i = 0; i < expected.size(); ++i) EXPECT_NEAR(polled[i], expected[i], 0.001) << "output " << i + 1;
}

// 64626 is -910 as a signed 16-bit number, hence +4.999 after the change of sign.
TEST_F(PollTest, WestVariationIsPositive) {
  Set<uint16_t>(0x02A0, 64626);
  Poll();
  EXPECT_NEAR(polled[12], 4.999, 0.01);
}

// Two kinds of cap: airspeed above 10000 and a height of 50,000 m come out as 0, while a vertical
// speed of 20,000 is held at 15,000.
TEST_F(PollTest, NonsenseIsCapped) {
  Set<uint32_t>(0x02BC, 10000.5 * 128);
  Set(0x31A0, 20'000 / 60.0);
  Set<uint32_t>(0x31E4, 50'000U << 16);
  Poll();
  EXPECT_EQ(polled[6], 0);
  EXPECT_EQ(polled[8], 15'000);
  EXPECT_EQ(polled[9], 0);
}

// Converted from metres, -10 would give -32.81; the -33 can only come from 0x3324.
TEST_F(PollTest, BelowSeaLevelTheSimulatorsOwnFeetCount) {
  Set(0x0570, Fixed(-10));
  Set<int32_t>(0x3324, -33);
  Poll();
  EXPECT_EQ(polled[2], -33);
}

// The two settings differ by 16 counts, which lowers the altitude by 29.52 feet.
TEST_F(PollTest, TheAltimeterSettingMovesTheAltitude) {
  Set(0x0570, Fixed(1000));
  Set<uint16_t>(0x0330, 16192);
  Set<uint16_t>(0x0EC6, 16208);
  Poll();
  EXPECT_NEAR(polled[2], 3281 - 29.52, 0.01);
}

// Vertical speed comes from 0x02C8 here, not from 0x31A0: -2560 / 256 = -10 m/s, times 196.86 is
// -1968.6. The airspeed of 10,001 passes uncapped, unlike in the full poll.
TEST_F(PollTest, TheReducedPollHasAShortListAndItsOwnVerticalSpeed) {
  Set<int16_t>(0x02C8, -2560);  // 10 m/s down
  Set<uint32_t>(0x02BC, 10'001 * 128);
  Set(0x0560, Fixed(5000875));
  const auto outputs = Doubles<13>(fsReadDataMin);
  EXPECT_THAT(server.TakeLog(),
              ElementsAre("R 0x0020:4", "R 0x31E4:4", "R 0x029C:2", "R 0x02A0:2", "R 0x02B4:12", "R 0x02C8:2",
                          "R 0x0330:2", "R 0x04E0:80", "R 0x0560:36", "R 0x337E:2", "R 0x3364:2", "R 0x11C6:2",
                          "R 0x11D0:2", "R 0x3324:4", "R 0x5400:48", "R 0x5520:20"));
  EXPECT_NEAR(outputs[0], 45, 1e-9);
  EXPECT_EQ(outputs[6], 10'001);
  EXPECT_NEAR(outputs[8], -1968.6, 0.01);
}

// Connection

TEST_F(PollTest, ASimulatorThatFailsEndsTheLinkUntilItIsOpenedAgain) {
  for (const auto mode : {OffsetServer::Mode::fails, OffsetServer::Mode::silent}) {
    ASSERT_EQ(Open(), 0);
    server.mode = mode;
    // A marker: neither the failed poll nor the refused one may touch the outputs.
    polled[0] = 7;
    EXPECT_EQ(Poll(), 1);
    EXPECT_EQ(Poll(), 44);
    EXPECT_EQ(polled[0], 7);
    server.mode = OffsetServer::Mode::succeeds;
    // The server answers again, yet the link stays closed until Open.
    EXPECT_EQ(Poll(), 44);
    EXPECT_EQ(Call(fsRequest, 0.0), 2);
    server.TakeLog();
    EXPECT_EQ(Open(), 0);
    EXPECT_EQ(Poll(), 0);
    EXPECT_THAT(server.TakeLog(), ElementsAreArray(kQuietPoll));  // nothing left of the failed one
  }
}

TEST_F(PollTest, ARestartedSimulatorIsFoundAgain) {
  Poll();
  server.Stop();
  EXPECT_EQ(Poll(), 1);
  EXPECT_EQ(Open(), 1);
  server.Restart();
  EXPECT_EQ(Open(), 0);
  EXPECT_EQ(Poll(), 0);
  EXPECT_NE(server.clients.front(), server.clients.back());
}

// The write to 0x1000 is queued but never sent, because Open empties the chain. The read of 0x02C8
// is what fsRequest adds by itself.
TEST_F(PollTest, OpeningAnOpenLinkKeepsItAndDropsTheChain) {
  Poll();
  Call(fsWriteL, 0x1000, 1);
  server.TakeLog();
  EXPECT_EQ(Open(), 0);
  EXPECT_EQ(Call(fsRequest, 0.0), 0);
  EXPECT_THAT(server.TakeLog(), ElementsAre("R 0x02C8:2"));
  EXPECT_EQ(server.clients.front(), server.clients.back());
}

// Unlike a failed poll, a failed fsRequest keeps link and chain. The next exchange carries the old
// write and read first, then the new read, which therefore already sees the 1.
TEST_F(PollTest, AFailedRequestIsSentAgain) {
  Call(fsWriteL, 0x1000, 1);
  server.mode = OffsetServer::Mode::silent;
  EXPECT_EQ(Call(fsRequest, 0.0), 1);
  server.mode = OffsetServer::Mode::succeeds;
  int32_t value = 0;
  EXPECT_EQ(Call(fsReadL, 0x1000, value), 0);
  EXPECT_EQ(value, 1);
  EXPECT_THAT(server.TakeLog(), ElementsAre("W 0x1000:4", "R 0x02C8:2", "R 0x1000:4"));
}

TEST_F(PollTest, WithoutASimulatorNothingIsOpened) {
  Call(fsInitialize, 0.0);
  server.Stop();
  int32_t window = 5;
  EXPECT_EQ(Call(fsInitialize, 0.0), 0);
  EXPECT_EQ(Call(fsInitializeH, 1.0, window), 1);
  EXPECT_EQ(Call(fsInitializeEx, 1.0, 65536, 500, window), 1);
  EXPECT_EQ(window, 5);
  EXPECT_EQ(Poll(), 44);
}

// A simulator is there, but a size of 0 instead of 65536 cannot be opened. The window is then set
// to 0, whereas without a simulator it keeps its old value.
TEST_F(PollTest, ALinkThatCannotBeOpenedIsAFailure) {
  Call(fsInitialize, 0.0);
  int32_t window = 5;
  EXPECT_EQ(Call(fsInitializeEx, 1.0, 0, 500, window), 1);
  EXPECT_EQ(window, 0);
  EXPECT_EQ(Poll(), 44);
}

// A nonzero 0x1278 makes kind 2 unless the title is "Wide"; a 2 in 0x050E gives kind 1 even with
// an empty title.
TEST(SimulatorKind, FollowsTitleAndWords) {
  struct {
    const char* title;
    uint16_t word1278;
    uint8_t byte050E;
    int kind;
  } const cases[] = {{"Simulator", 0, 0, 1}, {"Simulator", 5, 0, 2}, {"Wide", 5, 0, 1}, {"Simulator", 5, 2, 1},
                     {"", 5, 0, 0},          {"\xC4", 5, 0, 0},      {"", 5, 2, 1}};
  platform::ByHand({2024, 5, 31}, 0);
  for (const auto& [title, word1278, byte050E, kind] : cases) {
    simulator::TestServer server(title, 2);
    server.Put(0x1278, word1278);
    server.Put(0x050E, byte050E);
    int32_t window = -1;
    Call(fsInitialize, 0.0);
    EXPECT_EQ(Call(fsInitializeH, 1.0, window), 0);
    EXPECT_EQ(window, 0);  // it has none
    Doubles<13>(fsReadData);
    // The fraction is cut off, and whichFS still answers from title and words, not from the kind
    // set here.
    EXPECT_EQ(Call(setFS, 2.9), 2);
    EXPECT_EQ(state.SimKind, 2);
    EXPECT_EQ(Call(whichFS, 0.0), kind) << title << ' ' << word1278;
  }
}

}  // namespace
}  // namespace cdu
