#include "mcdu/guidance/lateral/sequencing.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <string_view>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/turns.h"
#include "mcdu/guidance/lateral/final_joined.h"
#include "mcdu/guidance/lateral/holding.h"
#include "mcdu/guidance/lateral/leg_values.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

constexpr char kSelectHeading[] = "&amSELECT HEADING";
constexpr double kSamePlace = 0.5;  // NM; points this near give no course from one to the other

double AngleBetween(double a, double b) {
  return std::abs(AngleDiff(a, b));
}

bool IsSamePoint(const LegRec& a, const LegRec& b) {
  return a.Ident == b.Ident && Distance(PointOf(a), PointOf(b)) < kSamePlace;
}

// The row of the point that the aircraft has passed last; -1: an edit has taken it out of the way to the active leg.
int RowPassedLast() {
  const List<LegRec>& legs = plan.FlightLegs;
  int row = SetData.ActiveLeg - 1;
  if (flight.FromLeg.Ident.Blank()) return row;
  while (row >= 0 && !IsSamePoint(legs[row], flight.FromLeg)) --row;
  // The end of an arc is passed without becoming the FROM waypoint.
  while (row >= 0 && row < SetData.ActiveLeg - 1 && Contains(legs[row + 1].Ident, kArcMark)) ++row;
  return row;
}

// The row where the active leg begins; -1: none. A point at the place of its fix gives it no direction: the destination
// lies on the runway that the approach ends with, and the aircraft must not turn back to it when it lands beyond the
// threshold.
int RowOfBeginning() {
  const List<LegRec>& legs = plan.FlightLegs;
  const GeoPoint fix = PointOf(legs[SetData.ActiveLeg]);
  int row = RowPassedLast();
  while (row >= 0 && !(HasPosition(legs[row]) && Distance(PointOf(legs[row]), fix) >= kSamePlace)) --row;
  return row;
}

// The fix lies ahead on the way from there.
bool CanJoin(const GeoPoint& start, const GeoPoint& fix) {
  const PathSteering way = Steer(start, fix, 0);
  return way.length - way.along > std::abs(way.cross);
}

// That of the active leg: settled when the leg becomes the active one, and kept whatever is edited around it.
LegBeginning BeginningOfLeg() {
  const LegRec &leg = plan.FlightLegs[SetData.ActiveLeg], &from = flight.FromLeg;
  const LegBeginning& known = guidance.Memory.Beginning;
  const bool underWay = FlightUnderWay() && !known.Leg.Ident.Blank();
  if (underWay && IsSamePoint(known.From, from) && IsSamePoint(known.Leg, leg)) return known;

  // An edit under way may bring a fix that is not ahead from there, and so may an approach typed after a landing. It
  // must not count as passed for that.
  const int row = RowOfBeginning();
  const GeoPoint start = PointOf(plan.FlightLegs[row]);
  const bool offAgain = flight.TakingOff && !from.Ident.Blank() && SetData.ActiveLeg < plan.FlightLegs.Last();
  const bool mayLieBehind = underWay || (offAgain && row >= 0);
  if (row >= 0 && (!mayLieBehind || CanJoin(start, PointOf(leg)))) return {from, leg, start};
  // Without a leg it is not settled: a flight that begins at its first fix goes there from wherever it is.
  return {from, mayLieBehind ? leg : LegRec{}, AircraftPosition()};
}
GeoPoint StartOfLeg() {
  return BeginningOfLeg().Place;
}

// How far before its fix the leg ends, so that the turn leads onto the next one.
double TurnAnticipation(int row, const GeoPoint& start) {
  const LegRec &leg = plan.FlightLegs[row], &next = plan.FlightLegs[row + 1];
  const GeoPoint fix = PointOf(leg);
  double turn = 0;
  if (HasPosition(next) && Distance(fix, PointOf(next)) >= kSamePlace) {
    const double arrival = Distance(start, fix) < kSamePlace ? TrueTrack() : Course(fix, start) + 180;
    turn = AngleDiff(arrival, Course(fix, PointOf(next)));
  }
  return LegEnd(leg, next, turn, TurnRadius());
}

LegFlight FollowPath(const LegRec& leg, const GeoPoint& start, double offset) {
  const GeoPoint fix = PointOf(leg);
  const PathSteering path = Steer(start, fix, offset);
  if (SetData.ActiveLeg == plan.FlightLegs.Last()) guidance.Memory.LastLegPassed = path.PastEnd();
  const double distance = DistanceTo(fix);
  if (path.length > 0) {
    const double turn = TurnOnto(guidance.Memory.TurnPending ? leg : LegRec{}, TrueTrack(), path.course);
    guidance.Memory.Detour = WayToEnd(path.length - path.along, path.cross, turn, TurnRadius()) - distance;
  }
  const bool reached = distance < TurnAnticipation(SetData.ActiveLeg, start);
  // On its way back the aircraft may cross the path far beyond the end. That is no passage.
  bool& missed = guidance.Memory.Beginning.Missed;
  const double farthest = FarthestAside(leg, plan.FlightLegs[SetData.ActiveLeg + 1], TurnRadius());
  missed = missed || (path.PastEnd() && std::abs(path.cross) >= farthest);
  const bool passed = path.PastEnd() && (!missed || distance < kMissed);
  return {missed ? Direct(fix) : path.track, reached || passed};
}

// The ways to fly a leg; the first that fits counts.

LegFlight KeepHeading(const LegRec&) {  // until the pilot goes direct or removes the gap
  return {};
}

// Also one that is flown on a heading.
bool IsAltitudeLeg(const LegRec& leg) {
  return leg.Code & kLegAltitude;
}
LegFlight FlyToAltitude(const LegRec& leg) {
  const double track = leg.Code & kLegHeading ? TrackOf(leg.Course) : TrueTrack();
  return {track, aircraft.AcAlt >= std::abs(leg.AltCstr), true};
}

bool IsHeadingLeg(const LegRec& leg) {
  return leg.Code & kLegHeading;
}
LegFlight FlyHeading(const LegRec& leg) {
  constexpr double kReached = 1;  // deg
  return {TrackOf(leg.Course), AngleBetween(TrueHeading(), leg.Course) < kReached, true};
}

// The predictions find the point where such a leg ends; from then on it is a fix like others.
bool IsDmeLeg(const LegRec& leg) {
  return leg.Code & kLegDme && leg.Dme < 0 && HasPosition(leg);
}
LegFlight FlyToDmeDistance(const LegRec& leg) {
  double& distance = guidance.Memory.DmeDistance;
  const double before = std::exchange(distance, DistanceTo(PointOf(leg)));
  const double end = std::abs(leg.Dme);
  return {TrueTrack(), before >= 0 && (before < end) != (distance < end), true};
}

bool IsHold(const LegRec& leg) {
  return leg.Code & kLegHold && flight.HoldData.Armed != 0 && HasPosition(leg);
}
LegFlight FlyHold(const LegRec& leg) {
  return HoldPattern(leg, StartOfLeg()).Fly();
}

// Whether the aircraft has been where it can join the radial.
bool JoinsRadial(double radial, const PathSteering& outwards) {
  const double off = AngleBetween(TrueTrack(), radial + 180);
  if (CanJoinRadial(outwards.along, outwards.cross, off, TurnRadius())) flight.JoinedRadial = radial;
  return flight.JoinedRadial == radial;
}

bool IsRadial(const LegRec& leg) {
  return leg.Code & kLegCourse && HasPosition(leg);
}
LegFlight FlyRadial(const LegRec& leg) {
  const GeoPoint fix = PointOf(leg), outside = Moved(fix, CourseBack(leg), kRadialLength);
  const PathSteering outwards = Steer(fix, outside, 0);
  if (Contains(leg.Name.Full(), kRadialOut)) return {outwards.track};
  if (!IsRadialIn(leg)) {
    const GeoPoint start = StartOfLeg();
    return FollowPath(leg, ComesFromAside(leg, Course(fix, start)) ? start : outside, 0);
  }
  if (JoinsRadial(CourseBack(leg), outwards)) return FollowPath(leg, outside, 0);
  // Out to the radial's side of the fix first, as far beside the radial as the turn back onto it is wide.
  return {Steer(fix, outside, std::copysign(2 * TurnRadius(), outwards.cross)).track};
}

LegFlight FlyToFix(const LegRec& leg) {
  return FollowPath(leg, StartOfLeg(), leg.Offset);
}

bool IsAnyLeg(const LegRec&) {
  return true;
}
LegFlight PassAtOnce(const LegRec&) {
  return {0, true};
}

struct LegMode {
  bool (*fits)(const LegRec& leg);
  LegFlight (*fly)(const LegRec& leg);
};
constexpr LegMode kLegModes[] = {
    {IsGap, KeepHeading}, {IsAltitudeLeg, FlyToAltitude}, {IsHeadingLeg, FlyHeading}, {IsDmeLeg, FlyToDmeDistance},
    {IsHold, FlyHold},    {IsRadial, FlyRadial},          {HasPosition, FlyToFix},    {IsAnyLeg, PassAtOnce}};

LegFlight Fly(const LegRec& leg) {
  if (!IsDmeLeg(leg)) guidance.Memory.DmeDistance = -1;
  if (!IsRadialIn(leg) || flight.JoinedRadial != CourseBack(leg)) flight.JoinedRadial = 0;
  guidance.Memory.LastLegPassed = false;
  guidance.Memory.Detour = 0;
  return std::find_if(std::begin(kLegModes), std::end(kLegModes), [&](const LegMode& mode) { return mode.fits(leg); })
      ->fly(leg);
}

void RecordPassage(const LegRec& leg) {
  flight.FromLeg = leg;
  flight.FromLeg.AltCstr = static_cast<float>(aircraft.AcAlt);
  flight.FromLeg.PredAlt = 0;  // or F-PLN would show a miss that was foreseen, in place of the altitude flown
  Assign(flight.FromLeg.Eta, aircraft.SimTime / 10);
}

// The row of the plan that ERASE brings back to which a leg just passed belongs; 0: none. A fix that the pilot has
// inserted before the turn of others is not the one that follows them.
int SavedRowOf(const LegRec& passed) {
  const List<LegRec>&saved = plan.SavedLegs, &legs = plan.FlightLegs;
  for (int row = std::max<int>(plan.SavedSetData.ActiveLeg, 1); row < saved.Last(); ++row) {
    if (SameWaypoint(saved[row], passed)) return row;
    if (!IsDiscontinuity(saved[row]) && FindWaypoint(legs, saved[row], SetData.ActiveLeg) != 0) break;
  }
  return 0;
}

// A fix that has been passed stays so when the modification is erased, and a hold there that was not entered.
void PassInSavedPlan(const LegRec& passed, bool endsHere) {
  List<LegRec>& saved = plan.SavedLegs;
  int row = plan.PlanKept ? SavedRowOf(passed) : 0;
  if (row == 0) return;
  if (endsHere) saved[row] = passed;
  if ((saved[row + 1].Code & kLegHold) && !SameWaypoint(saved[row + 1], plan.FlightLegs[SetData.ActiveLeg])) ++row;
  if ((saved[row].Code & kLegHold) && IsDiscontinuity(saved[row + 1])) ++row;
  plan.SavedSetData.ActiveLeg = static_cast<int16_t>(std::min(row + 1, saved.Last()));
  plan.SavedFromLeg = flight.FromLeg;
}

void Pass(LegRec& leg, bool endsHere) {
  const bool hold = leg.Code & kLegHold;
  if (endsHere) {
    leg.Lat = aircraft.AcLat;
    leg.Lon = aircraft.AcLon;
  }
  if (!Contains(leg.Ident.Full(), kArcMark)) RecordPassage(leg);
  leg.Alt = 0;
  if (!IsLandingPlace(leg)) guidance.Memory.TookOffAt = {};
  guidance.Memory.Beginning = {};
  ++SetData.ActiveLeg;
  if (hold && IsDiscontinuity(plan.FlightLegs[SetData.ActiveLeg])) ++SetData.ActiveLeg;
  PassInSavedPlan(leg, endsHere);
  UpdateLegValues();
  guidance.Memory.TurnPending = true;
  predictions.PredictionsDue = true;
}

// The pilot has flown to the final in his own way. What lay before it is behind him, and the way goes on from here.
bool JoinFinal() {
  const List<LegRec>& legs = plan.FlightLegs;
  const int joined = LegJoinedOnFinal();
  guidance.Memory.OnFinal = joined != 0;
  const bool anew = guidance.Memory.LastLegPassed || predictions.FlightOver;  // back from beyond the end
  if (joined == 0 || (joined <= SetData.ActiveLeg && !anew)) return false;
  while (SetData.ActiveLeg < joined) {
    LegRec& leg = plan.FlightLegs[SetData.ActiveLeg];
    HasPosition(leg) ? Pass(leg, false) : void(++SetData.ActiveLeg);
  }
  guidance.Memory.Beginning = {flight.FromLeg, legs[SetData.ActiveLeg], AircraftPosition()};
  guidance.Memory.TurnPending = guidance.Memory.LastLegPassed = false;
  predictions.FlightOver = false;
  predictions.PredictionsDue = true;
  UpdateLegValues();
  return true;
}

// A leg may name the side to which the turn onto it goes.
double NamedTurn(const LegRec& leg, double track) {
  const int side = leg.Code & kLegLeftTurn ? -1 : leg.Code & kLegRightTurn ? 1 : 0;
  bool& pending = guidance.Memory.TurnPending;
  if (side == 0) pending = false;
  if (!pending || track == 0) return track;
  const Turn turn = TurnTo(track, side);
  pending = turn.track != track;
  return turn.track;
}

// The room for a turn to the fix comes and goes with wind and speed. A turn that has begun goes on all the same, for a
// full circle at most.
void KeepTurningTo(const GeoPoint& fix, double track) {
  constexpr double kFullCircle = 360, kAhead = 20, kSame = 0.01;  // deg
  double& left = guidance.Memory.Beginning.TurnLeft;
  const bool turning =
      AngleBetween(track, Course(AircraftPosition(), fix)) < kSame && AngleBetween(track, TrueTrack()) > kAhead;
  if (!turning) left = 0;
  if (turning && left == 0) left = kFullCircle;
}

// Where the path ends, the pilot is asked once to select a heading, so that he can clear the message and type. The
// autopilot is told once to keep the one it has.
void AskForHeading(bool gap) {
  constexpr int kHeadingSelected = 26;
  GuidanceMemory& memory = guidance.Memory;
  if (!gap) {
    memory.HeadingAsked = memory.HeadingKept = false;
    Withdraw(kSelectHeading);
    return;
  }
  if (!std::exchange(memory.HeadingAsked, true)) Stand(kSelectHeading);
  if (aircraft.PanelBit64 && !std::exchange(memory.HeadingKept, true))
    WriteOffsetI(offset::kPanelCommand, kHeadingSelected);
}

}  // namespace

bool IsGap(const LegRec& leg) {
  return IsDiscontinuity(leg) || leg.Ident == "(MANUAL)";
}

bool FlyActiveLeg() {
  constexpr int kMostPassages = 8;  // in one cycle
  List<LegRec>& legs = plan.FlightLegs;
  PrepareHold();
  WatchTurn();
  WatchSteering();
  LegFlight legFlight;
  int passages = JoinFinal() ? 1 : 0;
  while (!legs.Empty() && passages < kMostPassages) {
    guidance.Memory.Beginning = BeginningOfLeg();
    legFlight = Fly(legs[SetData.ActiveLeg]);
    if (!legFlight.over || !InFlight() || SetData.ActiveLeg >= legs.Last()) break;
    Pass(legs[SetData.ActiveLeg], legFlight.endsHere);
    ++passages;
  }
  const LegRec& active = legs[SetData.ActiveLeg];
  KeepTurningTo(PointOf(active), legFlight.track);
  flight.GuidanceTrack = static_cast<float>(NamedTurn(active, legFlight.track));
  AskForHeading(InFlight() && !legs.Empty() && IsGap(active));
  return passages > 0;
}

double TurnAnticipation(int row) {
  const List<LegRec>& legs = plan.FlightLegs;
  int before = row - 1;
  while (before >= SetData.ActiveLeg && !HasPosition(legs[before])) --before;
  const double turn = TurnAnticipation(row, before >= SetData.ActiveLeg ? PointOf(legs[before]) : StartOfLeg());
  // On a parallel path the leg ends abeam its fix.
  return std::clamp<double>(std::abs(legs[row].Offset), turn, kLongestAnticipation);
}

void PassFixesLeftBehind(const LegRec& flownTo) {
  constexpr int16_t kOwnWay = kLegHold | kLegHeading | kLegCourse | kLegDme;  // of Code
  List<LegRec>& legs = plan.FlightLegs;
  const bool goesOn = FindWaypoint(legs, flownTo, SetData.ActiveLeg) != 0;
  const auto isLeftBehind = [&](const LegRec& leg) {
    if (!HasPosition(leg) || (leg.Code & kOwnWay) || leg.Ident == flownTo.Ident) return false;
    // An aircraft that has flown another approach may be beyond the whole airport.
    return (goesOn || leg.Kind != kKindApproach) && Steer(StartOfLeg(), PointOf(leg), 0).PastEnd();
  };
  const LegBeginning flown = std::exchange(guidance.Memory.Beginning, {});  // each leg lies as the plan has it
  while (aircraft.LinkActive && InFlight() && RowBehind(SetData.ActiveLeg) <= legs.Last() &&
         isLeftBehind(legs[SetData.ActiveLeg])) {
    const int next = RowBehind(SetData.ActiveLeg);
    Pass(legs[SetData.ActiveLeg], false);
    SetData.ActiveLeg = static_cast<int16_t>(next);
  }
  guidance.Memory.Beginning = flown;
}

bool BeganAtAircraft(const LegRec& start) {
  constexpr const char* kIdents[] = {"T-P", "IN-BND", "OUT-BND", "G-A"};
  return std::any_of(std::begin(kIdents), std::end(kIdents), [&](const char* ident) { return start.Ident == ident; });
}

void StartFromAircraft(const char* ident) {
  if (InFlight()) guidance.Memory.TookOffAt = {};
  LegRec& from = flight.FromLeg;
  from = ClearedLeg();
  from.Ident = ident;
  from.Lat = aircraft.AcLat;
  from.Lon = aircraft.AcLon;
  from.AltCstr = static_cast<float>(aircraft.AcAlt);
  Assign(from.Eta, aircraft.SimTime / 10);
  plan.FlightLegs[0] = from;
}
