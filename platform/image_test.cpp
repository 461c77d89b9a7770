#include "platform/image.h"

#include <gmock/gmock.h>
#include <png.h>

#include <filesystem>

#include "platform/test_folder.h"
#include "platform/window.h"

namespace platform {
namespace {

TEST(Image, EdgesInsideAPixelCoverPartOfIt) {
  Image image(10, 10);
  image.Fill({2.5, 2, 4, 4}, 0x336699);
  EXPECT_EQ(image.At(3, 3), 0x336699U);
  EXPECT_EQ(image.At(1, 3) >> 24, 255U);
  EXPECT_NEAR(image.At(2, 3) >> 24, 128, 1);
  EXPECT_NEAR(image.At(2, 3) & 0xFF, 0x99, 1) << "a thin pixel keeps its colour";
}

TEST(Image, NothingChangesOutsideTheClipOrThePicture) {
  Image image(10, 10);
  image.Clip({2, 2, 5, 5});
  image.Fill({-1e6, -5, 2e6, 100}, 0xFFFFFF);
  image.Write("MMMM", "", 20, Point{-3, -3}, 0xFFFFFF);
  image.Line({{-50, 5}, {50, 5}}, 30, 0xFFFFFF);
  image.Draw(Image(30, 30), {-7, -7});
  int changed = 0;
  for (int y = 0; y < 10; ++y) {
    for (int x = 0; x < 10; ++x) changed += image.At(x, y) == 0xFFFFFF;
  }
  EXPECT_EQ(changed, 25);
}

TEST(Image, AFrameIsHollowAndRoundedCornersAreOpen) {
  Image image(40, 40);
  image.Outline({0, 0, 40, 40}, 3, 0xFFFFFF, 10);
  EXPECT_EQ(image.At(20, 1), 0xFFFFFFU);
  EXPECT_EQ(image.At(20, 20) >> 24, 255U);
  EXPECT_EQ(image.At(0, 0) >> 24, 255U);
}

TEST(Image, AShrunkPictureIsTheMeanOfItsPixels) {
  Image stripes(40, 40), small(10, 10);
  for (int x = 0; x < 40; x += 2) stripes.Fill({static_cast<double>(x), 0, 1, 40}, 0xFFFFFF);
  for (int x = 1; x < 40; x += 2) stripes.Fill({static_cast<double>(x), 0, 1, 40}, 0x000000);
  small.Draw(stripes, {0, 0, 40, 40}, {0, 0, 10, 10});
  EXPECT_NEAR(small.At(5, 5) & 0xFF, 128, 2);
  EXPECT_EQ(small.At(5, 5) >> 24, 0U);
}

TEST(Image, APngHoldsColoursAndTransparency) {
  const TestFolder folder;
  const std::string file = "image_test.png";
  Image image(4, 2);
  image.Fill({1, 0, 1, 1}, 0x80102030);
  ASSERT_TRUE(image.SavePng(file));
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  ASSERT_TRUE(png_image_begin_read_from_file(&png, file.c_str()));
  png.format = PNG_FORMAT_RGBA;
  std::vector<uint8_t> bytes(PNG_IMAGE_SIZE(png));
  ASSERT_TRUE(png_image_finish_read(&png, nullptr, bytes.data(), 0, nullptr));
  EXPECT_EQ(bytes.size(), 4U * 2 * 4);
  EXPECT_NEAR(bytes[4], 0x30, 2);
  EXPECT_NEAR(bytes[6], 0x10, 2);
  EXPECT_EQ(bytes[7], 0x7F);
  EXPECT_EQ(bytes[11], 0);
  EXPECT_FALSE(image.SavePng(file + "/no/such/folder.png"));
}

TEST(Font, EveryCharacterOfTheDisplayFontIsHalfAnEmWide) {
  const double em = 10 / 72.0 * 96 * TwipsPerPixel;
  EXPECT_NEAR(TextWidth("A  B", "", 10, false), 2 * em, 0.01);
  EXPECT_NEAR(TextWidth("{}^$*\xB0y\x08", "", 10, true), 4 * em, 0.01);
  EXPECT_EQ(TextWidth("A", "", 0, false), 0);
}

TEST(Font, AnAddedFaceIsRealAndAMissingOneSubstituted) {
  const TestFolder folder;
  const std::string file = "image_test.ttf";
  std::filesystem::copy_file(DISPLAY_FONT, file);
  EXPECT_EQ(RealFace("zereriz"), "substitute");
  ASSERT_TRUE(AddFont(file));
  std::filesystem::remove(file);  // the face stays while its file is replaced
  EXPECT_EQ(RealFace("Zereriz"), "Zereriz");
  EXPECT_GT(TextWidth("A", "zereriz", 10, false), 0);
  RemoveFont(file);
  EXPECT_EQ(RealFace("zereriz"), "substitute");
  EXPECT_FALSE(AddFont(file));
}

}  // namespace
}  // namespace platform
