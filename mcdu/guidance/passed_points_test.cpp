/*
 * Runs DropPassedPoints on two points for a table of aircraft places and states, and checks
 * whether the first is still listed. The second belongs to the next leg and has to stay in every
 * case, which shows a removal that takes too much. The inputs are globals, so each case fills them
 * anew.
 */
#include "mcdu/guidance/passed_points.h"

#include <gtest/gtest.h>

#include "mcdu/predictions/test_flight.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"
#include "tests/fresh_state.h"
#include "tests/unit_recorder.h"

namespace {

// The point lies at 50N 10E, on the way east to WPB.
TEST(PassedPoints, LeaveTheListOnceTheAircraftIsBeyondThemOnTheirLeg) {
  const struct {
    const char* what;
    double lat, lon, heading;
    bool listed;
    // A row that leaves these out is on leg 2 in the air, with no run due and no modification.
    int16_t activeLeg = 2;
    bool onGround = false, runDue = false, modificationPending = false;
  } cases[] = {
      {"ahead", 50, 9.9, 90, true},
      {"passed", 50, 10.1, 90, false},
      {"passed beside it", 50.2, 10.1, 80, false},
      {"still to turn onto the leg, from beyond", 50.2, 10.1, 260, true},
      {"on the leg before", 50, 10.1, 90, true, 1},
      {"on the leg behind", 50, 9.9, 90, false, 3},
      {"before the take-off", 50, 10.1, 90, true, 2, true},
      {"a new plan is not predicted yet", 50, 10.1, 90, true, 2, false, true},
      {"a modification may be erased", 50, 10.1, 90, true, 2, false, false, true},
  };
  for (const auto& one : cases) {
    ForgetState();
    unitRecorder = {};
    plan.FlightLegs = TestPlan();
    SetData.ActiveLeg = one.activeLeg;
    aircraft.AcLat = one.lat;
    aircraft.AcLon = one.lon;
    aircraft.AcMagHdg = one.heading;
    aircraft.OnGround = one.onGround;
    predictions.PredictionsDue = one.runDue;
    unitRecorder.modificationPending = one.modificationPending;
    LegRec point = TestLeg({"(T/C)", 50, 10});
    // Compared with ActiveLeg before any position: with leg 1 active the point stays though
    // behind, with leg 3 it goes though ahead.
    point.Code = 2;
    predictions.PublishedPseudoLegs.Add(point);
    point = TestLeg({"(T/D)", 50.3, 12.5});
    point.Code = 3;
    predictions.PublishedPseudoLegs.Add(point);

    DropPassedPoints();
    // Once (T/C) is removed, (T/D) moves up to index 1.
    EXPECT_EQ(predictions.PublishedPseudoLegs[1].Ident == "(T/C)", one.listed) << one.what;
    EXPECT_EQ(predictions.PublishedPseudoLegs[predictions.PublishedPseudoLegs.Last()].Ident, "(T/D)") << one.what;
  }
  ForgetState();
  unitRecorder = {};
  SetData = {};
}

}  // namespace
