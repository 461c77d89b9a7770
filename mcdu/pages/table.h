// The one table of pages: for each page name its builder and what its line-select keys do. Names are compared exactly.
#pragma once

#include <span>
#include <string_view>

struct Page {
  std::string_view name;
  void (*build)();  // writes pages.PageText; nullptr: a user-defined page may have the name
  // 1-6 left, 7-12 right, from the top; false: "NOT ALLOWED". nullptr: the action of the last user-defined page, else
  // the page is drawn again.
  bool (*keys)(int key);
};

const Page* FindPage(std::string_view name);  // nullptr: no page of the program
std::span<const Page> AllPages();
