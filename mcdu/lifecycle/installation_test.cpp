/*
 * Checks how the program puts its own folder in order at the start: the test for a bare update,
 * the return of a lost configuration, the move of data files, the user pages and the list of
 * locations. Each test lays out small files in a test folder, makes the call and reads the files
 * or the session back.
 */
#include "mcdu/lifecycle/installation.h"

#include <gmock/gmock.h>

#include <vector>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/test_folder.h"
#include "platform/text.h"
#include "platform/window.h"
#include "tests/fresh_state.h"

namespace {

using testing::ElementsAre;

class Installation : public testing::Test {
 protected:
  Installation() { ForgetState(); }

  // A missing file reads as "-" and an empty one as "", so the tests can tell the two apart.
  static std::string Text(const std::string& name) { return platform::Length(name) < 0 ? "-" : ReadBytes(name); }

  platform::TestFolder folder;
};

TEST_F(Installation, AFolderWithAnUpdateAloneEndsTheProgram) {
  std::string message;
  platform::Recorders recorders;
  // The recorded end throws, so CheckInstall is left at the point where the program would have
  // ended.
  recorders.end = [] { throw 1; };
  platform::Record(recorders);
  platform::RecordMessages([&](const std::string&, const std::string& text) { message = text; });
  platform::MakeFolder("Data");
  // Five files are still an update, as 5 > 5 is false. The folder "Data" must not count, or the
  // sum would be 6 and the check would pass.
  for (int i = 1; i <= 5; ++i) WriteBytes("part" + std::to_string(i), "x");
  EXPECT_ANY_THROW(CheckInstall());
  EXPECT_THAT(message, testing::HasSubstr("*update* files only"));
  WriteBytes("part6", "x");
  EXPECT_NO_THROW(CheckInstall());
  // The recorders outlive the test and one of them refers to its local message, so both are taken
  // out again.
  platform::Record({});
  platform::RecordMessages(nullptr);
}

TEST_F(Installation, AMissingConfigurationComesBackFromItsCopies) {
  struct Case {
    std::string mine, delivered, saved, backup;  // as found: "-" where the file is missing
    std::string configuration, savedAfter, deliveredAfter;
  };
  // In the fourth row both copies are made over the missing file, first "new", then "old", so
  // "old" stays. In the fifth an empty configuration counts as missing.
  for (const Case& test : std::initializer_list<Case>{{"mine", "new", "old", "-", "mine", "new", "-"},
                                                      {"mine", "-", "old", "-", "mine", "old", "-"},
                                                      {"-", "new", "-", "back", "new", "-", "new"},
                                                      {"-", "new", "old", "back", "old", "old", "new"},
                                                      {"", "-", "old", "-", "old", "old", "-"},
                                                      {"-", "-", "-", "back", "back", "-", "-"},
                                                      {"-", "-", "-", "-", "-", "-", "-"}}) {
    SCOPED_TRACE(test.mine + "," + test.delivered + "," + test.saved + "," + test.backup);
    // All rows share one folder, so a file that the last row left is deleted first.
    const auto put = [](const char* name, const std::string& text) {
      platform::Delete(name);
      if (text != "-") WriteBytes(name, text);
    };
    put("mcdu.ini", test.mine);
    put("_mcdu.ini", test.delivered);
    put("mcdu.bni", test.saved);
    put("bmcdu.ini", test.backup);
    RecoverFromDelivery();
    RecoverFromBackup();
    EXPECT_EQ(Text("mcdu.ini"), test.configuration);
    EXPECT_EQ(Text("mcdu.bni"), test.savedAfter);
    EXPECT_EQ(Text("_mcdu.ini"), test.deliveredAfter);
  }
}

TEST_F(Installation, DataFilesBesideTheProgramReplaceTheOnesInTheirFolder) {
  platform::MakeFolder("Data");
  navdata.NavDir = platform::CurrentFolder() + "\\Data\\";
  WriteBytes("Data\\cdu.nav", "old");
  WriteBytes("CDU.NAV", "new");
  WriteBytes("cdu.rwy", "");
  WriteBytes("notes.txt", "mine");
  MoveDataFiles();
  EXPECT_EQ(Text("Data\\cdu.nav"), "new");
  EXPECT_EQ(Text("cdu.nav"), "-");
  EXPECT_EQ(Text("cdu.rwy"), "") << "an empty file stays";
  EXPECT_EQ(Text("notes.txt"), "mine");
}

TEST_F(Installation, UserPagesTakeInTheFilesThatTheirListNames) {
  platform::MakeFolder("cms");
  WriteBytes("cms\\MCDUPage.txt", "page=ONE\r\nLoadFile=more.txt=rest\r\nLOADFILE=missing.txt\r\nendpage\r\n");
  // This line is taken in as text but not followed; otherwise the two files would name each other
  // without end.
  WriteBytes("cms\\more.txt", "page=TWO\r\nLOADFILE=MCDUPage.txt");
  ReadUserPages();
  const std::vector<std::string> lines(session.UserPageLines.begin(), session.UserPageLines.end());
  EXPECT_THAT(lines, ElementsAre("page=ONE", "LoadFile=more.txt=rest", "LOADFILE=missing.txt", "endpage", "page=TWO",
                                 "LOADFILE=MCDUPage.txt"));
}

TEST_F(Installation, TheProgramEntersItselfOnceInTheListOfLocations) {
  RegisterLocation();  // the shared folder is not known yet
  settings.DataDir = platform::CurrentFolder() + "\\";
  session.ComputerName = "COCKPIT";
  // The drive "C:\" becomes "C\" behind the computer's name. The name of the test program is part
  // of the line, so renaming the program breaks the comparison.
  const std::string own =
      platform::Lower("\\\\COCKPIT\\" + platform::CurrentFolder().erase(1, 1) + "\\lifecycle_test.exe\r\n");
  WriteBytes("qxloc.bin", "\"ini" + own + "\\\\OTHER\\C\\unit\\nd.exe\r\n");
  RegisterLocation();
  EXPECT_EQ(Text("qxloc.bin"), "\"ini\\\\other\\c\\unit\\nd.exe\r\n" + own);
  // The program has registered by now, so the next call must leave even an emptied list alone.
  WriteBytes("qxloc.bin", "");
  RegisterLocation();
  EXPECT_EQ(Text("qxloc.bin"), "");
}

}  // namespace
