#include "mcdu/flightplan/secondary.h"

#include "mcdu/common/side.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/lifecycle/state.h"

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
  if (!side.ShowSecondary || flightplan.SecondaryShown) return;
  flightplan.SecondaryShown = true;
  kept = {flightplan.FlightLegs, flightplan.MissedLegs, SetData, CduData, flightplan.RouteExtra};
  flightplan.FlightLegs = flightplan.SecLegs;
  flightplan.MissedLegs = flightplan.SecMissedLegs;
  SetData = flightplan.SecSetData;
  CduData = flightplan.SecCduData;
}

void ReSetSecondary() {
  if (!flightplan.SecondaryShown) return;
  flightplan.SecondaryShown = false;
  flightplan.SecLegs = flightplan.FlightLegs;
  flightplan.SecMissedLegs = flightplan.MissedLegs;
  flightplan.SecSetData = SetData;
  flightplan.SecCduData = CduData;
  flightplan.FlightLegs = kept.FlightLegs;
  flightplan.MissedLegs = kept.MissedLegs;
  SetData = kept.SetData;
  CduData = kept.CduData;
  flightplan.RouteExtra = kept.RouteExtra;
}
