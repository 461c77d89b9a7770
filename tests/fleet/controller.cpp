/*
 * Steers a simulated aircraft round a circuit to a runway's final, one decision for each call of
 * Lead(). Seen() turns the position into distances before the threshold and beside the final,
 * Lead() picks a leg from them, and CourseTo() turns the leg's target back into a course. Lead()
 * does not test over, so callers stop on Over().
 */
#include "tests/fleet/controller.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"

// Seen() reads led and runway, so both must stay declared before side.
Controller::Controller(simulator::Aircraft& led, const RunwayEnd& runway, const WayToFinal& way)
    : led(led), runway(runway), way(way), side(std::copysign(1, Seen().beside)) {}

Controller::Place Controller::Seen() const {
  const GeoPoint threshold{runway.Lat, runway.Lon}, aircraft{led.Latitude(), led.Longitude()};
  // Runway course 90, aircraft 10 NM away on 240: angle is -30, giving 8.7 before and 5 right.
  const double distance = Distance(threshold, aircraft), angle = Course(threshold, aircraft) - runway.Course - 180;
  return {distance * SinD(90 - angle), -distance * SinD(angle)};
}

double Controller::CourseTo(const Place& place) const {
  const GeoPoint onFinal = Moved({runway.Lat, runway.Lon}, runway.Course + 180, place.before);
  return Course({led.Latitude(), led.Longitude()}, Moved(onFinal, runway.Course + 90, place.beside));
}

void Controller::Steer(double heading) {
  way.byHand ? led.SteerByHand(heading) : led.SelectHeading(heading);
}

// Downwind until the aircraft is low and far enough out, then by a short base to the localizer.
void Controller::Lead() {
  constexpr double kFar = 6, kAhead = 5;          // NM beyond the base, and before the aircraft
  constexpr double kSink = 1800;                  // ft/min
  constexpr double kLow = 1000, kIntercept = 45;  // ft above the level, deg
  const Place now = Seen();
  const double level = std::round((runway.Elevation + way.level) / 100) * 100;
  led.SelectAltitude(level, kSink);
  // The target moves along with the aircraft, so it is never reached.
  if (now.before < way.length || led.Altitude() > level + kLow)
    return Steer(CourseTo({now.before + kAhead, side * way.downwind}));
  if (now.before > way.length + kFar || now.beside * side > way.downwind + 1)
    return Steer(CourseTo({way.length + 1, side * (way.downwind - 1)}));
  // Turns towards the final from either side: course 90 gives 45 from the right, 135 from the
  // left.
  Steer(runway.Course - side * kIntercept);
  led.ArmApproach({runway.Lat, runway.Lon, runway.Elevation, runway.Course});
  over = true;
}
