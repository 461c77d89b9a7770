#include "mcdu/common/sorting.h"

#include <gmock/gmock.h>

namespace {

TEST(Sorting, ItemsFollowTheirKeys) {
  List<std::string> keys;
  List<int32_t> items;
  for (const char* key : {"WIL  ", "DKB  ", "TANGO", "DKB  ", "ab   ", "RID  "}) {
    keys.Add(key);
    items.Add(keys.Last());
  }
  const List<std::string> unsorted = keys;
  QuickSort(keys, items, 1, keys.Last());
  EXPECT_TRUE(std::is_sorted(keys.begin(), keys.end()));
  EXPECT_EQ(items[0], 0);
  for (int i = 1; i <= keys.Last(); ++i) EXPECT_EQ(keys[i], unsorted[items[i]]);
}

// The lookups take the first of equal idents, so their order must never change from one start to the next.
TEST(Sorting, EqualKeysChangePlaces) {
  List<std::string> keys;
  List<int32_t> items;
  for (int i = 1; i <= 2; ++i) {
    keys.Add("DKB");
    items.Add(i);
  }
  QuickSort(keys, items, 1, 2);
  EXPECT_EQ(items[1], 2);
  EXPECT_EQ(items[2], 1);
}

}  // namespace
