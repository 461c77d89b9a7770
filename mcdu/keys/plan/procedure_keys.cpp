/*
 * Confirms the plan with its chosen procedures, and tests loaded lists against an airport.
 */
#include "mcdu/keys/plan/procedure_keys.h"

#include <utility>

#include "mcdu/common/unit.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"

void InsertProcedures(bool& firstView) {
  constexpr int16_t kProceduresInserted = 7;  // predictions.RecalcRequest
  exec(Exec::confirm);
  predictions.RecalcRequest = kProceduresInserted;
  predictions.PredictionsDue = true;
  // Reading the view also clears it: the first list stays on the page, the next goes to LEGS.
  if (!std::exchange(firstView, false)) return ShowPage("LEGS");
  side.ProcScroll = 0;
}

bool ListsAreForAnother(const Text<4>& airport) {
  // The first row stands for the whole list.
  return routes.ProcListAll[0].Airport != airport.Trim();
}
