#include "mcdu/editing/destination.h"

#include <algorithm>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/direct_to.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

void ForgetArrival() {
  SetData.DestRwy = "";
  SetData.StarName = "";
  SetData.StarTrans = "";
  SetData.ApprName = "";
  SetData.ApprVia = "";
  SetData.DestRwyCourse = 0;
  SetData.DestRwyLength = 0;
  plan.MissedLegs.Clear();
  if (plan.SecondaryShown) return;
  radios.ArrIlsFreq = 0;  // or it would be tuned after the next take-off
  radios.ArrIlsTuned = false;
  flight.ApprPlanLegs.Clear();
}

void ForgetDeparture() {
  SetData.OrigRwy = "";
  SetData.SidName = "";
  SetData.SidTrans = "";
  SetData.OrigRwyCourse = 0;
  SetData.OrigRwyLength = 0;
}

int LastKept(KeptLegs kept) {
  if (kept == KeptLegs::none) return 0;
  const List<LegRec>& legs = plan.FlightLegs;
  int row = SetData.SelectedLeg;
  if (kept == KeptLegs::upToArrival) {
    row = static_cast<int>(std::find_if(legs.begin(), legs.end(), IsOfArrival) - legs.begin());
  }
  // In flight the aircraft goes on to where it is flying.
  if (PlanIsFlown()) row = std::max<int>(row, SetData.ActiveLeg);
  return std::clamp(row, 0, legs.Last());
}

// It would take the aircraft down to an airport where it no longer lands, and there it would stay.
void DropUpperLimit(LegRec& leg) {
  if (!HasConstraint(leg) || leg.Code & (kLegAboveToo | kLegAltitude)) return;
  leg.AltCstr = 0;
  leg.Code &= ~kLegBelow;
}

void EndPlanAt(const NavaidRec& airport, KeptLegs kept) {
  List<LegRec>& legs = plan.FlightLegs;
  const int last = LastKept(kept);
  while (legs.Last() > last) RemoveLeg(legs.Last());
  // What is left of the old arrival would go when the pilot chooses one for the new airport.
  for (LegRec& leg : legs) {
    if (IsOfArrival(leg) || IsArrival(LimitsOf(leg))) DropUpperLimit(leg);
    MakeEnRoute(leg);
  }
  if (kept != KeptLegs::none) legs.Add(DiscontinuityLeg());
  LegRec destination = NewLeg(airport);
  destination.AltCstr = static_cast<float>(SetData.DestElevation);  // positive: known, no constraint
  destination.Code = kLegDestinationEnd;
  legs.Add(destination);
}

void GoStraightThere() {
  SetData.ActiveLeg = 1;
  if (!PlanIsFlown()) return;
  StartFromAircraft("T-P");
  plan.FlightLegs[1].Code |= kLegDirectTo;
  plan.FlightLegs[1].Name = kDirect;
}

}  // namespace

void SetDest(int navaid, KeptLegs kept) {
  if (!navdata.Navaids.Has(navaid)) return;
  const NavaidRec airport = navdata.Navaids[navaid];
  exec(Exec::begin);  // first, so that ERASE brings the old destination back
  ForgetArrival();
  // The next save would replace the route to the old destination.
  if (SetData.DestIcao != airport.Ident.Trim()) SetData.CoRouteName = "";
  SetDestinationFrom(airport);
  EndPlanAt(airport, kept);
  if (kept == KeptLegs::none) GoStraightThere();
  plan.AltnLegs.Clear();  // they begin at the old destination
  if (!plan.SecondaryShown) plan.Diverted = true;
  RemoveEmptyRouteExtra(-1);
  CleanUpRouteExtra();
  SetData.ActiveLeg = static_cast<int16_t>(std::min<int>(SetData.ActiveLeg, plan.FlightLegs.Last()));
  SetData.RouteModified = true;
  predictions.PredictionsDue = true;
  side.ScratchText = "";
  if (!side.ShowSecondary) UpdateGuidance();
  if (side.CurrentPage == "LEGS") ShowPage("LEGS");
}

void SetOriginFrom(const NavaidRec& airport) {
  if (SetData.OrigIcao != airport.Ident.Trim() && SetData.TransAlt > 0) SetData.TransAlt = -SetData.TransAlt;
  SetData.OrigIcao = airport.Ident.Trim();
  SetData.OrigLat = OffEquator(airport.Lat, airport.Lon);
  SetData.OrigLon = airport.Lon;
  SetData.OrigElevation = airport.Elevation < 0 ? 1.0 : airport.Elevation;
}

void SetDestinationFrom(const NavaidRec& airport) {
  SetData.DestIcao = airport.Ident.Trim();
  SetData.DestLat = OffEquator(airport.Lat, airport.Lon);
  SetData.DestLon = airport.Lon;
  SetData.DestElevation = airport.Elevation < 0 ? 1.0 : airport.Elevation;
}

bool BothAirportsSet() {
  return IdentSet(SetData.OrigIcao) && IdentSet(SetData.DestIcao);
}

void SetAlternate(int navaid) {
  const Text<4> before = SetData.AltnIcao;
  SetData.AltnIndex = navaid;
  SetData.AltnIcao = navaid == 0 ? "----" : navdata.Navaids[navaid].Ident.Trim();
  if (SetData.AltnIcao == before) return;
  plan.AltnLegs.Clear();
  predictions.PredictionsDue = true;  // the run writes the exports, which list the alternate
}

int AlternateAirport() {
  if (!IdentSet(SetData.AltnIcao)) return 0;
  // The index is stored with the settings, and the database may have been renewed since.
  const bool fits = navdata.Navaids[SetData.AltnIndex].Ident == SetData.AltnIcao.Trim();
  return fits ? SetData.AltnIndex : FindAirport(SetData.AltnIcao.Trim());
}

bool AlternatePending() {
  return !plan.PrevAlternate.empty() && SetData.AltnIcao != plan.PrevAlternate;
}

void FlushRoute() {
  if (ifexec() && !plan.SecondaryShown) exec(Exec::confirm);  // ERASE must not bring the old plan back
  plan.FlightLegs.Clear();
  plan.RouteExtra.Clear();
  plan.ProcHoldText.clear();
  if (!plan.SecondaryShown) {  // else the aircraft goes on flying the plan that is out of sight
    flight.FromLeg = {};
    flight.PresetFix.reset();
    predictions.PublishedPseudoLegs.Clear();
    flight.HoldData.Active = false;
    flight.HoldData.Armed = 0;
  }

  ForgetDeparture();
  ForgetArrival();
  SetData.OrigIcao = kNoAirport;
  SetData.DestIcao = kNoAirport;
  SetData.OrigLat = SetData.OrigLon = SetData.OrigElevation = 0;
  SetData.DestLat = SetData.DestLon = SetData.DestElevation = 0;
  SetData.CoRouteName = "";
  SetData.ProcFlags = 0;
  SetData.RouteActivated = false;
  SetData.RouteModified = false;
  SetData.ActiveLeg = SetData.SelectedLeg = SetData.PlanEndLeg = 0;
  SetData.FlightBegun = 0;
  SetData.LegsPage = 1;
  predictions.PredictionsDue = true;
}
