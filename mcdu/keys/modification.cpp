// The modification of a plan: edits act on the plan in use at once; what EXEC confirms or ERASE throws away is the copy
// taken before the first of them.
#include <utility>

#include "mcdu/common/unit.h"
#include "mcdu/guidance/go_around.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// The part of the copy that nobody else looks at; the rest stands in plan.
struct {
  List<LegRec> missedLegs, altnLegs;
  LegRec fromLeg;
  HoldRec hold;
  double ilsFreq = 0, ilsCourse = 0;  // of the arrival
} saved;

// What a go-around stands on, as it was when the copy was taken.
struct {
  List<LegRec> approach, missedApproach;
  bool begun = false;
} savedGoAround;

// Element 0, the starting point of the first leg, is no part of the copy.
List<LegRec> WithoutStart(List<LegRec> legs) {
  legs[0] = {};
  return legs;
}

void KeepPlan() {
  plan.SavedLegs = WithoutStart(plan.FlightLegs);
  saved.missedLegs = plan.MissedLegs;
  plan.SavedRouteExtra = plan.RouteExtra;
  plan.SavedSetData = SetData;
  saved.fromLeg = flight.FromLeg;
  saved.altnLegs = plan.AltnLegs;
  saved.hold = flight.HoldData;
  saved.ilsFreq = radios.ArrIlsFreq;
  saved.ilsCourse = radios.ArrIlsCourse;
  savedGoAround = {flight.ApprPlanLegs, flight.ApprMissedLegs, flight.MissedAppActive};
  plan.PlanKept = true;
}

// The pattern alone: how far the aircraft has come in it is no part of the plan.
void BringHoldBack() {
  const HoldRec flown = std::exchange(flight.HoldData, saved.hold);
  const bool same = flown.Fix == saved.hold.Fix;
  flight.HoldData.Active = same && flown.Active;
  flight.HoldData.Phase = same ? flown.Phase : int16_t{0};
}

void BringIlsBack() {
  if (radios.ArrIlsFreq != saved.ilsFreq) radios.ArrIlsTuned = false;
  radios.ArrIlsFreq = saved.ilsFreq;
  radios.ArrIlsCourse = saved.ilsCourse;
}

// A go-around that has begun meanwhile is not erased: the guidance begins it anew with the plan that has come back.
void BringGoAroundBack() {
  flight.ApprPlanLegs = savedGoAround.approach;
  flight.ApprMissedLegs = savedGoAround.missedApproach;
  if (!savedGoAround.begun) flight.MissedAppActive = false;
}

void BringPlanBack() {
  if (!plan.PlanKept) KeepPlan();  // there is nothing older to return to
  plan.FlightLegs = WithoutStart(plan.SavedLegs);
  plan.MissedLegs = saved.missedLegs;
  plan.RouteExtra = plan.SavedRouteExtra;
  flight.FromLeg = saved.fromLeg;
  plan.AltnLegs = saved.altnLegs;
  plan.Diverted = false;
  BringHoldBack();
  BringIlsBack();
  BringGoAroundBack();
  ReconsiderPhase(PilotChange::takenBack);
}

}  // namespace

bool ifexec() {
  return plan.SecondaryShown ? side.SecondaryEdited : side.ExecPending || otherSide.ExecPending;
}

void exec(Exec mode) {
  if (plan.SecondaryShown) {  // it keeps its edits, and what waits on the flight's plan goes on waiting
    side.SecondaryEdited = mode == Exec::begin;
    return ShowLamp(Lamp::imgEXEC, side.SecondaryEdited || side.ExecPending || otherSide.ExecPending);
  }
  if (mode == Exec::erase) BringPlanBack();
  if (mode != Exec::begin) {
    if (std::exchange(plan.Diverted, false)) {
      EndGoAroundByDiversion();
      ReconsiderPhase(PilotChange::newGoal);
    }
    ShowLamp(Lamp::imgEXEC, otherSide.SecondaryEdited);
    side.ExecPending = otherSide.ExecPending = plan.PlanKept = false;
    return;
  }
  if (!plan.PlanKept) KeepPlan();
  ShowLamp(Lamp::imgEXEC, true);
  side.ExecPending = true;
}
