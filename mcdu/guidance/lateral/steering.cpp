#include "mcdu/guidance/lateral/steering.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/turns.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/flight.h"

namespace {

constexpr double kMilesPerRadian = 3437.7468;
constexpr double kRadian = std::numbers::pi / 180;
constexpr double kShortestPath = 0.5;  // NM

// Direction of the path at a point of it; on a long leg it is not that of the start.
double CourseAt(const GeoPoint& point, const GeoPoint& start, double along, double startCourse) {
  constexpr double kAtStart = 0.5;  // NM
  if (std::abs(along) < kAtStart) return startCourse;
  return along > 0 ? Course(point, start) + 180 : Course(point, start);
}

double Airspeed() {
  constexpr double kSlowest = 100;  // kt
  return std::max(aircraft.AcTAS, kSlowest);
}

// As a part of the airspeed. A wrong word of the simulator must not turn the aircraft out of its way for good.
double Wind() {
  constexpr double kStrongest = 250, kMost = 0.5;  // kt; 30 degrees of drift
  if (aircraft.OnGround || guidance.WindSpeed > kStrongest) return 0;
  return std::min(guidance.WindSpeed / Airspeed(), kMost);
}

// In the air the fix moves upwind while the aircraft turns, which comes to a point on its turning circle after turning
// by twice the angle at which that lay off the nose.
bool HasRoomToTurn(const GeoPoint& fix) {
  const GeoPoint position = AircraftPosition();
  const double heading = TrueHeading(), bank = aircraftType.TurnBank, speed = Airspeed();
  const double seconds = 2 * std::abs(AngleDiff(Course(position, fix), heading)) / TurnRate(bank, speed);
  const GeoPoint then = Moved(fix, guidance.WindFrom, Wind() * speed * seconds / 3600);
  const double off = AngleDiff(Course(position, then), heading);
  return !IsInsideTurn(DistanceTo(then), off, TurnRadius(bank, speed, speed));
}

}  // namespace

double Distance(const GeoPoint& from, const GeoPoint& to) {
  return GCDistance(from.Lat, from.Lon, to.Lat, to.Lon);
}

double Course(const GeoPoint& from, const GeoPoint& to) {
  return Norm360(GCCourse(from.Lat, from.Lon, to.Lat, to.Lon));
}

GeoPoint Moved(const GeoPoint& from, double course, double distance) {
  GeoPoint point = from;
  PlaceBrgDist(point.Lat, point.Lon, course, distance);
  return point;
}

GeoPoint AircraftPosition() {
  return {aircraft.AcLat, aircraft.AcLon};
}

double DistanceTo(const GeoPoint& point) {
  return Distance(AircraftPosition(), point);
}

double TrueHeading() {
  return Norm360(aircraft.AcMagHdg - aircraft.AcMagVar);
}

double TrueTrack() {
  return TrackOf(TrueHeading());
}

double TrackOf(double heading) {
  const double wind = Wind(), angle = (guidance.WindFrom - heading) * kRadian;
  return Norm360(heading - std::atan2(wind * std::sin(angle), 1 - wind * std::cos(angle)) / kRadian);
}

double HeadingFor(double track) {
  return Norm360(track + std::asin(Wind() * std::sin((guidance.WindFrom - track) * kRadian)) / kRadian);
}

double TurnRadius() {
  return TurnRadius(aircraftType.TurnBank, aircraft.AcTAS, aircraft.AcGroundSpeed);
}

// Where the altimeter alone jumps, its setting has been changed. Some simulators tell the new altitude a moment before
// "in the air": an aircraft that has stood does not lift off up there.
void WatchPlace() {
  GuidanceMemory& memory = guidance.Memory;
  constexpr double kJump = 500, kFar = 5;  // ft, NM; in one cycle
  constexpr double kFlownOn = 10;          // times as far while the simulator was silent
  const double room = std::exchange(memory.OutOfSight, false) ? kFlownOn : 1;
  const GeoPoint last = std::exchange(memory.LastPlace, AircraftPosition());
  const double climbed = aircraft.AcRadarAlt - std::exchange(memory.LastHeight, aircraft.AcRadarAlt);
  const bool stood = std::exchange(memory.Stood, aircraft.OnGround), known = last.Lat != 0 || last.Lon != 0;
  const bool jumped = std::abs(climbed) > kJump * room && std::abs(aircraft.AcAlt - memory.LastAlt) > kJump * room;
  memory.Placed =
      InFlight() && ((known && (jumped || DistanceTo(last) > kFar * room)) || (stood && aircraft.AcRadarAlt > kJump));
}

void WatchTurn() {
  constexpr double kFar = 30, kSettled = 30, kTurning = 5, kSteepest = 30;  // deg
  const double heading = TrueHeading(), bank = std::abs(guidance.Memory.Bank);
  const double turned = std::abs(AngleDiff(heading, std::exchange(guidance.Memory.LastHeading, heading)));
  double& left = guidance.Memory.Beginning.TurnLeft;
  left = std::max(left - turned, 0.0);
  const bool far = flight.GuidanceTrack != 0 && std::abs(AngleDiff(HeadingFor(flight.GuidanceTrack), heading)) > kFar;
  if (!far || bank < kTurning) return;
  aircraftType.TurnBank += (std::min(bank, kSteepest) - aircraftType.TurnBank) * std::min(turned / kSettled, 1.0);
}

bool InFlight() {
  return !aircraft.OnGround && (aircraft.AcLat != 0 || aircraft.AcLon != 0);
}

PathSteering Steer(const GeoPoint& from, const GeoPoint& to, double offset) {
  constexpr double kLeastAhead = 1, kAheadPerKnot = 1.0 / 120;  // NM; 30 s of flight
  PathSteering path;
  const double length = Distance(from, to);
  if (length < kShortestPath) {
    path.track = Direct(to);
    return path;
  }
  const GeoPoint position = AircraftPosition();
  const double course = Course(from, to);
  const double flown = Distance(from, position) / kMilesPerRadian;
  const double angle = flown > 0 ? AngleDiff(Course(from, position), course) * kRadian : 0;
  path.course = course;
  path.length = length;
  path.cross = kMilesPerRadian * ArcSin(std::sin(flown) * std::sin(angle)) - offset;
  path.along = kMilesPerRadian * ArcTan2(std::sin(flown) * std::cos(angle), std::cos(flown));
  if (path.PastEnd() && std::abs(path.cross) >= kMissed) {
    path.track = Direct(to);
    return path;
  }
  // Not nearer than the aircraft is aside, so the path is joined at 45 degrees at most; but not beyond the end, or the
  // aircraft would pass it beside.
  const double toJoin = std::min(std::abs(path.cross), length - path.along);
  const double ahead = std::max({kLeastAhead, aircraft.AcGroundSpeed * kAheadPerKnot, toJoin});
  const double along = path.along + ahead;
  GeoPoint aim = Moved(from, course, along);
  if (offset != 0) aim = Moved(aim, CourseAt(aim, from, along, course) + 90, offset);
  path.track = Course(position, aim);
  return path;
}

double Direct(const GeoPoint& fix) {
  const bool begun = guidance.Memory.Beginning.TurnLeft > 0;
  return begun || HasRoomToTurn(fix) ? Course(AircraftPosition(), fix) : TrueTrack();
}

Turn TurnTo(double wanted, int side) {
  constexpr double kReached = 10, kLead = 90, kOvershoot = 30;  // deg
  const double track = TrueTrack();
  const double left = RealMod(side * (wanted - track), 360);
  if (left > kLead && left < 360 - kOvershoot) return {Norm360(track + side * kLead), false};
  return {Norm360(wanted), left < kReached || left > 360 - kReached};
}
