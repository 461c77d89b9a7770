#include "mcdu/guidance/lateral/holding.h"

#include <algorithm>
#include <string_view>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kOverFix = 0.3, kNearFix = 1.5;  // NM

// By the direction from which the aircraft comes to the fix: direct, parallel or teardrop. Worked out again until the
// fix is near, because a hold far ahead is reached from another side than where the aircraft is now.
void ChooseEntry() {
  constexpr double kNear = 5;                                       // NM
  constexpr double kDirect = 70, kTeardrop = 110, kOpposite = 179;  // deg
  HoldRec& hold = flight.HoldData;
  const GeoPoint fix{hold.FixLat, hold.FixLon};
  if (hold.Active || hold.Fix.Blank() || DistanceTo(fix) <= kNear) return;
  const double course = Norm360(Course(AircraftPosition(), fix) + aircraft.AcMagVar);
  double angle = AngleDiff(course, hold.InboundCourse);
  if (!(hold.Turn == "R")) angle = -angle;
  hold.Entry = angle > kDirect && angle < kOpposite ? "P" : angle < -kTeardrop ? "T" : "D";
}

}  // namespace

void PrepareHold() {
  const List<LegRec>& legs = plan.FlightLegs;
  HoldRec& hold = flight.HoldData;
  const int row = NextHoldRow();
  const bool ahead = row != 0;
  if (ahead && !HoldIsAt(legs[row])) TakeHoldDefaults(legs, row, std::abs(legs[row].Speed));
  hold.Armed = ahead ? -1 : 0;
  if (row != std::max<int>(SetData.ActiveLeg, 1)) {
    hold.Active = false;
    hold.Phase = 0;
    flight.HoldExit = 0;
  }
  if (ahead) ChooseEntry();
}

HoldPattern::HoldPattern(const LegRec& leg, const GeoPoint& start)
    : fix(PointOf(leg)),
      start(start),
      inboundCourse(Norm360(flight.HoldData.InboundCourse - aircraft.AcMagVar)),
      side(flight.HoldData.Turn == "R" ? 1 : -1) {}

double HoldPattern::Outbound() const {
  return Norm360(inboundCourse + 180);
}

// NM beyond the fix in the direction of the inbound course; negative before it.
double HoldPattern::PastFix() const {
  return DistanceTo(fix) * SinD(90 + inboundCourse - Course(fix, AircraftPosition()));
}

LegFlight HoldPattern::Fly() {
  constexpr double kTeardropAngle = 30;  // deg from the outbound course, towards the pattern
  constexpr int kReturnAtOnce = 2;
  if (!flight.HoldData.Active) return Approach();
  if (flight.HoldExit == kReturnAtOnce) return ReturnAtOnce();
  switch (flight.HoldData.Phase) {
    case turnOutbound:
      return {TurnOutbound()};
    case outbound:
    case parallel:
      return {FlyOutbound(Outbound())};
    case teardrop:
      return {FlyOutbound(Norm360(Outbound() - side * kTeardropAngle))};
    case turnInbound:
      return {TurnInbound()};
    default:
      return FlyInbound();
  }
}

void HoldPattern::Begin(Phase phase) {
  guidance.Memory.ParallelReturn = flight.HoldData.Phase == parallel;
  guidance.Memory.HoldLat = aircraft.AcLat;
  guidance.Memory.HoldLon = aircraft.AcLon;
  flight.HoldData.Phase = phase;
}

// An aircraft that has missed the fix, or has passed it before the hold was planned, turns back to it.
LegFlight HoldPattern::Approach() {
  if (InFlight() && DistanceTo(fix) < kNearFix) {
    const char entry = flight.HoldData.Entry.First();
    flight.HoldData.Active = true;
    Begin(entry == 'P' ? parallel : entry == 'T' ? teardrop : turnOutbound);
  }
  const PathSteering path = Steer(start, fix, 0);
  return {path.PastEnd() ? Direct(fix) : path.track};
}

LegFlight HoldPattern::ReturnAtOnce() {
  const double track = Direct(fix);
  return DistanceTo(fix) < kOverFix ? Leave(track) : LegFlight{track};
}

double HoldPattern::TurnOutbound() {
  const Turn turn = TurnTo(Outbound(), side);
  if (turn.done) Begin(outbound);
  return turn.track;
}

// Measured by distance, so that a pause or a faster simulation does no harm.
double HoldPattern::FlyOutbound(double track) {
  const HoldRec& hold = flight.HoldData;
  // The leg begins abeam the fix at the earliest, or the turn inbound would find the fix behind the aircraft.
  if (hold.Phase == outbound && PastFix() > kNearFix) {
    Begin(outbound);
    return track;
  }
  const GeoPoint begun{guidance.Memory.HoldLat, guidance.Memory.HoldLon};
  const bool over = hold.LegTime > 0 ? DistanceTo(begun) >= aircraft.AcGroundSpeed * hold.LegTime / 60
                                     : DistanceTo(fix) >= hold.LegDistance;
  if (over) Begin(turnInbound);
  return track;
}

// From a parallel entry the aircraft comes back to the fix across the pattern.
double HoldPattern::TurnInbound() {
  const bool across = guidance.Memory.ParallelReturn;
  const Turn turn = across ? TurnTo(Course(AircraftPosition(), fix), -side) : TurnTo(inboundCourse, side);
  if (turn.done) Begin(inbound);
  return turn.track;
}

LegFlight HoldPattern::FlyInbound() {
  constexpr double kLongEnough = 30;  // NM
  const PathSteering path = Steer(Moved(fix, Outbound(), kLongEnough), fix, 0);
  if (DistanceTo(fix) >= kOverFix && !path.PastEnd()) return {path.track};
  if (flight.HoldExit != 0) return Leave(path.track);
  if (DistanceTo(fix) < std::max(kMissed, 2 * TurnRadius())) {  // an entry may end a turn's width aside
    Begin(turnOutbound);
  } else {  // nobody has steered it for a while: rather than fly its circuits out there, it enters the hold anew
    flight.HoldData.Active = false;
    flight.HoldData.Phase = 0;
  }
  return {path.track};
}

// A hold at the end of the plan goes on.
LegFlight HoldPattern::Leave(double track) {
  const List<LegRec>& legs = plan.FlightLegs;
  flight.HoldExit = 0;
  int next = SetData.ActiveLeg + 1;
  if (IsDiscontinuity(legs[next])) ++next;
  if (!legs.Has(next)) {
    Begin(turnOutbound);
    return {track};
  }
  HoldRec& hold = flight.HoldData;
  hold.Active = false;
  hold.Armed = 0;
  hold.Phase = 0;
  hold.Entry = "";
  return {track, true};
}
