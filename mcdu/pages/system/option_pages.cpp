// Screen utilities, and the question before the aircraft is moved.
#include "mcdu/pages/builders.h"
#include "mcdu/state/screen.h"

void BuildClear() {
  screen.PageText = "[clr]";
}

void BuildLoading() {
  screen.PageText = "[clr][tc3]LOADING DATA";
}

void BuildRestoreColours() {
  screen.PageText = "[crs]";
}

void BuildSetPositionQuestion() {
  screen.PageText = "[clr][tit]_5_SET NEW LOCATION[pag] [tl1]<YES[tr1]NO>";
}
