#include "mcdu/setup/route_finder.h"

#include <algorithm>
#include <tuple>
#include <utility>
#include <vector>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/routes/airways.h"
#include "mcdu/routes/procedure_fixes.h"
#include "mcdu/setup/airway_search.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/setup/setup_turn.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/loop.h"

namespace {

// LegRec.Kind
constexpr int16_t kLastAirwayKind = 87 * kKindsPerAirway;
constexpr int16_t kApproachAbove = 1400;

using Steps = std::vector<AirwayStep>;

void ShowProgress(const std::string& status, RouteUse use) {
  if (use == RouteUse::plan) {  // the status stands in the place of this route's name
    routes.AutoRouteStatus = status;
    if (side.CurrentPage == "INIT") ShowPage("INIT");
  }
  platform::RunPending();
}

// What a route is searched for.
auto Flight(RouteUse use) {
  return std::tuple(plan.SecondaryShown, SetData.OrigIcao, SetData.DestIcao,
                    use == RouteUse::alternate ? SetData.AltnIcao : Text<4>());
}

// A procedure in the plan leaves no choice. Returns whether the plan has a departure.
bool ListProcedureFixes(const std::string& start, const std::string& end, RouteUse use) {
  std::string departure, arrival;
  for (int i = 1; use == RouteUse::plan && i <= plan.FlightLegs.Last() && arrival.empty(); ++i) {
    const LegRec& leg = plan.FlightLegs[i];
    if (leg.Kind == kKindSid || leg.Kind == kKindSidTransition) departure = leg.Ident.Str();
    if (leg.Kind & kStarBit) arrival = leg.Ident.Str();
  }
  routes.DepartureFixes.Clear();
  routes.ArrivalFixes.Clear();
  departure.empty() ? LoadSids(start) : void(routes.DepartureFixes.Add(departure));
  arrival.empty() ? LoadStars(end) : void(routes.ArrivalFixes.Add(arrival));
  return !departure.empty();
}

// The node between two steps becomes one leg, of the airway that leads to it.
List<LegRec> LegsOf(const Steps& steps, bool withEntry) {
  List<LegRec> legs;
  int16_t kind = kKindsPerAirway;
  const auto add = [&](const AwyFixRec& fix, const AirwayStep& step) {
    if (legs[legs.Last()].Ident == fix.Ident.Trim()) return;
    LegRec& leg = legs[legs.Add(AirwayLeg(fix, step.Airway.Trim()))];
    leg.Kind = kind;
    leg.Code = kLegFromDatabase;
  };
  if (withEntry) {
    AwyFixRec entry = steps.front().Fixes[1];
    entry.Kind = "";  // a plain fix, also at a beacon
    add(entry, steps.front());
  }
  for (size_t i = 0; i < steps.size(); ++i) {
    if (i > 0 && steps[i].Airway != steps[i - 1].Airway && kind < kLastAirwayKind) kind += kKindsPerAirway;
    for (const AwyFixRec& fix : steps[i].Fixes) add(fix, steps[i]);
  }
  return legs;
}

void ProposeAlternateRoute(const Steps& steps) {
  List<LegRec>& legs = routes.ProposedAltnLegs = LegsOf(steps, true);
  for (LegRec& leg : legs) {
    leg.Name = kAlternateMark;
    leg.Kind = kKindsPerAirway;
  }
  legs[1].Name = "";
  routes.AltViaAirway = steps.back().Airway.Full();
}

bool FollowsRoute(const LegRec& leg) {
  return (leg.Kind & (kTransitionBit | kStarBit)) || leg.Kind > kApproachAbove || (leg.Code & kLegDestinationEnd);
}

// On the ground the destination is active only for want of other legs, and must not make the aircraft skip the new
// ones.
void KeepActive(const LegRec& active) {
  if (IsDiscontinuity(active) || (aircraft.OnGround && (active.Code & kLegDestinationEnd))) return;
  const List<LegRec>& legs = plan.FlightLegs;
  const auto same = std::ranges::find(legs, active.Ident, &LegRec::Ident);
  if (same != legs.end()) SetData.ActiveLeg = static_cast<int16_t>(same - legs.begin() + 1);
}

void MergeIntoPlan(const List<LegRec>& route) {
  const platform::EventsHeld held;  // the plan has to stay the one that the route was found for
  SetData.CoRouteName = NameOfAirports() + kFoundRouteMark;
  UpdateGuidance();  // ends the plan at its destination
  const List<LegRec> old = std::exchange(plan.FlightLegs, {});
  const int active = std::exchange(SetData.ActiveLeg, int16_t{1});
  List<LegRec>& legs = plan.FlightLegs;
  legs[0] = ClearedLeg();
  for (const LegRec& leg : old) {
    if (IsSidLeg(leg)) legs.Add(leg);
  }
  for (const LegRec& leg : route) legs.Add(leg);
  for (const LegRec& leg : old) {
    if (!IsSidLeg(leg) && FollowsRoute(leg)) legs.Add(leg);
  }
  RemoveEmptyRouteExtra(-1);  // the procedures keep the fixes that they share with the route, and their constraints
  if (old.Has(active)) KeepActive(old[active]);

  List<RouteExtraRec>& rows = plan.RouteExtra;
  for (int i = rows.Last(); i > 0; --i) {
    if (rows[i].RowTag != kKindSid && rows[i].RowTag <= kApproachAbove) rows.Remove(i);
  }
}

}  // namespace

void AutoRoute(const std::string& start, const std::string& end, RouteUse use) {
  const SetupTurn turn;
  if (!turn) return;
  const auto flight = Flight(use);
  ShowProgress("AUTO", use);
  const int from = FindAirport(start), to = FindAirport(end);
  if (from == 0 || to == 0 || navdata.Navaids[from].Lat == 0 || navdata.Navaids[to].Lat == 0) return;
  ShowProgress("AUTO", use);

  const bool hasDeparture = ListProcedureFixes(start, end, use);
  const auto progress = [use](const std::string& status, bool walking) {
    if (!walking || side.CurrentPage == "INIT" || side.CurrentPage == "ROUTE") ShowProgress(status, use);
  };
  const Steps steps = SearchAirways(navdata.Navaids[from], navdata.Navaids[to], progress);
  if (!steps.empty() && Flight(use) == flight) {
    use == RouteUse::plan ? MergeIntoPlan(LegsOf(steps, !hasDeparture)) : ProposeAlternateRoute(steps);
  }
  if (use == RouteUse::plan) routes.AutoRouteStatus.clear();
}
