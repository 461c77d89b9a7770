// The track to fly now. The aircraft aims at a point on the path a little ahead of itself, which brings it onto the
// path from any side without overshoot and holds it there. Tracks are those over the ground, and the wind comes in only
// where a heading is read, named or written. Both are degrees true in (0, 360], distances NM.
#pragma once

#include <cmath>

#include "mcdu/flightplan/turns.h"
#include "mcdu/state/records.h"

struct GeoPoint {
  double Lat = 0, Lon = 0;  // deg
};
inline GeoPoint PointOf(const LegRec& leg) {
  return {leg.Lat, leg.Lon};
}
double Distance(const GeoPoint& from, const GeoPoint& to);
double Course(const GeoPoint& from, const GeoPoint& to);  // great circle, whatever the distance
GeoPoint Moved(const GeoPoint& from, double course, double distance);

// The aircraft
GeoPoint AircraftPosition();
double DistanceTo(const GeoPoint& point);  // from the aircraft
double TrueHeading();
double TrueTrack();
double TurnRadius();
void WatchPlace();  // once a cycle, before all else: whether the simulator has put the aircraft elsewhere
void WatchTurn();   // once a cycle: how far the autopilot has turned, and how steeply while it still has far to turn
bool InFlight();    // off the ground, and its position is known

// In the wind that the simulator reports. Each undoes the other, whatever wind that is.
double TrackOf(double heading);
double HeadingFor(double track);

// Steering along a path of the length, and where the aircraft is: cross is positive right of it, along counts from its
// start. All but the track are 0 for a path too short to have a direction.
struct PathSteering {
  double track = 0;
  double course = 0;  // of the path, where it begins
  double cross = 0, along = 0, length = 0;
  bool PastEnd() const { return length > 0 && along >= length; }
};
PathSteering Steer(const GeoPoint& from, const GeoPoint& to, double offset);  // offset: parallel path, right positive

// Straight to the active leg's fix. One inside the turning circle is left behind first, or the aircraft would circle it
// for ever; but a turn that Memory.Beginning tells of goes on.
double Direct(const GeoPoint& fix);

// A turn to the track by the given side: 1 right, -1 left.
struct Turn {
  double track = 0;
  bool done = false;
};
Turn TurnTo(double wanted, int side);

// How a leg is flown just now.
struct LegFlight {
  double track = 0;       // 0 = none, the aircraft keeps its heading
  bool over = false;      // the next leg is due
  bool endsHere = false;  // its fix then lies where the aircraft is
};
