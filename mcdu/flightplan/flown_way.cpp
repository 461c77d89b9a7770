#include "mcdu/flightplan/flown_way.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/turns.h"
#include "mcdu/state/flight_values.h"

namespace {

// kt; where that leg ends. For the limits of the fixes behind it the aircraft has hardly begun to slow down.
double KnotsAt(int row, double altitude, const List<LegRec>& legs, const SetDataRec& data, const CduDataRec& type,
               const DescentFlight& descent) {
  const auto knotsOf = [&](int speed) { return descent.KnotsOf(speed, altitude); };
  const auto distanceTo = [row](int other) { return other == row ? 0 : std::numeric_limits<double>::infinity(); };
  double knots = std::min(descent.Speeds.Knots, knotsOf(static_cast<int>(MachSpeed(descent.Speeds.Mach))));
  for (const double limit : {SpeedLimitAtFixes(legs, data, {row, kDescentPhase, altitude, knots, distanceTo, knotsOf}),
                             altitude <= type.SpeedLimitAlt ? type.SpeedLimit : 0.0,
                             LandingSpeed(altitude - data.DestElevation, legs[row].CumDist, descent.Reference)}) {
    if (limit > 0) knots = std::min(knots, limit);
  }
  return knots;
}

bool Apart(const LegRec& a, const LegRec& b) {
  constexpr double kSamePlace = 0.5;  // NM
  return HasPosition(a) && HasPosition(b) && GCDistance(a.Lat, a.Lon, b.Lat, b.Lon) >= kSamePlace;
}

// A turn that can be foreseen leads from one fix straight to the next.
bool TurnsAt(const LegRec& leg, const LegRec& next) {
  constexpr int16_t kOwnWay = kLegHold | kLegHeading | kLegDme;
  return Apart(leg, next) && !((leg.Code | next.Code) & kOwnWay) && leg.InbdCourse != 0 &&
         !IsRunwayIdent(leg.Ident.Trim());
}

}  // namespace

FlownWay::FlownWay(const List<LegRec>& legs, const SetDataRec& data, const CduDataRec& type,
                   const std::vector<UpperLimit>& limits, const DescentFlight& descent)
    : turns(static_cast<size_t>(legs.Last()) + 2) {
  double altitude = data.DestElevation;  // of the path down, followed back from the destination
  auto limit = limits.rbegin();
  for (int row = legs.Last(); row >= std::max<int>(data.ActiveLeg, 1); --row) {
    const LegRec &leg = legs[row], &next = legs[row + 1];
    altitude = std::min<double>(altitude + (leg.CumDist - next.CumDist) * descent.Slope, CruiseAltOf(data));
    if (limit != limits.rend() && limit->Row == row) {
      if (limit->role == UpperLimit::Role::onDescentPath) altitude = std::min(altitude, limit->Altitude);
      ++limit;
    }
    Turn& turn = turns[static_cast<size_t>(row)];
    turn.saved = turns[static_cast<size_t>(row) + 1].saved;
    if (!TurnsAt(leg, next)) continue;
    const double airspeed = descent.Airspeed(KnotsAt(row, altitude, legs, data, type, descent), altitude);
    const double groundSpeed = airspeed * (row == data.ActiveLeg ? descent.OverGround : 1);
    const double radius = TurnRadius(descent.Bank, airspeed, groundSpeed);
    const bool ownStart = row == data.ActiveLeg && !(leg.Code & kLegCourse) && Apart(descent.From, leg);
    const double back = ownStart ? CourseTo(leg.Lat, leg.Lon, descent.From.Lat, descent.From.Lon) : CourseBack(leg);
    const double angle = TurnOnto(next, back + 180, CourseTo(leg.Lat, leg.Lon, next.Lat, next.Lon));
    // On a parallel path the leg ends abeam its fix, or so far before it that the fix is no farther away.
    const double offset = leg.Offset, end = std::max(LegEnd(leg, next, angle, radius), std::abs(offset));
    const double early = std::sqrt(end * end - offset * offset);
    if (early > kStraightAnticipation) turn.begins = early;
    turn.saved += early * (1 - SinD(90 - angle)) + offset * SinD(angle) - TurnDetour(angle, radius);
  }
}

FlownWay::Turn FlownWay::At(int row) const {
  const size_t at = static_cast<size_t>(std::max(row, 1));
  return at < turns.size() ? turns[at] : Turn{};
}

double SinkRate(double ofPath, double above, double minutes) {
  constexpr double kCorrection = 2;                  // ft/min for each foot beside the path
  constexpr double kUsual = 1000, kSteepest = 4000;  // ft/min; the most correction, and the most of all
  constexpr double kInTime = 3;                      // the path is met again in a third of the way
  double correction = kCorrection * above;
  if (correction > kUsual && minutes > 0)
    correction = std::min(correction, std::max(kUsual, kInTime * above / minutes));
  return std::clamp(ofPath + correction, 0.0, kSteepest);
}
