#include "tests/fleet/watch.h"

#include <algorithm>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/runway_ends.h"
#include "mcdu/guidance/state.h"
#include "mcdu/predictions/predicted_fuel.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kDive = 600;  // ft in a NM; no airliner comes down more steeply

// Legs that end where the aircraft happens to be, gaps and patterns are no fixes to be passed.
bool IsFix(const LegRec& leg) {
  constexpr int16_t kOwnEnd = kLegHold | kLegAltitude | kLegHeading | kLegDme;
  return HasPosition(leg) && !IsDiscontinuity(leg) && !(leg.Code & kOwnEnd) && !leg.Ident.Blank() &&
         leg.Ident.First() != '(' && !Contains(leg.Ident, kArcMark);
}

bool SameFix(const LegRec& a, const LegRec& b) {
  constexpr double kSamePlace = 0.01;  // deg
  return a.Ident == b.Ident && std::abs(a.Lat - b.Lat) < kSamePlace && std::abs(a.Lon - b.Lon) < kSamePlace;
}

bool Lists(const List<LegRec>& legs, const LegRec& fix, int first, int last) {
  for (int row = std::max(first, 1); row <= last; ++row)
    if (IsFix(legs[row]) && SameFix(legs[row], fix)) return true;
  return false;
}

// Degrees from a course to that of the leg behind the row.
double TurnFrom(double course, int row) {
  const LegRec &leg = plan.FlightLegs[row], &next = plan.FlightLegs[row + 1];
  return HasPosition(next) ? std::abs(AngleDiff(Course(PointOf(leg), PointOf(next)), course)) : 0;
}

// NM before its fix at which the leg may end. The aircraft may come from elsewhere than the plan has it.
double TurnRoom(int row) {
  constexpr double kSharpest = 120;  // deg
  const double planned = TurnFrom(plan.FlightLegs[row].InbdCourse / 10.0 + 180, row);
  return TurnRadius() * TanD(std::min(std::max(planned, TurnFrom(TrueHeading(), row)), kSharpest) / 2);
}

// NM along the plan, gaps bridged.
double MilesTo(int row) {
  GeoPoint from = AircraftPosition();
  double miles = 0;
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= row; ++i) {
    const LegRec& leg = plan.FlightLegs[i];
    if (!HasPosition(leg) || IsDiscontinuity(leg)) continue;
    miles += Distance(from, PointOf(leg));
    from = PointOf(leg);
  }
  return miles;
}
// ft; where the aircraft would be if it came down to the next limits and the runway as steeply as can be. At the cruise
// level the top of descent is still ahead.
double SteepestPath() {
  constexpr double kSlope = 350;  // ft in a NM
  double path = SetData.DestElevation + kSlope * MilesTo(plan.FlightLegs.Last());
  for (int row = SetData.ActiveLeg; row <= plan.FlightLegs.Last(); ++row) {
    const LegRec& leg = plan.FlightLegs[row];
    if (IsUpperLimit(leg)) path = std::min(path, -leg.AltCstr + kSlope * MilesTo(row));
  }
  return path;
}

bool IsDescending() {
  return flight.FlightPhase == 3 || flight.FlightPhase == 4;
}

}  // namespace

bool IsUpperLimit(const LegRec& leg) {
  return HasConstraint(leg) && !(leg.Code & (kLegAboveToo | kLegAltitude));
}

double MilesToGo() {
  return MilesTo(plan.FlightLegs.Last());
}

FleetWatch::FleetWatch(const simulator::Aircraft& flown)
    : own(flown), legs(plan.FlightLegs), active(SetData.ActiveLeg) {}

void FleetWatch::Look(double now) {
  before = time;
  time = now;
  if (inHand) return NoteFinal();
  NoteFixes([](const LegRec&) { return false; });
  NoteWay();
  NoteLowerLimit();
  NoteClimb();
  NoteHold();
  NoteSink();
  NoteSpeed();
  NotePredictions();
  NoteMarks();
  NoteTop();
}

void FleetWatch::Changed(Change change, const std::string& deleted) {
  if (change == Change::ofLegs) NoteFixes([&](const LegRec& leg) { return leg.Ident == deleted; });
  if (change == Change::ofArrival) NoteFixes(IsOfArrival);
  if (change == Change::ofRoute) NoteReturn();
  if (change == Change::ofGoal) mayClimb = true, lowest = INFINITY;
  inHand = false;
  legs = plan.FlightLegs;
  active = SetData.ActiveLeg;
  wayTo = legs[active];
  wayKnown = false;
  settled = time + kSettling;
  changed = true;
  fuel = arrival = -1;
  foreseen.clear();
  LearnLimits();
}

// What an ordinary climb or descent, and a deceleration of one knot a second, lead to must be enough.
void FleetWatch::LearnLimits() {
  constexpr double kClimb = 150, kDescent = 250, kSlowing = 5, kRoom = 3;  // ft and kt in a NM, NM
  constexpr double kTurn = 20;                                             // NM in which the aircraft joins a new path
  reachable.clear();
  overrun = std::max((own.Altitude() - SetData.DestElevation) / kDive - MilesToGo(), 0.0);
  for (int row = SetData.ActiveLeg; row <= plan.FlightLegs.Last(); ++row) {
    const double miles = std::max(MilesTo(row) - kRoom, 0.0);
    Reachable& most = reachable[plan.FlightLegs[row].Ident.Str()];
    most.lowest = own.Altitude() - kDescent * miles;
    most.highest = own.Altitude() + (flight.FlightPhase >= 3 ? 0 : kClimb * miles);
    most.slowest = own.Ias() - kSlowing * miles;
    most.aside = miles < kTurn ? kMissed : 0;
  }
}

void FleetWatch::NoteReturn() {
  for (int row = SetData.ActiveLeg; row <= plan.FlightLegs.Last(); ++row) {
    const LegRec& leg = plan.FlightLegs[row];
    if (IsFix(leg) && Lists(passed, leg, 1, passed.Last()) && !Lists(legs, leg, active, legs.Last()))
      Note(Check::flownAgain, DistanceTo(PointOf(leg)), leg.Ident.Str());
  }
}

template <class MayGo>
void FleetWatch::NoteFixes(MayGo mayGo) {
  const List<LegRec>& now = plan.FlightLegs;
  // What the pilot puts before the leg that the aircraft goes on flying was never to be flown.
  const bool sameLeg = SameFix(now[SetData.ActiveLeg], legs[active]);
  for (int row = 1; row < SetData.ActiveLeg && !sameLeg; ++row) {
    if (!IsFix(now[row]) || Lists(legs, now[row], 1, active - 1)) continue;
    // A fix that a change has put where the aircraft already was leaves no time to keep its limits.
    if (!Lists(legs, now[row], active, legs.Last()))
      reachable[now[row].Ident.Str()] = {own.Altitude(), own.Altitude(), own.Ias(), kMissed};
    NotePassage(row);
  }
  for (int row = active; row <= legs.Last(); ++row) {
    if (IsFix(legs[row]) && !mayGo(legs[row]) && !Lists(now, legs[row], 1, now.Last()))
      Note(Check::besideFix, DistanceTo(PointOf(legs[row])), legs[row].Ident.Str() + "_dropped");
  }
  legs = now;
  active = SetData.ActiveLeg;
}

void FleetWatch::NotePassage(int row) {
  const LegRec& leg = plan.FlightLegs[row];
  const std::string ident = leg.Ident.Str();
  const bool changed = reachable.contains(ident);
  const Reachable& most = reachable[ident];
  passed.Add(leg);
  if (flight.FlightPhase <= 1) Reach(ident);
  const double left = FarthestAside(leg, plan.FlightLegs[row + 1], TurnRadius()) - kMissed;  // behind a sharp turn
  Note(Check::besideFix, DistanceTo(PointOf(leg)) - TurnRoom(row) - 2 * std::abs(leg.Offset) - most.aside - left,
       ident);
  if (leg.Speed < 0) Note(Check::fast, own.Ias() - std::max<double>(-leg.Speed, most.slowest), ident);
  if (IsUpperLimit(leg)) {
    // A lower limit shortly before it comes first.
    const double fromLower = -lowerLimit.AltCstr - kDive * Distance(PointOf(lowerLimit), PointOf(leg));
    Note(Check::high, own.Altitude() - std::max<double>({-leg.AltCstr, most.lowest, fromLower}), ident);
  }
  if (!HasConstraint(leg) || leg.Code & (kLegBelow | kLegAltitude)) return;
  lowerLimit = leg;
  lowerLimit.AltCstr = static_cast<float>(-std::min<double>(-leg.AltCstr, most.highest));
  const bool turnsBack = TurnFrom(TrueHeading(), row) > 90;
  nearest = changed && turnsBack ? 0 : INFINITY;  // on a new way there it may have to hurry down
}

// An aircraft that comes nearer to the way is still joining it.
void FleetWatch::NoteWay() {
  constexpr double kJoining = 0.025, kAlongside = 30;  // part of the way flown, s
  const LegRec &leg = legs[active], &start = legs[active - 1];
  if (!SameFix(leg, wayTo)) {
    wayTo = leg;
    wayFrom = PointOf(start);
    wayKnown = IsFix(leg) && IsFix(start) && !(leg.Code & kLegCourse) && leg.Offset == start.Offset;
  }
  if (leg.Code & kLegHold) wayKnown = false;  // its pattern lies beside the way to its fix
  const PathSteering way = Steer(wayFrom, PointOf(leg), leg.Offset);
  const double moved = std::abs(way.cross - std::exchange(aside, way.cross));
  if (moved > kJoining * aircraft.AcGroundSpeed * (time - before) / 3600) turnedLast = time;
  if (wayKnown && time - turnedLast > kAlongside && way.length - way.along > TurnRoom(active))
    Note(Check::besideLeg, std::abs(way.cross), leg.Ident.Str());
}

// It counts for as long as the aircraft comes nearer to its fix, also in the turn.
void FleetWatch::NoteLowerLimit() {
  const double distance = DistanceTo(PointOf(lowerLimit));
  nearest = distance < nearest ? distance : 0;
  if (nearest > 0) Note(Check::low, -lowerLimit.AltCstr - own.Altitude(), lowerLimit.Ident.Str());
}

void FleetWatch::NoteClimb() {
  highest = std::max(highest, own.Altitude());
  if (IsDescending()) {
    mayClimb = false;
    lowest = std::min(lowest, own.Altitude());
  } else if (mayClimb || flight.GoAroundMode || SteepestPath() > SetData.CruiseAlt) {
    lowest = INFINITY;
  }
  if (std::isfinite(lowest)) Note(Check::climb, own.Altitude() - lowest, plan.FlightLegs[active].Ident.Str());
}

void FleetWatch::NoteSink() {
  constexpr double kLevelsOff = 15;  // s
  const bool holds = flight.HoldData.Active;
  holdLeft = holdLeft && IsDescending();
  if (!IsDescending() || changed || (holds && time - holdBegun < kLevelsOff)) return;
  const Check check = holds ? Check::sinkInHold : holdLeft ? Check::sinkBehindHold : Check::sink;
  Note(check, -aircraft.AcVS, plan.FlightLegs[active].Ident.Str());
}

void FleetWatch::NoteSpeed() {
  constexpr double kSlow = 240, kHigh = 20'000, kSlowingDown = 40;  // kt, ft, NM
  const bool climbs = flight.FlightPhase <= 1;
  if (own.Altitude() < (climbs ? SetData.SpdLimAlt : CduData.SpeedLimitAlt)) {
    Note(Check::fast, own.Ias() - (climbs ? SetData.SpdLimSpeed : CduData.SpeedLimit), "(LIM)");
  }
  const bool slow = flight.FlightPhase == 2 && own.Altitude() > kHigh && own.Ias() < kSlow && !flight.HoldData.Active &&
                    MilesTo(SetData.ActiveLeg) > kSlowingDown;
  slowMiles = slow ? slowMiles + aircraft.AcGroundSpeed * (time - before) / 3600 : 0;
  Note(Check::slow, slowMiles, plan.FlightLegs[active].Ident.Str());
}

void FleetWatch::NoteHold() {
  const bool flown = flight.HoldData.Active, calm = guidance.WindSpeed == 0;  // the predictions know no wind
  if (holdFlown && !flown && IsDescending() && calm && !changed && holdLevel != 0)
    Note(Check::offHoldLevel, std::abs(own.Altitude() - holdLevel), flight.HoldData.Fix.Str());
  if (flown && !holdFlown) holding = true, holdBegun = time;
  if (const int row = NextHoldRow(); row != 0 && flight.FlightPhase == 2) holdLevel = plan.FlightLegs[row].Alt;
  holdLeft = holdLeft || (holdFlown && !flown);
  holdFlown = flown;
  if (holding && !flown) outOfHold += time - before;
  Note(Check::holdGivenUp, outOfHold, flight.HoldData.Fix.Str());
}

void FleetWatch::Foresee(const LegRec& point) {
  double& latest = foreseen[point.Ident.Str()];
  latest = std::max(latest, time + point.Eta * 10);
}

void FleetWatch::Reach(const std::string& ident) {
  Note(Check::late, foreseen[ident] - time, ident);
  foreseen.erase(ident);
}

void FleetWatch::NotePredictions() {
  constexpr double kBetweenRuns = 60;                                     // s; as in real time
  constexpr double kMostBurnt = 40, kApproach = 1000, kHardlyAny = 1000;  // lb in a NM, lb, lb
  if (Contains(side.ScratchText, "RESERVE FUEL")) {
    Note(Check::noFuel, time - before, side.ScratchText);
    side.ScratchText.clear();
  }
  if (own.Altitude() > SetData.SpdLimAlt) Reach("(LIM)");
  if (flight.FlightPhase == 2) Reach("(T/C)");
  if (predictions.PredictionsDue || predictions.CalcIng) return;
  if (!std::exchange(runAsked, false)) {
    if (time >= nextRun) predictions.PredictionsDue = runAsked = true, nextRun = time + kBetweenRuns;
    return;
  }
  if (ifexec() || !FuelPredicted()) return;
  const std::string ident = plan.FlightLegs[active].Ident.Str();
  const double left = FuelAtDestination(), burnt = aircraft.FuelOnBoard - left;
  if (left <= 0 && aircraft.FuelOnBoard > kHardlyAny) Note(Check::noFuel, kBetweenRuns, ident);
  if (time < settled) return;
  if (flight.FlightPhase <= 1) {
    for (int row = active; row <= plan.FlightLegs.Last(); ++row) Foresee(plan.FlightLegs[row]);
    for (const LegRec& point : predictions.PublishedPseudoLegs)
      if (point.AltCstr > 0) Foresee(point);  // the descent's limit has a negative one
  }
  const double landing = time + plan.FlightLegs[plan.FlightLegs.Last()].Eta * 10;
  const bool calm = guidance.WindSpeed == 0;  // the predictions know no wind
  if (calm && fuel >= 0) Note(Check::fuelJump, std::abs(left - fuel), ident);
  if (calm && arrival >= 0) Note(Check::arrivalJump, std::abs(landing - arrival), ident);
  Note(Check::fuel, burnt - kMostBurnt * MilesToGo() - kApproach, ident);
  fuel = left, arrival = landing;
}

void FleetWatch::NoteMarks() {
  constexpr double kPassed = 4, kMoved = 1;  // NM
  const LegRec& flown = plan.FlightLegs[active];
  if (time < settled || ifexec()) return;  // F-PLN lists none while a modification waits
  for (const LegRec& point : predictions.PublishedPseudoLegs) {
    if (point.Code != active || !HasPosition(point) || !HasPosition(flown)) continue;
    const std::string ident = point.Ident.Str();
    Mark& mark = marks[ident];
    if (Distance(mark.place, PointOf(point)) > kMoved) mark = {PointOf(point)};
    const double distance = DistanceTo(mark.place);
    mark.nearest = std::min(mark.nearest, distance);
    const bool behind =
        mark.nearest < std::min(kPassed, distance) && DistanceTo(PointOf(flown)) < Distance(mark.place, PointOf(flown));
    const auto listed = [&](const LegRec& entry) { return entry.Ident == point.Ident; };
    if (behind && std::any_of(screen.PlanLegs.begin(), screen.PlanLegs.end(), listed))
      Note(Check::staleMark, distance, ident);
  }
}

// Once the aircraft has flown there for a while, the unit knows it.
void FleetWatch::NoteFinal() {
  constexpr double kEstablished = 30, kLong = 12, kAside = 0.2;  // s, NM, NM
  const auto end = FindRunwayEnd(SetData.DestIcao.Str(), SetData.DestRwy.Str());
  if (!end || flight.GoAroundMode) return;
  const GeoPoint threshold{end->Lat, end->Lon};
  const double distance = DistanceTo(threshold), angle = Course(AircraftPosition(), threshold) - end->Course;
  const bool established = std::abs(distance * SinD(angle)) < kAside && std::abs(AngleDiff(angle, 0)) < 90 &&
                           distance < kLong && std::abs(AngleDiff(own.Heading(), end->Course)) < 30;
  onFinal = established && own.Altitude() < end->Elevation + kDive * distance ? onFinal + time - before : 0;
  if (onFinal < kEstablished) return;
  const std::string ident = plan.FlightLegs[SetData.ActiveLeg].Ident.Str();
  Note(Check::finalWay, std::abs(plan.FlightLegs[plan.FlightLegs.Last()].DistToGo - distance), ident);
  if (flight.FlightPhase != 4) Note(Check::finalPhase, onFinal - kEstablished, ident);
  const double height = own.Altitude() - end->Elevation;
  if (height < 1000) Note(Check::fast, own.Ias() - 160, "final");
}

void FleetWatch::NoteTop() {
  const bool calm = guidance.WindSpeed == 0;  // the predictions know no wind
  if (IsDescending() && HasPosition(top) && calm && !changed)
    Note(Check::offTop, DistanceTo(PointOf(top)), plan.FlightLegs[active].Ident.Str());
  if (flight.FlightPhase != 2) top = {};
  for (const LegRec& point : predictions.PublishedPseudoLegs)
    if (flight.FlightPhase == 2 && point.Ident == "(T/D)") top = point;
}

void FleetWatch::NoteLanding(const std::string& airport, const std::string& runway) {
  constexpr double kZone = 1;       // NM beyond the threshold
  constexpr double kAirport = 1.5;  // NM around its reference point
  if (runway.empty())
    return Note(Check::beforeRunway, DistanceTo({SetData.DestLat, SetData.DestLon}) - kAirport, airport);
  const auto end = FindRunwayEnd(airport, runway);
  if (!end) return Note(Check::beforeRunway, INFINITY, airport + runway);
  const GeoPoint threshold{end->Lat, end->Lon};
  const double distance = DistanceTo(threshold), angle = Course(threshold, AircraftPosition()) - end->Course;
  const double beyond = distance * SinD(90 - angle);
  Note(Check::besideRunway, std::abs(distance * SinD(angle)), airport + runway);
  Note(Check::beforeRunway, std::max(-beyond, beyond - kZone - overrun), airport + runway);
  Note(Check::offHeading, std::abs(AngleDiff(own.Heading(), end->Course)), airport + runway);
}

std::string FleetWatch::Faults() const {
  std::string text;
  for (size_t i = 0; i < figures.size(); ++i) {
    if (figures[i].value > kChecks[i].most)
      text += Format(figures[i].value, "0.00") + " " + kChecks[i].what + ": " + figures[i].where + "\n";
  }
  return text;
}

std::string FleetWatch::Figures() const {
  const auto kept = [&](Check check) { return Of(check).value <= kChecks[static_cast<size_t>(check)].most; };
  const bool landed = kept(Check::besideRunway) && kept(Check::beforeRunway) && kept(Check::offHeading);
  std::string text = landed ? "landed" : "astray";
  for (size_t i = 0; i < figures.size(); ++i)
    text += std::string("|") + kChecks[i].what + "|" + Format(figures[i].value, "0.00") + "|" + figures[i].where;
  return text;
}
