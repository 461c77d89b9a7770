// Landed and off again: circuits flown by hand, and what the pilot enters between them.
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/runway_ends.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/predictions.h"
#include "tests/fleet/controller.h"
#include "tests/flight/flight.h"

namespace {

// From runway 25C at Frankfurt, and back to it.
class Runway : public Flight {
 protected:
  void SetUp() override {
    Flight::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
    runway = *FindRunwayEnd("EDDF", "25C");
  }
  // Puts the aircraft back at the runway end, wherever the last circuit left it, so circuits can
  // follow one another without taxiing. What was selected by hand is given back first, and so the
  // unit flies the climb.
  void TakeOffAgain() {
    standIn->GiveBack();
    PlaceAircraft(runway.Lat, runway.Lon, runway.Course, runway.Elevation, 0);
    Pass(1);
    TakeOff();
    FlyUntil([&] { return standIn->Altitude() > runway.Elevation + 250; }, 3);
  }
  // Before the flight is over, with the stick. Then the unit has the aircraft again.
  void TouchAndGo() {
    standIn->GiveBack();
    // Present heading and a level well above the 600 ft waited for: the aircraft goes straight
    // ahead and doesn't level off before it is given back.
    standIn->SelectHeading(standIn->Heading()), standIn->SelectAltitude(runway.Elevation + 3000, 2000);
    TakeOff();
    FlyUntil([&] { return standIn->Altitude() > runway.Elevation + 600; }, 5);
    standIn->GiveBack();
  }
  void FlyToFinal(const WayToFinal& way = {}) {
    Controller controller(*standIn, runway, way);
    // The comma makes the controller steer once in each cycle, before it is asked whether it has
    // finished. It lives only for this call, so the rest of the landing is flown without it.
    FlyUntil([&] { return controller.Lead(), controller.Over(); }, 30);
  }
  // Leaves the aircraft at the first touch of the wheels, still fast and with the flight not yet
  // over. Stop, TouchAndGo or a new approach then decides what becomes of it.
  void Land(const WayToFinal& way) {
    FlyToFinal(way);
    FlyUntil([&] { return standIn->Altitude() < runway.Elevation + 500; }, 15);
    EXPECT_LT(standIn->Ias(), 165);
    EXPECT_EQ(flight.FlightPhase, 4);
    FlyUntil([&] { return standIn->OnGround(); }, 5);
  }
  // Waits for the unit itself to end the flight, at most 10 simulated minutes. The phase must be
  // back at 1, or the next take-off would begin in the phase of the landing.
  void Stop() {
    FlyUntil([] { return predictions.FlightOver; }, 10);
    EXPECT_EQ(flight.FlightPhase, 1);
  }

  // Both where TakeOffAgain starts and where the controller leads to. A test that assigns another
  // end between the two takes off from one runway and lands on the other.
  RunwayEnd runway;
};

// With its approach in the plan.
class Circuit : public Runway {
 protected:
  void SetUp() override {
    Runway::SetUp();
    // Level 100 is 10,000 ft, the altitude that the climbs below are measured against.
    Initialise("100", "EDDF/EDDF");
    Arrivals(), Choose("ILS25C"), Press("R6");
    ClearGap();
    Press("EXEC");
  }
};

struct CircuitCase {
  const char* name;
  WayToFinal way;
};
class EachCircuit : public Circuit, public testing::WithParamInterface<CircuitCase> {};

// Three landings in one session, so that anything left over from one circuit meets the next. The
// fourth take-off must reach the cruising level and stay there, not be led down to the approach
// again.
TEST_P(EachCircuit, IsLandedAndFollowedByATakeOff) {
  for (int circuits = 0; circuits < 3; ++circuits) {
    TakeOffAgain();
    Land(GetParam().way);
    Stop();
  }
  TakeOffAgain();
  FlyUntil([&] { return standIn->Altitude() > 9900; }, 10);
  Pass(10);
  EXPECT_NEAR(standIn->Altitude(), 10'000, 100);
}
// The cases by headings have the same numbers as the other two and leave the last field at its
// default.
INSTANTIATE_TEST_SUITE_P(Ways, EachCircuit,
                         testing::Values(CircuitCase{"Low", {1200, 2, 6, true}},
                                         CircuitCase{"High", {3200, 4, 14, true}},
                                         CircuitCase{"LowByHeadings", {1200, 2, 6}},
                                         CircuitCase{"HighByHeadings", {3200, 4, 14}}),
                         [](const auto& circuit) { return circuit.param.name; });

// The pilot has only selected the altitude, until the glide path meets it.
TEST_F(Circuit, ALowOneLedByTheUnitIsLandedToo) {
  const auto farOut = [&](double miles) { return DistanceTo({runway.Lat, runway.Lon}) > miles; };
  TakeOffAgain();
  standIn->SelectAltitude(runway.Elevation + 1200, 1500);
  FlyUntil([&] { return farOut(8); }, 10);
  // The wait to get beyond 8 NM has to come first: just after the take-off the aircraft is within
  // 8 NM already, and this condition would hold at once.
  FlyUntil([&] { return !farOut(8); }, 40);
  EXPECT_EQ(flight.FlightPhase, 4) << "or it would hurry";
  // A three-degree path is about 1,270 ft above the runway at 4 NM, so the aircraft is given back
  // from 1,200 ft just before it meets the path.
  FlyUntil([&] { return !farOut(4); }, 5);
  standIn->GiveBack();
  FlyUntil([&] { return standIn->OnGround(); }, 5);
  Stop();
}

TEST_F(Circuit, TheApproachActivatedDownwindKeepsTheAltitude) {
  TakeOffAgain(), Land({}), Stop(), TakeOffAgain();
  const double level = runway.Elevation + 3400;
  standIn->SelectHeading(runway.Course + 180), standIn->SelectAltitude(level, 2000);
  FlyUntil([&] { return standIn->Altitude() > level - 20; }, 5);
  Press("PERF"), Press("L6"), Press("L6"), Pass(1);
  ASSERT_EQ(flight.FlightPhase, 4) << Screen();
  // Only the heading is selected again. The altitude is now up to the unit, which must hold the
  // level until 12 NM out although the approach is active.
  standIn->GiveBack(), standIn->SelectHeading(runway.Course + 180);
  FlyUntil([&] { return DistanceTo({runway.Lat, runway.Lon}) > 12; }, 10);
  EXPECT_NEAR(standIn->Altitude(), level, 100);
  Land({});
}

TEST_F(Circuit, OnlyTheMissedApproachGoesWithAGoAroundLandedByHand) {
  TakeOffAgain(), FlyToFinal();
  FlyUntil([&] { return standIn->Altitude() < runway.Elevation + 800; }, 15);
  standIn->GiveBack();
  // The unit needs a pass between the two values, or the second would overwrite the first before
  // it was read.
  server->Put<uint8_t>(0x48F2, 6), Pass(1), server->Put<uint8_t>(0x48F2, 4);
  FlyUntil([&] { return standIn->Altitude() > runway.Elevation + 2500; }, 5);
  FlyToFinal();
  FlyUntil([&] { return standIn->OnGround(); }, 15);
  Stop();
  // The whole text is compared: a lost fix of the approach fails as much as a row left over from
  // the missed approach.
  EXPECT_EQ(Plan(), "REDGO LEDKI RW25C EDDF25C (1500) EDDF ");
}

// With an approach the unit has something to fly. Without one nobody is led back to the ground.
TEST_F(Circuit, ATakeOffWithOnlyTheAirportAheadClimbs) {
  const auto expectClimb = [&](const char* what) {
    // 30 s of the clock at 16 times the speed are 8 simulated minutes, enough for the climb and
    // for levelling off.
    TakeOffAgain(), Pass(30);
    EXPECT_NEAR(standIn->Altitude(), 10'000, 100) << what << ": " << Plan();
  };
  TakeOffAgain(), Land({}), Stop();
  Press("F-PLN"), Clear("L2"), Press("EXEC"), Pass(2);
  expectClimb("a row cleared after the landing");
  // The climb before ended in the air at 10,000 ft. This brings the aircraft down, so the second
  // case starts from a finished flight too.
  Land({}), Stop();
  Press("INIT"), Enter("EDDF/EDDF", "R1"), Enter("100", "L6"), Pass(2);
  expectClimb("the airports typed again");
}

// Only the airports are typed, and the pilot lands by sight where the wind lets him.
TEST_F(Runway, ACircuitWithoutAnApproachIsLandedToo) {
  Initialise("100", "EDDF/EDDF"), Press("EXEC");
  for (const char* end : {"25C", "07C", "07C"}) {
    TakeOffAgain();
    // Changed after the take-off, so the circuits run from 25C to 25C, from 25C to 07C and from
    // 07C to 07C.
    runway = *FindRunwayEnd("EDDF", end);
    Land({3200, 4, 14}), Stop();
  }
  TakeOffAgain(), Pass(30);
  EXPECT_NEAR(standIn->Altitude(), 10'000, 100);
}

// The plan keeps its approach to 25C while the controller leads to 07C, so the landing must be
// recognised away from the planned runway.
TEST_F(Circuit, TheNextOneMayEndOnAnotherRunway) {
  TakeOffAgain(), Land({3200, 4, 14}), Stop(), TakeOffAgain();
  runway = *FindRunwayEnd("EDDF", "07C");
  Land({3200, 4, 14});
}

// The fix passed last lies far from the airport.
TEST_F(Runway, ATakeOffAfterARoundTripClimbs) {
  Initialise("100", "EDDF/EDDF"), EnterRoute({"WUR", "DKB"}), Press("EXEC");
  TakeOffAgain(), FlyTo("EDDF");
  Land({3200, 4, 14}), Stop();
  side.ScratchText.clear();
  // TAU is put in and taken out again, each time with EXEC. The plan is thus changed twice after
  // the landing and ends without a fix ahead.
  Press("F-PLN"), Enter("TAU", "L2"), Press("EXEC"), Pass(1);
  Press("F-PLN"), Clear("L" + LineOf("TAU")), Press("EXEC"), Pass(1);
  TakeOffAgain(), Pass(30);
  EXPECT_NEAR(standIn->Altitude(), 10'000, 100);
}

TEST_F(Runway, AnotherFlightTypedInTheClimbIsFlownDown) {
  Initialise("100", "EDDF/EDDF"), Press("EXEC");
  TakeOffAgain(), Pass(5), side.ScratchText.clear();
  Press("INIT"), Press("R6"), Pass(1), side.ScratchText.clear();
  Press("INIT"), Enter("EDDF/EDDM", "R1"), Enter("100", "L6"), Pass(1);
  standIn->SelectHeading(130);
  FlyUntil([] { return flight.FlightPhase == 3; }, 60);
  // From 10,000 ft to Munich at about 1,500 ft are 8,500 ft, which at some 320 ft per NM take
  // about 27 NM.
  EXPECT_NEAR(DistanceTo({SetData.DestLat, SetData.DestLon}), 27, 5);
}

// The pilot turns back from the cruise.
TEST_F(Runway, AfterATouchAndGoElsewhereTheFlightGoesOn) {
  Initialise("100", "EDDF/EDDM"), EnterRoute({"WUR", "DKB"}), Press("EXEC");
  TakeOffAgain();
  FlyUntil([] { return flight.FlightPhase == 2; }, 15);
  FlyToFinal();
  FlyUntil([&] { return standIn->OnGround(); }, 15);
  // Climbs away at once, before the flight counts as over, so the plan to Munich has to stay in
  // force.
  TouchAndGo(), Pass(30);
  EXPECT_NEAR(standIn->Altitude(), 10'000, 100);
}

// Landed, and slow: the pilot chooses the next approach now or a little later.
class NextApproachChosen;
// Holds a pointer to a method of the class, which in turn takes this struct as its parameter;
// hence the class is declared ahead.
struct NextApproach {
  const char *name, *approach;
  void (NextApproachChosen::*choose)();
};
// The ways to choose are public because the list of cases outside the class takes their addresses.
class NextApproachChosen : public Circuit, public testing::WithParamInterface<NextApproach> {
 public:
  void RollingOut() { Take(), Confirm(), Pass(kUntilOver); }
  void WaitingForExec() { Take(), Pass(kUntilOver), Confirm(); }
  void Standing() { Stop(), Take(), Confirm(); }
  void InAStopAndGo() { Take(), Confirm(), TouchAndGo(); }
  void BeforeAFastTaxi() {
    Take(), Confirm();
    PlaceAircraft(runway.Lat, runway.Lon, runway.Course, runway.Elevation, 55), Pass(kUntilOver);
  }

 protected:
  // Of the clock: 640 simulated seconds, more than the 10 minutes in which Stop expects the flight
  // to be over.
  static constexpr double kUntilOver = 40;  // s
  void SetUp() override {
    Circuit::SetUp();
    TakeOffAgain(), Land({3200, 4, 14});
    FlyUntil([&] { return standIn->Ias() < 30; }, 3);
    Pass(5);
  }
  // Leaves the choice pending. Only Confirm puts it into the plan, and WaitingForExec lets the
  // time run out between the two.
  void Take() {
    side.ScratchText.clear();
    Arrivals(), Choose(GetParam().approach);
  }
  void Confirm() { Press("R6"), Press("EXEC"), Pass(1); }
};

TEST_P(NextApproachChosen, IsFlownAfterTheTakeOff) {
  (this->*GetParam().choose)();
  // Holds for Standing too, where Stop had seen the flight end: the confirmed approach has opened
  // a new one.
  EXPECT_FALSE(predictions.FlightOver);
  // After the stop-and-go the aircraft is in the air already.
  if (standIn->OnGround()) TakeOffAgain();
  FlyUntil([&] { return standIn->OnGround(); }, 60);
  // "ILS07C" without its first three letters is "07C".
  const auto end = FindRunwayEnd("EDDF", std::string(GetParam().approach).substr(3));
  EXPECT_LT(DistanceTo({end->Lat, end->Lon}), 1.5);
}
using N = NextApproachChosen;
INSTANTIATE_TEST_SUITE_P(Moments, NextApproachChosen,
                         testing::Values(NextApproach{"RollingOut", "ILS07C", &N::RollingOut},
                                         NextApproach{"TheSameRollingOut", "ILS25C", &N::RollingOut},
                                         NextApproach{"WaitingForExec", "ILS07C", &N::WaitingForExec},
                                         NextApproach{"Standing", "ILS25L", &N::Standing},
                                         NextApproach{"InAStopAndGo", "ILS07C", &N::InAStopAndGo},
                                         NextApproach{"BeforeAFastTaxi", "ILS07C", &N::BeforeAFastTaxi}),
                         [](const auto& next) { return next.param.name; });

TEST_F(Circuit, AfterATouchAndGoTheNextApproachIsForATakeOffToo) {
  TakeOffAgain(), Land({3200, 4, 14}), TouchAndGo();
  EXPECT_EQ(flight.FlightPhase, 5);
  FlyToFinal({3200, 4, 14});
  FlyUntil([&] { return standIn->OnGround() && standIn->Ias() < 100; }, 15);
  side.ScratchText.clear();
  Arrivals(), Choose("ILS07C"), Press("R6"), Press("EXEC"), Pass(0.3);
  TouchAndGo();
  // The same manoeuvre gave 5 above. With a new approach confirmed on the runway it counts as a
  // take-off.
  EXPECT_EQ(flight.FlightPhase, 1);
}

TEST_F(Circuit, AnApproachErasedAfterTheLandingLeavesTheFlightOver) {
  TakeOffAgain(), Land({3200, 4, 14});
  FlyUntil([&] { return standIn->Ias() < 30; }, 3);
  Pass(5), side.ScratchText.clear();
  // Never confirmed, so unlike in the cases above the flight ends while the choice is pending, and
  // erasing it must not revive the flight.
  Arrivals(), Choose("ILS07C"), Pass(40);
  side.ScratchText.clear(), ShowPage("LEGS"), Press("L6"), Pass(1);
  EXPECT_TRUE(predictions.FlightOver);
  TakeOffAgain(), Pass(30);
  EXPECT_NEAR(standIn->Altitude(), 10'000, 100);
}

}  // namespace
