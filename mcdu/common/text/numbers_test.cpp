/*
 * Fixes the number rules by examples: conversion to whole numbers and its limits, reading the
 * start of a text, judging a whole text, shortest texts and patterns.
 */
#include "mcdu/common/text/numbers.h"

#include <gtest/gtest.h>

#include <cstdint>

namespace {

TEST(Numbers, HalvesBecomeEvenAndWhatDoesNotFitChangesNothing) {
  int16_t value = 7;
  EXPECT_TRUE(Assign(value, 2.5));
  EXPECT_EQ(value, 2);
  EXPECT_TRUE(Assign(value, 3.5));
  EXPECT_EQ(value, 4);
  EXPECT_TRUE(Assign(value, 32767.4));
  EXPECT_EQ(value, 32767);
  // This half lies between -32769 and -32768 and goes to the even one, which is just the lowest
  // int16_t.
  EXPECT_TRUE(Assign(value, -32768.5));
  EXPECT_EQ(value, -32768);
  value = 7;
  // 32767.5 rounds to 32768, one too many, whereas 32767.4 above still fits.
  for (const double unfit : {32767.5, -32769.0, 1e300, double{NAN}, double{INFINITY}}) {
    EXPECT_FALSE(Assign(value, unfit)) << unfit;
    EXPECT_EQ(value, 7);
  }
  float single = 7;
  EXPECT_FALSE(Assign(single, 1e300));
  EXPECT_EQ(single, 7);
  EXPECT_EQ(Whole<int32_t>(2147483647.0), 2147483647);
  EXPECT_EQ(Whole<int32_t>(2147483648.0), 0);
}

TEST(Numbers, TheNumberAtTheStartOfATextCounts) {
  // Blanks are skipped even inside a number, so " - 1 2.5" is -12.5. "INF" and "NAN" give 0
  // because a number has to begin with a digit, "1E999" because it overflows, and "0x10" because
  // reading stops at the x.
  const std::pair<const char*, double> cases[] = {
      {"12.5KT", 12.5}, {" - 1 2.5", -12.5}, {"+7", 7},      {".78", .78},   {"-.5/3", -.5}, {"250/FL100", 250},
      {"", 0},          {"ABC", 0},          {"-", 0},       {".", 0},       {"+-5", 0},     {"1,5", 1},
      {"INF", 0},       {"NAN", 0},          {"-INFANT", 0}, {"1.5E2", 150}, {"5E", 5},      {"1E999", 0},
      {"&H1f", 31},     {"&o17", 15},        {"&", 0},       {"090", 90},    {"1.2.3", 1.2}, {"0x10", 0},
  };
  for (const auto& [text, value] : cases) EXPECT_EQ(Val(text), value) << text;
}

TEST(Numbers, AWholeTextIsANumberOrNot) {
  for (const char* text : {"1", " -12.5 ", "+.5", "5."}) EXPECT_TRUE(IsNumber(text)) << text;
  for (const char* text : {"", " ", ".", "-", "1.2.3", "12A", "1 2", "5-", "1E5"}) EXPECT_FALSE(IsNumber(text)) << text;
}

TEST(Numbers, ShortestTexts) {
  EXPECT_EQ(NumText(250), "250");
  EXPECT_EQ(NumText(-3.0), "-3");
  EXPECT_EQ(NumText(0.5), ".5");
  EXPECT_EQ(NumText(-0.5), "-.5");
  EXPECT_EQ(NumText(-0.0), "0");
  EXPECT_EQ(NumText(0.1 + 0.2), ".3");
  EXPECT_EQ(NumText(0.1f), ".1");
  EXPECT_EQ(NumText(110.35f), "110.35");
  // The float nearest to 123456789 is 123456792, and whole floats are shown with all their digits.
  EXPECT_EQ(NumText(123456789.0f), "123456792");
  EXPECT_EQ(NumText(1e20), "100000000000000000000");
  EXPECT_EQ(NumText(NAN), "");
  EXPECT_EQ(SignedText(140), " 140");
  EXPECT_EQ(SignedText(-140), "-140");
}

TEST(Numbers, Patterns) {
  struct Case {
    Number value;
    const char *pattern, *text;
  };
  // 1.005 is stored slightly below its decimal value and still has to round up; 109.95f counts as
  // 109.95 and carries into 110.0. -0.04 loses its sign because nothing but zeros is left of it.
  const Case cases[] = {
      {7, "000", "007"},
      {7, " 000", " 007"},
      {2.5, "0", "3"},
      {9.5, "0", "10"},
      {12.5, "000.0", "012.5"},
      {1234.5, "0.0", "1234.5"},
      {0, "   #", "   "},
      {7, "#0", "7"},
      {-5, "000", "-005"},
      {1.005, "0.00", "1.01"},
      {109.95f, "000.0", "110.0"},
      {.78, ".00", ".78"},
      {1.5, ".00", "1.50"},
      {-0.04, "0.0", "0.0"},
      {12, "00.00", "12.00"},
      {0.5, "0.0#", "0.5"},
      {1e15, "0", "1000000000000000"},
  };
  for (const Case& c : cases) EXPECT_EQ(Format(c.value, c.pattern), c.text) << c.pattern;
}

}  // namespace
