/*
 * Checks the speed conversions against fixed values: calibrated to true airspeed at several
 * altitudes and temperature deviations, and Mach numbers to calibrated airspeed.
 */
#include "mcdu/predictions/air_data.h"

#include <gtest/gtest.h>

#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

struct Case {
  double cas, altitude;
  int isaDev;  // as stored: deg C + 100, 0 = none
  double tas;
};

TEST(AirData, TurnsCalibratedIntoTrueAirspeed) {
  const Case cases[] = {
      {200, 0, 0, 200.000},       {250, 10000, 0, 288.702},  {290, 35000, 0, 488.560},
      {290, 36090, 0, 497.035},   {280, 39000, 0, 511.574},  {0, 10000, 0, 0},
      {250, 10000, 115, 296.662}, {250, 10000, 90, 283.272}, {250, 10000, 100, 288.702},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(testing::Message() << c.cas << " kt at " << c.altitude << " ft, deviation " << c.isaDev);
    // AirData reads the deviation from this global: 115 means 15 degrees warmer, 90 means 10
    // colder, and 100 must give the same as 0.
    SetData.IsaDev = static_cast<int16_t>(c.isaDev);
    EXPECT_NEAR(AirData(c.cas, c.altitude), c.tas, 0.001);
  }
  SetData.IsaDev = 0;
}

TEST(AirData, MachNumbersBecomeSpeedsToFly) {
  EXPECT_NEAR(MachCas(0.78, 35000), 264.4, 0.05);
  EXPECT_NEAR(MachCas(0.45, 18000), 213.3, 0.5);
  // -450 counts as Mach 450 / 1000 = 0.45, whereas -250 below is 250 knots: the sign alone does
  // not make a Mach number.
  EXPECT_EQ(KnotsOf(-450, 18000), MachCas(0.45, 18000));
  EXPECT_EQ(KnotsOf(-250, 18000), 250);
}

}  // namespace
