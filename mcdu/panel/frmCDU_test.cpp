/*
 * Checks the main window by pressing its keys by name, sending it mouse events and changing its
 * size, then reading the result from the window, its drawn picture or the unit's state. The first
 * test works on PanelPlan alone; the others share PanelTest and the window that its fixture has
 * made. They write global state such as settings, side, screen and SetData directly, so a new
 * keypad, case or font reaches the panel only after Form_Resize. The last test compares whole
 * pictures with stored ones by the mean colours of small tiles, because exact pixels depend on the
 * font library.
 */
#include "mcdu/panel/frmCDU.h"

#include <gmock/gmock.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>

#include "mcdu/labels/dimming.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/state.h"
#include "mcdu/panel/panel_fixture.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/loop.h"
#include "tests/sample_pages.h"

namespace {

using platform::Button;
using platform::Image;
using platform::Rect;
using platform::TwipsPerPixel;
using testing::DoubleNear;

class PanelTest : public testing::Test, protected PanelFixture {
 protected:
  // Both references are bound while the test object is built. That works because the base class
  // PanelFixture is constructed before these members, so main and labels.MainFields must be set by
  // then.
  platform::Window& window = main->window;
  ScreenFields& fields = *labels.MainFields;

  // Width and height are set one after the other, so the window passes through a size with the new
  // width and the old height.
  void Resize(double width, double height) {  // pixels
    window.InnerWidth(width * TwipsPerPixel);
    window.InnerHeight(height * TwipsPerPixel);
  }
};

// The comparisons are strict: rectangles that merely share an edge do not overlap. A rectangle of
// width 0 that lies strictly inside another one does count.
bool Overlap(const Rect& a, const Rect& b) {
  return a.left < b.left + b.width && b.left < a.left + a.width && a.top < b.top + b.height && b.top < a.top + a.height;
}

TEST(PanelPlanTest, KeysStandApartInsideTheWindowAtEverySize) {
  // 37 widths, 3 proportions and 2 keypads give 222 plans. 1.523 is about 568 / 373, the
  // proportion that the resizing test below uses.
  for (double width = 300; width <= 1200; width += 25) {
    for (double height : {1.2 * width, 1.523 * width, 2 * width}) {
      for (bool alternative : {false, true}) {
        SCOPED_TRACE(testing::Message() << width << " x " << height << (alternative ? " alternative" : ""));
        const PanelPlan layout(width, height, alternative);
        std::vector<Rect> places{layout.annunciators, layout.screen, layout.failLamp, layout.fmgcLamp, layout.menuLamp};
        // A key without width has no face in this plan. It has to stay out of the list, since
        // Overlap would report it if it lay inside another place.
        for (const PanelKey& key : layout.keys)
          if (key.face.width > 0) places.push_back(key.face);
        for (size_t i = 0; i < places.size(); ++i) {
          const Rect& place = places[i];
          ASSERT_TRUE(place.left >= 0 && place.top >= 0 && place.left + place.width <= width &&
                      place.top + place.height <= height);
          // Comparing with the earlier places only still meets each pair once, and keeps a place
          // from being compared with itself.
          for (size_t other = 0; other < i; ++other) ASSERT_FALSE(Overlap(place, places[other])) << i << " " << other;
        }
      }
    }
  }
}

TEST_F(PanelTest, AKeyIsPressedWhereItIsDrawnAndShowsAtOnce) {
  for (const char* key : {"D", "K", "B", "1", "0", "-", "+", "/", "."}) EXPECT_TRUE(main->Press(key)) << key;
  EXPECT_EQ(ShownScratchpad(), "DKB10-+/.");
  EXPECT_TRUE(main->Press("CLR"));
  EXPECT_EQ(ShownScratchpad(), "DKB10-+/");
  EXPECT_FALSE(main->Press("HOLD"));
  EXPECT_FALSE(main->Press("NEXT")) << "only on the alternative keypad";

  // The keypad is chosen when the panel is laid out, so the setting alone changes no key. After
  // Form_Resize NEXT exists and + does not.
  settings.ThalesKeyboardOn = true;
  Form_Resize();
  side.ScratchText = "A";
  for (const char* key : {"SP", "B"}) EXPECT_TRUE(main->Press(key)) << key;
  EXPECT_TRUE(main->Press("NEXT"));
  EXPECT_FALSE(main->Press("+"));
}

TEST_F(PanelTest, TheScratchpadShowsAnAmberMessageWithoutItsCode) {
  Display("[clr]");
  // The picture with an empty screen is the baseline: only pixels that differ from it belong to
  // the message.
  const Image empty = window.Draw();
  side.ScratchText = "&amX";
  ShowScratchpad();
  const Image shown = window.Draw();
  int amber = 0, widest = 0;
  for (int y = 0; y < shown.Height(); ++y) {
    for (int x = 0; x < shown.Width(); ++x) {
      if (shown.At(x, y) == empty.At(x, y)) continue;
      // The rightmost changed column. If the code &am were drawn as text, four characters would
      // reach further right than the one that is allowed.
      widest = std::max(widest, x);
      amber += (shown.At(x, y) & 0xFF) > 0x80;
    }
  }
  EXPECT_GT(amber, 10);
  EXPECT_LT(widest, 60) << "one character at the left of the screen";
  EXPECT_EQ(ShownScratchpad(), "&amX") << "the other outputs need the code";
}

TEST_F(PanelTest, LampsAndLabelsFollowTheUnit) {
  for (Lamp lamp : {Lamp::imgEXEC, Lamp::imgMCDUMENU, Lamp::imgfail, Lamp::CalcIng}) {
    EXPECT_FALSE(main->Lit(lamp));
    // Taken anew for each lamp, because the lamps before it stay lit. The difference below is then
    // due to this lamp alone.
    const Image dark = window.Draw();
    ShowLamp(lamp, true);
    EXPECT_TRUE(main->Lit(lamp));
    EXPECT_NE(0, std::memcmp(dark.Pixels(), window.Draw().Pixels(), 4 * dark.Width() * dark.Height()));
  }
}

// The texts keep the size and the place that they have in a fresh window of the same size.
TEST_F(PanelTest, ResizingLeavesNoTrace) {
  kLegsPage.Show();
  const Image before = window.Draw();
  // Goes through small, large and zero sizes and must end with 373, which gives 373 x 568, the
  // size of the picture taken before. Any other last size would fail the comparison of the
  // dimensions.
  for (double width : {300, 1200, 0, 731, 373}) Resize(width, width * 568 / 373);
  const Image after = window.Draw();
  ASSERT_EQ(before.Width(), after.Width());
  ASSERT_EQ(before.Height(), after.Height());
  EXPECT_EQ(0, std::memcmp(before.Pixels(), after.Pixels(), 4 * before.Width() * before.Height()));
}

TEST_F(PanelTest, TheScreenTextsFitAtEverySize) {
  kPerfPage.Show();
  for (double width : {300, 373, 640, 1200}) {
    for (double height : {1.2 * width, 1.523 * width, 2.5 * width}) {
      SCOPED_TRACE(testing::Message() << width << " x " << height);
      Resize(width, height);
      const ScreenField& label = fields.tl[1];
      // A full line of 24 wide letters is the hardest case for the width of a label.
      const std::string line(24, 'W');
      EXPECT_LE(platform::TextWidth(line, label->Face(), label->Size(), label->Bold()), label->Width() + 1);
      // Only an upper bound, as a narrow window can call for smaller text than its height would
      // allow. An inner height of 17600 twips, for example, allows 13 * 17600 / 8800 = 26 points.
      EXPECT_LE(label->Size(), 13 * window.InnerHeight() / 8800 + 0.1) << "13 points in a window of 8800 twips";
      // The right column ends where the left one's line ends, and the rows are evenly spaced to the pixel.
      for (int row = 2; row <= 6; ++row) {
        EXPECT_EQ(fields.tr[row].HomeTop, fields.tl[row].HomeTop);
        EXPECT_THAT(fields.tl[row].HomeTop - fields.tl[row - 1].HomeTop,
                    DoubleNear(fields.tl[2].HomeTop - fields.tl[1].HomeTop, TwipsPerPixel));
      }
    }
  }
}

TEST_F(PanelTest, TheFrameComesAndGoesAroundTheSamePanel) {
  const double width = window.Width(), height = window.Height(), inner = window.InnerHeight();
  EXPECT_THAT((std::vector{width, height}), testing::ElementsAre(5715, 8970));
  ToggleTitleBar();
  EXPECT_FALSE(settings.TitleBarOn);
  // The outer size may change with the frame, but the panel inside must not.
  EXPECT_EQ(window.InnerHeight(), inner);
  ToggleTitleBar();
  EXPECT_TRUE(settings.TitleBarOn);
  EXPECT_EQ(window.Width(), width);
  EXPECT_EQ(window.Height(), height);
}

TEST_F(PanelTest, ResetBringsTheUsualWindowBack) {
  Resize(1000, 1000);
  window.WindowState(platform::State::maximised);
  SetData.Brightness = 0.4;
  ResetPanelWindow();
  EXPECT_EQ(window.WindowState(), platform::State::normal);
  EXPECT_EQ(window.Width(), 5715);
  EXPECT_EQ(window.Height(), 8970);
  EXPECT_EQ(SetData.Brightness, 1);
  EXPECT_TRUE(settings.FontBold);
  EXPECT_TRUE(window.Visible());
}

TEST_F(PanelTest, TheRightButtonDragsTheWindow) {
  window.Left(1000);
  window.Top(500);
  const double x = 30, y = 2000;  // twips; beside the keys
  // The left button comes first and must leave the window at 1000, 500, so that the right one
  // starts from the same place. It then follows the mouse: 1000 + 300 = 1300 and 500 - 150 = 350.
  for (Button button : {Button::left, Button::right}) {
    window.MouseDown(button, x, y);
    window.MouseMove(x + 300, y - 150);
    window.MouseUp(button, x, y);
    EXPECT_EQ(window.Left(), button == Button::right ? 1300 : 1000);
    EXPECT_EQ(window.Top(), button == Button::right ? 350 : 500);
  }
  window.MouseMove(x + 600, y);
  EXPECT_EQ(window.Left(), 1300) << "the button is up";
}

TEST_F(PanelTest, ADoubleClickOnThePanelMinimisesIt) {
  // A double click arrives as two full clicks, the first with the count 1 and the second with 2.
  for (int clicks : {1, 2}) {
    window.MouseDown(Button::left, 30, 2000);
    window.MouseUp(Button::left, 30, 2000, clicks);
  }
  EXPECT_EQ(window.WindowState(), platform::State::minimised);
}

TEST_F(PanelTest, AMovedMouseBringsThePointerBack) {
  screen.PointerHidden = true;
  window.Shape(platform::Pointer::blank);
  window.MouseMove(30, 2000);
  EXPECT_FALSE(screen.PointerHidden);
  EXPECT_EQ(window.Shape(), platform::Pointer::arrow);
  screen.PointerHidden = true;
  // The same point as before, so the mouse has not moved and the pointer must stay hidden. Events
  // without movement would otherwise bring it back at once.
  window.MouseMove(30, 2000);
  EXPECT_TRUE(screen.PointerHidden) << "it rests";
}

TEST_F(PanelTest, ABrightnessKeyStepsWhileItIsHeldAndKeepsThePage) {
  side.CurrentPage = "MENU";
  // Keeps the event loop running for the given time, so that the brightness timer can fire. Ticks
  // counts nanoseconds.
  auto rest = [](double seconds) {
    const int64_t end = platform::Ticks() + static_cast<int64_t>(seconds * 1e9);
    platform::Run([end] { return platform::Ticks() >= end; });
  };
  main->Press("DIM");
  rest(1);
  EXPECT_THAT(SetData.Brightness, DoubleNear(0.95, 1e-9)) << "a short press is one step";
  main->Press("BRT");
  rest(1);
  EXPECT_THAT(SetData.Brightness, DoubleNear(1, 1e-9));
  // Already at full brightness: a further step must stop at 1 instead of reaching 1.05.
  main->Press("BRT");
  rest(1);
  EXPECT_THAT(SetData.Brightness, DoubleNear(1, 1e-9));
  EXPECT_EQ(side.CurrentPage, "MENU");
}

TEST_F(PanelTest, ColoursAreDimmedUnlessACockpitUnitDimsForItself) {
  SetData.Brightness = 0.5;
  // 255 * 0.5 = 127.5 becomes 128, while 255 * 0.3 = 76.5 below becomes 76, 0x4C: halves go to the
  // even neighbour.
  EXPECT_EQ(setBrite(0xFFFFFF), 0x808080);
  SetData.Brightness = 0.25;
  settings.ElanPort = 1;
  EXPECT_EQ(setBrite(0x3399FF), 0x3399FF);
  EXPECT_EQ(SetData.Brightness, 0.25);
  settings.ElanPort = 0;
  // Each colour byte is scaled by 0.3, not 0.25: 0x33 is 51 and gives 15.3, so 0x0F; 0x99 is 153
  // and gives 45.9, so 0x2E. setBrite also writes the raised value back, which the next line
  // checks.
  EXPECT_EQ(setBrite(0x3399FF), 0x0F2E4C) << "0.3 is the darkest that is shown";
  EXPECT_EQ(SetData.Brightness, 0.3);
  screen.DarkScreen = true;
  EXPECT_EQ(setBrite(0xFFFFFF), 1);
}

// ---- How it looks

Image ReadPng(const std::string& path) {
  png_image header{};
  header.version = PNG_IMAGE_VERSION;
  // A picture that cannot be opened becomes one pixel. Its size differs from the window's, so the
  // comparison fails with 255 and the new picture is still saved.
  if (!png_image_begin_read_from_file(&header, path.c_str())) return Image(1, 1);
  header.format = PNG_FORMAT_BGRA;
  Image image(static_cast<int>(header.width), static_cast<int>(header.height));
  png_image_finish_read(&header, nullptr, image.Pixels(), 0, nullptr);
  return image;
}

// The largest difference between the mean colours of the tiles of two pictures, 0 to 255. A letter that is missing or
// stands elsewhere is seen; another version of the font library, which smooths its edges differently, is not.
double LargestDifference(const Image& a, const Image& b) {
  constexpr int kTile = 12;  // pixels
  if (a.Width() != b.Width() || a.Height() != b.Height()) return 255;
  double largest = 0;
  for (int top = 0; top < a.Height(); top += kTile) {
    for (int left = 0; left < a.Width(); left += kTile) {
      // The three colour bytes of a pixel; the highest byte is ignored.
      for (int shift : {0, 8, 16}) {
        // The differences are summed with their signs, so a letter edge that is smoothed
        // differently largely cancels out within its tile. Of the 144 pixels, seven that differ by
        // 255 give 1785 / 144 = 12.4, just above kNoticeable; six give 10.6 and pass.
        double sum = 0;
        for (int y = top; y < top + kTile; ++y)
          for (int x = left; x < left + kTile; ++x)
            sum += static_cast<int>(a.At(x, y) >> shift & 0xFF) - static_cast<int>(b.At(x, y) >> shift & 0xFF);
        largest = std::max(largest, std::abs(sum) / (kTile * kTile));
      }
    }
  }
  return largest;
}

// The pictures beside this file were looked at and found good. After a wanted change of the looks, look at the new ones
// in the folder that the test names, and copy them over.
void ExpectLooksLike(const Image& image, const std::string& name) {
  // Found through the path that the compiler saw, so the source folder must still be there when
  // the test runs.
  const std::string reference = std::filesystem::path(__FILE__).parent_path() / "reference" / name;
  constexpr double kNoticeable = 12;
  if (LargestDifference(image, ReadPng(reference)) <= kNoticeable) return;
  const std::string seen = testing::TempDir() + name;
  image.SavePng("Z:" + seen);
  ADD_FAILURE() << seen << " differs from " << reference;
}

TEST_F(PanelTest, ThePanelLooksAsItShould) {
  settings.FontBold = settings.CaseGrey = true;
  Form_Resize();
  kLegsPage.Show();
  ExpectLooksLike(window.Draw(), "legs_labels_grey.png");

  ShowLamp(Lamp::imgEXEC, true);
  ShowLamp(Lamp::imgMCDUMENU, true);
  settings.CaseGrey = false;
  settings.ThalesKeyboardOn = true;
  CduData.ZeroFuelWeight = 130000;  // the speeds of the page are known
  Form_Resize();
  PlaceGL(0);
  // Without OpenGL only the second picture is skipped; the first has been compared by now.
  if (!links.dcOpenGL->Content()) GTEST_SKIP() << "no OpenGL on this computer";
  kPerfPage.Show();
  ExpectLooksLike(window.Draw(), "perf_opengl_brown.png");
}

}  // namespace
