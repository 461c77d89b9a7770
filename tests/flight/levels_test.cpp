// Climb, cruise and descent: constraints, cruise levels, and descents taken back.
#include <functional>

#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/predictions.h"
#include "tests/flight/flight.h"

namespace {

using testing::ElementsAre;

// Flies a simulated aircraft through climb, cruise and descent and checks where it levels off when
// constraints, cruise levels or destinations are entered, changed or deleted. Tests type on the
// unit's keys, let simulated time run until a condition holds, and compare the target altitude,
// the phase and the recorded track with what was entered or predicted. Phases are numbers: 1 is
// the climb, 2 the cruise, 3 the descent and 4 the approach. The list of phases passed shows
// whether a descent was really taken back. flight.CmdAlt counts in tens of feet, so FL330 reads
// 3300.
struct EnRouteLevel {
  const char *name, *fix, *constraint;
  double altitude;
  bool levelsOff;        // else the aircraft reaches its cruise level and comes down again
  double enteredAt = 0;  // ft; in the climb
};
class ConstraintEnRoute : public ToVienna, public testing::WithParamInterface<EnRouteLevel> {};

// With enteredAt at 0 the constraint stands before take-off. With 19000 the aircraft is already
// above the FL150 it is given, and still has to be near 15000 ft when it passes DKB.
TEST_P(ConstraintEnRoute, IsFlownAsPredicted) {
  const EnRouteLevel& c = GetParam();
  if (c.enteredAt != 0) TakeOff();
  FlyUntil([&] { return standIn->Altitude() > c.enteredAt; });
  ConstrainOnLegs(c.fix, c.constraint);
  Pass(c.enteredAt != 0 ? 0.5 : 3);
  TakeOff();

  // The row comes from the distance between two elements, so Leg has to return the element of
  // FlightLegs itself and not a copy.
  const auto row = &Leg(c.fix) - &plan.FlightLegs[0];
  // A set keeps each value once: a single element at the end proves that the target never changed
  // in the samples of the climb. The set of bools does the same for the side of the fix on which
  // the top of climb was predicted.
  std::set<int> targets;
  std::set<bool> cruisePredictedBefore;
  double missPredicted = 0;
  FlyUntil([&] {
    if (SetData.ActiveLeg > row) return true;
    // Only the climb is sampled; the target of a later descent would add a second element.
    if (flight.FlightPhase != 1) return false;
    targets.insert(flight.CmdAlt * 10);
    missPredicted = std::max(missPredicted, std::abs(Leg(c.fix).Alt - c.altitude));
    for (const LegRec& point : predictions.PublishedPseudoLegs) {
      if (point.Ident == "(T/C)") cruisePredictedBefore.insert(point.Code <= row);
    }
    if (track.size() % 40 == 0) predictions.PredictionsDue = true;  // once a minute, as in real time
    return false;
  });
  EXPECT_NEAR(Passing(c.fix).altitude, c.altitude, 300);
  EXPECT_LT(missPredicted, 1000);
  // BeforeTheTopOfClimb may see 15000 alone. JustWithRoom may see 33000 alone: it climbs through
  // FL250, reaches its level and comes down again to 25000 ft at WLD.
  EXPECT_THAT(targets, ElementsAre(c.levelsOff ? c.altitude : 33000));
  EXPECT_THAT(cruisePredictedBefore, ElementsAre(!c.levelsOff));
  if (c.levelsOff) ExpectCruiseAt(33000);
  EXPECT_EQ(phases.back(), c.levelsOff ? 2 : 3);
}
INSTANTIATE_TEST_SUITE_P(Levels, ConstraintEnRoute,
                         testing::Values(EnRouteLevel{"BeforeTheTopOfClimb", "DKB", "/FL150", 15000, true},
                                         EnRouteLevel{"JustBehindIt", "WLD", "/FL100", 10000, true},
                                         EnRouteLevel{"JustWithRoom", "WLD", "/FL250", 25000, false},
                                         EnRouteLevel{"EnteredFromAbove", "DKB", "/FL150", 15000, true, 19000}),
                         [](const auto& level) { return level.param.name; });

// Four descents are begun and taken back: one by a new destination behind WLD, three by a
// constraint at MATIG. Each has to end at FL330 again before the next one starts.
TEST_F(ToVienna, ADescentThatThePilotTakesBackEndsInTheCruise) {
  CruiseTowards("WLD");
  Press("F-PLN"), Press("L" + LineOf("WLD")), Enter("EDDM", "R4");
  FlyDownTo(31000);
  side.ScratchText.clear();
  // Takes back the change of destination, which was never confirmed with EXEC.
  Press("L6");
  ExpectCruiseAt(33000);

  // The constraint is deleted, raised to the cruise level, or deleted on another page; after each
  // of them nothing is left to descend for.
  const std::function<void()> corrections[] = {[&] { ConstrainOnLegs("MATIG", "CLR"); },
                                               [&] { ConstrainOnLegs("MATIG", "/FL330"); },
                                               [&] { ConstrainOnLegs("MATIG", ""), Clear("R3"); }};  // on VERT REV
  for (const auto& correct : corrections) {
    ConstrainOnLegs("MATIG", "/3300");
    FlyDownTo(32000);
    correct();
    ExpectCruiseAt(33000);
  }
  EXPECT_EQ(std::count(phases.begin(), phases.end(), 3), 4);
}

// A level of 350 typed into the secondary plan must leave the active flight in phase 4. Only L4 on
// SEC F-PLN, which activates that plan, may start the climb to 35000 ft.
TEST_F(ToVienna, TheSecondaryPlanEndsADescentOnlyOnceItIsActivated) {
  CruiseTowards("WLD");
  ActivateApproachPhase();
  Press("SEC F-PLN"), Press("L1"), Press("SEC F-PLN"), Press("R1");
  Enter("350", "L6"), Pass(1);
  ASSERT_EQ(flight.FlightPhase, 4);
  Press("SEC F-PLN"), Press("L4");
  ExpectCruiseAt(35000);
}

TEST_F(ToVienna, ANewCruiseLevelIsFlownWhateverThePhase) {
  CruiseTowards("WLD");
  Press("PERF"), Pass(1), Press("L6"), Press("L6");
  ASSERT_EQ(flight.FlightPhase, 4) << Screen();
  Press("PROG"), Enter("350", "L1");
  ExpectCruiseAt(35000);
  EXPECT_GT(standIn->Ias(), 240) << "no longer the speed of the approach";

  FlyUntil([] { return Leg("LOWW").DistToGo < 198; });
  // The first turn back comes 950 ft below FL350, the second 2000 ft below it, so both a descent
  // hardly begun and a well established one are reversed.
  for (const double turnBackAt : {34050, 33000}) {
    side.ScratchText.clear();
    Enter("290", "L1");
    FlyDownTo(turnBackAt);
    Enter("350", "L1");
    ExpectCruiseAt(35000);
  }
}

// On the way down through 20000 ft, FL180 and FL350 are both refused as cruise levels, on PROG as
// well as on INIT. The old level has to survive each refusal.
TEST_F(ToVienna, ALevelThatTheDescentWouldNotFlyIsRefused) {
  CruiseTowards("MATIG");
  FlyUntil([] { return flight.FlightPhase == 3; });
  FlyDownTo(20000);
  const struct {
    const char *page, *key, *level;
  } cases[] = {{"PROG", "L1", "180"}, {"PROG", "L1", "350"}, {"INIT", "L6", "180"}, {"INIT", "L6", "180/-40"}};
  for (const auto& c : cases) {
    ShowPage(c.page), Put(c.level, c.key);
    EXPECT_EQ(Scratchpad(), "NOT ALLOWED") << c.page << c.level;
    EXPECT_EQ(SetData.CruiseAlt, 33000) << c.page << c.level;
  }
  // The same 180 is accepted here, as the secondary plan is not being flown. SetData holds the
  // values of that plan while its page is worked on.
  Press("SEC F-PLN"), Press("L1"), Press("SEC F-PLN"), Press("R1"), Put("180", "L6");
  EXPECT_EQ(SetData.CruiseAlt, 18000) << "of the secondary plan";
  FlyUntil([&] { return standIn->OnGround() && standIn->Ias() < 30; });
  Press("INIT"), Put("250", "L6");
  EXPECT_EQ(SetData.CruiseAlt, 25000) << "of the next flight";
}

// The aircraft is kept low by its constraints, far from the path. Neither a plan change taken back
// nor a deleted constraint may be mistaken for a descent taken back, so the phases stay 2 and 3,
// with no second 2.
TEST_F(ToVienna, AnOrdinaryDescentBelowItsPathIsLeftAlone) {
  ConstrainOnLegs("LNZ", "/FL150");
  ConstrainOnLegs("STO", "/FL200B");
  CruiseTowards("MATIG");
  FlyUntil([] { return Leg("LOWW").DistToGo < 90; });
  ASSERT_GT(flight.AltDeviation, 10000);
  Press("F-PLN"), Enter("SNU", "L" + LineOf("LOWW")), Pass(1), Press("L6");
  ConstrainOnLegs("STO", "CLR");
  FlyDownTo(12000);
  EXPECT_THAT(phases, ElementsAre(2, 3));
}

// As after a situation has been loaded.
struct Found {
  const char *name, *level;
  double altitude, speed;
};
class FoundInTheAir : public Flight, public testing::WithParamInterface<Found> {};

// Without a plan, without a cruise level and then with a route, the aircraft must keep the
// altitude and speed it was found with. Only the level entered last may move it: "60" means 6000
// ft, so the case Low climbs from 3300 ft.
TEST_P(FoundInTheAir, FliesOnUntilItHasAPlanAndACruiseLevel) {
  const Found& c = GetParam();
  PlaceAircraft(49, 9, 90, c.altitude, c.speed);
  SpeedUp();
  const auto expectFliesOn = [&](const char* when) {
    std::set<int> altitudes, speeds;
    for (int cycle = 0; cycle < 50; ++cycle, Pass(kCycle))
      altitudes.insert(flight.CmdAlt), speeds.insert(flight.CmdSpeed);
    // Each set holds at least one value, so a sum of 2 means one altitude and one speed over all
    // 50 cycles.
    EXPECT_EQ(altitudes.size() + speeds.size(), 2) << when;
    EXPECT_NEAR(standIn->Altitude(), c.altitude, 20) << when;
    EXPECT_NEAR(standIn->Ias(), c.speed, 3) << when;
  };
  Pass(1), expectFliesOn("without a plan");
  Press("INIT");
  Enter("EDDF/LOWW", "R1"), Pass(1), expectFliesOn("without a cruise level");
  EnterRoute({"WLD", "MATIG"}), Press("EXEC"), expectFliesOn("with a route");
  Press("INIT"), Enter(c.level, "L6");
  FlyUntil([&] { return std::abs(standIn->Altitude() - Val(c.level) * 100) < 50; }, 20);
  Pass(1);
  EXPECT_EQ(flight.FlightPhase, 2);
}
INSTANTIATE_TEST_SUITE_P(Situations, FoundInTheAir,
                         testing::Values(Found{"InTheCruise", "350", 35000, 270}, Found{"Low", "60", 3300, 170}),
                         [](const auto& found) { return found.param.name; });

// The unit starts before the simulator here, so it meets the aircraft only once that is in the
// air.
class FoundByTheUnit : public Flight {
  void Prepare() override {
    Flight::Prepare();
    start.airports = {{52.3, 4.76, -11}};
    simulatorRuns = false;
  }
};

TEST_F(FoundByTheUnit, AnAircraftOnALowFinalIsNotTakingOff) {
  Pass(5), StartSimulator();
  PlaceAircraft(52.3, 4.7, 90, 450, 140);
  server->Put<int16_t>(offset::kPauseCommand, 1);
  Pass(5);
  // Without a link and an aircraft in flight the check below would hold for no good reason.
  ASSERT_TRUE(InFlight() && aircraft.LinkActive);
  EXPECT_FALSE(flight.TakingOff);
}

// In the cruise at FL330, or on the way down from there.
class WithoutALevel;
struct LostLevel {
  const char *name, *destination;
  // 33000 is met in the cruise itself, 28000 only on the way down.
  double clearedAt;  // ft
  void (WithoutALevel::*clear)();
};
class WithoutALevel : public ToVienna, public testing::WithParamInterface<LostLevel> {
 public:
  void ActivatePlanWithoutOne() {
    Press("SEC F-PLN"), Press("R1"), Enter("EDDF/EDDM", "R1"), Press("SEC F-PLN"), Press("L4");
    ClearGap();
  }
  void ClearItOnInit() { Press("INIT"), Clear("L6"); }
  void ClearItOnProg() { Press("PROG"), Clear("L1"); }

 protected:
  void Prepare() override {
    ToVienna::Prepare();
    start.airports.push_back({48.3538, 11.7861, 1487});
  }
};

// A deleted level reads 0, yet the descent has to begin at the altitude flown and within 3 miles
// of the predicted top. The case that loses its level during the descent skips that part and is
// judged by its landing.
TEST_P(WithoutALevel, AnAircraftDescendsWherePredictedAndLands) {
  const LostLevel& c = GetParam();
  ConstrainOnLegs("STO", "/FL150A");
  Press("EXEC");
  CruiseTowards("WLD");
  FlyUntil([&] { return standIn->Altitude() <= c.clearedAt; });
  (this->*c.clear)(), Pass(1);
  ASSERT_EQ(SetData.CruiseAlt, 0);
  // Copied now, because later predictions may move the published point.
  const GeoPoint top{predictions.PubTodLat, predictions.PubTodLon};
  if (flight.FlightPhase == 2) {
    FlyUntil([] { return flight.FlightPhase == 3; });
    EXPECT_NEAR(standIn->Altitude(), c.clearedAt, 50);
    EXPECT_LT(DistanceTo(top), 3);
  }
  FlyUntil([&] { return standIn->OnGround(); });
  EXPECT_LT(Distance(track.back().place, Fix(c.destination)), 1.5);
  // The plan to EDDM does not lead over STO. Where it does, "at or above FL150" is expected to be
  // flown at 15000 ft.
  if (Contains(Plan(), "STO")) {
    EXPECT_NEAR(Passing("STO").altitude, 15000, 50);
  }
}
using W = WithoutALevel;
INSTANTIATE_TEST_SUITE_P(Flights, WithoutALevel,
                         testing::Values(LostLevel{"InAnotherPlan", "EDDM", 33000, &W::ActivatePlanWithoutOne},
                                         LostLevel{"InTheCruise", "LOWW", 33000, &W::ClearItOnInit},
                                         LostLevel{"InTheDescent", "LOWW", 28000, &W::ClearItOnProg}),
                         [](const auto& lost) { return lost.param.name; });

// The limit asks for 24000 ft or more, but the aircraft is at 20000 ft. A descent must not aim
// upwards, so its target is the present altitude.
TEST_F(ToVienna, NoDescentWithoutALevelAimsAboveTheAircraft) {
  ConstrainOnLegs("STO", "/FL240A");
  Press("EXEC");
  Press("INIT"), Clear("L6");
  Place(Moved(Fix("STO"), 270, 45), 90, 20000);
  Press("DIR"), Enter("STO", "L1"), Press("R6");
  FlyUntil([] { return flight.FlightPhase == 3; });
  EXPECT_NEAR(flight.CmdAlt * 10, 20000, 50);
}

// With the destination at the origin there is no distance to cover, and a descent could begin at
// once. It has to wait for the acceleration altitude above the field.
TEST_F(Flight, BackToItsOriginClimbsBeforeItDescends) {
  Initialise("100", "EDDF/EDDF");
  EnterRoute({});
  Press("EXEC");
  TakeOff();
  FlyUntil([] { return flight.FlightPhase == 3; }, 5);
  EXPECT_NEAR(standIn->Altitude(), SetData.OrigElevation + CduData.AccAlt, 150);
  FlyUntil([&] { return standIn->OnGround(); }, 20);
  EXPECT_LT(Distance(track.back().place, Fix("EDDF")), 1.5);
}

}  // namespace
