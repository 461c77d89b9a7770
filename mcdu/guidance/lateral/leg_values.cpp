#include "mcdu/guidance/lateral/leg_values.h"

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/guidance/lateral/plan_upkeep.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

bool OwnInboundCourse(const LegRec& leg) {
  return leg.Code & (kLegHold | kLegHeading | kLegCourse) || IsCourseFix(leg);
}

bool OwnCourse(const LegRec& leg) {
  return leg.Code & (kLegHeading | kLegCourse);
}

// MHz or kHz of the navaid that the leg stands for; idents repeat round the world.
float FrequencyAt(const LegRec& leg) {
  constexpr double kSamePlace = 10;  // NM
  constexpr float kNone = -1;
  if (leg.Ident.Blank()) return kNone;
  const List<NavaidRec> found = SearchNavs(leg.Ident.Trim(), 1, "VOR NDB", 0, leg.Lat, leg.Lon);
  if (found.Empty() || GCDistance(leg.Lat, leg.Lon, found[1].Lat, found[1].Lon) > kSamePlace) return kNone;
  return found[1].Freq;
}

// Each leg from the one before.
void MeasureLegs(List<LegRec>& legs) {
  const LegRec* previous = HasPosition(legs[0]) ? &legs[0] : nullptr;
  bool first = true;
  for (LegRec& leg : legs) {
    leg.SegDist = leg.LegDist = 0;
    const bool fixed = HasPosition(leg);
    if (!OwnInboundCourse(leg)) leg.InbdCourse = 0;
    if (!fixed && !OwnCourse(leg)) leg.Course = 0;
    if (!fixed) continue;
    if (previous) {
      leg.LegDist = static_cast<float>(GCDistance(previous->Lat, previous->Lon, leg.Lat, leg.Lon));
      if (!first) leg.SegDist = leg.LegDist;
      if (leg.LegDist > 0 && !OwnInboundCourse(leg)) {
        leg.InbdCourse = Whole<int16_t>(10 * Norm360(CourseTo(leg.Lat, leg.Lon, previous->Lat, previous->Lon)));
      }
    }
    if (leg.Freq == 0) leg.Freq = FrequencyAt(leg);
    previous = &leg;
    first = false;
  }
}

// Each leg towards the next one and the end.
void LookAhead(List<LegRec>& legs) {
  const LegRec* next = nullptr;
  float rest = 0;
  for (int i = legs.Last(); i >= 1; --i) {
    LegRec& leg = legs[i];
    leg.CumDist = rest;
    rest += leg.SegDist;
    if (!HasPosition(leg)) continue;
    if (next && !OwnCourse(leg)) {
      // A hold lies at the place of its fix; from both the way leads on to the leg behind.
      const bool apart = next->SegDist > 0;
      leg.Course = apart ? static_cast<float>(CourseTo(leg.Lat, leg.Lon, next->Lat, next->Lon)) : next->Course;
    }
    next = &leg;
  }
}

// Once the flight has begun, the way to the next fix begins at the aircraft.
void MeasureFromAircraft(List<LegRec>& legs) {
  const bool flown = FlightUnderWay() && !plan.SecondaryShown;
  bool nextFix = flown;
  float distance = 0;
  for (int i = 1; i <= legs.Last(); ++i) {
    LegRec& leg = legs[i];
    leg.DistToGo = 0;
    if (i < SetData.ActiveLeg) continue;
    if (nextFix && HasPosition(leg)) {
      leg.LegDist = static_cast<float>(DistanceTo(PointOf(leg)));
      nextFix = false;
    }
    distance += leg.LegDist;
    leg.DistToGo = distance;
    if (Descending() && !plan.SecondaryShown) leg.Phase = kDescentPhase;
  }
}

// While a gap is the active leg, the way to the next fix is still to be flown.
void BridgeActiveGap(List<LegRec>& legs) {
  int next = SetData.ActiveLeg;
  while (next < legs.Last() && !HasPosition(legs[next])) ++next;
  for (int i = SetData.ActiveLeg; i < next; ++i) legs[i].CumDist = legs[next].LegDist + legs[next].CumDist;
}

void LeaveNothingToGo(List<LegRec>& legs) {
  for (int i = SetData.ActiveLeg; i <= legs.Last(); ++i) legs[i].LegDist = legs[i].CumDist = legs[i].DistToGo = 0;
}

void AimAtActiveLeg(const LegRec& leg) {
  constexpr double kSlow = 100, kUsualSpeed = 250;  // kt; a time at taxi speed says nothing
  if (!HasPosition(leg)) {
    flight.ActiveBearing = 0;
    flight.ActiveFixTtg = 0;
    return;
  }
  const GeoPoint position = AircraftPosition();
  const double speed = aircraft.AcGroundSpeed < kSlow ? kUsualSpeed : aircraft.AcGroundSpeed;
  flight.ActiveBearing = static_cast<float>(CourseTo(position.Lat, position.Lon, leg.Lat, leg.Lon));
  flight.ActiveFixTtg = DistanceTo(PointOf(leg)) / speed * 3600;
}

}  // namespace

void UpdateLegValues() {
  List<LegRec>& legs = plan.FlightLegs;
  MeasureLegs(legs);
  LookAhead(legs);
  MeasureFromAircraft(legs);
  BridgeActiveGap(legs);
  if (predictions.FlightOver && !plan.SecondaryShown) LeaveNothingToGo(legs);
  if (!plan.SecondaryShown) AimAtActiveLeg(legs.Empty() ? LegRec{} : legs[SetData.ActiveLeg]);
}
