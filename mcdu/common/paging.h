// Lists that are shown a page at a time.
#pragma once

// The pages that a list fills; 0 for an empty one.
constexpr int PagesFor(int entries, int onPage) {
  return (entries + onPage - 1) / onPage;
}
