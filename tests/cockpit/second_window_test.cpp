#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/labels/state.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/panel/frmCDU.h"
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
  EXPECT_NEAR(Fields().tl[6]->Top() - Fields().sl[6]->Top(), 420.455, 0.001);
  EXPECT_NEAR(Fields().LScratch->Size(), 22.01, 0.02);
  EXPECT_LE(Fields().LScratch->Top() + Fields().LScratch->Height(), Second().InnerHeight());

  side.ScratchText = "&amALIGN IRS";
  Pass(0.3);
  EXPECT_EQ(Fields().LScratch->Text(), "ALIGN IRS");
  EXPECT_EQ(Fields().LScratch->Colour(), static_cast<uint32_t>(labels.ColAmber));
  side.ScratchText.clear();
  Press("DATA");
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
  EXPECT_FALSE(Second().Frame());
  EXPECT_EQ(Second().Top(), 10);
  Key('W', kShift);
  EXPECT_TRUE(Second().Frame());
  settings.FullText.FullOffset = 15;
  Key(kUp, kAlt);
  EXPECT_EQ(settings.FullText.FullOffset, 10);

  Second().Width(2 * Second().Width());
  EXPECT_EQ(Fields().LScratch->Pitch(), 2 * 6270 / 24.0);
  EXPECT_EQ(Fields().LScratch->Width(), 22 * 2 * 6270 / 24.0) << "it ends before the arrows";
}

TEST_F(Unit, SmallTextOnLineOneDoesNotMoveTheSecondWindowsText) {
  ShowSecondWindow();
  Display("[cls][tl1]|smSMALL[tl2]LARGE");
  for (int layout = 0; layout < 3; ++layout) SecondWindow()->Form_Resize();
  EXPECT_EQ(Fields().tl[2]->Top(), 1112 + 980);
}

class FullModeUnit : public Unit {
  void Prepare() override {
    WriteFile("mcdu.ini", "Full=On\nFullNoFrame=On\n");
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
  EXPECT_EQ(Fields().tl[2].HomeTop, 1162 + 990);
  EXPECT_EQ(Fields().tl[2]->Width(), 6320);
  for (int change = 0; change < 2; ++change) {
    MainWindow()->window.Activated();
    Second().Activated();
    EXPECT_FALSE(Second().Frame());
  }
}

}  // namespace
