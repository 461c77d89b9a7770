#include "mcdu/flightplan/upper_limits.h"

#include <algorithm>
#include <cmath>

#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/state/flight_values.h"

namespace {

using Role = UpperLimit::Role;

// NM; a little more than an airliner needs.
double ClimbDistance(double from, double to) {
  constexpr double kRate = 1800 * 60;                  // ft/h
  constexpr double kSpeed = 250, kSpeedGain = 6.0e-3;  // kt at sea level, and more for each foot
  return std::max(0.0, to - from) / kRate * (kSpeed + kSpeedGain * (from + to) / 2);
}

// Goes along the plan, from limit to limit.
class Chooser {
 public:
  Chooser(const SetDataRec& data, const AircraftState& own, const FlightState& progress, double slope)
      : data(data), own(own), progress(progress), slope(slope), cruise(CruiseAltOf(data)), climbFrom(own.AcAlt) {}

  UpperLimit Choose(int row, const LegRec& leg) {
    UpperLimit limit{row, leg.Lat, leg.Lon, -leg.AltCstr, cruise};
    limit.Held = IsHeld(limit);
    limit.role = RoleOf(leg, limit);
    if (limit.role == Role::holdsClimb && ClimbDistance(climbFrom, limit.Altitude) < leg.DistToGo - climbBegins) {
      climbFrom = limit.Altitude;
      climbBegins = leg.DistToGo;
    }
    return limit;
  }

 private:
  Role RoleOf(const LegRec& leg, const UpperLimit& limit) const {
    const bool above = own.AcAlt > limit.Altitude + (limit.Held ? kWellAbove : kAtLimit);
    const Part part = LimitsOf(leg);
    const bool departing = IsDeparture(part), ending = IsArrival(part) || leg.Code & kDestinationBits;
    if (progress.FlightPhase > (above ? kClimbPhase : kCruisePhase) || ending) return Role::onDescentPath;
    // A descent that has been taken back had marked all legs ahead; that counts only where one can have begun.
    if (leg.Phase == kDescentPhase && FinalDescentAt(leg) < cruise) return Role::onDescentPath;
    if (above && departing) return Role::leftBelow;
    if (!above && (departing || leg.Code & kLegBelow || limit.Altitude >= cruise)) return Role::holdsClimb;
    if (HasRoom(leg, limit)) return Role::onDescentPath;
    return above && limit.Altitude < data.OrigElevation + kLowestReturn ? Role::leftBelow : Role::holdsClimb;
  }

  // Until its fix is passed, the limit at which the climb has levelled stays ahead also of an aircraft that has just
  // set its altimeter to standard.
  bool IsHeld(const UpperLimit& limit) const {
    constexpr double kLevel = 300;  // ft/min
    const UpperLimit* const before = ChoiceBefore(limit);
    if (!before || before->role != Role::holdsClimb) return false;
    const double above = own.AcAlt - limit.Altitude;
    return before->Held || (above > -kAtLimit && above < kWellAbove && std::abs(own.AcVS) < kLevel);
  }

  // No aircraft climbs just as it is reckoned here, and one that has been sent on must not be called back for that.
  bool HasRoom(const LegRec& leg, const UpperLimit& limit) const {
    constexpr double kLostRoom = 30;  // NM
    const UpperLimit* const before = ChoiceBefore(limit);
    if (!before) return Room(leg, limit.Altitude) >= 0;
    return before->role == Role::onDescentPath && Room(leg, limit.Altitude) > -kLostRoom;
  }

  // NM to spare when the aircraft climbs to its cruise level and comes down again to the fix. Near the destination it
  // is enough that the climb is over before the fix: no other one would follow it.
  double Room(const LegRec& leg, double altitude) const {
    const double way = leg.DistToGo - climbBegins, top = FinalDescentAt(leg);
    if (top < cruise) return way - ClimbDistance(climbFrom, top);
    return way - ClimbDistance(climbFrom, cruise) - (std::max(cruise, climbFrom) - altitude) / slope;
  }

  // Altitude at the fix of a descent that ends at the destination.
  double FinalDescentAt(const LegRec& leg) const { return data.DestElevation + leg.CumDist * slope; }

  const UpperLimit* ChoiceBefore(const UpperLimit& limit) const {
    if (own.OnGround || !own.LinkActive) return nullptr;  // the plan is still being made
    for (const UpperLimit& old : progress.UpperLimits) {
      if (old.Lat == limit.Lat && old.Lon == limit.Lon && old.Altitude == limit.Altitude && old.Cruise == cruise) {
        return &old;
      }
    }
    return nullptr;
  }

  static constexpr double kWellAbove = 1200;     // ft above a limit; no altimeter jumps so far
  static constexpr double kLowestReturn = 3000;  // ft above the origin; the climb does not come back to a lower limit

  const SetDataRec& data;
  const AircraftState& own;
  const FlightState& progress;
  const double slope, cruise;
  double climbFrom, climbBegins = 0;  // ft, NM ahead; the aircraft, or the last limit at which it will fly level
};

}  // namespace

double LowerLimitAhead(const List<LegRec>& legs, int row) {
  for (row = std::max(row, 1); row <= legs.Last(); ++row)
    if (HasConstraint(legs[row]) && !(legs[row].Code & (kLegAltitude | kLegBelow))) return -legs[row].AltCstr;
  return 0;
}

std::vector<UpperLimit> ChooseUpperLimits(const List<LegRec>& legs, const SetDataRec& data, const AircraftState& own,
                                          const FlightState& progress, double slope) {
  Chooser chooser(data, own, progress, slope);
  std::vector<UpperLimit> limits;
  for (int i = std::max<int>(data.ActiveLeg, 1); i <= legs.Last(); ++i) {
    const LegRec& leg = legs[i];
    if (IsMetFromAbove(leg)) limits.push_back(chooser.Choose(i, leg));
  }
  return limits;
}
