// One pilot goes through the system pages, ends the program and starts it twice more.
#include "mcdu/common/text/numbers.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/session.h"
#include "platform/files.h"
#include "simulator/weather.h"
#include "tests/system/system_pages.h"

namespace {

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::StartsWith;

// Two sessions run before the body of the test, which is the third start. The steps of the first
// build on each other: LookUpAndStore stores the waypoint HOME that Fly puts into the plan, and
// some steps begin on the page where the one before stopped.
class SystemWalk : public SystemPages {
 protected:
  void Prepare() override {
    platform::ReadMappings("platform.txt");
    start.folder = "C:\\SIM\\";
    SessionBefore([this] {
      Pass(30);
      LookUpAndStore();
      ChangeSettings();
      LoadFuel();
      PushBack();
      AskForWeatherAndPrint();
      WorkDisplaysAndOffsets();
      Fly();
      SystemMenu({"R3", "R6"});
      // Ending the program arrives here as an exception, so nothing can follow in this session.
      EXPECT_ANY_THROW(Press("L1")) << "the program goes on";
    });
    // The second start finds the units and the waypoint HOME that the first one left, then deletes
    // HOME. The third start sees whether the deletion lasted.
    SessionBefore([this] {
      Pass(30);
      SystemMenu({"R4"});
      EXPECT_EQ(Right(1) + Right(2), "HPA/MB>KGS>");
      Keys({"DATA", "NEXT PAGE", "R1", "R5"});
      EXPECT_EQ(Left(1), "HOME");
      Press("R1");
      EXPECT_EQ(Left(1), "");
    });
  }

  void SystemMenu(std::initializer_list<const char*> keys) {
    // Callers come from different pages, so the key is pressed until the menu with SETTINGS>
    // shows, four times at most.
    for (int presses = 0; presses < 4 && Right(4) != "SETTINGS>"; ++presses) Press("MCDU MENU");
    Keys(keys);
  }

  void LookUpAndStore() {
    Keys({"DATA", "NEXT PAGE", "R1"});
    Enter("EDDF", "L2");
    EXPECT_EQ(Right(4), " 364 FT");
    Press("L6");
    Enter("OTT", "R1");
    Pass(3);
    EXPECT_EQ(Left(2), "OTTERSBERG");
    // OTT is found inside names as well: after OTTERSBERG comes NOTTINGHAM, and then R6 has
    // nothing more to offer.
    Press("R6");
    EXPECT_EQ(Left(2) + Right(6), "NOTTINGHAM");
    Enter("DKB", "L1");
    EXPECT_EQ(Left(4) + Scratchpad(), "117.80");

    Keys({"L6", "L1"});
    Enter("HOME", "L1");
    Type("N50"), Pass(2), Enter("10", "L3");  // the refresh leaves the entry alone
    Enter("E00900", "R3");
    std::string meanwhile;
    // STORED shows while the key is still at work, so a timer collects the line every half second
    // during the press. The timer is declared after the text it adds to and is therefore destroyed
    // before it.
    platform::Timer glance([&] { meanwhile += Left(3); });
    glance.Interval(500);
    glance.Enable(true);
    Press("R6");
    EXPECT_THAT(meanwhile, HasSubstr("STORED"));
    Keys({"L6", "R5"});
    EXPECT_EQ(Left(1) + Right(1), "HOMEDEL >");
    EXPECT_THAT(ShownText(&ScreenFields::tc, 1), ContainsRegex("^N50 .* E009 00.0$"));
  }

  void ChangeSettings() {
    SystemMenu({"R4", "R2", "R1", "L5", "R3", "L4"});
    EXPECT_EQ(Title(), "SETTINGS");
    EXPECT_EQ(Word(0x2F80), 3);
    Press("RAD NAV");
    Enter("128.20", "L6");
    // The frequency is kept as four decimal digits without the leading 1: 128.20 becomes 0x2820,
    // which is 10272.
    EXPECT_EQ(Word(0x034E), 10272) << Screen();
  }

  void LoadFuel() {
    SystemMenu({"R3", "L3"});
    Enter("10", "R1"), Pass(2);
    EXPECT_EQ(SmallRight(1) + Right(1), "TOT KG10.0");
    // The outer tanks fill first. 10 tonnes are 65.8% of them, so together they hold about 15.2;
    // of 18 tonnes the remaining 2.8 go to the second tank, 46.1%.
    EXPECT_EQ(Left(1) + Left(2) + Left(3), "65.8%0%65.8%");
    Enter("18", "R1"), Pass(2);
    EXPECT_EQ(Left(1) + Left(2) + Left(3), "100%46.1%100%");
    Enter("ABC", "R1"), Pass(2);
    EXPECT_EQ(Scratchpad() + Right(1), "NOT ALLOWED18.0");
    Keys({"CLR", "L6"});
  }

  void PushBack() {
    // Starts from the page that the L6 at the end of LoadFuel led to.
    Keys({"L4", "L1", "L3"}), Pass(1);
    EXPECT_EQ(Left(1) + Left(2) + Left(3), "<ON<OFF<ON");
    EXPECT_EQ(Word(0x562D), 1);
    EXPECT_EQ(Word(0x5722), 1);
    Keys({"L6", "L5"});
    EXPECT_EQ(Right(6), "PB OFF");
    Press("L2"), Pass(21);
    EXPECT_EQ(Right(6) + Left(5), "PB STRAIGHT<STOP PUSHBACK");
    EXPECT_THAT(Right(5), ContainsRegex("\\.[0-9]M$"));
    // Some 30 metres in 21 seconds; Val takes the number in front of the M.
    EXPECT_NEAR(Val(Right(5)), 30, 3);
    Press("L5"), Pass(3);
    EXPECT_EQ(Right(6) + Right(5) + Left(5), "PB OFF");
  }

  void AskForWeatherAndPrint() {
    Keys({"ATC COMM", "L3"});
    Enter("LOWW", "L1");
    simulator::AnswerWeatherRequest(folder.Path());
    Pass(1);
    EXPECT_THAT(Left(2), StartsWith("METAR LOWW 0112"));
    Press("R6");
    // The build number after the last words is left open.
    EXPECT_THAT(ReadFile("printed.txt"), StartsWith("METAR Report\r\n" + ReadFile("metar.txt") + "\r\nQX FMC Build "));
    Keys({"DATA", "R5", "NEXT PAGE", "R3"});
    // The new report stands at the very start, so each print replaces the file instead of adding
    // to it.
    EXPECT_THAT(ReadFile("printed.txt"),
                StartsWith("FM POSTFLIGHT REPORT" + std::string(30, ' ') + "DATE: 1 MAY 26\r\n"));
    EXPECT_THAT(ReadFile("printed.txt"),
                HasSubstr("\nWPT       TIME      SPD/ALT   FOB       T.WIND    TAS       SAT\r"));
  }

  void WorkDisplaysAndOffsets() {
    SystemMenu({"R5", "L6", "L2", "L2"});
    // The remainder drops the count of presses in the thousands.
    EXPECT_EQ(Word(0x04F4) % 1000, 103);
    Keys({"L6", "R5", "L5", "L3", "L1", "L5"});
    EXPECT_NE(labels.MainFields->tl[5]->Colour(), labels.MainFields->tl[1]->Colour());
    EXPECT_EQ(Word(0x04F4), 655);

    SystemMenu({"R5", "R6"});
    // L3 chooses a width of two bytes for the offset.
    Enter("0C1A", "L1"), Press("L3"), Pass(1);
    EXPECT_EQ(Right(2), " 256");
    Enter("512", "R2");
    EXPECT_EQ(Word(0x0C1A), 512);
    SystemMenu({"R3", "L1", "L1"});
    EXPECT_EQ(Word(0x0C1A), 256);
    Keys({"L6", "R1"}), Pass(1);
    EXPECT_EQ(Word(0x0264), 1);
    Press("R1");
    EXPECT_EQ(Word(0x0264), 0);
  }

  void Fly() {
    Keys({"INIT", "R3", "CLR"});
    Enter("EDDF/LOWW", "R1");
    Enter("350", "L6");
    Press("F-PLN"), Pass(1);
    Enter("HOME", "L2");
    Press("EXEC");
    // Without this plan the rest of the flight means nothing. The assertion leaves only this
    // method; the session still goes on to end the program.
    ASSERT_EQ(Plan(), "HOME --- LOWW ") << Screen();
    server->Put<int16_t>(0x088C, 16383);
    Pass(200);

    SystemMenu({"L6"});
    EXPECT_EQ(Val(Left(1)), Word(0x0520));
    // The word counts in tens, the page shows the full number.
    EXPECT_EQ(Val(Left(2)), Word(0x0522) * 10);
    server->Put<uint16_t>(0x04E0, 250);
    Keys({"L6", "R5", "L4"}), Pass(2);
    EXPECT_EQ(Left(1) + Right(5), "250VIA FCU");
    Press("L6"), Pass(1);
    Keys({"R5", "R5"});
    EXPECT_EQ(Left(1) + Right(4), " 0 0");
    Press("R5");
    // Zeros may come before the rate, which must lie between 2000 and 2990.
    EXPECT_THAT(ReadFile("ClbRates.txt"), ContainsRegex("\n 5000( 000)* 2[0-9]{2}0 "));
    SystemMenu({"R5", "L1"});
    Enter("20", "R6");
    SystemMenu({"R5", "R5"}), Pass(6);
    EXPECT_EQ(Left(1) + Right(4), " 2 20");
  }
};

TEST_F(SystemWalk, FromTheDatabaseToTheThirdStart) {
  Keys({"DATA", "NEXT PAGE", "R1", "R5"});
  EXPECT_EQ(Left(1), "");
  EXPECT_EQ(session.FsPath, "C:\\SIM\\");
  EXPECT_NE(ReadFile("simpc/sim/QXNetDir.txt"), "");
}

}  // namespace
