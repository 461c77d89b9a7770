// The one table of pages: for each page name its builder and what its line-select keys do. Names are compared exactly.
#pragma once

#include <span>
#include <string_view>

// Which link of the key dispatch serves a page. The links differ in what a key does that the page does not act on.
enum class KeyLink {
  none,    // no keys of its own: the action of the last user-defined page, else the page is drawn again
  first,   // "NOT ALLOWED"
  second,  // nothing
  third,   // nothing
};

struct Page {
  std::string_view name;
  void (*build)();        // writes pages.PageText; nullptr: a user-defined page may have the name
  KeyLink link;           // of the keys
  bool (*keys)(int key);  // 1-6 left, 7-12 right, from the top; false: the page does not act on the key
};

const Page* FindPage(std::string_view name);  // nullptr: no page of the program
std::span<const Page> AllPages();
