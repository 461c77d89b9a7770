// Settings, the flap tool and the full-screen set-up: what they change, and that it lasts.
#include <algorithm>
#include <filesystem>

#include "mcdu/display/frmMax.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "tests/full_disk.h"
#include "tests/system/system_pages.h"

namespace {

using testing::HasSubstr;

// Changes settings through their pages and checks both the effect at once and what is left after a
// restart. Most of this needs two runs of the program: a session in Prepare presses the keys and
// ends, and the test body then looks at a unit that can know the values only from its files. Other
// tests edit the aircraft type file with the flap tool, including when the disk is full. The last
// ones move and resize the full-screen displays and compare them with values taken beforehand.
class Switched : public SystemPages {
 protected:
  struct Case {
    const char *page, *entry, *key, *shown;
  };
  // The rows run in order and each switch is pressed once, since a second press would turn it
  // back. Entries out of range are treated in two ways: 25 after 7 is dropped and leaves 7 NM,
  // while 20000, 1000 and 5 are moved to the nearest limit, 15000, 800 and 20.
  static constexpr Case kCases[] = {
      {"DISPLAY", "", "L2", "<OPENGL OFF"}, {"DISPLAY", "", "L4", "<KEYDIR INV"},
      {"DISPLAY", "", "L5", "<BOLD"},       {"DISPLAY", "", "R1", "INVERT />"},
      {"DISPLAY", "", "L3", "<THALES ON"},  {"DISPLAY", "", "R2", "INVERT />"},
      {"SETTING", "", "L1", "<ON"},         {"SETTING", "7", "L2", "7 NM"},
      {"SETTING", "25", "L2", "7 NM"},      {"SETTING", "20000", "L4", "15000"},
      {"SETTING", "", "L5", "<ON"},         {"SETTING", "", "R1", "HPA/MB>"},
      {"SETTING", "", "R2", "KGS>"},        {"SETTING", "", "R4", "ON>"},
      {"SETTING", "", "R5", "ON>"},         {"PROT", "", "L1", "< ON"},
      {"PROT", "", "L2", "< ON"},           {"PROT", "", "L4", "< ON"},
      {"AT", "1000", "L1", " 800"},         {"AT", "5", "L4", " 20"},
  };

  // The letter gives the side and the digit the line, so L4 reads Left(4).
  std::string Beside(const std::string& key) const { return key[0] == 'L' ? Left(key[1] - '0') : Right(key[1] - '0'); }

  void Prepare() override {
    SessionBefore([this] {
      for (const Case& c : kCases) {
        ShowPage(c.page);
        const std::string before = Beside(c.key);
        Put(c.entry, c.key);
        // The scratchpad is added to the text, so a message of refusal would also fail the row.
        EXPECT_EQ(Beside(c.key) + Scratchpad(), c.shown) << c.page << " " << c.key;
        // A switch must have changed the text, or a row that already showed the expected state
        // would pass without the key having worked. Typed entries are exempt, because 25 is meant
        // to change nothing.
        EXPECT_TRUE(*c.entry || Beside(c.key) != before) << c.page << " " << c.key;
      }
    });
  }
};

// The session in Prepare has ended, so what is shown here has been read back from the files.
TEST_F(Switched, SettingsActAtOnceAndOutliveTheProgram) {
  for (const Case& c : kCases) {
    ShowPage(c.page);
    EXPECT_EQ(Beside(c.key), c.shown) << c.page << " " << c.key;
  }
}

// The limit starts as on from mcdu.ini, and the earlier session turns it off with L4 and the
// protection on with L3. The shared folder already holds a type file of its own, which the unit
// has to cope with.
class Publishing : public SystemPages {
  void Prepare() override {
    std::filesystem::create_directory("Shared");
    WriteFile("Shared/cdutype.txt", "shared");
    WriteFile("mcdu.ini", "NetDir=Shared\nLimitFCUSpeed=On\n");
    SessionBefore([this] { ShowPage("PROT"), Keys({"L4", "L3"}); });
  }
};

TEST_F(Publishing, TheTypeLeavesTheSpeedLimitOffAndTheProtectionOn) {
  // If the protection never reached the shared folder, the lines below would prove nothing, so the
  // test stops here.
  ASSERT_THAT(ReadFile("Shared/thrust.bin"), HasSubstr("SpeedProtect=On"));
  ShowPage("PROT");
  EXPECT_EQ(Left(3) + Left(4), "< ON< OFF");
}

TEST_F(SystemPages, SettingsAreNotLostWithTheSecondaryPlan) {
  for (const auto& [page, key] : {std::pair{"SETTING", "L4"}, {"AT", "L3"}}) {
    side.ShowSecondary = true;
    // The values are typed while the secondary plan is shown, and F-PLN then leaves it. A setting
    // kept with that plan would be lost at that point.
    SetSecondary();
    ShowPage(page);
    Put("300", key);
    Press("F-PLN");
  }
  // Loading the type again replaces the values in memory by those of the file, so the 300 below
  // proves that they were saved.
  LoadType();
  EXPECT_EQ(CduData.RunwayLength, 300);
  EXPECT_EQ(CduData.LimPct, 300);
}

TEST_F(SystemPages, TheSecondDatabaseIsTakenOnTheGroundAlone) {
  navdata.ActiveDbText = "FIRST";
  navdata.SecondDbText = "SECOND";
  Press("INIT");
  // A route is entered only so that its loss can be seen: the other database makes the plan empty.
  Enter("EDDF/LOWW", "R1");
  Keys({"DATA", "L4", "L3"});
  EXPECT_EQ(navdata.ActiveDbText, "SECOND");
  EXPECT_EQ(Plan(), "");
  // From here the unit gets under way, and after 45 seconds in the air the same key is refused and
  // the database stays.
  server->Put<int16_t>(0x088C, 16383);
  Pass(45);
  Press("L3");
  EXPECT_EQ(navdata.ActiveDbText + Scratchpad(), "SECONDNOT ALLOWED");
}

class FlapTool : public SystemPages {
 protected:
  // The base starts the unit first, since the type is saved and the page shown on a running one.
  void SetUp() override {
    SystemPages::SetUp();
    CduData.TypeName = "OR150";
    SaveType();
    ShowPage("FLAPS");
  }
};

TEST_F(FlapTool, OneAngleServesEveryPairOfItsSetting) {
  // The settings 1+F and 11 mean the same, so both their angles, 2 and 3, become 12. The angle 1
  // belongs to another setting, and the 9 at the end has no setting after it, so both stay. Lines
  // that do not change keep their spelling, spacing and notes, except for the first, which is
  // trimmed and put in small letters.
  WriteFile("Types/OR150.txt",
            "  Engines = X\nflppos = 1\nFlpSet = 1\nFLPPOS = 2\nflpset = 1+F\tnote\nflppos=3\nflpset=11\nflppos=9\n");
  Enter("12", "R2");
  const std::string changed =
      "engines = x\r\nflppos = 1\r\nFlpSet = 1\r\nflppos=12\r\nflpset = "
      "1+F\tnote\r\nflppos=12\r\nflpset=11\r\nflppos=9\r\n";
  // The backup holds the new text as well, not the one from before the change.
  for (const char* file : {"Types/OR150.txt", "Types/OR150.bak"}) EXPECT_EQ(ReadFile(file), changed) << file;
  EXPECT_THAT(ReadFile("cdutype.txt"), testing::StartsWith(changed));  // loading it adds the tables that it lacks
  EXPECT_EQ(Scratchpad(), "");
}

TEST_F(FlapTool, WithoutAnEntryItTakesThePresentAngle) {
  // The flaps need the six seconds to move. R4 is then pressed with an empty scratchpad and must
  // take the angle of 33 that they have reached.
  Enter("33", "R6"), Pass(6);
  Press("R4"), Pass(2);
  EXPECT_EQ(ShownText(&ScreenFields::ti, 4), "33");
  EXPECT_EQ(aircraftType.FlapSetting, 3);
}

TEST_F(FlapTool, TheTypeFileSurvivesWhatGoesWrong) {
  const std::string before = ReadFile("Types/OR150.txt");
  Enter("ABC", "R1");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  {
    // The block ends the full disk before the next case, so that the last refusal can come only
    // from the name.
    const FullDisk full;
    Put("7", "R1");
  }
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  // This name leads to the same file by way of the folder above, so a tool that used it as a path
  // would change the file.
  CduData.TypeName = "..\\Types\\OR150";
  Put("7", "R1");
  EXPECT_EQ(ReadFile("Types/OR150.txt"), before);
}

TEST_F(SystemPages, ClimbRatesStandByAltitudeAndSpeed) {
  // The learned value is kept in tenths of what the file shows: 180 appears as 1800. Its last
  // index 1 is the second column, speed 190, and its neighbours at 10000 are still 000.
  CduData.VsLearnTable[0][2][1] = 180;
  ShowPage("MONITOR");
  Keys({"R5", "R5"});
  const std::string file = ReadFile("ClbRates.txt");
  EXPECT_THAT(file, HasSubstr("\r\n-----  180 190 200"));
  EXPECT_THAT(file, HasSubstr("\r\n 10000 000 1800 000"));
  EXPECT_EQ(std::ranges::count(file, '\n'), 13);
}

TEST_F(SystemPages, FullModeAdjustsTheOpenGlScreen) {
  platform::Window& window = labels.MainFields->Window;
  // Key code 0x70 is F1, so number 1 gives F1 and 10 gives F10.
  const auto keys = [](std::initializer_list<int> numbers) {  // the screen covers the panel's keys
    for (const int number : numbers) Form_KeyDown(0x6F + number, 0);
  };
  ShowPage("DISPLAY");
  Press("L1");
  EXPECT_TRUE(settings.UseOpenGLFull);
  // This is a copy, so the checks below measure the change and do not depend on the defaults.
  const SettingsState before = settings;
  const double width = window.Width();
  keys({1, 1, 3, 6, 2, 5, 6, 10, 5, 10, 5});
  EXPECT_EQ(Title() + " " + Scratchpad(), "FULL MODE FRAME SCRATCHPAD");
  EXPECT_EQ(settings.OpenGLFullY, before.OpenGLFullY + 2);
  EXPECT_EQ(settings.OpenGLFullX, before.OpenGLFullX - 1);
  EXPECT_EQ(settings.OpenGLFullFontSize, before.OpenGLFullFontSize + 5);
  EXPECT_TRUE(settings.Monochrome);
  EXPECT_EQ(window.Width(), width + 50) << "not while it is maximised";
}

TEST_F(SystemPages, FullModeTakesThePanelAwayOnlyWhenItIsOpened) {
  for (const bool openGl : {true, false}) {
    SCOPED_TRACE(openGl);
    settings.UseOpenGL = openGl;
    // The full display is a setting in one case and a second window in the other, so both are
    // asked through one function.
    const auto full = [&] { return openGl ? settings.UseOpenGLFull : SecondWindow()->window.Visible(); };
    // The second round shows that the display can be opened again after it was closed.
    for (int time = 0; time < 2; ++time) {
      ShowPage("DISPLAY");
      Press("L1");
      EXPECT_TRUE(full());
      openGl ? Form_KeyDown('O', kCtrl) : SecondWindow()->window.Visible(false);
      Pass(3);
      // The set-up page is still shown after the display was closed, and its keys must not bring
      // the display back.
      Press("L6");
      EXPECT_FALSE(full());
      EXPECT_THAT(Title(), HasSubstr("FULL MODE"));
    }
  }
}

TEST_F(SystemPages, FullModeAdjustsTheSecondWindow) {
  ShowPage("DISPLAY");
  // L2 turns OpenGL off first, so that L1 opens the second window.
  Keys({"L2", "L1"});
  ASSERT_TRUE(SecondWindow()->window.Visible());
  const auto top = [](size_t line) { return labels.SecondFields->tl[line].HomeTop; };
  const double first = top(1), second = top(2), left = SecondWindow()->window.Left();
  // One step moves all lines down by 50 and the other widens the spacing by 10, which is why the
  // second line moves by 60.
  Keys({"L2", "R2"});
  EXPECT_EQ(top(1), first + 50);
  EXPECT_EQ(top(2), second + 60);
  // A word stands here where the keys need a number to count from, and they must still arrive at a
  // number.
  settings.FontFactor = "large";
  Keys({"R6", "L4", "R6", "L1", "L1", "L1"});
  EXPECT_EQ(SecondWindow()->window.Left(), left + 50);
  EXPECT_EQ(settings.FontFactor, ".85");
}

}  // namespace
