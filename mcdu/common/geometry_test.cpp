/*
 * Checks the geometry functions against known figures and at the places where their formulas are
 * delicate: north, the poles, the date line, opposite points and points nearly equal. Each test
 * calls the public functions directly and needs no preparation. Exact comparisons stand where a
 * fixed value is promised, tolerances where rounding is expected.
 */
#include "mcdu/common/geometry.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

TEST(Geometry, AnglesAreNormalisedAndCompared) {
  EXPECT_EQ(Norm360(0), 360);
  EXPECT_EQ(Norm360(360), 360);
  EXPECT_EQ(Norm360(-10), 350);
  // -360 lies just outside the range that Norm360 promises, and is the one value here that gives
  // 0.
  EXPECT_EQ(Norm360(-360), 0);
  EXPECT_EQ(AngleDiff(10, 350), 20);
  EXPECT_EQ(AngleDiff(350, 10), -20);
  EXPECT_EQ(AngleDiff(0, 180), 180);
  EXPECT_EQ(AngleDiff(180, 0), -180);
  // Halves go to the even course: 10.5 counts as 10 and 11.5 as 12, hence 10 and 8.
  EXPECT_EQ(TurnAngle(10.5, 20), 10);
  EXPECT_EQ(TurnAngle(11.5, 20), 8);
  EXPECT_EQ(TurnAngle(10, 350), -20);
  EXPECT_EQ(TurnAngle(90, 180), 90);
  EXPECT_EQ(RealMod(7, 3), 1);
  EXPECT_EQ(RealMod(-7, 3), 2);
  EXPECT_EQ(RealMod(5, 0), 0);
}

TEST(Geometry, Distances) {
  EXPECT_EQ(GCDistance(50, 8, 50, 8), 0);
  // A tenth of a minute is 0.1 NM. Its cosine is about 4e-10 below 1, inside the limit of 1e-9; at
  // 0.2 NM it is 1.7e-9 and is measured.
  EXPECT_EQ(GCDistance(50, 8, 50 + 0.1 / 60, 8), 0);
  EXPECT_NEAR(GCDistance(50, 8, 50 + 0.2 / 60, 8), 0.2, 1e-3);
  EXPECT_NEAR(GCDistance(50, 8, 51, 8), 60, 1e-5);
  // Opposite points, half the circumference: 180 * 60.
  EXPECT_NEAR(GCDistance(10, 20, -10, -160), 10800, 0.1);
  EXPECT_EQ(GCDistance(NAN, 8, 51, 8), 0);
  EXPECT_NEAR(RhumbDistance(50, 1, 50, 2), 38.567, 1e-3);
  EXPECT_NEAR(RhumbDistance(50, 1, 50.5, 2), 48.703, 1e-3);
  EXPECT_NEAR(RhumbDistance(50, -1, 50.5, -2), 48.703, 1e-3);
  EXPECT_EQ(RhumbDistance(90, 1, 50, 2), 0);
}

// A tolerance of 0 demands the exact value, which tells a course of 360 from one of 0.
struct CourseCase {
  double lat1, lon1, lat2, lon2, course, tolerance;
};

class Courses : public testing::TestWithParam<CourseCase> {};

TEST_P(Courses, FromPointToPoint) {
  const CourseCase& c = GetParam();
  EXPECT_NEAR(CourseTo(c.lat1, c.lon1, c.lat2, c.lon2), c.course, c.tolerance);
}

// The distance picks the formula: one degree of latitude is 60 NM and takes the rhumb line, ten
// are 600 NM and take the great circle. The differences of 1e-9 lie below the limit for equal
// latitudes, 2e-6 just above it.
INSTANTIATE_TEST_SUITE_P(Geometry, Courses,
                         testing::Values(CourseCase{0, 0, 1, 1, 45, 0.01},              // all four quarters
                                         CourseCase{0, 0, -1, 1, 135, 0.01},            //
                                         CourseCase{0, 0, -1, -1, 225, 0.01},           //
                                         CourseCase{0, 0, 1, -1, 315, 0.01},            //
                                         CourseCase{10, 5, 11, 5, 360, 0},              // north is 360 up to 200 NM
                                         CourseCase{10, 5, 9, 5, 180, 0},               //
                                         CourseCase{10, 5, 20, 5, 0, 0},                // and 0 beyond
                                         CourseCase{50, 8, 50, 9, 90, 1e-4},            //
                                         CourseCase{50, 9, 50, 8, 270, 1e-4},           //
                                         CourseCase{50, 8, 50 + 1e-9, 9, 90, 1e-4},     // next to no difference
                                         CourseCase{50, 8, 50 - 1e-9, 9, 90, 1e-4},     //
                                         CourseCase{50, 9, 50 + 1e-9, 8, 270, 1e-4},    //
                                         CourseCase{50, 8, 50 + 2e-6, 10, 90, 1e-4},    //
                                         CourseCase{50, 179.5, 50.5, -179.5, 52, 0.1},  // across the date line
                                         CourseCase{50, -179.5, 50.5, 179.5, 308, 0.1},
                                         CourseCase{85, -155, 85.5, 175, 281.4, 0.1},  // not the long way round
                                         CourseCase{90, 5, 89, 5, 360, 0},             // no answer at a pole
                                         CourseCase{0, 0, 0, 10, 90, 1e-4}));

TEST(Geometry, PointsAlongACourse) {
  double lat = 50, lon = 8;
  // A great circle that starts eastward bends towards the equator, so the latitude drops a little.
  PlaceBrgDist(lat, lon, 90, 60);
  EXPECT_NEAR(lat, 49.9896, 1e-4);
  EXPECT_NEAR(lon, 9.5555, 1e-4);

  lat = 80, lon = 10;
  // Ten degrees up to the pole and ten down on the opposite meridian, 10 - 180 = -170.
  PlaceBrgDist(lat, lon, 0, 20 * 60);  // over the pole and down the other side
  EXPECT_NEAR(lat, 80, 1e-6);
  EXPECT_NEAR(lon, -170, 1e-6);

  lat = 0, lon = 0;
  // More than a quarter of the globe makes the cosine of the arc negative, which needs the half
  // turn in ArcTan2.
  PlaceBrgDist(lat, lon, 90, 120 * 60);
  EXPECT_NEAR(lon, 120, 1e-6);

  lat = 50, lon = 179.5;
  // 179.5 + 1.5555 passes the date line and must come back as a western longitude.
  PlaceBrgDist(lat, lon, 90, 60);
  EXPECT_NEAR(lon, -178.9445, 1e-4);

  lat = 50, lon = 8;
  PlaceBrgDist(lat, lon, NAN, 60);
  EXPECT_EQ(lat, 50);
  EXPECT_EQ(lon, 8);
}

TEST(Geometry, CoursesCrossInFrontOfBothPointsOrNotAtAll) {
  // Values other than the expected ones, so that the test sees the outputs being written.
  double lat = 1, lon = 1;
  // Point 2 lies on a course of about 62 and point 1 on about 243 from there. The angles are -17
  // and -57: the same side, so the courses meet.
  EXPECT_TRUE(RadialIntersection(50, 8, 45, 50.5, 9.5, 300, lat, lon));
  EXPECT_NEAR(lat, 50.6627, 1e-4);
  EXPECT_NEAR(lon, 9.0530, 1e-4);

  // The reverse of 45 turns the first angle to about 163, on the other side of the line.
  EXPECT_FALSE(RadialIntersection(50, 8, 225, 50.5, 9.5, 300, lat, lon));
  EXPECT_EQ(lat, -99);
  EXPECT_EQ(lon, 0);
}

// Rounding must not lose the crossing of points above each other, which is the usual case beside a runway.
TEST(Geometry, CoursesFromPointsOnOneMeridianCross) {
  // Due north and due south bring the arguments of ArcCos to 1 and -1, where rounding may carry
  // them slightly beyond; its tolerance has to absorb that.
  for (double lat2 = 40.1; lat2 < 60; lat2 += 0.1) {
    double lat, lon;
    ASSERT_TRUE(RadialIntersection(40, 8, 45, lat2, 8, 135, lat, lon)) << lat2;
    EXPECT_GT(lon, 8) << lat2;
    EXPECT_GT(lat, 40) << lat2;
  }
}

TEST(Geometry, PositionsMeasureAsGCDistanceDoes) {
  const GeoPosition here(50, 179.5), same(50, 179.5), across(-33.9, -151.2);
  // The two add up their terms differently, so they agree closely but not to the last bit.
  EXPECT_NEAR(here.DistanceTo(across), GCDistance(50, 179.5, -33.9, -151.2), 1e-6);
  EXPECT_EQ(here.DistanceTo(same), 0);
  EXPECT_TRUE(here.Is(50, 179.5));
}

TEST(Geometry, ArcFunctions) {
  const double pi = 3.14159265358979;
  EXPECT_NEAR(ArcTan2(1, 0), pi / 2, 1e-14);
  EXPECT_NEAR(ArcTan2(0, -1), pi, 1e-14);
  EXPECT_NEAR(ArcCos(-1), pi, 1e-14);
  // 1e-12 too much passes as rounding, 0.001 does not.
  EXPECT_NEAR(ArcSin(1 + 1e-12), pi / 2, 1e-14);
  EXPECT_TRUE(std::isnan(ArcSin(1.001)));
  EXPECT_TRUE(std::isnan(ArcCos(-1.001)));
}

TEST(Geometry, RoundingChangesNeitherCourseNorDistance) {
  // The errors fall on both sides of the meridian, where RhumbCourse switches between its
  // south-east and south-west cases.
  for (const double error : {1e-14, -1e-14, 1e-12, 1e-9, -1e-9, 5e-8}) {
    EXPECT_NEAR(CourseTo(50, 10, 49, 10 + error), 180, 1e-4) << error;
    EXPECT_NEAR(RhumbDistance(50, 1, 50 + error, 2), 38.567, 1e-3) << error;
  }
  // Opposite points at many latitudes: a cosine rounded past -1 must still give the full half
  // circle.
  for (int lat = -85; lat <= 85; ++lat) EXPECT_NEAR(GCDistance(lat, 16, -lat, -164), 10800, 0.1) << lat;
}

}  // namespace
