/*
 * Flies a simulated aircraft along plans and checks which leg is active, how near the aircraft
 * keeps to the path and where each leg ends. Some tests place the aircraft and run a single
 * UpdateGuidance; others fly on with FlyTo or FlyUntil, while a watch function gathers the
 * greatest or least value on the way. Everything runs on the shared plan, SetData, flight and
 * guidance.Memory. The memory keeps where the active leg began, so loops that fly similar plans
 * again clear it first, or the beginning from the run before could still count.
 */
#include "mcdu/guidance/lateral/sequencing.h"

#include <numbers>
#include <utility>

#include "mcdu/guidance/state.h"
#include "mcdu/guidance/test_aircraft.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kEquator = 1e-4;  // deg; a latitude of 0 means no position

struct SequencingTest : GuidanceTest {
  // Flies the plan to its last fix. The greatest distance from the legs in NM; the turns onto them are left out.
  double FlyPlan() {
    // At 440 kt the first 24 NM after a change of leg are left out, at 140 kt about 8.
    const double rollOut = flown.speed / 18;  // NM
    GeoPoint turn = AircraftPosition();
    double aside = 0;
    int active = SetData.ActiveLeg;
    watch = [&] {
      const List<LegRec>& legs = plan.FlightLegs;
      // The place where the active leg changed is the centre of the stretch that is left out. The
      // first leg is not measured at all.
      if (SetData.ActiveLeg != active) turn = AircraftPosition();
      active = SetData.ActiveLeg;
      if (active < 2 || DistanceTo(turn) < rollOut) return;
      const double cross = Steer(PointOf(legs[active - 1]), PointOf(legs[active]), legs[active].Offset).cross;
      aside = std::max(aside, std::abs(cross));
    };
    const LegRec& last = plan.FlightLegs[plan.FlightLegs.Last()];
    // The last leg is never passed, so the flight ends by distance and not by a change of
    // ActiveLeg.
    const double seconds = FlyUntil([&] { return DistanceTo(PointOf(last)) < 0.5; });
    EXPECT_LT(seconds, 20000);
    EXPECT_EQ(SetData.ActiveLeg, plan.FlightLegs.Last());
    return aside;
  }
};

TEST_F(SequencingTest, FollowsThePlan) {
  struct Case {
    std::string name;
    std::vector<TestLeg> planned;
    double speed;
  };
  const int overfly = kLegFromDatabase | kLegOverfly;
  // The cases take in sharp turns, fixes to be flown over, the jump of longitude from -180 to 180,
  // and the poles, where the course changes quickly along a straight way.
  for (const Case& c : std::vector<Case>{
           {"straight and bent", {{"A", 50, 9}, {"B", 50.3, 11}, {"C", 50.3, 13}, {"D", 50, 15}, {"E", 50, 16}}, 440},
           {"sharp turns", {{"A", 50, 9}, {"B", 51, 9}, {"C", 50.3, 10}, {"D", 51.5, 10.2}, {"E", 50, 10.5}}, 440},
           {"overfly", {{"A", 50, 9}, {"B", 50, 10, overfly}, {"C", 51, 10, overfly}, {"D", 51, 12}}, 440},
           {"west over the date line", {{"A", 10, -179}, {"B", 10.5, 179.5}, {"C", 12, 179}, {"D", 12, -178}}, 440},
           {"over the north pole", {{"A", 85, 20}, {"B", 86, 180}, {"C", 84, -150}}, 440},
           {"beside the north pole", {{"A", 88, 0}, {"B", 89.5, 90}, {"C", 89, 170}, {"D", 86, -120}}, 440},
           {"over the south pole", {{"A", -88, 0}, {"B", -87, 179}, {"C", -85, 100}}, 440},
           {"slow", {{"A", 50, 8.5}, {"B", 50.3, 8.5}, {"C", 50.3, 9.2}, {"D", 49.9, 9.2}}, 140}}) {
    // The aircraft starts one degree of longitude west of the first fix, but over the north pole
    // it starts at the fix itself.
    const double lonOfStart = c.planned[0].lon - (c.name == "over the north pole" ? 0 : 1);
    SetPlan(c.planned);
    flown.speed = c.speed;
    flown.Place(c.planned[0].lat, lonOfStart, 90);
    SetOrigin(c.planned[0].lat, lonOfStart);
    EXPECT_LT(FlyPlan(), 0.5) << c.name;
  }
}

TEST_F(SequencingTest, JoinsTheLegFromAside) {
  SetPlan({{"A", 50, 8}, {"B", 50, 12}}, 2);
  SetOrigin(50, 7);
  flown.speed = 440;
  // About 18 NM to the left of the leg and heading away from it. A positive cross lies to the
  // right, so overshoot grows only once the aircraft has gone through the path.
  flown.Place(50.3, 8.1, 300);
  double overshoot = 0;
  FlyUntil([&] {
    overshoot = std::max(overshoot, Steer({50, 8}, {50, 12}, 0).cross);
    return aircraft.AcLon > 10;
  });
  EXPECT_LT(overshoot, 0.3);
  EXPECT_NEAR(Steer({50, 8}, {50, 12}, 0).cross, 0, 0.1);
}

TEST_F(SequencingTest, FliesAnOffsetToTheRight) {
  // At 89 degrees the two points lie on nearly opposite sides of the pole, some 118 NM apart, so
  // the path begins on a track of about 10 and the offset is measured about halfway.
  for (const double lat : {50.0, 89.0}) {
    SetPlan({{"A", lat, 8}, {"B", lat, lat < 80 ? 12.0 : 170.0}}, 2);
    plan.FlightLegs[2].Offset = 5;
    flown.speed = 300;
    flown.Place(lat, 8, lat < 80 ? 90 : 10);
    FlyUntil([&] { return Steer({lat, 8}, PointOf(plan.FlightLegs[2]), 0).along > 60; });
    // Steer gets no offset here, so its cross is the distance from the leg itself and has to be
    // the 5 NM of the parallel path.
    EXPECT_NEAR(Steer({lat, 8}, PointOf(plan.FlightLegs[2]), 0).cross, 5, 0.2) << lat;
  }
}

TEST_F(SequencingTest, BeginsTheTurnBeforeTheFix) {
  const int overfly = kLegFromDatabase | kLegOverfly, above = kLegFromDatabase | kLegAbove | kLegAboveToo;
  struct Case {
    std::string name;
    double speed;
    TestLeg fix, next;
    double anticipation;
  };
  // The room for a turn grows with the square of the speed: from 250 to 440 kt that is a factor of
  // 3.1, as from 1.96 to 6.06 NM. The way back would need endless room, and 10 NM is where it
  // stops.
  for (const Case& c : std::vector<Case>{
           {"90 degrees", 440, {"FIX", kEquator, 1}, {"NEXT", 1, 1}, 6.06},
           {"90 degrees, slower", 250, {"FIX", kEquator, 1}, {"NEXT", 1, 1}, 1.96},
           {"straight on", 440, {"FIX", kEquator, 1}, {"NEXT", kEquator, 2}, 0.3},
           {"back", 440, {"FIX", kEquator, 1}, {"NEXT", kEquator, 0}, 10},
           {"overfly", 440, {"FIX", kEquator, 1, overfly}, {"NEXT", 1, 1}, 0.4},
           {"a gap behind it", 440, {"FIX", kEquator, 1}, {"---"}, 0.3},
           {"constraint on the approach", 250, {"FIX", kEquator, 1, 1, 3000, 1600}, {"NEXT", 1, 1}, 0.6},
           {"the same on an intercept", 250, {"CIFIX", kEquator, 1, 1, 3000, 1600}, {"NEXT", 1, 1}, 1.5},
           {"at or above on the approach", 250, {"FIX", kEquator, 1, above, 3000, 1600}, {"NEXT", 1, 1}, 1.96}}) {
    flown.speed = c.speed;
    for (const double before : {0.05, -0.05}) {
      SetPlan({{"START", kEquator, 0.01}, c.fix, c.next, {"END", 20, 20}}, 2);
      // A degree is 60 NM here. For 6.06 NM the aircraft stands first 6.11 and then 6.01 NM before
      // the fix, and only the second place may pass it.
      flown.Place(kEquator, 1 - (c.anticipation + before) / 60, 90);
      UpdateGuidance();
      EXPECT_EQ(SetData.ActiveLeg, before > 0 ? 2 : 3) << c.name;
    }
  }
}

TEST_F(SequencingTest, LandsStraightAheadBeyondTheThreshold) {
  SetPlan({{"FAF", 51, 10.85, 1, 3000, 1600}, {"RW27", 51, 10.55, 1, 550, 1600}, {"EXXB27", 51, 10.55, 8}});
  flown.speed = 135;
  flown.Place(51, 10.9, 270, 3000);
  // This is about 0.75 NM beyond the threshold. RW27 and the destination share one place, so
  // RowOfBeginning goes back to FAF for a direction; without that the track would lead back to the
  // runway.
  FlyUntil([] { return aircraft.AcLon < 10.53; }, 1000);
  EXPECT_EQ(Active(), "EXXB27");
  EXPECT_NEAR(flight.GuidanceTrack, 270, 1);
  EXPECT_TRUE(guidance.Memory.LastLegPassed);
}

TEST_F(SequencingTest, RemembersWhatItPassed) {
  // Eta counts in tens of seconds, so 8639.5 is rounded up to 8640 and does not start again at 0.
  aircraft.SimTime = 86395;  // the last minute of the day
  side.CurrentPage = "LEGS";
  SetPlan({{"ONE", kEquator, 1, kLegOverfly}, {"TWO", kEquator, 2}});
  plan.FlightLegs[1].Alt = 9000;
  plan.FlightLegs[1].PredAlt = 900;
  flown.Place(kEquator, 0.999, 90, 8000);
  UpdateGuidance();
  EXPECT_EQ(flight.FromLeg.Ident, "ONE");
  // The FROM waypoint carries the altitude at which it was passed in place of a constraint.
  EXPECT_EQ(flight.FromLeg.AltCstr, 8000);
  EXPECT_EQ(flight.FromLeg.PredAlt, 0) << "F-PLN would show it";
  EXPECT_EQ(flight.FromLeg.Eta, 8640);
  EXPECT_EQ(plan.FlightLegs[1].Alt, 0);
  EXPECT_TRUE(predictions.PredictionsDue);
  EXPECT_THAT(unitRecorder.calls, testing::Contains("ShowPage LEGS"));
}

TEST_F(SequencingTest, NothingIsPassedOnTheGround) {
  SetPlan({{"ONE", kEquator, 1}, {"TWO", kEquator, 2}});
  // The aircraft stands right on ONE, so being on the ground is what keeps the leg from ending.
  flown.Place(kEquator, 1, 90);
  aircraft.OnGround = true;
  UpdateGuidance();
  EXPECT_EQ(Active(), "ONE");
  flight = {};
  aircraft = {};  // before the first poll nothing is known of the aircraft
  UpdateGuidance();
  EXPECT_EQ(Active(), "ONE");
  EXPECT_EQ(flight.FlightPhase, 0);
}

TEST_F(SequencingTest, CatchesUpAfterALostLink) {
  SetPlan({{"ONE", kEquator, 1}, {"TWO", kEquator, 2}, {"THREE", kEquator, 3}, {"FOUR", kEquator, 4}});
  // The origin gives the first leg a beginning, from which ONE lies behind. A leg that began at
  // the aircraft could not be past its end.
  SetOrigin(0.001, 0.5);
  flown.Place(kEquator, 3.5, 90);
  // One cycle passes three legs here; FlyActiveLeg allows up to eight.
  UpdateGuidance();
  EXPECT_EQ(Active(), "FOUR");
}

// A fix moved, or another in its place, that lies behind on the way from the fix passed last.
TEST_F(SequencingTest, AnEditUnderWayMakesNoFixPassed) {
  for (const TestLeg& edited : {TestLeg{"NEW", 50.05, 9.3}, {"TWO", 50.05, 9.3}}) {
    SetPlan({{"ONE", 50, 8}, {"TWO", 50, 10}, {"THREE", 50, 12}});
    SetOrigin(50, 7);
    flown.Place(50, 7.9, 90);
    FlyUntil([] { return aircraft.AcLon > 9.5; });
    // The aircraft is at 9.5 and the new fix at 9.3. CanJoin refuses the way from ONE, so the leg
    // begins at the aircraft, which turns back to the fix instead of passing it.
    plan.FlightLegs[2] = MakeLeg(edited);
    FlyTo("THREE");
    // THREE has just become active, so this is how near the aircraft came before the edited fix
    // was passed.
    EXPECT_LT(DistanceTo(PointOf(plan.FlightLegs[2])), 4) << edited.ident;
  }
}

TEST_F(SequencingTest, SpecialLegsEndByTheirOwnRules) {
  const int heading = 1 | kLegHeading, altitude = 321, dme = 1 | kLegDme, course = 1 | kLegCourse;
  for (const double wind : {0, 40}) {
    SCOPED_TRACE(wind);
    // A heading leg ends when the heading is reached, an altitude leg at its altitude and a DME
    // leg when the distance crosses its value. (INTC) has neither a place nor a rule of its own,
    // so it is passed at once.
    SetPlan({{"HDG", kEquator, 1, heading, 0, 1, 30},
             {"(3000)", 0, 0, altitude, 3000, 1},
             {"DME", 1, 0.5, dme, 0, 1},
             {"(INTC)"},
             {"CRS", 2, 3, course, 0, 1, 90},
             {"END", 2, 5}});
    // The minus sign marks a DME leg whose end is still to be found; the distance counts without
    // it.
    plan.FlightLegs[3].Dme = -25;
    flown.Place(kEquator, 0, 90, 1000);
    guidance.WindFrom = 330;
    guidance.WindSpeed = wind;

    FlyTo("(3000)");
    EXPECT_NEAR(TrueHeading(), 30, 1.1);
    // Such a leg has no fix to end at, so its row takes the place where the aircraft was when it
    // ended.
    EXPECT_EQ(plan.FlightLegs[1].Lat, aircraft.AcLat);
    FlyTo("DME");
    EXPECT_NEAR(aircraft.AcAlt, 3000, 50);
    EXPECT_NEAR(TrueHeading(), 30, 1.1);
    const double before = DistanceTo({1, 0.5});
    // The aircraft has to come from outside the 25 NM, because the leg ends on a change of side
    // and not merely within the distance.
    EXPECT_GT(before, 25);
    FlyTo("CRS");
    EXPECT_NEAR(TrueHeading(), 30, 1.1);
    EXPECT_NEAR(GCDistance(aircraft.AcLat, aircraft.AcLon, 1, 0.5), 25, 0.1);
    FlyTo("END");
    // A wind of 40 kt from 330 has about 35 kt across a track of 90, which takes 8 degrees of
    // heading at 250 kt.
    EXPECT_NEAR(TrueHeading(), wind == 0 ? 90 : 82, 1);  // came in on the course, not straight from where it was
    EXPECT_NEAR(aircraft.AcLat, 2, 0.01);
  }
}

TEST_F(SequencingTest, AFixWithACourseIsReachedFromAnySide) {
  constexpr double kCourse = 270, kTurnRoom = 3.5;  // deg, NM; the sharpest turn begins so far before the fix
  const GeoPoint fix{50, 10}, next = Moved(fix, kCourse, 8);
  for (int bearing = 0; bearing < 360; bearing += 15) {
    for (const double distance : {15, 60}) {
      SCOPED_TRACE(testing::Message() << distance << " NM on " << bearing);
      // The aircraft begins 20 NM farther out than START and flies towards it, so it comes to the
      // fix from the bearing under test.
      const GeoPoint start = Moved(fix, bearing, distance), before = Moved(start, bearing, 20);
      SetPlan({{"START", start.Lat, start.Lon},
               {"FIX", fix.Lat, fix.Lon, kLegCourse, 0, kKindApproach, kCourse},
               {"NEXT", next.Lat, next.Lon, kLegFromDatabase, 0, kKindApproach},
               {"END", 50, 7}});
      SetOrigin(before.Lat, before.Lon);
      // Places repeat under the same idents in every run, so the FROM waypoint and the memory of
      // the last run have to go.
      flight = {};
      guidance.Memory = {};
      flown.speed = 250;
      flown.Place(before.Lat, before.Lon, Course(before, start));
      FlyTo("FIX");
      double nearest = distance;
      watch = [&] { nearest = std::min(nearest, DistanceTo(fix)); };
      // Less than the limit means that the fix was passed in time and the aircraft did not circle.
      EXPECT_LT(FlyTo("NEXT", 1800), 1800);
      watch = {};
      EXPECT_LT(nearest, kTurnRoom);
    }
  }
}

TEST_F(SequencingTest, ARadialInIsJoinedBeforeItsFixFromAnywhere) {
  constexpr GeoPoint kFix{kEquator, 1};
  for (const double speed : {200, 450}) {
    for (const double distance : {2, 30}) {
      for (int place = 0; place < 12; ++place) {
        // The whole-number division gives each bearing twice, and the headings run through all
        // twelve multiples of 30. Place 3 has bearing 60 and heading 450 - 360 = 90.
        const double bearing = place / 2 * 60, heading = place * 150 % 360;
        SetPlan({{"FIX", kFix.Lat, kFix.Lon, kLegCourse}, {"END", -2, 1}});
        plan.FlightLegs[1].InbdCourse = 1800;
        plan.FlightLegs[1].Name = kRadialIn;
        const GeoPoint away = Moved(kFix, bearing, distance);
        flown.speed = speed;
        flown.Place(away.Lat, away.Lon, heading);
        SCOPED_TRACE(testing::Message() << speed << " " << distance << " " << bearing << " " << heading);
        // From 2 NM at 450 kt there is no room to turn onto the radial, so the aircraft has to fly
        // out beside it first.
        EXPECT_LT(FlyTo("END", 1800), 1800);
        EXPECT_LT(DistanceTo(kFix), 1);
        // Whatever the start, the aircraft has to come over the fix on about 180, the 1800 tenths
        // set above.
        EXPECT_NEAR(AngleDiff(TrueHeading(), 180), 0, 20);
      }
    }
  }
}

TEST_F(SequencingTest, ARadialOutNeverEnds) {
  SetPlan({{"FIX", kEquator, 1, kLegCourse, 0, 0, 0}, {"END", 5, 5}});
  plan.FlightLegs[1].InbdCourse = 450;
  plan.FlightLegs[1].Name = "*ISOB";
  flown.Place(kEquator, 0.9, 90);
  // FlyRadial gives a radial out a track but no end, so FIX has to be active still after 150 NM.
  FlyUntil([] { return GCDistance(0, 1, aircraft.AcLat, aircraft.AcLon) > 150; });
  EXPECT_EQ(Active(), "FIX");
  EXPECT_NEAR(GCCourse(0, 1, aircraft.AcLat, aircraft.AcLon), 45, 0.2);
}

TEST_F(SequencingTest, TurnsTheNamedWayRound) {
  // TWO lies on a course of about 186. From a track of 90 that is 96 degrees by the right, but the
  // leg asks for the left, 264 degrees.
  SetPlan({{"ONE", kEquator, 1, kLegOverfly}, {"TWO", -1, 0.9, 1 | kLegLeftTurn}, {"END", -3, 1}});
  flown.Place(kEquator, 0.5, 90);
  FlyTo("TWO");
  double north = 0;
  FlyUntil([&] {
    north = std::max(north, aircraft.AcLat);
    return aircraft.AcLat < -0.5;
  });
  EXPECT_GT(north, 0.05);  // to the south by the left: round by the north
}

TEST_F(SequencingTest, AGapLeavesTheHeadingToThePilot) {
  SetPlan({{"ONE", kEquator, 1}, {"---"}, {"TWO", 1, 2}});
  flown.Place(kEquator, 0.5, 90);
  aircraft.PanelBit64 = true;
  FlyTo("");
  FlyUntil([] { return aircraft.AcLon > 1.5; });
  EXPECT_EQ(SetData.ActiveLeg, 2);
  // A track of 0 means that there is none to fly, since KeepHeading returns an empty result.
  EXPECT_EQ(flight.GuidanceTrack, 0);
  EXPECT_EQ(screen.MessageText, "&amSELECT HEADING");
  // The message also stands in the scratchpad, and filling the gap has to take it out of both
  // places.
  side.ScratchText = screen.MessageText;
  RemoveLeg(2);
  UpdateGuidance();
  EXPECT_GT(flight.GuidanceTrack, 0);
  EXPECT_EQ(screen.MessageText, "");
  EXPECT_EQ(side.ScratchText, "");
}

TEST_F(SequencingTest, ADirectToStartsAtItsTurnPoint) {
  SetPlan({{"ONE", kEquator, 1}, {"TWO", kEquator, 2, kLegDirectTo}}, 2);
  flight.FromLeg.Ident = "T-P";
  flight.FromLeg.Lat = 1;
  flight.FromLeg.Lon = 1;
  // KeepStartingPoint leaves a T-P in row 0 alone; another ident would be replaced by the origin.
  plan.FlightLegs[0] = flight.FromLeg;
  flown.Place(1, 1, 90);
  UpdateGuidance();
  EXPECT_NEAR(flight.GuidanceTrack, 135, 0.5);
  // With another FROM waypoint the remembered beginning no longer holds, and BeginningOfLeg
  // settles it anew.
  flight.FromLeg = plan.FlightLegs[1];  // erased
  UpdateGuidance();
  EXPECT_NEAR(flight.GuidanceTrack, 135, 0.5);  // 60 NM aside: cut at 45 degrees
  flown.Place(0.5, 1.5, 90);
  UpdateGuidance();
  EXPECT_NEAR(Steer({kEquator, 1}, {kEquator, 2}, 0).track, flight.GuidanceTrack, 0.01);
}

// High up, from a beacon at the airport, and back once more for the landing, before the beacon or beyond it.
TEST_F(SequencingTest, ATurnBackBeginsBeforeTheApproachFixBehindIt) {
  const GeoPoint beacon{50, 10};
  for (const auto& [miles, back] : {std::pair(7, 5), {7, 8}, {10, 5}, {13, 5}}) {
    // FIRST lies west of the beacon and LAST east of FIRST, so the aircraft, coming from the west,
    // turns back twice. With 7 and 5 NM the last fix is 2 NM before the beacon, with 7 and 8 it is
    // 1 NM beyond.
    const GeoPoint first = Moved(beacon, 270, miles), last = Moved(first, 90, back);
    SetPlan({{"START", 50, 9},
             {"BEACON", beacon.Lat, beacon.Lon},
             {"FIRST", first.Lat, first.Lon, kLegFromDatabase, 0, kKindApproach},
             {"LAST", last.Lat, last.Lon, kLegFromDatabase, 0, kKindApproach}},
            2);
    // START counts as passed, so the leg to the beacon begins there.
    flight.FromLeg = plan.FlightLegs[1];
    guidance.Memory = {};
    flown.speed = 430;
    flown.Place(50, 9, 90, 22000);
    FlyUntil([] { return SetData.ActiveLeg > 2; });
    double nearest = miles;
    watch = [&] { nearest = std::min(nearest, DistanceTo(first)); };
    EXPECT_EQ(Active(), "FIRST") << miles;
    EXPECT_LT(FlyTo("LAST", 1800), 1800) << miles;
    // FIRST must be truly reached: a passage farther aside than kMissed would not do on an
    // approach.
    EXPECT_LT(nearest, kMissed) << miles;
    watch = {};
  }
}

TEST_F(SequencingTest, NoFullCircleLeadsToAFixCloseBehindASharpTurnButForAnApproach) {
  constexpr double kBehind = 80, kMilesPerSecond = 450 / 3600.0;  // NM
  const GeoPoint start{50, 9}, one{50, 10};
  for (const double bank : {25, 15}) {
    for (const auto& [turn, miles] : {std::pair(106, 12), {130, 8}, {180, 12}}) {
      for (const int kind : {0, int{kKindApproach}}) {
        // The aircraft arrives on 90, so TWO and THREE lie on one line after a turn of that many
        // degrees. At 180 they are straight behind it.
        const GeoPoint two = Moved(one, 90 + turn, miles), three = Moved(two, 90 + turn, kBehind);
        SetPlan({{"START", start.Lat, start.Lon},
                 {"ONE", one.Lat, one.Lon},
                 {"TWO", two.Lat, two.Lon, kLegFromDatabase, 0, kind},
                 {"THREE", three.Lat, three.Lon}},
                2);
        flight.FromLeg = plan.FlightLegs[1];
        guidance.Memory = {};
        flown.speed = 450;
        flown.bank = bank;
        flown.Place(start.Lat, start.Lon, 90);
        FlyTo("TWO");
        double nearest = miles;
        watch = [&] { nearest = std::min(nearest, DistanceTo(two)); };
        // At 450 kt a second is an eighth of a mile, which turns the time from the change to TWO
        // into the way flown.
        const double way = FlyUntil([&] { return DistanceTo(three) < 1; }) * kMilesPerSecond;
        watch = {};
        // The way may be longer than the straight line by half a circle at most; a full circle
        // would break the limit at either bank.
        const double halfCircle = std::numbers::pi * TurnRadius(bank, flown.speed, flown.speed);
        SCOPED_TRACE(testing::Message() << bank << ", " << turn << ", " << miles << ", " << kind);
        // Each kind has one of the two checks, and the 0 lets the other pass. An ordinary fix may
        // be missed but must cost no circle; an approach fix may cost one but must be reached.
        EXPECT_LT(kind == 0 ? way : 0, miles + kBehind + halfCircle);
        EXPECT_LT(kind == 0 ? 0 : nearest, kMissed);
      }
    }
  }
}

}  // namespace
