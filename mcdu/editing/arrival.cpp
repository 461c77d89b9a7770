#include "mcdu/editing/arrival.h"

#include <algorithm>
#include <tuple>

#include "mcdu/editing/leg_lines.h"
#include "mcdu/editing/missed_approach.h"
#include "mcdu/editing/procedure_legs.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/flightplan/runways.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/loop.h"

namespace {

bool IsApproachLeg(const LegRec& leg) {
  return leg.Kind >= kKindApproach;
}

bool NamesDestination(const LegRec& leg) {
  return Contains(leg.Ident, SetData.DestIcao.Trim());
}

void InsertGapBefore(int row) {
  if (IsDiscontinuity(plan.FlightLegs[row - 1]) && row > 1) return;
  InsertLeg(row, DiscontinuityLeg());
}

// The plan of a go-around ends with its hold. What it has of the first arrival is history, and must not be taken for
// the place of the new one.
void EndAtDestination() {
  List<LegRec>& legs = plan.FlightLegs;
  if (LegRec& last = legs[legs.Last()]; !legs.Empty() && NamesDestination(last) && !(last.Code & kLegHold)) {
    last.Code |= kLegDestinationEnd;
    return;
  }
  for (LegRec& leg : legs) MakeEnRoute(leg);
  InsertGapBefore(legs.Last() + 1);
  legs.Add(DestinationLeg());
}

void SetArrivalRunway(const RunwayRec& runway) {
  SetData.DestRwy = RunwayDesignator(runway.Name.Full());
  SetData.DestLat = runway.Lat;
  SetData.DestLon = runway.Lon;
  SetData.DestRwyCourse = PlannedCourse(runway);
  SetData.DestElevation = PlannedElevation(runway);
  SetData.DestRwyLength = PlannedLength(runway);
  predictions.RecalcRequest = kRunwayChanged;
}

// The destination becomes its runway. Other legs with its marks, such as a course fix, led to the old one.
void LeadToRunway() {
  for (LegRec& leg : plan.FlightLegs) {
    if (!(leg.Code & kDestinationBits)) continue;
    if (!NamesDestination(leg)) {
      leg = DiscontinuityLeg();
      continue;
    }
    leg.Ident = std::string(SetData.DestIcao.Full()) + SetData.DestRwy.Str();
    leg.Code = kLegDestinationEnd;
    leg.Freq = 0;
    leg.Lat = SetData.DestLat;
    leg.Lon = SetData.DestLon;
  }
}

// The first approach comes behind a gap, and so does one that has lost its STAR; any other is joined to the route as
// the old one was. When the active leg goes, the destination follows it, and so the legs inserted there are flown next.
void MakeRoomForApproach(bool starRemoved) {
  const List<LegRec>& legs = plan.FlightLegs;
  const bool first = std::none_of(legs.begin(), legs.end(), IsApproachLeg);
  RemoveParts({Part::via, Part::approach});
  const auto isDestination = [](const LegRec& leg) { return leg.Code & kDestinationBits; };
  const int row = static_cast<int>(std::find_if(legs.begin(), legs.end(), isDestination) - legs.begin()) + 1;
  // On the way to the destination itself, as after ENABLE ALTN, the gap would be active and end the navigation.
  const bool flownTo = row == SetData.ActiveLeg && PlanIsFlown();
  if ((first || starRemoved) && !flownTo) InsertGapBefore(row);
}

// A STAR may have other legs for each runway. One that the files do not know is left alone.
bool StarServes(const RunwayRec& runway) {
  const Text<4> designator = RunwayDesignator(runway.Name.Full());
  if (SetData.DestRwy == designator || StarLine("").empty()) return true;
  const std::string line = StarLine(designator);
  return !line.empty() && (SetData.DestRwy.Blank() || line == StarLine(SetData.DestRwy));
}

void AddApproachLine(const ProcRec& entry) {
  AddWpt("*" + std::string(entry.Legs.Full().substr(1)));
  RemoveEmptyRouteExtra(-1);
}

// PERF would bring the old approach back after a go-around.
void ForgetApproachFlown() {
  if (!side.ShowSecondary) flight.ApprPlanLegs.Clear();
}

// The STAR leads into the approach.
void CloseGapsBehindStar() {
  List<LegRec>& legs = plan.FlightLegs;
  for (int i = 1; i < legs.Last(); ++i) {
    if (IsHoldGap(legs[i])) continue;
    if (IsDiscontinuity(legs[i]) && (legs[i].Kind & kStarBit || legs[i + 1].Kind == kKindApproach)) legs[i].Ident = "";
  }
}

// All that inserting an approach changes, with the message that the database lacks one of its fixes.
auto OfAnInsertion() {
  return std::tie(plan, SetData, flight, entries.CrzTemp, static_cast<RouteChoices&>(routes), side, screen.MsgQueue);
}

// A plan of nothing but the destination, for as long as this lives. Then all is as before.
class PlanAside {
 public:
  explicit PlanAside(const SetDataRec& data) {
    SetData = data;
    SetData.ApprVia = "";
    plan = {};
    plan.SecondaryShown = true;  // nobody flies it
    plan.FlightLegs.Add(DestinationLeg());
  }
  ~PlanAside() { OfAnInsertion() = before; }
  PlanAside(const PlanAside&) = delete;
  PlanAside& operator=(const PlanAside&) = delete;

 private:
  const platform::EventsHeld held;
  const std::tuple<PlanState, SetDataRec, FlightState, double, RouteChoices, Side, List<MsgRec>> before =
      OfAnInsertion();
};

List<LegRec> MissedApproachOf(const SetDataRec& data) {
  const PlanAside aside(data);
  PreloadAPP();
  if (const ProcRec* approach = FindApproach(data.ApprName.Trim())) AddApproachLine(*approach);
  SetMissedApp();
  return plan.MissedLegs;
}

}  // namespace

bool InsertApproach(const std::string& name) {
  const ProcRec* listed = FindApproach(name);
  const ProcRec approach = listed ? *listed : ProcRec{};
  const RunwayRec* runway = FindRunwayNamedIn(name, SetData.DestIcao);
  if (!runway) runway = FindRunwayNamedIn(approach.Runway.Trim(), SetData.DestIcao);
  const bool starRemoved = runway && !StarServes(*runway);
  if (starRemoved) RemoveStar();
  if (runway) SetArrivalRunway(*runway);
  if (SetData.DestRwy.Blank()) {
    SetData.ApprName = name;
    return false;
  }

  EndAtDestination();
  LeadToRunway();
  MakeRoomForApproach(starRemoved);
  SetData.ApprName = name;
  LookUpArrivalIls();
  SetData.ApprVia = "";
  plan.ProcHoldText.clear();
  AddApproachLine(approach);
  CleanUpRouteExtra();
  SetMissedApp();
  ForgetApproachFlown();
  TidyUnfinishedPlan();
  predictions.PredictionsDue = true;
  return true;
}

void InsertVia(const std::string& name) {
  RemoveParts({Part::via});
  SetData.ApprVia = name;
  const List<ProcRec>& vias = routes.ApprViaList;
  const auto via = std::find_if(vias.begin(), vias.end(), [&](const ProcRec& entry) {
    return entry.Name == SetData.ApprName.Trim() && ViaName(entry) == name;
  });
  if (via != vias.end() && !name.empty()) AddApproachLine(*via);
  TidyUnfinishedPlan();
}

void InsertStarTransition(const std::string& name) {
  RemoveParts({Part::starTransition});
  SetData.StarTrans = name;
  CleanUpRouteExtra();
  const List<ProcRec>& listed = routes.ProcTransList;
  const auto found = std::find_if(listed.begin(), listed.end(), [&](const ProcRec& r) { return r.Runway == name; });
  if (found == listed.end() || name.empty()) return;
  EndAtDestination();  // the name of the STAR outlasts a go-around
  AddWpt("X" + found->Legs.Str());
}

void InsertStar(const ProcRec& star) {
  EndAtDestination();
  SetData.StarName = star.Name.Trim();
  SetData.StarTrans = "";
  AddWpt("X" + star.Legs.Str());
  if (SetData.ProcFlags & kStarBit) CloseGapsBehindStar();
  RemoveEmptyRouteExtra(-1);
  CleanUpRouteExtra();
  ForgetApproachFlown();
  TidyUnfinishedPlan();
}

void RemoveStar() {
  RemoveParts({Part::starTransition, Part::star});
  SetData.StarName = "";
  SetData.StarTrans = "";
  SetData.ProcFlags &= ~kStarBit;
  CleanUpRouteExtra();
  TidyUnfinishedPlan();
}

void RemoveArrival(ArrivalRunway runway) {
  RemoveParts({Part::starTransition, Part::star, Part::via, Part::approach});
  SetData.ApprName = "";
  SetData.ApprVia = "";
  plan.MissedLegs.Clear();
  if (runway == ArrivalRunway::goes) {
    SetData.DestRwy = "";
    // The guidance cycle ends the plan at the airport again.
    RemoveLegsIf([](const LegRec& leg) { return leg.Code & kLegDestinationEnd; });
  }
  RemoveStar();
  LookUpArrivalIls();
}

void SupplyMissedApproach(List<LegRec>& missed, const SetDataRec& data) {
  const bool inserted = !data.ApprName.Blank() && !data.DestRwy.Blank();
  if (missed.Empty() && inserted) missed = MissedApproachOf(data);
}

void LookUpArrivalIls() {
  if (plan.SecondaryShown) return;
  // A saved route has the legs of its approach, but not the name.
  const bool approach = !SetData.ApprName.Blank() || std::ranges::any_of(plan.FlightLegs, IsApproachLeg);
  const bool wanted = approach && !SetData.DestRwy.Blank();
  const NavaidRec* ils = wanted ? FindRunwayIls(SetData.DestIcao.Trim(), SetData.DestRwy.Trim()) : nullptr;
  radios.ArrIlsFreq = ils ? ils->Freq : 0;
  radios.ArrIlsCourse = ils ? MagneticCourse(*ils) : 0;
  radios.ArrIlsTuned = false;
}
