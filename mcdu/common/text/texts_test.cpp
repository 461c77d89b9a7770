#include "mcdu/common/text/texts.h"

#include <gtest/gtest.h>

#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/stored.h"

namespace {

constexpr char kBoxes[] = "\b\b\b \b\b.\b";

TEST(Texts, NumbersKeepTheWidthOfTheirPattern) {
  EXPECT_EQ(FormatNum(12.5, "000.0"), "012.5");
  EXPECT_EQ(FormatNum(7, "    0"), "    7");
  EXPECT_EQ(FormatNum(0, "   #"), "    ");
  EXPECT_EQ(FormatNum(1234.5, "0.0"), "4.5");
  EXPECT_EQ(FormatNum(-5, "000"), "005");
  EXPECT_EQ(FormatNum(NAN, "000"), "   ");
}

TEST(Texts, AltitudesAboveTheTransitionAltitudeAreFlightLevels) {
  aircraftType.MaxCrzAlt = 45000;
  SetData.TransAlt = -18000;
  EXPECT_EQ(AltText(0), "-----");
  EXPECT_EQ(AltText(1500.5), "1500");
  EXPECT_EQ(AltText(-200), "-200");
  EXPECT_EQ(AltText(18000), "18000");
  EXPECT_EQ(AltText(18001), "FL180");
  EXPECT_EQ(AltText(34955), "FL350");
  EXPECT_EQ(AltText(34954), "FL349");
  EXPECT_EQ(AltText(60000), "FL450");
  SetData.TransAlt = 3000;
  EXPECT_EQ(AltText(5000), "FL50");
  SetData.TransAlt = 0;
}

TEST(Texts, Positions) {
  EXPECT_EQ(LatText(45 + 30.5 / 60),
            "45\xB0"
            "30.5N");
  EXPECT_EQ(LatTextPlain(-45.5), "S45 30.0");
  EXPECT_EQ(LatText(10.1),
            "10\xB0"
            "05.9N");
  EXPECT_EQ(LatText(45 + 59.99 / 60),
            "45\xB0"
            "59.9N");
  EXPECT_EQ(LonText(8 + 45.2 / 60),
            "008\xB0"
            "45.2E");
  EXPECT_EQ(LonTextPlain(-(8 + 45.0 / 60 + 9.0 / 3600)), "W008 45.2");
  EXPECT_EQ(LonText(8 + 45.0 / 60 + 58.0 / 3600),
            "008\xB0"
            "45.9E");
  EXPECT_EQ(LonText(-99),
            "099\xB0"
            "00.0W");
  for (const std::string& text : {LatText(-99), LatTextPlain(-99), LonText(-999), LonTextPlain(-999)}) {
    EXPECT_EQ(text, kBoxes);
  }
  EXPECT_EQ(LatToStr(-0.5), "S0* 30.00'");
  EXPECT_EQ(LatToStr(45.99999), "N45* 60.00'");
  EXPECT_EQ(LonToStr(8.75), "E8* 45.00'");
}

TEST(Texts, Times) {
  EXPECT_EQ(ZuluTime(45296), "1234.9z");
  EXPECT_EQ(ZuluTime(0), "0000.0z");
  EXPECT_EQ(ZuluTime(86400), "2400.0z");
  EXPECT_EQ(ZuluTime(86401), "0000.0z");
  EXPECT_EQ(ZuluTime(-60), "2359.0z");
  EXPECT_EQ(DateSeconds({1970, 1, 2}), 86400);
  EXPECT_EQ(DateSeconds({2024, 2, 29}, 3661.9), 1709168461);
}

TEST(Texts, PositionsAsTheyAreTyped) {
  EXPECT_DOUBLE_EQ(ParseLat("N45").value(), 45);
  EXPECT_DOUBLE_EQ(ParseLat("S4530").value(), -45.5);
  EXPECT_DOUBLE_EQ(ParseLat("N45 30.5").value(), 45 + 30.5 / 60);
  EXPECT_DOUBLE_EQ(ParseLat("s45").value(), 45);
  EXPECT_DOUBLE_EQ(ParseLon("E008 45.2").value(), 8 + 45.2 / 60);
  EXPECT_DOUBLE_EQ(ParseLon("W17959").value(), -(179 + 59.0 / 60));
  for (const char* text : {"", "N", "N4", "N453", "N453055", "N-453"}) EXPECT_FALSE(ParseLat(text)) << text;
}

TEST(Texts, IdentFields) {
  EXPECT_TRUE(IdentSet(Text<4>("EDDF")));
  EXPECT_FALSE(IdentSet(Text<4>("NONE")));
  EXPECT_FALSE(IdentSet(Text<4>("----")));
  EXPECT_FALSE(IdentSet(Text<4>("\b\b\b\b")));
  EXPECT_FALSE(IdentSet(Text<4>()));
}

TEST(Texts, LocalizersHaveAnOddTenthsDigit) {
  for (const float freq : {109.9f, 110.35f, 108.1f}) EXPECT_TRUE(IsIlsFreq(freq)) << freq;
  for (const float freq : {110.0f, 108.05f, 113.1f, 112.1f, 108.0f}) EXPECT_FALSE(IsIlsFreq(freq)) << freq;
}

}  // namespace
