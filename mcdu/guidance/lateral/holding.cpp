#include "mcdu/guidance/lateral/holding.h"

#include <algorithm>
#include <string_view>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/flap_speeds.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kOverFix = 0.3, kNearFix = 1.5;  // NM

// By the direction from which the aircraft comes to the fix: direct, parallel or teardrop. Worked out again until it is
// there, because it may turn round on its way. Near the fix, where it may still be turning, its track counts.
void ChooseEntry() {
  constexpr double kNear = 5;                        // NM
  constexpr double kParallel = 110, kTeardrop = 70;  // deg that the outbound course lies off the nose at most
  HoldRec& hold = flight.HoldData;
  const GeoPoint fix{hold.FixLat, hold.FixLon};
  const double distance = DistanceTo(fix);
  if (hold.Phase != 0 || hold.Fix.Blank() || (distance < kNearFix && !hold.Entry.Blank())) return;
  const double course = distance < kNear ? TrueTrack() : Course(AircraftPosition(), fix);
  double outbound = AngleDiff(hold.InboundCourse + 180, course + aircraft.AcMagVar);
  if (!(hold.Turn == "R")) outbound = -outbound;
  hold.Entry = outbound >= 0 && outbound < kTeardrop ? "T" : outbound < 0 && outbound > -kParallel ? "P" : "D";
}

}  // namespace

void PrepareHold() {
  const List<LegRec>& legs = plan.FlightLegs;
  HoldRec& hold = flight.HoldData;
  const int row = NextHoldRow();
  const bool ahead = row != 0;
  if (ahead && !HoldIsAt(legs[row])) TakeHoldDefaults(legs, row, CleanHoldSpeed());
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

PathSteering HoldPattern::InboundTrack() const {
  constexpr double kLongEnough = 30;  // NM
  return Steer(Moved(fix, Outbound(), kLongEnough), fix, 0);
}

LegFlight HoldPattern::Fly() {
  constexpr double kTeardropAngle = 30;  // deg from the outbound course, towards the pattern
  constexpr int kReturnAtOnce = 2;
  if (flight.HoldData.Active && flight.HoldExit == kReturnAtOnce) return ReturnAtOnce();
  if (!flight.HoldData.Active || flight.HoldData.Phase == 0) return Approach();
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

// An aircraft that has missed the fix, or has passed it before the hold was planned, turns back to it. Once it has the
// fix ahead it flies there: the path, which it reaches only at its end, would lead it past the fix.
LegFlight HoldPattern::Approach() {
  constexpr double kAhead = 20, kNearEnd = 10;  // deg off the nose, NM
  const PathSteering path = Steer(start, fix, 0);
  const double course = Course(AircraftPosition(), fix);
  const bool ahead = DistanceTo(fix) < kNearEnd && std::abs(AngleDiff(course, TrueTrack())) < kAhead;
  const double track = ahead ? course : path.PastEnd() ? Direct(fix) : path.track;
  if (!InFlight() || DistanceTo(fix) >= kNearFix) return {track};
  if (flight.HoldExit != 0) return Leave(track);
  const char entry = flight.HoldData.Entry.First();
  flight.HoldData.Active = true;
  Begin(entry == 'P' ? parallel : entry == 'T' ? teardrop : turnOutbound);
  return {track};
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
  const PathSteering inbound = InboundTrack();
  const double pastFix = inbound.along - inbound.length;
  // The leg begins abeam the fix at the earliest, or the turn inbound would find the fix behind the aircraft.
  if (hold.Phase == outbound && pastFix > kNearFix) {
    Begin(outbound);
    return track;
  }
  const GeoPoint begun{guidance.Memory.HoldLat, guidance.Memory.HoldLon};
  const bool flown = hold.LegTime > 0 ? DistanceTo(begun) >= aircraft.AcGroundSpeed * hold.LegTime / 60
                                      : DistanceTo(fix) >= hold.LegDistance;
  // An aircraft that has entered fast has turned wide, and must have room to come back onto the inbound track.
  const double aside = inbound.cross - 2 * TurnRadius() * (hold.Phase == parallel ? -side : side);
  if (flown && -pastFix >= std::abs(aside)) Begin(turnInbound);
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
  const PathSteering path = InboundTrack();
  if (DistanceTo(fix) >= kOverFix && !path.PastEnd()) return {path.track};
  if (flight.HoldExit != 0) return Leave(path.track);
  // Far aside nobody has steered it for a while. Rather than fly its circuits out there, it enters the hold anew.
  const bool near = DistanceTo(fix) < std::max(kMissed, 2 * TurnRadius());
  Begin(near ? turnOutbound : none);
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
