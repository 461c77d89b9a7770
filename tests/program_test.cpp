// The program itself, started as the user starts it, in real time; without a display or a simulator unless a test
// brings them.
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>

#include "dravlink/test_server.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/process.h"
#include "platform/test_folder.h"
#include "platform/trust.h"

// Last: its macros take names that the other headers use.
#include "platform/test_display.h"

namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Not;

class Program : public testing::Test {
 protected:
  Program() {
    fs::copy(SAMPLE_FOLDER, folder.Path(), fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    for (int i = 1; i <= 6; ++i) std::ofstream("part" + std::to_string(i) + ".txt") << "of a full installation";
    // The programs that Start launches inherit this environment, so they have no display until a
    // test provides one.
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
  }

  ~Program() override {
    if (const int process = platform::Running("mcdu")) platform::Stop(process);  // the run folder is the test's own
  }

  static pid_t Start(const std::string& file, const char* runFolder = nullptr) {
    const pid_t process = fork();
    if (process != 0) return process;
    // Set in the child alone, so the test and the programs it starts later keep their own run
    // folder.
    if (runFolder) setenv("XDG_RUNTIME_DIR", runFolder, 1);
    execl(file.c_str(), file.c_str(), "/silent", nullptr);
    // Reached only if execl has failed. _exit ends the child without running the exit handlers or
    // flushing the buffers it has copied from the test, and End then returns 127.
    _exit(127);
  }

  // Asks up to 3600 times, 50 ms apart. The time that the condition itself takes is not counted,
  // so the real wait can be longer than kPatience.
  static bool Wait(const std::function<bool()>& until) {
    constexpr double kPatience = 180;  // s, for a loaded machine
    for (double seconds = kPatience; seconds > 0; seconds -= 0.05) {
      if (until()) return true;
      platform::Hold(50);
    }
    return false;
  }

  // The exit code; -1 when the process goes on, which ends it, or when a signal has ended it.
  static int End(pid_t process) {
    int status = 0;
    // With WNOHANG waitpid returns 0 while the process still runs and its number once it has
    // ended, which also collects its status. A process can therefore be passed to End only once.
    if (!Wait([&] { return waitpid(process, &status, WNOHANG) == process; })) {
      kill(process, SIGKILL);
      // Collects the killed process, which would otherwise remain as a zombie.
      waitpid(process, &status, 0);
      return -1;
    }
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }

  static std::string Read(const char* name) {
    // A file that is not there reads as an empty string, so Loaded can be asked before the program
    // has created its log.
    std::ifstream in(name, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
  }

  static bool Loaded() { return Read("mcdu.log").find("MCDU loaded ok") != std::string::npos; }

  platform::TestFolder folder;
};

TEST_F(Program, StartsUnattendedStaysAloneAndEndsInOrder) {
  const pid_t program = Start(PROGRAM);
  EXPECT_TRUE(Wait(Loaded)) << Read("mcdu.log");

  EXPECT_EQ(End(Start(PROGRAM)), 0);
  fs::create_directory("other");
  EXPECT_EQ(End(Start(PROGRAM, "other")), 0) << "started by somebody with another run folder";
  EXPECT_THAT(Read("mcdu.log"), HasSubstr("first init")) << "a second copy touches no file";

  kill(program, SIGTERM);
  EXPECT_EQ(End(program), 0);
  EXPECT_THAT(Read("mcdu.log"), HasSubstr("Settings Saved"));
  EXPECT_EQ(platform::Length("mcdu.set"), 609);
}

TEST_F(Program, ServesTheDisplayUnitAndRunsOnWithoutItsLibrary) {
  std::ofstream("mcdu.ini") << "SFSComm=On\r\n";
  fs::create_directory("bare");
  fs::copy(SAMPLE_FOLDER, "bare", fs::copy_options::recursive);
  for (const auto& file : fs::directory_iterator("."))
    if (file.path().extension() == ".txt" || file.path().extension() == ".ini")
      fs::copy(file, "bare", fs::copy_options::overwrite_existing);
  fs::remove("bare/libdravlink.so");
  fs::copy_file(PROGRAM, "bare/mcdu.exe", fs::copy_options::overwrite_existing);
  fs::current_path("bare");
  // The child keeps the folder that is current at the fork, so the test can go back to its own at
  // once while this program runs in bare.
  const pid_t bare = Start("./mcdu.exe", ".");
  fs::current_path(folder.Path());

  dravlink::TestServer unit;
  ASSERT_TRUE(unit.Listen());
  const pid_t program = Start(PROGRAM);
  EXPECT_TRUE(unit.Accept(60'000));
  std::string sent;
  // Called on each round of Wait, so that the unit's messages are also taken in while the program
  // is loading. They are joined in one string, in which a text is found even if two payloads share
  // it.
  const auto receive = [&] {
    while (const auto payload = unit.Next(0)) sent += *payload;
  };
  EXPECT_TRUE(Wait([&] { return receive(), Loaded(); }));
  unit.Send(dravlink::TestServer::Keys("\4"));
  EXPECT_TRUE(Wait([&] { return receive(), sent.find("FROM/TO") != std::string::npos; }));
  kill(program, SIGTERM);

  // Loaded reads the log of the current folder, so the folder has to change before this program
  // can be waited for.
  fs::current_path("bare");
  EXPECT_TRUE(Wait(Loaded));
  kill(bare, SIGTERM);
  EXPECT_EQ(End(bare), 0);
  EXPECT_EQ(End(program), 0);
}

// As at a log-out, which may also have ended the terminal just before.
TEST_F(Program, KeepsTheSessionAndItsSettingsWhenItsDisplayGoes) {
  if (!platform::Installed("Xvfb")) GTEST_SKIP() << "needs Xvfb";
  for (const bool hungUp : {false, true}) {
    for (const char* file : {"mcdu.set", "mcdu.ini", "mcdu.log"}) fs::remove(file);
    platform::TestDisplay display;
    const pid_t program = Start(PROGRAM);
    EXPECT_TRUE(Wait(Loaded));
    // Not written yet, so the file found after the end must come from the ending itself.
    EXPECT_FALSE(fs::exists("mcdu.set"));
    if (hungUp) {
      kill(program, SIGHUP);
      EXPECT_TRUE(Wait([] { return fs::exists("omcdu.ini"); })) << "it is about to take its place";
    }

    display.End();

    // Losing the display gives 1, where SIGTERM gives 0 in the other tests, yet the settings must
    // be saved all the same.
    EXPECT_EQ(End(program), 1);
    EXPECT_EQ(Read("mcdu.set").size(), 609u);
    EXPECT_THAT(Read("mcdu.log"), HasSubstr("Saving Position"));
    EXPECT_TRUE(fs::exists("mcdu.ini") && !fs::exists("omcdu.ini")) << hungUp;
  }
}

TEST_F(Program, StandsInTheSimulatorsWindowAndGivesItTheFocusBack) {
  if (!platform::Installed("Xvfb") || !platform::Installed("xdotool")) GTEST_SKIP() << "needs Xvfb and xdotool";
  const platform::TestDisplay display;
  const platform::HostWindow host;
  std::ofstream("mcdu.ini") << "FSWindow=On\r\nFSFocus=On\r\n";
  std::ofstream("mcdu.set") << "C";  // or a message box tells of options that were reset
  // Run under timeout, so that the helper ends by itself if the test breaks off before it reaches
  // Terminate.
  const pid_t simulator =
      platform::Spawn({"timeout", platform::kHelperLife, SIMULATOR, "--window", std::to_string(host.number)});
  const pid_t program = Start(PROGRAM);
  EXPECT_TRUE(Wait(Loaded)) << Read("mcdu.log");
  EXPECT_TRUE(Wait([&] { return host.Children().size() == 1 && host.HasFocus(); }));

  // The first time it may be the panel's activation that gives the focus back; the second time only the key can.
  for (const ::Window panel : host.Children()) {
    for (const char* key : {"1", "2"}) {
      host.GiveFocusTo(panel);
      platform::Tool({"key", key});
      EXPECT_TRUE(Wait([&] { return host.HasFocus(); }));
    }
  }
  kill(program, SIGTERM);
  EXPECT_EQ(End(program), 0);
  platform::Terminate(simulator);
}

TEST_F(Program, TheSimulatorNamesTheRunFolderThatItCannotUse) {
  EXPECT_NE(std::system("XDG_RUNTIME_DIR=missing '" SIMULATOR "' 2> said"), 0);
  EXPECT_THAT(Read("said"), HasSubstr("missing/mcdu cannot be used"));
}

TEST_F(Program, InstallsASignedUpdateOfItselfAndGoesOnWithIt) {
  constexpr char kMark[] = "the new one";  // behind the program's bytes, where it does no harm
  const std::string key = platform::NewSecretKey();
  std::ofstream("mcdu.ini") << "UpdateKey=" << platform::PublicKey(key) << "\r\n";
  fs::copy_file(PROGRAM, "mcdu.exe", fs::copy_options::overwrite_existing);
  fs::copy_file(PROGRAM, "mcdu.update");
  std::ofstream("mcdu.update", std::ios::app) << kMark;
  // The mark is appended before signing, so that the signature is made over the file as it will be
  // installed. The length is taken afterwards and tells the new program from the old one.
  ASSERT_TRUE(platform::Sign("mcdu.update", key));
  const auto length = platform::Length("mcdu.update");

  EXPECT_EQ(End(Start("./mcdu.exe")), 0);
  // The process started above has ended with 0, so the one that goes on is another and End cannot
  // wait for it. It is found by its name, and the destructor stops it.
  EXPECT_TRUE(Wait([&] { return platform::Length("mcdu.exe") == length && platform::Running("mcdu") != 0; }));
  EXPECT_THAT(Read("mcdu_u.log"), Not(HasSubstr("could not")));
}

}  // namespace
