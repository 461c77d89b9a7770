/*
 * Checks windows and elements with the display off, so that setters, mouse, focus, messages and
 * drawing can be tested in memory. The fixture holds one window and a list of event names;
 * handlers append to the list and the tests compare its order. Mouse calls have run their handlers
 * when they return, whereas activation and focus wait until RunPending runs the loop. Drawing is
 * judged by single pixels or by the outermost lit columns of the image that Draw returns.
 */
#include "platform/window.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "platform/loop.h"

namespace platform {
namespace {

using testing::ElementsAre;

// The test framework builds a new fixture for each test, so the window starts with its default
// place and the event list starts empty.
class WindowTest : public testing::Test {
 protected:
  WindowTest() { OpenDisplay(false); }

  Element& Put(double left, double top, double width, double height) {
    Element& element = window.Add();
    element.Left(left);
    element.Top(top);
    element.Width(width);
    element.Height(height);
    return element;
  }

  // The handlers take a copy of the name, because they run long after the argument has gone. The
  // list they append to belongs to the fixture.
  Element& Key(const std::string& name, double left, double top, double width, double height) {
    Element& key = Put(left, top, width, height);
    key.onDown = [this, name](const Mouse&) { events.push_back(name + " down"); };
    key.onUp = [this, name](const Mouse&) { events.push_back(name + " up"); };
    key.onClick = [this, name](const Mouse&) { events.push_back(name + " click"); };
    key.onDoubleClick = [this, name](const Mouse&) { events.push_back(name + " double"); };
    return key;
  }

  Window window;
  std::vector<std::string> events;
};

TEST_F(WindowTest, ChangesAreToldBeforeTheSetterReturnsEvenWhileHidden) {
  int changes = 0, sizes = 0;
  Element& label = window.Add();
  label.onChange = [&] { ++changes; };
  window.onResize = [&] { ++sizes; };

  label.Text("DKB");
  EXPECT_EQ(changes, 1);
  label.Text("DKB");
  EXPECT_EQ(changes, 1);

  window.Width(5715);
  window.Height(8970);
  EXPECT_EQ(sizes, 2);
  // Setting the same height again, moving and raising must leave the count at 2: onResize depends
  // on a size that differs.
  window.Height(8970);
  window.Left(300);
  window.Topmost(true);
  EXPECT_EQ(sizes, 2);
}

// 5715 twips less a frame of 8 pixels, 120 twips, leave 5595 inside. Without the frame the outer
// size shrinks to the inner one, and the frame's return must restore the exact figures.
TEST_F(WindowTest, TheFrameCountsOutsideOnly) {
  window.Width(5715);
  window.Height(8970);
  EXPECT_EQ(window.Width() - window.InnerWidth(), 8 * TwipsPerPixel);
  EXPECT_EQ(window.Height() - window.InnerHeight(), 30 * TwipsPerPixel);
  const double inner = window.InnerHeight();

  window.Frame(false);
  EXPECT_EQ(window.InnerHeight(), inner);
  EXPECT_EQ(window.Height(), inner);
  window.Frame(true);
  EXPECT_EQ(window.Width(), 5715);
  EXPECT_EQ(window.Height(), 8970);
}

// The fraction in 150.5 shows that places aren't rounded to pixels. The detour through the
// minimised state must not lose the place saved before maximising, nor may the width of 3000
// replace it.
TEST_F(WindowTest, AMaximisedWindowReturnsToItsPlace) {
  window.Left(150.5);
  window.Width(5715);
  window.WindowState(State::maximised);
  EXPECT_EQ(window.Width(), 1280 * TwipsPerPixel);
  EXPECT_EQ(window.Height(), 1024 * TwipsPerPixel);
  window.Width(3000);
  EXPECT_EQ(window.Width(), 1280 * TwipsPerPixel);
  window.WindowState(State::minimised);
  window.WindowState(State::normal);
  EXPECT_EQ(window.Left(), 150.5);
  EXPECT_EQ(window.Width(), 5715);
}

TEST_F(WindowTest, AFittedFontSizeEndsTheSearchAtOnce) {
  Element& title = window.Add();
  // 10.33 points lie between 661/64 and 662/64, so the size reads back as 10.328125. A search for
  // the largest fitting size can thus stop once the result is within 1/64 of its limit.
  const double most = 10.33;
  title.Size(most);
  EXPECT_LE(title.Size(), most);
  EXPECT_GT(title.Size(), most - 1.0 / 64);
  title.Size(0.05);
  EXPECT_GT(title.Size(), 0);
  title.Size(-1);
  EXPECT_EQ(title.Size(), 0);
}

TEST_F(WindowTest, TheTopmostElementWithAHandlerGetsTheMouseAndKeepsIt) {
  Key("panel", 0, 0, 3000, 3000);
  Key("hidden", 0, 0, 3000, 3000).Visible(false);
  Key("key", 900, 900, 600, 600);
  // This label lies above the others and covers them, yet has no handler, so the presses below
  // must reach the elements under it.
  Put(0, 0, 3000, 3000).Text("label without handlers");

  window.MouseDown(Button::left, 1000, 1000);
  window.MouseUp(Button::left, 1000, 1000);
  // The panel keeps the mouse until the release and gets the up event. It gets no click, although
  // the release is within its rectangle, because the key lies above it there.
  window.MouseDown(Button::left, 100, 100);
  window.MouseUp(Button::left, 1000, 1000);
  EXPECT_THAT(events, ElementsAre("key down", "key up", "key click", "panel down", "panel up"));
}

TEST_F(WindowTest, ADoubleClickIsTwoClicksAndThenOne) {
  Key("A", 0, 0, 600, 600);
  Key("B", 600, 0, 600, 600);
  // Clearing the list first means that each expectation sees the events of the latest click alone.
  const auto click = [&](double x, int clicks) {
    events.clear();
    window.MouseDown(Button::left, x, 10);
    window.MouseUp(Button::left, x, 10, clicks);
  };
  click(10, 1);
  click(20, 2);
  EXPECT_THAT(events, ElementsAre("A down", "A up", "A click", "A double"));
  // 590 is in A and 610 in B. The second release reports two clicks, but B has not been clicked
  // before, so it gets a plain click.
  click(590, 1);
  click(610, 2);
  EXPECT_THAT(events, ElementsAre("B down", "B up", "B click")) << "two keys pressed quickly one after the other";
}

TEST_F(WindowTest, MousePlacesCountFromTheElement) {
  Mouse moved;
  Element& surface = Put(150, 300, 600, 600);
  surface.onMove = [&](const Mouse& mouse) { moved = mouse; };
  window.MouseDown(Button::right, 200, 400);
  // The surface starts at 150, 300, so this place is 100 - 150 = -50 and 1000 - 300 = 700 inside
  // it. Negative places are passed on as they are, not held at the edge.
  window.MouseMove(100, 1000);  // outside, with the button held
  EXPECT_EQ(moved.button, Button::right);
  EXPECT_EQ(moved.x, -50);
  EXPECT_EQ(moved.y, 700);
  window.MouseUp(Button::right, 100, 1000);
  window.MouseMove(160, 310);
  EXPECT_EQ(moved.button, Button::none);
  EXPECT_EQ(moved.x, 10);
}

TEST_F(WindowTest, ActivationIsTheChangeBetweenTheProgramsOwnWindows) {
  Window second;
  window.onActivate = [&] { events.push_back("first active"); };
  window.onFocus = [&] { events.push_back("first focus"); };
  second.onActivate = [&] { events.push_back("second active"); };

  window.Visible(true);
  EXPECT_THAT(events, ElementsAre()) << "only the loop runs handlers";
  RunPending();
  EXPECT_THAT(events, ElementsAre("first active", "first focus"));

  events.clear();
  // The first window was already the active one, so this brings the focus event without an
  // activation. Removing the frame must add neither.
  window.Activated();  // back from another program
  window.Frame(false);
  RunPending();
  EXPECT_THAT(events, ElementsAre("first focus"));

  events.clear();
  second.Visible(true);
  RunPending();
  window.Focus();
  RunPending();
  EXPECT_THAT(events, ElementsAre("second active", "first active", "first focus"));
}

TEST_F(WindowTest, MessagesGoToTheRecorder) {
  RecordMessages([&](const std::string& caption, const std::string& text) { events = {caption, text}; });
  MessageBox("Caption", "Text");
  // Without a recorder and without a display the next call must return and leave the recorded
  // events alone.
  RecordMessages(nullptr);
  MessageBox("No display", "returns at once");
  EXPECT_THAT(events, ElementsAre("Caption", "Text"));
}

// The columns of a picture between the first and the last pixel that is not black.
struct Span {
  int first = -1, last = -1;
};

// Looks at the rows from top up to but not including bottom. Columns are walked from left to
// right, so first is set once and last moves on; both stay -1 if the rows are black.
Span LitColumns(const Image& image, int top, int bottom) {
  Span lit;
  for (int x = 0; x < image.Width(); ++x) {
    for (int y = top; y < bottom; ++y) {
      if (image.At(x, y) == 0) continue;
      if (lit.first < 0) lit.first = x;
      lit.last = x;
    }
  }
  return lit;
}

TEST_F(WindowTest, TextStandsInItsElementAndIsCutAtItsEdges) {
  window.InnerWidth(300 * TwipsPerPixel);
  window.InnerHeight(100 * TwipsPerPixel);
  // The element covers columns 100 to 200. HHH is 30 pixels wide, or 45 at a pitch of 15, which
  // starts it at 155 when right-aligned. In the last case blanks at the end don't count: 20
  // characters share 100 pixels, 5 each, whereas 22 would end the second H near 191.
  const struct {
    Align alignment;
    std::string text;
    int first, last;
    double pitch = 0;  // pixels
  } cases[] = {{Align::left, "HHH", 100, 130},
               {Align::right, "HHH", 170, 200},
               {Align::centre, "HHH", 135, 165},
               {Align::left, std::string(70, 'H'), 100, 200},
               {Align::right, "HHH", 155, 200, 15},
               {Align::left, "H H", 108, 181, 30},  // widened by half, in the middle of its room
               {Align::left, "H" + std::string(18, ' ') + "H  ", 100, 200, 15}};
  Element& label = Put(100 * TwipsPerPixel, 0, 100 * TwipsPerPixel, 30 * TwipsPerPixel);
  // White, because the columns are found by pixels that differ from the black ground.
  label.Colour(0xFFFFFF);
  label.Size(15);  // 20 pixels, each character 10 wide
  for (const auto& aCase : cases) {
    label.Alignment(aCase.alignment);
    label.Pitch(aCase.pitch * TwipsPerPixel);
    label.Text(aCase.text);
    const Span lit = LitColumns(window.Draw(), 0, 100);
    EXPECT_NEAR(lit.first, aCase.first, 2) << aCase.text;
    EXPECT_NEAR(lit.last, aCase.last, 2) << aCase.text;
  }
  label.Text("\r\nHHH");
  EXPECT_EQ(LitColumns(window.Draw(), 0, 22).first, -1) << "the second line stands below the first";
}

TEST_F(WindowTest, PicturesAreStretchedToTheirElementAndLieInOrder) {
  window.InnerWidth(20 * TwipsPerPixel);
  window.InnerHeight(20 * TwipsPerPixel);
  auto red = std::make_shared<Image>(5, 5), green = std::make_shared<Image>(3, 3);
  red->Fill({0, 0, 5, 5}, 0x0000FF);
  green->Fill({0, 0, 3, 3}, 0x00FF00);
  Put(0, 0, 10 * TwipsPerPixel, 20 * TwipsPerPixel).Content(red);
  Element& lamp = Put(5 * TwipsPerPixel, 0, 10 * TwipsPerPixel, 10 * TwipsPerPixel);
  lamp.Content(green);
  const Image lit = window.Draw();
  // The bottom row shows that 5 pixels were stretched to 20. Column 6 belongs to both elements and
  // shows the later one; column 16 is right of both and stays black.
  EXPECT_EQ(lit.At(2, 19), 0x0000FFU);
  EXPECT_EQ(lit.At(6, 5), 0x00FF00U);
  EXPECT_EQ(lit.At(16, 5), 0U);
  lamp.Visible(false);
  EXPECT_EQ(window.Draw().At(6, 5), 0x0000FFU);
}

}  // namespace
}  // namespace platform
