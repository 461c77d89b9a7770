#include "mcdu/common/sorting.h"

#include <utility>

#include "mcdu/common/text/numbers.h"

void QuickSort(List<std::string>& keys, List<int32_t>& items, int first, int last) {
  while (first < last) {
    int i = first, j = last;
    const std::string pivot = keys[Whole((first + last) / 2.0)];
    while (i <= j) {
      while (i < last && keys[i] < pivot) ++i;
      while (j > first && pivot < keys[j]) --j;
      if (i > j) break;
      std::swap(keys[i], keys[j]);
      std::swap(items[i], items[j]);
      ++i;
      --j;
    }
    // The longer part goes on in this loop, so that the calls stay few whatever the keys are.
    if (j - first < last - i) {
      QuickSort(keys, items, first, j);
      first = i;
    } else {
      QuickSort(keys, items, i, last);
      last = j;
    }
  }
}
