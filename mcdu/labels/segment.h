// One field of a page: what its tag and its codes say.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct Segment {
  std::string selector;     // "[tl"; the title is "[tt"
  int line = 0;             // 0-9; 0 when the tag names none
  int32_t colour = 0;       // as shown at the present brightness; 0: the label keeps its own
  double sizeFactor = 1;    // of the large size
  bool innerFlush = false;  // an inner text ends where the right text begins
  bool hasColourCode = false;
  std::string text;  // as shown, text from outside in the form of PlainText
};

// Reads a field from its "[" up to the next one. The colours of the display must be set.
Segment ReadSegment(std::string_view markup);
std::vector<Segment> ReadSegments(std::string_view page);  // all fields of a page

// Sets the eight colours of the display for the page and the state of the screen.
void SetColours();
