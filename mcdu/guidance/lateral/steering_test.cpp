/*
 * Puts the aircraft at a place and heading through flown and compares what the steering functions
 * return with the expected tracks. Place has to come before the call, since these functions read
 * the aircraft from global state and not from an argument.
 */
#include "mcdu/guidance/lateral/steering.h"

#include "mcdu/guidance/test_aircraft.h"

namespace {

struct SteeringTest : GuidanceTest {};

TEST_F(SteeringTest, AimsAtAPointOnThePathAhead) {
  struct Case {
    double lat, track;
  };
  flown.speed = 440;
  // At 440 kt the aim point lies 440 / 120 = 3.7 NM ahead. At 50.2 and 50.6 the aircraft is
  // farther aside than that, so the distance aside is used and the path is met at about 45
  // degrees.
  for (const Case& c : {Case{50.3, 86.6}, {50.35, 127.1}, {50.2, 44.6}, {50.6, 134.6}}) {
    flown.Place(c.lat, 11.5, 90);
    EXPECT_NEAR(Steer({50.3, 11}, {50.3, 13}, 0).track, c.track, 0.1) << c.lat;
  }
}

TEST_F(SteeringTest, KnowsWhereTheAircraftIs) {
  flown.Place(0.1, 1, 90);
  const PathSteering path = Steer({0, 0}, {0, 2}, 2);
  // 6 NM left of the path is -6; the offset of 2 to the right makes it -8.
  EXPECT_NEAR(path.cross, -8, 0.01);
  EXPECT_NEAR(path.along, 60, 0.01);
  EXPECT_NEAR(path.length, 120, 0.01);
  EXPECT_FALSE(path.PastEnd());
  flown.Place(0.1, 3, 90);
  EXPECT_NEAR(Steer({0, 0}, {0, 2}, 0).track, 264, 1);  // missed by far: back to the fix
}

TEST_F(SteeringTest, LeavesAPointInsideTheTurningCircleBehind) {
  flown.speed = 440;
  flown.Place(50, 8, 90);
  EXPECT_NEAR(Direct({49.95, 8}), 90, 0.01);  // 3 NM abeam, the circle's radius is 6
  EXPECT_NEAR(Direct({49.5, 8}), 180, 0.01);  // 30 NM abeam
  EXPECT_NEAR(Direct({50, 8.05}), 90, 0.1);
}

TEST_F(SteeringTest, TurnsByTheSideThatIsAskedFor) {
  struct Case {
    double heading, wanted;
    int side;
    double track;
    bool done;
  };
  // From 280 by the right to 270 leaves 350 degrees, which counts as an overshoot of 10 and not as
  // a new circle; done needs less than 10.
  for (const Case& c : {Case{90, 270, 1, 180, false},
                        {90, 270, -1, 360, false},  // 0 would mean no track
                        {90, 130, -1, 360, false},
                        {200, 270, 1, 270, false},
                        {265, 270, 1, 270, true},
                        {280, 270, 1, 270, false},
                        {275, 270, 1, 270, true},
                        {359, 1, 1, 1, true}}) {
    flown.Place(50, 8, c.heading);
    const Turn turn = TurnTo(c.wanted, c.side);
    EXPECT_NEAR(turn.track, c.track, 0.01) << c.heading;
    EXPECT_EQ(turn.done, c.done) << c.heading;
  }
}

}  // namespace
