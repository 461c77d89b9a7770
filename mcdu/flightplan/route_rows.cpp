#include "mcdu/flightplan/route_rows.h"

#include <algorithm>
#include <utility>

#include "mcdu/flightplan/airway_point.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int16_t kSidRowTag = 1;     // RowTag of the SID row and of the row behind it
constexpr char kFirstPlainCode = 10;  // idents below it are discontinuities (8) and legs that guidance removes (0)

bool IsGap(const LegRec& leg) {
  return leg.Ident.First() < kFirstPlainCode;
}

void MarkLegsFromRow(int row) {
  const RouteExtraRec before = plan.RouteExtra[row - 1];
  bool first = true;
  for (LegRec& leg : plan.FlightLegs) {
    if (leg.Kind >= TagOfRow(row) && leg.Kind < kKindApproach) {
      // An airway begins with the fix that the row before it ends with.
      if (std::exchange(first, false) && !before.To.Blank() && leg.Ident == before.To.Trim()) {
        leg.Kind = before.RowTag;
      } else if (const Parts parts = PartsOf(leg); parts.size() > 1) {
        SetParts(leg, {parts.begin() + 1, parts.end()});  // a procedure has it too
      } else {
        leg.Ident = "";
      }
    } else if (IsGap(leg)) {
      leg.Ident = "";
    }
  }
}

void RemoveMarkedLegs() {
  List<LegRec>& legs = plan.FlightLegs;
  while (std::any_of(legs.begin(), legs.end(), IsMarkedForRemoval)) {
    // The gaps around an approach go with it.
    for (int i = 1; i <= legs.Last(); ++i) {
      const bool atApproach = legs[i].Kind == kKindApproach || legs[i - 1].Kind == kKindApproach;
      if (IsGap(legs[i]) && atApproach && !IsHoldGap(legs[i])) legs[i].Ident = "";
    }
    const auto first = std::find_if(legs.begin(), legs.end(), IsMarkedForRemoval);
    RemoveLeg(static_cast<int>(first - legs.begin()) + 1);
  }
}

void MergeEqualNeighbours() {
  List<LegRec>& legs = plan.FlightLegs;
  for (int i = 1; i < legs.Last();) {
    LegRec &earlier = legs[i], &later = legs[i + 1];
    // The active leg may lead back to the fix just passed: a direct-to.
    if (!IsOneFix(earlier, later) || (later.Code & kLegHold) || SetData.ActiveLeg == i + 1) {
      ++i;
    } else if ((earlier.Kind & kSidBit) || (earlier.Code & kLegHold)) {
      MergeInto(i, later);
      RemoveLeg(i + 1);
    } else {
      MergeInto(i + 1, earlier);
      RemoveLeg(i);
    }
  }
}

const LegRec* LastLegOfKind(int16_t kind) {
  const List<LegRec>& legs = plan.FlightLegs;
  for (int i = legs.Last(); i > 0; --i) {
    if (legs[i].Kind == kind) return &legs[i];
  }
  return nullptr;
}

// The fix with which the row ends. Another row may lead to it too; but the airway of the next one begins there, and has
// taken the leg over.
bool PlanHoldsEnd(const RouteExtraRec& row) {
  const auto isOfOtherRow = [&](const LegRec& leg) {
    const bool ofRow = leg.Kind >= TagOfRow(1) && leg.Kind < kKindApproach;
    return ofRow && leg.Kind != row.RowTag && leg.Kind != row.RowTag + TagOfRow(1);
  };
  const List<LegRec>& legs = plan.FlightLegs;
  return std::any_of(legs.begin(), legs.end(),
                     [&](const LegRec& leg) { return leg.Ident == row.To.Trim() && !isOfOtherRow(leg); });
}

// The next row's airway begins there.
void EndRowAtLeg(RouteExtraRec& row, const LegRec& leg) {
  row.To = leg.Ident.Trim();
  row.Lat = leg.Lat;
  row.Lon = leg.Lon;
  row.FixRecNo = AirwayPointOf(leg).value_or(AirwayPoint{}).FixNo;
}

void CleanSidRows() {
  List<RouteExtraRec>& rows = plan.RouteExtra;
  const auto isSidRow = [](const RouteExtraRec& row) { return row.RowTag == kSidRowTag; };
  if (SetData.SidName.Blank()) {
    for (int i = rows.Last(); i > 0; --i) {
      if (isSidRow(rows[i])) rows.Remove(i);
    }
    return;
  }
  const auto sidRow = std::find_if(rows.begin(), rows.end(), isSidRow);
  if (sidRow == rows.end()) return;
  const LegRec* last = nullptr;
  for (const LegRec& leg : plan.FlightLegs) {
    if ((leg.Kind == kKindSid || leg.Kind == kKindSidTransition) && !IsGap(leg)) last = &leg;
  }
  if (last != nullptr) EndRowAtLeg(*sidRow, *last);
  sidRow->Via = SetData.SidName.Str() + "." + sidRow->To.Str();
}

// false: nothing is left of the row's legs.
bool FollowLegs(RouteExtraRec& row) {
  if (row.To.Blank() || PlanHoldsEnd(row)) return true;
  const LegRec* last = LastLegOfKind(row.RowTag);
  if (last == nullptr) return false;
  EndRowAtLeg(row, *last);
  return true;
}

void SetKind(int16_t from, int16_t to) {
  for (LegRec& leg : plan.FlightLegs) {
    if (leg.Kind == from) leg.Kind = to;
  }
}

void RenumberRow(int row) {
  int16_t& present = plan.RouteExtra[row].RowTag;
  const int16_t tag = TagOfRow(row);
  if (present < TagOfRow(1) || present == tag) return;
  SetKind(present, tag);
  present = tag;
}

// Upwards, so that a row's old tag is free again before the next row may need it.
void RenumberRows() {
  for (int i = 1; i <= plan.RouteExtra.Last(); ++i) RenumberRow(i);
}

}  // namespace

void RemoveEmptyRouteExtra(int row) {
  if (row > 0) MarkLegsFromRow(row);
  RemoveMarkedLegs();
  MergeEqualNeighbours();
}

void RemoveLegsIf(const std::function<bool(const LegRec&)>& fits) {
  for (LegRec& leg : plan.FlightLegs) {
    if (fits(leg)) leg.Ident = "";
  }
  RemoveEmptyRouteExtra(-1);
}

void InsertSidRows() {
  List<RouteExtraRec>& rows = plan.RouteExtra;
  RouteExtraRec row;
  row.Via = "";
  row.To = "";
  row.RowFlag = 1;
  row.RowTag = kSidRowTag;
  rows.Insert(1, row);
  rows.Insert(1, row);
  for (int i = rows.Last(); i > 2; --i) RenumberRow(i);  // downwards, as the tags grow
  CleanSidRows();
  CheckforLink(2, rows[1].To.Str());
}

void CleanUpRouteExtra() {
  List<RouteExtraRec>& rows = plan.RouteExtra;
  if (rows.Empty()) return;
  CleanSidRows();
  for (int i = rows.Last(); i > 0; --i) {
    if (rows[i].RowTag != kSidRowTag && !FollowLegs(rows[i])) rows.Remove(i);
  }
  RenumberRows();
}

void CheckforLink(int row, std::string_view fix) {
  List<RouteExtraRec>& rows = plan.RouteExtra;
  if (!rows.Has(row) || !rows.Has(row + 1) || !rows[row].Via.Blank() || !rows[row].To.Blank()) return;
  const RouteExtraRec& direct = rows[row + 1];
  if (direct.Via != "DIRECT" || direct.To != fix) return;
  // Its leg repeats the SID's last one and is merged with it.
  SetKind(direct.RowTag, 0);
  rows.Remove(row + 1);
  rows.Remove(row);
  RenumberRows();
}
