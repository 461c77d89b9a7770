/*
 * Tests the path from page markup to the screen: Display fills the labels, ShowScreen turns them
 * into the lines and colours of links, and the surface shows the drawn picture. Most tests read
 * the model in links; the later ones measure pixels or the place of the surface. The state is
 * global, so a setting made in a test holds for its later steps, and some cases build on that.
 */
#include <gmock/gmock.h>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/unit.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/state.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "tests/test_screen.h"

namespace {

using testing::AnyOf;
using testing::Each;
using testing::HasSubstr;
using testing::StartsWith;

// Red is the lowest byte: kAmber has red 0xFF, green 0x99 and blue 0x33.
constexpr int32_t kWhite = 0xFFFFFF, kGreen = 0x00FF00, kPageGreen = 0x00EE00, kCyan = 0xFFFF00, kAmber = 0x3399FF;

class ScreenTest : public testing::Test, protected TestScreen {
 protected:
  ScreenTest() { UseOpenGL(); }

  // A row with the small characters in place of the blanks among the large ones.
  static std::string Row(int row) {
    std::string text = links.LargeLine[row];
    // Text of either size lands in one string, so a test can check a line without caring which
    // size its parts have.
    for (size_t column = 0; column < text.size(); ++column)
      if (text[column] == ' ') text[column] = links.SmallLine[row][column];
    return std::string(TrimEnd(text));
  }
  static std::string Small(int row) { return std::string(TrimEnd(links.SmallLine[row])); }
  void Show(const std::string& page, const std::string& markup) {
    // The page has to be set before the markup is shown, because the same markup is laid out
    // differently from page to page.
    side.CurrentPage = page;
    Display(markup);
  }
};

TEST_F(ScreenTest, TextsStartWhereTheirAlignmentSays) {
  struct Case {
    std::string text;
    int align, start;
    std::string shown;
  };
  const std::string full = "ABCDEFGHIJKLMNOPQRSTUVWX";
  // Centring ignores trailing blanks, while right alignment keeps them: "AB " starts at 22 and
  // leaves column 24 blank. "ABC" gets 11 blanks before it and 10 after. A text that starts at
  // column 15 is cut after column 24, which leaves ten letters; one of 25 characters that is
  // centred or set to the right is not shown.
  for (const Case& test : std::initializer_list<Case>{{"A", kCentred, 12, "A"},
                                                      {"ABC", kCentred, 12, "ABC"},
                                                      {"ABCD", kCentred, 11, "ABCD"},
                                                      {"ABCDEFG", kCentred, 10, "ABCDEFG"},
                                                      {"ABCDEFGH  ", kCentred, 9, "ABCDEFGH"},
                                                      {full, kCentred, 1, full},
                                                      {full + "Y", kCentred, 0, ""},
                                                      {"AB ", kRight, 22, "AB"},
                                                      {full + "Y", kRight, 0, ""},
                                                      {"  AB  ", 15, 17, "AB"},
                                                      {"ABCDEFGHIJKL", 15, 15, "ABCDEFGHIJ"},
                                                      {"   ", 1, -1, ""},
                                                      {"", 1, -1, ""}}) {
    SCOPED_TRACE(test.text);
    std::string line(kScreenColumns, '.');
    links.CellColor = {};
    PutCell(line, test.text, test.align, kGreen, 3);
    EXPECT_EQ(line.size(), 24u);
    EXPECT_EQ(line.find(test.shown), test.shown.empty() ? 0 : static_cast<size_t>(test.start - 1));
    // The colour is stored at the first character that is not blank, so "  AB  " put at 15 marks
    // column 17. A start of 0 expects the mark in column 0, left of the screen, and -1 expects
    // none at all.
    for (int column = 0; column <= kScreenColumns; ++column)
      EXPECT_EQ(links.CellColor[3][column], column == test.start ? kGreen : 0);
  }
}

TEST_F(ScreenTest, APageFillsItsLinesInTwoSizes) {
  Show("DATA",
       "[clr][tit]DATA INDEX[pag]1/2}[sl1] POSITION[tl1]<MONITOR[sr1]PRINT [tr1]&grFUNCTION>[tl2]|sm&amOFF[tr3]A");
  fields.LScratch->Text("&amNOT ALLOWED");
  // Changing a label does not touch the model, so the scratchpad text needs another ShowScreen.
  ShowScreen();
  EXPECT_EQ(Row(1), "       DATA INDEX   1/2}");
  EXPECT_EQ(Small(2), " POSITION         PRINT");
  EXPECT_EQ(links.LargeLine[3], "<MONITOR       FUNCTION>");
  // FUNCTION> has nine characters and ends at column 24, so its colour stands at 16.
  EXPECT_EQ(links.CellColor[3][16], kPageGreen);
  EXPECT_EQ(Small(5), "OFF");
  EXPECT_EQ(links.CellColor[5][1], kAmber);
  EXPECT_THAT(links.LargeLine[14], StartsWith("NOT ALLOWED "));
  EXPECT_EQ(links.CellColor[14][1], kAmber);
}

TEST_F(ScreenTest, HeadingsOfALineStandApart) {
  // Each _3_ stands for three blanks. With them the first pair needs 12 + 14 = 26 columns, so the
  // left heading gives up its blanks. The second pair fits and keeps them.
  Show("PERFFCT", "[clr][sl1]_3_PERF CODE[sr1]OPTION CODE_3_[sl2]_3_DRAG[sr2]CLB_3_");
  EXPECT_EQ(Small(2), "PERF CODE OPTION CODE");
  EXPECT_EQ(Small(4), "   DRAG           CLB");
  // When more room is needed, the right heading loses its blanks too: 9 + 12 leaves three between
  // the idents. VIA ends one blank before TRIP ALT. The two figures drop their last group, which
  // makes 12 + 1 + 11 = 24. In the last case the left text is cut to 14 characters, and the right
  // one stays whole.
  for (const auto& [markup, shown] : std::initializer_list<std::pair<std::string, std::string>>{
           {"[sl1]_3_WPT IDENT[sr1]NAVAID IDENT_3_", "WPT IDENT   NAVAID IDENT"},
           {"[sl1]_3_ALTN[sc1]_3_VIA[sr1]TRIP ALT_3_", "   ALTN  VIA TRIP ALT"},
           {"[sl1]_3_112.9 NM 180 002[sr1]28.5 NM 100 092_3_", "112.9 NM 180 28.5 NM 100"},
           {"[sl1]ABCDEFGHIJKLMNOP[sr1]1234567890", "ABCDEFGHIJKLMN1234567890"}}) {
    Show("ANY", "[clr]" + markup);
    EXPECT_EQ(Small(2), shown);
  }
}

TEST_F(ScreenTest, ATextInTheMiddleKeepsClearOfItsNeighbours) {
  struct Case {
    const char *page, *markup, *above, *row;
  };
  // UN871 would reach from 15 to 19 and touch BODEN at 20, so it moves to 14. POSITION RPT
  // normally starts at 7, but <RETRY pushes it to 8, up against SEND*. Texts that cannot share the
  // line send the right one to the small line above: 11 + 14 = 25 columns for the two MOVE RIGHT
  // texts, 4 + 18 + 5 = 27 for HOME and its neighbours.
  for (const Case& test : std::initializer_list<Case>{
           {"ALTNIN", "[tl1]|sm DIR[tc1]ZUE[ti1]UN871[tr1]BODEN", "", " DIR   ZUE   UN871 BODEN"},
           {"AOCF2", "[tc1]|smPOSITION RPT[tr1]SEND*", "", "      POSITION RPT SEND*"},
           {"AOCF2", "[tl1]<RETRY[tc1]POSITION RPT[tr1]SEND*", "", "<RETRY POSITION RPTSEND*"},
           {"INITB", "[ti1]112.0/[tr1]28.0", "", "              112.0/28.0"},
           {"FULL", "[tl1]<MOVE LEFT[tr1]STRETCH LEFT>", "", "<MOVE LEFT STRETCH LEFT>"},
           {"FULL", "[tl1]<MOVE RIGHT[tr1]STRETCH RIGHT>", "STRETCH RIGHT>", "<MOVE RIGHT"},
           {"NAVSUMM", "[tl1]HOME[tc1]S45 30.0 W008 30.0[tr1]DEL >", "DEL >", "HOME  S45 30.0 W008 30.0"}}) {
    Show(test.page, std::string("[clr]") + test.markup);
    EXPECT_EQ(Trim(Small(2)), test.above);
    EXPECT_EQ(Row(3), test.row);
  }
}

TEST_F(ScreenTest, PagesWithTheirOwnTitleLine) {
  const std::string pair = "[clr][tit]ABCD[pag]EFG[udt]^$";
  Show("HOLD", pair);
  EXPECT_EQ(Row(1), "        ABCD EFG      ^$");
  // These marks come from the screen state instead of the markup, and SID shows them at the end of
  // the scratchpad line.
  screen.ScrollMarks = "^$";
  Show("SID", "[clr][tit]ABC[pag]DE");
  EXPECT_EQ(Row(1), "         ABC DE        }");
  EXPECT_EQ(Row(14), "                      ^$");
  // The same markup as for SID stands one column further right here.
  Show("STAR", "[clr][tit]ABC[pag]DE");
  EXPECT_EQ(Row(1), "          ABC DE       }");
  Show("LEGS", "[clr][tit]FROM[pag]AB123 }");
  EXPECT_EQ(Row(1), "FROM             AB123 }");
  side.LegsScroll = 1;
  side.ShowSecondary = true;
  Show("LEGS", "[clr][tit] [pag] SEC [udt]^$");
  EXPECT_EQ(Row(1), "                SEC    }");
  // ShowSecondary is still on from the step before, which puts SEC in front of this title.
  Show("INIT", "[clr][tit]INIT[pag]}");
  EXPECT_EQ(Row(1), " SEC      INIT         }");
}

TEST_F(ScreenTest, FuelPagesShowComputedPartsSmall) {
  struct Case {
    std::string page;
    int row;
    std::string text;
    int16_t reserve;
    float finalFuel, finalTime;
    std::string small;
  };
  // With a reserve percentage the fuel before the slash turns small. For the final reserve, a
  // FinalTime makes the fuel small and a FinalFuel makes the time small; with both set, the whole
  // text is small.
  for (const Case& test : std::initializer_list<Case>{{"INITB", 7, "0.5/5.0", 0, 0, 0, ""},
                                                      {"INITB", 7, "0.5/5.0", 5, 0, 0, "0.5/"},
                                                      {"PRED", 9, "0.5/5.0", 5, 0, 0, "0.5/"},
                                                      {"INITB", 11, "0.8/0030", 0, 0, 30, "0.8/"},
                                                      {"INITB", 11, "0.8/0030", 0, 0.8f, 0, "   /0030"},
                                                      {"INITB", 11, "0.8/0030", 0, 0.8f, 30, "0.8/0030"},
                                                      {"PRED", 7, "12.0/0100", 0, 0, 0, "    /0100"},
                                                      {"PRED", 7, " 2.0/0100", 0, 0, 0, ""}}) {
    SCOPED_TRACE(test.page + " " + test.text);
    entries.RteRsvPct = test.reserve;
    entries.FinalFuel = test.finalFuel;
    entries.FinalTime = test.finalTime;
    Show(test.page, "[clr][tl" + std::to_string(test.row / 2) + "]" + test.text);
    EXPECT_EQ(Small(test.row), test.small);
    // The two sizes together must still give the complete text, whichever parts are small.
    EXPECT_EQ(Row(test.row), test.text);
  }
}

TEST_F(ScreenTest, ConstraintsAndComputedSpeedsHaveTheirColours) {
  // The constraint fills columns 20 to 24. Its star keeps the amber of the markup, and the number
  // from 21 on gets its own green.
  Show("LEGS", "[clr][tl2]DKB[tr2]&am*5000[tl3]A[tr3]INSERT*");
  EXPECT_EQ(links.CellColor[5][20], kAmber);
  EXPECT_EQ(links.CellColor[5][21], kGreen);
  EXPECT_EQ(links.CellColor[7][24], 0);

  CduData.ZeroFuelWeight = 130000;
  Show("PERF", "[clr][tl1]142[tc1]  F=[mr1]&lg  F=141[tr2]M&lb`  ]");
  EXPECT_EQ(links.LargeLine[3].substr(0, 12), "142    F=141");
  // F= stays at 8 and 9 without this colour; the green begins with the speed at column 10.
  EXPECT_EQ(links.CellColor[3][10], kGreen);
  EXPECT_EQ(Small(5), "                   M");
  EXPECT_EQ(links.CellColor[5][20], kWhite);
  EXPECT_EQ(links.CellColor[5][21], kCyan);
  side.PerfPage = 5;
  Show("PERF", "[clr]");
  EXPECT_EQ(links.CellColor[7][13], kGreen);
}

TEST_F(ScreenTest, AMonochromeScreenHasNoOtherColourThanWhite) {
  settings.Monochrome = true;
  CduData.ZeroFuelWeight = 130000;
  for (const bool secondary : {false, true}) {
    side.ShowSecondary = secondary;
    for (const char* page : {"LEGS", "PERF"}) {
      // The markup brings its own colours, and these two pages add some of their own, so both
      // sources are covered.
      Show(page, "[clr][tit]&grA[udt]^$[tl1]142[tc1]  F=[mr1]&lg  F=141[tl2]DKB[tr2]&amM*5000");
      for (const auto& row : links.CellColor) EXPECT_THAT(row, Each(AnyOf(0, kWhite))) << page;
    }
  }
}

TEST_F(ScreenTest, ASecondSideWithoutAUnitLeavesTheScreenAlone) {
  Show("A", "[clr][tl1]FIRST");
  screen.SecondSide = true;
  fields.tl[1]->Text("SECOND");
  // The label has changed, but without Fsc2Connected the model keeps the first side's text. The
  // second call differs in that flag alone.
  ShowScreen();
  EXPECT_THAT(links.LargeLine[3], StartsWith("FIRST"));
  cockpit.Fsc2Connected = true;
  ShowScreen();
  EXPECT_THAT(links.LargeLine[3], StartsWith("SECOND"));
}

TEST_F(ScreenTest, LabelsStayWhileNoSurfaceCoversThem) {
  for (bool covered : {false, true}) {
    surface.Visible(covered);
    // The label is made visible again for each pass, so that hiding it can only come from
    // ShowScreen.
    fields.tl[1]->Visible(true);
    ShowScreen();
    EXPECT_EQ(fields.tl[1]->Visible(), !covered);
  }
}

TEST_F(ScreenTest, AMacroShowsOnTheTitleLine) {
  screen.MacroName = "TEST";
  screen.MacroRecording = true;
  Show("MENU", "[clr][tit]MCDU MENU");
  // "(REC TEST) " covers the first 11 columns and with them MCDU at 8 to 11; MENU from 13 on
  // stays.
  EXPECT_EQ(Row(1), "(REC TEST)  MENU");
  // Recording is still on, so this also checks that a running macro takes precedence.
  screen.MacroRunning = true;
  ShowScreen();
  EXPECT_THAT(Row(1), StartsWith("(RUN TEST)"));
}

// Brightest value of a colour (0 red, 1 green, 2 blue) in a cell of the drawn screen.
int Brightest(const platform::Element& surface, int row, int column, int part) {
  const platform::Picture picture = surface.Content();
  // The screen is 600 units wide and high, a cell 24.25 by 38; the first capital stands 9 and 28 units inside.
  const double x = picture->Width() / 600.0, y = picture->Height() / 600.0;
  const double line = row == kScreenLines ? kScratchpadLine : row;
  const double left = (9 + (column - 1) * 24.25) * x, top = (26 + (line - 1) * 38) * y;
  int brightest = 0;
  // The edges are left out so that a neighbour's smoothed rim does not count. In a picture 600
  // pixels wide, column 2 begins at 33.25 and is read from pixel 34 to 56.
  for (int across = static_cast<int>(left) + 1; across < left + 24 * x - 1; ++across)
    for (int down = static_cast<int>(top); down < top + 34 * y; ++down)
      brightest = std::max<int>(brightest, picture->At(across, down) >> (8 * part) & 0xFF);
  return brightest;
}

TEST_F(ScreenTest, CharactersAreDrawnInTheirCellsAndColours) {
  Show("A", "[clr][tl1]&amH[tr1]&blH[sl6]H[tr6]&gr|smH");
  fields.LScratch->Text("H");
  ShowScreen();
  // An H without a colour in the markup is expected in white. Cells that are not listed must stay
  // dark, which also catches characters drawn in the wrong place.
  const std::array<std::array<int, 3>, 5> lit{
      {{3, 1, kAmber}, {3, 24, kCyan}, {12, 1, kWhite}, {13, 24, kPageGreen}, {14, 1, kWhite}}};
  for (int row = 1; row <= kScreenLines; ++row) {
    for (int column = 1; column <= kScreenColumns; ++column) {
      int expected = 0;
      for (const auto& [litRow, litColumn, colour] : lit)
        if (litRow == row && litColumn == column) expected = colour;
      for (int part = 0; part < 3; ++part)
        EXPECT_NEAR(Brightest(surface, row, column, part), expected >> (8 * part) & 0xFF, 60) << row << " " << column;
    }
  }
  screen.DarkScreen = true;
  ShowScreen();
  EXPECT_EQ(Brightest(surface, 3, 1, 0), 0);
}

TEST_F(ScreenTest, TheScreenIsDimmedOnceWhereverItsTextComesFrom) {
  SetData.Brightness = 0.5;
  screen.MacroRecording = true;  // writes "(REC" over a title without a colour
  Show("A", "[clr][tl1]HHH");
  fields.LScratch->Text("HHH");
  for (bool cockpitUnit : {false, true}) {
    // The labels then keep their full colours for the unit.
    settings.SfsComm = cockpitUnit;
    Show("A", "[clr][tl1]HHH");
    // Half of 255 is about 128. Dimming twice would give 64 and no dimming 255, both far outside
    // the tolerance. The three cells belong to the macro text, a label and the scratchpad.
    EXPECT_NEAR(Brightest(surface, 1, 3, 0), 128, 15);
    EXPECT_NEAR(Brightest(surface, 3, 2, 0), 128, 15);
    EXPECT_NEAR(Brightest(surface, 14, 2, 0), 128, 15);
  }
}

TEST_F(ScreenTest, TheSurfaceMovesBetweenPanelAndWholeWindow) {
  home.Left(600);
  home.Width(3000);
  // The first call leaves the panel for the window, the next returns to the panel, and the last
  // finds the surface there already and switches to the labels.
  PlaceGL(kFullScreen);
  EXPECT_EQ(surface.Left(), 0);
  EXPECT_EQ(surface.Width(), window.InnerWidth());
  ShowScreen();
  EXPECT_EQ(surface.Content()->Width(), static_cast<int>(kWidth / platform::TwipsPerPixel));
  PlaceGL(2);
  EXPECT_TRUE(settings.UseOpenGL && surface.Visible());
  EXPECT_EQ(surface.Left(), 600);
  ShowScreen();
  // The 3000 units of the panel's width give 200 pixels, 15 units to a pixel.
  EXPECT_EQ(surface.Content()->Width(), 200);
  EXPECT_FALSE(fields.tl[1]->Visible() || fields.LScratch->Visible());
  PlaceGL(2);
  EXPECT_FALSE(settings.UseOpenGL || surface.Visible());
  EXPECT_TRUE(fields.tl[1]->Visible() && fields.LScratch->Visible());
}

}  // namespace
