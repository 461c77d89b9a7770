// The small pages behind INDEX and MENU: identification, folders, simulator rate and thrust gates.
#include <gtest/gtest.h>

#include <filesystem>

#include "mcdu/common/unit.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/text.h"
#include "tests/rig.h"

namespace {

// Drives the small pages behind INDEX and checks the texts they show, the words they write to the
// simulator and the shared folder they choose. The simulator's folder is mapped to a directory
// inside the test folder before the unit starts, so paths on C: lead to real files. The folder
// tests follow one choice through three places: the folder in use, the stored setting and, after
// the program has ended, mcdu.ini.
class IndexPages : public Unit {
 protected:
  void Prepare() override {
    start.folder = "C:\\SIM\\";
    platform::Map("C:\\SIM", (folder.Path() / "simpc" / "sim").native());
  }
};

TEST_F(IndexPages, IdentShowsTheNamesAsTheirFilesHaveThem) {
  CduData.AircraftType = "B747_400[F]";
  CduData.EngineType = "CF6,80&2";
  ShowPage("INDEX");
  EXPECT_EQ(Right(4), "THRUST LIM >");
  Press("L1");
  EXPECT_EQ(Title(), "B747_400[F]");
  EXPECT_EQ(Left(1), "CF6,80&2");
  // Without a name for the active database the page falls back to a text of its own, and the line
  // below it stays empty.
  navdata.ActiveDbText.clear();
  ShowPage("IDENT");
  EXPECT_EQ(Left(2), "DEMO NAVDATA");
  EXPECT_EQ(Left(3), "");
}

TEST_F(IndexPages, SimulatorPagesWriteTheirWords) {
  ShowPage("GATES");
  Press("L5");
  EXPECT_EQ(server->Get<uint8_t>(0x48F2), 2);
  // R3 is pressed to show that it leaves the value written by L5 alone.
  Press("R3");
  EXPECT_EQ(server->Get<uint8_t>(0x48F2), 2);
  EXPECT_EQ(Left(6), "<MAX REV");
  ShowPage("SRATE");
  Press("L4");
  Pass(0.3);
  EXPECT_EQ(server->Get<uint16_t>(0x0C1A), 2048);
}

TEST_F(IndexPages, TheSharedFolderCanBeChosen) {
  session.ComputerName = "PC1";
  const std::string here = platform::Lower(platform::CurrentFolder());  // "z:\..."
  ShowPage("NETDIR");
  Press("L4");
  EXPECT_EQ(settings.DataDir, here + "\\netdir\\");
  EXPECT_TRUE(session.UseConfiguredDataDir);
  Press("L3");
  // The network name puts the computer and the share c in the place of the drive: substr(3) drops
  // the three characters of "z:\", so z:\work would become \\pc1\c\work\netdir\. The computer's
  // name is put in small letters.
  EXPECT_EQ(settings.DataDir, "\\\\pc1\\c\\" + here.substr(3) + "\\netdir\\");
  Press("R2");
  EXPECT_FALSE(session.UseConfiguredDataDir);
  EXPECT_EQ(session.SimFolder, "");
  // The folder of the simulator was found empty just above, so there is nothing that L2 could
  // choose.
  Press("L2");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
}

// The choice is kept for the next start, but never in the place of a folder that the user has named.
TEST_F(IndexPages, TheLastSharedFolderChosenIsStored) {
  session.ComputerName = "PC1";
  const std::string here = platform::Lower(platform::CurrentFolder());
  ShowPage("NETDIR");
  for (const auto& [key, folder] :
       {std::pair{"L4", here + "\\netdir\\"}, {"L3", "\\\\pc1\\c\\" + here.substr(3) + "\\netdir\\"}}) {
    Press(key), Pass(0.5);
    EXPECT_EQ(settings.NetDir, folder);
  }
  // The choice of R2 is given 40 seconds to reach the stored setting, where the other two have
  // half a second.
  Press("R2"), Pass(40);
  EXPECT_EQ(settings.NetDir, "C:\\SIM\\QXData\\");
}

// The base has to prepare first, or the folder of the simulator would not be mapped. The folder is
// named in mcdu.ini before the start, so the unit reads it as the user's own.
class WithANamedFolder : public IndexPages {
  void Prepare() override {
    IndexPages::Prepare();
    std::filesystem::create_directory("Shared");
    WriteFile("mcdu.ini", "NetDir=Shared\n");
  }
};

TEST_F(WithANamedFolder, ItComesBackAfterAnotherChoice) {
  ShowPage("NETDIR");
  for (const char* key : {"L3", "L4", "R2"}) {
    // The wait is as long as the one after which the test above finds R2's choice stored, so a
    // choice that wrongly replaced the user's folder would show when L1 is pressed.
    Press(key), Pass(40);
    EXPECT_NE(settings.DataDir, "Shared\\") << key;
    Press("L1"), Pass(0.5);
    EXPECT_EQ(settings.DataDir, "Shared\\") << key;
  }
  // The program ends while another folder is in use, which is the case in which the wrong name
  // could be saved.
  Press("L4"), Pass(0.5);
  // The end of the program arrives as an exception in a test, so the file can still be read
  // afterwards.
  EXPECT_ANY_THROW(ExitProgram());
  EXPECT_THAT(ReadFile("mcdu.ini"), testing::HasSubstr("NetDir=Shared\r\n"));
}

}  // namespace
