#include "mcdu/guidance/cycle/second_side.h"

#include <string>
#include <utility>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/loop.h"

namespace {

void ChangeSides(bool toSecond) {
  ReSetSecondary();  // each side may look at the other plan
  side.LegsPage = SetData.LegsPage;
  side.PageText = screen.PageText;  // some pages keep the content of the one before
  side.ShownPageText = screen.ShownPageText;
  std::swap(side, otherSide);
  SetData.LegsPage = side.LegsPage;
  screen.PageText = side.PageText;
  screen.SecondSide = toSecond;
  screen.TvrkActive = screen.TvrkSettings[toSecond ? 4 : 3] != 0;
}

// With a cockpit unit on the second side both sides draw on the same labels, and line keys read them.
void TakeOverLabels() {
  if (cockpit.Fsc2Connected) RestoreLabels(side.ShownPageText);
}

}  // namespace

void SwapInSecondSide() {
  side.ScratchCaption = ShownScratchpad();
  ChangeSides(true);
  std::string& page = side.CurrentPage;
  if (page.find_first_not_of(' ') == std::string::npos || page.front() == 0) page = "IDENT";
  SetSecondary();
  TakeOverLabels();
}

void SwapBack() {
  ChangeSides(false);
  SetSecondary();
  TakeOverLabels();
}

void ForSecondSide(const std::function<void()>& work) {
  const platform::EventsHeld held;
  SwapInSecondSide();
  try {
    work();
  } catch (...) {
    SwapBack();
    throw;
  }
  SwapBack();
}
