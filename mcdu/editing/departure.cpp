/*
 * Puts a runway, a SID and its transition into the plan and keeps SetData, the legs and the rows
 * of ROUTE in step. A change first removes the parts it replaces, then hands the new legs to
 * AddWpt as a line of text, and clears up the emptied rows afterwards. The active leg is settled
 * last: row 1 on a plan that is not flown, otherwise the waypoint the aircraft was already flying
 * to. Where there is no SID, SettleInitialClimb supplies the beginning of the plan.
 */
#include "mcdu/editing/departure.h"

#include <cmath>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/editing/leg_lines.h"
#include "mcdu/editing/procedure_legs.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/flightplan/runways.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

void TuneDepartureIls() {
  const NavaidRec* ils = FindRunwayIls(SetData.OrigIcao.Trim(), SetData.OrigRwy.Trim());
  if (!ils || ils->Freq == 0 || !aircraft.OnGround || side.ShowSecondary) return;
  WriteOffsetI(offset::kNav1Frequency, FrequencyWord(ils->Freq));
  WriteOffsetI(offset::kTakeRadios, kAllRadios);
  // The variation is added to the runway's course, and Norm360 brings the sum back into the
  // circle: 355 with 10 gives 5.
  WriteOffsetI(offset::kNav1Course, Norm360(SetData.OrigRwyCourse + aircraft.AcMagVar));
  fsRequest();
}

// Once the climb is gone, the gap behind it has moved up to row 1, which is why the same row is
// tested again.
void RemoveInitialClimb() {
  const List<LegRec>& legs = plan.FlightLegs;
  const LegRec& first = legs[1];
  if (!(first.Code & kLegAltitude) || first.Kind != 0) return;
  RemoveLeg(1);
  // Directly before the arrival the gap is also the one that stands for the missing route.
  if (IsDiscontinuity(legs[1]) && !IsOfArrival(legs[2])) RemoveLeg(1);
}

// Looks for the entry without a runway under SetData.SidName, so InsertSid must store the name
// before it calls this. If several entries match, the last one counts.
std::string WithCommonRoute(const ProcRec& sid) {
  constexpr size_t kHead = 3;  // "2> "
  std::string common;
  for (const ProcRec& entry : routes.ProcTransAll) {
    if (entry.Name == SetData.SidName.Trim() && entry.Runway.Blank()) common = Trim(entry.Legs.Full().substr(kHead));
  }
  return sid.Legs.Str() + " " + common;
}

// Legs inserted at the active one would be flown first. They are passed over when the waypoint that the aircraft was
// flying to is among them or follows them.
void GoOnTo(const LegRec& waypoint) {
  const List<LegRec>& legs = plan.FlightLegs;
  // With the active leg in row 2 and two new SID legs before the old waypoint, the search ends at
  // row 4 and that becomes active. If it ends at another waypoint, ActiveLeg stays as it was.
  int row = SetData.ActiveLeg;
  while (legs[row].Ident != waypoint.Ident && IsSidLeg(legs[row])) ++row;
  if (legs[row].Ident == waypoint.Ident && HasPosition(waypoint)) SetData.ActiveLeg = static_cast<int16_t>(row);
}

}  // namespace

void SetDepartureRunway(const RunwayRec& runway) {
  const std::string designator = RunwayDesignator(runway.Name.Full());
  // Compared before the new designator is stored, or the change of runway would go unnoticed.
  if (SetData.OrigRwy != designator && HasSid()) RemoveSid();
  SetData.OrigRwy = designator;
  SetData.OrigLat = runway.Lat;
  SetData.OrigLon = runway.Lon;
  SetData.OrigRwyCourse = PlannedCourse(runway);
  SetData.OrigElevation = PlannedElevation(runway);
  SetData.OrigRwyLength = PlannedLength(runway);
  predictions.RecalcRequest = kRunwayChanged;
  // Comes last because it reads the runway and course stored above.
  TuneDepartureIls();
}

void InsertSid(const ProcRec& sid) {
  if (HasSid()) RemoveSid();  // one that has no legs left still has its rows
  RemoveInitialClimb();
  SetData.SidName = sid.Name.Trim();
  SetData.SidTrans = "";
  if (!sid.Legs.Blank()) AddWpt(WithCommonRoute(sid));
  RemoveEmptyRouteExtra(-1);
  if (!PlanIsFlown()) SetData.ActiveLeg = 1;
  InsertSidRows();
  TidyUnfinishedPlan();
}

void InsertSidTransition(const ProcRec& transition) {
  // A copy, since the removal and the insertion below move the legs and another one may then stand
  // in this row.
  const LegRec active = plan.FlightLegs[SetData.ActiveLeg];
  RemoveParts({Part::sidTransition});
  SetData.SidTrans = Contains(transition.Runway, "-") ? "" : transition.Runway.Trim();
  AddWpt("3" + std::string(transition.Legs.Full().substr(1)));
  RemoveEmptyRouteExtra(-1);
  if (PlanIsFlown()) {
    GoOnTo(active);
  } else {
    SetData.ActiveLeg = 1;
  }
}

bool HasSid() {
  return !SetData.SidName.Blank() || SetData.ProcFlags & kSidBit;
}

void RemoveSid() {
  RemoveParts({Part::sid, Part::sidTransition});
  SetData.SidName = "";
  SetData.SidTrans = "";
  CleanUpRouteExtra();
  SetData.ProcFlags &= ~(kSidBit | kSidTransitionBit);
  TidyUnfinishedPlan();
}

// Taking the old climb out first lets this be called repeatedly: the height follows the present
// elevation and climbs do not pile up. With a SID nothing is put back.
void SettleInitialClimb() {
  constexpr double kHeight = 1500, kStep = 10;  // ft
  RemoveInitialClimb();
  if (HasSid()) return;
  // The gap goes in first and the climb then pushes it down to row 2. A gap that is already there,
  // such as the one kept before an arrival, is used again.
  if (!IsDiscontinuity(plan.FlightLegs[1])) InsertLeg(1, DiscontinuityLeg());
  // Rounded down to whole tens: an elevation of 364 ft gives 1864, and so 1860.
  InsertLeg(1, AltitudeLeg(kStep * std::floor((SetData.OrigElevation + kHeight) / kStep)));
}
