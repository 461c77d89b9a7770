// The modification of a plan: edits act on the plan in use at once; what EXEC confirms or ERASE throws away is the copy
// taken before the first of them.
#include "mcdu/common/unit.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// Element 0, the starting point of the first leg, is no part of the copy.
List<LegRec> WithoutStart(List<LegRec> legs) {
  legs[0] = {};
  return legs;
}

void KeepPlan() {
  plan.SavedLegs = WithoutStart(plan.FlightLegs);
  plan.SavedMissedLegs = plan.MissedLegs;
  plan.SavedRouteExtra = plan.RouteExtra;
  plan.SavedSetData = SetData;
  plan.SavedFromLeg = flight.FromLeg;
  plan.PlanKept = true;
}

void BringPlanBack() {
  if (!plan.PlanKept) KeepPlan();  // only the secondary plan has been edited: there is nothing older to return to
  plan.FlightLegs = WithoutStart(plan.SavedLegs);
  plan.MissedLegs = plan.SavedMissedLegs;
  plan.RouteExtra = plan.SavedRouteExtra;
  flight.FromLeg = plan.SavedFromLeg;
}

}  // namespace

bool ifexec() {
  return side.ExecPending || otherSide.ExecPending;
}

void exec(Exec mode) {
  // The copies belong to the primary plan; the secondary one keeps its edits.
  if (mode == Exec::erase && !side.ShowSecondary) BringPlanBack();
  if (mode != Exec::begin) {
    ShowLamp(Lamp::imgEXEC, false);
    side.ExecPending = otherSide.ExecPending = plan.PlanKept = false;
    return;
  }
  if (!plan.PlanKept && !side.ShowSecondary) KeepPlan();
  ShowLamp(Lamp::imgEXEC, true);
  side.ExecPending = true;
}
