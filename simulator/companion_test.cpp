/*
 * Runs Companion in a forked process that plays the simulator, while the test sends it signals and
 * reads its wait status. Shell scripts serve as programs and report their progress by creating
 * files.
 */
#include "simulator/companion.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "platform/test_folder.h"

namespace simulator {
namespace {

bool Appears(const char* file) {
  // Gives up after 30 seconds.
  for (int i = 0; i < 3000 && !std::filesystem::exists(file); ++i) usleep(10'000);
  return std::filesystem::exists(file);
}

TEST(CompanionTest, SavesAndEndsHoweverTheSimulatorIsEnded) {
  struct Case {
    int request;
    int status;  // of the simulator
    const char* childList;
  };
  constexpr char kUsual[] = "/proc/thread-self/children";
  // A wait status holds the exit code in its second byte, so 3 << 8 means that the program's own
  // code was passed on. SIGKILL leaves no code, only the signal.
  for (const Case& test : {Case{SIGINT, 3 << 8, kUsual}, Case{SIGTERM, 3 << 8, kUsual}, Case{SIGHUP, 3 << 8, kUsual},
                           Case{SIGKILL, SIGKILL, kUsual}, Case{SIGTERM, 3 << 8, "a system without one"}}) {
    // One for each case, as an old "ready" or "saved" would end the waits too soon.
    const platform::TestFolder folder;
    const pid_t simulator = fork();
    if (simulator == 0) {
      Companion program(test.childList);
      program.Start({"/bin/sh", "-c", "trap 'touch saved; exit 3' TERM; touch ready; while :; do sleep 0.05; done"});
      std::optional<int> code;
      while (!(code = program.Ended())) usleep(10'000);
      // Leaves without returning into the test runner, which the fork has copied.
      _exit(*code);
    }
    ASSERT_TRUE(Appears("ready"));
    kill(simulator, test.request);
    EXPECT_TRUE(Appears("saved")) << test.request;
    int status = 0;
    waitpid(simulator, &status, 0);
    EXPECT_EQ(status, test.status) << test.request;
  }
}

TEST(CompanionTest, GoesOnWithTheProgramThatHasTakenThePlaceOfTheFirst) {
  const platform::TestFolder folder;
  const pid_t simulator = fork();
  if (simulator == 0) {
    Companion program;
    // The first shell ends at once. Its successor runs from the same folder, so it is served in
    // its place.
    program.Start(
        {"/bin/sh", "-c",
         "setsid sh -c 'trap \"touch saved; exit\" TERM; sleep 0.3; touch new; while :; do sleep 0.05; done' &"});
    while (!program.Ended()) usleep(10'000);
    _exit(0);
  }
  ASSERT_TRUE(Appears("new"));
  EXPECT_EQ(waitpid(simulator, nullptr, WNOHANG), 0) << "it serves the new one";
  kill(simulator, SIGTERM);
  EXPECT_TRUE(Appears("saved"));
  EXPECT_EQ(waitpid(simulator, nullptr, 0), simulator);
}

// As SDL leaves a session bus.
TEST(CompanionTest, EndsWithTheProgramThatLeavesAForeignOneBehind) {
  const platform::TestFolder folder;
  // The program needs a folder of its own, or sleep, found elsewhere, would count as its
  // successor.
  std::filesystem::copy("/bin/sh", "unit.exe");
  const pid_t simulator = fork();
  if (simulator == 0) {
    Companion program;
    program.Start({"./unit.exe", "-c", "setsid sh -c 'echo $$ > foreign; exec sleep 60' & sleep 0.3; exit 3"});
    std::optional<int> code;
    while (!(code = program.Ended())) usleep(10'000);
    _exit(*code);
  }
  ASSERT_TRUE(Appears("foreign"));
  int status = 0;
  // At most 5 seconds, well before the foreign sleep of 60 would end by itself.
  for (int i = 0; i < 500 && waitpid(simulator, &status, WNOHANG) == 0; ++i) usleep(10'000);
  EXPECT_EQ(status, 3 << 8);
  int foreign = 0;
  std::ifstream("foreign") >> foreign;
  EXPECT_EQ(kill(foreign, SIGTERM), 0) << "it belongs to others";
}

TEST(CompanionTest, AProgramThatIsMissingIsNotStarted) {
  Companion program;
  EXPECT_FALSE(program.Start({"./missing.exe"}));
  // Start returns before it forks, so there is no process that could have ended.
  EXPECT_EQ(program.Ended(), std::nullopt);
}

}  // namespace
}  // namespace simulator
