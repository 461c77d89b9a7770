// On the ground after a flight, an entry of the route begins the next one. Before and during it, it changes the present
// one.
#include <functional>

#include "mcdu/common/text/numbers.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "tests/plan/flight_to_vienna.h"

namespace {

using testing::StartsWith;

// Both are in the form that Performance() returns: cruise level and temperature, V1, flaps, flex
// temperature, QNH, minimum and reserve fuel. Without entries the temperature is 999, and the
// empty flaps leave two blanks in a row.
constexpr char kEntered[] = "FL330/-40 140 2/1.5UP 50 30.12 200 1800", kNothing[] = "FL0/999 0  0 0.00 0 0";

// Flies by holding the aircraft at a few places for some seconds, and reads from Performance()
// whether a new flight has begun: it clears what was entered, while a correction keeps it.
class NextFlight : public FlightToVienna {
 protected:
  // Hides the Enter of the base class, which takes no page. The pauses let the cycles run before
  // the key is pressed and after it.
  void Enter(const std::string& page, const std::string& entry, const std::string& key, int perfPage = 1) {
    side.PerfPage = static_cast<int16_t>(perfPage);
    ShowPage(page), Pass(0.5);
    Put(entry, key), Pass(0.5);
  }
  void EnterPerformance() {
    Enter("INIT", "FL330/-40", "L6"), Enter("PERF", "140", "L1"), Enter("PERF", "2/1.5UP", "R3"),
        Enter("PERF", "50", "R4");
    // The fuel is typed in thousands, so 1.8 is read back as 1800.
    Enter("PERF", "30.12", "L1", 5), Enter("PERF", "200", "R3", 5), Enter("INITB", "1.8", "L3");
    ASSERT_EQ(Performance(), kEntered);
  }
  static std::string Performance() {
    // An entered V1 is stored negated: -140 gives 140, and whatever is not below -1 counts as none
    // and gives 0.
    return "FL" + NumText(SetData.CruiseAlt / 100) + "/" + NumText(entries.CrzTemp) + " " +
           NumText(CduData.V1Entry < -1 ? -CduData.V1Entry : 0) + " " + entries.FlapsThs + " " +
           NumText(CduData.FlexTemp) + " " + Format(CduData.ApprQnh, "0.00") + " " + NumText(CduData.DhMda) + " " +
           NumText(CduData.RteRsvFuel);
  }

  // The simulator puts the aircraft there and holds it.
  void Hold(double latitude, double longitude, double altitude, double speed, double seconds) {
    PlaceAircraft(latitude, longitude, 250, altitude, speed);
    // The pause keeps the aircraft in its place while the seconds pass, although it still has the
    // speed given.
    server->Put<int16_t>(offset::kPauseCommand, 1);
    Pass(seconds);
  }
  // The height is above the field, which lies at 364 ft. Exactly 0 is on the ground, and the check
  // makes sure that the unit has noticed it.
  void AtFrankfurt(double height, double speed, double seconds = 1) {
    Hold(50.0333, 8.5706, 364 + height, speed, seconds);
    ASSERT_EQ(aircraft.OnGround, height == 0);
  }
  // Six seconds over each of the first two fixes move the active leg on, which the tests check
  // before they land. Both fixes must be in the plan.
  void Cruise() {
    for (const char* fix : {"WUR", "DKB"}) Hold(Leg(fix).Lat, Leg(fix).Lon, 33000, 280, 6);
  }
};

TEST_F(NextFlight, BeginsWithAnyEntryOfTheRoute) {
  Enter("LOADSAV", "", "L1");  // EDDFLOWW
  const struct {
    const char *page, *entry, *key, *plan;
    double latitude = 50.0333, longitude = 8.5706;  // of the landing
  } cases[] = {
      {"INIT", "EDDF/LOWW", "R1", "--- LOWW "},
      {"INIT", "EDDF/LSZH", "R1", "--- LSZH "},
      {"INIT", "/LSZH", "R1", "--- LSZH "},
      {"INIT", "EDDF/LSZH", "R1", "--- LSZH ", 48.1103, 16.5697},
      {"INIT", "EDDF/LSZH", "R1", "--- LSZH ", 49.4987, 11.0781},
      {"INIT", "EDDFLOWW", "L1", "WUR DKB MAH LNZ --- LOWW "},
      {"INIT", "ZZ", "L1", "WUR DKB MAH LNZ --- LOWW "},  // from the list
      {"ROUTE", "LSZH", "R1", "LSZH "},
  };
  // Each case flies the whole way again: plan, performance, cruise, landing, entry. The landing
  // may be at the origin, at Vienna or at neither, and a new flight must begin at all of them.
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.page) + " " + c.entry);
    AtFrankfurt(0, 0);
    Enter("INIT", "EDDM/LSZH", "R1"), Enter("INIT", "EDDFLOWW", "L1");
    EnterPerformance();
    Cruise();
    ASSERT_GT(SetData.ActiveLeg, 1);
    Hold(c.latitude, c.longitude, 0, 0, 1);
    ASSERT_TRUE(aircraft.OnGround);
    Enter(c.page, c.entry, c.key);
    // "ZZ" names no single route and opens a list, from which the first is taken.
    if (side.CurrentPage == "CORTES") Put("", "L1"), Pass(0.5);
    EXPECT_EQ(Plan(), c.plan);
    EXPECT_LE(SetData.ActiveLeg, 1);
    EXPECT_EQ(Performance(), kNothing);
    Press("F-PLN"), Pass(1);
    EXPECT_THAT(Left(1), StartsWith("EDDF")) << Screen();
    Put("", "L1"), Press("L1");
    EXPECT_EQ(side.CurrentPage, "SID") << "a departure can be chosen";

    // The performance now belongs to the new flight. Another entry of the route without a flight
    // in between must leave it alone.
    EnterPerformance();
    Enter("INIT", "EDDF/EDDM", "R1");
    EXPECT_EQ(SetData.DestIcao, "EDDM");
    EXPECT_EQ(Performance(), kEntered) << "a correction is no further flight";
  }
}

// The next flight may have the same route as the last. Whether it comes from the secondary plan or
// from a saved state, it must start with all its fixes ahead and count as new only once.
TEST_F(NextFlight, CanBeTheSameOnceMore) {
  const auto copy = [&] { Press("SEC F-PLN"), Pass(0.5), Press("L1"), Pass(0.5), Press("F-PLN"), Pass(0.5); };
  const auto activate = [&] { Press("SEC F-PLN"), Pass(0.5), Press("L4"), Pass(0.5); };
  const auto save = [&] { Enter("PRESET", "VIENNA", "L1"); };
  const auto load = [&] { Enter("PRESET", "VIENNA", "R1"); };
  const struct {
    const char* name;
    std::function<void()> inFlight, onTheGround;
  } cases[] = {
      {"copied to the secondary plan", copy, activate},
      {"saved after the flight", [] {}, [&] { save(), load(); }},
      {"put back to where it was saved", [] {}, [&] { save(), Press("R2"), AtFrankfurt(3000, 200, 6), load(); }},
      {"loaded just before the simulator puts the aircraft there", [] {},
       [&] { load(), save(), Press("R2"), AtFrankfurt(3000, 200, 6), load(), AtFrankfurt(0, 0); }},
  };
  // The order of the cases matters: the last one starts by loading the state that an earlier one
  // saved under the same name.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    side.ScratchText.clear();
    Cruise();
    ASSERT_GT(SetData.ActiveLeg, 1);
    c.inFlight();
    AtFrankfurt(0, 0);
    c.onTheGround(), Pass(1);
    EXPECT_EQ(Ahead(), "WUR DKB MAH LNZ --- LOWW ");
    EnterPerformance();
    // Changes the destination and back. Had this begun another flight, the performance would be
    // gone, and with it the fixes before Vienna.
    Enter("INIT", "EDDF/LSZH", "R1"), Enter("INIT", "EDDF/LOWW", "R1");
    EXPECT_EQ(Performance(), kEntered) << "a correction is no further flight";
    EXPECT_EQ(Ahead(), "WUR DKB MAH LNZ --- LOWW ");
  }
}

// The cases follow one another on the same flight, and none may count as its end: too slow to have
// flown, too short a hop, a jump while loading, or still rolling at 110 kt after touching down.
TEST_F(NextFlight, DoesNotBeginBeforeThisOneIsOver) {
  const struct {
    const char* name;
    std::function<void()> events;
  } cases[] = {
      {"at the gate", [] {}},
      {"an aborted take-off", [&] { AtFrankfurt(0, 110, 10), AtFrankfurt(0, 0, 40); }},
      {"a hop on the runway", [&] { AtFrankfurt(0, 130), AtFrankfurt(40, 140, 6), AtFrankfurt(0, 0, 40); }},
      {"while the simulator loads", [&] { Hold(0.5, 0.5, 9000, 0, 2), AtFrankfurt(0, 0, 40); }},
      {"in flight", [&] { AtFrankfurt(3000, 200, 10); }},
      {"a touch-and-go", [&] { AtFrankfurt(3000, 200, 10), AtFrankfurt(0, 110, 10); }},
  };
  EnterPerformance();
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    c.events();
    // Ends with LOWW again, so that the next case finds the destination it started with.
    for (const char* destination : {"LSZH", "LOWW"}) {
      Enter("INIT", std::string("EDDF/") + destination, "R1");
      EXPECT_EQ(SetData.DestIcao, destination);
    }
    EXPECT_THAT(Plan(), StartsWith("WUR DKB MAH LNZ --- "));
    EXPECT_EQ(Performance(), kEntered);
  }
}

// Performance() reads the plan on show. A copy brings the values along, a new route on the
// secondary plan clears them there, and the primary plan still has its own.
TEST_F(NextFlight, OnTheSecondaryPlanHasNoPerformanceOfThisOne) {
  EnterPerformance();
  for (const auto& [entry, key] : {std::pair{"LOWW/EDDF", "R1"}, {"LOWWEDDF1", "L1"}}) {
    SCOPED_TRACE(entry);
    Press("SEC F-PLN"), Pass(0.5), Put("", "L1"), Pass(0.5);
    EXPECT_EQ(Performance(), kEntered) << "a copy has them";
    Press("SEC F-PLN"), Pass(0.5), Put("", "R1"), Pass(0.5);
    Put(entry, key), Pass(0.5);
    EXPECT_EQ(Performance(), kNothing);
    Press("F-PLN"), Pass(0.5);
    EXPECT_EQ(Performance(), kEntered) << "this flight keeps them";
  }
  // Activating the secondary plan replaces the primary one together with its performance, which is
  // empty by now.
  Press("SEC F-PLN"), Pass(0.5), Put("", "L4"), Pass(0.5);
  EXPECT_EQ(Performance(), kNothing);
}

// Around the airport, without passing any fix of a plan.
class NextFlightAfterARestart : public NextFlight {
  // An earlier session makes a short flight round the airport, lands and ends. The one under test
  // has only what was stored to tell it that a flight took place.
  void Prepare() override {
    FlightToVienna::Prepare();
    SessionBefore([this] {
      Press("INIT"), Press("R3"), Pass(0.5);
      Enter("INIT", "EDDF/EDDF", "R1"), EnterPerformance();
      AtFrankfurt(1500, 160, 20), AtFrankfurt(0, 0, 60);
    });
  }
  // Goes straight to Unit, so that the plan is the one left by the session before.
  void SetUp() override { Unit::SetUp(); }
};

TEST_F(NextFlightAfterARestart, BeginsWithAnEntryToo) {
  // Shows that the stored performance came back; otherwise finding it empty after the entry would
  // prove nothing.
  ASSERT_EQ(CduData.DhMda, 200);
  Enter("INIT", "EDDF/LSZH", "R1");
  EXPECT_EQ(Performance(), kNothing);
  EXPECT_EQ(SetData.DestIcao, "LSZH");
}

// The evening after, the unit is switched on before the simulator.
struct LastFlight {
  const char* name;
  // Where the last session left the aircraft. A height of 0 means standing there, any other means
  // held in the air at 280 kt.
  GeoPoint end;
  double height;  // ft
  GeoPoint gate;  // where the aircraft stands when the simulator comes
};
constexpr GeoPoint kZurich{47.4581, 8.5481}, kFrankfurt{50.0333, 8.5706};

class NextFlightBeforeTheSimulator : public NextFlight, public testing::WithParamInterface<LastFlight> {
  // The session before ends after a minute at the place given by the parameter. The one under test
  // then starts without a simulator, until the test calls StartSimulator.
  void Prepare() override {
    start.airports = {{50.0333, 8.5706, 364}, {47.4581, 8.5481, 1416}};
    SessionBefore([this] {
      Enter("INIT", "EDDF/LSZH", "R1"), Enter("INIT", "EDDFLSZH1", "L1"), Press("EXEC");
      const auto& [name, end, height, gate] = GetParam();
      AtFrankfurt(3000, 200, 10), Hold(end.Lat, end.Lon, height, height == 0 ? 0 : 280, 60);
    });
    simulatorRuns = false;
  }
  void SetUp() override { Unit::SetUp(); }
};

TEST_P(NextFlightBeforeTheSimulator, WaitsAtItsOriginForTheTakeOff) {
  Enter("MENU", "", "L1");
  Enter("INIT", "EDDF/LOWW", "R1");
  EXPECT_EQ(Plan(), "--- LOWW ") << "nothing is left of the last flight";
  // For a minute and a half there is no aircraft to follow. The last known position, at Zurich in
  // two of the cases, must not move the new plan on.
  Enter("INIT", "LSZH/EDDF", "R1"), Enter("INIT", "", "L1"), Pass(90);
  const std::string planned = Plan();
  EXPECT_THAT(planned, StartsWith("NATOR")) << Screen();
  // Used before and after the simulator starts; apart from the message, the same must hold both
  // times: first leg active, first phase, and a departure still open to choice.
  const auto expectAtGate = [&](const char* message) {
    EXPECT_EQ(SetData.ActiveLeg, 1);
    EXPECT_EQ(flight.FlightPhase, 1);
    EXPECT_EQ(Scratchpad(), message);
    Press("F-PLN"), Pass(1);
    EXPECT_THAT(Left(1), StartsWith("LSZH")) << Screen();
    Put("", "L1"), Press("L1");
    EXPECT_EQ(side.CurrentPage, "SID") << "a departure can be chosen";
  };
  expectAtGate("");
  // The gate need not be where the last flight ended, nor at the origin: in one case the aircraft
  // turns up at Frankfurt while the plan starts at LSZH.
  start.latitude = GetParam().gate.Lat, start.longitude = GetParam().gate.Lon;
  StartSimulator(), Pass(60);
  ASSERT_TRUE(aircraft.LinkActive);
  expectAtGate("&amALIGN IRS");
  EXPECT_EQ(Plan(), planned);
}
// The names become part of the test names, so they must differ and hold nothing but letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(After, NextFlightBeforeTheSimulator,
                         testing::Values(LastFlight{"ALanding", kZurich, 0, kZurich},
                                         LastFlight{"ALandingForgottenByTheSimulator", kZurich, 0, kFrankfurt},
                                         LastFlight{"OneBrokenOffInTheAir", {48.5, 8.5}, 33000, kZurich}),
                         [](const auto& last) { return last.param.name; });

}  // namespace
