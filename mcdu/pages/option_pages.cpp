// Screen utilities and fixed option menus.
#include "mcdu/common/numbers.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/screen.h"

void BuildClear() {
  // The builders here replace the whole page text, so nothing of the page before stays in the
  // string.
  screen.PageText = "[clr]";
}

void BuildLoading() {
  screen.PageText = "[clr][tc3]LOADING DATA";
}

void BuildRestoreColours() {
  // Unlike its neighbours, this text has no [clr] and no labels.
  screen.PageText = "[crs]";
}

void BuildSetPositionQuestion() {
  screen.PageText = "[clr][tit]_5_SET NEW LOCATION[pag] [tl1]<YES[tr1]NO>";
}

void BuildWeatherRadar() {
  screen.PageText =
      "[clr][tit]_5_WXR[tl1]<ON[tl2]<OFF[tl3]<GAIN 1 (INOP)[tl4]<GAIN 2 (INOP)[tl5]<GAIN 3 (INOP)[tl6]<BACK";
}

void BuildTerrain() {
  screen.PageText =
      "[clr][tit]_5_TERRAIN[tl1]<ON[tl2]<OFF[tl3]<TYPE[tl4]<COLOUR[tl5]<SIZE[tr1]3D>[tr3]HDD>[tr4]VERT>[tl6]<BACK";
}

void BuildThrustGates() {
  screen.PageText = "[clr][tit]THR GATES[tl1]<TO GA[tl2]<THR MCT[tl3]<CLB[tl4]<IDLE[tl5]<REV[tl6]<MAX REV";
}

void BuildKeyTest() {
  // Key and shift are read when the page is built, so it must be built again after each key press
  // to show the new codes.
  screen.PageText = "[clr][tit]_5_KEY TEST[pag] [sl3] LAST KEY PRESSED[tl3]" + NumText(pages.LastKeyCode) +
                    "[sl4] LAST SHIFT PRESSED[tl4]" + NumText(pages.LastKeyShift) + "[sl6] EXIT - LETTER A TWICE";
}
