/*
 * Checks the limits of ReadAltitude and SetPath: 99999 ft is read, 100000 is not, and a refused
 * distance leaves the earlier one standing.
 */
#include "mcdu/flightplan/leg_text.h"

#include <gtest/gtest.h>

TEST(LegText, NumbersThatNoFlightHasAreNotRead) {
  for (const char* text : {"99999", "FL999A", "400B"}) EXPECT_TRUE(ReadAltitude(text, true)) << text;
  for (const char* text : {"100000", "FL1000", "99999999999999999999A"}) EXPECT_FALSE(ReadAltitude(text, true)) << text;
  LegRec leg;
  EXPECT_TRUE(SetPath(leg, ".DME12.5"));
  EXPECT_FALSE(SetPath(leg, ".DME99999999999999999999"));
  EXPECT_EQ(leg.Dme, -12.5);
}
