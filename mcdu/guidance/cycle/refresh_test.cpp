/*
 * Checks which windows and lights one refresh pass touches, mostly by the calls it makes. Each
 * test sets times, settings or the check word and compares the recorded calls of a pass. ShowPage
 * is only recorded here, so a test that wants the page to count as fresh sets the display time
 * itself.
 */
#include "mcdu/guidance/cycle/refresh.h"

#include "mcdu/guidance/cycle/cycle_fixture.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/process.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Starts with a fresh page, a hidden pointer and a known check word, so that a pass has nothing to
// do until a test changes something.
struct RefreshTest : CycleTest {
  RefreshTest() {
    aircraft.LinkActive = true;
    guidance.LastSimCheck = 0;
    screen.PointerHidden = true;
    screen.LastDisplayTime = platform::SecondsOfDay();
  }
  // Hands out the calls of this pass and empties the recorder, so that passes can be compared one
  // by one.
  std::vector<std::string> Run(int32_t check = 0) {
    refresh.Run(check);
    return std::exchange(unitRecorder.calls, {});
  }

  Refresh refresh;
};

// The setting of 0.2 s is raised to 0.5: at 0.4 s the page still stands, at 0.6 s it is built. A
// display time of 0 makes it due at once.
TEST_F(RefreshTest, ShowsThePageAgainWhenItIsOld) {
  settings.PageUpdate = 0.2f;  // half a second is the least
  Pass(0.4);
  EXPECT_THAT(Run(), IsEmpty());
  Pass(0.2);
  EXPECT_THAT(Run(), ElementsAre("ShowPage INIT"));
  screen.LastDisplayTime = platform::SecondsOfDay();
  EXPECT_THAT(Run(), IsEmpty());
  screen.LastDisplayTime = 0;
  EXPECT_THAT(Run(), ElementsAre("ShowPage INIT"));
}

// The second pass does nothing because the first one stamped the second side's time. After 1.6 s
// both pages are due, the first side's before the other.
TEST_F(RefreshTest, TheSecondSideHasATimeOfItsOwn) {
  cockpit.SlowPoll = true;
  otherSide.CurrentPage = "MENU";
  EXPECT_THAT(Run(), ElementsAre("ShowPage MENU"));
  EXPECT_EQ(side.CurrentPage, "INIT");
  EXPECT_THAT(Run(), IsEmpty());
  Pass(1.6);
  EXPECT_THAT(Run(), ElementsAre("ShowPage INIT", "ShowPage MENU"));
}

// Bits 0x0200 and 0x0001 each mean dark, 0x0002 means nothing here. Going from 0x0200 to 0x0201
// changes the word but not the darkness, so no page is shown. Without a link the check word of 0
// is ignored and the screen stays dark.
TEST_F(RefreshTest, TheScreenFollowsTheUnitsPower) {
  struct {
    int32_t check;
    bool dark, shown;
  } steps[] = {
      {0x0002, false, false}, {0x0200, true, true}, {0x0201, true, false}, {0x0002, false, true}, {0x0001, true, true}};
  for (const auto& step : steps) {
    EXPECT_EQ(!Run(step.check).empty(), step.shown) << step.check;
    EXPECT_EQ(screen.DarkScreen, step.dark) << step.check;
  }
  aircraft.LinkActive = false;
  Run(0);
  EXPECT_TRUE(screen.DarkScreen);
}

TEST_F(RefreshTest, ACockpitKeyboardShowsTheFailLight) {
  constexpr int kNumLock = 0x90, kScrollLock = 0x91;
  settings.KeyboardLights = settings.FailScrollLock = session.NetDirFailed = true;
  Run();
  EXPECT_TRUE(platform::LockLight(kScrollLock));
  EXPECT_FALSE(platform::LockLight(kNumLock));
  session.NetDirFailed = false;
  Run();
  EXPECT_FALSE(platform::LockLight(kScrollLock));
}

TEST_F(RefreshTest, KeepsTheSecondWindowInFullMode) {
  settings.FullMode = true;
  EXPECT_THAT(Run(), ElementsAre("ShowSecondWindow"));
}

TEST_F(RefreshTest, HidesTheRestingPointer) {
  screen.PointerHidden = false;
  screen.LastMouseTime = platform::SecondsOfDay();
  EXPECT_THAT(Run(), IsEmpty());
  Pass(2.1);
  // Keeps the page fresh after the 2.1 s, so that hiding the pointer is the only call.
  screen.LastDisplayTime = platform::SecondsOfDay();
  EXPECT_THAT(Run(), ElementsAre("HidePointer"));
  EXPECT_THAT(Run(), IsEmpty());
}

}  // namespace
