#include "mcdu/flightplan/secondary.h"

#include "mcdu/flightplan/flight_data.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// The active plan while the secondary one is in the working stores.
struct Kept {
  List<LegRec> FlightLegs, MissedLegs;
  SetDataRec SetData;
  CduDataRec CduData;
  List<RouteExtraRec> RouteExtra;
} kept;

}  // namespace

void SetSecondary() {
  if (!side.ShowSecondary || plan.SecondaryShown) return;
  plan.SecondaryShown = true;
  kept = {plan.FlightLegs, plan.MissedLegs, SetData, CduData, plan.RouteExtra};
  plan.FlightLegs = plan.SecLegs;
  plan.MissedLegs = plan.SecMissedLegs;
  TakeFlightData(plan.SecSetData);
  TakeFlightData(plan.SecCduData);
}

void CopyToSecondary() {
  plan.SecLegs = plan.FlightLegs;
  plan.SecMissedLegs = plan.MissedLegs;
  plan.SecSetData = SetData;
  plan.SecCduData = CduData;
}

void ReSetSecondary() {
  if (!plan.SecondaryShown) return;
  plan.SecondaryShown = false;
  CopyToSecondary();
  plan.FlightLegs = kept.FlightLegs;
  plan.MissedLegs = kept.MissedLegs;
  TakeFlightData(kept.SetData);
  TakeFlightData(kept.CduData);
  plan.RouteExtra = kept.RouteExtra;
}

void BackToPrimaryPlan() {
  if (side.ShowSecondary) ReSetSecondary();
  side.ShowSecondary = false;
}

bool SecondaryHasOrigin() {
  const char first = plan.SecSetData.OrigIcao.First();
  return first != kBox && first != 0;
}
