/*
 * Opens the program's second window in several ways and checks what it shows, where its text
 * stands and how it takes keys and clicks. Most tests read the labels through Fields; those about
 * layout draw the window and look for lit pixels, so they also notice letters that overlap or are
 * cut off. ShowFullPage fills the lines for them, and Lit turns the picture into stretches that
 * can be counted. The last fixtures write mcdu.ini in Prepare, because full mode has to be there
 * when the program starts.
 */
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/labels/state.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "tests/rig.h"

namespace {

using platform::Button;
using platform::State;

constexpr int kHome = 0x24, kLeft = 0x25, kUp = 0x26, kRight = 0x27, kDown = 0x28, kF4 = 0x73;

platform::Window& Second() {
  return SecondWindow()->window;
}

ScreenFields& Fields() {
  return *labels.SecondFields;
}

void Key(int code, int modifiers = 0) {
  Second().KeyDown(code, modifiers);
  Second().KeyUp(code, modifiers);
  platform::RunPending();
}

// The number of the click goes with each release, so two clicks end as a double click, which
// closes the second window in the test below.
void Click(platform::Window& window, double x, double y, int clicks) {
  for (int click = 1; click <= clicks; ++click) {
    window.MouseDown(Button::left, x, y);
    window.MouseUp(Button::left, x, y, click);
  }
  platform::RunPending();
}

TEST_F(Unit, TheSecondWindowOpensFromThePanelWithThePageAndTakesKeys) {
  Press("INIT");
  EXPECT_FALSE(Second().Visible());
  Click(MainWindow()->window, 250, 5800, 1);
  ASSERT_TRUE(Second().Visible());
  EXPECT_EQ(Fields().title->Text(), Title());
  EXPECT_EQ(Fields().tr[1]->Colour(), labels.MainFields->tr[1]->Colour());
  EXPECT_EQ(Fields().title->Top(), 0);
  EXPECT_EQ(Fields().tl[6]->Top(), 1112 + 5 * 980);
  EXPECT_NEAR(Fields().tl[6]->Top() - Fields().sl[6]->Top(), 351, 0.001);
  EXPECT_NEAR(Fields().LScratch->Size(), 26.33, 0.02);
  EXPECT_LE(Fields().LScratch->Top() + Fields().LScratch->Height(), Second().InnerHeight());

  side.ScratchText = "&amALIGN IRS";
  Pass(0.3);
  EXPECT_EQ(Fields().LScratch->Text(), "ALIGN IRS");
  EXPECT_EQ(Fields().LScratch->Colour(), static_cast<uint32_t>(labels.ColAmber));
  side.ScratchText.clear();
  Press("DATA");
  // The key goes to the second window while DATA is shown, and must bring back INIT for the unit
  // as a whole.
  Key(kF4, kCtrl);
  EXPECT_EQ(side.CurrentPage, "INIT");
  Key('A');
  Pass(0.3);
  EXPECT_EQ(Fields().LScratch->Text(), "A");

  Click(Second(), 7000, 8000, 2);
  EXPECT_FALSE(Second().Visible());
}

TEST_F(Unit, KeysMoveAndStretchTheSecondWindowsText) {
  ShowSecondWindow();
  const struct {
    int code, modifiers;
    // The values add up, as each step starts where the one before it ended. Ctrl moves the text by
    // 50, and Alt with left takes 50 off the width. Alt and Shift with down brings the last line
    // from 5962 to 6012, which is 10 for each of the five spacings above it.
    double left, lastTop, width;
  } steps[] = {{kRight, kCtrl, 620, 6012, 6320}, {kUp, kCtrl, 620, 5962, 6320},
               {kLeft, kAlt, 620, 5962, 6270},   {kDown, kAlt + kShift, 620, 6012, 6270},
               {kHome, kCtrl, 620, 6012, 6270},  {kDown, kCtrl + kShift, 620, 6012, 6270}};
  for (const auto& step : steps) {
    Key(step.code, step.modifiers);
    SCOPED_TRACE(&step - steps);
    EXPECT_EQ(Fields().tr[6]->Left(), step.left);
    EXPECT_EQ(Fields().tr[6]->Top(), step.lastTop);
    EXPECT_EQ(Fields().tr[6]->Width(), step.width);
  }
  // The last two steps leave the text where it was; by now the window has lost its frame and
  // stands 10 from the top.
  EXPECT_FALSE(Second().Frame());
  EXPECT_EQ(Second().Top(), 10);
  Key('W', kShift);
  EXPECT_TRUE(Second().Frame());
  settings.FullText.FullOffset = 15;
  Key(kUp, kAlt);
  EXPECT_EQ(settings.FullText.FullOffset, 10);

  Second().InnerWidth(2 * Second().InnerWidth());
  // The window is twice as wide, so the pitch doubles too: 2 * 6270 / 24 = 522.5. The scratchpad
  // takes 22 of the 24 columns.
  EXPECT_EQ(Fields().LScratch->Pitch(), 2 * 6270 / 24.0);
  EXPECT_EQ(Fields().LScratch->Width(), 22 * 2 * 6270 / 24.0) << "it ends before the arrows";
}

constexpr double kPixel = platform::TwipsPerPixel;

// The pixels are copied, because the image that owns them ends with this function.
std::vector<uint32_t> Picture() {
  const platform::Image image = Second().Draw();
  return {image.Pixels(), image.Pixels() + image.Width() * image.Height()};
}

// The parts of the window's height or width that show something, from the first to the last pixel.
struct Stretch {
  int first, last;
};
// Goes through the rows, or the columns if down is false, and joins neighbours with a lit pixel.
// Lit rows 3, 4 and 7 give {3, 4} and {7, 7}; a black window gives an empty list. Lines that touch
// count as one, which is how the tests notice an overlap.
std::vector<Stretch> Lit(bool down) {
  const platform::Image image = Second().Draw();
  const int length = down ? image.Height() : image.Width(), width = down ? image.Width() : image.Height();
  std::vector<Stretch> found;
  bool before = false;
  for (int at = 0; at < length; ++at) {
    bool lit = false;
    for (int across = 0; across < width && !lit; ++across)
      lit = ((down ? image.At(across, at) : image.At(at, across)) & 0xFFFFFF) != 0;
    // A new stretch begins here, and the next line moves its end, so found is not empty when
    // back() is called.
    if (lit && !before) found.push_back({at, at});
    if (lit) found.back().last = at;
    before = lit;
  }
  return found;
}

// Every line with the tallest and the deepest characters.
void ShowFullPage() {
  std::string page = "[clr][tit](g[pag](g[udt](g";
  for (const char* column : {"tl", "tr", "sl", "sr"})
    for (int line = 1; line <= 6; ++line) page += "[" + std::string(column) + std::to_string(line) + "](g";
  Display(page);
  side.ScratchText = "(g";
  ShowScratchpad();
}

TEST_F(Unit, AtEverySizeThePageFillsTheSecondWindowAndItsLinesStandApart) {
  ShowSecondWindow();
  for (const auto& [width, height] : std::initializer_list<std::pair<int, int>>{
           {800, 600}, {1024, 730}, {1280, 1024}, {1400, 1031}, {1920, 1080}, {3840, 2160}, {3840, 600}, {800, 2160}}) {
    SCOPED_TRACE(std::to_string(width) + " x " + std::to_string(height));
    Second().InnerWidth(width * kPixel);
    Second().InnerHeight(height * kPixel);
    ShowFullPage();
    const std::vector<Stretch> lines = Lit(true), columns = Lit(false);
    EXPECT_EQ(lines.size(), 15);  // title, scratchpad and its arrows, six small and six large ones
    EXPECT_LT(lines.front().first, 0.05 * height);
    EXPECT_GT(lines.back().last, 0.9 * height);
    EXPECT_LT(columns.front().first, 0.1 * width);
    EXPECT_GT(columns.back().last, 0.9 * width);

    // The same page must look the same after the window has been hidden and shown again, which
    // would bring out a layout that depends on the one before it.
    const std::vector<uint32_t> picture = Picture();
    Second().Activated();
    Second().Visible(false);
    ShowSecondWindow();
    EXPECT_TRUE(Picture() == picture);
    // With twice the height a label has room for letters that were cut off before, so any clipping
    // would change the picture.
    for (platform::Element* label : Second().Elements()) label->Height(2 * label->Height());
    EXPECT_TRUE(Picture() == picture) << "letters are cut off";
  }
}

// Moved with the keys, or in the file of an older version, which counted in the window's own twips.
TEST_F(Unit, HoweverTheTextIsMovedItStaysInTheSecondWindowWithItsLinesApart) {
  ShowSecondWindow();
  Second().InnerWidth(1024 * kPixel);
  Second().InnerHeight(768 * kPixel);
  const struct {
    FullTextRec text;
    const char* letters = "1";
    float title = 0, scratchpad = 0;
  } cases[] = {{{300, 0, 7460, 0, 980}},
               {{2000, 570, 3000, 0, 1900}},
               {{1112, 570, 6320, 0, 980}, "1.5"},
               {{1112, 570, 6320, 0, 980}, ".8", 2000, 3000},
               {{1112, 570, 6320, 0, 980}, "1", -2000, -3000},
               {{3000, 570, 6320, 0, 700}}};
  for (const auto& aCase : cases) {
    SCOPED_TRACE(&aCase - cases);
    settings.FullText = aCase.text;
    settings.FontFactor = aCase.letters;
    settings.TitleLineY = aCase.title;
    settings.ScratchpadY = aCase.scratchpad;
    // The settings were written directly, past the keys, so the layout has to be asked for.
    SecondWindow()->Form_Resize();
    ShowFullPage();
    EXPECT_GE(Lit(true).size(), 14);  // the scratchpad may stand beside its arrows
    for (const ScreenField* field : {&Fields().title, &Fields().tr[6], &Fields().UpDownText, &Fields().LScratch}) {
      EXPECT_GE((*field)->Top(), 0);
      // One twip is allowed for rounding.
      EXPECT_LE((*field)->Top() + (*field)->Height(), Second().InnerHeight() + 1);
      EXPECT_LE((*field)->Left() + (*field)->Width(), Second().InnerWidth() + 1);
    }
  }
}

TEST_F(Unit, SmallTextOnLineOneDoesNotMoveTheSecondWindowsText) {
  ShowSecondWindow();
  Display("[cls][tl1]|smSMALL[tl2]LARGE");
  // Laid out three times, since a shift that comes from the small text on line one could add up
  // from one layout to the next.
  for (int layout = 0; layout < 3; ++layout) SecondWindow()->Form_Resize();
  EXPECT_EQ(Fields().tl[2]->Top(), 1112 + 980);
}

TEST_F(Unit, TheKeyForTheFontChangesTheSecondWindowToo) {
  ShowSecondWindow();
  ShowPage("DISPLAY");
  // Two presses, so that the font is checked after a change in either direction.
  for (int press = 1; press <= 2; ++press) {
    Press("L5"), Pass(0.5);
    EXPECT_EQ(Fields().tl[5]->Bold(), settings.FontBold);
  }
}

class FullModeFromTheFirstStart : public Unit {
  void Prepare() override { WriteFile("mcdu.ini", "Full=On\n"); }
};

TEST_F(FullModeFromTheFirstStart, ThePanelGivesWayToTheSecondWindow) {
  EXPECT_EQ(MainWindow()->window.WindowState(), State::minimised);
  EXPECT_TRUE(Second().Visible());
}

TEST_F(FullModeFromTheFirstStart, ClosingTheSecondWindowEndsTheUnit) {
  // Closing leaves by an exception, as the end of the program does here; without the macro it
  // would end the test as well.
  EXPECT_ANY_THROW(Second().Close());
  EXPECT_TRUE(session.Exiting);
}

class FullModeUnit : public Unit {
  void Prepare() override {
    WriteFile("mcdu.ini", "Full=On\nFullNoFrame=On\n");
    // An earlier session moves the window and its text and ends; the session under test must then
    // find these values saved.
    SessionBefore([] {
      Second().Left(3000);
      Second().InnerHeight(6000);
      Key(kDown, kCtrl);
      Key(kDown, kAlt);
    });
  }
};

TEST_F(FullModeUnit, ShowsTheSecondWindowWithoutFrameAsItWasLeft) {
  EXPECT_EQ(MainWindow()->window.WindowState(), State::minimised);
  ASSERT_TRUE(Second().Visible());
  EXPECT_EQ(Second().Left(), 3000);
  EXPECT_EQ(Second().InnerWidth(), 7460);
  EXPECT_EQ(Second().InnerHeight(), 6000);
  // The saved height scales the line: 2092 * 6000 / 8400 is about 1494. Ctrl and down adds 50, and
  // Alt and down adds one wider spacing of 10, which makes about 1554.
  EXPECT_NEAR(Fields().tl[2].HomeTop, (1112 + 980) * 6000 / 8400.0 + 50 + 10, 1);
  EXPECT_EQ(Fields().tl[2]->Width(), 6320);
  // Going back and forth between the windows must not bring the frame back, and the second round
  // would show a state that flips.
  for (int change = 0; change < 2; ++change) {
    MainWindow()->window.Activated();
    Second().Activated();
    EXPECT_FALSE(Second().Frame());
  }
}

}  // namespace
