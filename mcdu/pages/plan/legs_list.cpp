#include <algorithm>
#include <string>
#include <string_view>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/direct_to.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/plan/legs.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

void RemoveRepeats() {
  const List<LegRec>& legs = plan.FlightLegs;
  for (int i = 1; i < legs.Last();) {
    if (IsDiscontinuity(legs[i]) && IsDiscontinuity(legs[i + 1])) {
      RemoveLeg(i);
    } else {
      ++i;
    }
  }
  const int last = legs.Last();
  const bool repeated = last > 1 && legs[last].Ident == legs[last - 1].Ident;
  if (repeated && !(legs[last].Code & kLegHold) && SetData.ActiveLeg != last) RemoveLeg(last);
}

// The origin until a waypoint has been passed, and for a secondary plan that is not a way on for this flight.
LegRec FromEntry() {
  LegRec& from = flight.FromLeg;
  if (from.Ident.First() == 0) from.Ident = "";
  const bool nextFlight = plan.SecondaryShown && aircraft.OnGround && SetData.ActiveLeg <= 1;
  const bool atOrigin = from.Ident.Blank() || ShownPlanBeginsElsewhere() || nextFlight;
  LegRec entry = atOrigin ? ClearedLeg() : from;
  if (atOrigin) {
    const bool runwayKnown = Val(SetData.OrigRwy.Trim()) != 0;
    entry.Ident = std::string(SetData.OrigIcao.Full()) + (runwayKnown ? SetData.OrigRwy.Str() : "");
    entry.AltCstr = static_cast<float>(SetData.OrigElevation);
    entry.Lat = SetData.OrigLat;
    entry.Lon = SetData.OrigLon;
  } else {
    // The other entries hold the time to go, this one the time of day of its passage.
    Assign(entry.Eta, from.Eta - aircraft.SimTime / 10);
  }
  entry.Code = 0;
  return entry;
}

void AddPseudoWaypoint(LegRec point) {
  constexpr std::string_view kBesideLegs = "(LIM)(DECEL)(T/C)(T/D)";  // any other takes a leg's place
  List<LegRec>& list = screen.PlanLegs;
  point.Code = 0;
  const int before = list.Last();
  if (Contains(kBesideLegs, point.Ident.Trim())) {
    list.Add(point);
  } else if (IsDiscontinuity(list[before])) {
    list.Insert(before, point);
  } else {
    list[before] = point;
  }
}

void AddPseudoWaypoints(int row) {
  for (const LegRec& point : predictions.PublishedPseudoLegs) {
    if (point.Code == row) AddPseudoWaypoint(point);
  }
}

// The pattern between two passages of its fix, or before the first one.
void AddHold(const LegRec& leg) {
  LegRec pattern = leg;
  pattern.Ident = "HOLD " + flight.HoldData.Turn.Str();
  if (ShownHoldIsFlown()) screen.PlanLegs.Add(leg);
  screen.PlanLegs.Add(pattern);
  screen.PlanLegs.Add(leg);
}

void AddPlan() {
  const List<LegRec>& legs = plan.FlightLegs;
  const bool predicted = !plan.SecondaryShown && !ifexec() && !side.DirToMode && CduData.ZeroFuelWeight > 1;
  // After a go-around the plan ends with its last fix once more, for the hold, which is listed when its turn has come.
  const bool holdToCome = (legs[legs.Last()].Code & kLegHold) && SetData.ActiveLeg != legs.Last();
  const int last = legs.Last() - (flight.MissedAppActive && !plan.SecondaryShown && holdToCome ? 1 : 0);
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= last; ++i) {
    if (predicted) AddPseudoWaypoints(i);
    if (legs[i].Code == kLegHold) {
      AddHold(legs[i]);
    } else if (!Contains(legs[i].Ident, kArcMark)) {
      screen.PlanLegs.Add(legs[i]);
    }
  }
}

void AddMissedApproach() {
  for (LegRec& leg : plan.MissedLegs) {
    leg.Kind = kKindMissedApproach;
    screen.PlanLegs.Add(leg);
  }
}

// How the pilot reads the idents of intercepts and runways.
void RewriteIdent(Text<8>& ident) {
  if (Contains(ident, "(INTC")) ident = "INTCPT";
  if (Contains(ident, "(RW")) ident = ident.Str().substr(1);
}

// Distances between the fixes; an entry without a place of its own lies on the way and has none.
void MeasureEntries() {
  List<LegRec>& list = screen.PlanLegs;
  const LegRec* fix = HasPosition(list[0]) ? &list[0] : nullptr;
  for (int i = 1; i <= list.Last(); ++i) {
    LegRec& entry = list[i];
    // The display programs draw the list, and a leg that the pilot ends begins where the one before it ends.
    if (entry.Ident == "(MANUAL)") {
      entry.Lat = list[i - 1].Lat;
      entry.Lon = list[i - 1].Lon;
    }
    entry.LegDist = 0;
    if (!HasPosition(entry)) continue;
    if (fix) entry.LegDist = static_cast<float>(GCDistance(entry.Lat, entry.Lon, fix->Lat, fix->Lon));
    fix = &entry;
  }
}

void AddMark(const char* mark) {
  LegRec entry;
  entry.Ident = mark;
  screen.PlanLegs.Add(entry);
}

void AddAlternateSection() {
  AddMark(kEndOfPlan);
  if (!IdentSet(SetData.AltnIcao)) return AddMark(kNoAlternate);
  AddMark(kAlternateStart);
  if (plan.AltnLegs.Empty()) {
    AddMark(kAlternateGap);
  } else {
    for (const LegRec& leg : plan.AltnLegs) screen.PlanLegs.Add(leg);
  }
  AddMark(kAlternate);
  AddMark(kEndOfAlternate);
}

}  // namespace

std::string LegsRowText(const LegRec& leg) {
  if (IsDiscontinuity(leg)) return "---F-PLN DISCONTINUITY";
  Text<8> ident = leg.Ident;
  RewriteIdent(ident);
  std::string text = (IsMovedAbeam(leg) ? "AB" : "") + PlainText(ident.Str());
  // The display font has the overfly mark in the place of "y". A full ident leaves no room for it.
  if (Contains(leg.Name, kOverflyMark) && ident[7] == ' ') text += "y";
  return text;
}

void ListLegs() {
  RemoveRepeats();
  screen.PlanLegs.Clear();
  screen.PlanLegs[0] = plan.FlightLegs[0];
  screen.PlanLegs.Add(FromEntry());
  AddPlan();
  SetData.PlanEndLeg = static_cast<int16_t>(screen.PlanLegs.Last());
  AddMissedApproach();
  for (LegRec& entry : screen.PlanLegs) RewriteIdent(entry.Ident);
  MeasureEntries();
  AddAlternateSection();
}
