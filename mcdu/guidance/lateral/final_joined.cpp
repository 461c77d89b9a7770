#include "mcdu/guidance/lateral/final_joined.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/runway_ends.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/altitude_targets.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

// The line to the threshold, as the approach leads there or else as the runway lies.
struct Final {
  GeoPoint Threshold;
  double Course = 0;  // deg true

  struct Place {
    double Before, Beside;  // NM
  };
  Place Of(const GeoPoint& point) const {
    const double distance = Distance(Threshold, point);
    const double angle = AngleDiff(::Course(Threshold, point), Course + 180);
    return {distance * SinD(90 - angle), distance * SinD(angle)};
  }
};

bool FliesInbound(const Final& final) {
  constexpr double kRange = 20, kAside = 0.5, kSpread = 0.07;  // NM, NM, NM for each NM before the runway
  constexpr double kAlong = 20;                                // deg
  const auto [before, beside] = final.Of(AircraftPosition());
  return before > 0 && before < kRange && std::abs(beside) < std::max(kAside, before * kSpread) &&
         std::abs(AngleDiff(TrueTrack(), final.Course)) < kAlong;
}

// Where no plan tells the runway, it is the one to which the aircraft flies.
std::optional<Final> FinalInSight() {
  for (const RunwayEnd& runway : RunwayEnds(SetData.DestIcao.Trim())) {
    const Final final{{runway.Lat, runway.Lon}, runway.Course};
    if (FliesInbound(final)) return final;
  }
  return {};
}

std::optional<Final> FinalAhead() {
  constexpr double kFar = 25, kApart = 2;  // NM; points nearer to the threshold than the second give no direction
  const List<LegRec>& legs = plan.FlightLegs;
  if (DistanceTo({SetData.DestLat, SetData.DestLon}) > kFar) return {};
  if (!IsOfArrival(legs[legs.Last()])) return {};  // the missed approach leads to no runway
  if (predictions.FlightOver) return FinalInSight();
  const auto runway = FindRunwayEnd(SetData.DestIcao.Trim(), SetData.DestRwy.Trim());
  if (!runway) return FinalInSight();
  Final final{{runway->Lat, runway->Lon}, runway->Course};
  for (int row = legs.Last(); row >= 1 && IsOfArrival(legs[row]); --row) {
    if (!HasPosition(legs[row]) || Distance(final.Threshold, PointOf(legs[row])) < kApart) continue;
    if (legs[row].Kind == kKindApproach) final.Course = Course(PointOf(legs[row]), final.Threshold);
    break;
  }
  return final;
}

// One that climbs, or does not come down to the glide path, flies over the final on its way elsewhere.
bool ComesDown(const Final& final) {
  constexpr double kNearPath = 300, kTooHigh = 2000;  // ft
  constexpr double kLevel = 300, kSinking = -300;     // ft/min
  const double above = aircraft.AcAlt - FinalPathAltitude(final.Of(AircraftPosition()).Before);
  return above < kTooHigh && aircraft.AcVS < (above < kNearPath ? kLevel : kSinking);
}

// A direct-to made on the final, or an approach begun again there, leads away from it, however late the pilot turns.
bool LeavesFinal(bool inbound) {
  constexpr double kHere = 0.3;  // NM
  const LegRec& from = flight.FromLeg;
  const bool begins = BeganAtAircraft(from) && DistanceTo(PointOf(from)) < kHere;
  bool& leaves = guidance.Memory.LeavesFinal;
  return leaves = inbound && (leaves || begins);
}

// Low on the final less is enough to tell that the pilot flies: his turn on to it may have looked as if he obeyed. And
// there the unit leads nobody past the runway to a fix far beyond, although the aircraft flies where it is told to.
bool UnitSteers(const Final& final) {
  constexpr double kLow = 2000;                      // ft above the destination
  constexpr double kOffTrack = 3, kOffTrackLow = 1;  // NM
  constexpr double kFarBeyond = 5;                   // NM behind the threshold
  const LegRec& active = plan.FlightLegs[SetData.ActiveLeg];
  const bool selected = SetData.SimViaMcp && !aircraft.PanelBit64;  // a heading, or the localizer
  if (predictions.FlightOver || IsGap(active) || selected) return false;
  const bool low = aircraft.AcAlt < SetData.DestElevation + kLow;
  const bool chosen = active.Code & kLegDirectTo && final.Of(PointOf(flight.FromLeg)).Before > 0;  // by the pilot, here
  if (low && !chosen && HasPosition(active) && final.Of(PointOf(active)).Before < -kFarBeyond) return false;
  const bool turns = flight.HoldData.Active;  // far from the heading commanded, which moves on before the nose
  return DistanceTo(guidance.Memory.Obeyed) < (low && !turns ? kOffTrackLow : kOffTrack);
}

}  // namespace

// By hand no panel tells of it. An aircraft obeys while it flies about where it is told to, or turns there.
void WatchSteering() {
  constexpr double kAbout = 20, kTurning = 15;  // deg
  GuidanceMemory& memory = guidance.Memory;
  const bool asked = flight.GuidanceTrack != 0;
  const double off = asked ? std::abs(AngleDiff(HeadingFor(flight.GuidanceTrack), TrueHeading())) : 0;
  if (memory.Placed || off < kAbout || off < memory.OffTrack - kTurning) {
    memory.Obeyed = AircraftPosition();
    memory.OffTrack = off;
  }
  memory.OffTrack = std::max(memory.OffTrack, off);
}

int LegJoinedOnFinal() {
  constexpr double kAside = 1.5;      // NM
  constexpr double kLiftedOff = 200;  // ft; lower an aircraft that takes off may not climb yet
  const List<LegRec>& legs = plan.FlightLegs;
  if (!InFlight() || legs.Empty() || (flight.TakingOff && aircraft.AcRadarAlt < kLiftedOff)) return 0;
  const auto final = FinalAhead();
  const bool inbound = final && FliesInbound(*final), leaves = LeavesFinal(inbound);
  if (!inbound || !ComesDown(*final)) return 0;
  const double own = final->Of(AircraftPosition()).Before;
  int joined = legs.Last();
  for (double next = -own; joined > SetData.ActiveLeg; --joined) {
    const LegRec& leg = legs[joined - 1];
    const auto [before, beside] = final->Of(PointOf(leg));
    const bool onTheWay = HasPosition(leg) && !(leg.Code & kLegHold) && std::abs(beside) < kAside;
    if (!onTheWay || before < next || before > own) break;
    next = before;
  }
  return joined == SetData.ActiveLeg || !(leaves || UnitSteers(*final)) ? joined : 0;
}
