// The sort of the database indexes.
#pragma once

#include <cstdint>
#include <string>

#include "mcdu/state/list.h"

// Sorts keys[first] to keys[last] by character codes and moves items along with them. Equal keys do not keep their
// order, but always come out in the same one.
void QuickSort(List<std::string>& keys, List<int32_t>& items, int first, int last);
