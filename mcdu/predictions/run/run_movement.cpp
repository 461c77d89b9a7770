// The predicted aircraft moves, turns and burns fuel.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/turns.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/run/run.h"

namespace {

constexpr double kRadian = std::numbers::pi / 180;

}  // namespace

void PredictionRun::Move() {
  PredTas = AirData(PredIas, PosAlt);
  StepDist = PredTas / 3600 * TimeStep;
  Advance(PosTrack);
  PreDescentRun += StepDist;
  DistFlown += StepDist;

  constexpr double kLevel = 300, kSameSpeed = 10;  // ft, kt
  const AircraftState& own = in.aircraft;
  // A speed that the pilot has selected is kept, whatever the run makes of it.
  const bool sameSpeed = !own.SpdManaged || std::abs(PredIas - own.AcIAS) < kSameSpeed;
  if (!sameSpeed || std::abs(PosAlt - own.AcAlt) > kLevel) AsNow = false;
}

// Latitude first; the longitude is moved from the point at the new latitude. This is PlaceBrgDist twice, but most of a
// run's time would go there.
void PredictionRun::Advance(double course) {
  const double arc = StepDist / 60 * kRadian, track = course * kRadian;
  const double cosArc = std::cos(arc), north = std::sin(arc) * std::cos(track), east = std::sin(arc) * std::sin(track);
  const auto sinFurther = [=](double sinLat, double cosLat) { return sinLat * cosArc + north * cosLat; };

  const double sinLat = sinFurther(std::sin(PosLat * kRadian), std::cos(PosLat * kRadian));
  const double cosLat = std::sqrt(std::max(1 - sinLat * sinLat, 0.0));
  PosLat = std::atan2(sinLat, cosLat) / kRadian;
  PosLon += std::atan2(east * cosLat, cosArc - sinLat * sinFurther(sinLat, cosLat)) / kRadian;
  if (std::abs(PosLon) > 180) PosLon -= std::copysign(360, PosLon);
}

// The way to the point is not drawn, but takes time and fuel like any other.
void PredictionRun::JumpTo(double lat, double lon) {
  constexpr double kSlowest = 100;  // kt
  const double distance = GCDistance(PosLat, PosLon, lat, lon);
  const double seconds = distance / std::max(AirData(PredIas, PosAlt), kSlowest) * 3600;
  PosLat = lat;
  PosLon = lon;
  PredTime += seconds;
  CountFuel(seconds);
}

void PredictionRun::Turn() {
  constexpr double kTakeoffSpeed = 120, kTakeoffHeight = 50;  // kt, ft
  LastTrackError = TrackError();
  const bool airborne = PredIas > kTakeoffSpeed && PosAlt - in.SetData.OrigElevation > kTakeoffHeight;
  if (!(airborne || Descending())) return;
  if (!(To().Code & kLegHeading) && IsInsideTurn(DistToFix, LastTrackError, RadiusAt(PredTas))) return;
  const double most = TimeStep * TurnRate(in.TurnBank, PredTas);
  const double turned = std::clamp(-LastTrackError, -most, most);
  PosTrack = Norm360(PosTrack + turned);
  LastTrackError = 5 * (LastTrackError + turned);  // so that the next pass still counts as turning
}

// NM; of a turn at this true airspeed.
double PredictionRun::RadiusAt(double airspeed) const {
  return TurnRadius(in.TurnBank, airspeed, airspeed);
}

// Degrees to the left of the course that the aircraft is to take up.
double PredictionRun::TrackError() const {
  return -TurnOnto(To(), PosTrack, LegCourse);
}

// While the aircraft still turns onto the course of its leg. Where a leg is not flown along one, none is known.
void PredictionRun::MeasureDetour() {
  constexpr double kEstablished = 3;  // deg
  constexpr int16_t kOwnWay = kLegAltitude | kLegHeading | kLegHold | kLegDme;
  Detour = 0;
  const LegRec& leg = To();
  if (!HasPosition(leg) || leg.Code & kOwnWay || (IsRadialIn(leg) && !RadialJoined)) return;
  if (JoinedLeg != LegIdx) {
    const LegRec& start = StartOfLeg();
    JoinedLeg = LegIdx;
    JoinCourse = HasPosition(start) ? CourseFrom(start, leg) : LegCourse;
    JoinBack = HasPosition(start) ? CourseFrom(leg, start) : LegCourse + 180;
  }
  const double turn = TurnOnto(leg, PosTrack, JoinCourse);
  if (std::abs(turn) < kEstablished) return;
  const double aside = AngleDiff(CourseTo(leg.Lat, leg.Lon, PosLat, PosLon), JoinBack);
  Detour = WayToEnd(DistToFix * SinD(90 - aside), DistToFix * SinD(aside), turn, RadiusAt(AirData(PredIas, PosAlt))) -
           DistToFix;
}

// Onto a radial that leads to the fix. Like the guidance, the run flies out to the radial's side of the fix first where
// it must, as far beside the radial as the turn back onto it is wide.
void PredictionRun::AimAlongRadial() {
  constexpr double kLead = 3;  // NM
  const LegRec& fix = To();
  const double radial = CourseBack(fix), distance = DistanceTo(LegIdx), radius = RadiusAt(PredTas);
  const double angle = AngleDiff(CourseTo(fix.Lat, fix.Lon, PosLat, PosLon), radial);
  const double out = distance * SinD(90 - angle), beside = distance * SinD(angle);
  RadialJoined = RadialJoined || CanJoinRadial(out, beside, AngleDiff(PosTrack, radial + 180), radius);
  if (!RadialJoined) AsNow = false;  // behind the turn back the ground speed is another one

  const double wanted = RadialJoined ? 0 : std::copysign(2 * radius, beside);
  const double ahead = std::max(std::abs(beside - wanted), kLead);
  double lat = fix.Lat, lon = fix.Lon;
  const double farthest = std::max(kRadialLength, out + kLead);
  PlaceBrgDist(lat, lon, radial, RadialJoined ? std::max(out - ahead, 0.0) : std::min(out + ahead, farthest));
  PlaceBrgDist(lat, lon, radial + 90, wanted);
  LegCourse = CourseTo(PosLat, PosLon, lat, lon);
}

// How far before its fix the leg ends, so that the turn leads onto the next one. A hold begins at its fix.
void PredictionRun::AnticipateTurn() {
  const LegRec& leg = To();
  TurnAnticipation = kStraightAnticipation;
  if (DistToFix > kLongestAnticipation || (leg.Code | PredLegs[LegIdx + 1].Code) & kLegHold) return;
  if (LegIdx != TurnLeg) {
    const LegRec& start = StartOfLeg();
    TurnLeg = LegIdx;
    const double straight = HasPosition(start) ? CourseFrom(leg, start) + 180 : PosTrack;
    TurnAhead = AngleDiff(IsRadialIn(leg) ? CourseBack(leg) + 180 : straight, CourseOnwards(LegIdx));
  }
  TurnAnticipation = AnticipationFor(TurnAhead, RadiusAt(PredTas), leg, PredLegs[LegIdx + 1]);
}

// Degrees true from the leg's fix to the next one. A leg with a course of its own has that in Course.
double PredictionRun::CourseOnwards(int row) const {
  constexpr double kSamePlace = 0.5;  // NM
  const LegRec &leg = PredLegs[row], &next = PredLegs[row + 1];
  const bool apart = HasPosition(next) && GCDistance(leg.Lat, leg.Lon, next.Lat, next.Lon) >= kSamePlace;
  return leg.Code & kLegCourse && apart ? CourseFrom(leg, next) : leg.Course;
}

// The same ahead of time, for a fix that is reached in the descent at this altitude.
double PredictionRun::TurnInDescent(int row, double altitude) const {
  const LegRec& leg = PredLegs[row];
  const double usual = Speeds[kDescentPhase].Knots;
  const double speed = leg.Speed < 0 ? std::min(KnotsOf(leg.Speed, altitude), usual) : usual;
  const double turn = AngleDiff(CourseBack(leg) + 180, CourseOnwards(row));
  return AnticipationFor(turn, RadiusAt(AirData(speed, altitude)), leg, PredLegs[row + 1]);
}

void PredictionRun::StartFuelCount() {
  constexpr double kClimbFlow = 4200, kCruiseFlow = 2200, kDescentFlow = 1200;  // per hour and engine
  const int engines = in.aircraft.EngineCode % 10;
  in.CduData.FuelFlowClimb = engines * kClimbFlow;
  in.CduData.FuelFlowCruise = engines * kCruiseFlow;
  in.CduData.FuelFlowDescent = engines * kDescentFlow;
  FuelRemain = std::max(in.aircraft.FuelOnBoard, 0);
  LegFuel[LegIdx] = in.aircraft.FuelOnBoard;
}

void PredictionRun::CountFuel(double seconds) {
  constexpr double kReserve = 2;                          // the count burns twice the flow
  constexpr double kCruiseBand = 400, kClimbBand = 1000;  // ft from the cruise altitude; no flow is known between them
  const CduDataRec& type = in.CduData;
  double flow = 0;
  if (std::abs(PosAlt - CruiseAlt) < kCruiseBand) {
    flow = type.FuelFlowCruise;
  } else if (PosAlt < CruiseAlt - kClimbBand) {
    flow = Descending() ? type.FuelFlowDescent : type.FuelFlowClimb;
  }
  if (flow <= 0) return;
  FuelRemain = std::max(FuelRemain - flow / 3600 * seconds * kReserve, 0.0);
  Assign(LegFuel[LegIdx], FuelRemain);
}

// The last leg need not have been flown. A run that was out of time knows the end only if the tanks were dry by then.
void PredictionRun::EndFuelCount() {
  if (FuelRemain > 0 && PredTime > TimeLimit) return LegFuel.Clear();
  Assign(LegFuel[LegFuel.Last()], FuelRemain);
}
