// For each page name what its line-select keys do, in the order of pages/table.cpp.
#pragma once

#include <span>
#include <string_view>

struct PageKeys {
  std::string_view name;
  bool (*press)(int key);  // 1-6 left, 7-12 right, from the top; false: "NOT ALLOWED"
};

// nullptr: the action of the last user-defined page counts, else the page is drawn again.
const PageKeys* FindKeys(std::string_view name);
std::span<const PageKeys> AllPageKeys();
