// The screen as 14 lines of 24 columns, from which every output but the labels is drawn. Line 1 is the title, 2k the
// small line k, 2k + 1 the large line k, 14 the scratchpad.
#pragma once

#include <cstdint>
#include <string>

#include "mcdu/labels/columns.h"

constexpr int kScreenLines = 14;

// Lays the labels' texts out on links.LargeLine, SmallLine and CellColor, and hides the labels that the drawn screen
// covers. While the second side's page goes elsewhere all stays as it was.
void BuildScreen();

constexpr int kCentred = -1, kRight = -2;
// Writes a text into a line of one of the two layers from a column on (its leading blanks move it to the right),
// centred or up to the last column, and its colour into row `row` of CellColor. A blank text changes nothing.
void PutCell(std::string& line, std::string text, int align, int32_t colour, int row);

// What single pages do in their own way (page_rules.cpp).
bool PutOwnTitle();            // false: the page has the usual title line
void ApplyLineRules(int row);  // after all texts of the row are placed
