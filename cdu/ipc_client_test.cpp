/*
 * Checks the client against a server whose log shows which entries were carried out, and then
 * against handlers that damage the chain before the client reads it back. The fixture opens a
 * block of 256 bytes, begins an empty chain and puts 77 at offset 0x1000, which the tests built on
 * it start from.
 */
#include "cdu/ipc_client.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <cstring>
#include <random>

#include "simulator/offset_server.h"

namespace cdu {
namespace {

using simulator::OffsetServer;
using simulator::TestServer;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

struct Client : testing::Test {
  Client() {
    server.Put<uint32_t>(0x1000, 77);
    EXPECT_TRUE(client.Open(1, 256, 100));
    EXPECT_TRUE(client.Begin());
  }
  TestServer server;
  IpcClient client;
  uint32_t answer = 0;
  const uint16_t word = 0x1234;
};

// The write replaces the low two bytes of 77, whose upper two are zero, so the four-byte read
// gives 0x1234 only if it comes second.
TEST_F(Client, EntriesAreCarriedOutInOrder) {
  EXPECT_TRUE(client.Write(0x1000, 2, &word));
  EXPECT_TRUE(client.Read(0x1000, 4, &answer));
  EXPECT_TRUE(client.Process());
  EXPECT_EQ(answer, 0x1234U);
  EXPECT_THAT(server.TakeLog(), ElementsAre("W 0x1000:2", "R 0x1000:4"));
}

TEST_F(Client, AnEmptyChainSucceeds) {
  EXPECT_TRUE(client.Process());
  EXPECT_THAT(server.TakeLog(), IsEmpty());
}

// A write needs 12 bytes of header and the chain 4 of end mark, which leaves 240 of the 256. That
// this size still fits after three refusals shows that they did not move the append position.
TEST_F(Client, WhatHasNoSizeOrNoRoomIsRefusedAndChangesNothing) {
  std::array<char, 300> bytes{};
  EXPECT_FALSE(client.Write(0x1000, 0, bytes.data()));
  EXPECT_FALSE(client.Write(0x1000, 256 - 12 - 4 + 1, bytes.data()));
  EXPECT_FALSE(client.Read(0x1000, 0xFFFFFFFF, bytes.data()));
  EXPECT_TRUE(client.Write(0x1000, 256 - 12 - 4, bytes.data()));  // just leaves the end mark its place
  EXPECT_FALSE(client.Read(0x1000, 1, bytes.data()));
  EXPECT_TRUE(client.Process());
  EXPECT_THAT(server.TakeLog(), ElementsAre("W 0x1000:240"));
}

// Process copies the answers before it looks at the server's result, hence 77 despite the false.
TEST_F(Client, AFailureThatTheServerReportsStillBringsTheAnswers) {
  server.mode = OffsetServer::Mode::fails;
  client.Read(0x1000, 4, &answer);
  EXPECT_FALSE(client.Process());
  EXPECT_EQ(answer, 77U);
}

// No Begin follows the failed exchange, so the write is still in the chain when the read is
// appended behind it.
TEST_F(Client, WhatGotNoAnswerIsSentAgainAheadOfTheRest) {
  server.mode = OffsetServer::Mode::silent;
  client.Write(0x1000, 2, &word);
  EXPECT_FALSE(client.Process());
  server.mode = OffsetServer::Mode::succeeds;
  client.Read(0x1000, 4, &answer);
  EXPECT_TRUE(client.Process());
  EXPECT_THAT(server.TakeLog(), ElementsAre("W 0x1000:2", "R 0x1000:4"));
}

TEST_F(Client, AnOpenClientKeepsItsBlockAndEachNewOneHasAName) {
  unsigned process = 0, first = 0, second = 0;
  // Refused before the name counter is touched, which is why the two names below differ by exactly
  // one.
  EXPECT_FALSE(client.Open(2, 1000, 5));
  client.Process();
  client.Close();
  EXPECT_FALSE(client.Begin());
  EXPECT_FALSE(client.Read(0x1000, 4, &answer));
  EXPECT_FALSE(client.Process());
  EXPECT_TRUE(client.Open(1, 256, 100));
  client.Process();
  ASSERT_THAT(server.clients, SizeIs(2));
  EXPECT_EQ(std::sscanf(server.clients[0].c_str(), "FSASMLIB:IPC:%X:%X", &process, &first), 2);
  EXPECT_EQ(std::sscanf(server.clients[1].c_str(), "FSASMLIB:IPC:%X:%X", &process, &second), 2);
  EXPECT_EQ(process, static_cast<unsigned>(getpid()));
  EXPECT_EQ(second, first + 1);
}

// The end mark takes 4 bytes, so 3 are too few even for an empty chain; Open then creates no
// block.
TEST_F(Client, NoRoomForAnEndMarkIsNoLink) {
  IpcClient small;
  EXPECT_FALSE(small.Open(1, 0, 100));
  EXPECT_FALSE(small.Open(1, 3, 100));
  EXPECT_FALSE(small.IsOpen());
}

// The memory around the answers is guarded by the sanitizer; the pattern finds writes between them.
TEST(DamagedChain, NeverLeadsToAWriteElsewhere) {
  // The fixed seed repeats the same damage in every run.
  std::mt19937 random(1);
  const auto below = [&](size_t limit) { return random() % limit; };
  const auto scribble = [&](const std::string&, char* data, size_t size) {
    const size_t begin = below(4) ? below(120) : below(size);  // mostly into the chain
    // Half of the time 1 to 8 bytes are hit, otherwise a stretch of up to the whole block, cut off
    // at its end.
    const size_t end = std::min(size, begin + 1 + below(below(2) ? 8 : size));
    for (size_t i = begin; i < end; ++i) data[i] = static_cast<char>(below(2) ? random() : below(3));
    return std::optional<uint32_t>(1);
  };
  platform::Answer(scribble);
  IpcClient client;
  ASSERT_TRUE(client.Open(1, 512, 100));

  int failures = 0;
  for (int round = 0; round < 20'000; ++round) {
    // Two bytes of padding follow each array, so an answer that ran three bytes too far would
    // reach the pattern behind it.
    struct {
      uint32_t before = 0xAAAAAAAA;
      char first[10];
      uint32_t between = 0xBBBBBBBB;
      char second[30];
      uint32_t after = 0xCCCCCCCC;
    } memory;
    client.Begin();
    client.Read(0x10, sizeof memory.first, memory.first);
    client.Write(0x20, 8, "constant");
    client.Read(0x30, sizeof memory.second, memory.second);
    if (!client.Process()) ++failures;
    ASSERT_EQ(memory.before, 0xAAAAAAAA);
    ASSERT_EQ(memory.between, 0xBBBBBBBB);
    ASSERT_EQ(memory.after, 0xCCCCCCCC);
  }
  // Damage to answer bytes alone goes unnoticed by Process; this makes sure that headers and end
  // marks were hit often enough too.
  EXPECT_GT(failures, 1000);
  // The handler refers to local variables and must be gone before they are.
  platform::Answer(nullptr);
}

TEST(DamagedChain, IsEmptyAfterwards) {
  TestServer server;
  bool damage = true;
  platform::Answer([&](const std::string& name, char* data, size_t size) {
    const auto answer = server.Carry(name, data, size);
    // Done after the server has carried out the read, so only the check of the returned size,
    // 0x7F7F7F7F instead of 4, keeps the answer at 5.
    if (damage) std::memset(data + 8, 0x7F, 4);  // the size of the first entry
    return answer;
  });
  IpcClient client;
  ASSERT_TRUE(client.Open(1, 512, 100));
  client.Begin();
  uint32_t answer = 5;
  client.Read(0x1000, 4, &answer);
  EXPECT_FALSE(client.Process());
  EXPECT_EQ(answer, 5U);
  damage = false;
  // Discards the entry logged by the damaged exchange; an empty log after the next one then proves
  // that the read was not sent again.
  server.TakeLog();
  EXPECT_TRUE(client.Process());
  EXPECT_THAT(server.TakeLog(), IsEmpty());
}

}  // namespace
}  // namespace cdu
