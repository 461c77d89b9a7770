// What the pages foretell, and what is then flown.
#include <map>
#include <utility>

#include "mcdu/predictions/predictions.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/predictions.h"
#include "tests/flight/flight.h"

namespace {

// The first fix lies in the cruise, 140 NM from an aircraft that leaves the ground at a third of its later speed.
TEST_F(Flight, TheClimbReachesItsPointsWhenLegsSays) {
  // Keyed by the ident of a row. Each list receives four times, predicted at 500, 1,500, 3,000 and
  // 6,000 ft, on the same clock as the moments in track.
  std::map<std::string, std::vector<double>> forecasts;
  const auto climbTo = [this](double altitude) { FlyUntil([&] { return standIn->Altitude() > altitude; }); };
  // Holds all stored forecasts of the row, not just the latest, against the moment that has just
  // been flown. One early forecast that is more than 150 off is enough to fail.
  const auto expectNow = [&](const std::string& row) {
    EXPECT_THAT(forecasts[row], testing::Each(testing::DoubleNear(track.back().time, 150))) << row;
  };
  Initialise("330");
  EnterRoute({"WLD"});
  Press("EXEC");
  TakeOff();
  climbTo(400);
  const double takeOff = track.back().time;
  for (const double altitude : {500, 1500, 3000, 6000}) {
    climbTo(altitude);
    // Runs the calculation at once, so that the times read next belong to the altitude just
    // reached.
    CalcPredictions();
    for (const char* row : {"(LIM)", "(T/C)", "WLD"}) forecasts[row].push_back(Predicted(row));
  }
  climbTo(10000);
  expectNow("(LIM)");
  climbTo(32900);
  expectNow("(T/C)");
  // The origin lies behind the aircraft by now. Its row has to give the time at which the aircraft
  // really left the ground.
  EXPECT_NEAR(Predicted("EDDF"), takeOff, 90);
  FlyTo("LOWW");
  expectNow("WLD");

  // Emptying the plan in flight and entering the same airports again must not lose the time of the
  // take-off, which is checked once more at the end.
  Press("INIT"), Press("INIT"), Press("R6"), Pass(0.5);
  EXPECT_EQ(Plan(), "") << "flushed";
  Press("INIT"), Enter("EDDF/LOWW", "R1"), Pass(1);
  EXPECT_NEAR(Predicted("EDDF"), takeOff, 90);
}

TEST_F(Flight, ASpeedHandedBackInTheClimbEndsThePreselection) {
  Initialise("330");
  EnterRoute({"DKB"});
  Press("EXEC");
  Press("PERF");
  Press("R6");
  Enter("300", "L4");
  // The start is 80 NM from DKB on a bearing of 300, so the heading towards the fix is 300 - 180 =
  // 120.
  Place(Moved(Fix("DKB"), 300, 80), 120, 12000);
  server->Put<uint16_t>(0x04F0, 0x0040);
  server->Put<uint16_t>(0x04E0, 240);
  FlyUntil([&] { return standIn->Ias() < 241; }, 2);
  Pass(1);
  // While 240 is flown by hand, the 300 entered before is still waiting on its line.
  EXPECT_EQ(Left(4), " 300");

  // Differs from the value written above by the bit 0x2000 alone. With that bit set, the page has
  // to read MANAGED and the preselected speed has to be gone.
  server->Put<uint16_t>(0x04F0, 0x2040);
  Pass(2);
  EXPECT_EQ(Left(1), "MANAGED");
  EXPECT_EQ(Left(4), "*`  ]");
  // The test itself put 240 here, so an equal climb speed shows that the program has written its
  // own value again.
  EXPECT_EQ(server->Get<int16_t>(0x04E0), CduData.ClbSpeed);
  EXPECT_EQ(server->Get<int16_t>(0x04E4), 330);
  EXPECT_EQ(server->Get<int16_t>(0x07F2), 2500);
}

TEST_F(Flight, OfTwoLegsIsPredictedFromTheAircraftAndNoMoreAfterTheLanding) {
  const auto destination = [](ScreenGroup column) { return ShownText(column, 6); };
  Initialise("330");
  EnterRoute({"DKB"});
  Press("EXEC");
  TakeOff();
  FlyTo("LOWW");
  FlyUntil([] { return flight.FlightPhase == 2; });
  // Asks for a new run, which Pass then leaves time for. Otherwise the values read below could
  // date from before the cruise.
  predictions.PredictionsDue = true;
  Pass(1);
  EXPECT_GT(Distance({predictions.PubTodLat, predictions.PubTodLon}, Fix("LOWW")), 60);
  // The forecast for the destination must allow for the fuel still to be burnt on the way, at
  // least 1,000 of it here.
  EXPECT_LT(predictions.LegFuel[2], aircraft.FuelOnBoard - 1000);

  FlyUntil([] { return flight.FlightPhase == 1; });
  Press("F-PLN");
  Pass(70);
  EXPECT_EQ(Left(2), "LOWW") << Screen();
  EXPECT_EQ(destination(&ScreenFields::ti), "0");
  // Joining the three texts checks them together: a single character in one of them makes the
  // result differ from the empty string.
  EXPECT_EQ(destination(&ScreenFields::tc) + destination(&ScreenFields::tr) + Scratchpad(), "");

  // A change of the plan starts a new flight as far as the predictions are concerned, so the
  // distance and time that were blanked or zero come back.
  Enter("SBG", "L2"), Press("EXEC"), Pass(3);
  EXPECT_GT(Val(destination(&ScreenFields::ti)), 100) << Screen();
  EXPECT_NE(destination(&ScreenFields::tr), "");
}

// The type's record, which is written later, still tells of another approach.
TEST_F(Flight, TheApproachJustChosenIsForetoldByItsKind) {
  Initialise("240", "EDDM/EDDF");
  Press("INIT"), Press("NEXT PAGE"), Enter("112/28", "R1"), Enter("15", "R2"), Pass(1);
  Press("F-PLN"), Arrivals(), Choose("VOR25L"), Press("R6"), Pass(0.5), Press("EXEC"), Pass(2);
  EXPECT_EQ(Leg("RW25L").PredAlt, 0) << Right(1);
}

// One case of the test below. The name becomes part of the test's name, so it has to be unique and
// made of letters, digits or underscores. An empty list of fixes leaves only the airports in the
// plan.
struct PlanLength {
  const char* name;
  std::vector<std::string> fixes;
};
class PlanOfAnyLength : public Flight, public testing::WithParamInterface<PlanLength> {};

// The forecasts of two runs agree, and no point that lies behind the aircraft is listed until the next one.
TEST_P(PlanOfAnyLength, IsPredictedFromTheAircraftUntilItLands) {
  constexpr size_t kBetweenRuns = 40;  // moments: about a minute, as in real time
  settings.UseOpenGL = false;          // drawing would take most of the time
  Initialise("330");
  Press("INIT"), Press("NEXT PAGE"), Enter("112/28", "R1");
  EnterRoute(GetParam().fixes);
  Press("EXEC");
  TakeOff();
  FlyUntil([&] { return standIn->Altitude() > 2000; }, 5);

  double arrival = 0, fuel = 0;
  std::map<std::pair<double, double>, double> nearest;  // NM from the aircraft to each point
  // Compares a run with the one before it, not with the first, so a jump fails while a gradual
  // change may add up. An arrival of 0 means that there is no earlier run yet.
  const auto compare = [&] {
    const List<LegRec>& legs = plan.FlightLegs;
    // Eta counts in tens of the clock's unit: at time 500, an Eta of 120 gives an arrival at 500 +
    // 1200 = 1700. The sum should stay put while the aircraft flies on.
    const double nowArrival = track.back().time + legs[legs.Last()].Eta * 10.0;
    const double nowFuel = predictions.LegFuel[predictions.LegFuel.Last()];
    if (arrival != 0) {
      EXPECT_NEAR(nowArrival, arrival, 90) << ActiveIdent() << " at " << track.back().altitude;
      EXPECT_NEAR(nowFuel, fuel, 350) << ActiveIdent() << " at " << track.back().altitude;
    }
    arrival = nowArrival;
    fuel = nowFuel;
  };
  FlyUntil([&] {
    // Until the requested run is done, the published points are those of the run before, so they
    // are not judged.
    if (predictions.PredictionsDue) return false;
    // At a track of 80 moments a run is requested, and at 81 its result is compared. The first
    // comparison needs no request, because its remainder is 1 from the start.
    if (track.size() % kBetweenRuns == 1) compare();
    if (track.size() % kBetweenRuns == 0) predictions.PredictionsDue = true;
    for (const LegRec& point : predictions.PublishedPseudoLegs) {
      const double distance = DistanceTo(PointOf(point));
      // Stores the distance only if this position is new, and otherwise yields the least distance
      // so far. A point once 1.5 NM away that is still listed at 4 NM fails. A point that the
      // predictions move gets an entry of its own and starts afresh.
      double& least = nearest.try_emplace({point.Lat, point.Lon}, distance).first->second;
      if (least < 2) {
        EXPECT_LT(distance, 3) << point.Ident.Str() << " is passed";
      }
      least = std::min(least, distance);
    }
    return standIn->OnGround();
  });
  EXPECT_NEAR(fuel, aircraft.FuelOnBoard, 300);
  EXPECT_EQ(messages.count("USING RESERVE FUEL"), 0);
}
INSTANTIATE_TEST_SUITE_P(Lengths, PlanOfAnyLength,
                         testing::Values(PlanLength{"NoFix", {}}, PlanLength{"OneFix", {"DKB"}},
                                         PlanLength{"TwoFixes", {"DKB", "MATIG"}}),
                         [](const auto& length) { return length.param.name; });

// The fix lies in the descent, 29 NM before the airport.
TEST_F(ToVienna, AFixIsReachedOnARadialAsForetold) {
  ConstrainOnLegs("STO", "/FL120"), Press("EXEC");
  // Copies of the plan and its settings, put back before each radial, because flying a round
  // alters both.
  const auto planned = std::pair(plan, SetData);
  for (const char* radial : {"", "240", "350", "090"}) {
    SCOPED_TRACE(radial);
    std::tie(plan, SetData) = planned;
    // The phase is not among the copies, and the round before has left the cruise, so it is set by
    // hand.
    flight.FlightPhase = 2;
    Place(Moved(Fix("STO"), 270, 150), 90, 33000);
    Press("DIR"), Enter("STO", "L1"), Enter(radial, "R4"), Pass(0.5), Press("R6"), Pass(2);
    // Eta counts from now, so the present moment is noted before track.back() is read for the sum.
    Note();
    EXPECT_GT(Distance({predictions.PubTodLat, predictions.PubTodLon}, Fix("STO")), 50);
    EXPECT_NEAR(Leg("STO").Alt, 12000, 100);
    const double foretold = track.back().time + Leg("STO").Eta * 10.0;
    FlyUntil([] { return ActiveIdent() != "STO"; }, 45);
    EXPECT_NEAR(Passing("STO").time, foretold, 120);
  }
}

// From run to run, on the way to the fix, in the turn there and behind it.
TEST_F(ToVienna, TheArrivalStandsWhileARadialIsFlown) {
  constexpr double kFromFix = 25;  // NM
  const auto planned = std::pair(plan, SetData);
  // The aircraft starts on the bearing and heads for the fix: 320 gives a heading of 140, and 30
  // gives 210. Only the first entry is spelt as a pair, which fixes the type of the list.
  for (const auto& [bearing, radial] : {std::pair(320, 278), {340, 20}, {30, 30}, {90, 90}, {90, 130}}) {
    SCOPED_TRACE(testing::Message() << "from " << bearing << " on " << radial);
    std::tie(plan, SetData) = planned;
    Place(Moved(Fix("WLD"), bearing, kFromFix), Norm360(bearing + 180), 33000);
    flight.FlightPhase = 2;
    Press("DIR"), Enter("WLD", "L1"), Enter(std::to_string(radial), "R4"), Press("R6"), Pass(1);
    std::vector<double> arrivals;
    // Samples once in 20 moments, at 100, 120, 140 and so on, for which next has to survive from
    // call to call. The arrival is stored before the leg is tested, so the last one, the yardstick
    // for the others, is predicted with the fix already behind.
    FlyUntil([&, next = track.size()]() mutable {
      if (track.size() < next) return false;
      next = track.size() + 20;
      CalcPredictions();
      Note();
      arrivals.push_back(track.back().time + plan.FlightLegs[plan.FlightLegs.Last()].Eta * 10.0);
      return ActiveIdent() != "WLD";
    });
    EXPECT_THAT(arrivals, testing::Each(testing::DoubleNear(arrivals.back(), 60)));
  }
}

// Flies and lands in a session of its own, then lets the test begin in a second one with the
// aircraft standing at Vienna. The first session must last until FlightOver is set, since that is
// what has to outlive the restart.
class AfterTheLandingAndARestart : public Flight {
  void Prepare() override {
    Flight::Prepare();
    SessionBefore([this] {
      Initialise("330");
      EnterRoute({"DKB"});
      Press("EXEC");
      TakeOff();
      FlyTo("LOWW");
      FlyUntil([] { return predictions.FlightOver; });
    });
    start.latitude = 48.1103;
    start.longitude = 16.5697;
  }
};

TEST_F(AfterTheLandingAndARestart, TheFlightIsStillOverUntilThePlanChanges) {
  Press("F-PLN"), Pass(3);
  EXPECT_EQ(ShownText(&ScreenFields::ti, 6) + Right(6), "0") << Screen();
  Enter("SBG", "L2"), Press("EXEC"), Pass(3);
  EXPECT_GT(Val(ShownText(&ScreenFields::ti, 6)), 100) << Screen();
}

// On the pages and in the file that the display programs draw. It begins 97 NM before the airport, and a level 2,000 ft
// lower takes 7 of them.
TEST_F(ToVienna, TheTopOfDescentIsForetoldUntilTheDescentBegins) {
  // Forces a run, checks that both the page and the file name the point, and returns where it
  // lies. LineOf is called for its search, not for the line it returns.
  const auto foretold = [this] {
    predictions.PredictionsDue = true, Pass(0.3);
    Press("F-PLN"), LineOf("(T/D)");
    EXPECT_THAT(ReadBytes(settings.DataDir + "pfd.pln"), testing::HasSubstr("T/D"));
    return GeoPoint{predictions.PubTodLat, predictions.PubTodLon};
  };
  CruiseTowards("LNZ");
  GeoPoint top = foretold();
  // Refers to top itself, so the second call measures from the point stored after the change of
  // level. A failed ASSERT leaves only this lambda, not the test.
  const auto flyOn = [&](double distance) {
    while (DistanceTo(top) > distance) {
      FlyUntil([&, next = track.size() + 10] { return track.size() == next; });
      ASSERT_LT(Distance(foretold(), top), 1);
    }
  };
  EXPECT_GT(DistanceTo(top), 30);
  flyOn(25);
  Press("PROG"), Enter("310", "L1");
  // Here top is still the point for the old level, while foretold() gives the one for the new
  // level.
  EXPECT_NEAR(Distance(foretold(), top), 7, 1);
  top = foretold();
  flyOn(4);
  FlyUntil([] { return flight.FlightPhase == 3; }, 2);
  EXPECT_LT(DistanceTo(top), 1);
}

// The aircraft stands at its destination from the start, which must not be taken for a landing: a
// distance has to be shown.
TEST_F(Flight, BackToItsOriginIsNotOverBeforeItBegins) {
  Initialise("100", "EDDF/EDDF");
  EnterRoute({"DKB"});
  Press("EXEC"), Pass(3);
  EXPECT_GT(Val(ShownText(&ScreenFields::ti, 6)), 100) << Screen();
}

}  // namespace
