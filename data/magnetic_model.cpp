/*
 * Works out the angle between true and magnetic north at a place on the globe's surface, for one
 * fixed year. MagneticVariation turns the chart latitude into an angle and distance from the
 * globe's centre, lets Legendre fill its tables for that angle, and sums the coefficients into a
 * north, east and down part of the field. The sums are then turned back to the local plumb line,
 * and the direction of the horizontal part is the result. Nothing is kept between calls.
 */
#include "data/magnetic_model.h"

#include <array>
#include <cmath>
#include <cstddef>
#include <numbers>

namespace {

// Two years after kEpoch, so each coefficient moves by twice its yearly change: the first from
// -29351.8 to -29327.8.
constexpr double kYear = 2027;  // for which the variation is worked out

// World Magnetic Model 2025, of NOAA/NCEI and the British Geological Survey, in the public domain. It holds until 2030;
// its successor takes the place of these numbers.
constexpr double kEpoch = 2025;
// Sizes the tables below. A coefficient of higher degree would index past their end.
constexpr size_t kHighestDegree = 12;

// Schmidt semi-normalised, in nT and nT a year.
struct Coefficient {
  // The order never exceeds the degree. For order 0, h has no effect on the field, as its sine is
  // 0 and the east part is multiplied by the order.
  size_t degree, order;
  double g, h, gYearly, hYearly;
};
// clang-format off
constexpr Coefficient kCoefficients[] = {
    {1, 0, -29351.8, 0, 12, 0},
    {1, 1, -1410.8, 4545.4, 9.7, -21.5},
    {2, 0, -2556.6, 0, -11.6, 0},
    {2, 1, 2951.1, -3133.6, -5.2, -27.7},
    {2, 2, 1649.3, -815.1, -8, -12.1},
    {3, 0, 1361, 0, -1.3, 0},
    {3, 1, -2404.1, -56.6, -4.2, 4},
    {3, 2, 1243.8, 237.5, 0.4, -0.3},
    {3, 3, 453.6, -549.5, -15.6, -4.1},
    {4, 0, 895, 0, -1.6, 0},
    {4, 1, 799.5, 278.6, -2.4, -1.1},
    {4, 2, 55.7, -133.9, -6, 4.1},
    {4, 3, -281.1, 212, 5.6, 1.6},
    {4, 4, 12.1, -375.6, -7, -4.4},
    {5, 0, -233.2, 0, 0.6, 0},
    {5, 1, 368.9, 45.4, 1.4, -0.5},
    {5, 2, 187.2, 220.2, 0, 2.2},
    {5, 3, -138.7, -122.9, 0.6, 0.4},
    {5, 4, -142, 43, 2.2, 1.7},
    {5, 5, 20.9, 106.1, 0.9, 1.9},
    {6, 0, 64.4, 0, -0.2, 0},
    {6, 1, 63.8, -18.4, -0.4, 0.3},
    {6, 2, 76.9, 16.8, 0.9, -1.6},
    {6, 3, -115.7, 48.8, 1.2, -0.4},
    {6, 4, -40.9, -59.8, -0.9, 0.9},
    {6, 5, 14.9, 10.9, 0.3, 0.7},
    {6, 6, -60.7, 72.7, 0.9, 0.9},
    {7, 0, 79.5, 0, 0, 0},
    {7, 1, -77, -48.9, -0.1, 0.6},
    {7, 2, -8.8, -14.4, -0.1, 0.5},
    {7, 3, 59.3, -1, 0.5, -0.8},
    {7, 4, 15.8, 23.4, -0.1, 0},
    {7, 5, 2.5, -7.4, -0.8, -1},
    {7, 6, -11.1, -25.1, -0.8, 0.6},
    {7, 7, 14.2, -2.3, 0.8, -0.2},
    {8, 0, 23.2, 0, -0.1, 0},
    {8, 1, 10.8, 7.1, 0.2, -0.2},
    {8, 2, -17.5, -12.6, 0, 0.5},
    {8, 3, 2, 11.4, 0.5, -0.4},
    {8, 4, -21.7, -9.7, -0.1, 0.4},
    {8, 5, 16.9, 12.7, 0.3, -0.5},
    {8, 6, 15, 0.7, 0.2, -0.6},
    {8, 7, -16.8, -5.2, 0, 0.3},
    {8, 8, 0.9, 3.9, 0.2, 0.2},
    {9, 0, 4.6, 0, 0, 0},
    {9, 1, 7.8, -24.8, -0.1, -0.3},
    {9, 2, 3, 12.2, 0.1, 0.3},
    {9, 3, -0.2, 8.3, 0.3, -0.3},
    {9, 4, -2.5, -3.3, -0.3, 0.3},
    {9, 5, -13.1, -5.2, 0, 0.2},
    {9, 6, 2.4, 7.2, 0.3, -0.1},
    {9, 7, 8.6, -0.6, -0.1, -0.2},
    {9, 8, -8.7, 0.8, 0.1, 0.4},
    {9, 9, -12.9, 10, -0.1, 0.1},
    {10, 0, -1.3, 0, 0.1, 0},
    {10, 1, -6.4, 3.3, 0, 0},
    {10, 2, 0.2, 0, 0.1, 0},
    {10, 3, 2, 2.4, 0.1, -0.2},
    {10, 4, -1, 5.3, 0, 0.1},
    {10, 5, -0.6, -9.1, -0.3, -0.1},
    {10, 6, -0.9, 0.4, 0, 0.1},
    {10, 7, 1.5, -4.2, -0.1, 0},
    {10, 8, 0.9, -3.8, -0.1, -0.1},
    {10, 9, -2.7, 0.9, 0, 0.2},
    {10, 10, -3.9, -9.1, 0, 0},
    {11, 0, 2.9, 0, 0, 0},
    {11, 1, -1.5, 0, 0, 0},
    {11, 2, -2.5, 2.9, 0, 0.1},
    {11, 3, 2.4, -0.6, 0, 0},
    {11, 4, -0.6, 0.2, 0, 0.1},
    {11, 5, -0.1, 0.5, -0.1, 0},
    {11, 6, -0.6, -0.3, 0, 0},
    {11, 7, -0.1, -1.2, 0, 0.1},
    {11, 8, 1.1, -1.7, -0.1, 0},
    {11, 9, -1, -2.9, -0.1, 0},
    {11, 10, -0.2, -1.8, -0.1, 0},
    {11, 11, 2.6, -2.3, -0.1, 0},
    {12, 0, -2, 0, 0, 0},
    {12, 1, -0.2, -1.3, 0, 0},
    {12, 2, 0.3, 0.7, 0, 0},
    {12, 3, 1.2, 1, 0, -0.1},
    {12, 4, -1.3, -1.4, 0, 0.1},
    {12, 5, 0.6, 0, 0, 0},
    {12, 6, 0.6, 0.6, 0.1, 0},
    {12, 7, 0.5, -0.1, 0, 0},
    {12, 8, -0.1, 0.8, 0, 0},
    {12, 9, -0.4, 0.1, 0, 0},
    {12, 10, -0.2, -1, -0.1, 0},
    {12, 11, -1.3, 0.1, 0, 0},
    {12, 12, -0.7, 0.2, -0.1, -0.1},
};
// clang-format on

constexpr double kRadius = 6371.2;                           // km, of the model's sphere
constexpr double kEquator = 6378.137, kPole = 6356.7523142;  // km, half the axes of the globe

// The associated Legendre functions of one latitude, and how they change with the distance from the pole.
struct Legendre {
  using Table = std::array<std::array<double, kHighestDegree + 1>, kHighestDegree + 1>;
  // Indexed by degree, then order. Places with an order above the degree stay 0.
  Table value{}, slope{};

  // Takes radians from the north pole. A row is built from the one or two before it, so the
  // degrees must rise.
  explicit Legendre(double fromPole) {
    const double cosine = std::cos(fromPole), sine = std::sin(fromPole);
    value[0][0] = 1;
    for (size_t n = 1; n <= kHighestDegree; ++n) {
      const auto degree = static_cast<double>(n);
      // Degree 1 is an exception of the Schmidt norm: the general root would give 0.707 instead of
      // 1. For degree 2 it gives the root of 3/4.
      const double diagonal = n == 1 ? 1 : std::sqrt((2 * degree - 1) / (2 * degree));
      value[n][n] = diagonal * sine * value[n - 1][n - 1];
      slope[n][n] = diagonal * (sine * slope[n - 1][n - 1] + cosine * value[n - 1][n - 1]);
      for (size_t m = 0; m < n; ++m) {
        const auto order = static_cast<double>(m);
        const double whole = std::sqrt(degree * degree - order * order);
        const double nearer = (2 * degree - 1) / whole;
        // For degree 2, order 0, nearer is 3/2 and farther 1/2, which gives the familiar 1.5 cos²
        // - 0.5.
        value[n][m] = nearer * cosine * value[n - 1][m];
        // The product rule applied to the line above; the two must be changed together.
        slope[n][m] = nearer * (cosine * slope[n - 1][m] - sine * value[n - 1][m]);
        // Next to the diagonal there is no term from two degrees down. For degree 1, n - 2 would
        // also wrap around, being unsigned.
        if (m + 1 >= n) continue;
        const double farther = std::sqrt((degree - 1) * (degree - 1) - order * order) / whole;
        value[n][m] -= farther * value[n - 2][m];
        slope[n][m] -= farther * slope[n - 2][m];
      }
    }
  }
};

}  // namespace

// Takes degrees, north and east positive, and returns degrees from -180 to 180, positive where the
// needle points east of true north.
double MagneticVariation(double lat, double lon) {
  constexpr double kRadians = std::numbers::pi / 180;
  // The model counts latitudes from the globe's centre, charts by the plumb line.
  const double along = kEquator * kEquator * std::cos(lat * kRadians), up = kPole * kPole * std::sin(lat * kRadians);
  // At 45 degrees this leads to a latitude of about 44.81 seen from the centre, and a distance of
  // about 6367.5 km.
  const double scale = std::hypot(kEquator * std::cos(lat * kRadians), kPole * std::sin(lat * kRadians));
  const double distance = std::hypot(along, up) / scale, latitude = std::atan2(up, along);
  const Legendre legendre(std::numbers::pi / 2 - latitude);

  std::array<double, kHighestDegree + 1> strength, cosine, sine;  // by degree, and of the longitude by order
  for (size_t i = 0; i <= kHighestDegree; ++i) {
    const auto number = static_cast<double>(i);
    // The field of degree n fades with the power n + 2 of the distance: the cube for degree 1.
    strength[i] = std::pow(kRadius / distance, number + 2);
    cosine[i] = std::cos(number * lon * kRadians);
    sine[i] = std::sin(number * lon * kRadians);
  }

  double north = 0, east = 0, down = 0;
  for (const Coefficient& one : kCoefficients) {
    const size_t n = one.degree, m = one.order;
    const double g = one.g + (kYear - kEpoch) * one.gYearly, h = one.h + (kYear - kEpoch) * one.hYearly;
    const double wave = strength[n] * (g * cosine[m] + h * sine[m]);
    // The field is the negative slope of the potential, and the angle from the pole grows
    // southwards. The two signs cancel, so north is added.
    north += wave * legendre.slope[n][m];
    down -= wave * legendre.value[n][m] * static_cast<double>(n + 1);
    east += strength[n] * (g * sine[m] - h * cosine[m]) * legendre.value[n][m] * static_cast<double>(m);
  }
  // The sum counts change by angle of longitude. Dividing by the cosine makes it change by
  // distance, as circles of latitude shrink towards the poles.
  east /= std::cos(latitude);
  // About -0.19 degrees at 45 north. Without this turn, some of the strong downward part would be
  // missing from north. Units cancel in the quotient of east and north.
  const double tilt = latitude - lat * kRadians;
  return std::atan2(east, north * std::cos(tilt) - down * std::sin(tilt)) / kRadians;
}
