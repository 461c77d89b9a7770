/*
 * Checks the speed rules with two tables of cases. The first puts an aircraft at 20000 ft and 290
 * kt at a chosen distance from the end of its active leg in a plan from SID to destination, and
 * compares the limit that counts there. The second types an entry for a phase and compares the
 * knots and Mach that result.
 */
#include "mcdu/flightplan/speeds.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "mcdu/state/flight_values.h"

namespace {

struct Fix {
  int toDestination;  // NM
  // A limit is given as a negative speed; 0 is a fix without one.
  int16_t kind, speed;
};

// The cases count the rows from 1: active 1 is the fix at 500 NM, active 9 the destination.
List<LegRec> PlanOf(std::initializer_list<Fix> fixes) {
  List<LegRec> legs;
  for (const Fix& fix : fixes) {
    LegRec leg;
    leg.CumDist = static_cast<float>(fix.toDestination);
    leg.Kind = fix.kind;
    leg.Speed = fix.speed;
    legs.Add(leg);
  }
  return legs;
}

// At 20000 ft the aircraft needs 6 NM to slow down from 290 to 250 kt, 10 NM to 220 and 14 NM to 180.
TEST(SpeedLimits, CountFromWhereTheAircraftMustSlowDown) {
  const List<LegRec> legs = PlanOf({{500, kKindSid, -210},
                                    {490, kKindSid, 0},
                                    {480, kKindSid, -230},
                                    {200, 16, -250},
                                    {110, 16, 0},
                                    {50, kKindStar, -220},
                                    {40, kKindStar, 0},
                                    {32, kKindApproach, -180},
                                    {0, 0, 0}});
  const struct {
    const char* name;
    int phase, active, distance, limit;
    int further = 0;  // NM that the destination lies behind that of the plan
  } cases[] = {{"the SID's limit holds all the way to its fix", kClimbPhase, 1, 60, 210},
               {"and then the SID's next one", kClimbPhase, 2, 9, 230},
               {"a long leg to a limit", kClimbPhase, 4, 280, 0},
               {"the same in the cruise", kCruisePhase, 4, 280, 0},
               {"the end of that leg", kCruisePhase, 4, 5, 250},
               {"behind the fix the cruise goes on", kCruisePhase, 5, 89, 0},
               {"a limit passed before the descent", kDescentPhase, 5, 5, 0},
               {"a limit passed in the descent goes on", kDescentPhase, 7, 9, 220},
               {"until the next one, here on a later leg", kDescentPhase, 7, 5, 180},
               {"also behind its leg", kApproachPhase, 9, 20, 180},
               {"the descent has become one to an alternate far away", kDescentPhase, 7, 200, 0, 300}};
  for (const auto& c : cases) {
    SetDataRec data;
    data.CruiseAlt = 33000;
    List<LegRec> plan = legs;
    for (LegRec& leg : plan) leg.CumDist += static_cast<float>(c.further);
    // The way to the end of the active leg, and the plan's way from there to the row. With active
    // 7 and 5 NM left, the 180 kt of row 8 are 5 + 40 - 32 = 13 NM ahead, within the 14 needed.
    // With 9 left they are 17 ahead, and 220 goes on.
    const auto distanceTo = [&](int row) { return c.distance + plan[c.active].CumDist - plan[row].CumDist; };
    const auto knotsOf = [](int speed) { return std::abs(speed); };
    EXPECT_EQ(SpeedLimitAtFixes(plan, data, {c.active, c.phase, 20000, 290, distanceTo, knotsOf}), c.limit) << c.name;
  }
}

// Typed knots leave the Mach number of the climb at 0.75, but in cruise and descent it rises to
// the maximum of 0.82. A Mach number typed for the cruise raises the knots to 400, and .85 is cut
// to 0.82.
TEST(PhaseSpeeds, WhatThePilotEntersTakesTheirPlace) {
  CduDataRec type;
  type.ClbSpeed = type.CrzSpeed = type.DesSpeed = 290;
  type.ClbMach = type.CrzMach = type.DesMach = 0.75F;
  const struct {
    int phase;
    const char* entry;
    double knots, mach;
  } cases[] = {{kClimbPhase, "", 290, 0.75},      {kClimbPhase, "310", 310, 0.75},  {kClimbPhase, ".78", 290, 0.78},
               {kCruisePhase, "310", 310, 0.82},  {kCruisePhase, ".78", 400, 0.78}, {kCruisePhase, ".85", 400, 0.82},
               {kDescentPhase, "250", 250, 0.82}, {kDescentPhase, ".78", 290, 0.78}};
  for (const auto& c : cases) {
    const PhaseSpeeds speeds = SpeedsOfPhase(c.phase, type, c.entry, 0.82);
    EXPECT_NEAR(speeds.Knots, c.knots, 0.01) << c.phase << " " << c.entry;
    EXPECT_NEAR(speeds.Mach, c.mach, 0.0001) << c.phase << " " << c.entry;
  }
}

}  // namespace
