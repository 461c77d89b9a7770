/*
 * Calls the library's writing exports against a server that keeps a log, and checks the offset,
 * width and bytes of what arrives. Values leave in two ways: staged ones replace one another and
 * go out with a poll, while queued ones keep their order and go out with the next exchange, even a
 * bare fsRequest. A test therefore calls its exports first, brings about an exchange through
 * Written, Poll or fsRequest, and then looks at the log, the server's memory or the polled
 * outputs. Expected bytes stand lowest first.
 */
#include "cdu/test_link.h"

USES(PushRemote)
USES(fsGenWrite)
USES(fsGround)
USES(fsModesSet)
USES(fsN1LimitsSet)
USES(fsRead256)
USES(fsReadB)
USES(fsReadI)
USES(fsReadIL)
USES(fsReadNetDir)
USES(fsRequest)
USES(fsThrottleSet)
USES(fsWrite101)
USES(fsWriteB)
USES(fsWriteData)
USES(fsWriteEngines)
USES(fsWriteF)
USES(fsWriteI)
USES(fsWriteL)
USES(fsWriteLatLon)
USES(fsWriteNetDir)
USES(fsWritePos)
USES(myAPHdgControls)
USES(qxSimOverride)
USES(setAPAT)
USES(setAPATMode)
USES(setAPAlt)
USES(setAPHdg)
USES(setAPMach)
USES(setAPMaster)
USES(setAPVS)
USES(setElevAxisEx)

namespace cdu {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct SetterTest : LinkTest {
  // What a poll, or another exchange, writes: "0x07CC:4 FB 3F 00 00".
  std::vector<std::string> Written(bool poll = true) {
    // Drops what was logged before, so that the result holds the writes of this one exchange.
    server.TakeLog();
    std::vector<std::string> writes;
    if (poll) {
      Poll();
    } else {
      // An exchange that is no poll: it carries queued writes but leaves staged values where they
      // are.
      Call(fsRequest, 0.0);
    }
    for (const auto& request : server.log) {
      // The first two characters are the log's "W " mark.
      if (request.write) writes.push_back(ToText(request).substr(2));
    }
    return writes;
  }
  // Looks into the server's memory, not the library's cache, so it shows what really went out.
  template <typename T>
  T Get(uint32_t offset) {
    return server.Get<T>(offset);
  }
};

TEST_F(SetterTest, StagedValuesGoOutOnceWithTheNextPoll) {
  // The second heading replaces the first: 360 would have gone out as 65519.
  Call(setAPHdg, 360.0);
  Call(setAPHdg, 90.0);
  EXPECT_THAT(Written(false), IsEmpty());
  EXPECT_THAT(Written(), ElementsAre("0x07CC:4 FB 3F 00 00"));  // 16379
  EXPECT_THAT(Written(), IsEmpty());
}

TEST_F(SetterTest, StagedValuesAreConverted) {
  Call(setAPHdg, 360.0);
  Call(setAPAlt, 10'000);
  Call(setAPVS, int16_t{-1500});
  Call(setAPMach, 0.78);
  EXPECT_EQ(Call(fsThrottleSet, 100.0), 16383);
  Call(setElevAxisEx, int16_t{5}, int16_t{6});
  // The order is the poll's, not that of the calls: the altitude was set second and comes near the
  // end. 10,000 ft stand as metres in the high half of 0x0BE80166, 0x0BE8 being 3048. The
  // throttle's 16383 goes to four engine words. Of the elevator call's 5 and 6, the 5 appears.
  EXPECT_THAT(Written(), ElementsAre("0x07CC:4 EF FF 00 00", "0x0A54:2 FF 3F", "0x09BC:2 FF 3F", "0x0924:2 FF 3F",
                                     "0x088C:2 FF 3F", "0x07EC:4 01 00 00 00", "0x07F2:2 24 FA", "0x07E8:4 AD C7 00 00",
                                     "0x07D8:4 00 00 00 00", "0x07D4:4 66 01 E8 0B", "0x0BB2:2 05 00"));
  // A full lever is 16383, so -25 % is -4095.75. Without its fraction, and read as an unsigned
  // word, that is 65536 - 4095 = 61441.
  EXPECT_EQ(Call(fsThrottleSet, -25.0), 61441);
}

TEST_F(SetterTest, PanelBlocks) {
  // Arguments are packed without gaps into 8 + 1 + 4 * 2 + 2 + 1 + 2 + 2 = 24 bytes. The eighth
  // argument, 7, is a word and stands before the seventh, 6, which is a byte.
  Call(myAPHdgControls, 1.5, 5.0, 2.0, 3.0, 4.0, 5.0, 6.0, 7.0, 8.0, 9.0);
  EXPECT_THAT(Written(),
              ElementsAre("0x0718:24 00 00 00 00 00 00 F8 3F 05 02 00 03 00 04 00 05 00 07 00 06 08 00 09 00"));
  // The first argument goes last, as a byte: 1.9 becomes 01. Before it stand three doubles (1, 2,
  // 3) and three floats (4, 5, 6), 37 bytes in all.
  Call(qxSimOverride, 1.9, 1.0, 2.0, 3.0, 4.0, 5.0, 6.0);
  const auto written = Written();
  ASSERT_EQ(written.size(), 1U);
  EXPECT_TRUE(written[0].starts_with("0x11000:37 00 00 00 00 00 00 F0 3F"));
  EXPECT_TRUE(written[0].ends_with("00 00 80 40 00 00 A0 40 00 00 C0 40 01"));
}

TEST_F(SetterTest, LimitsWaitForTheLink) {
  Call(fsInitialize, 0.0);
  // Success is reported though nothing can be sent yet. Opening the link must keep the staged
  // limits.
  EXPECT_EQ(Call(fsN1LimitsSet, int16_t{1}, int16_t{2}), 0);
  Open();
  EXPECT_THAT(Written(), ElementsAre("0x04EC:2 01 00", "0x04EE:2 02 00"));
}

TEST_F(SetterTest, OthersAreQueuedAtOnceInTheirOrder) {
  Call(fsModesSet, 1.0, 2.0, 3.0);
  // Both switch positions must arrive, in this order; a staged value would have kept just the 0.
  Call(setAPMaster, 1.0);
  Call(setAPMaster, 0.0);
  EXPECT_THAT(Written(false), ElementsAre("0x0506:2 01 00", "0x0508:2 02 00", "0x050A:2 03 00", "0x07BC:4 01 00 00 00",
                                          "0x07BC:4 00 00 00 00"));
}

TEST_F(SetterTest, TheAutothrottleSwitchesDependOnTheKindOfSimulator) {
  state.SimKind = 1;
  Call(setAPAT, 1.0);
  Call(setAPATMode, 1.0);
  EXPECT_THAT(Written(), ElementsAre("0x0810:4 01 00 00 00", "0x07E4:4 00 00 00 00", "0x07DC:4 01 00 00 00"));
  // From here the same setAPAT call goes to 0x080C instead of 0x0810.
  state.SimKind = 2;
  Call(setAPAT, 1.0);
  Call(setAPATMode, 2.0);
  Call(setAPATMode, 3.0);
  EXPECT_THAT(Written(), ElementsAre("0x080C:4 01 00 00 00", "0x07D8:4 00 00 00 00", "0x07E0:4 01 00 00 00"));
}

// Offsets

TEST_F(SetterTest, ReadsAtOnceTakeTheirWidthAndNoMore) {
  Set<uint32_t>(0x1000, 0x89ABCDEF);
  // The 77 is a guard: it changes if a read fills more than its one word.
  int16_t words[] = {0, 77};
  EXPECT_EQ(Call(fsReadI, 0x1000, words[0]), 0);
  EXPECT_THAT(words, ElementsAre(static_cast<int16_t>(0xCDEF), 77));
  EXPECT_EQ(Call(fsReadB, 0x1000, words[0]), 0);
  // One byte is fetched but the whole word is set: the 0xCD of the read before is gone.
  EXPECT_THAT(words, ElementsAre(0xEF, 77));
  int32_t first = 0, second = 0;
  server.TakeLog();
  EXPECT_EQ(Call(fsReadIL, 0x1000, first, 0x1002, second), 0);
  EXPECT_EQ(static_cast<uint32_t>(first), 0x89ABCDEF);
  // The upper word of the same number, without its sign spread into the upper half of the
  // variable.
  EXPECT_EQ(second, 0x89AB);
  EXPECT_EQ(server.clients.size(), 3U);
}

TEST_F(SetterTest, QueuedWritesTakeTheirWidthAndNoMore) {
  char buffer[120];
  std::fill(std::begin(buffer), std::end(buffer), 'x');
  Call(fsWriteI, 0x1000, 0x12345678);
  Call(fsWriteB, 0x1004, 0x12345678);
  Call(fsWriteF, 0x1008, 0.1);
  Call(fsWrite101, 0x2000, buffer);
  // Called just to send the queue.
  Written(false);
  EXPECT_EQ(Get<uint32_t>(0x1000), 0x5678U);
  EXPECT_EQ(Get<uint32_t>(0x1004), 0x78U);
  EXPECT_EQ(Get<float>(0x1008), 0.1F);
  // 0x2064 is the 101st byte. Read as a word it equals 'x' only if the byte after it was left at
  // 0.
  EXPECT_EQ(Get<uint16_t>(0x2064), 'x');
}

TEST_F(SetterTest, AFullChainIsRefusedAndSentByTheNextExchange) {
  char buffer[120] = {};
  int count = 0;
  while (Call(fsWrite101, 0x1000, buffer) == 0) ++count;
  // A write takes 12 bytes beside its data, so 101 bytes need 113, and 579 of them fit.
  EXPECT_EQ(count, (65536 - 4) / 113);
  EXPECT_EQ(Call(fsWriteL, 0x1000, 5), 0);  // 109 bytes are left
  int16_t word = 0;
  // The read first sends the full chain. It finds 5 because the short write stands behind the 579
  // blocks of zeros, and afterwards there is room again.
  EXPECT_EQ(Call(fsReadI, 0x1000, word), 0);
  EXPECT_EQ(word, 5);
  EXPECT_EQ(Call(fsWrite101, 0x1000, buffer), 0);
}

TEST_F(SetterTest, OnePendingWriteOfAnyNumberWidth) {
  Call(fsGenWrite, 0x1000, 2, 7.9);
  // Takes the place of the write before it, which is never sent. The fraction is cut towards zero:
  // -2.9 becomes -2.
  Call(fsGenWrite, 0x1000, 4, -2.9);
  EXPECT_THAT(Written(), ElementsAre("0x1000:4 FE FF FF FF"));
  Call(fsGenWrite, 0x1000, 8, 1.0);
  EXPECT_THAT(Written(), ElementsAre("0x1000:8 00 00 00 00 00 00 F0 3F"));
  // A width of 3 is not known and sends nothing.
  Call(fsGenWrite, 0x1000, 3, 1.0);
  EXPECT_THAT(Written(), IsEmpty());
}

TEST_F(SetterTest, AReadSlotTellsWhereItsBytesComeFrom) {
  Set<char>(0x1000 + 255, 'z');
  uint32_t previous = 9;
  char buffer[257] = {};
  // Each call asks for the block at next and gives out what the last poll brought, with its offset
  // in previous.
  const auto read = [&](uint32_t next) { return Call(fsRead256, next, previous, buffer); };
  EXPECT_EQ(read(0x1000), 0);
  EXPECT_EQ(previous, 0U);
  Poll();
  read(0);
  EXPECT_EQ(previous, 0x1000U);
  EXPECT_EQ(buffer[255], 'z');
  EXPECT_EQ(buffer[256], '\0');
  Poll();
  read(0);
  // Nothing was asked for, so previous is 0 while the buffer keeps its old bytes. A caller has to
  // go by previous, not by the buffer.
  EXPECT_EQ(previous, 0U);
  EXPECT_EQ(buffer[255], 'z');
}

TEST_F(SetterTest, TheNetworkFolderGoesOutAndComesBack) {
  char folder[128] = "\\\\SIMPC\\NETDIR\\", back[128] = {};
  Call(fsWriteNetDir, folder);
  Poll();
  Call(fsReadNetDir, int16_t{0}, back);
  Poll();
  Call(fsReadNetDir, int16_t{1}, back);
  EXPECT_STREQ(back, "");
  Poll();
  Call(fsReadNetDir, int16_t{0}, back);
  EXPECT_STREQ(back, folder);
}

// Position

TEST_F(SetterTest, APositionHasAShortAndALongForm) {
  EXPECT_EQ(Call(fsWritePos, 45.0, 90.0, 3281.0, 270.0, 250.9, 99.0), 0);
  server.TakeLog();
  Call(fsRequest, 0.0);
  EXPECT_THAT(server.TakeLog(), ElementsAre("W 0x0560:36", "W 0x02BC:4", "R 0x02C8:2"));
  // 90 degrees of latitude are 10001750 units of the high half, so 45 are 5000875. Longitude and
  // heading are parts of a full turn: 90 degrees are a quarter of 2^64, 270 three quarters of
  // 2^32.
  EXPECT_EQ(Get<uint64_t>(0x0560), 5000875ULL << 32);
  EXPECT_EQ(Get<uint64_t>(0x0568), 1ULL << 62);
  EXPECT_EQ(Get<uint32_t>(0x0574), 1000U);
  EXPECT_EQ(Get<uint32_t>(0x0580), 0xC0000000U);
  // The speed loses its fraction before it is scaled: 250 * 128, not 250.9 * 128.
  EXPECT_EQ(Get<uint32_t>(0x02BC), 32000U);

  // With 0 as last argument the block starts 8 bytes earlier and holds the speed itself, so the
  // separate write to 0x02BC falls away.
  Call(fsWritePos, 45.0, 90.0, 3281.0, 270.0, 250.9, 0.0);
  Call(fsRequest, 0.0);
  EXPECT_THAT(server.TakeLog(), ElementsAre("W 0x0558:44", "R 0x02C8:2"));
  EXPECT_EQ(Get<uint32_t>(0x0558), 250U);
}

TEST_F(SetterTest, PositionsComeBackAsTheyWereWritten) {
  for (const auto& [latitude, longitude] :
       {std::pair{0.00001, 0.00001}, {-33.9, 18.6}, {52.3, -179.999}, {-0.5, -0.5}}) {
    Call(fsWriteLatLon, latitude, longitude);
    Poll();
    // 0.00001 degrees are just 1.11 units of the latitude's high half, so this tolerance needs the
    // low 32 bits as well.
    EXPECT_NEAR(polled[0], latitude, 1e-12);
    EXPECT_NEAR(polled[1], longitude, 1e-12);
  }
}

TEST_F(SetterTest, AWholeFlightStateAlsoStandsInTheCache) {
  EXPECT_EQ(Call(fsWriteData, 45.0, 8.0, 10'000.0, 90.0, 5.0, 0.0, 250.0, 300.0, 310.0, -1200.0, 5000.0, 0.5, 0, 0), 0);
  // Doubles fills its outputs with -12345, so this 0 was really given out, and before any poll.
  EXPECT_EQ(Doubles<2>(fsGround)[1], 0);
  Poll();
  // As a signed number this is -5 degrees: the simulator counts pitch the other way round, and the
  // poll turns it back to 5.
  EXPECT_EQ(Get<uint32_t>(0x0578), 0xFC71C71DU);
  const std::array<double, 11> expected = {45, 8, 10'000, 90, 5, 0, 250, 300, -1200, 5000, 0.5};
  // Item 9, the height, may be off by 3.3 ft, about one metre.
  for (size_t i = 0; i < expected.size(); ++i) EXPECT_NEAR(polled[i], expected[i], i == 9 ? 3.3 : 0.01) << i;
}

TEST_F(SetterTest, EngineValues) {
  Call(fsWriteEngines, 100.0, 50.0, 0.0, 0.0, 0.0, 0.0, 1.5, 0.0, 0.0, 0.0, 0.0, 0.0, -5.0);
  Call(fsRequest, 0.0);
  EXPECT_EQ(Get<uint16_t>(0x0898), 16383);
  // Half of 16383 is 8191.5; the fraction is dropped.
  EXPECT_EQ(Get<uint16_t>(0x0896), 8191);
  EXPECT_EQ(Get<double>(0x0918), 1.5);
  EXPECT_EQ(Get<int16_t>(0x11D0), -5 * 256);
}

}  // namespace
}  // namespace cdu
