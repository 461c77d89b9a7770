// The modification of a plan: edits act on the plan in use at once; what EXEC confirms or ERASE throws away is the copy
// taken before the first of them.
#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"

namespace {

// Element 0, the starting point of the first leg, is no part of the copy.
List<LegRec> WithoutStart(List<LegRec> legs) {
  legs[0] = {};
  return legs;
}

void KeepPlan() {
  keys.SavedLegs = WithoutStart(flightplan.FlightLegs);
  keys.SavedMissedLegs = flightplan.MissedLegs;
  keys.SavedRouteExtra = flightplan.RouteExtra;
  keys.SavedSetData = SetData;
  keys.SavedFromLeg = guidance.FromLeg;
  keys.PlanKept = true;
}

void BringPlanBack() {
  if (!keys.PlanKept) KeepPlan();  // only the secondary plan has been edited: there is nothing older to return to
  flightplan.FlightLegs = WithoutStart(keys.SavedLegs);
  flightplan.MissedLegs = keys.SavedMissedLegs;
  flightplan.RouteExtra = keys.SavedRouteExtra;
  guidance.FromLeg = keys.SavedFromLeg;
}

}  // namespace

bool ifexec() {
  return side.ExecPending || otherSide.ExecPending;
}

void exec(int mode) {
  // The copies belong to the primary plan; the secondary one keeps its edits.
  if (mode == 2 && !side.ShowSecondary) BringPlanBack();
  if (mode != 1) {
    ShowLamp(Lamp::imgEXEC, false);
    side.ExecPending = otherSide.ExecPending = keys.PlanKept = false;
    return;
  }
  if (!keys.PlanKept && !side.ShowSecondary) KeepPlan();
  ShowLamp(Lamp::imgEXEC, true);
  side.ExecPending = true;
}
