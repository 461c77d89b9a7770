#include "tests/fleet/controller.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"

namespace {

constexpr double kLevel = 3000, kSink = 1800;  // ft above the runway, ft/min
constexpr double kDownwind = 6;                // NM beside the final

}  // namespace

Controller::Controller(simulator::Aircraft& led, const RunwayEnd& runway)
    : led(led), runway(runway), side(std::copysign(1, Seen().beside)) {}

Controller::Place Controller::Seen() const {
  const GeoPoint threshold{runway.Lat, runway.Lon}, aircraft{led.Latitude(), led.Longitude()};
  const double distance = Distance(threshold, aircraft), angle = Course(threshold, aircraft) - runway.Course - 180;
  return {distance * SinD(90 - angle), -distance * SinD(angle)};
}

double Controller::CourseTo(const Place& place) const {
  const GeoPoint onFinal = Moved({runway.Lat, runway.Lon}, runway.Course + 180, place.before);
  return Course({led.Latitude(), led.Longitude()}, Moved(onFinal, runway.Course + 90, place.beside));
}

// Downwind until the aircraft is low and far enough out, then by a short base to the localizer.
void Controller::Lead() {
  constexpr double kBase = 18, kFar = 24, kAhead = 5;  // NM before the runway, and before the aircraft
  constexpr double kLow = 1000, kIntercept = 45;       // ft above the level, deg
  const Place now = Seen();
  const double level = std::round((runway.Elevation + kLevel) / 100) * 100;
  led.SelectAltitude(level, kSink);
  if (now.before < kBase || led.Altitude() > level + kLow)
    return led.SelectHeading(CourseTo({now.before + kAhead, side * kDownwind}));
  if (now.before > kFar || now.beside * side > kDownwind + 1)
    return led.SelectHeading(CourseTo({kBase + 1, side * (kDownwind - 1)}));
  led.SelectHeading(runway.Course - side * kIntercept);
  led.ArmApproach({runway.Lat, runway.Lon, runway.Elevation, runway.Course});
  over = true;
}
