// The altitude that the predicted aircraft climbs or descends to, and whether the descent must begin.
#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/turns.h"
#include "mcdu/flightplan/upper_limits.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/run/run.h"

namespace {

constexpr double kMargin = 2;  // NM; an altitude is reached so far before its fix

double Hundreds(double altitude) {
  return RoundEven(altitude / 100);
}

double ConstraintOf(const LegRec& leg) {
  return std::abs(static_cast<double>(leg.AltCstr));
}

// An altitude to be met: not one to stay above, nor the end of an altitude leg, which the climb passes through. The
// destination is met in any case.
bool IsTarget(const LegRec& leg) {
  if (leg.Code & kLegDestinationEnd) return true;
  return IsMetFromAbove(leg);
}

}  // namespace

void PredictionRun::PlanForUpperLimits() {
  const size_t rows = static_cast<size_t>(PredLegs.Last()) + 2;
  Ceiling.assign(rows, CruiseAlt);
  OffPath.assign(rows, false);
  const double slope = kFeetPerMile * DescentSine;
  const std::vector<UpperLimit> limits = ChooseUpperLimits(PredLegs, in.SetData, in.aircraft, in.flight, slope);
  Way = FlownWay(PredLegs, in.SetData, in.CduData, limits,
                 {StartOfLeg(), 1, Speeds[kDescentPhase], ReferenceSpeed(in.CduData, in.VrefSpeed), slope, in.TurnBank,
                  KnotsOf, AirData});
  for (const UpperLimit& limit : limits) {
    OffPath[limit.Row] = limit.role != UpperLimit::Role::onDescentPath;
    if (limit.role == UpperLimit::Role::holdsClimb) Ceiling[limit.Row] = std::min(limit.Altitude, CruiseAlt);
  }
  for (int i = PredLegs.Last(); i >= 1; --i) Ceiling[i] = std::min(Ceiling[i], Ceiling[i + 1]);
}

// For each leg the first one from there on that has an altitude to be met; PredLegs.Last() + 1 = none.
void PredictionRun::FindTargets() {
  const int last = PredLegs.Last();
  NextTarget.assign(static_cast<size_t>(last) + 2, last + 1);
  NextLimit = NextTarget;
  for (int i = last; i >= 1; --i) {
    const int next = NextTarget[i + 1];
    NextLimit[i] = IsTarget(PredLegs[i]) ? i : NextLimit[i + 1];
    NextTarget[i] = IsTarget(PredLegs[i]) && !PassedBelow(i, next) ? i : next;
  }
}

// A limit that lies above the path down to the next target of the arrival asks for nothing. The guidance passes below
// it too: whoever stayed up there would come in too high.
bool PredictionRun::PassedBelow(int leg, int next) const {
  if (!(PredLegs[leg].Code & kLegBelow) || next > PredLegs.Last()) return false;
  if (!IsArrival(PredLegs[next]) && !(PredLegs[next].Code & kLegDestinationEnd)) return false;
  return PathAt(leg, next) < ConstraintOf(PredLegs[leg]);
}

// Altitude at which the way down to a target behind the leg lies where that leg ends.
double PredictionRun::PathAt(int leg, int target) const {
  const double between =
      RestDist[leg] + Way.TurnBegins(leg) - RestDist[target] - Way.TurnBegins(target) - Way.Saved(leg, target);
  return TargetAltitude(target) + between * kFeetPerMile * SineTo(target);
}

void PredictionRun::FindAltitudeTarget() {
  MeasureDetour();
  if (IsArrival(To())) To().Phase = kDescentPhase;
  if (Descending()) {
    FindDescentTarget(std::max(LegIdx, 1));
  } else {
    FindClimbTarget(std::max(LegIdx, 1));
  }
}

// The descent begins for the first target on its path that lies well below the aircraft, but not in the take-off.
void PredictionRun::FindClimbTarget(int from) {
  constexpr double kWellBelow = 500;  // ft; a target nearer than this needs no descent
  AltTarget = LastAltTarget = Ceiling[from];
  const double acceleration = std::min(in.SetData.OrigElevation + in.CduData.AccAlt, CruiseAlt);
  if (TodPassed || (in.flight.TakingOff && PeakAlt < acceleration)) return;
  int i = NextTarget[from];
  while (i <= PredLegs.Last() && (OffPath[i] || ConstraintOf(PredLegs[i]) + kWellBelow >= PosAlt)) {
    i = NextTarget[i + 1];
  }
  if (i <= PredLegs.Last() && AnyDue(from, kWellBelow)) BeginDescentTo(i);
}

// A target that lies above the way down to one behind it is met on that way, and flown level.
bool PredictionRun::AnyDue(int from, double wellBelow) const {
  for (int i = NextLimit[from]; i <= PredLegs.Last(); i = NextLimit[i + 1])
    if (!OffPath[i] && ConstraintOf(PredLegs[i]) + wellBelow < PosAlt && Due(i)) return true;
  return false;
}

void PredictionRun::BeginDescentTo(int leg) {
  DescentDue = true;
  AltTarget = LastAltTarget = TargetAltitude(leg);
}

void PredictionRun::FindDescentTarget(int from) {
  const int i = NextTarget[from];
  if (i > from) LastAltTarget = Hundreds(PosAlt) * 100;
  if (i <= PredLegs.Last() && Hundreds(ConstraintOf(PredLegs[i])) != Hundreds(PosAlt) && (Due(i) || AnyDue(from, 0))) {
    LastAltTarget = TargetAltitude(i);
    if (!TodPassed) DescentDue = true;
  }
  AltTarget = LastAltTarget;  // kept until the next target is due
}

// Of the path angle on which the aircraft comes down to that leg's altitude.
double PredictionRun::SineTo(int leg) const {
  static const double toDestination = SinD(3);
  return PredLegs[leg].Code & kLegDestinationEnd ? toDestination : DescentSine;
}

double PredictionRun::TargetAltitude(int leg) const {
  return PredLegs[leg].Code & kLegDestinationEnd ? in.SetData.DestElevation : ConstraintOf(PredLegs[leg]);
}

// Whether the way to the leg is only just long enough to change to its altitude.
bool PredictionRun::Due(int leg) const {
  const double change = std::abs(ConstraintOf(PredLegs[leg]) - PosAlt);
  const double sine = SineTo(leg), descentRun = sine > 0 ? change / kFeetPerMile / sine : 0;
  return WayTo(leg) < descentRun + kMargin;
}

// As it will be flown, to where the leg ends: there its altitude is due, which before a turn is miles early.
double PredictionRun::WayTo(int leg) const {
  return TrackTo(leg) + Detour - Way.Saved(LegIdx, leg) - Way.TurnBegins(leg);
}

// Along the plan from the aircraft. A leg without a position adds no distance.
double PredictionRun::TrackTo(int leg) const {
  int next = LegIdx;
  while (next < leg && !HasPosition(PredLegs[next])) ++next;
  while (leg > next && !HasPosition(PredLegs[leg])) --leg;
  if (!HasPosition(PredLegs[next])) return 0;
  const bool measured = next == LegIdx && !(PredLegs[next].Code & (kLegAltitude | kLegHeading));
  return (measured ? DistToFix : DistanceTo(next)) + RestDist[next] - RestDist[leg];
}

// Works out RestDist of a leg whose fix is new, from that of the legs behind it.
void PredictionRun::MeasureLeg(int leg) {
  const LegRec& from = PredLegs[leg];
  int next = leg + 1;
  while (next < PredLegs.Last() && !HasPosition(PredLegs[next])) ++next;
  const LegRec& to = PredLegs[next];
  RestDist[leg] = next <= PredLegs.Last() ? RestDist[next] : 0;
  if (HasPosition(from) && HasPosition(to)) RestDist[leg] += GCDistance(from.Lat, from.Lon, to.Lat, to.Lon);
}
