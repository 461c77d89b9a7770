// AIRWAYS FROM a waypoint: each row is checked as it is entered, and INSERT puts them all into the plan.
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/airway_point.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/routes/airways.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// Each row goes on from the fix at which the one before it ends. Blank: that one has no end.
AirwayStart StartOf(size_t row) {
  if (row == 1) return StartAt(plan.FlightLegs[SetData.SelectedLeg]);
  FindAirway(side.AwyVia[row - 1], StartOf(row - 1), side.AwyTo[row - 1]);
  return StartAt(routes.AwySegment[routes.AwySegment.Last()]);
}

// The ident with which the row's airway ends when it is followed to the fix; empty: it does not lead there.
std::string EndOf(size_t row, const std::string& fix) {
  FindAirway(side.AwyVia[row], StartOf(row), fix);
  return routes.AwySegment.Has(2) ? routes.AwySegment[routes.AwySegment.Last()].Ident.Str() : "";
}

void EnterVia(size_t row) {
  side.AwyVia[row].clear();
  if (side.ScratchText.empty() || (row > 1 && side.AwyTo[row - 1].empty())) return;
  const std::string airway = TakeEntry();
  side.AwyTo[row].clear();
  const AirwayStart start = StartOf(row);
  FindAirway(airway, start, start.Ident.Trim());
  if (routes.AwySegment.Empty()) return Refuse(kNotInDatabase);
  side.AwyVia[row] = airway;
}

void EnterTo(size_t row) {
  const std::string fix = TakeEntry();
  side.AwyTo[row] = EndOf(row, fix);
  if (!fix.empty() && side.AwyTo[row].empty()) Refuse(kAirwayInvalid);
}

bool IsAt(const LegRec& leg, const AirwayStart& fix) {
  return leg.Ident == fix.Ident.Trim() && GCDistance(leg.Lat, leg.Lon, fix.Lat, fix.Lon) < kSameFixWithin;
}

// Rows 2 to 4 go on from the leg with which the row before has ended.
void MoreAirways(int end) {
  for (size_t row = 2; row <= kAirwayRows; ++row) {
    const AirwayStart from = StartAt(plan.FlightLegs[end]);
    FindAirway(side.AwyVia[row], from, side.AwyTo[row]);
    if (!routes.AwySegment.Has(2)) return;
    if (IsAt(plan.FlightLegs[end + 1], from)) ++end;  // the plan's own next waypoint, which is to be merged with it
    SetData.SelectedLeg = static_cast<int16_t>(end);
    const int behind = RowBehind(end);
    end = behind - 1 + InsertAirwayLegs(behind, side.AwyVia[row], 2);
  }
}

void InsertRows() {
  if (EndOf(1, side.AwyTo[1]).empty()) {
    ShowPage("LRWPT");
    return Refuse();
  }
  exec(Exec::begin);
  const int behind = RowBehind(SetData.SelectedLeg);
  const int inserted = InsertAirwayLegs(behind, side.AwyVia[1], 2);
  MoreAirways(behind - 1 + inserted);
  RemoveEmptyRouteExtra(-1);  // an airway that ends at the plan's next waypoint leaves that one its constraints
  predictions.PredictionsDue = true;
  side.ScratchText.clear();
  side.LegsScroll = static_cast<int16_t>(side.LegsScroll + inserted);
  ShowPage("LEGS");
}

}  // namespace

bool AirwaysFromKeys(int key) {
  if (key >= L1 && key <= L4) EnterVia(static_cast<size_t>(key));
  if (key >= R1 && key <= R4) EnterTo(static_cast<size_t>(LineOf(key)));
  if (key == L6) ShowPage("LRWPT");
  if (key == R6) InsertRows();
  return true;
}
