/*
 * Exercises the file functions on real files, with a fresh TestFolder for each test. Write and
 * Content use the standard library instead of the code under test, so that a mistake there cannot
 * hide itself; Names and Lines wrap List and TextIn. An fsync defined here replaces the system's
 * for the whole program, and onFlush lets a test look at the files at the moment of a flush.
 * Pipes, links, a child process and /dev/full bring about states that plain files cannot.
 */
#include "platform/files.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <functional>
#include <sstream>

#include "platform/process.h"
#include "platform/test_folder.h"
#include "platform/text.h"

static std::function<void()> onFlush;

// Takes the place of the system's: no test can cut the power.
extern "C" int fsync(int) {
  if (onFlush) onFlush();
  return 0;
}

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Files : public testing::Test {
 protected:
  void Write(const std::string& native, const std::string& content) {
    // The stream is a temporary, so it is closed and its content written by the end of the
    // statement.
    std::ofstream(folder.Path() / native, std::ios::binary) << content;
  }
  std::string Content(const std::string& native) {
    std::stringstream content;
    content << std::ifstream(folder.Path() / native, std::ios::binary).rdbuf();
    return content.str();
  }
  std::vector<std::string> Names(const std::string& pattern) {
    std::vector<std::string> names;
    for (const Found& found : List(pattern)) names.push_back(found.name);
    return names;
  }
  std::vector<std::string> Lines(const std::string& content) {
    Write("lines", content);
    TextIn file;
    EXPECT_TRUE(file.Open("lines"));
    std::vector<std::string> lines;
    for (std::string line; file.Line(line);) lines.push_back(line);
    return lines;
  }

  TestFolder folder;
};

TEST_F(Files, AnExistingNameIsFoundWhateverItsCase) {
  std::filesystem::create_directory("Data");
  Write("Data/CduType.bin", "old");
  TextOut file;
  ASSERT_TRUE(file.Open("data\\CDUTYPE.BIN"));
  file.Put("new");
  EXPECT_TRUE(file.Close());
  // Read under the name first given: had Open made a second file in other letters, this would
  // still hold old.
  EXPECT_EQ(Content("Data/CduType.bin"), "new");
  EXPECT_THAT(Names("DATA\\*.*"), ElementsAre("CduType.bin"));

  Write("M\u00FCnchen.txt", "12345");
  // The disk holds the name in UTF-8, while the program asks with one byte for the letter, in
  // upper and in lower case.
  EXPECT_EQ(Length("M\xDCNCHEN.TXT"), 5);
  EXPECT_EQ(Length("m\xFCnchen.txt"), 5);
}

TEST_F(Files, TheSameFileIsReachedByEveryFormOfItsPath) {
  Write("plan.pln", "1234");
  const std::string here = CurrentFolder();
  ASSERT_EQ(here.substr(0, 3), "Z:\\");
  // For a folder Z:\tmp this gives two backslashes, the computer's name and \C\tmp. substr(3) cuts
  // off the drive and its backslash, substr(2) below just the drive.
  const std::string shared = "\\\\" + Lower(ComputerName()) + "\\C\\" + here.substr(3);
  for (const std::string& path :
       {here + "\\plan.pln", Lower(here) + "\\\\PLAN.PLN", here.substr(2) + "/plan.pln", shared + "\\plan.pln",
        std::string(".\\plan.pln"), FromNative(folder.Path() / "plan.pln")}) {
    EXPECT_EQ(Length(path), 4) << path;
  }
}

TEST_F(Files, AFolderCanHaveANameInAnyLanguage) {
  // Scripts beyond a one-byte character set, a sign outside the basic plane and a lone byte FC
  // that is not valid UTF-8: each has to survive the way to the program's form and back, even
  // after a change of case.
  for (const std::string name :
       {"\u0417\u0430\u0433\u0440\u0443\u0437\u043A\u0438", "\u039B\u03AE\u03C8\u03B5\u03B9\u03C2", "\u4E0B\u8F7D",
        "\u00DCbung \u0141", "\U0001F6EB", "\u00C9\u00BB", "M\xFCller", "a b"}) {
    SCOPED_TRACE(name);
    std::filesystem::create_directory(folder.Path() / name);
    std::filesystem::current_path(folder.Path() / name);
    const std::string here = CurrentFolder();
    EXPECT_EQ(here, FromNative(folder.Path() / name));
    for (const std::string& path : {here, Lower(here), Upper(here)}) {
      EXPECT_TRUE(Save({{.path = path + "\\new.txt", .bytes = "1234"}}));
      EXPECT_EQ(std::filesystem::file_size("new.txt"), 4u);
      EXPECT_TRUE(Delete(path + "\\new.txt"));
    }
    EXPECT_TRUE(MakeFolder(here + "\\" + NameFromUtf8(name)));  // the folder itself may be made by the unit
    std::filesystem::current_path(folder.Path());
    EXPECT_EQ(MakeFolder(FromNative(folder.Path() / name)), false);
  }
}

TEST_F(Files, OtherDrivesAndSharesExistOnlyWhereMapped) {
  TextOut file;
  EXPECT_FALSE(file.Open("\\\\SIMPC\\C\\x.txt"));
  EXPECT_FALSE(file.Open("C:\\x.txt"));
  EXPECT_THAT(List("C:\\*.*"), IsEmpty());
  EXPECT_FALSE(MakeFolder("D:\\"));
  // The length of 6 keeps the zero byte in the path; cut there, it would name x.
  EXPECT_EQ(Length(std::string("x\0.txt", 6)), -1);

  std::filesystem::create_directories("sim/Modules");
  // One mapping for what lies below a share, one line without an equals sign to be passed over,
  // and one mapping for a single file.
  Write("platform.txt", "\\\\simpc\\=" + (folder.Path() / "sim").native() +
                            "\r\nno mapping\r\nC:\\simio.txt=" + (folder.Path() / "io").native() + "\r\n");
  ReadMappings("platform.txt");
  EXPECT_TRUE(file.Open("\\\\SIMPC\\MODULES\\x.txt"));
  EXPECT_TRUE(std::filesystem::exists("sim/Modules/x.txt"));
  EXPECT_TRUE(file.Open("c:\\simio.txt"));
  EXPECT_TRUE(std::filesystem::exists("io"));
  EXPECT_FALSE(file.Open("c:\\simio.txt2"));

  Map("\\\\SIMPC\\", "");
  Map("C:\\simio.txt", "");
  EXPECT_FALSE(file.Open("\\\\SIMPC\\MODULES\\x.txt"));
}

TEST_F(Files, ListsOrdinaryFilesInOrder) {
  // Left out of the lists below are the hidden name, the folder, and the name with a letter that
  // FromUtf8 does not convert.
  for (const char* name : {"b.pln", "A1.PLN", "a2.pln", ".c.pln", "a.txt", "\u0141.pln", "plain"}) Write(name, "");
  std::filesystem::create_directory("d.pln");
  EXPECT_THAT(Names("*.pln"), ElementsAre("A1.PLN", "a2.pln", "b.pln"));
  EXPECT_THAT(Names("A?.pln"), ElementsAre("A1.PLN", "a2.pln"));
  // Upper case decides the order: A.TXT comes before A1.PLN because the dot sorts before the 1.
  EXPECT_THAT(Names(CurrentFolder() + "\\*.*"), ElementsAre("a.txt", "A1.PLN", "a2.pln", "b.pln", "plain"));
  EXPECT_THAT(Names("b.p"), IsEmpty());
  EXPECT_THAT(Names("missing\\*.*"), IsEmpty());
}

TEST_F(Files, LinesEndAtAnyMark) {
  EXPECT_THAT(Lines("a\r\nb\nc\rd"), ElementsAre("a", "b", "c", "d"));
  EXPECT_THAT(Lines("a\r\n\r\n"), ElementsAre("a", ""));
  EXPECT_THAT(Lines(""), IsEmpty());
  // getc returns FF as 255, which differs from EOF, so the byte stays part of the line.
  EXPECT_THAT(Lines(std::string("\0\x1A\xFF", 3)), ElementsAre(std::string("\0\x1A\xFF", 3)));
}

TEST_F(Files, AFullDiskIsToldWhenTheTextIsClosed) {
  TextOut file;
  // Each write to this device fails with ENOSPC. The short text waits in the stream's buffer, so
  // the failure comes to light in Close.
  ASSERT_TRUE(file.Open("Z:\\dev\\full"));
  file.Line("lost");
  EXPECT_FALSE(file.Close());
  EXPECT_EQ(LastError(), ENOSPC);
}

TEST_F(Files, RecordsAreReadAndWrittenInPlace) {
  Binary file;
  ASSERT_TRUE(file.Open("cdu.sup"));
  EXPECT_EQ(file.Length(), 0);
  // Position 3 is offset 2, so two zeros fill the gap and the length is 2 + 3 = 5.
  EXPECT_TRUE(file.Write(3, "xyz", 3));
  ASSERT_TRUE(file.Open("cdu.sup"));
  EXPECT_EQ(file.Length(), 5);

  char bytes[4] = {'?', '?', '?', '?'};
  EXPECT_EQ(file.Read(4, bytes, 4), 2U);
  EXPECT_EQ(std::string(bytes, 4), std::string("yz\0\0", 4));
  EXPECT_EQ(file.Read(0, bytes, 4), 0U);
  EXPECT_EQ(std::string(bytes, 4), std::string(4, '\0'));

  EXPECT_TRUE(file.SetLength(3));
  EXPECT_EQ(Content("cdu.sup"), std::string("\0\0x", 3));
}

TEST_F(Files, FoldersAndPipesAreNoFiles) {
  std::filesystem::create_directory("folder");
  // Nobody holds the other end, so an open that waits for a writer would hang the test.
  ASSERT_EQ(mkfifo("pipe", 0600), 0);
  for (const char* name : {"folder", "pipe", "missing\\file"}) {
    EXPECT_FALSE(TextIn().Open(name)) << name;
    EXPECT_FALSE(Binary().Open(name)) << name;
    EXPECT_EQ(Length(name), -1) << name;
    EXPECT_FALSE(Copy(name, "copy")) << name;
  }
  EXPECT_THAT(Names("*"), IsEmpty());
}

TEST_F(Files, AClosedFileFailsUntilItIsOpenedAgain) {
  TextOut out;
  Binary binary;
  ASSERT_TRUE(out.Open("a"));
  ASSERT_TRUE(binary.Open("b"));
  out.Put("written");
  CloseAll();
  EXPECT_EQ(Content("a"), "written");
  out.Put("lost");
  EXPECT_FALSE(out.Close());
  EXPECT_EQ(binary.Length(), -1);
  EXPECT_FALSE(binary.Write(1, "x", 1));
  ASSERT_TRUE(out.Open("a", true));
  out.Line(" more");
  EXPECT_TRUE(out.Close());
  EXPECT_EQ(Content("a"), "written more\r\n");
}

TEST_F(Files, ACopyTakesThePlaceOfARunningProgram) {
  std::filesystem::copy_file("/bin/sleep", "mcdu.exe");
  const pid_t program = fork();
  if (program == 0) {
    execl("mcdu.exe", "mcdu.exe", "60", nullptr);
    _exit(1);
  }
  // Until execl has taken effect the link still names the test program, and a copy made then would
  // prove nothing about a running one.
  while (std::filesystem::read_symlink("/proc/" + std::to_string(program) + "/exe").filename() != "mcdu.exe")
    usleep(1000);

  Write("mcdu.upd", "update");
  EXPECT_TRUE(Copy("mcdu.upd", "MCDU.EXE"));
  EXPECT_EQ(Content("mcdu.exe"), "update");
  // The update was written without run rights; Copy kept those of the old program.
  EXPECT_EQ(access("mcdu.exe", X_OK), 0);
  EXPECT_EQ(waitpid(program, nullptr, WNOHANG), 0);  // still runs
  kill(program, SIGKILL);
  waitpid(program, nullptr, 0);
}

TEST_F(Files, ACopyThatCannotBeMadeLeavesTheTargetAlone) {
  Write("a", "content");
  EXPECT_TRUE(Copy("a", CurrentFolder() + "\\A"));
  EXPECT_EQ(Content("a"), "content");
  EXPECT_FALSE(Copy("missing", "a"));
  EXPECT_FALSE(Copy("a", "missing\\a"));
  std::filesystem::create_directory("folder");
  EXPECT_FALSE(Copy("a", "folder"));
  EXPECT_EQ(Content("a"), "content");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator("."), {}), 2);  // no half copy stays behind
}

TEST_F(Files, RenameSparesAnExistingFileAndReplaceDoesNot) {
  Write("pfd.plt", "new");
  Write("PFD.pln", "");
  EXPECT_FALSE(Rename("pfd.plt", "pfd.pln"));
  EXPECT_EQ(LastError(), EEXIST);
  EXPECT_TRUE(Replace("pfd.plt", "pfd.pln"));
  EXPECT_EQ(Content("PFD.pln"), "new");
  EXPECT_TRUE(Rename("pfd.pln", "x"));
  EXPECT_FALSE(Replace("pfd.pln", "x"));
  EXPECT_TRUE(Delete("X"));
  EXPECT_FALSE(Delete("X"));
  EXPECT_TRUE(MakeFolder("Netdir"));
  EXPECT_FALSE(MakeFolder("netdir"));
}

TEST_F(Files, AFileThatLastsForThisRunTakesTheSamePlace) {
  Write("pfd.plt", "new");
  Write("pfd.pln", "old");
  EXPECT_TRUE(Replace("pfd.plt", "pfd.pln", Lasts::thisRun));
  // After an exchange the old content sits under this name until it is deleted.
  EXPECT_EQ(Length("pfd.plt"), -1);
  EXPECT_TRUE(Replace("pfd.pln", "PFD.PLN", Lasts::thisRun));  // onto itself
  std::filesystem::create_directory("folder");
  EXPECT_FALSE(Replace("pfd.pln", "folder", Lasts::thisRun));
  EXPECT_EQ(Content("pfd.pln"), "new");
  Write("a", "old");
  // The first name exists and is exchanged, the second does not and gets a plain rename.
  for (const char* name : {"a", "b"}) {
    EXPECT_TRUE(Copy("pfd.pln", name, Lasts::thisRun));
    EXPECT_EQ(Content(name), "new");
  }
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator("."), {}), 4);
}

}  // namespace
TEST_F(Files, SavedFilesAreAllOnTheDiskBeforeOneTakesItsPlace) {
  Write("a", "old");
  Write("b", "old");
  std::vector<std::string> seen;
  onFlush = [&] { seen.push_back(Content("a") + " " + Content("b")); };
  EXPECT_TRUE(Save({{"a", "new"}, {"b", "new"}}));
  // Lasts::thisRun skips both kinds of flush, so this adds nothing to seen.
  EXPECT_TRUE(Save({{"a", "work"}}, Lasts::thisRun));
  // The function refers to seen, which ends with this test.
  onFlush = nullptr;
  EXPECT_THAT(seen, ElementsAre("old old", "old old", "new new", "new new")) << "the files, then their folders";
}

TEST_F(Files, NothingIsWrittenThroughALink) {
  const std::function<void()> writers[] = {[] {
                                             Save({{"link", "x"}});
                                           },
                                           [] {
                                             Save({{"link", "x"}}, Lasts::thisRun);
                                           },
                                           [] { Copy("source", "link"); }, [] { TextOut().Open("link"); },
                                           [] {
                                             Binary file;
                                             // O_NOFOLLOW refuses the link, the second attempt
                                             // opens it for reading, and the write below fails.
                                             file.Open("link");
                                             file.Write(1, "x", 1);
                                           }};
  Write("source", "x");
  for (const auto& write : writers) {
    Write("victim", "mine");
    // Draft writes under link.new, so a link waiting there must be removed rather than followed.
    // Both are laid anew each time, since a writer may have replaced or deleted them.
    for (const char* name : {"link", "link.new"}) {
      std::filesystem::remove(name);
      std::filesystem::create_symlink("victim", name);
    }
    write();
    EXPECT_EQ(Content("victim"), "mine") << &write - writers;
  }
}

}  // namespace platform
