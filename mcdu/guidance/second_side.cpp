/*
 * Lets code written for one side work on the other by exchanging the shared state.
 * SwapInSecondSide and SwapBack must come in pairs, and ForSecondSide sees to that.
 */
#include "mcdu/guidance/second_side.h"

#include <string>
#include <utility>

#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/state.h"

namespace {

void ChangeSides(bool toSecond) {
  ReSetSecondary();  // each side may look at the other plan
  // These two live outside side, so they are stored before the swap and loaded from the other side
  // after it.
  side.LegsPage = SetData.LegsPage;
  side.PageText = pages.PageText;  // some pages keep the content of the one before
  std::swap(side, otherSide);
  SetData.LegsPage = side.LegsPage;
  pages.PageText = side.PageText;
  guidance.SecondSide = toSecond;
  pages.TvrkActive = panel.TvrkSettings[toSecond ? 4 : 3] != 0;
}

}  // namespace

void SwapInSecondSide() {
  side.ScratchCaption = ShownScratchpad();
  ChangeSides(true);
  std::string& page = side.CurrentPage;
  // A side that has shown nothing yet starts with IDENT.
  if (page.find_first_not_of(' ') == std::string::npos || page.front() == 0) page = "IDENT";
  SetSecondary();
}

void SwapBack() {
  ChangeSides(false);
  SetSecondary();
}

void ForSecondSide(const std::function<void()>& work) {
  SwapInSecondSide();
  try {
    work();
  } catch (...) {
    // Without this an exception would leave the sides exchanged.
    SwapBack();
    throw;
  }
  SwapBack();
}
