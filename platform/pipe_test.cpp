/*
 * Plays both ends of a pipe in one thread, which works because a client's connection waits in the
 * listener's queue until Accept takes it. The first test is one long sequence in which each step
 * relies on the state the last one left.
 */
#include "platform/pipe.h"

#include <gtest/gtest.h>

#include <array>

#include "platform/test_folder.h"

namespace platform {
namespace {

constexpr char kPath[] = R"(\\.\pipe\TEST)";

TEST(Pipe, TellsAMissingASilentAFullAndAClosedPeerApart) {
  const TestFolder folder;
  const std::filesystem::path deep = folder.Path() / std::string(120, 'd');  // more than a socket address holds
  std::filesystem::create_directory(deep);
  setenv("XDG_RUNTIME_DIR", deep.c_str(), 1);
  Pipe server, client;
  EXPECT_EQ(client.Open(kPath), Pipes::missing);
  ASSERT_EQ(server.Listen(kPath), Pipes::done);
  ASSERT_EQ(client.Open(kPath), Pipes::done);
  ASSERT_EQ(server.Accept(1000), Pipes::done);
  EXPECT_EQ(Pipe().Listen(kPath), Pipes::busy);

  std::string bytes(1 << 22, 'x');
  size_t got = 0;
  EXPECT_EQ(client.Read(bytes.data(), 10, got, 10), Pipes::timeout);
  // The server does not read, and 4 MiB are more than the socket takes in, so only a part goes.
  EXPECT_EQ(client.Write(bytes.data(), bytes.size(), 10), Pipes::timeout);
  std::array<Pipe, 10> crowd;
  Pipes last = Pipes::done;
  // Nobody accepts these ten, so the queue fills up and the last one is turned away.
  for (Pipe& pipe : crowd) last = pipe.Open(kPath);
  EXPECT_EQ(last, Pipes::busy);

  EXPECT_EQ(server.Write("bye", 3, 10), Pipes::done);
  server.Close();
  EXPECT_EQ(client.Write("x", 1, 10), Pipes::broken);
  EXPECT_EQ(client.Read(bytes.data(), 10, got, 10), Pipes::done);
  EXPECT_EQ(bytes.substr(0, got), "bye");
  EXPECT_EQ(client.Read(bytes.data(), 10, got, 10), Pipes::broken);
  // The socket file is still there, but nobody listens on it; Listen then replaces it.
  EXPECT_EQ(client.Open(kPath), Pipes::missing);
  EXPECT_EQ(server.Listen(kPath), Pipes::done);
}

TEST(Pipe, NoPathLeadsOutOfTheRunFolder) {
  const TestFolder folder;
  for (const char* path : {R"(\\..\pipe\X)", R"(\\.\pipe\../X)", R"(\\a/b\pipe\X)", R"(\\a\b\pipe\X)", R"(\\.\pipe\)",
                           "\\\\.\\pipe\\A\nB", "X", ""})
    EXPECT_EQ(Pipe().Listen(path), Pipes::failed) << path;
}

TEST(Pipe, AnEventCountsOnce) {
  Event event;
  EXPECT_FALSE(event.Wait(0));
  event.Set();
  event.Set();
  EXPECT_TRUE(event.Wait(0));
  EXPECT_FALSE(event.Wait(1));
}

}  // namespace
}  // namespace platform
