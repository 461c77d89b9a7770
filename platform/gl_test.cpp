/*
 * Draws characters through display lists into the windowless surface and checks the finished
 * frames by counting bright pixels in rectangles. The fixture opens the surface and compiles one
 * list for each code before a test, since lists need a current context. OpenGL counts y from the
 * bottom while a picture counts rows from the top: in a frame 200 high, a baseline at y 20 lies at
 * row 180.
 */
#include "platform/gl.h"

#include <GL/gl.h>
#include <gtest/gtest.h>

#include <string>

namespace platform {
namespace {

constexpr int kWidth = 300, kHeight = 200;

// A plane of one unit a pixel, its origin at the lower left corner.
class GlTest : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(gl::Open(kWidth, kHeight));
    glMatrixMode(GL_PROJECTION);
    glLoadIdentity();
    glOrtho(0, kWidth, 0, kHeight, -1, 1);
    glMatrixMode(GL_MODELVIEW);
    glLoadIdentity();
    glEnable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    for (int code = 8; code < 226; ++code) {
      // A code without a glyph leaves an empty list, so calling it later is harmless.
      glNewList(1000 + code, GL_COMPILE);
      gl::Glyph(static_cast<char>(code), true);
      glEndList();
    }
  }
  void TearDown() override { gl::Close(); }

  static void Write(const std::string& text, double x, double y, double size) {
    for (char code : text) {
      glPushMatrix();
      glTranslated(x, y, 0);
      glScaled(size, size, 1);
      // The cast undoes the sign of char: code 200 may be held as -56 and still finds list 1200.
      glCallList(1000 + static_cast<unsigned char>(code));
      glPopMatrix();
      x += size / 2;
    }
  }

  // Right and bottom are exclusive. The low byte of At is red, which is enough for white on black.
  static int Lit(const Picture& picture, int left, int right, int top, int bottom) {
    int count = 0;
    for (int y = top; y < bottom; ++y) {
      for (int x = left; x < right; ++x) count += (picture->At(x, y) & 0xFF) > 128;
    }
    return count;
  }
};

TEST_F(GlTest, CharactersStandInTheirColumns) {
  glColor3f(1, 1, 1);
  Write("E E", 100, 100, 40);
  Write("H H", 100, 20, 16);
  const Picture frame = gl::Swap();
  ASSERT_TRUE(frame);
  ASSERT_EQ(frame->Width(), kWidth);
  ASSERT_EQ(frame->Height(), kHeight);

  EXPECT_EQ(Lit(frame, 0, 100, 0, kHeight), 0);
  EXPECT_GT(Lit(frame, 100, 120, 60, 100), 40);
  EXPECT_EQ(Lit(frame, 120, 140, 60, 100), 0);
  EXPECT_GT(Lit(frame, 140, 160, 60, 100), 40);
  EXPECT_EQ(Lit(frame, 100, 160, 101, 160), 0) << "nothing below the baseline";
  EXPECT_GT(Lit(frame, 100, 108, 160, 181), 8);
  EXPECT_EQ(Lit(frame, 108, 116, 160, 181), 0);
  EXPECT_GT(Lit(frame, 116, 124, 160, 181), 8);
}

TEST_F(GlTest, HolesStayOpenAndOutlinesAreNotFilled) {
  glColor3f(1, 1, 1);
  Write("\x08", 0, 0, 200);  // the entry box: 80 to 120 pixels across is its inside
  EXPECT_GT(Lit(gl::Swap(), 8, 18, 100, 180), 500);
  EXPECT_EQ(Lit(gl::Swap(), 20, 80, 90, 188), 0);
}

TEST_F(GlTest, AnotherSizeKeepsTheListsAndCoversTheWholeSurface) {
  ASSERT_TRUE(gl::Open(2 * kWidth, 2 * kHeight));  // large enough for the coarser buffer
  glClear(GL_COLOR_BUFFER_BIT);
  glColor3f(1, 1, 1);
  // The projection from SetUp still spans 300 by 200 units, now over 600 by 400 pixels. So x 280
  // becomes column 560, the baseline lies at row 200 and the em is 80 pixels high.
  Write("E", 280, 100, 40);
  const Picture frame = gl::Swap();
  ASSERT_EQ(frame->Width(), 2 * kWidth);
  ASSERT_EQ(frame->Height(), 2 * kHeight);
  EXPECT_GT(Lit(frame, 560, 600, 120, 200), 160);
  EXPECT_EQ(Lit(frame, 0, 560, 0, 2 * kHeight), 0);
  EXPECT_EQ(Lit(gl::Swap(), 560, 600, 120, 200), Lit(frame, 560, 600, 120, 200)) << "the buffer keeps its content";
}

TEST(Gl, WithoutASurfaceNothingHappens) {
  gl::Close();
  EXPECT_FALSE(gl::Open(0, 10));
  EXPECT_FALSE(gl::Swap());
  // The answer depends on the font alone, so it is true even with no context.
  EXPECT_TRUE(gl::Glyph('A', true));
  EXPECT_FALSE(gl::Glyph('\x01', true));
}

}  // namespace
}  // namespace platform
