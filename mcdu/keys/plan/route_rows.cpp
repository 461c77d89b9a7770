#include "mcdu/keys/plan/route_rows.h"

#include <algorithm>
#include <string>

#include "mcdu/common/messages.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/entry.h"
#include "mcdu/flightplan/airway_point.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/modification.h"
#include "mcdu/routes/airway_choices.h"
#include "mcdu/routes/airways.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr char kDirectVia[] = "DIRECT";

// Drops the later rows too.
void MakeBlank(int row) {
  plan.RouteExtra.Resize(row - 1);
  plan.RouteExtra.Resize(row);
}

// Listing

// The number of the airway fix from which the row goes on; 0: none.
int32_t FixBefore(int row) {
  return AirwayPointOf(plan.RouteExtra[row - 1]).value_or(AirwayPoint{}).FixNo;
}

void ListAirways(int row) {
  if (row == 1) return ShowAirways();
  List<RouteExtraRec>& rows = plan.RouteExtra;
  if (!rows.Has(row)) rows.Resize(row);
  InsertAirway(FixBefore(row), rows[row].Via.Blank() ? "" : "-" + rows[row].Via.Str());
}

// true: airways lead to the fix as well, and the pilot chooses on AIRWAYS.
bool OfferAirways(int row, const std::string& fix) {
  const int32_t from = FixBefore(row);
  if (row == 1 || from == 0) return false;
  InsertAirway(from, fix);
  return routes.AwyEntries.Last() > 1;  // the last line is the direct way
}

// Deleting

void DeleteRow(int row) {
  if (plan.RouteExtra[row].Via.Blank() && plan.RouteExtra[row].To.Blank()) return Refuse();
  side.ScratchText.clear();
  exec(Exec::begin);
  const bool sidRow = plan.RouteExtra[row].RowTag & kSidBit;
  if (sidRow) {
    SetData.SidName = SetData.SidTrans = "";
    SetData.ProcFlags &= ~(kSidBit | kSidTransitionBit);
    RemoveLegsIf([](const LegRec& leg) { return leg.Kind & kSidBit; });
  }
  RemoveEmptyRouteExtra(row);
  CleanUpRouteExtra();
  if (!side.ShowSecondary) UpdateGuidance();
  if (!sidRow) {
    MakeBlank(row);
    RemoveEmptyRouteExtra(-1);
    CleanUpRouteExtra();
  }
  ShowPage("ROUTE");
}

// Entries

// Takes the legs of this and the later rows away, and selects the place where the row's new ones go.
void MakeRoomForLegs(int row) {
  RemoveEmptyRouteExtra(row);
  int last = 0;
  for (int i = 1; i <= plan.FlightLegs.Last(); ++i) {
    const LegRec& leg = plan.FlightLegs[i];
    if (leg.Kind > 0 && leg.Kind < TagOfRow(row) && !(leg.Code & kLegDestinationEnd)) last = i;
  }
  if (!PlanIsFlown()) SetData.ActiveLeg = 1;
  SetData.SelectedLeg = static_cast<int16_t>(last + 1);
}

// A blank row follows, for the next entry.
void EndRowAt(int row, const AirwayPoint& point) {
  RouteExtraRec& filled = plan.RouteExtra[row];
  filled.FixRecNo = point.FixNo;
  filled.Lat = point.Fix.Lat;
  filled.Lon = point.Fix.Lon;
  MakeBlank(row + 1);
}

// The selected leg becomes the row's. One at the same fix that follows will soon be merged with it.
void GiveLegTo(int row) {
  LegRec &leg = plan.FlightLegs[SetData.SelectedLeg], &next = plan.FlightLegs[SetData.SelectedLeg + 1];
  leg.Kind = TagOfRow(row);
  if (next.Kind == 0 && IsOneFix(leg, next)) next.Kind = leg.Kind;
}

// false: the fix gives no leg.
bool GoDirect(int row, const std::string& fix) {
  const auto point = FindAirwayPoint(fix);
  plan.LookupRefLat = point ? point->Fix.Lat : 0;
  plan.LookupRefLon = point ? point->Fix.Lon : 0;
  plan.AutoPickNearest = true;
  const int last = plan.FlightLegs.Last();
  WptInput(fix);
  plan.AutoPickNearest = false;
  if (side.ScratchText == fix) side.ScratchText.clear();  // an answer stays
  if (plan.FlightLegs.Last() > last) GiveLegTo(row);
  if (!point) {
    if (side.ScratchText.empty()) Refuse(kAirwayInvalid);
    return false;
  }
  plan.RouteExtra[row].Via = kDirectVia;
  plan.RouteExtra[row].RowTag = TagOfRow(row);
  EndRowAt(row, *point);
  return true;
}

// The first of the new legs repeats the fix of the row before; the next tidying merges the two. false: the airway does
// not lead to the fix.
bool FollowAirway(int row, const std::string& fix) {
  const std::string airway = plan.RouteExtra[row].Via.Str();
  predictions.PredictionsDue = true;
  FindAirway(airway, StartAt(plan.RouteExtra[row - 1]), fix);
  if (!routes.AwySegment.Has(2)) {
    Refuse(kAirwayInvalid);
    return false;
  }
  MakeRoomForLegs(row);
  const int count = InsertAirwayLegs(SetData.SelectedLeg, airway, 1, TagOfRow(row));
  if (const auto point = AirwayPointOf(plan.FlightLegs[SetData.SelectedLeg + count - 1])) {
    EndRowAt(row, *point);
  } else {
    MakeBlank(row);
    MakeBlank(row + 1);
  }
  return true;
}

enum class Offer { airways, none };

// false: the fix is refused.
bool TakeFix(int row, const std::string& fix, Offer offer) {
  List<RouteExtraRec>& rows = plan.RouteExtra;
  if (rows[row].RowTag < 1 || rows[row].RowTag >= TagOfRow(row)) rows.Resize(row);
  rows[row].To = fix;
  const Text<15> via = rows[row].Via;
  if (!via.Blank() && via != kDirectVia && via != SetData.SidName.Trim()) return FollowAirway(row, fix);
  MakeRoomForLegs(row);
  if (offer == Offer::none || !OfferAirways(row, fix)) return GoDirect(row, fix);
  rows[row].To = "";
  return true;
}

void EnterFix(int row, const std::string& fix, Offer offer) {
  Modify([&] {  // before the first change, so that ERASE brings the rows back too
    const List<LegRec> legs = plan.FlightLegs;
    const List<RouteExtraRec> rows = plan.RouteExtra;
    const int16_t active = SetData.ActiveLeg;
    if (TakeFix(row, fix, offer)) return true;
    plan.FlightLegs = legs;
    plan.RouteExtra = rows;
    SetData.ActiveLeg = active;
    return false;
  });
  if (side.CurrentPage != "AIRWAYS") ShowPage("ROUTE");
}

// false: it does not pass the fix of the row before.
bool EnterAirway(int row, const std::string& airway) {
  SetData.RouteActivated = false;
  SetData.RouteModified = false;
  MakeBlank(row);
  RemoveEmptyRouteExtra(row);
  const AirwayStart from = StartAt(plan.RouteExtra[row - 1]);
  FindAirway(airway, from, from.Ident.Trim());
  const bool passes = !routes.AwySegment.Empty();
  if (passes) {
    plan.RouteExtra[row].Via = airway;
    plan.RouteExtra[row].RowTag = TagOfRow(row);
    predictions.PredictionsDue = true;
  }
  ShowPage("ROUTE");
  return passes;
}

// Keys

// fix: what was typed behind the airway and a ".".
void ViaKey(int row, const std::string& fix) {
  if (side.ScratchText.empty()) return ListAirways(row);
  if (row == 1) return EnterFix(row, TakeEntry(), Offer::none);
  const bool passes = EnterAirway(row, TakeEntry());
  if (!fix.empty()) EnterFix(row, fix, Offer::airways);
  if (!passes) Refuse(kAirwayInvalid);  // no line shows that the row has stayed without it
}

void ToKey(int row, Offer offer) {
  if (!side.ScratchText.empty()) return EnterFix(row, TakeEntry(), offer);
  if (plan.RouteExtra[row].To.Blank()) return ListAirways(row);
  side.ScratchText = plan.RouteExtra[row].To.Str();
}

// The scratchpad keeps what stands before the first "."; this is the rest.
std::string SplitEntry() {
  const size_t dot = side.ScratchText.find('.');
  if (dot == std::string::npos) return "";
  const std::string entry = side.ScratchText;
  side.ScratchText.resize(dot);
  return entry.substr(dot + 1);
}

int RowOfKey(int key) {
  constexpr int kRowsOnPage = 5, kLinesAboveFirstRow = 3;
  return (std::max<int>(side.RoutePage, 1) - 1) * kRowsOnPage + LineOf(key) - kLinesAboveFirstRow;
}

}  // namespace

void RouteRowKey(int key) {
  const std::string behindDot = SplitEntry();
  const bool direct = side.ScratchText == kDirectVia && !behindDot.empty();
  if (direct) side.ScratchText = behindDot;
  if (key == R6) {
    SetData.RouteActivated = true;
    SetData.RouteModified = true;
    return ShowPage("ROUTE");
  }
  const int row = RowOfKey(key);
  if (key == L6 || !IsLineKey(key) || row > plan.RouteExtra.Last() + 1) return;
  if (ClrKey()) return DeleteRow(row);
  if (direct || (key > L6 && behindDot == "DCT")) return ToKey(row, Offer::none);
  if (key > L6 && behindDot.empty()) return ToKey(row, Offer::airways);
  ViaKey(row, behindDot);
}
