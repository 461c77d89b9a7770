// Screen utilities.
#include "mcdu/pages/builders.h"
#include "mcdu/state/screen.h"

void BuildClear() {
  screen.PageText = "[clr]";
}

void BuildLoading() {
  screen.PageText = "[clr][tc3]LOADING DATA";
}

// Unlike the two pages above, it sends no clear tag.
void BuildRestoreColours() {
  screen.PageText = "[crs]";
}
