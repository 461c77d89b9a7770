// Where a leg ends, in NM from its fix. The guidance and the predictions both decide here, so that F-PLN shows what
// will be flown.
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "mcdu/common/geometry.h"
#include "mcdu/state/records.h"

constexpr double kLongestAnticipation = 10;  // no turn begins earlier
constexpr double kStraightAnticipation = 0.3;
constexpr double kOverflyAnticipation = 0.4;  // of a fix that is to be overflown
constexpr double kMissed = 5;                 // an aircraft that passes the end of a leg farther aside goes back to it
constexpr double kRadialLength = 100;         // no aircraft flies farther out to join a radial

// The same for this leg, with the next one and the radius of a turn: an en-route fix that only a full circle would
// reach is left behind.
double FarthestAside(const LegRec& leg, const LegRec& next, double radius);

// Whether the way to a leg with a course to its fix begins beyond that fix or far aside of the course, at this bearing
// from the fix. An aircraft that comes from there can't join the course, and goes to the fix as on any other leg.
bool ComesFromAside(const LegRec& leg, double bearing);

// Degrees per second of a turn with this bank angle at this true airspeed in knots.
inline double TurnRate(double bank, double tas) {
  constexpr double kSlowest = 100;  // kt
  return 1091 * TanD(bank) / std::max(tas, kSlowest);
}

// NM
inline double TurnRadius(double bank, double tas, double groundSpeed) {
  constexpr double kRadian = 180 / std::numbers::pi;  // deg
  return groundSpeed / 3600 * kRadian / TurnRate(bank, tas);
}

// For a turn from the leg onto the next one, by this angle in degrees and with this radius in NM. In thin air the
// aircraft would turn back beyond an approach fix that lies close behind, or have passed that before it has turned.
inline double AnticipationFor(double turn, double radius, const LegRec& leg, const LegRec& next) {
  constexpr double kSharpest = 120;  // deg
  const double angle = std::abs(turn), wanted = radius * TanD(std::min(angle, kSharpest) / 2);
  const bool backToApproach = angle > kSharpest && next.Kind == kKindApproach;
  const double shorter = leg.SegDist > 0 ? std::min(leg.SegDist, next.SegDist) : next.SegDist;
  return std::clamp(backToApproach ? std::min(wanted, shorter / 2) : wanted, kStraightAnticipation,
                    kLongestAnticipation);
}

// The most for a fix of an approach whose altitude counts at the fix itself.
inline double ApproachAnticipation(const LegRec& leg) {
  constexpr double kAtIntercept = 1.5, kAtFix = 0.6;
  return leg.Ident.Full().starts_with("CI") ? kAtIntercept : kAtFix;
}

// NM before its fix at which the leg ends for that turn.
inline double LegEnd(const LegRec& leg, const LegRec& next, double turn, double radius) {
  const double end = leg.Code & kLegOverfly ? kOverflyAnticipation : AnticipationFor(turn, radius, leg, next);
  // On an approach the constraint counts at the fix itself.
  const bool countsAtFix = leg.Kind == kKindApproach && leg.AltCstr < 0 && !(leg.Code & (kLegAboveToo | kLegHeading));
  return countsAtFix ? std::min(end, ApproachAnticipation(leg)) : end;
}

// Degrees from one track to another, right positive, for the turn onto that leg. It may name the side.
inline double TurnOnto(const LegRec& leg, double from, double to) {
  constexpr double kOvershoot = 30;  // deg; no reason for a full circle
  const double turn = AngleDiff(to, from);
  if (leg.Code & kLegRightTurn && turn < -kOvershoot) return turn + 360;
  return leg.Code & kLegLeftTurn && turn > kOvershoot ? turn - 360 : turn;
}

// NM that a turn takes more than it brings the aircraft forward on its new track.
inline double TurnDetour(double turn, double radius) {
  constexpr double kRadian = 180 / std::numbers::pi;  // deg
  const double angle = std::abs(turn);
  return radius * (angle / kRadian - SinD(angle));
}

// NM that are flown to the end of a leg of which so many are left, by an aircraft so far beside it that has still to
// turn onto its course. In a turn it is aside, and a fix that it passes abeam ends the leg as well: up to there being
// aside takes no way.
inline double WayToEnd(double left, double beside, double turn, double radius) {
  const double aside = std::max(std::abs(beside) - std::max(kMissed, 2 * radius), 0.0);
  return std::hypot(left, aside) + TurnDetour(turn, radius);
}

// Whether a fix at this distance in NM, and so many degrees off the nose, lies inside the turning circle: the aircraft
// flies straight on until there is room to turn to it, or it would circle the fix for ever. A turn needs more room to
// begin than to go on. Else it would stop and begin again, and lead round the fix as well.
inline bool IsInsideTurn(double distance, double off, double radius) {
  constexpr double kAhead = 20;                         // deg off the nose
  constexpr double kInside = 0.9, kInsideBehind = 1.1;  // of the radius
  const double angle = std::abs(off);
  const double fromCentre = std::hypot(distance * SinD(90 - angle), distance * SinD(angle) - radius);
  return angle > kAhead && fromCentre < radius * std::lerp(kInside, kInsideBehind, angle / 180);
}

// Whether an aircraft can join a radial that leads to a fix, which it does at 45 degrees at most: from so far out on
// the radial's side of the fix and so far beside the radial, in NM. One that is many degrees off the course to be flown
// needs room for its turn as well.
inline bool CanJoinRadial(double out, double beside, double off, double radius) {
  constexpr double kInwards = 60;  // deg
  constexpr double kTurnRoom = 4;  // radii
  return out > std::abs(beside) + (std::abs(off) < kInwards ? 0 : kTurnRoom * radius);
}
