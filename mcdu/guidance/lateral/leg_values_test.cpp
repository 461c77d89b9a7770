/*
 * Each test lays out a plan and an aircraft, runs UpdateGuidance and reads the results from plan,
 * flight and SetData. The first tests check distances, courses, frequencies and the time to the
 * active fix; the later ones check what TidyPlan makes of an edited plan in the same cycle. Rows
 * count from 1, because row 0 of FlightLegs is the starting point. No leg is passed on the ground,
 * so tests that set OnGround see the plan alone, without any progress along it.
 */
#include "mcdu/guidance/lateral/leg_values.h"

#include "mcdu/guidance/lateral/plan_upkeep.h"
#include "mcdu/guidance/test_aircraft.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

struct LegValuesTest : GuidanceTest {};

TEST_F(LegValuesTest, MeasuresThePlan) {
  SetOrigin(50, 8);
  aircraft.OnGround = true;
  SetPlan({{"ONE", 50, 9}, {"TWO", 50.3, 11}, {"---"}, {"THREE", 50.3, 13}, {"FOUR", 50, 15}, {"FIVE", 50, 16}});
  UpdateGuidance();
  struct Expected {
    double SegDist, LegDist, CumDist, DistToGo;
    int InbdCourse;
  };
  // DistToGo adds up from the origin and CumDist is what remains behind the leg: TWO has 38.567 +
  // 78.970 = 117.537 to go, and 76.650 + 78.970 + 38.567 behind it. InbdCourse is the bearing back
  // in tenths of a degree, 2700 for a leg flown east.
  const std::vector<Expected> expected{{0, 38.567, 273.156, 38.567, 2700},
                                       {78.970, 78.970, 194.186, 117.537, 2568},
                                       {0, 0, 194.186, 117.537, 0},  // a gap adds no way over 0N 0E
                                       {76.650, 76.650, 117.537, 194.186, 2700},
                                       {78.970, 78.970, 38.567, 273.156, 2832},
                                       {38.567, 38.567, 0, 311.723, 2700}};
  for (int i = 1; i <= 6; ++i) {
    const LegRec& leg = plan.FlightLegs[i];
    const Expected& e = expected[static_cast<size_t>(i) - 1];
    EXPECT_NEAR(leg.SegDist, e.SegDist, 0.01) << i;
    EXPECT_NEAR(leg.LegDist, e.LegDist, 0.01) << i;
    EXPECT_NEAR(leg.CumDist, e.CumDist, 0.01) << i;
    EXPECT_NEAR(leg.DistToGo, e.DistToGo, 0.01) << i;
    EXPECT_NEAR(leg.InbdCourse, e.InbdCourse, 1) << i;
  }
  // Course leads on to the next leg, so it is the 256.8 back from TWO turned round.
  EXPECT_NEAR(plan.FlightLegs[1].Course, 76.8, 0.1);
  EXPECT_NEAR(plan.FlightLegs[2].Course, 90, 0.1);  // on across the gap
}

TEST_F(LegValuesTest, InFlightTheWayBeginsAtTheAircraft) {
  SetPlan({{"ONE", 50, 9}, {"TWO", 50, 10}, {"THREE", 50, 11}}, 2);
  flown.Place(50, 9.5, 90);
  aircraft.AcGroundSpeed = 60;
  UpdateGuidance();
  const List<LegRec>& legs = plan.FlightLegs;
  EXPECT_EQ(legs[1].DistToGo, 0);
  // Half a degree of longitude is left to TWO, so LegDist is half of SegDist. THREE adds a whole
  // degree: 19.284 + 38.567 = 57.851.
  EXPECT_NEAR(legs[2].LegDist, 19.284, 0.01);
  EXPECT_NEAR(legs[2].SegDist, 38.567, 0.01);
  EXPECT_NEAR(legs[3].DistToGo, 57.851, 0.01);
  EXPECT_NEAR(flight.ActiveBearing, 90, 0.1);
  // The time counts on 250 kt, about 278 s, although the aircraft shows 60, and that reading must
  // stay as it was.
  EXPECT_NEAR(flight.ActiveFixTtg, 19.284 / 250 * 3600, 0.5);
  EXPECT_EQ(aircraft.AcGroundSpeed, 60);
}

TEST_F(LegValuesTest, AFixAndItsHoldLeadOnTogether) {
  SetPlan({{"ONE", 50, 9}, {"TWO", 50, 10}, {"TWO", 50, 10, kLegHold}, {"THREE", 51, 10}});
  plan.FlightLegs[3].InbdCourse = 1234;  // the pattern's own
  UpdateGuidance();
  // Due north has to come out as 360; a 0 would fail the tolerance.
  EXPECT_NEAR(plan.FlightLegs[2].Course, 360, 0.1);
  EXPECT_NEAR(plan.FlightLegs[3].Course, 360, 0.1);
  EXPECT_EQ(plan.FlightLegs[3].InbdCourse, 1234);
}

TEST_F(LegValuesTest, LooksUpTheFrequencyOfTheNavaidAtThePlace) {
  SetPlan({{"VRB", 50.5, 9.5}, {"VRA", 40, 9.5}, {"ONE", 50, 9}});
  UpdateGuidance();
  EXPECT_FLOAT_EQ(plan.FlightLegs[1].Freq, 113.4F);
  EXPECT_EQ(plan.FlightLegs[2].Freq, -1);  // the same ident elsewhere
  EXPECT_EQ(plan.FlightLegs[3].Freq, -1);
}

TEST_F(LegValuesTest, TidiesThePlanAfterAnEdit) {
  const int hold = kLegHold, direct = kLegDirectTo;
  struct Case {
    std::vector<TestLeg> planned;
    int active;
    std::string plan_, active_;
  };
  // IsRepeat spares a hold, and the active leg if its Code is not 0. So the active direct-to in
  // row 2 stays, while the repeat with Code 0 goes and the active row 3 becomes 2, still WPB.
  for (const Case& c : std::vector<Case>{
           {{{"WPA", 50, 9}, {"WPA", 50, 9}, {"WPA", 50, 9, hold}, {"WPB", 51, 9}}, 1, "WPA WPA WPB", "WPA"},
           {{{"WPA", 50, 9}, {"WPA", 50, 9, 0}, {"WPB", 51, 9}}, 3, "WPA WPB", "WPB"},
           {{{"WPA", 50, 9}, {"WPA", 50, 9, direct}, {"WPB", 51, 9}}, 2, "WPA WPA WPB", "WPA"},
           {{{"WPA", 50, 9}, {std::string(1, '\0'), 50, 9}, {"WPB", 51, 9}}, 3, "WPA WPB", "WPB"},
           {{{"WPA", 50, 9}, {"---"}, {"---"}, {"WPB", 51, 9}}, 4, "WPA --- WPB", "WPB"},
           {{{"WPA", 50, 9}, {"", 50, 9}, {"", 50, 9}, {"WPB", 51, 9}}, 4, "WPA   WPB", "WPB"}}) {
    SetPlan(c.planned, c.active);
    aircraft.OnGround = true;
    UpdateGuidance();
    EXPECT_EQ(Plan(), c.plan_);
    EXPECT_EQ(Active(), c.active_) << c.plan_;
  }
}

TEST_F(LegValuesTest, EndsThePlanAtTheDestination) {
  SetDestination(51, 10.5);
  aircraft.OnGround = true;
  UpdateGuidance();
  EXPECT_EQ(Plan(), "EXXB");
  EXPECT_EQ(SetData.ActiveLeg, 1);
  EXPECT_EQ(plan.FlightLegs[1].Code, 13);
  EXPECT_EQ(plan.FlightLegs[1].AltCstr, 500);

  // The last ident contains EXXB, so no destination is added behind it.
  SetPlan({{"WPA", 50, 9}, {"EXXB27", 51, 10.5, 8}}, 1);
  UpdateGuidance();
  EXPECT_EQ(Plan(), "WPA EXXB27");
  SetPlan({{"WPA", 50, 9, 1, 0, 1}, {"WPB", 50, 9, 1, 0, 8}}, 9);
  UpdateGuidance();
  EXPECT_EQ(Plan(), "WPA WPB EXXB");
  // Kinds 1 and 8 join to 9, and the active row 9 is brought back to the last row, 3.
  EXPECT_EQ(SetData.ProcFlags, 9);
  EXPECT_EQ(SetData.ActiveLeg, 3);
  EXPECT_EQ(SetData.PlanEndLeg, 3);
}

TEST_F(LegValuesTest, KeepsTheCourseFixOnTheFinalCourse) {
  SetDestination(50, 10);
  SetData.DestRwyCourse = 90;
  SetData.FafMiles = 10;
  SetPlan({{"CF09", 1, 1, 6}, {"EXXB09", 50, 10, 8}});
  UpdateGuidance();
  const LegRec& leg = plan.FlightLegs[1];
  EXPECT_NEAR(GCDistance(leg.Lat, leg.Lon, 50, 10), 10, 0.01);
  EXPECT_NEAR(leg.Lon, 9.741, 0.001);
  // The final path rises 318 ft per NM above 500 ft. The minus sign belongs to the constraint that
  // KeepCourseFix writes.
  EXPECT_NEAR(leg.AltCstr, -(500 + 3180), 1);
  SetData.FafMiles = 5;
  UpdateGuidance();
  EXPECT_NEAR(leg.AltCstr, -(500 + 1590), 1);
  // At 5 NM the path gives -2090. This is more than 10 ft off, so it counts as entered and does
  // not move to the value for 8 NM.
  plan.FlightLegs[1].AltCstr = -2500;  // the pilot's
  SetData.FafMiles = 8;
  UpdateGuidance();
  EXPECT_EQ(leg.AltCstr, -2500);
}

TEST_F(LegValuesTest, AnEditOfTheSecondaryPlanIsNotFlown) {
  SetPlan({{"ONE", 50, 9}, {"ONE", 50, 9, 0}, {"TWO", 50, 10}});
  // Right over ONE, which is passed as soon as the plan is flown.
  flown.Place(50, 9, 90);
  plan.SecondaryShown = true;
  UpdateGuidance();
  EXPECT_EQ(Plan(), "ONE TWO");
  EXPECT_EQ(Active(), "ONE");
  EXPECT_EQ(flight.FlightPhase, 0);
  plan.SecondaryShown = false;
  UpdateGuidance();
  EXPECT_EQ(Active(), "TWO");
}

}  // namespace
