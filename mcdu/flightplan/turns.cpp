#include "mcdu/flightplan/turns.h"

#include "mcdu/flightplan/legs.h"

double FarthestAside(const LegRec& leg, const LegRec& next, double radius) {
  const bool lands = leg.Kind == kKindApproach || IsRunwayIdent(leg.Ident.Trim()) || (leg.Code & kDestinationBits);
  const bool chosen = Contains(leg.Name.Full(), kDirect) || IsRadialIn(leg);  // by the pilot, to be flown to
  return lands || chosen || (next.Code & kLegHold) ? kMissed : std::max(kMissed, 2 * radius);
}

bool ComesFromAside(const LegRec& leg, double bearing) {
  constexpr double kJoined = 45;  // deg; no path is joined at more
  const bool outbound = Contains(leg.Name.Full(), kRadialOut);
  return leg.Code & kLegCourse && !outbound && std::abs(AngleDiff(bearing, CourseBack(leg))) > kJoined;
}
