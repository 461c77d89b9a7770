/*
 * Flies a simulated aircraft through a hold and checks the entry, the shape of the pattern and the
 * ways out. SetHold lays the plan and puts the aircraft on its way; the tests then let it fly and
 * read the result from the shared guidance state. The numbers compared with HoldData.Phase are
 * those of HoldPattern::Phase: 1 turn outbound, 2 outbound, 3 turn inbound, 4 inbound. Waiting for
 * 4 and then for 1 thus leads to the end of an inbound leg. A watch captures locals by reference,
 * so it is cleared before they go out of scope.
 */
#include "mcdu/guidance/lateral/holding.h"

#include <utility>

#include "mcdu/guidance/test_aircraft.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kLat = 0.5, kLon = 1;  // the fix

struct HoldingTest : GuidanceTest {
  // A hold with the inbound course at a fix that the aircraft reaches from some miles away.
  void SetHold(double inbound, const char* turn, double arrival, double distance = 20) {
    // The fix stands twice, as a plain leg and as the hold, so the hold is leg 2 and NEXT is leg 3
    // until a test edits the plan.
    SetPlan({{"FIX", kLat, kLon}, {"FIX", kLat, kLon, kLegHold}, {"NEXT", kLat, 3}, {"END", kLat, 4}});
    const GeoPoint from = Moved({kLat, kLon}, arrival + 180, distance);
    SetOrigin(from.Lat, from.Lon);
    guidance.Memory.Beginning = {};
    flown.speed = 220;
    flown.Place(from.Lat, from.Lon, arrival);
    // This cycle fills HoldData with the defaults for the new hold, so the test's own course and
    // turn can only be set after it. The entry worked out from the defaults is blanked, because
    // within 1.5 NM of the fix an entry that is not blank would be kept.
    UpdateGuidance();
    flight.HoldData.InboundCourse = static_cast<int16_t>(inbound);
    flight.HoldData.Turn = turn;
    flight.HoldData.Entry = "";
  }
  // Where the aircraft is against the inbound track: right of it, and past the fix.
  static PathSteering Place(double inbound) { return Steer(Moved({kLat, kLon}, inbound + 180, 30), {kLat, kLon}, 0); }
};

// Right turns: a teardrop with the outbound course up to 70 degrees to the right of the nose, parallel up to 110
// degrees to its left, else direct.
TEST_F(HoldingTest, IsEnteredAsPilotsKnowIt) {
  const std::string entries = "DDDDTTPPPPDD";  // for arrivals 0, 30, 60 and so on to the right of the inbound course
  for (const char* turn : {"R", "L"}) {
    for (const int inbound : {90, 300}) {
      for (const double distance : {20, 3}) {  // the second one is planned at the last moment
        for (size_t i = 0; i < entries.size(); ++i) {
          // The half degree keeps each arrival off the limits between entries. With right turns
          // and i = 6 the aircraft arrives 180.5 degrees from the inbound course, the outbound
          // course lies 0.5 degrees left of the nose, and the entry is parallel; at exactly 180 it
          // would be a teardrop.
          const double aside = static_cast<double>(i) * 30 + 0.5, arrival = inbound + (turn[0] == 'R' ? aside : -aside);
          SetHold(inbound, turn, Norm360(arrival), distance);
          UpdateGuidance();
          EXPECT_EQ(flight.HoldData.Entry.First(), entries[i]) << turn << inbound << " " << aside << " " << distance;
        }
      }
    }
  }
}

// As after a go-around, when the beacon lies near the runway: it is flown over, and reached from the other side.
TEST_F(HoldingTest, IsEnteredFromWhereTheAircraftComesInTheEnd) {
  // The aircraft first tracks 090 and later comes back on about 270. For 60 with right turns the
  // outbound course is 240: 150 degrees to the right of the first track, so direct, but 30 to the
  // left of the second, so parallel.
  const struct {
    double inbound;
    const char* turn;
    char before, then;
  } cases[] = {{60, "R", 'D', 'P'}, {180, "L", 'D', 'P'}, {280, "R", 'T', 'D'}, {260, "L", 'T', 'D'}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.inbound << c.turn);
    SetHold(c.inbound, c.turn, 90, 4);
    const GeoPoint beyond = Moved({kLat, kLon}, 90, 2.5);
    // Inserted before both legs at the fix, this makes the aircraft fly 2.5 NM beyond the fix
    // before it turns back to the hold.
    plan.FlightLegs.Insert(1, MakeLeg({"TURN", beyond.Lat, beyond.Lon, kLegOverfly}));
    UpdateGuidance();
    EXPECT_EQ(flight.HoldData.Entry.First(), c.before);
    FlyUntil([] { return flight.HoldData.Active; }, 600);
    EXPECT_EQ(flight.HoldData.Entry.First(), c.then) << TrueTrack();
  }
}

// Planned when its fix lies behind the aircraft, which comes back to it from aside.
TEST_F(HoldingTest, BeginsWhenTheAircraftFirstComesBack) {
  // One distance on either side of the 10 NM within which Approach may aim at the fix instead of
  // following the path.
  for (const double away : {8, 12}) {
    SetHold(90, "R", 90);
    flown.speed = 450;
    const LegRec hold = plan.FlightLegs[2];
    plan.FlightLegs.Remove(2);
    FlyTo("NEXT");
    FlyUntil([&] { return DistanceTo({kLat, kLon}) > away; });
    // NEXT is the active leg 2 by now. The hold takes over that number and so becomes the active
    // leg, with its fix behind the aircraft.
    plan.FlightLegs.Insert(2, hold);
    EXPECT_LT(FlyUntil([] { return flight.HoldData.Active; }, 2000), 400) << away;
  }
}

TEST_F(HoldingTest, OneRoundLiesBesideTheInboundTrack) {
  for (const char* turn : {"R", "L"}) {
    SetHold(90, turn, 90);
    flown.speed = AirData(220, 10000);
    // The way in from the entry is left out: the measured round begins where the first inbound leg
    // ends.
    FlyUntil([] { return flight.HoldData.Phase == 4; });
    FlyUntil([] { return flight.HoldData.Phase == 1; });
    double left = 0, right = 0, seconds = 0;
    watch = [&] {
      left = std::min(left, Place(90).cross);
      right = std::max(right, Place(90).cross);
    };
    seconds += FlyUntil([] { return flight.HoldData.Phase == 4; });
    seconds += FlyUntil([] { return flight.HoldData.Phase == 1; });
    watch = {};
    EXPECT_NEAR(seconds, 291, 3) << turn;
    // The width is about two turn radii, on the side of the turns. On the other side the aircraft
    // may hardly leave the inbound track.
    EXPECT_NEAR(turn[0] == 'R' ? right : -left, 4.2, 0.2);
    EXPECT_NEAR(turn[0] == 'R' ? left : right, 0, 0.1);
  }
}

TEST_F(HoldingTest, EveryEntryLeadsIntoThePattern) {
  struct Case {
    double arrival;
    char entry;
  };
  for (const char* turn : {"R", "L"}) {
    const int side = turn[0] == 'R' ? 1 : -1;
    for (const Case& c : {Case{90, 'D'}, {40, 'D'}, {150, 'D'}, {230, 'T'}, {260, 'T'}, {290, 'P'}, {350, 'P'}}) {
      const double arrival = 90 + side * (c.arrival - 90);  // mirrored for left turns
      SetHold(90, turn, arrival);
      // Until the aircraft is near the fix the entry is worked out again in each cycle, so it is
      // compared only once the hold has begun.
      FlyUntil([] { return flight.HoldData.Active != 0; });
      EXPECT_EQ(flight.HoldData.Entry.First(), c.entry) << turn << arrival;
      double farthest = 0;
      watch = [&] { farthest = std::max(farthest, DistanceTo({kLat, kLon})); };
      const double entered = FlyUntil([] { return flight.HoldData.Phase == 4; }, 900);
      EXPECT_LT(entered, 400) << turn << arrival;
      FlyUntil([] { return flight.HoldData.Phase == 1; }, 900);
      EXPECT_LT(DistanceTo({kLat, kLon}), 2) << turn << arrival;
      FlyUntil([] { return flight.HoldData.Phase == 4; }, 900);
      FlyUntil([] { return flight.HoldData.Phase == 1; }, 900);
      // The inbound leg also ends when the aircraft passes abeam the fix. A distance just above
      // the 0.3 NM that count as over the fix shows that it was really met.
      EXPECT_LT(DistanceTo({kLat, kLon}), 0.35) << turn << arrival;  // established after one round
      EXPECT_LT(farthest, 12) << turn << arrival;
      watch = {};
    }
  }
}

TEST_F(HoldingTest, AnAircraftThatNobodySteeredComesBackFromAnywhere) {
  constexpr int kNotEntered = 0, kOutbound = 2, kInbound = 4;
  for (const int phase : {kNotEntered, kOutbound, kInbound}) {
    for (const double speed : {200, 450}) {
      for (const double distance : {4, 25}) {
        for (int place = 0; place < 8; ++place) {
          // The integer division gives two places in each quadrant, and the headings run through
          // all eight multiples of 45: place 3 lies on bearing 135 with heading 45.
          const double bearing = 45 + place / 2 * 90, heading = place * 135 % 360;
          SetHold(90, "R", 90);
          const GeoPoint away = Moved({kLat, kLon}, bearing, distance);
          flown.speed = speed;
          flown.Place(away.Lat, away.Lon, heading);
          SetData.ActiveLeg = 2;
          // Set by hand, as if the hold had been flown up to here, though the aircraft is
          // somewhere else entirely.
          flight.HoldData.Active = phase != kNotEntered;
          flight.HoldData.Phase = static_cast<int16_t>(phase);
          EXPECT_LT(FlyUntil(
                        [] {
                          // The phase alone would not do, as one of the cases starts with it
                          // already inbound.
                          return flight.HoldData.Phase == kInbound && DistanceTo({kLat, kLon}) < 1;
                        },
                        2000),
                    2000)
              << phase << " " << speed << " " << distance << " " << bearing << " " << heading;
        }
      }
    }
  }
}

TEST_F(HoldingTest, LeavesAtTheNextPassageOrAtOnce) {
  SetHold(90, "R", 90);
  // Leave has to step over this gap to find NEXT behind it.
  plan.FlightLegs.Insert(3, DiscontinuityLeg());  // as inserted with the hold
  FlyUntil([] { return flight.HoldData.Phase == 2; });
  EXPECT_EQ(flight.CmdSpeed, 200);
  EXPECT_EQ(flight.CmdMode & 4, 4);
  // 1 leaves the hold at the next passage of the fix, so the rest of the round is still flown and
  // leg 2 stays active on the inbound leg.
  flight.HoldExit = 1;
  FlyUntil([] { return flight.HoldData.Phase == 4; });
  EXPECT_EQ(SetData.ActiveLeg, 2);
  FlyTo("NEXT");
  EXPECT_LT(DistanceTo({kLat, kLon}), 0.4);
  EXPECT_EQ(flight.HoldData.Armed, 0);
  EXPECT_FALSE(flight.HoldData.Active);
  EXPECT_EQ(flight.HoldExit, 0);

  SetHold(90, "R", 90);
  FlyUntil([] { return flight.HoldData.Phase == 2; });
  // 2 breaks off the round in any phase and turns straight to the fix, hence the short time
  // allowed.
  flight.HoldExit = 2;
  EXPECT_LT(FlyTo("NEXT"), 150);
}

TEST_F(HoldingTest, AFastAircraftStaysInItsHoldUntilItIsToLeave) {
  for (const char* turn : {"R", "L"}) {
    for (int arrival = 0; arrival < 360; arrival += 45) {
      SetHold(90, turn, arrival);
      flown.speed = 480;
      FlyUntil([] { return flight.HoldData.Active; });
      bool givenUp = false;
      // Gathered over the whole flight, because a hold given up and entered again would look right
      // at the end.
      watch = [&] { givenUp |= !flight.HoldData.Active; };
      FlyUntil([] { return flight.HoldData.Phase == 4; }, 900);
      FlyUntil([] { return flight.HoldData.Phase == 2; }, 900);
      watch = {};
      EXPECT_FALSE(givenUp) << turn << arrival;
    }
  }
}

TEST_F(HoldingTest, GoesOnInStrongWindFromAnySide) {
  for (const char* turn : {"R", "L"}) {
    for (int arrival = 0; arrival < 360; arrival += 90) {
      for (int wind = 0; wind < 360; wind += 90) {
        SCOPED_TRACE(testing::Message() << turn << " " << arrival << " " << wind);
        // The wind outlasts a case, so it is taken away until the aircraft has been placed for the
        // next one.
        guidance.WindSpeed = 0;
        SetHold(90, turn, arrival);
        guidance.WindFrom = wind;
        guidance.WindSpeed = 60;
        flown.speed = AirData(220, 10000);
        for (int round = 1; round <= 3; ++round) {
          EXPECT_LT(FlyUntil([] { return flight.HoldData.Phase == 4; }, 1500), 1500);
          EXPECT_LT(FlyUntil([] { return flight.HoldData.Phase == 1; }, 900), 900);
          // Phase 1 also follows when the fix is passed aside, so the distance is checked as well.
          EXPECT_LT(DistanceTo({kLat, kLon}), kMissed);
        }
      }
    }
  }
}

TEST_F(HoldingTest, ReturnsAtOnceFromAnywhereInThePattern) {
  for (const double speed : {160, 330}) {
    for (int place = 0; place < 24; ++place) {
      SetHold(90, "R", 90);
      flown.speed = speed;
      FlyUntil([] { return flight.HoldData.Phase == 2; });
      // The distances are 0.95, 1.95 and 2.95 turn radii, with the fix abeam to the left. At the
      // first two it lies inside the circle of a left turn, so an aircraft that just kept turning
      // towards it would go round it without getting there.
      const double heading = place % 8 * 45, distance = (place / 8 + 0.95) * TurnRadius();
      const GeoPoint away = Moved({kLat, kLon}, heading + 90, distance);  // the fix is abeam
      flown.Place(away.Lat, away.Lon, heading);
      flight.HoldExit = 2;
      EXPECT_LT(FlyTo("NEXT", 900), 900) << speed << " " << place;
    }
  }
}

TEST_F(HoldingTest, ReturnsAtOnceAndWithoutWaveringInWindFromAnySide) {
  constexpr double kJump = 40, kMostJumps = 4;  // deg of the track to fly
  for (const double wind : {20, 80}) {
    for (int from = 45; from < 360; from += 90) {
      // In still air a round at this speed takes about 291 s, so these moments are spread over
      // nearly all of it.
      for (int moment = 0; moment < 300; moment += 25) {
        SCOPED_TRACE(testing::Message() << wind << " kt from " << from << ", after " << moment << " s");
        guidance.WindSpeed = 0;
        SetHold(90, "R", 90);
        guidance.WindFrom = from;
        guidance.WindSpeed = wind;
        flown.speed = AirData(220, 10000);
        FlyUntil([] { return flight.HoldData.Active; });
        // A condition that never holds lets the aircraft fly for just that many seconds.
        FlyUntil([] { return false; }, moment);
        flight.HoldExit = 2;
        double jumps = 0, track = flight.GuidanceTrack;
        watch = [&] {
          // The exchange hands back the track of the cycle before and stores the new one, so each
          // cycle is compared with the last. A change from 100 to 150 degrees counts as one jump,
          // from 100 to 130 as none.
          jumps += std::abs(AngleDiff(flight.GuidanceTrack, std::exchange(track, flight.GuidanceTrack))) > kJump;
        };
        EXPECT_LT(FlyTo("NEXT", 900), 500);
        EXPECT_LE(jumps, kMostJumps);
        watch = {};
      }
    }
  }
}

TEST_F(HoldingTest, AHoldAtTheEndOfThePlanGoesOn) {
  SetHold(90, "R", 90);
  // Only the fix and the hold remain. Leave finds no leg 3, clears the request and begins another
  // round.
  plan.FlightLegs.Resize(2);
  FlyUntil([] { return flight.HoldData.Phase == 2; });
  flight.HoldExit = 1;
  FlyUntil([] { return flight.HoldExit == 0; });
  EXPECT_EQ(SetData.ActiveLeg, 2);
  FlyUntil([] { return flight.HoldData.Phase == 4; });
  EXPECT_TRUE(flight.HoldData.Active);
}

TEST_F(HoldingTest, LegsMayBeGivenByDistance) {
  SetHold(90, "R", 90);
  // Without a time the outbound leg is measured from the fix, not from where the leg began.
  flight.HoldData.LegTime = 0;
  flight.HoldData.LegDistance = 8;
  FlyUntil([] { return flight.HoldData.Phase == 3; });
  EXPECT_NEAR(DistanceTo({kLat, kLon}), 8, 0.1);
}

TEST_F(HoldingTest, AHoldThatAnEditRemovedLeavesThePages) {
  SetHold(90, "R", 90);
  EXPECT_EQ(flight.HoldData.Armed, -1);
  EXPECT_EQ(flight.HoldData.Fix, "FIX");
  EXPECT_EQ(flight.HoldData.LegTime, 1);
  FlyUntil([] { return flight.HoldData.Phase == 2; });
  // NEXT moves up to leg 2 and becomes the active leg. PrepareHold then finds no hold ahead and
  // resets what the pages show.
  RemoveLeg(2);
  UpdateGuidance();
  EXPECT_EQ(flight.HoldData.Armed, 0);
  EXPECT_FALSE(flight.HoldData.Active);
}

}  // namespace
