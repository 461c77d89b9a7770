// The real view on a display of its own (Xvfb with a window manager), driven by mouse and keyboard.
#include <gmock/gmock.h>
#include <sys/wait.h>

#include <chrono>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "platform/loop.h"
#include "platform/window.h"

// Last: its macros take names that the other headers use.
#include "platform/test_display.h"

// SDL opens a connection to the desktop's message bus, whose library keeps a table for good.
extern "C" const char* __lsan_default_suppressions();
// LeakSanitizer finds this function by its name when the program starts, hence the C linkage.
// Without the sanitizer nothing calls it.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libdbus";
}

namespace platform {
namespace {

using testing::ElementsAre;
using Clock = std::chrono::steady_clock;

constexpr std::chrono::seconds kPatience{60};  // for a loaded machine

// The display and the window manager serve the whole suite, while the real view is opened before
// each test and closed after it. A test's own windows are gone by the time TearDown puts the
// hidden view back.
class ScreenTest : public testing::Test {
 protected:
  // Returning early leaves `installed` false, which makes SetUp skip each test. When the window
  // manager gives no answer within kPatience, `ready` stays false and SetUp fails instead.
  static void SetUpTestSuite() {
    installed = Installed("Xvfb") && Installed("openbox") && Installed("xdotool");
    if (!installed) return;
    display.emplace();
    // The manager connects to the display as it starts, so the display has to exist by now.
    // `timeout` ends it even when this program dies before the teardown.
    manager = Spawn({"timeout", kHelperLife, "openbox"});
    const auto end = Clock::now() + kPatience;
    while (!ready && Clock::now() < end) {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      ready = Tool({"get_desktop"});  // answered by the window manager
    }
  }

  // The reverse of the setup, as the manager is a client of the display. Clearing `ready` makes a
  // repeated run of the suite wait for its new manager.
  static void TearDownTestSuite() {
    Terminate(std::exchange(manager, 0));
    display.reset();
    ready = false;
  }

  void SetUp() override {
    if (!installed) GTEST_SKIP() << "needs Xvfb, openbox and xdotool";
    ASSERT_TRUE(ready);
    ASSERT_TRUE(OpenDisplay(true));
  }
  void TearDown() override { OpenDisplay(false); }

  // Handles events on the test's own thread and then tests the condition, so the condition sees
  // what the handlers just did. It is evaluated again on each pass, about every 2 ms, so tool
  // calls inside it are repeated until it holds.
  template <class Condition>
  static bool Until(Condition condition) {
    for (const auto end = Clock::now() + kPatience; Clock::now() < end;) {
      RunPending();
      if (condition()) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return false;
  }

  // Keeps handling events while it waits, which a plain sleep would not do, so late reports of the
  // window manager reach the window. It has to stay below kPatience, where Until gives up.
  static void Pause(int ms) {
    const auto end = Clock::now() + std::chrono::milliseconds(ms);
    Until([&] { return Clock::now() >= end; });
  }

  // Shows the window and waits until it has the keyboard and stands still.
  static void Show(Window& window) {
    bool focus = false;
    window.onFocus = [&] { focus = true; };
    window.Visible(true);
    EXPECT_TRUE(Until([&] { return focus; }));
    // The handler refers to a local variable and must not outlive this call. A test that needs
    // onFocus has to set it after Show.
    window.onFocus = nullptr;
    Pause(600);
  }

  // The size is that of the moment and does not follow a later resize. The caller has to set a
  // mouse handler, since an element without one lets the mouse through.
  static Element& Cover(Window& window) {
    Element& surface = window.Add();
    surface.Width(window.InnerWidth());
    surface.Height(window.InnerHeight());
    return surface;
  }

  // The pointer goes to a place of the window's inner part, in pixels.
  static void Point(const Window& window, int x, int y) {
    // Left and Top are those of the outer corner, so the frame is added: with the window 300
    // pixels from the left, x = 50 gives 354 with a frame and 350 without.
    const int frameLeft = window.Frame() ? 4 : 0, frameTop = window.Frame() ? 26 : 0;
    Tool({"mousemove", std::to_string(static_cast<int>(window.Left() / TwipsPerPixel) + frameLeft + x),
          std::to_string(static_cast<int>(window.Top() / TwipsPerPixel) + frameTop + y)});
  }

  static inline std::optional<TestDisplay> display;
  static inline pid_t manager = 0;
  static inline bool installed = false, ready = false;
};

// In twips and compared exactly, so that a drift of a single twip fails a test.
struct Geometry {
  double left, top, width, height;
  bool operator==(const Geometry&) const = default;
};

Geometry Of(const Window& window) {
  return {window.Left(), window.Top(), window.Width(), window.Height()};
}

TEST_F(ScreenTest, ASavedPlaceComesBackAfterARestart) {
  const Geometry saved{1507, 1203, 5715, 8970};
  // The second round has a new window on a newly opened display, as after a restart. An error that
  // adds up from start to start would show here.
  for (int start = 0; start < 2; ++start) {
    Window window;
    window.Left(saved.left);
    window.Top(saved.top);
    window.Width(saved.width);
    window.Height(saved.height);
    Mouse pressed;
    Cover(window).onDown = [&](const Mouse& mouse) { pressed = mouse; };
    Show(window);
    EXPECT_EQ(Of(window), saved);
    // The window really stands there: the pointer finds the place by the screen's own coordinates.
    Point(window, 50, 60);
    Tool({"click", "1"});
    // Zero stands for no click yet, so the place clicked must not have x = 0.
    EXPECT_TRUE(Until([&] { return pressed.x != 0; }));
    EXPECT_EQ(pressed.x, 50 * TwipsPerPixel);
    EXPECT_EQ(pressed.y, 60 * TwipsPerPixel);
    Pause(500);  // from now on the view believes what is reported
    window.Visible(false);
    RunPending();
    std::this_thread::sleep_for(std::chrono::milliseconds(100));  // what the window manager then does comes late
    Show(window);
    EXPECT_EQ(Of(window), saved);
    OpenDisplay(false);
    OpenDisplay(true);
  }
}

TEST_F(ScreenTest, FrameOffAndOnLeavesPlaceAndSizeAndActivatesNothing) {
  Window window;
  window.Left(1500);
  window.Top(1500);
  Show(window);
  const Geometry start = Of(window);
  int activations = 0, sizes = 0;
  // Counted from here, because showing the window activates it as well.
  window.onActivate = [&] { ++activations; };
  window.onResize = [&] { ++sizes; };
  window.Frame(false);
  Pause(600);
  window.Frame(true);
  Pause(600);
  EXPECT_EQ(Of(window), start);
  EXPECT_EQ(activations, 0);
  EXPECT_EQ(sizes, 0);
}

TEST_F(ScreenTest, KeysArriveWithTheirCodesAndModifiers) {
  Window window;
  std::vector<std::pair<int, int>> keys;
  window.onKeyDown = [&](int code, int modifiers) { keys.emplace_back(code, modifiers); };
  Show(window);
  Tool({"key", "a", "7", "F1", "semicolon", "bracketright", "KP_Add", "ctrl+Home"});
  // Seven names make eight key presses, since ctrl+Home presses two keys.
  EXPECT_TRUE(Until([&] { return keys.size() == 8; }));
  using Key = std::pair<int, int>;
  // These are the virtual key codes of Windows, where a letter has the code of its capital. The
  // control key's own press already carries modifier 2.
  EXPECT_THAT(keys, ElementsAre(Key{0x41, 0}, Key{0x37, 0}, Key{0x70, 0}, Key{0xBA, 0}, Key{0xDD, 0}, Key{0x6B, 0},
                                Key{0x11, 2}, Key{0x24, 2}));
}

TEST_F(ScreenTest, AWindowFollowsTheMouseThatDragsIt) {
  Window window;
  window.Left(1500);
  window.Top(1500);
  Element& surface = Cover(window);
  Mouse anchor;
  bool dragging = false;
  surface.onDown = [&](const Mouse& mouse) {
    anchor = mouse;
    dragging = true;
  };
  // The place is relative to the element, which moves along with the window. After a step of 10
  // pixels the window moves by 10 and the pointer is over the anchor again, so each difference is
  // just the new step.
  surface.onMove = [&](const Mouse& mouse) {
    if (!dragging) return;
    window.Left(window.Left() + mouse.x - anchor.x);
    window.Top(window.Top() + mouse.y - anchor.y);
    // Handles events inside a handler, so onMove can be entered again before this call returns.
    RunPending();
  };
  surface.onUp = [&](const Mouse&) { dragging = false; };
  Show(window);
  Point(window, 100, 100);
  Tool({"mousedown", "3"});
  // 30 steps of 10 by 4 pixels make the 300 by 120 expected below.
  for (int i = 0; i < 30; ++i) Tool({"mousemove_relative", "10", "4"});
  Tool({"mouseup", "3"});
  // `dragging` is false before the press too, so the anchor has to show that the press arrived.
  EXPECT_TRUE(Until([&] { return anchor.x != 0 && !dragging; }));
  Pause(300);
  EXPECT_EQ(window.Left(), 1500 + 300 * TwipsPerPixel);
  EXPECT_EQ(window.Top(), 1500 + 120 * TwipsPerPixel);
}

TEST_F(ScreenTest, AWindowMinimisedAndRestoredAtOnceIsBack) {
  Window window;
  int clicks = 0;
  Cover(window).onClick = [&](const Mouse&) { ++clicks; };
  Show(window);
  const Geometry start = Of(window);
  window.WindowState(State::minimised);
  // Lets the view act on the minimised state before it is taken back.
  RunPending();
  window.WindowState(State::normal);
  Pause(800);  // for the report of the minimised state; on a busy machine the window comes back later still
  // The click proves that the window is back on the screen, which its state alone does not. It is
  // repeated because a click before that time is lost.
  EXPECT_TRUE(Until([&] {
    Point(window, 50, 60);
    Tool({"click", "1"});
    Pause(50);
    return clicks > 0 && window.WindowState() == State::normal;
  }));
  Pause(300);  // for clicks that are still on their way
  EXPECT_EQ(window.WindowState(), State::normal);
  EXPECT_EQ(Of(window), start);
  clicks = 0;
  Tool({"click", "1"});
  EXPECT_TRUE(Until([&] { return clicks == 1; }));
}

TEST_F(ScreenTest, AWindowThatStartsMinimisedCanBeBroughtBackByTheUser) {
  Window window;
  window.Title("put away");
  window.Left(1500);
  window.Top(1500);
  // Not by Show, which would wait for the keyboard.
  window.Visible(true);
  RunPending();
  window.WindowState(State::minimised);
  // Minimising leaves the place as it is, so this is also the place expected after each return.
  const Geometry start = Of(window);
  Pause(1200);
  // The first round starts from a state set by the program, the second from one set by the user.
  for (int time = 0; time < 2; ++time) {
    ASSERT_TRUE(Tool({"search", "--name", "put away", "windowactivate"}));
    EXPECT_TRUE(Until([&] { return window.WindowState() == State::normal; }));
    Pause(1200);
    EXPECT_EQ(window.WindowState(), State::normal);
    EXPECT_EQ(Of(window), start);
    ASSERT_TRUE(Tool({"search", "--name", "put away", "windowminimize"}));
    EXPECT_TRUE(Until([&] { return window.WindowState() == State::minimised; }));
  }
}

TEST_F(ScreenTest, AMessageWaitsForItsAnswerWhileTimersRun) {
  Window window;
  int keys = 0, ticks = 0;
  window.onKeyDown = [&](int, int) { ++keys; };
  Show(window);
  Timer timer([&] {
    ++ticks;
    window.KeyDown('A', 0);  // input for the window behind is dropped
    // Every 20th tick, about 600 ms apart, in case an earlier key came before the message had the
    // keyboard. The first comes at tick 20, hence the lower limit below.
    if (ticks % 20 == 0) Tool({"key", "Return"});
  });
  timer.Interval(30);
  timer.Enable(true);
  // Returns when the message is closed; until then the timer runs inside this call.
  MessageBox("Message", "First line\r\nSecond line");
  timer.Enable(false);
  EXPECT_GE(ticks, 20);
  EXPECT_EQ(keys, 0);
  // The same call that was dropped during the message now reaches the handler.
  window.KeyDown('A', 0);
  EXPECT_EQ(keys, 1);
}

TEST_F(ScreenTest, AWindowStandsInsideAnotherProgramsAndOutlivesIt) {
  Window window;
  window.Left(1000 * TwipsPerPixel);  // beyond the host
  int keys = 0;
  window.onKeyDown = [&](int, int) { ++keys; };
  Show(window);
  window.Host(0x1234567);
  EXPECT_TRUE(Until([&] { return window.Host() == 0; })) << "there is no such window";
  {
    // The host goes at the end of this block while the window still stands inside it.
    const HostWindow host;
    window.Host(host.number);
    EXPECT_TRUE(Until([&] { return host.Children().size() == 1; }));
    BringToForeground(host.number);
    EXPECT_TRUE(Until([&] { return host.HasFocus(); }));
    Tool({"mousemove", "--window", std::to_string(host.number), "50", "50", "click", "1"});
    // The key is sent again and again, as the click may take a while to move the keyboard into the
    // window.
    EXPECT_TRUE(Until([&] { return Tool({"key", "a"}) && keys > 0; }));
    // The place now counts from the host's corner, so the far-off one set above is gone.
    EXPECT_EQ(window.Left(), 0);
  }
  EXPECT_TRUE(Until([&] { return window.Host() == 0; }));
  Pause(300);
  keys = 0;
  EXPECT_TRUE(Until([&] { return Tool({"key", "a"}) && keys > 0; })) << "it is back with the window manager";
}

}  // namespace
}  // namespace platform
