/*
 * Checks chained replacements, a replacement that contains the search text, and that case counts
 * and an empty search text changes nothing.
 */
#include "mcdu/common/text/remove_str.h"

#include <gtest/gtest.h>

// In "aabb" the inner "ab" goes first, which brings the outer letters together as a new match.
TEST(RemoveStr, ReplacesUntilNothingIsLeft) {
  const struct {
    const char *text, *search, *replacement, *result;
  } cases[] = {
      {"aabb", "ab", "", ""},       {"DEP  NNR", "  ", " ", "DEP NNR"},
      {"a    b", "  ", " ", "a b"}, {"abcab", "AB", "x", "abcab"},
      {"abc", "", "x", "abc"},      {"a.b.c", ".", "..", "a..b..c"},
  };
  for (const auto& c : cases) EXPECT_EQ(RemoveStr(c.text, c.search, c.replacement), c.result) << c.text;
}
