/*
 * Compares the computed variation with tabled values for places on both sides of the equator and
 * of Greenwich, so a swapped sign shows up.
 */
#include "data/magnetic_model.h"

#include <gtest/gtest.h>

TEST(MagneticModel, TheVariationIsThatOfTheCharts) {
  const struct {
    const char* place;
    double lat, lon, east;
  } cases[] = {{"Denver", 39.86, -104.67, 7.3}, {"Sydney", -33.95, 151.18, 12.9},
               {"Rio", -22.81, -43.25, -23.0},  {"Cape Town", -33.97, 18.60, -27.0},
               {"Tokyo", 35.55, 139.78, -7.9},  {"Anchorage", 61.17, -149.99, 13.9},
               {"Frankfurt", 50.04, 8.56, 3.8}};
  // Half the last digit tabled: 7.3 admits about 7.25 to 7.35.
  for (const auto& c : cases) EXPECT_NEAR(MagneticVariation(c.lat, c.lon), c.east, 0.05) << c.place;
}
