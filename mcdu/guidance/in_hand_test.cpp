// Flights in which the aircraft does not obey the unit: the pilot flies it with the autopilot panel or by hand, or the
// simulator puts it elsewhere.
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "mcdu/guidance/state.h"
#include "mcdu/guidance/test_aircraft.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/predictions.h"

namespace {

// Eastwards along 50N to an airport at 16E. A degree has 38.6 NM.
struct InHandTest : GuidanceTest {
  InHandTest() {
    SetOrigin(50, 8);
    SetData.OrigElevation = 500;
    SetDestination(50, 16);
    SetData.CruiseAlt = 24000;
    CduData.AccAlt = 1500;
    aircraftType.VrefSpeed = 135;
    SetPlan({{"ONE", 50, 9}, {"TWO", 50, 15}, {"EXXB", 50, 16, kLegAtDestination | kLegDestinationEnd}}, 2);
  }
  // One guidance cycle in the air, heading east. The ground is at 500 ft everywhere, so 1900 ft
  // gives a radar altitude of 1400 ft.
  void Put(double longitude, double altitude, double climb = 0) {
    flown.Place(50, longitude, 90, altitude);
    aircraft.AcRadarAlt = altitude - 500;
    aircraft.AcVS = climb;
    UpdateGuidance();
  }
  void Stand(double longitude) {
    flown.Place(50, longitude, 90, 500);
    aircraft.AcRadarAlt = aircraft.AcVS = 0;
    aircraft.OnGround = true;
    UpdateGuidance();
  }
  // One cycle for each 100 ft, both ends included: 22000 to 20900 ft takes 12 cycles. The
  // longitude stays the same, so only the altitude can change the phase.
  void Sink(double longitude, double from, double to) {
    for (double altitude = from; altitude >= to; altitude -= 100) Put(longitude, altitude, -1500);
  }
};

// The straight way down from 22000 ft begins 68 NM before the destination.
TEST_F(InHandTest, ADescentFromAStoppedClimbIsKnownNearTheWayDown) {
  // At 13.5E the destination is 96 NM away, at 12.5E 135 NM. The first two cases lie 1100 and 900
  // ft below the level first held, one on each side of the loss that counts as a descent. In the
  // last the cruise level itself is below the aircraft, and reaching it is cruise.
  const struct {
    const char* what;
    double longitude, to;
    int cruise;
    int phase;
  } cases[] = {{"near the way down", 13.5, 20'900, 24'000, 3},
               {"only a little lower", 13.5, 21'100, 24'000, 1},
               {"lower for a while, farther out", 12.5, 12'000, 24'000, 1},
               {"by the unit, to a lower cruise level", 13.5, 18'000, 18'000, 2}};
  for (const auto& c : cases) {
    // The memory outlives a case and would carry its altitudes and places into the next one.
    guidance.Memory = {};
    SetData.CruiseAlt = c.cruise;
    flight.FlightPhase = 1;
    Put(c.longitude, 22'000);
    Sink(c.longitude, 22'000, c.to);
    EXPECT_EQ(flight.FlightPhase, c.phase) << c.what;
  }
}

// On a short hop all of the climb lies near the way down.
TEST_F(InHandTest, NearTheOriginAControllerLeadsTheClimbDownForAWhile) {
  SetDestination(50, 10);
  SetPlan({{"ONE", 50, 9}, {"EXXB", 50, 10, kLegAtDestination | kLegDestinationEnd}});
  // Both cases lose 2000 ft. 8.4E is 15 NM from the origin and 62 NM from the destination, 9.2E is
  // 46 and 31 NM.
  for (const auto& [longitude, phase] : {std::pair(8.4, 1), {9.2, 3}}) {
    guidance.Memory = {};
    flight.FlightPhase = 1;
    Put(longitude, 7'000);
    Sink(longitude, 7'000, 5'000);
    EXPECT_EQ(flight.FlightPhase, phase) << longitude;
  }
}

TEST_F(InHandTest, WithNowhereToLandNoDescentBegins) {
  SetPlan({});
  SetData.DestIcao = std::string(4, kBox);
  flight.FlightPhase = 1;
  Put(9, 8'000);
  Sink(9, 8'000, 5'000);
  EXPECT_EQ(flight.FlightPhase, 1);
}

// The unit commands it until the fix is passed, and then the autopilot still sinks for a moment.
TEST_F(InHandTest, TheWayDownToALimitOfTheClimbIsNoDescent) {
  flight.FlightPhase = 1;
  for (double altitude = 22'000; altitude >= 17'000; altitude -= 100) {
    // Each cycle works out the altitude target anew, so the limit of 17000 ft, in tens of feet, is
    // set again before every step. The same sinking at 13.5E without such a target is a descent in
    // the first test.
    flight.CmdAlt = 1700;
    Put(13.5, altitude, -1500);
  }
  // The limit is no longer commanded here, but the aircraft is 50 ft below it and still sinking.
  // That remainder must not be taken for a descent of the pilot's.
  Put(13.5, 16'950, -1000);
  EXPECT_EQ(flight.FlightPhase, 1);
}

TEST_F(InHandTest, ALevelTypedOnProgTakesADescentBackForGood) {
  for (const int phase : {1, 2}) {
    guidance.Memory = {};
    flight.FlightPhase = static_cast<int16_t>(phase);
    Put(13.2, phase == 1 ? 22'000 : 24'000);
    Sink(13.2, 22'000, 15'000);
    // Without a descent recognised first, there would be nothing for ReconsiderPhase to take back.
    ASSERT_EQ(flight.FlightPhase, 3);
    ReconsiderPhase();
    // A further 3000 ft are lost after the correction. The phase must stay climb, also where the
    // descent began from cruise, and the target is the cruise level again.
    Sink(13.2, 14'900, 12'000);
    EXPECT_EQ(flight.FlightPhase, 1);
    EXPECT_EQ(flight.CmdAlt, 2400);
  }
}

TEST_F(InHandTest, BeingPutElsewhereInTheDescentIsJudgedAsAnEdit) {
  const struct {
    const char* what;
    double longitude, altitude;
    // Targets are in tens of feet: 2400 is the cruise level of 24000 ft, 50 the destination
    // elevation of 500 ft.
    int phase, target;
  } cases[] = {{"back into the climb", 9.5, 9'000, 1, 2400},
               {"back into the cruise", 11, 24'000, 2, 2400},
               {"farther down", 15.2, 9'000, 3, 50},
               {"below the path, behind its top", 14.5, 10'000, 3, 50}};
  for (const auto& c : cases) {
    guidance.Memory = {};
    flight.FlightPhase = 3;
    // A case that ends at 15.2E is beyond TWO at 15E and may have moved the active leg on.
    SetData.ActiveLeg = 2;
    // Several cycles at one place settle the descent before the jump, so that the jump alone is
    // judged.
    for (int cycle = 0; cycle < 3; ++cycle) Put(14.4, 15'000, -1500);
    Put(c.longitude, c.altitude), Put(c.longitude, c.altitude);
    EXPECT_EQ(flight.FlightPhase, c.phase) << c.what;
    EXPECT_EQ(flight.CmdAlt, c.target) << c.what;
  }
}

// The simulator's map puts the aircraft on its final, and tells the altitude first.
TEST_F(InHandTest, AnAircraftThatIsPutOnAFinalHasNotTakenOff) {
  SetData.ActiveLeg = 3;
  flight.FlightPhase = 1;
  Stand(16);
  // The new place and altitude arrive while the aircraft still counts as on the ground. Put would
  // report it in the air at once, so this cycle is built by hand; the next one lifts it off at the
  // same spot, 1400 ft up.
  flown.Place(50, 15.85, 90, 1900);
  aircraft.AcRadarAlt = 1400;
  aircraft.OnGround = true;
  UpdateGuidance();
  Put(15.85, 1900);
  EXPECT_FALSE(flight.TakingOff);
  Put(15.86, 1880);
  EXPECT_GE(flight.FlightPhase, kDescentPhase);
}

TEST_F(InHandTest, AnAltimeterSetToStandardLeavesTheLimitThatHoldsTheClimb) {
  SetPlan({{"DEP", 50, 10, 1, 6000, kKindSid}, {"TWO", 50, 15}, {"EXXB", 50, 16, 13}});
  const struct {
    const char* what;
    std::vector<double> altitudes;
    int target;
  } cases[] = {{"set to standard", {5'900, 6'000, 6'500, 6'500}, 600},
               {"in very low pressure", {5'990, 6'000, 7'150}, 600},
               {"taken well above it by the pilot", {6'000, 6'000, 6'800, 7'300}, 2400},
               {"climbed through", {5'000, 5'800, 6'400}, 2400}};
  for (const auto& c : cases) {
    guidance.Memory = {};
    // The limits are kept in flight, not in the memory cleared above, so they need their own reset
    // between cases.
    flight.UpperLimits.clear();
    flight.FlightPhase = 1;
    double last = c.altitudes.front();
    for (const double altitude : c.altitudes) {
      flown.Place(50, 9, 90, altitude);
      // Only a step of more than 550 ft comes with a climb rate. The altimeter's jump from 6000 to
      // 6500 ft therefore shows none, while 6000 to 6800 ft shows 2000 ft/min. The jump of 1150 ft
      // in low pressure shows one too, and must still leave the limit in force.
      aircraft.AcVS = altitude - last > 550 ? 2000 : 0;
      // Held constant, because setting the altimeter does not move the aircraft; Put would let it
      // follow the altitude.
      aircraft.AcRadarAlt = 5'500;
      last = altitude;
      UpdateGuidance();
    }
    EXPECT_EQ(flight.CmdAlt, c.target) << c.what;
  }
}

TEST_F(InHandTest, ATakeOffBehindAFlownPlanClimbsToTheCruiseLevel) {
  const std::pair<const char*, std::function<void()>> cases[] = {{"undisturbed", [] {}},
                                                                 {"the unit restarted",
                                                                  [] {
                                                                    guidance.Memory = {};
                                                                    predictions.FlightOver = false;
                                                                  }},
                                                                 {"the simulator silent for a minute", [this] {
                                                                    aircraft.LinkActive = false;
                                                                    UpdateGuidance();
                                                                    // The simulator answers again a quarter of a degree
                                                                    // east of the runway and 2000 ft higher, with
                                                                    // nothing told of the way between.
                                                                    Put(16.25, aircraft.AcAlt + 2'000);
                                                                  }}};
  for (const auto& [what, disturb] : cases) {
    SetPlan({{"ONE", 50, 15}, {"RW09", 50, 16, 1, 0, kKindApproach}, {"EXXB", 50, 16.02, 13}}, 3);
    guidance.Memory = {};
    flight.FlightPhase = 1;
    flight.FromLeg = plan.FlightLegs[2];
    Stand(16);
    // The case is about a plan that is already flown, so the landing must have ended the flight
    // before the take-off.
    ASSERT_TRUE(predictions.FlightOver);
    Put(16.01, 520, 1000);
    FlyUntil([] { return aircraft.AcAlt > 3000; }, 300);
    disturb();
    // The condition is never met, so the whole time is flown and the level must be held, not just
    // crossed.
    FlyUntil([] { return false; }, 1200);
    EXPECT_NEAR(aircraft.AcAlt, 24'000, 100) << what;
    EXPECT_EQ(flight.FlightPhase, 2);

    PlanEdit();
    SetPlan({{"BACK", 50, 15, 1, 6000, kKindApproach}, {"EXXB", 50, 16, 13}});
    FlyUntil([] { return aircraft.AcAlt < 6100; }, 3600);
    EXPECT_EQ(flight.FlightPhase, 4) << "a new approach is flown down";
  }
}

// It is typed after a landing, and begins on the way that has just been flown.
TEST_F(InHandTest, AnApproachBackIsNotFlownAtTheTakeOff) {
  // BACK lies 15 NM behind the runway, on the line from ONE along which the aircraft has come.
  // Judged by position alone it would seem passed already.
  SetPlan({{"ONE", 50, 15}, {"BACK", 50, 15.6, 1, 3000, kKindApproach}, {"EXXB", 50, 16, 13}}, 2);
  flight.FlightPhase = 1;
  flight.FromLeg = plan.FlightLegs[1];
  Stand(16), Stand(16);
  Put(16.01, 520, 1000);
  FlyUntil([] { return Active() != "BACK"; }, 1200);
  // Being close when the leg changes shows that BACK was flown to and not skipped at the runway.
  // The altitude shows that the climb towards its 3000 ft came first.
  EXPECT_LT(DistanceTo({50, 15.6}), 3);
  EXPECT_GT(aircraft.AcAlt, 2500);
}

// The unit is started in the air, with nothing entered.
TEST_F(InHandTest, AFlightWithoutAPlanIsNotOver) {
  SetPlan({}, 0);
  SetData.DestIcao = std::string(4, kBox);
  SetData.DestLat = SetData.DestLon = 0;
  Put(9, 8'000);
  EXPECT_FALSE(predictions.FlightOver);
}

TEST_F(InHandTest, LiftingOffAgainAfterTheLandingIsAGoAround) {
  // A lift-off needs more than 100 ft above the ground and a positive climb rate: 90 ft is not
  // enough, 150 ft is, and the bounce ends at 70 ft. The jumps to 1500 ft pass both tests, so only
  // the forgotten landing place keeps them from being a go-around.
  const struct {
    const char* what;
    std::vector<double> heights;  // ft above the ground; 0 = on it
    bool goesAround;
  } cases[] = {{"a touch-and-go", {0, 40, 90, 150}, true},
               {"a bounce", {0, 40, 70, 20, 0}, false},
               {"put on the final again", {0, 1500, 1480}, false},
               {"in the air, then put on the final", {0, 5, 1500, 1480}, false}};
  for (const auto& c : cases) {
    guidance.Memory = {};
    flight.GoAroundMode = flight.MissedAppActive = false;
    flight.FlightPhase = 4;
    SetPlan({{"FAF", 50, 15.8, 1, 3000, kKindApproach}, {"EXXB", 50, 16, 13}}, 2);
    double last = 0;
    for (const double height : c.heights) {
      // The factor makes a climb rate of the step, as if it took 3 seconds: 90 to 150 ft gives
      // 1200 ft/min, 1500 to 1480 ft gives -400.
      height == 0 ? Stand(16) : Put(16, 500 + height, (height - last) * 20);
      last = height;
    }
    EXPECT_EQ(flight.GoAroundMode, c.goesAround) << c.what;
    EXPECT_EQ(flight.FlightPhase, c.goesAround ? 5 : 4) << c.what;
  }
}

// The pilot slews back for another landing, in steps too small for being put there.
TEST_F(InHandTest, BeingSlewedBackOntoTheFinalIsNoLiftOff) {
  constexpr double kSlew = 1;
  for (const double begins : {15.95, 15.7}) {  // 2 and 12 NM before the runway
    guidance.Memory = {};
    flight.FlightPhase = 4;
    SetPlan({{"FAF", 50, 15.8, 1, 3000, kKindApproach}, {"EXXB", 50, 16, 13}}, 2);
    Stand(16);
    aircraft.SimModeBits = kSlew;
    // Each step is 0.4 NM back and 100 ft up.
    for (double longitude = 16; longitude > begins; longitude -= 0.01) Put(longitude, 500 + (16 - longitude) * 10'000);
    aircraft.SimModeBits = 0;
    // Slewing is over and the aircraft climbs, well over 100 ft above the ground. Had the landing
    // place not been dropped during the slew, the nearer case would look like a lift-off.
    Put(begins, aircraft.AcAlt, 100), Put(begins, aircraft.AcAlt, 100);
    EXPECT_FALSE(flight.GoAroundMode) << begins;
  }
}

TEST_F(InHandTest, ALiftOffIsSeenAfterASilenceOfTheSimulator) {
  flight.FlightPhase = 4;
  SetPlan({{"FAF", 50, 15.8, 1, 3000, kKindApproach}, {"EXXB", 50, 16, 13}}, 2);
  Stand(16);
  aircraft.LinkActive = false;
  // A silent cycle must leave the remembered landing place alone. The next Put, 120 ft above the
  // ground and climbing, is measured against it.
  UpdateGuidance();
  Put(16.01, 620, 1000);
  EXPECT_TRUE(flight.GoAroundMode);
}

}  // namespace
