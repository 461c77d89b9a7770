#include "mcdu/flightplan/secondary.h"

#include <tuple>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/flight_data.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// All that a plan has of its own beside its legs and its two records. What a key of the secondary plan's pages writes
// must either be listed here or be left alone while that plan is in.
auto Belongings() {
  return std::tie(plan.RouteExtra, plan.ProcHoldText, plan.AltnLegs, plan.Alternates, plan.PrevAlternate,
                  plan.PrevAltnLegs, plan.PrevAltnStart, routes.ProposedAltnLegs, routes.AltViaAirway, entries.CrzTemp,
                  entries.TropoAlt, entries.FinalFuel, entries.FinalTime, entries.RteRsvPct, entries.BlockEntryTime,
                  entries.FlapsThs, entries.ToShift, predictions.PrevRunDist);
}

template <class... Value>
std::tuple<Value...> CopyOf(const std::tuple<Value&...>& values) {
  return values;
}
using StoredBelongings = decltype(CopyOf(Belongings()));

StoredBelongings secondaryBelongings;

// The active plan while the secondary one is in the working stores.
struct Kept {
  List<LegRec> FlightLegs, MissedLegs;
  SetDataRec SetData;
  CduDataRec CduData;
  StoredBelongings belongings;
} kept;

}  // namespace

void SetSecondary() {
  if (!side.ShowSecondary || plan.SecondaryShown) return;
  plan.SecondaryShown = true;
  kept = {plan.FlightLegs, plan.MissedLegs, SetData, CduData, CopyOf(Belongings())};
  CopyFromSecondary();
}

void ReSetSecondary() {
  if (!plan.SecondaryShown) return;
  plan.SecondaryShown = false;
  CopyToSecondary();
  plan.FlightLegs = kept.FlightLegs;
  plan.MissedLegs = kept.MissedLegs;
  TakeFlightData(kept.SetData);
  TakeFlightData(kept.CduData);
  Belongings() = kept.belongings;
}

void BackToPrimaryPlan() {
  if (plan.SecondaryShown && side.SecondaryEdited) exec(Exec::confirm);
  if (side.ShowSecondary) ReSetSecondary();
  side.ShowSecondary = side.SecondaryEdited = false;
}

void CopyToSecondary() {
  plan.SecLegs = plan.FlightLegs;
  plan.SecMissedLegs = plan.MissedLegs;
  plan.SecSetData = SetData;
  plan.SecCduData = CduData;
  secondaryBelongings = Belongings();
}

void CopyFromSecondary() {
  plan.FlightLegs = plan.SecLegs;
  plan.MissedLegs = plan.SecMissedLegs;
  TakeFlightData(plan.SecSetData);
  TakeFlightData(plan.SecCduData);
  Belongings() = secondaryBelongings;
}

bool SecondaryHasOrigin() {
  const char first = plan.SecSetData.OrigIcao.First();
  return first != kBox && first != 0;
}

bool ShownPlanBeginsElsewhere() {
  return plan.SecondaryShown && SetData.OrigIcao != kept.SetData.OrigIcao;
}
