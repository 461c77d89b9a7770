// The table of pages: for each page name its builder. keys/table.cpp has their line-select keys, in the same order.
// Names are compared exactly.
#pragma once

#include <span>
#include <string_view>

struct Page {
  std::string_view name;
  void (*build)();  // writes screen.PageText
};

const Page* FindPage(std::string_view name);  // nullptr: a user-defined page may have the name
std::span<const Page> AllPages();
