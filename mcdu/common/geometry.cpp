/*
 * Works out distances, courses and crossings on a sphere with plain trigonometry. The public
 * functions take degrees, calculate in radians and convert back. CourseTo measures with GCDistance
 * and then picks RhumbCourse or GCCourse; RadialIntersection solves a triangle and lets
 * GCRadialPoint walk from point 1 to the crossing. ArcSin and ArcCos answer impossible input with
 * not-a-number, which those last two report as false. Nothing is kept between calls.
 */
#include "mcdu/common/geometry.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "mcdu/common/text/numbers.h"

namespace {

// The display programs of the cockpit work with these very digits, and their courses and distances must agree with
// ours.
constexpr double kPi = 3.14159265358979;
constexpr double kHalfPi = 1.570796326794895;
constexpr double kQuarterPi = 0.7853981633974475;
constexpr double kDegreesPerRadian = 57.29577777777;
// Half a turn times this is 179.999995, not 180, which is why RhumbCourse has to look after due
// south at its end.
constexpr double kCourseDegreesPerRadian = 57.295778;
constexpr double kTrigonometryPi = 3.14159265342;

constexpr double kNmPerDegree = 60;
constexpr double kSameLatitude = 1e-6;             // deg
constexpr double kLatitudeNudge = 1e-7;            // deg; keeps the formulas away from a division by zero
constexpr double kLongestRhumbLine = 200;          // NM
constexpr double kNoFix = 3.1622776601683794e-08;  // courses that meet at a smaller angle give no usable crossing
constexpr double kNotANumber = std::numeric_limits<double>::quiet_NaN();

double Radians(double degrees) {
  return degrees * kPi / 180;
}

// Latitude on a chart on which rhumb lines are straight; not a number at the poles.
double MercatorLatitude(double lat) {
  // kDegreesPerRadian is rounded down, so 90 degrees lands just beyond a quarter turn. The tangent
  // is then negative and its logarithm not a number, where exact digits would give something huge.
  return std::log(std::tan(kQuarterPi + 0.5 * (lat / kDegreesPerRadian)));
}

double RhumbCourse(double lat1, double lon1, double lat2, double lon2) {
  // Along a parallel the chart's northing would be 0. The nudge makes it slightly negative, so
  // that due east still comes out as 90 and due west as 270.
  if (std::abs(lat1 - lat2) < kSameLatitude) lat1 = lat2 + kLatitudeNudge;
  double west = lon1 - lon2;
  // Takes the short way over the date line: from 179.5 to -179.5 the difference is 359, which
  // becomes -1, one degree east.
  if (west > 180) west -= 360;
  if (west < -180) west += 360;
  const double north = MercatorLatitude(lat2) - MercatorLatitude(lat1);
  // At a pole there is no direction to give. The caller cannot tell this 360 from due north.
  if (!std::isfinite(north) || north == 0) return 360;

  // The angle counts from north towards west, hence the subtraction from 360 below.
  double angle = std::atan(kPi * west / (north * 180));
  if (west < 0) angle += kPi;
  double course = 360 - angle * kCourseDegreesPerRadian;
  if (course > 359) course -= 360;
  if (course < 0) course += 360;
  // The arc tangent knows no sign of its own: south-west and north-east come out on the opposite side.
  if (course > 180 && course < 270) {
    course -= 180;
  } else if (course > 0 && course < 90) {
    course += 180;
  }
  // A hair east of due south gives 360 - 179.999995 = 180.000005, which the step above turns into
  // 0.000005. Without this line the course would point north.
  if (north < 0 && course < 1) return 180;  // with these digits due south may count as south-west
  return course != 0 ? course : 360;
}

}  // namespace

// The strict comparisons leave 360 standing where a remainder would give 0. At most two turns come
// off, so 800 would end as 440.
double Norm360(double angle) {
  angle += 360;
  if (angle > 360) angle -= 360;
  if (angle > 360) angle -= 360;
  return angle;
}

// Both angles are normalised first, so one turn is enough to correct the difference: 10 and 350
// give -340, then 20. Exactly opposite courses keep their sign, 180 or -180 depending on the
// order.
float AngleDiff(double a, double b) {
  auto difference = static_cast<float>(Norm360(static_cast<float>(a)) - Norm360(static_cast<float>(b)));
  if (difference > 180) difference -= 360;
  if (difference < -180) difference += 360;
  return difference;
}

// The order of a and b makes no difference, since the absolute value is taken before the sign is
// set: 10 and 350 are 340 apart and give -20 either way round.
int TurnAngle(double a, double b) {
  const auto wholeCourse = [](double course) { return Norm360(std::fmod(RoundEven(course + 360), 360)); };
  const int difference = Whole(std::abs(wholeCourse(a) - wholeCourse(b)));
  return difference > 180 ? difference - 360 : difference;
}

// Nautical miles of the angle at the earth's centre, given its cosine; 0 where rounding makes it worthless.
static double ArcLength(double cosine) {
  // Near 1 the cosine hardly changes with the angle, so 1e-9 already stands for about 0.15 NM. A
  // result of 0 therefore does not prove that the points are equal.
  if (std::isnan(cosine) || std::abs(cosine - 1) < 1e-9) return 0;
  // For opposite points rounding can push the cosine to -1 or past it, where the root below would
  // be 0 or not a number.
  if (cosine <= -1) return 180 * kNmPerDegree;
  const double angle = kHalfPi - std::atan(cosine / std::sqrt(1 - cosine * cosine));
  return angle * kNmPerDegree * kDegreesPerRadian;
}

double GCDistance(double lat1, double lon1, double lat2, double lon2) {
  if (lat1 == lat2 && lon1 == lon2) return 0;
  lat1 /= kDegreesPerRadian;
  lat2 /= kDegreesPerRadian;
  const double cosine = std::sin(lat1) * std::sin(lat2) +
                        std::cos(lat2) * std::cos(lat1) * std::cos(lon2 / kDegreesPerRadian - lon1 / kDegreesPerRadian);
  return ArcLength(cosine);
}

GeoPosition::GeoPosition(double lat, double lon)
    : lat_(lat),
      lon_(lon),
      sinLat_(std::sin(lat / kDegreesPerRadian)),
      cosLat_(std::cos(lat / kDegreesPerRadian)),
      sinLon_(std::sin(lon / kDegreesPerRadian)),
      cosLon_(std::cos(lon / kDegreesPerRadian)) {}

// The cosine of the difference in longitude is put together from the stored sines and cosines, so
// only ArcLength still has an arc tangent and a root to work out.
double GeoPosition::DistanceTo(const GeoPosition& other) const {
  const double betweenMeridians = cosLon_ * other.cosLon_ + sinLon_ * other.sinLon_;
  return ArcLength(sinLat_ * other.sinLat_ + other.cosLat_ * cosLat_ * betweenMeridians);
}

double RhumbDistance(double lat1, double lon1, double lat2, double lon2) {
  const double west = lon1 - lon2;
  const double north = MercatorLatitude(lat2) - MercatorLatitude(lat1);
  double angle;
  // On a parallel the length is the difference in longitude times the cosine of the latitude: one
  // degree at 50N is 60 * 0.643 = 38.57 NM. The other formula would divide nothing by nothing
  // here.
  if (std::abs(lat1 - lat2) < kSameLatitude || north == 0) {
    angle = std::abs(west / kDegreesPerRadian * std::cos(lat1 / kDegreesPerRadian));
  } else {
    // The difference in latitude divided by the cosine of the course angle.
    angle = std::abs((lat2 - lat1) / kDegreesPerRadian / std::cos(std::atan(west * kPi / (north * 180))));
  }
  const double distance = angle * kNmPerDegree * kDegreesPerRadian;
  return std::isfinite(distance) ? distance : 0;
}

// The change of method shows in the result: due north is 360 up to the limit and 0 beyond it.
double CourseTo(double lat1, double lon1, double lat2, double lon2) {
  if (GCDistance(lat1, lon1, lat2, lon2) > kLongestRhumbLine) return GCCourse(lat1, lon1, lat2, lon2);
  return RhumbCourse(lat1, lon1, lat2, lon2);
}

double GCCourse(double lat1, double lon1, double lat2, double lon2) {
  if (lat1 == 90) lat1 = 89.999;  // every course from the pole is south
  if (lat2 == 90) lat2 = 89.999;
  if (lat1 == lat2) lat2 += kLatitudeNudge;
  lat1 = Radians(lat1);
  lat2 = Radians(lat2);
  const double east = Radians(lon2) - Radians(lon1);
  const double y = std::cos(lat2) * std::sin(east);
  const double x = std::cos(lat1) * std::sin(lat2) - std::cos(lat2) * std::sin(lat1) * std::cos(east);
  return RealMod(ArcTan2(y, x), 2 * kPi) * 180 / kPi;
}

bool GCRadialPoint(double& lat, double& lon, double course, double dist) {
  const double arc = dist * kPi / (180 * kNmPerDegree);
  const double track = Radians(course);
  const double from = Radians(lat);
  // Latitude first, as the longitude below needs its sine.
  const double to = ArcSin(std::sin(from) * std::cos(arc) + std::sin(arc) * std::cos(from) * std::cos(track));
  const double east =
      ArcTan2(std::sin(track) * std::sin(arc) * std::cos(from), std::cos(arc) - std::sin(from) * std::sin(to));
  // Longitude counted westward and wrapped into half a turn either side: 179.5 plus 1.5555 east
  // gives -1.0555, then 178.9445 west, stored as -178.9445.
  const double west = RealMod(kPi - Radians(lon) - east, 2 * kPi) - kPi;
  // Tested before either output is written, so a failure never leaves half a position.
  if (!std::isfinite(to) || !std::isfinite(west)) return false;
  lat = to / kPi * 180;
  lon = west / kPi * -180;
  return true;
}

void PlaceBrgDist(double& lat, double& lon, double course, double dist) {
  GCRadialPoint(lat, lon, course, dist);
}

// Solves the triangle of the two points and the crossing: one side and the two angles beside it are known.
bool RadialIntersection(double lat1, double lon1, double course1, double lat2, double lon2, double course2,
                        double& outLat, double& outLon) {
  // Point 1 in degrees, saved before lat1 turns into radians; the crossing is measured from here.
  double crossingLat = lat1, crossingLon = lon1;
  outLat = -99;
  outLon = 0;
  // For one and the same point the distance between would be 0, and the two quotients below divide
  // by its sine.
  if (lat1 == lat2) lat2 += kLatitudeNudge;
  lat1 = Radians(lat1);
  lat2 = Radians(lat2);
  const double east = Radians(lon2) - Radians(lon1);

  const double haversine =
      std::pow(std::sin(east / 2), 2) * std::cos(lat2) * std::cos(lat1) + std::pow(std::sin((lat1 - lat2) / 2), 2);
  const double between = 2 * ArcSin(std::sqrt(haversine));
  double there = ArcCos((std::sin(lat2) - std::cos(between) * std::sin(lat1)) / (std::cos(lat1) * std::sin(between)));
  double back = ArcCos((std::sin(lat1) - std::cos(between) * std::sin(lat2)) / (std::cos(lat2) * std::sin(between)));
  // ArcCos only answers between 0 and half a turn. When the other point lies west, the course is
  // the mirror image.
  if (std::sin(east) <= 0) there = 2 * kPi - there;
  if (std::sin(-east) <= 0) back = 2 * kPi - back;

  double angle1 = RealMod(Radians(course1) - there + kPi, 2 * kPi) - kPi;
  double angle2 = RealMod(back - Radians(course2) + kPi, 2 * kPi) - kPi;
  // Equal signs mean that both courses leave on the same side of the line between the points. The
  // negated comparison also turns away values that are not numbers.
  if (!(std::sin(angle1) * std::sin(angle2) > kNoFix)) return false;
  angle1 = std::abs(angle1);
  angle2 = std::abs(angle2);
  const double angle3 =
      ArcCos(std::sin(angle2) * std::sin(angle1) * std::cos(between) - std::cos(angle1) * std::cos(angle2));
  const double distance = ArcTan2(std::sin(between) * std::sin(angle1) * std::sin(angle2),
                                  std::cos(angle2) + std::cos(angle1) * std::cos(angle3));
  if (!GCRadialPoint(crossingLat, crossingLon, course1, distance * 180 * kNmPerDegree / kPi)) return false;
  outLat = crossingLat;
  outLon = crossingLon;
  return true;
}

// A negative multiple of x gives x rather than 0: -6 and 3 give -6 + 3 * 3 = 3.
double RealMod(double y, double x) {
  if (x == 0) return 0;
  return y >= 0 ? y - x * std::floor(y / x) : y + x * (std::floor(-y / x) + 1);
}

// The arc tangent covers only the right half of the circle, so for negative x half a turn is added
// or taken off. 0 and 0 give 0 instead of dividing.
double ArcTan2(double y, double x) {
  if (x > 0) return std::atan(y / x);
  if (x < 0) return std::atan(y / x) + (y >= 0 ? kPi : -kPi);
  if (y == 0) return 0;
  return y > 0 ? kHalfPi : -kHalfPi;
}

double ArcSin(double x) {
  // Written as a negation so that not-a-number is caught too. The clamp then keeps the root from
  // going negative for 1 + 1e-12.
  if (!(std::abs(x) < 1 + 1e-9)) return kNotANumber;
  x = std::clamp(x, -1.0, 1.0);
  return ArcTan2(x, std::sqrt(1 - x * x));
}

double ArcCos(double x) {
  if (!(std::abs(x) < 1 + 1e-9)) return kNotANumber;
  x = std::clamp(x, -1.0, 1.0);
  return ArcTan2(std::sqrt(1 - x * x), x);
}

// Works with kTrigonometryPi instead of Radians, so its last digits differ from those of the
// course functions.
double TanD(double degrees) {
  return std::tan(degrees * kTrigonometryPi / 180);
}

double SinD(double degrees) {
  return std::sin(degrees * kTrigonometryPi / 180);
}
