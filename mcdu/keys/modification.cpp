// The modification of a plan: edits act on the plan in use at once; what EXEC confirms or ERASE throws away is the copy
// taken before the first of them.
#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"

namespace {

// Element 0, the starting point of the first leg, is no part of the copy.
List<LegRec> WithoutStart(List<LegRec> legs) {
  legs[0] = {};
  return legs;
}

}  // namespace

bool ifexec() {
  return side.ExecPending || otherSide.ExecPending;
}

void exec(int mode) {
  // The copies belong to the primary plan; the secondary one keeps its edits.
  if (mode == 2 && !side.ShowSecondary) {
    flightplan.FlightLegs = WithoutStart(keys.SavedLegs);
    flightplan.MissedLegs = keys.SavedMissedLegs;
    flightplan.RouteExtra = keys.SavedRouteExtra;
  }
  if (mode != 1) {
    ShowLamp(Lamp::imgEXEC, false);
    side.ExecPending = otherSide.ExecPending = false;
    return;
  }
  if (!ifexec() && !side.ShowSecondary) {
    keys.SavedLegs = WithoutStart(flightplan.FlightLegs);
    keys.SavedMissedLegs = flightplan.MissedLegs;
    keys.SavedRouteExtra = flightplan.RouteExtra;
    keys.SavedSetData = SetData;
  }
  ShowLamp(Lamp::imgEXEC, true);
  side.ExecPending = true;
}
