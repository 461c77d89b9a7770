// The screen of a cockpit unit, as a test's stand-in for that unit has drawn it from the bytes that it got.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "mcdu/labels/markup.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/state.h"
#include "mcdu/state/fixed_text.h"

// Rows and columns count from 1. A colour is the unit's own code.
class UnitGrid {
 public:
  struct Cell {
    char character = ' ';
    int colour = 0;
    bool small = false;
  };

  void Clear() { cells = {}; }
  void Clear(int row) { cells.at(row) = {}; }
  void Put(int row, int column, Cell cell) {
    if (column >= 1 && column <= kScreenColumns) cells.at(row)[column] = cell;
  }

  const Cell& At(int row, int column) const { return cells.at(row).at(column); }
  std::string Row(int row) const {  // without trailing blanks
    std::string text;
    for (int column = 1; column <= kScreenColumns; ++column) text += At(row, column).character;
    return std::string(TrimEnd(text));
  }
  std::string Page() const {  // rows 1 to 13
    std::string text;
    for (int row = 1; row < kScreenLines; ++row) text += Row(row) + "\n";
    return text;
  }

 private:
  std::array<std::array<Cell, kScreenColumns + 1>, kScreenLines + 1> cells{};
};

// What Page must give for the screen model, on a unit that has `codes` for the `symbols`.
inline std::string ModelPage(std::string_view symbols, std::string_view codes) {
  UnitGrid grid;
  for (int row = 1; row < kScreenLines; ++row) {
    for (int at = 0; at < kScreenColumns; ++at) {
      const char large = links.LargeLine[row][at], shown = large != ' ' ? large : links.SmallLine[row][at];
      const size_t symbol = symbols.find(shown);
      grid.Put(row, at + 1, {symbol != symbols.npos ? codes[symbol] : FromPlainText({shown})[0]});
    }
  }
  return grid.Page();
}
