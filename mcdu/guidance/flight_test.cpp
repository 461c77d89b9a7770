// Whole flights: phases, altitudes and speeds along the plan.
#include "mcdu/state/flight.h"

#include <set>

#include "mcdu/common/text/numbers.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/status_text.h"
#include "mcdu/guidance/test_aircraft.h"
#include "mcdu/guidance/vertical/altitude_targets.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"

namespace {

// An at-or-above limit carries both bits. The check in the first test looks at kLegAboveToo to
// excuse a passage above the limit.
constexpr int kAbove = kLegAbove | kLegAboveToo;

struct FlightTest : GuidanceTest {
  FlightTest() {
    platform::ByHand({2026, 5, 1}, 86390);  // midnight comes soon
    SetOrigin(50, 8);
    SetData.OrigElevation = 300;
    SetDestination(50, 16);
    SetData.SpdLimAlt = CduData.SpeedLimitAlt = 10000;
    SetData.SpdLimSpeed = CduData.SpeedLimit = 250;
    CduData.V2Entry = -140;
    CduData.AccAlt = 1500;
    aircraftType.VrefSpeed = 135;
    flown.speed = 300;
  }
  ~FlightTest() override { platform::ByClock(); }

  // The hand-moved clock counts in nanoseconds, so 29 s are passed on as 29,000,000,000.
  static void PassTime(double seconds) { platform::Pass(static_cast<int64_t>(seconds * 1e9)); }
  static void WeighDown() {  // too heavy to fly as high as the type can
    aircraftType.VssKeys.Add("0");
    aircraftType.VssValues.Add(150);
  }
};

// One flight from take-off to landing, in which the aircraft flies the speed that guidance
// commands. The hook notes the phases and the limits that were missed, and the expectations judge
// both at the end, so a failure names every leg concerned and by how many feet.
TEST_F(FlightTest, RespectsEveryConstraintFromTakeOffToLanding) {
  SetPlan({{"DEP1", 50, 8.4, 1, 4000, 1},
           {"DEP2", 50, 8.8, 1 | kLegBelow, 9000, 1},
           {"ONE", 50, 9.2, 1 | kAbove, 11000},
           {"TWO", 50.3, 11},
           {"THREE", 50.3, 13},
           {"ARR1", 50, 14.2, 1 | kLegBelow, 15000, 8},
           {"ARR2", 50, 14.8, 1, 10000, 8},
           {"ARR3", 50, 15.2, 1 | kAbove, 7000, 8},
           {"APP", 50, 15.6, 1, 4000, 1600}});
  // Legs count from 1, so this is ARR3. A limit is stored with a negative sign and its magnitude
  // is the speed in knots.
  plan.FlightLegs[8].Speed = -230;
  flown.Place(50, 8, 90, 400);
  std::string phases;
  std::vector<std::string> missed;
  int active = 1, phase = -1;
  watch = [&] {
    // This closes the loop: the commanded speed, which may be a Mach number in thousandths,
    // becomes the speed flown at the present altitude.
    flown.speed = KnotsOf(flight.CmdSpeed, aircraft.AcAlt);
    // The assignment inside the call remembers the phase while its digit is appended. Starting
    // from -1 records the first phase too.
    if (flight.FlightPhase != phase) phases += std::to_string(phase = flight.FlightPhase);
    if (SetData.ActiveLeg == active) return;
    // The active leg has just moved on, so the leg that was active until now is judged at the
    // altitude at which it was passed.
    const LegRec& passed = plan.FlightLegs[active];
    active = SetData.ActiveLeg;
    const double constraint = VerticalProfile::Constraint(passed), above = aircraft.AcAlt - constraint;
    // Too low does not count at an at-or-below limit, nor too high at an at-or-above one. ARR3
    // passed at 9000 ft is 2000 ft above its limit and still right, while ARR2 passed at 10300 ft
    // would be missed.
    const bool low = above < -200 && !(passed.Code & kLegBelow), high = above > 200 && !(passed.Code & kLegAboveToo);
    if (constraint != 0 && (low || high)) missed.push_back(passed.Ident.Str() + " " + std::to_string(above));
  };
  const double start = aircraft.AcLon;
  FlyTo("EXXB");
  EXPECT_GT(aircraft.AcLon, start);
  FlyUntil([] { return aircraft.AcAlt < 520; });
  EXPECT_THAT(missed, testing::IsEmpty());
  // A phase that fell back for even one cycle would add digits, as in 12123.
  EXPECT_EQ(phases, "1234");
  EXPECT_LT(DistanceTo({50, 16}), 2);

  aircraft.OnGround = true;
  aircraft.AcGroundSpeed = 20;
  UpdateGuidance();
  // The two waits lie on either side of 30 s after the first slow cycle on the ground: at 29 s the
  // approach phase still stands, at 31 s the flight is back in phase 1 and its passed points are
  // forgotten.
  PassTime(29);
  UpdateGuidance();
  EXPECT_EQ(flight.FlightPhase, 4);
  EXPECT_TRUE(flight.DecelPassed);
  PassTime(2);
  UpdateGuidance();
  EXPECT_EQ(flight.FlightPhase, 1);
  EXPECT_FALSE(flight.DecelPassed);
}

TEST_F(FlightTest, TheDescentBeginsInTimeForItsFirstConstraint) {
  SetPlan({{"ONE", 50, 9}, {"ARR", 50, 15, 1, 6000, 8}});
  flown.speed = 440;
  flown.Place(50, 9.1, 90, 33000);
  FlyUntil([] { return flight.FlightPhase == 3; });
  // From 33000 ft down to 6000 ft are 27000 ft, which at 286.2 ft per nm take 94.3 nm. The descent
  // thus begins about 2 nm before the path itself bends down.
  EXPECT_NEAR(DistanceTo({50, 15}), 96.3, 0.2);
  EXPECT_EQ(flight.CmdAlt, 600);
  flown.speed = 250;
  FlyTo("EXXB");
  EXPECT_NEAR(aircraft.AcAlt, 6100, 100);  // the fix is passed a little before
}

TEST_F(FlightTest, AConstraintFarAheadDoesNotHoldTheClimb) {
  struct Case {
    TestLeg leg;
    int target;  // 10 ft
  };
  for (const Case& c : {Case{{"FIX", 50, 14, 1, 6000}, 3300},
                        {{"FIX", 50, 9, 1, 6000}, 600},
                        {{"FIX", 50, 14, 1 | kLegBelow, 6000}, 600},
                        {{"FIX", 50, 14, 1, 6000, 3}, 600},
                        {{"FIX", 50, 9, 1 | kAbove, 6000}, 3300},
                        {{"FIX", 50, 9, 1, 6000, 8}, 3300},
                        {{"FIX", 50, 9, 1, 1500}, 3300},  // already passed upwards
                        {{"(6000)", 0, 0, 321, 6000}, 3300},
                        {{"(40000)", 0, 0, 321, 34000}, 3405}}) {  // it must end
    SetPlan({c.leg});
    flown.Place(50, 8.1, 90, 2000);
    // Put back for each case, so that none inherits the phase that the one before has reached.
    flight.FlightPhase = 0;
    UpdateGuidance();
    EXPECT_EQ(flight.CmdAlt, c.target) << c.leg.ident << c.leg.altitude << " " << c.leg.code;
    EXPECT_EQ(flight.CmdVS, 8000);
  }
}

// At 2000 ft/min the slow aircraft climbs more steeply than the guidance reckons, and the fast one less so.
TEST_F(FlightTest, TheChoiceBetweenLevellingAndClimbingOnStands) {
  aircraft.LinkActive = true;
  SetDestination(50, 20);
  const struct {
    double longitude, speed;  // room begins at 12.4 degrees
    int target;               // 10 ft
  } cases[] = {{12.3, 200, 1500}, {12.5, 440, 3300}};
  for (const auto& c : cases) {
    SetPlan({{"FIX", 50, c.longitude, 1, 15000}});
    flight.FlightPhase = 1;
    flown.speed = c.speed;
    flown.Place(50, 8, 90, 400);
    // The set gathers each different target while the fix is ahead in the climb. A single element
    // at the end shows that the choice was made once and never turned round.
    std::set<int> targets;
    FlyUntil([&] {
      if (flight.FlightPhase == 1 && Active() == "FIX") targets.insert(flight.CmdAlt);
      return Active() != "FIX";
    });
    EXPECT_THAT(targets, testing::ElementsAre(c.target));
    // Climbing on is allowed because the aircraft can be back at 15000 ft when it reaches the fix,
    // so both cases must pass it there.
    EXPECT_NEAR(aircraft.AcAlt, 15000, 300);
  }
}

TEST_F(FlightTest, TheDescentWaitsForTheAccelerationAltitudeOfATakeOff) {
  SetData.OrigElevation = 5000;
  SetDestination(50, 8.3);  // its path passes below the origin
  // The take-off descends from 5000 + 1500 = 6500 ft, the acceleration height above the field.
  // With a cruise level of 6000 ft that height is never reached, and the descent begins 200 ft
  // below the level. An aircraft put 1000 ft above the field has not taken off, so nothing holds
  // it back.
  const struct {
    const char* what;
    int cruise;
    double placedAt, begins;  // ft
  } cases[] = {
      {"take-off", 33000, 5010, 6500}, {"low cruise", 6000, 5010, 5800}, {"put into the air", 33000, 6000, 6000}};
  for (const auto& c : cases) {
    SetPlan({});
    SetData.CruiseAlt = c.cruise;
    flight.FlightPhase = 1;
    flown.Place(50, 8, 90, 5000);
    // The cycle on the ground comes first. The next position, 10 ft above the field, then looks
    // like a lift-off, and one at 1000 ft like a change of situation.
    aircraft.OnGround = true;
    UpdateGuidance();
    flown.Place(50, 8, 90, c.placedAt);
    aircraft.AcRadarAlt = c.placedAt - 5000;
    FlyUntil([] { return flight.FlightPhase == 3; });
    EXPECT_NEAR(aircraft.AcAlt, c.begins, 50) << c.what;
  }
}

// With nothing else between, the descent from 33000 ft begins at 13.35 degrees.
TEST_F(FlightTest, AnEditTakesADescentBackBeforeItsTopOnly) {
  // FAR goes in ahead of the other legs. At 50.1 degrees it hardly lengthens the way; at 51.5
  // degrees it does so by enough to put the top of descent ahead of the aircraft again.
  const auto insertDetour = [](double latitude) { plan.FlightLegs.Insert(1, MakeLeg({"FAR", latitude, 14.8})); };
  const auto leaveOutLimit = [] {
    for (LegRec& leg : plan.FlightLegs) leg.AltCstr = 0;
  };
  // A level entered by the pilot has the phase reconsidered, whereas the case with another plan's
  // level merely assigns it. That is why 35000 ft entered at 13.6 degrees brings the climb back,
  // and 37000 ft assigned there leaves the descent as it is.
  const auto enterLevel = [](int32_t level) { SetData.CruiseAlt = level, ReconsiderPhase(); };
  // The longitudes are to be read against the top at 13.35 degrees. At 13.3 it is 0.05 degrees or
  // 1.9 nm ahead, too near to give the descent up; at 12.5 it is 32.8 nm ahead, and the aircraft
  // climbs again, or cruises if it is still at its level.
  const struct {
    const char* what;
    double longitude, altitude;
    std::function<void()> edit;
    int phase;
  } cases[] = {{"a limit cleared beyond the top", 13.6, 15000, leaveOutLimit, 3},
               {"with the top only just ahead", 13.3, 24000, leaveOutLimit, 3},
               {"a limit cleared before it", 12.5, 24000, leaveOutLimit, 1},
               {"still at the cruise level", 12.5, 33000, leaveOutLimit, 2},
               {"a short way round", 13.6, 15000, [&] { insertDetour(50.1), leaveOutLimit(); }, 3},
               {"a long one", 13.6, 15000, [&] { insertDetour(51.5), leaveOutLimit(); }, 1},
               {"another plan's higher level beyond the top", 13.6, 15000,
                [&] { SetData.CruiseAlt = 37000, leaveOutLimit(); }, 3},
               {"a level entered", 13.6, 15000, [&] { leaveOutLimit(), enterLevel(35000); }, 1},
               {"a level entered with the path near", 14.4, 8600, [&] { enterLevel(35000); }, 3},
               {"the level cleared", 13.6, 9000, [&] { SetData.CruiseAlt = 0, leaveOutLimit(); }, 3}};
  for (const auto& c : cases) {
    SetData.CruiseAlt = 33000;
    SetPlan({{"ONE", 50, 14.9}, {"LOW", 50, 15, 1, 3000}});
    flight.FlightPhase = 3;
    flown.Place(50, c.longitude, 90, c.altitude);
    UpdateGuidance(), UpdateGuidance();
    {
      // The edit lasts until the end of the block. The cycle that runs meanwhile sees an empty
      // plan and must not draw conclusions about the phase from it; the legs are put back before
      // the real change is made.
      const PlanEdit edit;
      const List<LegRec> planned = plan.FlightLegs;
      plan.FlightLegs.Clear();  // as an editor may leave it for a moment
      UpdateGuidance();
      plan.FlightLegs = planned;
      c.edit();
    }
    UpdateGuidance();
    EXPECT_EQ(flight.FlightPhase, c.phase) << c.what;
  }
}

TEST_F(FlightTest, APlanThatAKeyHasNotFinishedEndsNoClimb) {
  SetPlan({{"ONE", 50, 14.6}, {"TWO", 50, 15}});
  flight.FlightPhase = 1;
  flown.Place(50, 14.5, 90, 10000);
  UpdateGuidance();
  {
    const PlanEdit edit;
    const LegRec finished = plan.FlightLegs[1];
    // Taken at its word, this half-entered leg would end the climb: 19.3 nm before a fix at 3000
    // ft the path is at about 8500 ft, and the aircraft is at 10000 ft.
    plan.FlightLegs[1].Kind = kKindStar, plan.FlightLegs[1].AltCstr = -3000;
    UpdateGuidance();
    // The finished leg must be back before the edit ends, as the next cycle judges the plan as it
    // then stands.
    plan.FlightLegs[1] = finished;
  }
  UpdateGuidance();
  EXPECT_EQ(flight.FlightPhase, 1);
}

TEST_F(FlightTest, AnEditLeavesADescentThatThePilotHasBegunEarly) {
  SetPlan({{"ONE", 50, 14}, {"TWO", 50, 15}});
  flight.FlightPhase = 2;
  flown.Place(50, 12, 90, 31500);
  // Sinking at 1000 ft/min and 1500 ft below the cruise level is what makes the cycle take this
  // for a descent begun by the pilot.
  aircraft.AcVS = -1000;
  UpdateGuidance();
  // The rest of the test means nothing without the descent, hence a check that ends it.
  ASSERT_EQ(flight.FlightPhase, 3);
  flown.Place(50, 12.1, 90, 28000);
  ActivateApproachPhase();
  // The edit object is made anew in each pass, so these are two complete edits, a limit entered
  // and taken out again. The aircraft is far ahead of the calculated top, where an edit would take
  // back a descent that guidance had begun itself.
  for (const double speed : {-250, 0}) {
    const PlanEdit edit;
    plan.FlightLegs[1].Speed = static_cast<int16_t>(speed);
  }
  UpdateGuidance();
  EXPECT_EQ(flight.FlightPhase, 4);
  EXPECT_TRUE(flight.ApprPhaseActivated);
  EXPECT_FALSE(flight.ApprPlanLegs.Empty());
}

TEST_F(FlightTest, WithoutACruiseLevelAnAircraftIsHeldWhereItFlies) {
  SetPlan({{"ONE", 50, 14}});
  SetData.CruiseAlt = 0;
  flown.Place(50, 9, 90, 8000);
  // The steps build on one another and must stay in this order. At 7800 ft the aircraft is 200 ft
  // off but sinks at only 90 ft/min, so 8000 ft stays the target. At 8400 ft it climbs at 1500
  // ft/min, which is the pilot's doing, and the target goes along until it levels at 10000 ft.
  const struct {
    const char* what;
    double altitude, speed, climb;  // ft, kt, ft/min
    int target, targetSpeed;        // 10 ft, kt
  } steps[] = {{"found", 8000, 250, 0, 800, 250},
               {"wavers", 7970, 254, -200, 800, 250},
               {"drifts", 7800, 243, -90, 800, 250},
               {"is flown elsewhere by the pilot", 8400, 220, 1500, 840, 220},
               {"still", 9200, 215, 1500, 920, 220},
               {"levels there", 10000, 221, 50, 1000, 220},
               {"flies on there", 10000, 221, 50, 1000, 220},
               {"and wavers", 10030, 219, 200, 1000, 220}};
  for (const auto& step : steps) {
    flown.speed = step.speed;
    flown.Place(50, 9, 90, step.altitude);
    aircraft.AcVS = step.climb;
    UpdateGuidance();
    EXPECT_EQ(flight.CmdAlt, step.target) << step.what;
    EXPECT_EQ(flight.CmdSpeed, step.targetSpeed) << step.what;
  }
  // A level entered later replaces the held altitude in the very next cycle.
  SetData.CruiseAlt = 33000;
  UpdateGuidance();
  EXPECT_EQ(flight.CmdAlt, 3300);
}

TEST_F(FlightTest, ATakeOffWithoutACruiseLevelClimbsOn) {
  SetPlan({{"ONE", 50, 14}});
  SetData.CruiseAlt = 0;
  flown.Place(50, 8, 90, 300);
  aircraft.OnGround = true;
  UpdateGuidance();
  // 20 ft above the field after a cycle on the ground: a take-off, which must not be held at the
  // height where it is found.
  flown.Place(50, 8, 90, 320);
  FlyUntil([] { return aircraft.AcAlt > 11900; }, 900);
  EXPECT_NEAR(aircraft.AcAlt, 12000, 200);
  // A jump of this size is no drift from 12000 ft, so the new altitude is kept and the aircraft is
  // not sent back down.
  flown.Place(50, 9, 90, 35000);  // another situation
  UpdateGuidance();
  EXPECT_EQ(flight.CmdAlt, 3500);
}

TEST_F(FlightTest, DescendsAlongThePath) {
  SetPlan({{"FROM", 50, 13.8}, {"ARR", 50, 15, 1, 6000, 8}}, 2);
  flight.FlightPhase = 3;
  flown.speed = 400;
  // One degree before the fix, exactly on the path: 6000 + 38.567 * 286.2 = 17038 ft. At 400 kt or
  // 6.67 nm a minute the path loses 1908 ft/min, commanded as 1900.
  flown.Place(50, 14, 90, 6000 + 38.567 * 286.2);
  UpdateGuidance();
  EXPECT_NEAR(flight.AltDeviation, 0, 5);
  EXPECT_EQ(flight.CmdVS, -1900);
  aircraft.AcAlt += 2000;
  UpdateGuidance();
  // The deviation is the path less the aircraft, so it is negative when the aircraft is too high.
  EXPECT_NEAR(flight.AltDeviation, -2000, 5);
  EXPECT_EQ(flight.CmdVS, -2900);  // 1000 ft/min more than the path
  aircraft.AcAlt += 4000;
  UpdateGuidance();
  EXPECT_EQ(flight.CmdVS, -4000);  // or the fix would be passed too high
  aircraft.AcAlt -= 4000;
  // After the excess of 4000 ft is taken back, the aircraft is still 2000 ft high; 6000 ft less
  // puts it 4000 ft below the path.
  aircraft.AcAlt -= 6000;
  UpdateGuidance();
  EXPECT_EQ(flight.CmdVS, 0);  // level until the path comes down
}

// At 400 kt the path goes down at 1900 ft/min.
TEST_F(FlightTest, ATurnDoesNotChangeTheRateOfDescent) {
  const struct {
    const char* what;
    double lat, lon;  // behind the turn
    int code;
    double offset;
  } cases[] = {{"by 90 degrees", 49, 12, 1, 0},
               {"by 150 degrees", 49.5, 10.7, 1, 0},
               {"behind an overflown fix", 49, 12, 1 | kLegOverfly, 0},
               {"on a parallel path", 49, 12, 1, 5}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    SetPlan({{"FROM", 50, 9}, {"TURN", 50, 12, c.code}, {"ARR", c.lat, c.lon, 1, 6000, 8}}, 2);
    // The destination lies on the line from the turn through ARR, half as far again, so that no
    // second turn disturbs the rate. For 49, 12 that gives 48.5, 12.
    SetDestination(c.lat + (c.lat - 50) / 2, c.lon + (c.lon - 12) / 2);
    plan.FlightLegs[2].Offset = plan.FlightLegs[3].Offset = static_cast<float>(c.offset);
    // Cleared together with the memory of guidance, or a case would begin in the descent that the
    // last one ended with.
    flight = {};
    flight.FlightPhase = kCruisePhase;
    guidance.Memory = {};
    flown.speed = 400;
    // Flying east, an offset of 5 nm to the right is 5 / 60 of a degree further south, so the
    // aircraft starts on its parallel path.
    flown.Place(50 - c.offset / 60, 10, 90, 33000);
    FlyUntil([] { return flight.FlightPhase == kDescentPhase; });
    // The first minute, in which the aircraft goes over into the descent, is left out of the
    // extremes.
    FlyUntil([] { return false; }, 60);
    double steepest = 0, flattest = 4000;
    FlyUntil([&] {
      steepest = std::max<double>(steepest, -flight.CmdVS);
      flattest = std::min<double>(flattest, -flight.CmdVS);
      // Watching ends 1000 ft above the limit at ARR, before levelling off could pass for a flat
      // descent.
      return aircraft.AcAlt < 7000;
    });
    EXPECT_LT(steepest, 2400);
    EXPECT_GT(flattest, 1200);
    FlyTo("EXXB");
    EXPECT_NEAR(aircraft.AcAlt, 6000, 300);
  }
}

// The way down to the next fix crosses that of the hold 6,650 ft higher.
TEST_F(FlightTest, AHoldInTheDescentIsFlownLevelWhereTheWayDownCrossesItsFix) {
  // The next fix at 4000 ft puts the crossing at 10650 ft, the one at 12000 ft at 18650 ft. An
  // exact limit replaces the crossing. At or below 13000 ft already allows 10650 ft; at or above
  // 13000 ft leaves 18650 ft alone and raises 10650 ft to 13000 ft.
  const struct {
    const char* limit;
    int kind;
    double altitude, next, level;  // ft
  } cases[] = {{"none", 0, 0, 4000, 10'650},
               {"at", 0, 13'000, 4000, 13'000},
               {"at or below", kLegBelow, 13'000, 4000, 10'650},
               {"at or above, lower", kAbove, 13'000, 12'000, 18'650},
               {"at or above, higher", kAbove, 13'000, 4000, 13'000}};
  for (const auto& c : cases) {
    SetPlan({{"FROM", 50, 9},
             {"FIX", 50, 12, 1 | c.kind, c.altitude, 8},
             {"FIX", 50, 12, kLegHold | c.kind, c.altitude, 8},
             {"ARR", 50, 12.6, 1, c.next, 8}},
            2);
    // A hold still active from the last case would end the first wait below at once.
    flight.HoldData = {};
    flight.FlightPhase = 3;
    flown.speed = 250;
    flown.Place(50, 11, 90, 20000);
    double lowest = 99999, highest = 0;
    FlyUntil([] { return flight.HoldData.Active; });
    // After 150 s of settling, the altitude is watched for 900 s, long enough to show a slow
    // sinking in the hold.
    FlyUntil([] { return false; }, 150);
    FlyUntil(
        [&] {
          lowest = std::min(lowest, aircraft.AcAlt);
          highest = std::max(highest, aircraft.AcAlt);
          return false;
        },
        900);
    EXPECT_NEAR(lowest, c.level, 30) << c.limit;
    EXPECT_NEAR(highest, c.level, 30) << c.limit;
  }
}

TEST_F(FlightTest, AnAircraftThatComesIntoItsHoldTooHighSinksThere) {
  SetPlan({{"FROM", 50, 9}, {"FIX", 50, 12, 1, 0, 8}, {"FIX", 50, 12, kLegHold, 0, 8}, {"ARR", 50, 12.6, 1, 4000, 8}},
          3);
  flight.FlightPhase = 3;
  flown.speed = 250;
  flown.Place(50, 11.99, 90, 16'000);
  double steepest = 0;
  // Down to 100 ft above the hold's 10650 ft are 5250 ft, which at 1000 ft/min take 315 s. The
  // comma keeps the steepest rate up to date before the altitude is tested.
  EXPECT_NEAR(FlyUntil([&] { return steepest = std::max(steepest, -aircraft.AcVS), aircraft.AcAlt < 10'750; }), 320,
              20);
  EXPECT_EQ(steepest, 1000);
}

TEST_F(FlightTest, WithoutADestinationTheAltitudeIsKept) {
  // Four boxes are an airport that has not been entered. Without it there is no path to follow,
  // even in the descent phase.
  SetData.DestIcao = std::string(4, kBox);
  SetPlan({{"ONE", 50, 9}, {"TWO", 50, 10}});
  flight.FlightPhase = 3;
  flown.Place(50, 8.5, 90, 9000);
  UpdateGuidance();
  EXPECT_EQ(flight.CmdVS, 0);
}

TEST_F(FlightTest, ChoosesTheSpeed) {
  struct Case {
    int phase;
    double altitude, longitude;
    int speed;
  };
  SetPlan({{"ONE", 50, 15.9}});
  // Speeds up to a few hundred are knots, and 780 is Mach 0.78. In the climb at 1500 ft the
  // command is 10 kt above the V2 entry of 140. The descent is already at 250 kt at 10900 ft,
  // before the limit altitude of 10000 ft, and the approach ends at the Vref of 135.
  for (const Case& c : {Case{1, 1500, 9, 150},
                        {1, 5000, 9, 250},
                        {1, 15000, 9, 290},
                        {2, 33000, 9, 780},
                        {3, 30000, 9, 290},
                        {3, 10900, 9, 250},
                        {4, 8000, 15.5, 220},
                        {4, 5000, 15.5, 200},
                        {4, 2500, 15.8, 150},
                        {4, 1500, 15.8, 135}}) {
    flight.FlightPhase = static_cast<int16_t>(c.phase);
    flight.TakingOff = true;  // until it is higher, or in another phase
    // Set to the altitude of the case, so that the jump from the last one is not taken for a climb
    // or descent.
    guidance.Memory.LastAlt = c.altitude;
    aircraftType.FlapSetting = 4;
    flown.Place(50, c.longitude, 90, c.altitude);
    UpdateGuidance();
    EXPECT_EQ(flight.CmdSpeed, c.speed) << c.phase << " " << c.altitude;
  }
}

TEST_F(FlightTest, EntriesConstraintsAndFlapsChangeTheSpeed) {
  SetPlan({{"ONE", 50, 13}, {"SID", 50, 14, 1, 0, 1}, {"TWO", 50, 15}}, 1);
  // Entries and limits stay in force from one call to the next, so the order of the expectations
  // matters.
  const auto speed = [&](int phase, double altitude, double longitude) {
    flight.FlightPhase = static_cast<int16_t>(phase);
    flown.Place(50, longitude, 90, altitude);
    UpdateGuidance();
    return flight.CmdSpeed;
  };
  entries.ClbSpeedEntry = "310";
  EXPECT_EQ(speed(1, 21000, 9), 310);
  EXPECT_EQ(speed(1, 31000, 9), Whole(CduData.ClbMach * 1000));
  // The limit belongs to the leg after the active one and holds the climb at 230 kt before its fix
  // is reached, although 310 kt has been entered.
  plan.FlightLegs[2].Speed = -230;
  EXPECT_EQ(speed(1, 15000, 9), 230);
  entries.CrzSpeedEntry = ".76";
  EXPECT_EQ(speed(2, 33000, 9), 760);
  SetData.ActiveLeg = 3;
  EXPECT_EQ(speed(3, 20000, 14.5), 230);  // goes on behind its fix
  // The active leg now has a limit of its own, which takes the place of the 230 kt carried on from
  // the leg behind.
  plan.FlightLegs[3].Speed = -250;
  EXPECT_EQ(speed(3, 20000, 14.5), 250);

  SetPlan({{"ONE", 50, 15.9}});
  // With the flaps in, the approach is flown at green dot speed, here 212 kt, until low down,
  // where Vref applies all the same.
  aircraftType.FlapSetting = 0;
  aircraft.GreenDotSpeed = 212;
  EXPECT_EQ(speed(4, 5000, 15.5), 212);
  EXPECT_EQ(speed(4, 1500, 15.8), 135);
}

TEST_F(FlightTest, SlowsDownForALimitAheadOnlyWhereItMust) {
  SetPlan({{"ONE", 50, 12}, {"TWO", 50, 15.9}}, 1);
  plan.FlightLegs[1].Speed = -220;
  flight.FlightPhase = kCruisePhase;
  const struct {
    double longitude;
    // The fix is at 12 degrees: 19.3 nm before it the cruise speed stands, 3.9 nm before it the
    // limit of 220 kt is commanded, and behind it the cruise speed returns.
    int speed;
  } cases[] = {{9, 780}, {11.5, 780}, {11.9, 220}, {12.1, 780}};
  for (const auto& c : cases) {
    flown.Place(50, c.longitude, 90, 33000);
    UpdateGuidance();
    EXPECT_EQ(flight.CmdSpeed, c.speed) << c.longitude;
  }
}

// The altitude at which the speed changes is a bad place to fly level, as small waves would switch
// the command to and fro. The aircraft nears each level from 3000 ft below and above and then
// wavers by 30 ft, and the speed must settle on the same single value either way.
TEST_F(FlightTest, AnAircraftThatHoldsAnAltitudeKeepsItsSpeed) {
  const struct {
    const char* what;
    int phase, cruise;
    TestLeg leg;
    double level;
    int speed;
  } cases[] = {{"a cruise level at the altitude of the limit", 2, 10000, {"ONE", 50, 14}, 10000, 250},
               {"one just above", 2, 10100, {"ONE", 50, 14}, 10100, 290},
               {"a climb held there", 1, 33000, {"ONE", 50, 14, 1 | kLegBelow, 10000}, 10000, 250},
               {"or by the pilot", 1, 33000, {"ONE", 50, 14}, 10000, 250},
               {"a descent held there", 3, 33000, {"ONE", 50, 13, 1, 10000, 8}, 10000, 250},
               {"where the descent begins to slow down", 3, 33000, {"ONE", 50, 13, 1, 11000, 8}, 11000, 250}};
  for (const auto& c : cases) {
    for (const int from : {-1, 1}) {
      SetPlan({c.leg});
      SetData.CruiseAlt = c.cruise;
      std::set<int> speeds;
      for (int cycle = 0; cycle < 600; ++cycle) {
        constexpr double kWavers = 30;  // ft
        // The distance shrinks by a factor of e every 30 cycles and falls below 5 ft after about
        // 192, so that some 400 of the 600 cycles count.
        const double away = from * 3000 * std::exp(-cycle / 30.0);
        flown.Place(50, 12, 90, c.level + away + kWavers * std::sin(cycle / 5.0));
        aircraft.AcVS = -away * 20 + 60 * kWavers * std::cos(cycle / 5.0) / 5;
        // Set again in each cycle, so that a change of phase cannot alter the speed under test.
        flight.FlightPhase = static_cast<int16_t>(c.phase);
        UpdateGuidance();
        if (std::abs(away) < 5) speeds.insert(flight.CmdSpeed);
      }
      EXPECT_THAT(speeds, testing::ElementsAre(c.speed)) << c.what << ", from " << (from < 0 ? "below" : "above");
    }
  }
}

TEST_F(FlightTest, FindsTheOptimumAltitude) {
  UpdateGuidance();
  EXPECT_EQ(flight.OptAlt, 44500);
  aircraftType.VssKeys.Add("0");
  aircraftType.VssValues.Add(150);
  aircraftType.VssKeys.Add("1");
  aircraftType.VssValues.Add(120);
  aircraftType.VssKeys.Add("3");
  aircraftType.VssValues.Add(110);
  UpdateGuidance();
  // The optimum is the highest step of 100 ft at which Mach 0.78 still gives 1.55 * 150 = 232.5 kt
  // of calibrated airspeed; one step higher falls short of it.
  EXPECT_GE(MachCas(0.78, flight.OptAlt), 1.55 * 150);
  EXPECT_LT(MachCas(0.78, flight.OptAlt + 100), 1.55 * 150);
  EXPECT_EQ(flight.RecMaxAlt, flight.OptAlt + 500);
  EXPECT_EQ(aircraftType.SlatRetractSpeed, 188);
  EXPECT_EQ(aircraftType.FlapRetractSpeed, 134);
}

TEST_F(FlightTest, RemembersThePointsItPassed) {
  SetPlan({{"ONE", 50, 15}});
  const auto at = [&](double altitude) {
    flown.Place(50, 9, 90, altitude);
    UpdateGuidance();
    return std::string(flight.ClbLimPassed ? "C" : "") + (flight.DesLimPassed ? "D" : "") +
           (flight.DecelPassed ? "A" : "");
  };
  // The answers depend on the way taken: 9900 ft gives nothing on the way up, but D after 10100 ft
  // has been passed. The A comes between 7800 and 7600 ft and goes between 8400 and 8600 ft, so
  // wavering about one altitude cannot make it flicker.
  EXPECT_EQ(at(7000), "");
  EXPECT_EQ(at(9900), "");
  EXPECT_EQ(at(10100), "C");
  EXPECT_EQ(at(9900), "D");
  EXPECT_EQ(at(7800), "D");
  EXPECT_EQ(at(7600), "DA");
  EXPECT_EQ(at(8400), "DA");
  EXPECT_EQ(at(8600), "D");
  EXPECT_EQ(at(10100), "C");
}

TEST_F(FlightTest, KeepsTheApproachForAnotherOne) {
  SetPlan({{"ONE", 50, 15}, {"TWO", 50, 15.5}, {"EXXB", 50, 16, 13}}, 2);
  plan.MissedLegs.Add(MakeLeg({"MISS", 50, 17}));
  flown.Place(50, 15.2, 90, 4000);
  UpdateGuidance();
  ActivateApproachPhase();
  FlyTo("EXXB");
  // ONE is already behind when the approach is activated, so the copy begins with TWO and ends
  // with the destination.
  EXPECT_EQ(flight.ApprPlanLegs.Last(), 2);
  EXPECT_EQ(flight.ApprPlanLegs[0].Ident, "EXXA");
  EXPECT_EQ(flight.ApprPlanLegs[1].Ident, "TWO");
  EXPECT_EQ(flight.ApprMissedLegs[1].Ident, "MISS");
}

TEST_F(FlightTest, GoesAroundAndHolds) {
  SetDestination(50, 16, 500);
  SetPlan({{"APP", 50, 15.7, 1, 2500, 1600}, {"EXXB09", 50, 16, 8}}, 2);
  plan.MissedLegs.Add(MakeLeg({"M1", 50, 16.4, 1, 3000, 3200}));
  plan.MissedLegs.Add(MakeLeg({"M2", 50.2, 16.4, 1, 5000, 3200}));
  plan.MissedLegs.Add(MakeLeg({"HOLD AT", 50.2, 16.4, kLegHold, 0, 3200}));
  flight.FlightPhase = 4;
  radios.ArrIlsTuned = true;
  flown.speed = 200;
  flown.Place(50, 15.95, 90, 700);
  UpdateGuidance();
  EXPECT_EQ(CduData.GoAroundWord, 0);

  flight.GoAroundMode = guidance.GoAroundToga = true;
  UpdateGuidance();
  // The hold shares its place with M2 and shows its name, which is why M2 stands twice. The runway
  // stays active, because the aircraft is still 1.9 nm before it.
  EXPECT_EQ(Plan(), "APP EXXB09 M1 M2 M2");
  EXPECT_EQ(Active(), "EXXB09");
  EXPECT_EQ(plan.FlightLegs[5].Code, kLegHold);
  EXPECT_EQ(flight.FromLeg.Ident, "G-A");
  EXPECT_EQ(flight.FlightPhase, 5);
  EXPECT_EQ(flight.CmdVS, 9992);
  EXPECT_EQ(flight.CmdSpeed, 150);
  EXPECT_FALSE(radios.ArrIlsTuned);
  guidance.GoAroundToga = false;
  FlyTo("M2");
  EXPECT_EQ(CduData.GoAroundWord, 9991);
  EXPECT_NEAR(aircraft.AcAlt, 3000, 50);
  FlyUntil([] { return flight.HoldData.Phase == 4; });
  EXPECT_NEAR(aircraft.AcAlt, 5000, 50);
  // The missed approach was added once; the many cycles since have not added it again.
  EXPECT_EQ(Plan(), "APP EXXB09 M1 M2 M2");

  flight.GoAroundMode = false;  // the pilot comes back for another approach
  flight.FlightPhase = 4;
  UpdateGuidance();
  EXPECT_EQ(CduData.GoAroundWord, 0);
  // The second cycle brings the destination back behind the missed approach, which gives the next
  // approach a leg to fly to.
  UpdateGuidance();
  EXPECT_EQ(Plan(), "APP EXXB09 M1 M2 M2 EXXB");
  flight.GoAroundMode = true;
  UpdateGuidance();
  EXPECT_TRUE(flight.MissedAppActive);
}

TEST_F(FlightTest, GoesAroundFromWhereverItIs) {
  SetDestination(50, 16, 500);
  const TestLeg finalFix{"FAF", 50, 15.8, 0, 2500}, runway{"RW09", 50, 16, 0, 550}, destination{"EXXB09", 50, 16, 0};
  const auto goAround = [this](const std::vector<TestLeg>& planned, int active) {
    SetPlan(planned, active);
    plan.MissedLegs.Clear();
    plan.MissedLegs.Add(MakeLeg({"M1", 50, 16.4, 1, 3000}));
    flight.GoAroundMode = true;
    // Cleared so that the missed approach is started anew for each plan, as if none had been
    // flown.
    flight.MissedAppActive = false;
    flight.FlightPhase = 5;
    UpdateGuidance();
    EXPECT_EQ(flight.CmdAlt, 300);
  };
  // 0.02 degrees or 0.8 nm past the runway, which must be skipped even though it is still the
  // active leg.
  flown.Place(50, 16.02, 90, 600);  // beyond the threshold
  goAround({finalFix, destination}, 2);
  EXPECT_EQ(Plan(), "FAF EXXB09 M1 M1");
  EXPECT_EQ(Active(), "M1");
  EXPECT_NEAR(flight.GuidanceTrack, 90, 1);
  goAround({runway, destination}, 1);
  EXPECT_EQ(Active(), "M1");
  // 7.7 nm before the final fix. With a heading of 300 degrees the fix lies behind the aircraft,
  // yet it has not been passed and must stay active.
  for (const double heading : {90, 300}) {  // early, also in a turn before the approach
    flown.Place(50, 15.6, heading, 2600);
    goAround({finalFix, runway}, 1);
    EXPECT_EQ(Active(), "FAF");
  }
}

TEST_F(FlightTest, PostsMessagesThatWatchTheFlight) {
  const auto posted = [&] {
    unitRecorder.calls.clear();
    UpdateGuidance();
    std::string numbers;
    for (const std::string& call : unitRecorder.calls) {
      // Seven characters stand before the number and two after it, so a call of 11 characters
      // leaves the two of 10. The calls are cleared first, so that the messages of one cycle are
      // seen at a time.
      if (call.starts_with("AddMsg ")) numbers += call.substr(7, call.size() - 9) + " ";
    }
    return numbers;
  };
  SetData.DestIcao = std::string(4, kBox);
  flown.Place(50, 8, 90, 5000);
  EXPECT_EQ(posted(), "3 ");
  SetDestination(50, 16);
  EXPECT_EQ(posted(), "");
  CduData.ZeroFuelWeight = 110000;
  CduData.RteRsvFuel = 2000;
  aircraft.LinkActive = true;
  // 1500 are left where the reserve is 2000, which brings message 5. Without a reserve it goes,
  // but a remainder of 0 brings it back.
  predictions.LegFuel.Add(1500);
  EXPECT_EQ(posted(), "5 ");
  CduData.RteRsvFuel = 0;
  EXPECT_EQ(posted(), "");
  predictions.LegFuel[1] = 0;
  EXPECT_EQ(posted(), "5 ") << "dry tanks are below any reserve";
  predictions.LegFuel.Clear();
  SetData.CruiseAlt = 44500;
  WeighDown();
  EXPECT_EQ(posted(), "6 ");
  // The level now lies below the limit of 9000 ft on the way, which is what message 7 is about.
  SetData.CruiseAlt = 8000;
  SetPlan({{"ONE", 50, 9, 1, 9000}});
  EXPECT_EQ(posted(), "7 ");
  SetPlan({});
  SetData.CruiseAlt = 33000;
  flight.FlightPhase = 3;
  flown.speed = 330;
  flown.Place(50, 15, 90, 20000);
  EXPECT_EQ(posted(), "10 ");

  flight.FlightPhase = 0;
  aircraft.OnGround = true;
  entries.FlapsThs = "2/1.5DN";
  aircraft.ControlsValues[5] = -2610 - 1700;
  EXPECT_EQ(posted(), "");
  aircraft.ControlsValues[5] = 2610;
  EXPECT_EQ(posted(), "8 ");
}

TEST_F(FlightTest, TellsHowTheFlightStands) {
  SetPlan({{"ONE", 50, 9}, {"TWO", 50, 10}}, 2);
  flown.Place(50, 9.5, 90, 5000);
  UpdateGuidance();
  EXPECT_THAT(StatusText(), testing::HasSubstr("Active leg 2 TWO\r\n"));
  EXPECT_THAT(StatusText(), testing::EndsWith("\r\n(double-click to hide)"));
}

TEST_F(FlightTest, OneCycleRunsAtATime) {
  SetDestination(50, 16);
  SetData.CruiseAlt = 44500;  // posts a message in every cycle
  WeighDown();
  int nested = 0;
  unitRecorder.duringPause = [&] {
    // Ends the recursion should the inner cycle run after all, so that the test fails by its count
    // and does not hang.
    if (++nested > 3) return;
    plan.FlightLegs.Clear();  // a key empties the plan meanwhile
    // The outer cycle is still waiting in its message. The inner call must return at once: a full
    // cycle would post again, raising the count, and would put the destination into the empty
    // plan, as the last cycle of this test does.
    UpdateGuidance();
    EXPECT_TRUE(plan.FlightLegs.Empty());
  };
  flown.Place(50, 8, 90, 5000);
  UpdateGuidance();
  EXPECT_EQ(nested, 1);
  unitRecorder.duringPause = nullptr;
  UpdateGuidance();
  EXPECT_EQ(Plan(), "EXXB");
}

// The way down to LOW crosses the hold's fix at 6,900 ft, and STEP at 5,300 ft.
TEST_F(FlightTest, AHoldIsFlownNoLowerThanALimitBehindItAllows) {
  // Sinking to the crossing at 6900 ft would leave the aircraft 3100 ft below STEP's limit, so the
  // hold is flown at 10000 ft, whether that limit is exact or at or above.
  for (const int kind : {0, kAbove}) {
    SetPlan({{"FROM", 50, 9},
             {"FIX", 50, 12, 1, 0, 8},
             {"FIX", 50, 12, kLegHold, 0, 8},
             {"STEP", 50, 12.15, 1 | kind, 10'000, 8},
             {"LOW", 50, 12.35, 1, 3000, 8}},
            2);
    flight.HoldData = {};
    flight.FlightPhase = 3;
    flown.speed = 250;
    flown.Place(50, 11, 90, 20'000);
    FlyUntil([] { return flight.HoldData.Active; });
    FlyUntil([] { return false; }, 900);
    EXPECT_NEAR(aircraft.AcAlt, 10'000, 50) << kind;
  }
}

// The descent begins a little early, so that the aircraft is still below its path there.
TEST_F(FlightTest, TheAltitudeKeptInAHoldIsTheOneCommanded) {
  for (const double below : {100, 250, 400}) {
    SetPlan({{"FROM", 50, 9}, {"FIX", 50, 12, 1, 0, 8}, {"FIX", 50, 12, kLegHold, 0, 8}, {"ARR", 50, 12.6, 1, 4000, 8}},
            3);
    flight = {};
    // Set after the reset, so that the aircraft enters the hold already sinking.
    flight.CmdVS = -1500;
    flight.FlightPhase = 3;
    flown.speed = 250;
    flown.Place(50, 11.99, 90, 10'650 - below);
    FlyUntil([] { return false; }, 300);
    EXPECT_EQ(flight.CmdVS, 0);
    // Which altitude is kept is left open; what counts is that the command, in tens of feet, and
    // the aircraft agree to within 30 ft after five minutes.
    EXPECT_NEAR(flight.CmdAlt * 10, aircraft.AcAlt, 30) << below;
  }
}

}  // namespace
