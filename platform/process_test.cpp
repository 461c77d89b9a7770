/*
 * Checks the process calls with real processes: forked copies that compete for the instance lock,
 * scripts in place of a program and of "lp", and a child that calls End. Each test has its own
 * TestFolder, where the run folder and the relative file names lie. Children answer through a
 * pipe, a file or their exit status, as they share no memory with the test. Recorders and the
 * armed switch-off outlive a test, so the tests that set them clear them again.
 */
#include "platform/process.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "platform/clock.h"
#include "platform/files.h"
#include "platform/test_folder.h"

namespace platform {
namespace {

class Process : public testing::Test {
 protected:
  // Another process that takes the lock, if it can, and then waits to be ended.
  pid_t OtherCopy(bool& alone) {
    int answer[2];
    EXPECT_EQ(pipe(answer), 0);
    const pid_t copy = fork();
    if (copy == 0) {
      const char taken = Alone("mcdu");
      (void)!write(answer[1], &taken, 1);
      // The copy holds the lock as long as it lives, so it sleeps until a signal ends it; one
      // without the lock leaves at once.
      if (taken) pause();
      _exit(0);
    }
    char taken = 2;
    // Waits for the answer, so the copy has tried the lock before OtherCopy returns and a second
    // copy surely comes later.
    EXPECT_EQ(read(answer[0], &taken, 1), 1);
    close(answer[0]);
    close(answer[1]);
    alone = taken == 1;
    return copy;
  }
  void WriteProgram(const char* name, const char* script) { std::ofstream(name) << script; }
  bool Appears(const std::string& path) {
    // Start and Print do not wait for their programs, so this looks up to 500 times, 10 ms apart:
    // about 5 seconds. The scripts rename their finished output, so a file that appears is
    // complete.
    for (int i = 0; i < 500 && Length(path) <= 0; i++) usleep(10'000);
    return Length(path) > 0;
  }

  TestFolder folder;
};

TEST_F(Process, ASecondCopyIsNotAloneUntilTheFirstHasEnded) {
  EXPECT_EQ(Running("mcdu"), 0);
  bool firstAlone, secondAlone;
  const pid_t first = OtherCopy(firstAlone);
  const pid_t second = OtherCopy(secondAlone);
  EXPECT_TRUE(firstAlone);
  EXPECT_FALSE(secondAlone);
  waitpid(second, nullptr, 0);
  // LockFile lowers the name, so this is the same lock.
  EXPECT_FALSE(Alone("MCDU"));
  EXPECT_TRUE(Alone("mcdu_u"));
  EXPECT_EQ(Running("mcdu"), first);

  Stop(Running("mcdu"));
  // The first copy has ended but is not yet collected by waitpid; its end alone frees the lock.
  EXPECT_EQ(Running("mcdu"), 0);
  EXPECT_TRUE(Alone("mcdu"));
  // Answered from the table of held locks, since F_GETLK does not report a process's own.
  EXPECT_EQ(Running("mcdu"), getpid());
  waitpid(first, nullptr, 0);
}

TEST_F(Process, AForeignOrOpenRunFolderIsNotUsed) {
  EXPECT_EQ(RunFolder(), (folder.Path() / "mcdu").native());
  ASSERT_EQ(chmod("mcdu", 0777), 0);
  RunFolder();
  EXPECT_EQ(std::filesystem::status("mcdu").permissions(), std::filesystem::perms::owner_all);
  std::filesystem::remove("mcdu");
  // RunFolder looks with lstat, so it sees the link and not the folder behind it.
  std::filesystem::create_directory_symlink("/", "mcdu");
  EXPECT_EQ(RunFolder(), "");
  EXPECT_FALSE(Alone("mcdu"));
}

TEST_F(Process, AProgramStartsByItsWordsWithoutAShell) {
  WriteProgram("mcdu_u.exe", "#!/bin/sh\nprintf '%s|' \"$@\" > out.tmp\nmv out.tmp out.txt\n");
  // The file is written in lower case and without the right to execute: Native finds the other
  // spelling, and AllowToRun adds the right.
  EXPECT_TRUE(Start({CurrentFolder() + "\\MCDU_U.EXE", "a b", "$HOME;\"", "\xFC"}));
  ASSERT_TRUE(Appears("out.txt"));
  TextIn file;
  std::string line;
  ASSERT_TRUE(file.Open("out.txt") && file.Line(line));
  EXPECT_EQ(line, "a b|$HOME;\"|\u00FC|");
  EXPECT_EQ(waitpid(-1, nullptr, WNOHANG), -1);  // no child, no zombie

  EXPECT_FALSE(Start({"no such program"}));
  EXPECT_EQ(LastError(), ENOENT);
  // A word with a folder is not looked for in PATH.
  EXPECT_FALSE(Start({"missing\\mcdu.exe"}));
  EXPECT_FALSE(Start({}));
}

TEST_F(Process, PrintHandsTheTextToThePrinter) {
  WriteProgram("lp", "#!/bin/sh\n{ echo \"$@\"; cat; } > out.tmp\nmv out.tmp page.txt\n");
  ASSERT_EQ(chmod("lp", 0700), 0);
  const std::string path = std::getenv("PATH");
  // The test's folder comes first, so its "lp" is found before a real one.
  setenv("PATH", (folder.Path().native() + ":" + path).c_str(), 1);
  unsetenv("PRINTER");
  EXPECT_FALSE(Print("nothing"));
  setenv("PRINTER", "cockpit", 1);
  EXPECT_TRUE(Print("30\xB0\r\n"));
  ASSERT_TRUE(Appears("page.txt"));
  TextIn file;
  std::string words, line;
  ASSERT_TRUE(file.Open("page.txt") && file.Line(words) && file.Line(line));
  EXPECT_EQ(words, "-d cockpit");
  EXPECT_EQ(line, "30\u00B0");
  unsetenv("PRINTER");
  setenv("PATH", path.c_str(), 1);
}

TEST_F(Process, PowerOffReachesTheComputerOnlyWhenArmed) {
  int off = 0, recorded = 0;
  PowerOff();
  ArmPowerOff([&] { off++; });
  PowerOff();
  Record({.start = {}, .end = {}, .powerOff = [&] { recorded++; }, .print = {}});
  // The recorder goes before the armed function, so off stays at 1.
  PowerOff();
  Record({});
  ArmPowerOff({});
  EXPECT_EQ(off, 1);
  EXPECT_EQ(recorded, 1);
}

TEST_F(Process, EndWritesOpenFilesAndRunsNothingElse) {
  const pid_t program = fork();
  if (program == 0) {
    TextOut file;
    file.Open("log");
    file.Put("last line");
    // Does not return, so the child never reaches the checks below.
    End();
  }
  int status = -1;
  waitpid(program, &status, 0);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(Length("log"), 9);
  struct Ended {};
  Record({.start = {}, .end = [] { throw Ended(); }, .powerOff = {}, .print = {}});
  // The throw leaves End before CloseAll and _Exit, so the test process lives on.
  EXPECT_THROW(End(), Ended);
  Record({});
}

}  // namespace
}  // namespace platform
