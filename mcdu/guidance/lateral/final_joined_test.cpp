#include <gtest/gtest.h>

#include <utility>

#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/guidance/test_aircraft.h"

namespace {

// An approach from the north to runway 27, whose threshold lies at 51.0, 10.55. The final fix is 10 NM before it.
struct FinalJoinedTest : GuidanceTest {
  static constexpr double kMile = 1 / 37.8;  // deg of longitude

  FinalJoinedTest() {
    SetDestination(51, 10.5);
    SetData.DestRwy = "27";
    SetData.SimViaMcp = true;
    flight.FlightPhase = 3;
  }
  static std::vector<TestLeg> With(const TestLeg& first) {
    return {first,
            {"TURN", 51.2, 10.55 + 14 * kMile, 1, 4000, kKindApproach},
            {"FINAL", 51, 10.55 + 10 * kMile, 1, 3000, kKindApproach},
            {"EXXB27", 51, 10.5, 13}};
  }
  void Place(double before, double heading, double altitude) {
    flown.Place(51, 10.55 + before * kMile, heading, altitude);
  }

  // By hand along the downwind and the base to a final of that many miles, while the panel says that the unit steers.
  // NM before the runway at which the unit no longer leads to FIX; 0: it always does.
  static constexpr double kKnownWithin = 2.2;  // NM
  double FlyBase(double length, int side) {
    constexpr double kCycle = 0.5, kTurn = 1.5;  // s, deg in a cycle
    constexpr double kDownwind = 3, kBase = 1;   // NM beside the final; where the turns begin
    aircraft.PanelBit64 = true;
    flown.speed = 180;
    const GeoPoint begin = Moved({51, 10.55}, side > 0 ? 0 : 180, kDownwind);
    flown.Place(begin.Lat, begin.Lon, 90, 2000);
    double before = 0;
    for (bool turned = false; Active() == "FIX"; UpdateGuidance()) {
      before = (aircraft.AcLon - 10.55) / kMile;
      const double beside = (aircraft.AcLat - 51) * 60 * side, toFinal = side * std::clamp(beside * 30, -30.0, 30.0);
      turned = turned || before > length - kBase;
      if (turned && before < 0.5) return 0;
      const double wanted = !turned ? 90 : beside > kBase ? 90 + side * 90 : 270 - toFinal;
      const double heading = TrueHeading() + std::clamp<double>(AngleDiff(wanted, TrueHeading()), -kTurn, kTurn);
      const GeoPoint next = Moved(AircraftPosition(), heading, flown.speed * kCycle / 3600);
      const double altitude = std::min(aircraft.AcAlt, heading > 260 ? 500 + before * 318 : 2000);
      aircraft.AcVS = (altitude - aircraft.AcAlt) / kCycle * 60;
      flown.Place(next.Lat, next.Lon, heading, altitude);
    }
    return before;
  }
};

TEST_F(FinalJoinedTest, WhatDoesNotLieAheadCountsAsPassed) {
  const TestLeg fix{"FIX", 51.5, 10.55}, gap{"---"}, hold{"FIX", 51.5, 10.55, kLegHold};
  const struct {
    const char* what;
    TestLeg first;
    double before, heading, altitude;  // NM, deg, ft
    bool steered;
    const char* active;
  } cases[] = {{"led past a fix", fix, 14, 270, 4000, false, "FINAL"},
               {"behind a gap", gap, 14, 275, 4000, false, "FINAL"},
               {"out of a hold", hold, 14, 270, 4000, false, "FINAL"},
               {"inside the final fix", fix, 7, 270, 2800, false, "EXXB27"},
               {"far too high", fix, 14, 270, 7200, false, "FIX"},
               {"across", fix, 14, 220, 4000, false, "FIX"},
               {"still far out", fix, 23, 270, 4000, false, "FIX"},
               {"overhead", fix, -3, 270, 1500, false, "FIX"},
               {"steered there by the unit", fix, 14, 270, 4000, true, "FIX"}};
  for (const auto& c : cases) {
    SetPlan(With(c.first));
    guidance.Memory = {};
    flight.GuidanceTrack = 0;
    aircraft.PanelBit64 = c.steered;
    Place(c.before, c.heading, c.altitude);
    UpdateGuidance();
    EXPECT_EQ(Active(), c.active) << c.what;
    if (Active() != "FIX") {
      EXPECT_NEAR(plan.FlightLegs[4].DistToGo, c.before + 2, 0.5) << c.what;
    }
  }
}

// No panel tells that the pilot steers: the aircraft flies on as the unit asks it to turn back.
TEST_F(FinalJoinedTest, AnAircraftFlownByHandIsKnownByItsWay) {
  SetData.SimViaMcp = false;
  SetPlan(With({"FIX", 51.5, 10.55}));
  const auto flyOn = [&](double from, double to) {
    for (double before = from; before > to; before -= 0.2) Place(before, 270, 4000), UpdateGuidance();
  };
  flyOn(19, 17.2);
  EXPECT_EQ(Active(), "FIX") << "it may be about to turn";
  flyOn(17.2, 14);
  EXPECT_EQ(Active(), "FINAL");
}

// The pilot turns by hand where he likes, and some of that looks as if he obeyed.
TEST_F(FinalJoinedTest, AVisualApproachFlownByHandIsKnownSoonAfterTheTurn) {
  const std::pair<const char*, TestLeg> fixes[] = {{"abeam", {"FIX", 51.5, 10.55}},
                                                   {"behind", {"FIX", 50.7, 11.2}},
                                                   {"straight ahead", {"FIX", 51, 10.1}},
                                                   {"beyond and aside", {"FIX", 51.3, 10}}};
  for (const auto& [where, fix] : fixes) {
    for (const double length : {5, 6, 8, 10, 12}) {
      for (const int side : {-1, 1}) {
        SetPlan(With(fix));
        guidance.Memory = {};
        flight.GuidanceTrack = 0;
        EXPECT_GT(FlyBase(length, side), length - kKnownWithin) << where << ", " << length << " NM, side " << side;
      }
    }
  }
}

// To a fix straight ahead, which then lies beyond the runway.
TEST_F(FinalJoinedTest, ADirectToMadeAfterTheTakeOffIsNotTheWayOfALaterFinal) {
  for (const double length : {4, 6, 8}) {
    SetPlan(With({"FIX", 51, 10.1, kLegDirectTo}));
    guidance.Memory = {};
    flight.GuidanceTrack = 0;
    flown.Place(51, 10.48, 270, 1000);
    StartFromAircraft("T-P");
    UpdateGuidance();
    EXPECT_GT(FlyBase(length, 1), length - kKnownWithin) << length;
  }
}

// However low, and however far its turns lead away from the heading commanded at the fix.
TEST_F(FinalJoinedTest, AHoldOnTheFinalIsFlownByTheUnit) {
  aircraft.PanelBit64 = true;
  for (const auto& [windFrom, wind] : {std::pair(0, 0), {330, 40}, {135, 30}, {45, 60}}) {
    for (const double speed : {160, 230}) {
      for (const int16_t course : {270, 280}) {
        SetPlan({{"FIX", 51, 10.55 + 16 * kMile},
                 {"FINAL", 51, 10.55 + 8 * kMile, 1, 0, kKindApproach},
                 {"FINAL", 51, 10.55 + 8 * kMile, kLegHold, 0, kKindApproach},
                 {"EXXB27", 51, 10.5, 13}});
        guidance.Memory = {};
        flight = {};
        flight.FlightPhase = 4;
        flown.speed = speed;
        guidance.WindFrom = windFrom;
        guidance.WindSpeed = wind;
        Place(20, 270, 2000);
        FlyUntil([] { return flight.HoldData.Active; }, 1200);
        flight.HoldData.InboundCourse = course;
        FlyUntil([] { return !flight.HoldData.Active; }, 1800);
        EXPECT_TRUE(flight.HoldData.Active) << speed << " kt, wind " << windFrom << "/" << wind << ", on " << course;
      }
    }
  }
}

// Low on the base, where the turn there leads along the final.
TEST_F(FinalJoinedTest, ADirectToBeyondTheRunwayIsFlown) {
  aircraft.PanelBit64 = true;
  flown.speed = 170;
  for (const double aside : {0.3, 0.6, 1.0}) {
    for (const double heading : {180, 210, 235}) {
      SetPlan(With({"FIX", 51, 10.55 - 10 * kMile, kLegDirectTo}));
      guidance.Memory = {};
      flight.GuidanceTrack = 0;
      flown.Place(51 + aside / 60, 10.55 + 7 * kMile, heading, 1900);
      StartFromAircraft("T-P");
      FlyUntil([] { return aircraft.AcAlt = 1900, Active() != "FIX"; }, 900);
      EXPECT_LT(DistanceTo({51, 10.55 - 10 * kMile}), 2) << aside << " NM aside on " << heading;
    }
  }
}

// From the final itself, also when the pilot turns there only later.
TEST_F(FinalJoinedTest, ADirectToFromTheFinalIsFlown) {
  const std::pair<const char*, double> cases[] = {{"T-P", 14}, {"T-P", 9}, {"IN-BND", 9}, {"OUT-BND", 9}};
  for (const auto& [start, turns] : cases) {
    SetPlan(With({"FIX", 51.5, 10.55, kLegDirectTo}));
    aircraft.PanelBit64 = false;
    Place(14, 270, 3000);
    StartFromAircraft(start);
    for (double before = 14; before >= turns; before -= 0.2) Place(before, 270, 3000), UpdateGuidance();
    EXPECT_EQ(Active(), "FIX") << start;
    aircraft.PanelBit64 = true;
    FlyUntil([] { return Active() != "FIX"; });
    EXPECT_EQ(Active(), "TURN");
    EXPECT_NEAR(aircraft.AcLat, 51.5, 0.1);
  }
}

// On a flight that ends where it began.
TEST_F(FinalJoinedTest, ADepartureOverTheFinalPassesNothing) {
  SetPlan(With({"FIX", 51.5, 10.55}));
  flight.FlightPhase = 1;
  for (double before = 14, altitude = 3000; before > 5; before -= 0.2, altitude += 100) {
    flown.Place(51, 10.55 + before * kMile, 270, altitude);
    aircraft.AcVS = 2000;
    UpdateGuidance();
  }
  EXPECT_EQ(Active(), "FIX");
}

}  // namespace
