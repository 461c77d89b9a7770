#include "mcdu/flightplan/leg_list.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <string>
#include <string_view>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

// Of the time at which it was passed; the other entries hold the time to go. Midnight may lie between.
int16_t EtaOf(const LegRec& passed) {
  constexpr int kDay = 8640;  // 10 s
  const int eta = Whole(passed.Eta - aircraft.SimTime / 10);
  return static_cast<int16_t>(eta > kDay / 2 ? eta - kDay : eta);
}

// The origin until a waypoint has been passed, and for a secondary plan that is not a way on for this flight.
LegRec FromEntry() {
  const LegRec& from = flight.FromLeg;
  const bool nextFlight = plan.SecondaryShown && aircraft.OnGround && SetData.ActiveLeg <= 1;
  const bool otherFlight = ShownPlanBeginsElsewhere() || nextFlight;
  const bool atOrigin = from.Ident.First() == 0 || from.Ident.Blank() || otherFlight;
  LegRec entry = atOrigin ? ClearedLeg() : from;
  if (atOrigin) {
    const bool runwayKnown = Val(SetData.OrigRwy.Trim()) != 0;
    entry.Ident = std::string(SetData.OrigIcao.Full()) + (runwayKnown ? SetData.OrigRwy.Str() : "");
    entry.AltCstr = static_cast<float>(SetData.OrigElevation);
    entry.Lat = SetData.OrigLat;
    entry.Lon = SetData.OrigLon;
  }
  const bool begun = !aircraft.OnGround || flight.FlightPhase > kClimbPhase;
  if (!atOrigin || (begun && !otherFlight)) entry.Eta = EtaOf(from);
  entry.Code = 0;
  return entry;
}

void AddPseudoWaypoint(List<LegRec>& list, LegRec point) {
  constexpr std::string_view kBesideLegs = "(LIM)(DECEL)(T/C)(T/D)";  // any other takes a leg's place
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

void AddPseudoWaypoints(List<LegRec>& list, int row) {
  for (const LegRec& point : predictions.PublishedPseudoLegs) {
    if (point.Code == row) AddPseudoWaypoint(list, point);
  }
}

// The pattern between two passages of its fix, or before the first one.
void AddHold(List<LegRec>& list, const LegRec& leg) {
  LegRec pattern = leg;
  pattern.Ident = "HOLD " + flight.HoldData.Turn.Str();
  pattern.Name = "";  // its marks are those of the fix
  if (ShownHoldIsFlown()) list.Add(leg);
  list.Add(pattern);
  list.Add(leg);
}

void AddPlan(List<LegRec>& list, bool withPseudoWaypoints) {
  const List<LegRec>& legs = plan.FlightLegs;
  const bool predicted = withPseudoWaypoints && !plan.SecondaryShown && !ifexec() && CduData.ZeroFuelWeight > 1;
  // After a go-around the plan ends with its last fix once more, for the hold, which is listed when its turn has come.
  const bool holdToCome = (legs[legs.Last()].Code & kLegHold) && SetData.ActiveLeg != legs.Last();
  const int last = legs.Last() - (flight.MissedAppActive && !plan.SecondaryShown && holdToCome ? 1 : 0);
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= last; ++i) {
    if (predicted) AddPseudoWaypoints(list, i);
    if (IsRepeatedLeg(i)) continue;
    const LegRec entry = EntryOf(legs, i);
    if (entry.Code & kLegHold) {
      AddHold(list, entry);
    } else if (!Contains(entry.Ident, kArcMark)) {
      list.Add(entry);
    }
  }
}

void AddMissedApproach(List<LegRec>& list) {
  for (LegRec leg : plan.MissedLegs) {
    leg.Kind = kKindMissedApproach;
    list.Add(leg);
  }
}

// Distances between the fixes; an entry without a place of its own lies on the way and has none.
void MeasureEntries(List<LegRec>& list) {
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

void AddMark(List<LegRec>& list, const char* mark) {
  LegRec entry;
  entry.Ident = mark;
  list.Add(entry);
}

// The way goes on from the destination.
void AddAlternateLegs(List<LegRec>& list) {
  double lat = SetData.DestLat, lon = SetData.DestLon;
  double seconds = 10.0 * plan.FlightLegs[plan.FlightLegs.Last()].Eta;
  for (LegRec leg : plan.AltnLegs) {
    leg.Name = kAlternateMark;  // the route finder leaves it out at the first fix
    leg.LegDist = 0;
    if (HasPosition(leg)) {
      leg.LegDist = static_cast<float>(GCDistance(lat, lon, leg.Lat, leg.Lon));
      seconds += leg.LegDist * kDiversionPace;
      lat = leg.Lat;
      lon = leg.Lon;
    }
    Assign(leg.Eta, seconds / 10);
    list.Add(leg);
  }
}

void AddAlternateSection(List<LegRec>& list) {
  AddMark(list, kEndOfPlan);
  if (!IdentSet(SetData.AltnIcao)) return AddMark(list, kNoAlternate);
  AddMark(list, kAlternateStart);
  if (plan.AltnLegs.Empty()) {
    AddMark(list, kAlternateGap);
  } else {
    AddAlternateLegs(list);
  }
  AddMark(list, kAlternate);
  AddMark(list, kEndOfAlternate);
}

}  // namespace

LegList ListPlan(bool withPseudoWaypoints) {
  LegList listed;
  List<LegRec>& list = listed.Entries;
  list[0] = plan.FlightLegs[0];
  list.Add(FromEntry());
  AddPlan(list, withPseudoWaypoints);
  listed.PlanEnd = list.Last();
  AddMissedApproach(list);
  for (LegRec& entry : list) RewriteIdent(entry.Ident);
  MeasureEntries(list);
  AddAlternateSection(list);
  return listed;
}

LegRec EntryOf(const List<LegRec>& legs, int row) {
  LegRec entry = legs[row];
  Assign(entry.Extra, legs.Last() - row);
  return entry;
}

int RowOfEntry(const List<LegRec>& legs, const LegRec& entry, const std::function<bool(int)>& fits) {
  const auto away = [listed = legs.Last() - entry.Extra](int row) { return std::abs(row - listed); };
  int nearest = 0;
  for (int row = 1; row <= legs.Last(); ++row)
    if (fits(row) && (nearest == 0 || away(row) < away(nearest))) nearest = row;
  return nearest;
}

bool IsRepeatedLeg(int row) {
  const List<LegRec>& legs = plan.FlightLegs;
  if (row < legs.Last()) return IsDiscontinuity(legs[row]) && IsDiscontinuity(legs[row + 1]);
  const bool repeated = row > 1 && IsOneFix(legs[row - 1], legs[row]);
  return repeated && !(legs[row].Code & kLegHold) && SetData.ActiveLeg != row;
}

void RewriteIdent(Text<8>& ident) {
  if (Contains(ident, "(INTC")) ident = "INTCPT";
  if (Contains(ident, "(RW")) ident = ident.Str().substr(1);
}
