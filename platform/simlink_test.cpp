/*
 * Checks both sides of the link over real sockets and shared memory. Each test has a run folder of
 * its own, so servers of tests that run side by side do not meet. The server works in a second
 * thread, in the test's own thread after the client has given up, or in a child process that ends
 * without cleaning up.
 */
#include "platform/simlink.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <thread>

#include "platform/test_folder.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

struct Simlink : testing::Test {
  Simlink() { block.Create("test", 64); }

  // Merges "no answer" with the answer 0, so the carriers here answer with other numbers.
  uint32_t AskOrZero(int ms = 2000) {
    uint32_t answer = 0;
    return Ask(1, block, ms, answer) ? answer : 0;
  }

  TestFolder folder;
  Block block;
};

// A server that carries out so many questions, one after the other.
class Servant {
 public:
  explicit Servant(Carrier carrier, int questions = 1) {
    // Opened before the thread starts, so a client finds the server as soon as the constructor
    // returns.
    EXPECT_TRUE(server.Open(1, "Wide sky"));
    thread = std::thread([this, carrier, questions] {
      // Only questions that reach the carrier count. FindServer and Title also use up a call of
      // Serve, but must not end the loop early.
      for (int served = 0; served < questions;) {
        server.Serve(2000, [&](const std::string& name, char* data, size_t size) {
          ++served;
          return carrier(name, data, size);
        });
      }
    });
  }
  // Waits until the set number of questions has been carried out; a test that asks fewer would
  // hang here.
  ~Servant() { thread.join(); }

 private:
  Server server;
  std::thread thread;
};

TEST_F(Simlink, AServerChangesTheBlockInPlaceAndAnswers) {
  std::strcpy(block.Data(), "question");
  const Servant servant([](const std::string& name, char* data, size_t size) {
    EXPECT_EQ(name, "test");
    EXPECT_EQ(size, 64U);
    EXPECT_STREQ(data, "question");
    std::strcpy(data, "answer");
    return 7U;
  });
  EXPECT_EQ(FindServer(), 1);
  EXPECT_EQ(Title(1), "Wide sky");
  EXPECT_EQ(AskOrZero(), 7U);
  EXPECT_STREQ(block.Data(), "answer");
}

TEST_F(Simlink, ALateAnswerIsNotTakenForTheNextOne) {
  int question = 0;
  const Servant servant(
      [&](const std::string&, char*, size_t) {
        // The first client gives up after 20 ms, long before its answer 1 is sent. The second
        // question must get 2.
        if (++question == 1) std::this_thread::sleep_for(100ms);
        return static_cast<uint32_t>(question);
      },
      2);
  EXPECT_EQ(AskOrZero(20), 0U);
  EXPECT_EQ(AskOrZero(), 2U);
}

TEST_F(Simlink, AQuestionThatNobodyWaitsForIsNotCarriedOut) {
  Server server;
  ASSERT_TRUE(server.Open(1, ""));
  // The listening socket lets the client connect and send although nobody serves yet. It has
  // closed its connection by the time Serve accepts it.
  EXPECT_EQ(AskOrZero(1), 0U);
  EXPECT_TRUE(server.Serve(100, [](const std::string&, char*, size_t) {
    ADD_FAILURE() << "carried out";
    return 1U;
  }));
}

TEST_F(Simlink, ASilentServerCostsTheTimeLimitAndNoMore) {
  const Servant servant([](const std::string&, char*, size_t) { return std::nullopt; });
  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(AskOrZero(50), 0U);
  const auto time = std::chrono::steady_clock::now() - start;
  // Also shows that the server keeps the connection open: closing it would end the client's wait
  // early.
  EXPECT_GE(time, 50ms);
  EXPECT_LT(time, 1s);
}

TEST_F(Simlink, AServerThatCrashedIsNotFoundAndMakesRoomForTheNext) {
  const int child = fork();
  if (child == 0) {
    Server server;
    const bool open = server.Open(1, "");
    _exit(open ? 0 : 1);  // leaves its socket file behind
  }
  int status = 0;
  waitpid(child, &status, 0);
  ASSERT_EQ(status, 0);
  EXPECT_EQ(FindServer(), 0);
  EXPECT_EQ(AskOrZero(), 0U);

  Server next, another;
  EXPECT_TRUE(next.Open(1, ""));
  // The refusal leaves the object unopened, so it can still take class 2 on the next line.
  EXPECT_FALSE(another.Open(1, ""));
  EXPECT_TRUE(another.Open(2, ""));
  EXPECT_EQ(FindServer(), 1);
}

}  // namespace
}  // namespace platform
