/*
 * Runs the field functions through one table of text, field number and expected field, and checks
 * the cleaners with single examples.
 */
#include "mcdu/common/text/fields.h"

#include <gtest/gtest.h>

namespace {

TEST(Fields, AreSplitAtTheirSeparator) {
  struct Case {
    std::string (*extract)(std::string_view, int);
    const char* text;
    int n;
    const char* field;
  };
  // The rows include numbers below 1, numbers past the end and empty fields. In "KJFK 22R  ILS"
  // the two blanks enclose an empty third word, so ILS is the fourth.
  const Case cases[] = {
      {ExtractSlash, "A/B", 2, "B"},        {ExtractSlash, "A/B", 3, ""},    {ExtractSlash, "A/B", 10, ""},
      {ExtractSlash, "A//C", 2, ""},        {ExtractSlash, "A//C", 3, "C"},  {ExtractSlash, "ABC", 0, "ABC"},
      {ExtractSlash, " A /B ", 1, " A "},   {ExtractSlash, "", 1, ""},       {PadText, "KJFK 22R  ILS", 3, ""},
      {PadText, "KJFK 22R  ILS", 4, "ILS"}, {PadText, "A B", 3, ""},         {GetField, "LOADFILE=x.txt", 2, "x.txt"},
      {GetField, "LOADFILE=x.txt", 5, ""},  {ExtractComma, "A,B,C", 2, "B"}, {ExtractComma, "A,B,C", -1, "A"},
      {ExtractComma, "A,B,C", 4, ""},       {ExtractColon, "A:B:C", 2, "B"}, {ExtractColon, "A:B:C", 5, "C"},
      {ExtractColon, "ABC", 3, "ABC"},
  };
  for (const Case& c : cases) EXPECT_EQ(c.extract(c.text, c.n), c.field) << c.text << " " << c.n;
}

TEST(Fields, Cleaners) {
  // The blank makes NoSpace drop the point as well; the next text has no blank and keeps it.
  EXPECT_EQ(NoSpace("N45 30.5"), "N45305");
  EXPECT_EQ(NoSpace("N4530.5"), "N4530.5");
  EXPECT_EQ(SingleSpaces("A  B"), "A B ");
  EXPECT_EQ(SingleSpaces(""), " ");
  EXPECT_EQ(SingleSpaces("   "), " ");
  EXPECT_EQ(DotsToSpaces("N.5"), "N 5 ");
  EXPECT_EQ(TextBeforeDigit("ABC12"), "ABC");
  EXPECT_EQ(TextBeforeDigit("ABC"), "");
}

}  // namespace
