/*
 * Checks the conversions and the case functions on the full range of bytes, on names in several
 * scripts and on malformed UTF-8. Most checks are round trips, which fail if either direction
 * changes a byte.
 */
#include "platform/text.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

std::string AllBytes() {
  std::string bytes;
  for (int code = 0; code < 256; code++) bytes += static_cast<char>(code);
  return bytes;
}

TEST(Text, EveryByteSurvivesTheWayThroughUnicode) {
  std::string back;
  ASSERT_TRUE(FromUtf8(ToUtf8(AllBytes()), back));
  EXPECT_EQ(back, AllBytes());
}

TEST(Text, CaseCoversTheLettersOfTheCodePageOnly) {
  // 0x9A and 0xFF change by steps other than 0x20, while 0xF7, 0xDF and "{" lie just beside
  // letters and must stay.
  EXPECT_EQ(Upper("a\xE4\xF7\x9A\xFF\xDF{"), "A\xC4\xF7\x8A\x9F\xDF{");
  EXPECT_EQ(Lower("A\xC4\xD7\x8A\x9F\xDF["), "a\xE4\xD7\x9A\xFF\xDF[");
  EXPECT_EQ(Upper(Lower(AllBytes())), Upper(AllBytes()));
  EXPECT_TRUE(Same("\xC9T\xC9", "\xE9t\xE9"));
  EXPECT_FALSE(Same("ab", "abc"));
}

TEST(Text, ANameKeepsCharactersOfAnyLanguage) {
  for (const char* utf8 :
       {"\u00FCb\u00E9r \u0141\u00F3d\u017A \u5317\u4EAC", "\U0001F6EB", "kr\u00ED\u017E", "\u0142\x0E\u0142"}) {
    // The last name has a real 0x0E right before a marked character, giving 0E 0E C5 82 there. The
    // first 0E must not be read as a mark.
    const std::string name = NameFromUtf8(utf8);
    EXPECT_EQ(ToUtf8(name), utf8);
    // This holds because the code page letters in these names are lower case; the capital U+0141
    // is foreign and keeps its case.
    EXPECT_EQ(ToUtf8(Lower(Upper(name))), utf8);
  }
  EXPECT_EQ(Legible(Upper(NameFromUtf8("\u00FC \u0142 \u5317"))), "\xDC ? ?");
  EXPECT_EQ(NameFromUtf8("M\xFCller"), "M\xFCller");
}

TEST(Text, WhatTheCodePageCannotHoldIsRefusedAndLeavesTheTextAlone) {
  const char* const cases[] = {
      "\u0141\u00F3d\u017A",  // a letter of another code page
      "\xF0\x9F\x98\x80",     // beyond two bytes of Unicode
      "\xC2\x80",             // control code whose byte stands for the euro sign
      "\xE4",                 // cut short
      "\xC3(",                // wrong second byte
      "\xC0\xAF",             // "/" in an overlong form
  };
  for (const char* utf8 : cases) {
    std::string text = "kept";
    EXPECT_FALSE(FromUtf8(utf8, text)) << utf8;
    EXPECT_EQ(text, "kept");
  }
}

}  // namespace
}  // namespace platform
