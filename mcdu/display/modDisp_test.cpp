/*
 * Sends markup through Display and checks what the labels hold afterwards: text, colour, size,
 * place and visibility. The fixture's base brings the labels, the window and the helpers that draw
 * and read them. The tests set the shared state of side, settings, screen and cockpit before they
 * draw, because colours and places are worked out during the drawing. Checks through ShownText see
 * a line as the keys read it, while checks through fields see the label itself, blanks included.
 */
#include <gmock/gmock.h>

#include "mcdu/common/unit.h"
#include "mcdu/labels/markup.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/loop.h"
#include "tests/test_screen.h"

namespace {

using testing::ElementsAre;
using testing::EndsWith;
using Fields = ScreenFields;

// The bytes run blue, green, red from the highest down: amber 0x3399FF is red FF, green 99, blue
// 33.
constexpr uint32_t kWhite = 0xFFFFFF, kGreen = 0x00EE00, kCyan = 0xFFFF00, kRed = 0x0000FF, kAmber = 0x3399FF;

class DisplayTest : public testing::Test, protected TestScreen {};

TEST_F(DisplayTest, TextFromOutsideShowsCharacterForCharacter) {
  for (const std::string text :
       {"EDDF_LSZH", "_3_X_4_Y", "A&B |sm 1,5", "[clr][tl2]GONE", "&&gr||in", "[", "Z:\\my,{dir}\\$^`]_1"}) {
    SCOPED_TRACE(text);
    Display("[clr][tl2]KEEP[tl1]&gr|sm" + PlainText(text) + "[tr1]" + PlainText(text));
    EXPECT_EQ(ShownText(&Fields::tl, 1), text);
    EXPECT_EQ(ShownText(&Fields::tr, 1), text);
    EXPECT_EQ(ShownText(&Fields::tl, 2), "KEEP");
    EXPECT_EQ(fields.tl[1]->Colour(), kGreen);
  }
  // The length of 7 carries the string past its zero byte. Each control character becomes one
  // blank, so three stand between A and B and one between B and C.
  Display("[tl1]" + PlainText(std::string("A\x01\x08\nB\0C", 7)));
  EXPECT_EQ(ShownText(&Fields::tl, 1), "A   B C");
}

// The font shows "y" as the overfly mark, "^" as an arrow and so on.
TEST_F(DisplayTest, TextFromOutsideHasTheShapesOfItsCharacters) {
  // Writes straight to the label, past Display, so that the font alone decides the picture. The
  // pixels are copied because the image ends with the call.
  const auto drawn = [this](const std::string& text) {
    fields.tl[1]->Text(text);
    const platform::Image image = window.Draw();
    return std::vector<uint32_t>(image.Pixels(), image.Pixels() + image.Width() * image.Height());
  };
  for (const std::string character : {"`", "{", "}", "^", "$", "y", "[", "&", "|", "_", ","})
    EXPECT_NE(drawn(PlainText(character)), drawn("")) << character;
  for (const std::string symbol : {"`", "{", "}", "^", "$", "y"})
    EXPECT_NE(drawn(PlainText(symbol)), drawn(symbol)) << symbol;
}

TEST_F(DisplayTest, CodesGiveTextColourAndSize) {
  struct Case {
    std::string markup, text;
    uint32_t colour;
    bool small;
  };
  // In "&db|sm0.0_1_" the space code leaves one blank, then the other two codes are cut out, which
  // gives a small cyan "0.0 ". An unknown code such as "|xy" is cut out too and changes nothing
  // else, while a "&" or "_" with fewer than two characters after it stays as text.
  for (const Case& test : std::initializer_list<Case>{{"<SAVE", "<SAVE", kWhite, false},
                                                      {"|sm&grF-PLN INIT", "F-PLN INIT", kGreen, true},
                                                      {"&db|sm0.0_1_", "0.0 ", kCyan, true},
                                                      {"_3_A_2_", "   A_2_", kWhite, false},
                                                      {"_x_A", "A", kWhite, false},
                                                      {"|sm|lrA", "A", kWhite, false},
                                                      {"|xyA|", "A", kWhite, false},
                                                      {"&amA&grB", "A&grB", kAmber, false},
                                                      {"&xyA", "A", kWhite, false},
                                                      {"&reA|smB", "AB", kRed, true},
                                                      {"1,5", "1.5", kWhite, false},
                                                      {"&g", "&g", kWhite, false},
                                                      {"A_", "A_", kWhite, false}}) {
    SCOPED_TRACE(test.markup);
    Display("[tr3]" + test.markup);
    EXPECT_EQ(fields.tr[3]->Text(), test.text);
    EXPECT_EQ(fields.tr[3]->Colour(), test.colour);
    EXPECT_NEAR(fields.tr[3]->Size(), fields.LScratch->Size() * (test.small ? 0.7 : 1), 0.02);
    // Small text stands on the same baseline.
    EXPECT_NEAR(fields.tr[3]->Top() - fields.tr[3].HomeTop, test.small ? fields.sl[1]->Height() / 3.3 : 0, 0.01);
  }
}

TEST_F(DisplayTest, TheStateOfTheUnitChoosesTheColours) {
  const auto colours = [this] {
    Display("[tl1]&grA[tl2]&amA[tl3]&blA");
    return std::array{fields.tl[1]->Colour(), fields.tl[2]->Colour(), fields.tl[3]->Colour()};
  };
  EXPECT_THAT(colours(), ElementsAre(kGreen, kAmber, kCyan));
  // Each change stays on for the checks after it. The secondary plan turns amber white on this
  // page already, but green needs one of the plan's own pages, such as INITB; blue stays cyan.
  side.ShowSecondary = true;
  EXPECT_THAT(colours(), ElementsAre(kGreen, kWhite, kCyan));
  side.CurrentPage = "INITB";
  EXPECT_THAT(colours(), ElementsAre(kWhite, kWhite, kCyan));
  settings.Monochrome = true;
  EXPECT_THAT(colours(), ElementsAre(kWhite, kWhite, kWhite));
  screen.DarkScreen = true;
  EXPECT_THAT(colours(), ElementsAre(1, 1, 1));
}

TEST_F(DisplayTest, AFullPageLeavesNothingOfThePageBeforeAndAnUpdateAllElse) {
  Display("junk[clr][tit]_5_FUEL [pag]  1/2   [udt]^$[tl1]A[sl0]SPD[mr2]M[ti3]I[sc4]S[se6]ignored[tl7]no[tl0]no");
  EXPECT_EQ(fields.title->Text(), "FUEL ");
  EXPECT_EQ(fields.page->Text(), "  1/2 ");
  EXPECT_THAT(fields.sep[6]->Text(), EndsWith("- - -"));
  EXPECT_TRUE(fields.sep[6]->Visible());

  Display("[tl2]B");
  EXPECT_EQ(fields.tl[1]->Text() + fields.tl[2]->Text(), "AB");
  EXPECT_TRUE(fields.sep[6]->Visible());

  // The page is emptied first even though "[clr]" stands last, so C survives.
  Display("[tl3]C[clr]");
  EXPECT_EQ(fields.tl[3]->Text(), "C");
  for (const ScreenField* field : {&fields.title, &fields.page, &fields.UpDownText, &fields.tl[1], &fields.tl[2],
                                   &fields.sl[0], &fields.mr[2], &fields.ti[3], &fields.sc[4]})
    EXPECT_EQ((*field)->Text(), "");
  EXPECT_FALSE(fields.sep[6]->Visible());

  Display("");
  EXPECT_EQ(fields.tl[3]->Text(), "C");
}

TEST_F(DisplayTest, ARecolouredScreenKeepsItsTexts) {
  Display("[clr][tl1]&grA[tr1]&grB");
  SetData.Brightness = 0.5;
  // The right text turns from green to white at the new brightness, 0xFF * 0.5 = 127.5, rounded to
  // 0x80. The left one keeps its full green.
  Display("[crs]");
  EXPECT_EQ(fields.tr[1]->Text(), "B");
  EXPECT_EQ(fields.tr[1]->Colour(), 0x808080u);
  EXPECT_EQ(fields.tl[1]->Colour(), kGreen);
}

// Where a label's text begins and ends, in columns of the screen from 0 to 24.
std::pair<double, double> Columns(const Fields& fields, const ScreenField& label) {
  const double column = fields.tl[1]->Width() / 24;
  const double width = label->Pitch() * static_cast<double>(label->Text().size());
  // A right-aligned text ends at the label's right edge; any other alignment is taken to start at
  // the left one.
  const double left = label->Left() + (label->Alignment() == platform::Align::right ? label->Width() - width : 0);
  return {(left - fields.tl[1]->Left()) / column, (left + width - fields.tl[1]->Left()) / column};
}

TEST_F(DisplayTest, LabelsStandOnTheColumnsOfTheScreen) {
  struct Case {
    const char *page, *markup;
    const ScreenField& label;
    double begin, end;
  };
  for (const Case& test : std::initializer_list<Case>{
           {"SID", "[sr2]070   ILS  IFNE/110.95", fields.sr[2], 2, 24},
           {"LEGS", "[tr2]FL350[ti2]|in280/", fields.ti[2], 15, 19},
           {"LEGS", "[tr2]FL350[ti2]280", fields.ti[2], 14, 17},
           {"LEGS", "[tit]FROM[pag]AB123 }", fields.title, 0, 4},
           {"INITB", "[ti1]112.0/[tr1]|sm28.0", fields.ti[1], 14, 20},
           {"INIT", "[tit]INIT[pag]}", fields.title, 10, 14},
           {"SID", "[tit]DEPARTURES FROM[pag]EDDF   }", fields.title, 0, 15 * 24 / 25.0},
           {"APPR", "[mr1]132[ti1]4", fields.mr[1], 18, 21},
           {"PERF", "[mr1]F=136[tc1]F=[tr1]25R", fields.mr[1], 5, 10},
           {"PERF", "[mr1]F=136[tc1]F=[tr1]25R", fields.tc[1], 5, 7},
           {"AOCF2", "[tc1]|smPOSITION RPT[tr1]SEND*", fields.tc[1], 6, 18},
           // Blanks outside the line, so that the headings stand apart.
           {"NAVDATA", "[sl1]_3_WPT IDENT[sr1]NAVAID IDENT_3_", fields.sl[1], -3, 9},
           {"NAVDATA", "[sl1]_3_WPT IDENT[sr1]NAVAID IDENT_3_", fields.sr[1], 12, 27},
           {"NAVDATA", "[sl1]_3_WPT IDENT[sr1]NAVAID IDENT_3_[sl2]_3_AIRPORT", fields.sl[2], -3, 7},
           {"AIRWAYS", "[sl1]2.8 NM 064 118[sr1]43.1 NM 185 006", fields.sl[1], 0, 14 * 24 / 32.0},
           {"NAVDATA", "[sl1]_3_WPT IDENT", fields.sl[1], 0, 12},
           // Too full: narrower, with a blank between the two.
           {"FULL", "[tl4]<MOVE RIGHT[tr4]STRETCH RIGHT>", fields.tl[4], 0, 11 * 24 / 26.0},
           {"PROT", "[tl1]A LINE OF THIRTY CHARACTERS...", fields.tl[1], 0, 24}}) {
    SCOPED_TRACE(test.markup);
    side.CurrentPage = test.page;
    Display(std::string("[clr]") + test.markup);
    const auto [begin, end] = Columns(fields, test.label);
    EXPECT_NEAR(begin, test.begin, 0.01);
    EXPECT_NEAR(end, test.end, 0.01);
  }
}

TEST_F(DisplayTest, OnLegsTheSmallRightTextIsCut) {
  Display("[sr2]0123456789");
  EXPECT_EQ(fields.sr[2]->Text(), "0123456789");
  side.CurrentPage = "LEGS";
  Display("[sr2]0123456789");
  EXPECT_EQ(fields.sr[2]->Text(), "01234567");
}

TEST_F(DisplayTest, TheSecondWindowFollowsWhileItIsShown) {
  platform::Window secondWindow;
  Fields second(secondWindow, Fields::Lines::second);
  LayOut(second);
  // The address of a local: it is taken back at the end, or later drawing would reach labels that
  // are gone.
  labels.SecondFields = &second;
  Display("[clr][tit]ONE[tl1]&grA[sl0]B");
  EXPECT_EQ(second.tl[1]->Text(), "");

  secondWindow.Visible(true);
  Display("[clr][tit]ONE[pag]1[tl1]&gr|smA[sl0]B[tc0]C[se6]");
  EXPECT_EQ(second.title->Text(), "ONE");
  EXPECT_EQ(second.tl[1]->Text(), "A");
  EXPECT_EQ(second.tl[1]->Colour(), kGreen);
  EXPECT_LT(second.tl[1]->Size(), second.LScratch->Size());
  EXPECT_EQ(second.sl[0]->Text(), "B");
  EXPECT_TRUE(second.sep[6]->Visible());

  Display("[clr][tl2]X");
  EXPECT_EQ(second.title->Text() + second.page->Text() + second.tl[1]->Text() + second.sl[0]->Text(), "");
  EXPECT_FALSE(second.sep[6]->Visible());
  labels.SecondFields = nullptr;
}

TEST_F(DisplayTest, KeysReadTheTextOfTheirSide) {
  Display("[clr][tl3]|smDKB  [tr3]280/[sr3]NM ");
  EXPECT_EQ(ShownText(&Fields::tl, 3), "DKB");
  EXPECT_EQ(ShownText(&Fields::sr, 3), "NM");
  EXPECT_EQ(ShownText(&Fields::tl, 0), "");
  EXPECT_EQ(ShownText(&Fields::tl, 7), "");

  // The page of the second side goes to the remote copy: the labels keep the first side's.
  cockpit.SlowPoll = screen.SecondSide = true;
  // The keys now read the lines captured on the way to the remote unit, so TRA is found although
  // the label still says DKB, and "[clr]" has emptied the right-hand copy.
  Display("[clr][tl3]TRA");
  EXPECT_EQ(fields.tl[3]->Text(), "DKB  ");
  EXPECT_EQ(ShownText(&Fields::tl, 3), "TRA");
  EXPECT_EQ(ShownText(&Fields::tr, 3), "");

  // With a second cockpit unit it is drawn here.
  cockpit.Fsc2Connected = true;
  Display("[clr][tl3]TRA");
  EXPECT_EQ(ShownText(&Fields::tl, 3), "TRA");
}

TEST_F(DisplayTest, SleepLetsEventsRunAndEndsAtMidnight) {
  platform::ByHand({2024, 5, 31}, 86399);
  window.Shape(platform::Pointer::blank);
  int ticks = 0;
  platform::Timer timer([&] { ++ticks; });
  timer.Interval(100);
  timer.Enable(true);
  Sleep(0.55);
  EXPECT_EQ(ticks, 5);
  EXPECT_EQ(window.Shape(), platform::Pointer::arrow);
  // Ten seconds are asked for, but the clock falls to 0 after about 0.45 s, and the difference of
  // some 86399 s ends the wait.
  Sleep(10);
  EXPECT_LT(platform::SecondsOfDay(), 1);

  screen.PointerHidden = true;
  window.Shape(platform::Pointer::blank);
  Sleep(0);
  EXPECT_EQ(window.Shape(), platform::Pointer::blank);
  platform::ByClock();
}

}  // namespace
