// The weather report and the printer.
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/links/printer.h"
#include "mcdu/state/settings.h"
#include "platform/process.h"
#include "tests/system/system_pages.h"

namespace {

using testing::StartsWith;

// Follows a weather report from the request file to the screen and the printer, with the test
// writing the files that the other side would supply. A station typed at L1 goes out in
// metarreq.txt, the answer is read from metar.txt, and R6 sends the page to printed.txt. The later
// tests put a recorder, and then a script named lp, in the place of the printer. The fixture adds
// nothing to its base but the name under which the tests are listed.
class DataLink : public WithoutLink {};

TEST_F(DataLink, AReportIsShownAndPrintedCharacterForCharacter) {
  const std::string first = "[tl5]A&am|sm_3_B,@40C{}";
  WriteFile("metar.txt", first + "\nSECOND");
  Keys({"ATC COMM", "L3"});
  EXPECT_EQ(Left(2) + Right(6), "") << "nothing was asked for";
  Enter("LOWW", "L1");
  EXPECT_EQ(ReadFile("metarreq.txt"), "LOWW\r\n");
  EXPECT_EQ(Left(2) + Left(3) + Left(5), first + "  SECOND");
  Press("R6");
  EXPECT_THAT(ReadFile("printed.txt"), StartsWith("METAR Report\r\n" + first + "\r\nSECOND\r\nQX"));

  // The file changes without a new request, so the unit has to notice it by itself within the two
  // seconds. A report of 100000 characters empties the page and is not cut to fit.
  WriteFile("metar.txt", std::string(100'000, 'A'));
  Pass(2);
  EXPECT_EQ(Left(2), "") << "no report is that long";
}

TEST_F(DataLink, AStationThatWasNotRequestedIsNotShown) {
  Keys({"ATC COMM", "L3"});
  Enter("LOWW", "L1");
  // Three letters are refused without a message: the old station stays and the scratchpad is
  // empty.
  Enter("EDD", "L1");
  EXPECT_EQ(Left(1) + Scratchpad(), "LOWW");
  // The request file cannot be written in this folder, so a well-formed station is refused too,
  // and the page keeps the station whose request did go out.
  settings.DataDir = "Q:\\nowhere\\";
  Enter("EDDF", "L1");
  EXPECT_EQ(Left(1) + Scratchpad(), "LOWWNOT ALLOWED");
}

TEST_F(DataLink, OnlyThePrinterOfTheSettingsGetsThePage) {
  std::string paper;
  bool works = true;
  platform::Recorders recorders;
  recorders.print = [&](const std::string& text) { return paper = text, works; };
  platform::Record(recorders);
  setenv("PRINTER", "Cockpit", 1);
  settings.PrinterWidth = 4;
  settings.PrinterMargin = 1;

  settings.PrinterName = "office";
  // With a width of 4 and a margin of 1, ABCDEFGH becomes two lines of four letters behind one
  // blank, an empty line keeps its margin, and a line break inside an entry starts a new line. The
  // names differ here, so paper stays empty and the sum below is the file alone.
  EXPECT_TRUE(PrintPage({"ABCDEFGH", "", "IJKL\nM"}));
  EXPECT_EQ(ReadFile("printed.txt") + paper, " ABCD\r\n EFGH\r\n \r\n IJKL\r\n M\r\n");
  // Cockpit and cockpit count as the same printer. On paper an empty line follows each printed
  // line, which the file does not have.
  settings.PrinterName = "cockpit";
  EXPECT_TRUE(PrintPage({"ABCDE"}));
  EXPECT_EQ(paper, " ABCD\r\n\r\n E\r\n\r\n");

  works = false;
  Keys({"ATC COMM", "R5"});
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
}

TEST_F(DataLink, APrinterThatRefusesTheJobIsAnsweredWhileTheUnitGoesOn) {
  // The script waits in read until the test writes to the pipe, so the refusal comes at a moment
  // that the test chooses.
  std::ofstream("lp") << "#!/bin/sh\nread line < answer\nexit 1\n";
  // Both calls return 0 or -1, so the sum is 0 only if both have worked.
  ASSERT_EQ(chmod("lp", 0700) + mkfifo("answer", 0600), 0);
  setenv("PATH", folder.Path().c_str(), 1);
  setenv("PRINTER", "cockpit", 1);
  settings.PrinterName = "cockpit";
  platform::Record({});
  Keys({"ATC COMM", "R5", "L3"}), Pass(1);
  EXPECT_EQ(side.CurrentPage + Scratchpad(), "METAR");
  Stand("CHECK GW"), Pass(0.5);
  // Opening a pipe for writing waits for a reader, so this line also waits until the script has
  // reached its read.
  std::ofstream("answer") << "no\n";
  // The script ends in real time while the unit runs on the time that Pass gives it, so both
  // advance here, for at least five real seconds before the loop gives up.
  for (int i = 0; i < 500 && Scratchpad() == "CHECK GW"; ++i) usleep(10'000), Pass(0.1);
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  Press("INIT"), Pass(0.5);
  EXPECT_EQ(Scratchpad(), "CHECK GW") << "the answer is gone with the next key";
}

TEST(Columns, ACodeMovesTextToTheRightOnly) {
  // Columns count from 0: in the first line B lands at 6 and C at 12. Where the text is already
  // past the column, or the code is unreadable or cut short, three blanks take the place of the
  // code.
  for (const auto& [line, printed] :
       {std::pair{"A@06B@12C", "A     B     C"}, {"ABCDE@02F", "ABCDE   F"}, {"A@XXB", "A   B"}, {"A@", "A   "}})
    EXPECT_EQ(InColumns(line), printed);
}

}  // namespace
