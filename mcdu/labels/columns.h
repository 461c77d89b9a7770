// Where the texts of a page stand in their rows. Pages are written for 24 columns and line their texts up by blanks, so
// the labels and the screen model both keep to the columns given here.
#pragma once

#include <string>
#include <vector>

#include "mcdu/labels/screen_fields.h"

constexpr int kScreenColumns = 24;

struct RowText {
  enum class Place { left, centre, inner, right };

  const ScreenField* label;
  Place place;
  std::string text;  // the label's
  int column = 1;    // of its first character, blank or not
};
using Row = std::vector<RowText>;  // in the order of writing: the left text first, the right one last

// The texts of the small and of the large row of line 1-6, not yet arranged.
Row SmallRow(const ScreenFields& fields, int line);
Row LargeRow(const ScreenFields& fields, int line);

// Gives each text its column in a row of this width, by the page on display. A text in the middle that would run into
// the right one, or off the screen, moves to the left as far as the texts before it leave room.
void Arrange(Row& row, int width = kScreenColumns);

// All texts of an arranged row can be read whole, and apart from each other.
bool Fits(const Row& row, int width = kScreenColumns);

// What a page does with rows that are too full, where there are 24 columns and no more.
struct Crowding {
  bool rightAbove = false;  // the right text of a large row stands on the small row above
  bool spacedOut = false;   // its headings are written "G R O S S   W T", and are closed up
};
Crowding PageCrowding();

// Moves a window's labels to their columns, once all of a page is written. A row that does not fit gets more and
// narrower columns.
void PlaceOnColumns(const ScreenFields& window);

// Gives the label that shows the scratchpad its columns. It ends before the arrows: a longer text is set narrower.
void PlaceScratchpad(platform::Element& label, double lineWidth);
