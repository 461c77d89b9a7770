#include "mcdu/editing/destination.h"

#include <algorithm>
#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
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
}

void ForgetDeparture() {
  SetData.OrigRwy = "";
  SetData.SidName = "";
  SetData.SidTrans = "";
  SetData.OrigRwyCourse = 0;
  SetData.OrigRwyLength = 0;
}

// The last leg that the plan keeps. Whoever revises the plan has selected it. INIT selects none, and what an earlier
// key has selected says nothing there: the way up to the old arrival stays.
int LastKept() {
  const List<LegRec>& legs = plan.FlightLegs;
  int row = SetData.SelectedLeg;
  if (side.CurrentPage == "INIT") {
    row = static_cast<int>(std::find_if(legs.begin(), legs.end(), IsOfArrival) - legs.begin());
  }
  // In flight the aircraft goes on to where it is flying.
  if (!aircraft.OnGround && !plan.SecondaryShown) row = std::max<int>(row, SetData.ActiveLeg);
  return std::clamp(row, 0, legs.Last());
}

void EndPlanAt(const NavaidRec& airport) {
  List<LegRec>& legs = plan.FlightLegs;
  const int last = LastKept();
  while (legs.Last() > last) RemoveLeg(legs.Last());
  // What is left of the old arrival would go when the pilot chooses one for the new airport.
  for (LegRec& leg : legs) MakeEnRoute(leg);
  legs.Add(DiscontinuityLeg());
  LegRec destination = NewLeg(airport);
  destination.AltCstr = static_cast<float>(SetData.DestElevation);  // positive: known, no constraint
  destination.Code = kLegDestinationEnd;
  legs.Add(destination);
}

}  // namespace

void SetDest(int navaid) {
  if (!navdata.Navaids.Has(navaid)) return;
  const NavaidRec airport = navdata.Navaids[navaid];
  exec(Exec::begin);  // first, so that ERASE brings the old destination back
  ForgetArrival();
  SetData.DestIcao = airport.Ident.Trim();
  SetData.DestLat = airport.Lat;
  SetData.DestLon = airport.Lon;
  SetData.DestElevation = airport.Elevation < 0 ? 1.0 : airport.Elevation;
  EndPlanAt(airport);
  RemoveEmptyRouteExtra(-1);
  CleanUpRouteExtra();
  SetData.ActiveLeg = static_cast<int16_t>(std::min<int>(SetData.ActiveLeg, plan.FlightLegs.Last()));
  SetData.RouteModified = true;
  predictions.PredictionsDue = true;
  side.ScratchText = "";
  if (!side.ShowSecondary) UpdateGuidance(0);
  if (side.CurrentPage == "LEGS") ShowPage("LEGS");
}

void FlushRoute() {
  plan.FlightLegs.Clear();
  plan.RouteExtra.Clear();
  plan.ProcHoldText.clear();
  if (!plan.SecondaryShown) {  // else the aircraft goes on flying the plan that is out of sight
    flight.FromLeg.Ident = "";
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
  SetData.LegsPage = 1;
  predictions.PredictionsDue = true;
}
