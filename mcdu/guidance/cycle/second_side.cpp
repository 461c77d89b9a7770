#include "mcdu/guidance/cycle/second_side.h"

#include <cstdint>
#include <string>
#include <utility>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/loop.h"

namespace {

// The row nearest to the given one that has the ident; without any, the given one.
int16_t RowNear(int16_t row, const Text<8>& ident) {
  const List<LegRec>& legs = plan.FlightLegs;
  for (int away = 0; away <= legs.Last(); ++away) {
    for (const int near : {row + away, row - away})
      if (legs.Has(near) && legs[near].Ident == ident) return static_cast<int16_t>(near);
  }
  return row;
}

// Both work on the plan that the side looks at.
void PutSideAside() {
  side.PageText = screen.PageText;  // some pages keep the content of the one before
  side.ShownPageText = screen.ShownPageText;
  side.LastScratchKey = screen.LastScratchKey;
  side.LastDisplayTime = screen.LastDisplayTime;
  side.PlanLegs = std::exchange(screen.PlanLegs, {});
  side.LegsPage = SetData.LegsPage;
  side.SelectedLeg = SetData.SelectedLeg;
  side.SelectedIdent =
      plan.FlightLegs.Has(SetData.SelectedLeg) ? plan.FlightLegs[SetData.SelectedLeg].Ident : Text<8>();
  side.ApprViaChosen = SetData.ApprViaChosen;
  side.Choices = std::exchange<RouteChoices>(routes, {});
  side.FoundNavs = std::exchange(plan.FoundNavs, {});
  side.WindPhase = entries.WindTable[0][0].WindPhase;
}

void TakeSideUp() {
  screen.PageText = side.PageText;
  screen.LastScratchKey = side.LastScratchKey;
  screen.LastDisplayTime = side.LastDisplayTime;
  std::swap(screen.PlanLegs, side.PlanLegs);
  SetData.LegsPage = side.LegsPage;
  SetData.SelectedLeg = RowNear(side.SelectedLeg, side.SelectedIdent);
  SetData.ApprViaChosen = side.ApprViaChosen;
  std::swap<RouteChoices>(routes, side.Choices);
  std::swap(plan.FoundNavs, side.FoundNavs);
  entries.WindTable[0][0].WindPhase = side.WindPhase;
}

void ChangeSides(bool toSecond) {
  PutSideAside();
  ReSetSecondary();  // each side may look at the other plan
  std::swap(side, otherSide);
  SetSecondary();
  TakeSideUp();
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
  TakeOverLabels();
}

void SwapBack() {
  ChangeSides(false);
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
