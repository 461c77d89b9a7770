// Distances, courses and positions on a spherical earth. Positions are in degrees, north and east positive; courses are
// true, clockwise from north, in degrees; distances are in nautical miles.
#pragma once

// The angle brought into (0, 360]: 0 and 360 both give 360. Holds for angles above -360 up to 720.
double Norm360(double angle);

float AngleDiff(double a, double b);  // a - b in [-180, 180], positive when a lies clockwise of b
int TurnAngle(double a, double b);    // angle between two courses, whole degrees; negative when it spans north

inline bool IsOnGlobe(double lat, double lon) {  // for positions from files; what is no number is not
  return lat >= -90 && lat <= 90 && lon >= -180 && lon <= 180;
}

// The latitude to store for a leg or an airport, where 0 means that there is no position: a point on the equator is
// moved by 10 cm. 0N 0E stays none.
inline double OffEquator(double lat, double lon) {
  constexpr double kBesideEquator = 1e-6;  // deg
  return lat == 0 && lon != 0 ? kBesideEquator : lat;
}

double GCDistance(double lat1, double lon1, double lat2, double lon2);     // great circle; 0 below about 0.15 NM
double RhumbDistance(double lat1, double lon1, double lat2, double lon2);  // rhumb line; not across the date line

// A position that many distances are asked for: the costly part of GCDistance is worked out once. The same results.
class GeoPosition {
 public:
  GeoPosition() : GeoPosition(0, 0) {}
  GeoPosition(double lat, double lon);
  bool Is(double lat, double lon) const { return lat == lat_ && lon == lon_; }
  double DistanceTo(const GeoPosition& other) const;

 private:
  double lat_, lon_;
  double sinLat_, cosLat_, sinLon_, cosLon_;
};

// Course from point 1 to point 2: the rhumb line's in (0, 360] up to 200 NM, beyond that GCCourse.
double CourseTo(double lat1, double lon1, double lat2, double lon2);
double GCCourse(double lat1, double lon1, double lat2, double lon2);  // initial great-circle course in [0, 360)

// Moves the position along a great circle. One that cannot be worked out stays where it is: false.
bool GCRadialPoint(double& lat, double& lon, double course, double dist);
void PlaceBrgDist(double& lat, double& lon, double course, double dist);

// The crossing of the great circle from point 1 on course1 with the one from point 2 on course2.
// false: there is none, and the outputs are -99 and 0.
bool RadialIntersection(double lat1, double lon1, double course1, double lat2, double lon2, double course2,
                        double& outLat, double& outLon);

double RealMod(double y, double x);  // remainder in [0, x), for negative y in (0, x]; 0 for x = 0
double ArcTan2(double y, double x);  // radians in (-pi, pi]
double ArcSin(double x);             // radians; not a number outside [-1, 1] (1e-9 beyond it is taken for rounding)
double ArcCos(double x);             // same
double TanD(double degrees);
double SinD(double degrees);
