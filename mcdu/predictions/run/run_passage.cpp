// A fix is reached: what the run has found out about it, its record in the path file, and the way to the next leg.
#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/turns.h"
#include "mcdu/predictions/run/run.h"

PredictionRun::Flow PredictionRun::Passage() {
  LimitAnticipation();
  if (DistToFix >= TurnAnticipation && !PassedBeside()) return Flow::goOn;

  StorePredictions();
  StoreAltitude(PosAlt);
  path.OutRec.Alt = To().Alt;
  StorePhaseAndSpeed();
  PassedLeg = LegIdx;
  WriteFixRecord();

  const Flow flow = NextLeg(true);
  const LegRec& last = PredLegs[PredLegs.Last()];
  if (flow == Flow::goOn && last.Lat != 0) {
    PosLat = last.Lat;
    PosLon = last.Lon;
  }
  return flow;
}

// On an approach the constraint counts at the fix itself.
void PredictionRun::LimitAnticipation() {
  const LegRec& leg = To();
  if (leg.Kind == kKindApproach && leg.AltCstr < 0 && !(leg.Code & (kLegAboveToo | kLegAltitude | kLegHeading))) {
    TurnAnticipation = std::min(TurnAnticipation, ApproachAnticipation(leg));
  }
}

// Like the guidance, the run passes a fix abeam that it cannot reach by turning. Only one far aside is flown back to.
bool PredictionRun::PassedBeside() const {
  constexpr double kAhead = 60;  // deg off the nose
  if (DistToFix >= kHere || std::abs(AngleDiff(PosTrack, LegCourse)) < kAhead) return false;
  const LegRec& fix = To();
  const double onwards = 180 + (IsRadialIn(fix) ? CourseBack(fix) : CourseFrom(fix, StartOfLeg()));
  const double angle = AngleDiff(CourseTo(fix.Lat, fix.Lon, PosLat, PosLon), onwards);
  return std::abs(angle) < 90 &&
         std::abs(DistToFix * SinD(angle) - fix.Offset) < FarthestAside(fix, PredLegs[LegIdx + 1], RadiusAt(PredTas));
}

// The nearest fix before this one that gives the way between them a direction.
const LegRec& PredictionRun::StartOfLeg() const {
  constexpr double kSamePlace = 0.5;  // NM
  const LegRec &fix = To(), &from = in.flight.FromLeg;
  const auto apart = [&fix](const LegRec& leg) {
    return HasPosition(leg) && GCDistance(leg.Lat, leg.Lon, fix.Lat, fix.Lon) >= kSamePlace;
  };
  if (LegIdx == ActiveLeg() && LegIdx > 1 && apart(from)) return from;
  int before = LegIdx - 1;
  while (before > 0 && !apart(PredLegs[before])) --before;
  return PredLegs[before];
}

void PredictionRun::StorePredictions() {
  constexpr double kSlow = 100;  // kt
  LegRec& leg = To();
  if (leg.Code & kLegHeading) {
    leg.Lat = PosLat;
    leg.Lon = PosLon;
  }
  FillFixRecord();
  path.OutRec.InbdCourse = leg.InbdCourse;
  path.OutRec.Code = leg.Code;
  path.OutRec.DistToGo = static_cast<float>(DistFlown);

  // The ground speed, and so the wind, is known for an aircraft that flies on as it does now.
  const double groundSpeed = in.aircraft.AcGroundSpeed;
  if (LegIdx == ActiveLeg() && AsNow && groundSpeed > kSlow) PredTime *= PredTas / groundSpeed;
  Assign(leg.Eta, PredTime / 10);
  Assign(LegFuel[LegIdx], FuelRemain);
  if (leg.Speed < 0) path.OutRec.Speed = leg.Speed;
}

// The label tells the display programs how a direct-to was made.
void PredictionRun::FillFixRecord() {
  const LegRec& leg = To();
  const std::string_view text = leg.Name.Full();
  std::string_view label;
  for (const std::string_view mark : {kMovedAbeam, kDirect, kRadialIn, kRadialOut}) {
    if (text.find(mark) != std::string_view::npos) label = mark;
  }
  LegRec& record = path.OutRec;
  record.Lat = leg.Lat;
  record.Lon = leg.Lon;
  record.Ident = leg.Ident.Full();
  record.Spare = label.empty() ? "" : "*" + std::string(label.substr(3));
  record.Extra = LegIdx == ActiveLeg() ? -1 : 0;
}

// The altitude at the fix, and whether a constraint is met: PredAlt holds the altitude only where it is missed.
void PredictionRun::StoreAltitude(double altitude) {
  constexpr double kTooHigh = 999;  // ft above a constraint
  LegRec& leg = To();
  Assign(leg.Alt, altitude);

  leg.PredAlt = 0;
  if (leg.Code & kDestinationBits) {
    if (leg.Code & kLegDestinationEnd) {
      leg.AltCstr = static_cast<float>(in.SetData.DestElevation);
    } else if (leg.AltCstr >= 0 && altitude < leg.AltCstr) {
      leg.AltCstr = static_cast<float>(altitude);
    }
  } else if (!HasConstraint(leg)) {
    leg.AltCstr = static_cast<float>(altitude);
  } else {
    const double over = altitude + leg.AltCstr;
    const bool tooLow = leg.Phase == kClimbPhase && over < 0 && !(leg.Code & kLegBelow);
    const bool upper = !(leg.Code & kLegAboveToo) && (leg.Phase >= kDescentPhase || !(leg.Code & kLegAltitude));
    const bool tooHigh = over > kTooHigh && upper;
    if (tooLow || tooHigh) Assign(leg.PredAlt, altitude / 10);
  }
}

void PredictionRun::StorePhaseAndSpeed() {
  constexpr int16_t kDeparture = 1;
  constexpr double kNearDestination = 10;  // NM
  constexpr int kSlowestApproach = 100;    // kt
  LegRec& leg = To();
  if (Descending()) {
    leg.Phase = leg.Kind & kDeparture ? kClimbPhase : kDescentPhase;
  } else if (std::abs(leg.AltCstr) >= CruiseAlt) {
    leg.Phase = kCruisePhase;
  } else {
    leg.Phase = IsArrival(leg) ? kDescentPhase : kClimbPhase;
  }

  if (leg.Speed < 0) return;
  leg.Speed = SpeedShown();
  if (leg.CumDist < kNearDestination) {
    const int approach = std::abs(in.CduData.VappEntry);
    Assign(leg.Speed, approach > kSlowestApproach ? approach : PredIas);
  }
}

// While the active leg is flown direct from the aircraft, the legs before it are not drawn.
void PredictionRun::WriteFixRecord() {
  const LegRec& leg = To();
  Assign(path.OutRec.Eta, PredTime / 10);
  path.OutRec.AltCstr = leg.AltCstr;
  path.OutRec.PredAlt = leg.PredAlt;

  if (LegIdx == PredLegs.Last()) {
    path.OutRec.Ident = "";
    if (in.flight.GoAroundMode) {
      ManualGap = true;
    } else if (!ActiveIsDirect() || LegIdx > ActiveLeg()) {
      path.Append();
    }
    return;
  }
  if (IsDiscontinuity(leg)) return;
  if (path.Empty()) path.Append();
  path.Append();
}
