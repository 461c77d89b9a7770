// Whole flights of the prediction run: the points that it finds and the records that it draws.
#include "mcdu/predictions/run/run.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "mcdu/flightplan/legs.h"
#include "mcdu/predictions/test_flight.h"
#include "mcdu/state/packing.h"

namespace {

using testing::ElementsAre;

PredictionRun Fly(const RunInputs& in) {
  PredictionRun run(in);
  while (run.Pass()) {
  }
  run.Finish();
  return run;
}

std::vector<LegRec> Records(const PredictionRun& run) {
  std::vector<LegRec> records;
  std::string_view bytes = run.path.Bytes();
  while (!bytes.empty()) TakeField(bytes, records.emplace_back());
  return records;
}

double Apart(const LegRec& a, const LegRec& b) {
  return GCDistance(a.Lat, a.Lon, b.Lat, b.Lon);
}

void InFlight(RunInputs& in, double lat, double lon, double altitude, int phase, int activeLeg) {
  in.aircraft.AcLat = lat;
  in.aircraft.AcLon = lon;
  in.aircraft.AcAlt = altitude;
  in.aircraft.AcRadarAlt = altitude - 500;
  in.aircraft.AcTAS = 450;
  in.aircraft.AcIAS = 280;
  in.aircraft.OnGround = false;
  in.flight.FlightPhase = static_cast<int16_t>(phase);
  in.SetData.ActiveLeg = static_cast<int16_t>(activeLeg);
}

void ChooseRadial(LegRec& leg, std::string_view kind, int16_t course) {
  leg.Name = kind;
  leg.Code |= kLegCourse;
  leg.InbdCourse = course;
}

struct Point {
  const char* ident;
  double lowest, highest;  // ft as the pages get it: negative = a limit
  int leg, speed;          // speed 0: not looked at
};

struct Plan {
  const char* name;
  std::function<void(RunInputs&)> change;  // of the test flight
  std::vector<Point> points;
};

// The climb passes its speed limit of 250 kt at 10000 ft within the first leg of 38.6 NM and reaches 33000 ft on the
// second one. 27000 ft down to WPD take 94.3 NM and 2 NM of lead, so the descent begins 17 NM before WPC. The aircraft
// slows down between 7000 and 7200 ft above the destination, on the way to 6000 ft at WPD; there it is still too far
// out for the speeds of the landing.
const Point kClimbLimit{"(LIM)", 10000, 10000, 1, -250};
const Point kTopOfClimb{"(T/C)", 33000, 33000, 2, 0};
const Point kTopOfDescent{"(T/D)", 33000, 33000, 3, 780};
const Point kDescentLimit{"(LIM)", -10000, -10000, 4, -250};
const Point kDeceleration{"(DECEL)", 7500, 7700, 4, -250};

const Plan kPlans[] = {
    {"from the runway", [](RunInputs&) {}, {kClimbLimit, kTopOfClimb, kTopOfDescent, kDescentLimit, kDeceleration}},
    {"below the speed limits: 3000 ft down take 10.5 NM",
     [](RunInputs& in) { in.SetData.CruiseAlt = 9000; },
     {{"(T/C)", 9000, 9000, 1, 250}, {"(T/D)", 9000, 9000, 4, 0}, kDeceleration}},
    {"no speed limit in the climb",
     [](RunInputs& in) { in.SetData.SpdLimSpeed = 0; },
     {kTopOfClimb, kTopOfDescent, kDescentLimit, kDeceleration}},
    {"in the cruise",
     [](RunInputs& in) { InFlight(in, 50.3, 11.5, 33000, 2, 3); },
     {kTopOfDescent, kDescentLimit, kDeceleration}},
    {"in the cruise, a little above its altitude",
     [](RunInputs& in) { InFlight(in, 50.3, 11.5, 33060, 2, 3); },
     {kTopOfDescent, kDescentLimit, kDeceleration}},
    {"in the cruise, 5 NM before the top of descent",
     [](RunInputs& in) { InFlight(in, 50.3, 12.42, 33000, 2, 3); },
     {kTopOfDescent, kDescentLimit, kDeceleration}},
    {"on the way down, past the speed limit",
     [](RunInputs& in) {
       InFlight(in, 50.06, 14.6, 9500, 3, 4);
       in.flight.DesLimPassed = true;
     },
     {kDeceleration}},
    {"a SID altitude is held up to its fix: the 28000 ft from there take 14 minutes, past WPB",
     [](RunInputs& in) {
       in.FlightLegs[1].Kind = 1;
       in.FlightLegs[1].AltCstr = -5000;
     },
     {{"(LIM)", 10000, 10000, 2, -250}, {"(T/C)", 33000, 33000, 3, 0}, kTopOfDescent, kDescentLimit, kDeceleration}},
    {"a climb held at the altitude of its speed limit, a few feet above it",
     [](RunInputs& in) {
       in.FlightLegs[1].Kind = 1;
       in.FlightLegs[1].AltCstr = -10000;
       InFlight(in, 50, 8.7, 10020, 1, 1);
     },
     {{"(LIM)", 10000, 10000, 2, -250}, {"(T/C)", 33000, 33000, 2, 0}, kTopOfDescent, kDescentLimit}},
    {"an altitude far ahead is met in the descent: 23000 ft down to WPC take 80.4 NM",
     [](RunInputs& in) { in.FlightLegs[3].AltCstr = -10000; },
     {kClimbLimit, kTopOfClimb, {"(T/D)", 33000, 33000, 2, 0}, kDeceleration}},
    {"a limit above the cruise altitude changes nothing",
     [](RunInputs& in) {
       in.FlightLegs[2].AltCstr = -40000;
       in.FlightLegs[2].Code |= kLegBelow;
     },
     {kClimbLimit, kTopOfClimb, kTopOfDescent, kDescentLimit, kDeceleration}},
    {"a limit of the arrival does not hold the climb: 21000 ft down take 73.3 NM, and WPC lies 79.5 NM before WPD",
     [](RunInputs& in) {
       in.FlightLegs[4].AltCstr = -12000;
       in.FlightLegs[4].Code |= kLegBelow;
     },
     {kClimbLimit,
      kTopOfClimb,
      {"(T/D)", 33000, 33000, 4, 780},
      {"(LIM)", -10000, -10000, 5, -250},
      {"(DECEL)", 7500, 7700, 5, -220}}},
    {"only the destination to descend to: 32500 ft take 113.5 NM, and WPC lies 117.5 NM before it",
     [](RunInputs& in) {
       in.FlightLegs[4].AltCstr = 0;
       in.FlightLegs[4].Kind = 0;
     },
     {kClimbLimit,
      kTopOfClimb,
      {"(T/D)", 33000, 33000, 4, 780},
      {"(LIM)", -10000, -10000, 5, -250},
      {"(DECEL)", 7500, 7700, 5, -220}}},
    {"a flight of 62 NM: 440 ft up and 318 ft down for each mile meet below 11500 ft",
     [](RunInputs& in) {
       in.FlightLegs.Resize(0);
       in.FlightLegs.Add(TestLeg({"WPA", 50, 9}));
       in.FlightLegs.Add(TestLeg({"BBBB", 50, 9.6, 500, 0, kTestDestination}));
       MeasureTestLegs(in.FlightLegs);
       in.SetData.DestLon = 9.6;
     },
     {kClimbLimit, {"(T/D)", 10500, 11500, 1, 0}, {"(LIM)", -10000, -10000, 1, -250}, {"(DECEL)", 7500, 7700, 1, 0}}},
};

TEST(PredictionRun, FindsThePointsOfTheFlight) {
  for (const Plan& planned : kPlans) {
    SCOPED_TRACE(planned.name);
    RunInputs in = TestInputs();
    planned.change(in);
    const PredictionRun run = Fly(in);
    std::string found;
    for (const LegRec& point : run.PseudoLegs) found += point.Ident.Str() + " ";
    ASSERT_EQ(static_cast<size_t>(run.PseudoLegs.Last()), planned.points.size()) << found;
    for (int i = 1; i <= run.PseudoLegs.Last(); ++i) {
      const Point& expected = planned.points[static_cast<size_t>(i) - 1];
      const LegRec& point = run.PseudoLegs[i];
      EXPECT_EQ(point.Ident, expected.ident) << found;
      EXPECT_GE(point.AltCstr, expected.lowest) << expected.ident;
      EXPECT_LE(point.AltCstr, expected.highest) << expected.ident;
      EXPECT_EQ(point.Code, expected.leg) << expected.ident;
      if (expected.speed != 0) {
        EXPECT_EQ(point.Speed, expected.speed) << expected.ident;
      }
    }
  }
}

TEST(PredictionRun, SpeedsThatThePilotEntersCount) {
  RunInputs in = TestInputs();
  in.CrzSpeedEntry = ".80";
  in.DesSpeedEntry = "260";
  const PredictionRun run = Fly(in);
  EXPECT_EQ(run.PredLegs[2].Speed, 800);
  EXPECT_EQ(run.PredLegs[3].Speed, 260);  // 28000 ft, on the way down

  in.CrzSpeedEntry = ".70";
  EXPECT_GT(Fly(in).PredLegs[3].Eta, run.PredLegs[3].Eta * 1.03);
}

TEST(PredictionRun, FliesTheLowerOfSpeedAndMachNumberInTheCruise) {
  const auto time = [](int16_t speed, float mach) {  // for the 76.6 NM from WPB to WPC
    RunInputs in = TestInputs();
    in.SetData.CruiseAlt = 30000;
    in.CduData.CrzSpeed = speed;
    in.CduData.CrzMach = mach;
    const PredictionRun run = Fly(in);
    EXPECT_EQ(run.PredLegs[2].Speed, speed < 290 ? speed : Whole(mach * 1000));
    return 10 * (run.PredLegs[3].Eta - run.PredLegs[2].Eta);
  };
  EXPECT_NEAR(time(290, 0.70F), 669, 15);  // 412 kt
  EXPECT_NEAR(time(250, 0.78F), 690, 20);  // 395 kt
}

TEST(PredictionRun, SlowsDownForALimitInTheCruiseOnlyBeforeItsFix) {
  RunInputs in = TestInputs();
  const PredictionRun free = Fly(in);
  in.FlightLegs[3].Speed = -220;
  const PredictionRun limited = Fly(in);
  EXPECT_GT(limited.PredLegs[3].Eta, free.PredLegs[3].Eta);
  EXPECT_LT(limited.PredLegs[3].Eta, free.PredLegs[3].Eta + 5);
}

TEST(PredictionRun, SlowsDownForTheLandingOnlyNearTheDestination) {
  RunInputs in = TestInputs();
  InFlight(in, 50.3, 11.5, 5000, kApproachPhase, 3);  // as after a go-around, with a long arrival
  const PredictionRun run = Fly(in);
  EXPECT_EQ(run.PredLegs[3].Speed, 250);
  EXPECT_LT(run.PredLegs[4].Speed, 240) << "39 NM before it";
}

TEST(PredictionRun, TheDescentBeginsWhereThePathAngleAsksForIt) {
  const PredictionRun run = Fly(TestInputs());
  const LegRec& top = run.PseudoLegs[3];
  ASSERT_EQ(top.Ident, "(T/D)");
  // 27000 ft at 2.7 degrees and 2 NM, with up to 5 s of flight between two passes.
  const double toWpd = Apart(top, run.PredLegs[3]) + Apart(run.PredLegs[3], run.PredLegs[4]);
  EXPECT_NEAR(toWpd, 96.0, 0.4);
  EXPECT_EQ(run.TodLat, top.Lat);
}

TEST(PredictionRun, StoresTimeAltitudeSpeedAndFuelAtEveryFix) {
  const PredictionRun run = Fly(TestInputs());
  const List<LegRec>& legs = run.PredLegs;

  // 76.6 NM at Mach 0.78, which is 453 kt, take 609 s; the climb is a little slower.
  EXPECT_NEAR(legs[3].Eta - legs[2].Eta, 61, 1);
  EXPECT_EQ(legs[2].Alt, 33000);
  EXPECT_EQ(legs[2].Phase, kCruisePhase);
  EXPECT_EQ(legs[2].Speed, 780);
  EXPECT_NEAR(legs[4].Alt, 6000, 300);
  EXPECT_EQ(legs[4].AltCstr, -6000);
  EXPECT_EQ(legs[4].PredAlt, 0);
  EXPECT_EQ(legs[5].AltCstr, 500);
  EXPECT_EQ(legs[5].Speed, 135);
  EXPECT_GT(run.LegFuel[1], run.LegFuel[2]);
  // Two engines at 2200 an hour each, counted twice: 2.44 a second in the cruise.
  EXPECT_NEAR(run.LegFuel[2] - run.LegFuel[3], 10 * (legs[3].Eta - legs[2].Eta) * 2.44, 400);
}

// The first run of a plan has 5000 s, and the 1200 NM take twice as long.
TEST(PredictionRun, OutOfTimeTellsNoFuelAtTheDestinationUnlessThereIsNone) {
  RunInputs in = TestInputs(TestLegs({{"WPA", 50, 9}, {"WPB", 50, 30}, {"BBBB", 50, 40}}));
  in.memory.PrevRunDist = 0;
  EXPECT_TRUE(Fly(in).LegFuel.Empty());
  in.aircraft.FuelOnBoard = 5000;
  const PredictionRun dry = Fly(in);
  ASSERT_EQ(dry.LegFuel.Last(), 3);
  EXPECT_EQ(dry.LegFuel[3], 0);
}

TEST(PredictionRun, ReachesADestinationBehind9400Miles) {
  RunInputs in = TestInputs(TestLegs({{"FAR", 25, -90}, {"BBBB", 50, 16, 500, 0, kTestDestination}}));
  in.memory.PrevRunDist = 9000;
  const PredictionRun run = Fly(in);
  EXPECT_NEAR(run.PredLegs[2].Eta * 10, run.DistFlown / 450 * 3600, 2000);
  EXPECT_NEAR(Apart(run.PseudoLegs[3], run.PredLegs[2]), 104, 5) << "the top of descent";
}

// The 38 NM to the active fix take 1000 s at the present ground speed, against a storm.
TEST(PredictionRun, TimesTheActiveFixItselfUnlessTheAircraftFliesOnThereAsItDoesNow) {
  const struct {
    const char* what;
    int phase;
    double altitude, ias;
    bool managed;
    int legs;              // a plan of two ends at the active fix, which lies behind the descent
    double seconds;        // to the active fix
    int16_t radialIn = 0;  // 0.1 deg; the course to be flown on it
  } cases[] = {{"climb", kClimbPhase, 20000, 290, true, 5, 330},
               {"climb on a short plan", kClimbPhase, 20000, 290, true, 3, 330},
               {"climb to a new level", kCruisePhase, 29000, 290, true, 5, 300},
               {"acceleration", kCruisePhase, 33000, 250, true, 5, 300},
               {"a slow speed selected", kCruisePhase, 33000, 250, false, 5, 1000},
               {"cruise", kCruisePhase, 33000, 285, true, 5, 1000},
               {"cruise, and back from beyond the fix", kCruisePhase, 33000, 285, true, 5, 1070, 2570},
               {"cruise, and a descent before the fix", kCruisePhase, 8000, 285, true, 2, 650},
               {"descent", kDescentPhase, 20000, 250, true, 5, 360},
               {"level in the descent", kDescentPhase, 6000, 250, true, 5, 1000}};
  for (const auto& one : cases) {
    RunInputs in = TestInputs();
    if (one.legs == 3) in.FlightLegs = TestLegs({{"WPA", 50, 9}, {"WPB", 50.3, 11}, {"BBBB", 50, 16}});
    if (one.legs == 2) in.FlightLegs = TestLegs({{"WPA", 50, 9}, {"BBBB", 50.3, 11, 500, 0, kTestDestination}});
    if (one.legs == 2) in.SetData.CruiseAlt = 8000;
    InFlight(in, 50.155, 10, one.altitude, one.phase, 2);
    in.aircraft.AcMagHdg = 77;
    in.aircraft.AcIAS = one.ias;
    in.aircraft.SpdManaged = one.managed;
    in.flight.CmdSpeed = 290;
    in.aircraft.AcGroundSpeed = 138;
    if (one.radialIn != 0) ChooseRadial(in.FlightLegs[2], kRadialIn, one.radialIn);
    EXPECT_NEAR(Fly(in).PredLegs[2].Eta * 10, one.seconds, 30) << one.what;
  }
}

// On a plan of any length: 40 NM before the destination in the cruise, and what is left of the plan is the same.
TEST(PredictionRun, CountsTimeAndFuelFromTheAircraft) {
  const TestFix destination{"BBBB", 50, 16, 500, 0, kTestDestination};
  const std::vector<TestFix> hold{{"WPA", 50, 9}, {"WPB", 50, 15.3}, {"WPB", 50, 15.3, 0, 0, kLegHold}, destination};
  const auto flyHold = [](RunInputs& in) {
    in.SetData.ActiveLeg = 3;
    in.flight.HoldData.Active = true;
    in.flight.HoldData.FixLat = 50;
    in.flight.HoldData.FixLon = 15.3;
    in.flight.HoldData.InboundCourse = 90;
  };
  const struct {
    const char* what;
    std::vector<TestFix> fixes;
    std::function<void(RunInputs&)> change;
  } cases[] = {
      {"the destination alone", {destination}, {}},
      {"two legs", {{"WPA", 50, 9}, destination}, {}},
      {"three legs", {{"WPA", 50, 9}, {"WPB", 50, 11}, destination}, {}},
      {"three legs, and the second is flown", {{"WPA", 50, 9}, {"WPB", 50, 15.3}, destination}, {}},
      {"five legs", {{"WPA", 50, 9}, {"WPB", 50, 11}, {"WPC", 50, 13}, {"WPD", 50, 15.3}, destination}, {}},
      {"direct", {{"WPA", 50, 9}, destination}, [](RunInputs& in) { in.FlightLegs[2].Code |= kLegDirectTo; }},
      {"a radial to the last fix",
       {{"WPA", 50, 9}, {"WPB", 50, 15.3}, destination},
       [](RunInputs& in) { in.FlightLegs[2].Name = "*ISIB"; }},
      {"in a hold", hold, flyHold},
      {"in a hold at the end of a radial, away from the fix", hold,
       [&](RunInputs& in) {
         flyHold(in);
         in.FlightLegs[3].Name = kRadialIn;
         in.aircraft.AcMagHdg = 270;
       }},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    RunInputs in = TestInputs(TestLegs(one.fixes));
    in.SetData.CruiseAlt = 8000;
    const int last = in.FlightLegs.Last(), next = in.FlightLegs[last - 1].Lon > 15 ? last - 1 : last;
    InFlight(in, 50, 14.96, 8000, kCruisePhase, next);
    in.aircraft.AcMagHdg = 90;
    in.aircraft.SpdManaged = true;
    in.aircraft.AcGroundSpeed = 315;
    if (one.change) one.change(in);
    const PredictionRun run = Fly(in);
    EXPECT_NEAR(run.PredLegs[last].Eta * 10, 610, 50);
    EXPECT_NEAR(run.LegFuel[last], 29000, 200);
  }
}

// The aircraft flies east at 450 kt, and its turns have a radius of 6 NM. It goes on to the next fix 80 NM ahead as the
// real one does, and only comes back to a fix that it has not flown past.
TEST(PredictionRun, PassesAFixThatItCannotReachByTurning) {
  const struct {
    const char* what;
    std::vector<TestFix> fixes;  // before the last two
    double fromLon;              // where the aircraft has passed the last fix
    double miles;                // flown to the first of the last two
    int16_t offset = 0;
  } cases[] = {
      {"abeam", {{"NEAR", 50.05, 11}}, 9, 80},
      {"abeam, to be flown over", {{"NEAR", 50.05, 11, 0, 0, kLegOverfly}}, 9, 80},
      {"behind, to be flown over", {{"NEAR", 50.02, 10.95, 0, 0, kLegOverfly}}, 11, 121},
      {"a little ahead and aside", {{"NEAR", 50.06, 11.04}}, 9, 81},
      {"abeam on a parallel track", {{"NEAR", 50.25, 11}}, 9, 81, 15},
      {"a turn's width behind, after a direct-to", {{"NEAR", 50.02, 10.95}}, 11, 80},
      {"close together", {{"A", 50.02, 11.05}, {"B", 49.98, 11.08}, {"C", 50.02, 11.1}, {"D", 50, 11.13}}, 9, 80},
      {"a sharp turn onto a short leg", {{"A", 50, 11.2}, {"B", 50.03, 11.15}}, 9, 81},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    std::vector<TestFix> fixes{{"WPA", 50, 9}};
    fixes.insert(fixes.end(), one.fixes.begin(), one.fixes.end());
    fixes.insert(fixes.end(), {{"FAR", 50, 13.07}, {"BBBB", 50, 16, 500, 0, kTestDestination}});
    RunInputs in = TestInputs(TestLegs(fixes));
    InFlight(in, 50, 11, 33000, kCruisePhase, 2);
    in.FlightLegs[2].Offset = one.offset;
    in.aircraft.AcMagHdg = 90;
    in.flight.FromLeg = TestLeg({"FROM", 50, one.fromLon});
    const double begun = PredictionRun(in).DistFlown;
    PredictionRun run(in);
    while (run.PassedLeg < run.PredLegs.Last() - 1 && run.Pass()) {
    }
    EXPECT_NEAR(run.DistFlown - begun, one.miles, 5);
  }
}

// Straight, as the aircraft does, and not out to the course first.
TEST(PredictionRun, FliesToAFixWithACourseFromAsideAndFromBeyondIt) {
  for (const double course : {30, 150, 190, 225, 270, 315, 350}) {
    RunInputs in = TestInputs(TestLegs({{"WPA", 50, 10},
                                        {"WPB", 50, 11, 0, 0, kLegCourse},
                                        {"WPC", 50, 13},
                                        {"BBBB", 50, 16, 500, 0, kTestDestination}}));
    InFlight(in, 50, 10, 33000, kCruisePhase, 2);
    in.aircraft.AcMagHdg = 90;
    in.flight.FromLeg = in.FlightLegs[1];
    Assign(in.FlightLegs[2].InbdCourse, 10 * Norm360(course + 180));
    const double begun = PredictionRun(in).DistFlown;
    PredictionRun run(in);
    while (run.PassedLeg < 2 && run.Pass()) {
    }
    EXPECT_NEAR(run.DistFlown - begun, 38.6, 1) << course;
  }
}

// After a sharp turn onto a leg of 5 NM its fix lies about as far from the middle of the turn as the aircraft does.
TEST(PredictionRun, DoesNotCircleAFix) {
  const struct {
    double lat, lon, track;
  } cases[] = {{48.0375, 16.7716, 170}, {47.9750, 16.7716, 200}, {48.0000, 16.8000, 210}, {47.9500, 16.7716, 240}};
  for (const auto& one : cases) {
    RunInputs in = TestInputs(
        TestLegs({{"WPA", 48.0156, 16.8459}, {"WPB", 48.0517, 16.7369}, {"BBBB", 50, 5, 500, 0, kTestDestination}}));
    InFlight(in, one.lat, one.lon, 23000, kCruisePhase, 2);
    in.SetData.CruiseAlt = 23000;
    in.aircraft.AcMagHdg = one.track;
    in.flight.FromLeg = in.FlightLegs[1];
    const double begun = PredictionRun(in).DistFlown;
    PredictionRun run(in);
    while (run.PassedLeg < 2 && run.Pass()) {
    }
    EXPECT_LT(run.DistFlown - begun, 60) << one.track;
  }
}

// At 450 kt a turn by 90 degrees takes 80 s.
TEST(PredictionRun, TurnsAsTheAircraftDoes) {
  const struct {
    const char* what;
    int16_t code;
    double course, seconds;
  } cases[] = {{"the short way", kLegHeading, 0, 80},
               {"to the left", kLegHeading | kLegLeftTurn, 0, 80},
               {"to the right", kLegHeading | kLegRightTurn, 0, 240},
               {"back to a fix 38.6 NM behind", kLegDirectTo, 270, 485}};
  for (const auto& one : cases) {
    RunInputs in = TestInputs(TestLegs({{"WPA", 50, 9},
                                        {"WPB", 50, 10, 0, 0, one.code},
                                        {"WPC", 50, 8, 0, 0},
                                        {"BBBB", 50, 1, 500, 0, kTestDestination}}));
    InFlight(in, 50, 11, 33000, kCruisePhase, 2);
    in.aircraft.AcMagHdg = 90;
    in.aircraft.AcIAS = 267;
    in.aircraft.AcGroundSpeed = 450;
    in.flight.FromLeg = TestLeg({"FROM", 50, 11});
    in.FlightLegs[2].Course = static_cast<float>(one.course);
    EXPECT_NEAR(Fly(in).PredLegs[2].Eta * 10, one.seconds, 25) << one.what;
  }
}

TEST(PredictionRun, ReachesALimitBeforeTheTurnAtItsFix) {
  for (const char* approach : {"ILS", "VOR"}) {
    RunInputs in = TestInputs(TestLegs({{"WPA", 50, 9},
                                        {"WPB", 50, 12},
                                        {"WPC", 50, 16, -15000, kTestArrival, kLegBelow},
                                        {"BBBB", 49, 15.5, 500, 0, kTestDestination}}));
    in.SetData.ApprName = approach;
    EXPECT_NEAR(Fly(in).PredLegs[3].Alt, 15000, 700) << approach;
  }
}

// WPC has no altitude, and the path to WPD passes it at 28200 ft.
TEST(PredictionRun, TheAltitudeAtAFixOfTheDescentDependsNeitherOnTheApproachNorOnTheMoment) {
  const struct {
    double lon, altitude;
    int phase;
  } moments[] = {{12.4, 33000, kCruisePhase}, {12.7, 31450, kDescentPhase}, {12.9, 29260, kDescentPhase}};
  for (const char* approach : {"ILS", "VOR"}) {
    for (const auto& [lon, altitude, phase] : moments) {
      RunInputs in = TestInputs();
      InFlight(in, 50.3, lon, altitude, phase, 3);
      in.aircraft.AcMagHdg = 90;
      in.SetData.ApprName = approach;
      const PredictionRun run = Fly(in);
      EXPECT_NEAR(run.PredLegs[3].Alt, 28200, 200) << approach << " from " << altitude;
      EXPECT_NEAR(run.PredLegs[4].Alt, 6000, 300) << approach << " from " << altitude;
    }
  }
}

// VERT REV chooses the speed limit by it.
TEST(PredictionRun, AnAirwayBeforeTheTopOfClimbIsOfTheClimb) {
  RunInputs in = TestInputs();
  for (int row = 1; row <= 3; ++row) in.FlightLegs[row].Kind = kKindsPerAirway;
  const PredictionRun run = Fly(in);
  std::vector<int> phases;
  for (int row = 1; row <= 4; ++row) phases.push_back(run.PredLegs[row].Phase);
  EXPECT_THAT(phases, ElementsAre(kClimbPhase, kCruisePhase, kDescentPhase, kDescentPhase));
}

TEST(PredictionRun, TellsWhereAConstraintIsMissed) {
  struct Case {
    const char* what;
    int leg;
    float altitude;
    int16_t code, phase;
    double lowest, highest;  // PredAlt in 10 ft
  };
  // WPA lies 38.6 NM behind the runway and is passed at 15000 to 16000 ft.
  const Case cases[] = {
      {"too low in the climb", 1, -20000, kLegAbove | kLegAboveToo, kClimbPhase, 1500, 1600},
      {"high enough", 1, -10000, kLegAbove | kLegAboveToo, kClimbPhase, 0, 0},
      {"below a limit", 1, -20000, kLegBelow, kClimbPhase, 0, 0},
      {"far above a lower limit in the descent", 3, -10000, kLegAbove | kLegAboveToo, kDescentPhase, 0, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    RunInputs in = TestInputs();
    in.FlightLegs[c.leg].AltCstr = c.altitude;
    in.FlightLegs[c.leg].Code |= c.code;
    in.FlightLegs[c.leg].Phase = c.phase;
    const PredictionRun run = Fly(in);
    EXPECT_GE(run.PredLegs[c.leg].PredAlt, c.lowest);
    EXPECT_LE(run.PredLegs[c.leg].PredAlt, c.highest);
  }

  // 19 NM before WPC it is too late for 10000 ft: the aircraft loses 4000 ft a minute.
  RunInputs in = TestInputs();
  InFlight(in, 50.3, 12.5, 33000, kCruisePhase, 3);
  in.FlightLegs[3].AltCstr = -10000;
  in.FlightLegs[3].Phase = kDescentPhase;
  EXPECT_NEAR(Fly(in).PredLegs[3].PredAlt, 2270, 40);

  // So it is in the climb.
  in = TestInputs();
  InFlight(in, 50, 8.5, 25000, kClimbPhase, 1);
  in.FlightLegs[1].AltCstr = -10000;
  in.FlightLegs[1].Phase = kClimbPhase;
  EXPECT_NEAR(Fly(in).PredLegs[1].PredAlt, 2000, 60);
}

// Bytes as the display programs read them, little-endian.
TEST(PathRecords, TheDepartureRunwayByteForByte) {
  RunInputs in = TestInputs();
  in.SetData.OrigRwyLength = 1.5F;
  in.OutRec.InbdCourse = 0x1234;  // what the plan file before left there
  const PredictionRun run(in);

  std::string expected(3, '\0');                         // type
  expected += "AAAA09                ";                  // airport and runway
  expected += std::string(8, '\0');                      // offset, missed and predicted altitude
  expected += " RWY09  ";                                // ident
  expected += std::string("\0\0\0\0\0\0\x49\x40", 8);    // 50 north
  expected += std::string("\0\0\0\0\0\0\x20\x40", 8);    // 8 east
  expected += std::string(4, '\0');                      // frequency
  expected += std::string("\0\0\0\0\0\x80\x56\x40", 8);  // runway course 90
  expected += std::string(4, '\0');                      // course
  expected += std::string("\0\0\xC0\x3F", 4);            // runway length 1.5
  expected += std::string("\0\0\x96\x43", 4);            // elevation 300
  expected += std::string(34, '\0');                     // distances, label, kind, code, time, phase, variation
  expected += std::string("\x34\x12\0\0", 4);            // the course carried over, and no speed
  ASSERT_EQ(expected.size(), 119u);
  EXPECT_EQ(run.path.Bytes().substr(0, 119), expected);
  EXPECT_EQ(run.path.Bytes().substr(119, 119), expected);  // written twice
}

TEST(PathRecords, FieldsThatAWriterLeavesAloneAreCarriedOver) {
  RunInputs in = TestInputs();
  in.FlightLegs[2].Name = "*ISDI";
  const PredictionRun run = Fly(in);
  const std::vector<LegRec> records = Records(run);
  const auto find = [&records](std::string_view ident) {
    return std::find_if(records.begin(), records.end(), [ident](const LegRec& r) { return r.Ident == ident; });
  };

  const auto fix = find("WPB"), top = find("T/D");
  ASSERT_NE(fix, records.end());
  EXPECT_EQ(fix->Spare.Full(), "*DI ");
  EXPECT_EQ(fix->Extra, 0);
  EXPECT_EQ(find("WPA")->Extra, -1);
  EXPECT_EQ(fix->AltCstr, 33000);
  EXPECT_EQ(fix->InbdCourse, in.FlightLegs[2].InbdCourse);

  // The pair behind WPB keeps its label, code and time; the second record differs by its ident alone.
  ASSERT_NE(top, records.end());
  EXPECT_EQ(top->Spare.Full(), "*DI ");
  EXPECT_EQ(top->Code, fix->Code);
  EXPECT_EQ(top->Eta, fix->Eta);
  EXPECT_GT(top->LegDist, 0);
  LegRec second = *top;
  second.Ident = "";
  EXPECT_EQ(Pack(second), Pack(*(top + 1)));

  EXPECT_EQ(records.back().Ident.Full(), " RWY    ");
  EXPECT_EQ(records.back().Name.Trim(), "BBBB09");
}

TEST(PathRecords, BeginAtTheFixThatARadialLeadsTo) {
  for (const std::string_view kind : {"*ISIB", "*ISOB", "*ISIB;ov"}) {
    RunInputs in = TestInputs();
    InFlight(in, 50, 9.5, 33000, kCruisePhase, 2);
    ChooseRadial(in.FlightLegs[2], kind, 770);
    const std::vector<LegRec> records = Records(Fly(in));
    EXPECT_EQ(records[1].Ident, " RWY09") << kind;
    EXPECT_EQ(records[2].Ident, "WPB") << kind;
    for (size_t i = 2; i < records.size(); ++i) ASSERT_GT(records[i].Lon, 10.9) << kind << " " << i;
  }
}

TEST(PredictionRun, AGapIsMarkedAndCrossed) {
  RunInputs in = TestInputs(TestLegs({{"WPA", 50, 9},
                                      {"\b\b\b\b\b", 0, 0, 0, 0, 0},
                                      {"WPC", 50.3, 13},
                                      {"WPD", 50, 15, -6000, kTestArrival},
                                      {"BBBB", 50, 16, 500, 0, kTestDestination}}));
  const PredictionRun run = Fly(in);
  const std::vector<LegRec> records = Records(run);
  const auto gap = std::find_if(records.begin(), records.end(), [](const LegRec& r) { return r.Ident == "DIS/CO"; });
  ASSERT_NE(gap, records.end());
  EXPECT_EQ(gap->Lat, 50);  // at WPA
  EXPECT_EQ(gap->Lon, 9);
  EXPECT_GT((gap + 2)->Lon, 12.9);  // and on from WPC
  EXPECT_EQ(run.PseudoLegs[run.PseudoLegs.Last()].Ident, "(DECEL)");
}

TEST(PredictionRun, LegsWithoutAPositionAddNoDistance) {
  RunInputs in = TestInputs();
  const double whole = Fly(in).PlanRemain;
  in.FlightLegs.Insert(3, TestLeg({"(MANUAL)", 0, 0, 0, 0, 0}));
  in.FlightLegs.Insert(1, TestLeg({"(1500)", 0, 0, -1500, 1, kLegAltitude}));
  in.FlightLegs[1].Course = static_cast<float>(in.SetData.OrigRwyCourse);
  for (const int16_t heading : {int16_t{0}, int16_t{kLegHeading}}) {
    in.FlightLegs[1].Code |= heading;
    const PredictionRun run = Fly(in);
    EXPECT_NEAR(run.PlanRemain, whole, 0.1);
    EXPECT_NEAR(run.PredLegs[1].Alt, 1517, 17);  // passed as soon as the climb is there, at 33 ft a second
    EXPECT_LT(run.DistFlown, 400);
  }
}

TEST(PredictionRun, AManualLegThatIsFlownNowIsSteppedOver) {
  RunInputs in = TestInputs();
  in.FlightLegs.Insert(3, TestLeg({"(MANUAL)", 0, 0, 0, 0, 0}));
  InFlight(in, 50.3, 11.5, 33000, 2, 3);
  EXPECT_LT(Fly(in).DistFlown, 400);
}

// Below 3000 ft with the altitude leg active, whatever segment its legs belong to. From the runway to the last fix are
// 23 NM.
TEST(PredictionRun, AGoAroundIsFlownBeyondItsAltitudeLeg) {
  for (const int16_t kind : {int16_t{0}, kKindApproach}) {
    RunInputs in = TestInputs(TestLegs({{"BBBB09", 50, 16, 500, 0, kTestDestination},
                                        {"(3000)", 0, 0, -3000, kind, kLegAltitude},
                                        {"M1", 50, 16.3, 0, kind},
                                        {"M2", 50.2, 16.5, -5000, kind}}));
    InFlight(in, 50, 16.02, 900, 5, 2);
    in.flight.GoAroundMode = true;
    const PredictionRun run = Fly(in);
    EXPECT_EQ(run.PassedLeg, 4) << kind;
    EXPECT_LT(run.DistFlown - PredictionRun(in).DistFlown, 25) << kind;
  }
}

// 4 NM before the threshold and on the runway behind it: the fuel lasts as long as the aircraft has still to fly.
TEST(PredictionRun, ALandingAircraftIsNotSentBackToItsOrigin) {
  for (const double altitude : {1400.0, 510.0}) {
    RunInputs in = TestInputs();
    InFlight(in, 50, altitude > 1000 ? 15.9 : 16.01, altitude, 4, 5);
    const PredictionRun run = Fly(in);
    EXPECT_LT(run.DistFlown - PredictionRun(in).DistFlown, 10) << altitude;
    EXPECT_GT(run.LegFuel[5], 29500) << altitude;
  }
}

// The origin lies more than 190 NM away. Another approach has been typed, 39 NM out and back, or another destination.
TEST(PredictionRun, AfterALandingTheNextFlightBeginsWhereTheAircraftStands) {
  for (const auto& [longitude, miles] : {std::pair(16, 80), {13, 116}}) {
    RunInputs in = TestInputs();
    in.FlightLegs = TestLegs({{"WPE", 50, 15}, {"BBBB", 50, 16, 500, 0, kTestDestination}});
    InFlight(in, 50, longitude, 500, kClimbPhase, 1);
    in.aircraft.OnGround = in.aircraft.LinkActive = true;
    in.aircraft.AcRadarAlt = in.aircraft.AcIAS = 0;
    in.SetData.FlightBegun = 1;
    EXPECT_NEAR(Fly(in).DistFlown, miles, 15);
  }
}

// From WPA on eastwards to 20 NM from a station, and on to 30 NM from the same one.
TEST(PredictionRun, DmeLegsEndWhereTheAircraftFirstCrossesTheirCircles) {
  const struct {
    const char* what;
    double lat, lon;       // of the station
    double first, second;  // NM behind WPA
  } cases[] = {{"at WPA", 50, 9, 20, 30},
               {"38.6 NM ahead", 50, 10, 18.6, 68.6},
               {"10 NM behind", 50, 8.74, 10, 20},
               {"10 NM aside", 50.167, 9, 17.3, 28.3}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    RunInputs in = TestInputs();
    for (const auto& [row, miles] : {std::pair(2, 20), {3, 30}}) {
      in.FlightLegs.Insert(row, TestLeg({"DKB", one.lat, one.lon, 0, 0, kLegDme}));
      in.FlightLegs[row].Dme = static_cast<float>(-miles);
    }
    MeasureTestLegs(in.FlightLegs);
    const List<LegRec> legs = Fly(in).PredLegs;
    EXPECT_EQ(legs[2].Ident, "(DKB-20)");
    EXPECT_EQ(legs[2].Dme, 20);
    EXPECT_NEAR(Apart(legs[1], legs[2]), one.first, 0.5);
    EXPECT_EQ(legs[3].Ident, "(DKB-30)");
    EXPECT_NEAR(Apart(legs[1], legs[3]), one.second, 0.5);
    EXPECT_GT(legs[3].Eta, legs[2].Eta);
  }
}

struct HoldCase {
  char entry;
  double seconds;  // of the whole pattern
};

// At 220 kt and 10000 ft the true airspeed is 255 kt: half a circle at 17 degrees of bank takes 138 s, of which the
// last 5 degrees are cut off, and each straight leg 60 s. The inbound leg stays on the fix.
TEST(PredictionRun, FliesAHoldOnce) {
  const HoldCase cases[] = {{'D', 2 * 133 + 2 * 61}, {'P', 0}, {'T', 0}};
  for (const HoldCase& c : cases) {
    SCOPED_TRACE(c.entry);
    RunInputs in = TestInputs();
    in.SetData.CruiseAlt = 10000;
    in.FlightLegs.Insert(3, TestLeg({"WPB", 50.3, 11, 0, 0, kLegHold}));
    HoldRec& hold = in.flight.HoldData;
    hold.InboundCourse = 77;
    hold.Turn = "R";
    hold.LegTime = 1;
    hold.Speed = 220;
    hold.Entry = std::string(1, c.entry);
    const PredictionRun run = Fly(in);

    const std::vector<LegRec> records = Records(run);
    const auto fix = std::find_if(records.begin(), records.end(),
                                  [](const LegRec& r) { return r.Ident == "WPB" && r.Code == kLegHold; });
    ASSERT_NE(fix, records.end());
    // The distance flown does not grow in the hold.
    const auto end = std::find_if(fix, records.end(), [&](const LegRec& r) { return r.DistToGo != fix->DistToGo; });
    double farthest = 0;
    for (auto record = fix; record != end; ++record) farthest = std::max(farthest, Apart(*record, *fix));
    const auto steps = end - fix - 1;
    if (c.seconds != 0) {
      EXPECT_NEAR(steps, c.seconds, 4);
    }
    EXPECT_GT(steps, 300);
    EXPECT_LT(steps, 900);
    EXPECT_LT(farthest, 12);
    EXPECT_EQ(run.PseudoLegs[run.PseudoLegs.Last()].Ident, "(DECEL)");  // the flight goes on behind it
  }
}

// It is met in passing, and flown level up to its fix.
TEST(PredictionRun, AnAltitudeAboveTheWayDownDoesNotDelayTheDescent) {
  RunInputs in = TestInputs();
  const double top = Fly(in).TodDistDone;
  in.FlightLegs[3].AltCstr = -32000;
  const PredictionRun run = Fly(in);
  EXPECT_NEAR(run.TodDistDone, top, 1);
  EXPECT_EQ(run.PredLegs[3].Alt, 32000);
}

// The aircraft climbs on in the pattern, or goes down to a limit there. The next fix lies 12 NM farther.
TEST(PredictionRun, GoesOnFromTheLevelReachedInAHold) {
  const struct {
    const char* name;
    float limit;
    int phase;  // climb: from the runway, else in the hold at 33000 ft
  } cases[] = {{"climb", 0, kClimbPhase}, {"descent", -20000, kDescentPhase}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    RunInputs in = TestInputs(TestLegs({{"WPA", 50, 8.4, c.limit},
                                        {"WPA", 50, 8.4, c.limit, 0, kLegHold},
                                        {"WPB", 50, 8.7},
                                        {"WPC", 50, 12},
                                        {"BBBB", 50, 16, 500, 0, kTestDestination}}));
    HoldRec& hold = in.flight.HoldData;
    hold.FixLat = 50;
    hold.FixLon = 8.4;
    hold.LegTime = 2;
    hold.Speed = 220;
    if (c.phase != kClimbPhase) {
      InFlight(in, 50, 8.4, 33000, c.phase, 2);
      hold.Active = true;
    }
    const PredictionRun run = Fly(in);
    const int32_t before = c.phase == kClimbPhase ? run.PredLegs[1].Alt : 33000, reached = run.PredLegs[2].Alt;
    EXPECT_GT(std::abs(reached - before), 9000);
    EXPECT_NEAR(run.PredLegs[3].Alt, reached, 5000);
    if (c.phase == kClimbPhase) {
      EXPECT_EQ(run.PseudoLegs[1].Ident, "(LIM)") << "passed in the hold";
    }
  }
}

TEST(PredictionRun, AHoldBeforeALastManualLegEndsTheFlight) {
  RunInputs in = TestInputs();
  in.FlightLegs.Resize(2);
  in.FlightLegs.Add(TestLeg({"WPB", 50.3, 11, 0, 0, kLegHold}));
  in.FlightLegs.Add(TestLeg({"(MANUAL)", 0, 0, 0, 0, 0}));
  const PredictionRun run = Fly(in);
  EXPECT_LT(run.DistFlown, 130);
  EXPECT_LT(run.PeakAlt, 100000);  // not out of time
}

TEST(PredictionRun, GivesUpWhenTheTimeIsOver) {
  RunInputs in = TestInputs();
  in.memory.PrevRunDist = 0;
  in.FlightLegs = TestLegs({{"WPA", 50, 9}, {"FAR", 50, 60}, {"FARTHER", 50, 110}, {"END", 50, 120}});
  const PredictionRun run = Fly(in);
  EXPECT_GT(run.PredTime, 5000);
  EXPECT_LT(run.PredTime, 5020);
  EXPECT_EQ(run.in.memory.PredMaxAlt, 100100);
}

// Both lie between the top of descent and an altitude far above the way down, to which the aircraft sinks first.
TEST(PredictionRun, TheDescentGoesOnOnceItHasBegun) {
  RunInputs in = TestInputs(TestLegs({{"WPA", 50, 9},
                                      {"WPB", 50, 14.6},
                                      {"WPC", 50, 15.2, -20'000, kTestArrival},
                                      {"BBBB", 50, 16, 500, 0, kTestDestination}}));
  const PredictionRun run = Fly(in);
  EXPECT_NEAR(run.PredLegs[2].Alt, 20'000, 200);
}

TEST(PredictionRun, AHoldIsFlownNoLowerThanItsLowerLimit) {
  constexpr int kAtOrAbove = kLegAbove | kLegAboveToo;
  RunInputs in = TestInputs(TestLegs({{"WPA", 50, 9},
                                      {"WPB", 50, 15.2, -15'000, kTestArrival, kAtOrAbove},
                                      {"WPB", 50, 15.2, -15'000, kTestArrival, kLegHold | kAtOrAbove},
                                      {"BBBB", 50, 16, 500, 0, kTestDestination}}));
  in.flight.HoldData.LegTime = 1;
  in.flight.HoldData.Speed = 220;
  in.flight.HoldData.Turn = "R";
  in.flight.HoldData.InboundCourse = 90;
  const PredictionRun run = Fly(in);
  EXPECT_NEAR(run.PredLegs[3].Alt, 15'000, 300);
}

// It lies above the cruise level, behind a limit for which the aircraft has to come down a little.
TEST(PredictionRun, ALimitAboveTheCruiseBeginsNoDescent) {
  const auto top = [](float above) {
    RunInputs in = TestInputs(TestLegs({{"WPA", 50, 9},
                                        {"WPB", 50, 11, -10'000},
                                        {"WPC", 50, 11.5, above, 0, kLegBelow},
                                        {"BBBB", 50, 16, 500, 0, kTestDestination}}));
    in.SetData.CruiseAlt = 11'000;
    InFlight(in, 50, 9.1, 11'000, kCruisePhase, 2);
    return Fly(in).TodDistDone;
  };
  EXPECT_NEAR(top(-25'000), top(0), 2);
}

}  // namespace
