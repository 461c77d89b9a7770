// Whole flights: prepared with the keys as a pilot does, then flown by the unit alone in the stand-in simulator. In all
// of them midnight passes, by both clocks.
#include "mcdu/state/flight.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <functional>
#include <iomanip>
#include <map>
#include <numbers>
#include <random>
#include <set>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "tests/cockpit/ehid_server.h"
#include "tests/rig.h"

namespace {

using testing::ElementsAre;

// Pass counts seconds of the clock. Once SpeedUp has been called, Pass(1) is 16 s of flight, while
// the limits given to FlyUntil and FlyFor are simulated minutes.
constexpr int kRate = 16;        // simulated seconds in one of the clock
constexpr double kCycle = 0.1;   // s of the clock
constexpr double kDay = 86'400;  // s

// Looks the fix up in the plan as it is at this moment. Ask for a place before a step that takes
// the fix out of the plan.
GeoPoint Fix(const std::string& ident) {
  return PointOf(Leg(ident));
}

std::string ActiveIdent() {
  return plan.FlightLegs[SetData.ActiveLeg].Ident.Str();
}

// NM before and behind a fix in which the aircraft turns.
double TurnRoom(const GeoPoint& from, const GeoPoint& fix, const GeoPoint& to) {
  // Course(fix, from) + 180 is the direction in which the aircraft arrives. A turn of 60 deg needs
  // 7 * tan(30) + 2 = 6 NM. The tangent grows without limit towards a turn of 180 deg, so it is
  // cut at 120, which gives 14 NM at most.
  constexpr double kRadius = 7, kSettle = 2, kSharpest = 120;  // NM, NM, deg; at the speed of the cruise
  const double turn = AngleDiff(static_cast<float>(Course(fix, to)), static_cast<float>(Course(fix, from) + 180));
  return kRadius * TanD(std::min(std::abs(turn), kSharpest) / 2) + kSettle;
}

class Flight : public Unit {
 protected:
  // The clock stands one minute before midnight and the simulator's a quarter of an hour before
  // it. At sixteen times the clock those 15 minutes last 56 s, so both pass midnight early in the
  // flight.
  void Prepare() override {
    platform::ByHand({2026, 5, 1}, kDay - 60);
    start.clock = 23 * 3600 + 45 * 60;
    start.airports = {{50.0333, 8.5706, 364}, {48.1103, 16.5697, 600}};
  }

  // What the pilot does

  void Initialise(const std::string& level, const std::string& airports = "EDDF/LOWW") {
    Press("INIT");
    Press("R3");  // aligns the IRS
    Pass(1);
    Press("CLR");  // which it reports
    Enter(airports, "R1");
    Enter("DLH94", "L3");
    Enter("30", "L5");
    Enter(level, "L6");
  }
  // Each ident goes beside the gap at the end of the plan, and so behind the ones before.
  void EnterRoute(const std::vector<std::string>& idents) {
    Press("F-PLN");
    for (const std::string& ident : idents) {
      Enter(ident, "L" + LineOf("---F-PLN"));
      if (Title() == "DUPLICATE NAMES") Press("L1");  // the nearest
    }
    ClearGap();
  }
  // By STO, with Budapest as the alternate.
  void PlanRunway11AtVienna() {
    // The route is closed by EnterRoute first. Choosing the approach opens a new gap between STO
    // and its first fix, which is why ClearGap is needed a second time before EXEC.
    Initialise("150");
    Enter("LHBP", "L2");
    EnterRoute({"STO"});
    Arrivals(), Choose("ILS11"), Press("R6");
    ClearGap();
    Press("EXEC");
  }
  // One press of CLR may merely remove a text or a message. It is repeated until the scratchpad
  // itself reads CLR, since only then does the line key delete something.
  void Clear(const std::string& lineKey) {
    while (Scratchpad() != "CLR") Press("CLR");
    Press(lineKey);
  }
  void ClearGap() { Clear("L" + LineOf("---F-PLN")); }
  void Constrain(const std::string& ident, const std::string& constraint) { Enter(constraint, "R" + LineOf(ident)); }
  void TakeOff() {
    SpeedUp();
    server->Put<int16_t>(0x088C, 16000);
  }

  // Line of LEGS that begins with the text, which the page is scrolled to.
  std::string LineOf(const std::string& text) {
    constexpr int kMostRows = 20;
    for (int scrolled = 0; scrolled < kMostRows; ++scrolled) {
      for (int line = 1; line <= 5; ++line)
        if (Left(line).starts_with(text)) return std::to_string(line);
      Press("UP");
    }
    ADD_FAILURE() << text << " is not on LEGS\n" << Screen();
    return "1";
  }
  // LEGS shows these rows in this order; pseudo-waypoints may stand between them.
  void ExpectListed(const std::vector<std::string>& rows) {
    Press("F-PLN");
    auto row = rows.begin();
    for (; row != rows.end() && !Contains(Left(1), "END OF"); Press("DOWN")) row += Left(1).starts_with(*row);
    EXPECT_TRUE(row == rows.end()) << *row << " is missing";
  }
  // When the aircraft will be there, as LEGS says in whole minutes.
  double Predicted(const std::string& ident) {
    Press("F-PLN");
    const std::string text = ShownText(&ScreenFields::tc, static_cast<int>(Val(LineOf(ident))));
    EXPECT_EQ(text.size(), 4) << Screen();
    return Continued(Val(text.substr(0, 2)) * 3600 + Val(text.substr(2)) * 60);
  }

  // What the simulator does

  void SpeedUp() { server->Put<uint16_t>(0x0C1A, kRate * 256); }
  // The second at the end lets the unit read the new position before a test presses keys that
  // depend on it. From here on the simulator runs at the higher rate.
  void Place(const GeoPoint& place, double heading, double altitude) {
    PlaceAircraft(place.Lat, place.Lon, heading, altitude);
    SpeedUp();
    Pass(1);
  }

  template <class Condition>
  void FlyUntil(Condition condition, double minutes = 90) {
    // One cycle is 1.6 s of flight, and the limit counts those. A condition that holds at once
    // flies nothing and notes nothing, so the track may still be empty afterwards. On a timeout
    // ASSERT leaves this function alone; the calling test goes on with its next line.
    for (double seconds = 0; !condition(); seconds += kCycle * kRate) {
      ASSERT_LT(seconds, minutes * 60) << standIn->ToText() << "\n" << Plan() << "\n" << Screen();
      Pass(kCycle);
      Note();
    }
  }
  // Ends when the leg to the fix becomes active, which is at the fix before it. To read the values
  // at the fix itself, fly on to the next one and ask Passing.
  void FlyTo(const std::string& ident) {
    FlyUntil([&] { return ActiveIdent() == ident; });
  }

  // What has been flown

  struct Moment {
    GeoPoint place;
    double altitude, ias, heading;
    double time;      // s
    std::string leg;  // ident of the active one
  };
  // Seconds of the day in which the flight began.
  double Continued(double secondsOfDay) const {
    return secondsOfDay < start.clock ? secondsOfDay + kDay : secondsOfDay;
  }
  void Note() {
    const auto clock = [this](uint32_t offset) { return server->Get<uint8_t>(offset); };
    track.push_back({{standIn->Latitude(), standIn->Longitude()},
                     standIn->Altitude(),
                     standIn->Ias(),
                     standIn->Heading(),
                     Continued(clock(0x023B) * 3600 + clock(0x023C) * 60 + clock(0x023A)),
                     ActiveIdent()});
    if (phases.empty() || phases.back() != flight.FlightPhase) phases.push_back(flight.FlightPhase);
    if (!Scratchpad().empty()) messages.insert(Scratchpad());
  }
  // The moment before the turn to the next leg.
  const Moment& Passing(const std::string& ident) const {
    const auto last = std::find_if(track.rbegin(), track.rend(), [&](const Moment& now) { return now.leg == ident; });
    EXPECT_NE(last, track.rend()) << ident;
    return last == track.rend() ? track.back() : *last;
  }
  // NM that the aircraft was aside of the path to the second fix at most, turns left out. Legs are short enough for
  // plain trigonometry.
  double Aside(const GeoPoint& from, const std::string& ident, double turnBefore, double turnBehind) const {
    const GeoPoint fix = Fix(ident);
    const double length = Distance(from, fix), course = Course(from, fix);
    double farthest = -1;
    for (const Moment& now : track) {
      const double flown = Distance(from, now.place);
      const double angle = (Course(from, now.place) - course) * std::numbers::pi / 180;
      const double along = flown * std::cos(angle);
      if (now.leg != ident || along < turnBefore || along > length - turnBehind) continue;
      farthest = std::max(farthest, std::abs(flown * std::sin(angle)));
    }
    EXPECT_GE(farthest, 0) << "nothing flown to " << ident;
    return farthest;
  }
  // The room of each turn is used twice: at the end of the leg before the fix and at the beginning
  // of the one behind it. The last leg is measured up to its end.
  void ExpectOnPath(const std::vector<std::string>& idents, const GeoPoint& from, double firstTurn) const {
    GeoPoint before = from;
    double turn = firstTurn;
    for (size_t i = 0; i < idents.size(); ++i) {
      const GeoPoint fix = Fix(idents[i]);
      const double next = i + 1 < idents.size() ? TurnRoom(before, fix, Fix(idents[i + 1])) : 0;
      EXPECT_LT(Aside(before, idents[i], turn, next), 1) << "on the way to " << idents[i];
      before = fix;
      turn = next;
    }
  }

  std::vector<Moment> track;
  std::vector<int> phases;
  std::set<std::string> messages;
};

// The forecasts for DKB and Vienna are stored early, right behind SULUS, and compared with the
// times at which the aircraft really came there. The flight ends when the phase returns to 1 after
// the landing.
TEST_F(Flight, FollowsThePlanFromRunwayToRunway) {
  Initialise("330");
  EnterRoute({"SULUS", "OSPUL", "DKB", "OTT", "SBG", "LNZ", "STO"});
  Constrain("SULUS", "250/FL120");
  Constrain("STO", "220/7000");
  Press("EXEC");
  ASSERT_EQ(Plan(), "SULUS OSPUL DKB OTT SBG LNZ STO LOWW ");
  Form_KeyDown('A', 4);  // Alt + A: the radios are tuned automatically
  TakeOff();

  FlyTo("OSPUL");
  Pass(1);
  const double dkb = Predicted("DKB"), vienna = Predicted("LOWW");
  FlyTo("OTT");
  Pass(6);
  EXPECT_EQ(server->Get<uint16_t>(0x5494), 0x1230) << "VOR 1: OTT";
  EXPECT_EQ(server->Get<uint16_t>(0x0352), 0x1380) << "VOR 2: SBG";
  FlyUntil([&] { return standIn->OnGround(); });
  const double landed = track.back().time;
  FlyUntil([] { return flight.FlightPhase == 1; });

  constexpr double kOffRunway = 10;  // NM; the aircraft takes off the other way
  ExpectOnPath({"SULUS", "OSPUL", "DKB", "OTT", "SBG", "LNZ", "STO", "LOWW"}, {50.0333, 8.5706}, kOffRunway);
  EXPECT_NEAR(Passing("SULUS").altitude, 12000, 50);
  EXPECT_NEAR(Passing("SULUS").ias, 250, 2);
  EXPECT_NEAR(Passing("STO").altitude, 7000, 300);
  EXPECT_NEAR(Passing("STO").ias, 220, 2);
  EXPECT_NEAR(dkb, Passing("DKB").time, 120);
  EXPECT_NEAR(vienna, landed, 180);
  EXPECT_THAT(phases, ElementsAre(1, 2, 3, 4, 1));
  // The set holds what the scratchpad has shown during the flight, so one unexpected message at
  // any moment fails this line.
  EXPECT_THAT(messages, ElementsAre("&amENTER DESTINATION DATA"));
  EXPECT_LT(Distance(track.back().place, Fix("LOWW")), 1.5);
}

TEST_F(Flight, FliesWhatThePerformancePagesSay) {
  const auto word = [this](uint32_t offset) { return server->Get<int16_t>(offset); };
  // The direction is decided once, at the call: below the altitude the aircraft is awaited
  // climbing through it, above it descending. The commanded speed is read in the moment after the
  // crossing.
  const auto speedAt = [&](double altitude) {
    const double side = standIn->Altitude() < altitude ? 1 : -1;
    FlyUntil([&] { return side * (standIn->Altitude() - altitude) > 0; });
    return word(0x0520);
  };
  // An empty text just presses the key, which lets one list mix entries with keys for the next
  // page or for confirming.
  const auto enter = [this](std::initializer_list<std::pair<const char*, const char*>> entries) {
    for (const auto& [text, key] : entries) Enter(text, key);
    Pass(1);
  };
  Initialise("350");
  EnterRoute({"SULUS", "OSPUL", "DKB", "OTT", "SBG"});
  Press("EXEC");
  Form_KeyDown('A', 4);

  Press("INIT");
  Press("NEXT PAGE");
  // Weight 112 and fuel 15, both in thousands of pounds, make up the 127,000 lb for which the
  // take-off speeds are worked out below.
  enter({{"112/28", "R1"}, {"15", "R2"}, {"0.5", "L1"}, {"/5", "L3"}, {"/0045", "L5"}, {"-20", "R6"}});
  EXPECT_NEAR(aircraft.FuelOnBoard, 15000, 10);

  Press("PERF");
  enter({{"2/1.5UP", "R3"},
         {"", "L1"},
         {"", "L1"},
         {"", "L2"},
         {"", "L2"},
         {"140", "L3"},
         {"1864/2864", "L5"},
         {"50", "R4"}});
  EXPECT_EQ(Left(1) + " " + Left(2), "129 132");  // at 127,000 lb the table gives 128.8 and 131.5
  EXPECT_EQ(CduData.TripWind, -20);
  // R6 goes to the page of the next phase, so the same key L4 takes the speed of the climb here,
  // and those of the cruise and the descent in the line after the check.
  enter({{"", "R6"}, {"300", "L4"}});
  Pass(3);
  EXPECT_EQ(Left(4), "300");
  enter({{"", "R6"}, {".74", "L4"}, {"", "R6"}, {"260", "L4"}});
  enter({{"", "R6"}, {"1000", "L1"}, {"15", "L2"}, {"290/20", "L3"}, {"850", "R2"}, {"145", "L5"}});
  EXPECT_EQ(Left(4), "FL115");
  EXPECT_EQ(word(0x5564), 20085);

  Press("F-PLN");
  Press("R" + LineOf("SULUS"));
  enter({{"230/8000", "L2"}, {"FL120", "R3"}, {"", "L6"}, {"", "EXEC"}});
  Press("RAD NAV");
  enter({{"TAU", "L1"}, {"CHA", "R1"}, {"IFCW", "L3"}, {"MTR", "L5"}});

  TakeOff();
  // 10 kt more than the 140 typed on L3 of the take-off page. The 230 at 7000 ft comes from SULUS
  // and the 300 from the climb page, so each reading shows a different source of the speed.
  EXPECT_EQ(speedAt(2500), 150);
  EXPECT_EQ(speedAt(7000), 230);
  EXPECT_EQ(word(0x5494), 0x1670);
  EXPECT_EQ(word(0x0350), 0x1175);
  EXPECT_EQ(speedAt(15000), 300);
  EXPECT_EQ(speedAt(33000), Whole(CduData.ClbMach * 1000));
  FlyUntil([] { return flight.FlightPhase == 2; });
  Pass(1);
  EXPECT_EQ(word(0x0520), 740);
  Press("PROG");
  Enter("370", "L1");
  FlyUntil([&] { return standIn->Altitude() > 36900; }, 5);
  // Kept from the time before the descent. After a go-around and a second approach the aircraft
  // must still have at least this much, since the first forecast included more than the way
  // itself.
  const int fuelAtVienna = predictions.LegFuel[predictions.LegFuel.Last()];

  FlyUntil([] { return flight.FlightPhase == 3; });
  EXPECT_EQ(speedAt(20000), 260);
  EXPECT_EQ(speedAt(9000), 250);
  Press("PERF");
  // The approach phase is activated by pressing L6 twice, for the first press merely asks for
  // confirmation. From then on 226 kt replace the 250 of the descent.
  Press("L6");
  Press("L6");
  EXPECT_EQ(speedAt(8700), 226);
  EXPECT_EQ(speedAt(1800), 145);
  // The legs that remain are stored before the go-around. Activating the approach again must put
  // the same ones back into the plan.
  const std::string approach = Plan(SetData.ActiveLeg);

  // The levers are at 6 for half a second of the clock and then at 4. The go-around has to begin
  // on this short signal and stay in force after it.
  server->Put<uint8_t>(0x48F2, 6);
  Pass(0.5);
  server->Put<uint8_t>(0x48F2, 4);
  Press("PERF");
  EXPECT_EQ(Title(), "GO AROUND");
  FlyUntil([] { return flight.HoldData.Active; }, 10);
  FlyUntil([&] { return Left(6).ends_with("APPR PHASE"); }, 5);
  Press("L6");
  Press("L6");
  EXPECT_EQ(Plan(), approach);
  Pass(2);
  EXPECT_NEAR(predictions.LegFuel[predictions.LegFuel.Last()], aircraft.FuelOnBoard, 1000);
  FlyUntil([&] { return standIn->OnGround(); }, 20);
  EXPECT_LT(Distance(track.back().place, Fix("LOWW")), 10);
  EXPECT_GE(aircraft.FuelOnBoard, fuelAtVienna);
  EXPECT_THAT(phases, ElementsAre(1, 2, 3, 4, 5, 4));
}

class GateToGate : public Flight {
 protected:
  void Prepare() override {
    Flight::Prepare();
    start.airports.push_back({47.4581, 8.5480, 1416});
    // The setting has to be in mcdu.ini before the unit starts, as this is where it learns of the
    // cockpit unit.
    WriteFile("mcdu.ini", cockpitUnit.Setting());
  }
  // Checks the title in the first row and then the whole page that reached the cockpit unit
  // against the one that was expected, so a difference in the last row fails too.
  void ExpectShown(const std::string& title) {
    Pass(1);
    EXPECT_THAT(cockpitUnit.Screen().Row(1), testing::HasSubstr(title)) << Screen();
    EXPECT_EQ(cockpitUnit.Screen().Page(), EhidServer::Expected());
  }
  EhidServer cockpitUnit;
};

// The first flight of the README.
TEST_F(GateToGate, ByCompanyRouteWithACockpitUnit) {
  Press("INIT");
  Enter("EDDFLSZH1", "L1");
  Enter("30", "L5");
  Enter("240", "L6");
  Press("R3");
  ExpectShown("INIT");

  Press("F-PLN");
  Press("L1");
  Press("L1");
  Choose("25C");
  Choose("ANEK1F");
  ExpectShown("DEPARTURES FROM");
  Press("R6");
  EXPECT_EQ(Plan(), "(1200) DF401 ANEKI HERBI NATOR RILAX LSZH ");

  Press("INIT");
  Press("NEXT PAGE");
  Enter("112/28", "R1");
  Enter("15", "R2");
  ExpectShown("FUEL PREDICTION");
  Press("PERF");
  Enter("2/1.5UP", "R3");
  for (const char* key : {"L1", "L1", "L2", "L2", "L3", "L3"}) Press(key);
  ExpectShown("TAKE OFF");

  TakeOff();
  FlyTo("ANEKI");
  Press("DIR");
  Enter("HERBI", "L1");
  ExpectShown("DIR TO");
  Press("R6");
  EXPECT_EQ(ActiveIdent(), "HERBI");

  // NATOR ends the old route and begins the new arrival. Until the gap is cleared it stands in the
  // plan twice, "NATOR --- NATOR"; ClearGap joins the two into one.
  Press("L6");
  Press("R1");
  Choose("ILS14");
  Choose("RILA1Z");
  ExpectShown("ARRIVAL TO");
  Press("R6");
  EXPECT_THAT(Plan(SetData.ActiveLeg), testing::StartsWith("HERBI NATOR --- NATOR RILAX "));
  ClearGap();
  Press("EXEC");
  EXPECT_EQ(Plan(SetData.ActiveLeg), "HERBI NATOR RILAX OSNEM MILNI RW14 LSZH14 ");

  Press("PERF");
  for (int page = 0; page < 4 && Title() != "APPR"; ++page, Pass(1)) Press("R6");
  Enter("1013", "L1");
  Enter("15", "L2");
  Enter("140/10", "L3");
  Enter("140", "L5");
  Enter("200", "R3");
  ExpectShown("APPR");

  Press("F-PLN");
  FlyUntil([&] { return standIn->OnGround(); }, 40);
  EXPECT_LT(Distance(track.back().place, Fix("RW14")), 1.5);
  EXPECT_NEAR(track.back().ias, 140, 3);
  EXPECT_LE(Passing("RILAX").altitude, 13'100);
  EXPECT_NEAR(Passing("MILNI").altitude, 4000, 200);
  EXPECT_THAT(phases, ElementsAre(1, 2, 3, 4));
  // At sixteen times the clock this is more than ten minutes on the ground, in which the flight
  // has to be recognised as over.
  Pass(40);
  EXPECT_TRUE(predictions.FlightOver);
  EXPECT_EQ(cockpitUnit.Screen().Page(), EhidServer::Expected());
}

// The first fix lies in the cruise, 140 NM from an aircraft that leaves the ground at a third of its later speed.
TEST_F(Flight, TheClimbReachesItsPointsWhenLegsSays) {
  // Holds for each row what was forecast at the four altitudes. When the aircraft gets to the
  // point, every one of those times must lie within 150 s of the present one, the first from 500
  // ft included.
  std::map<std::string, std::vector<double>> forecasts;
  const auto climbTo = [this](double altitude) { FlyUntil([&] { return standIn->Altitude() > altitude; }); };
  const auto expectNow = [&](const std::string& row) {
    EXPECT_THAT(forecasts[row], testing::Each(testing::DoubleNear(track.back().time, 150))) << row;
  };
  Initialise("330");
  EnterRoute({"WLD"});
  Press("EXEC");
  TakeOff();
  for (const double altitude : {500, 1500, 3000, 6000}) {
    climbTo(altitude);
    // Called directly instead of waiting for the next run, so that the forecast belongs to the
    // altitude just reached.
    CalcPredictions();
    for (const char* row : {"(LIM)", "(T/C)", "WLD"}) forecasts[row].push_back(Predicted(row));
  }
  climbTo(10000);
  expectNow("(LIM)");
  // 100 ft below the cruise level, since an aircraft that levels off at 33000 ft need not rise
  // above it.
  climbTo(32900);
  expectNow("(T/C)");
  FlyTo("LOWW");
  expectNow("WLD");
}

TEST_F(Flight, ASpeedHandedBackInTheClimbEndsThePreselection) {
  Initialise("330");
  EnterRoute({"DKB"});
  Press("EXEC");
  Press("PERF");
  Press("R6");
  Enter("300", "L4");
  Place(Moved(Fix("DKB"), 300, 80), 120, 12000);
  // The speed is first taken over with 240 kt, during which the preselected 300 must stay on its
  // line. Below, 0x2000 is added to this word to hand the speed back, and from then on the climb
  // speed is commanded and the preselection is gone.
  server->Put<uint16_t>(0x04F0, 0x0040);
  server->Put<uint16_t>(0x04E0, 240);
  FlyUntil([&] { return standIn->Ias() < 241; }, 2);
  Pass(1);
  EXPECT_EQ(Left(4), " 300");

  server->Put<uint16_t>(0x04F0, 0x2040);
  Pass(2);
  EXPECT_EQ(Left(1), "MANAGED");
  EXPECT_EQ(Left(4), "*`  ]");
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
  predictions.PredictionsDue = true;
  Pass(1);
  EXPECT_GT(Distance({predictions.PubTodLat, predictions.PubTodLon}, Fix("LOWW")), 60);
  // The plan has just two rows, DKB and LOWW, so index 2 is the destination. The fuel there must
  // be at least 1000 less than now.
  EXPECT_LT(predictions.LegFuel[2], aircraft.FuelOnBoard - 1000);

  FlyUntil([] { return flight.FlightPhase == 1; });
  Press("F-PLN");
  Pass(70);
  EXPECT_EQ(Left(2), "LOWW") << Screen();
  // After the landing nothing is left to fly, so the distance is 0 and the other columns stay
  // empty. A new fix in the plan makes a new flight of it, and the forecast has to come back.
  EXPECT_EQ(destination(&ScreenFields::ti), "0");
  EXPECT_EQ(destination(&ScreenFields::tc) + destination(&ScreenFields::tr) + Scratchpad(), "");

  Enter("SBG", "L2"), Press("EXEC"), Pass(3);
  EXPECT_GT(Val(destination(&ScreenFields::ti)), 100) << Screen();
  EXPECT_NE(destination(&ScreenFields::tr), "");
}

struct PlanLength {
  const char* name;
  std::vector<std::string> fixes;
};
class PlanOfAnyLength : public Flight, public testing::WithParamInterface<PlanLength> {};

// The forecasts of two runs agree, and no point that lies behind the aircraft is listed until the next one.
TEST_P(PlanOfAnyLength, IsPredictedFromTheAircraftUntilItLands) {
  // One moment is 1.6 s of flight, so 40 of them make 64 s.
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
  // The first call finds an arrival of 0 and merely stores its values. Later ones compare with the
  // run before, so a slow drift is allowed but no jump of more than 90 s or 350 in the fuel.
  const auto compare = [&] {
    const List<LegRec>& legs = plan.FlightLegs;
    const double nowArrival = track.back().time + legs[legs.Last()].Eta * 10.0;
    const double nowFuel = predictions.LegFuel[predictions.LegFuel.Last()];
    if (arrival != 0) {
      EXPECT_NEAR(nowArrival, arrival, 90) << ActiveIdent() << " at " << track.back().altitude;
      EXPECT_NEAR(nowFuel, fuel, 350) << ActiveIdent() << " at " << track.back().altitude;
    }
    arrival = nowArrival;
    fuel = nowFuel;
  };
  // The condition does the work, as it is called once before each cycle. A run is asked for at
  // moments 40, 80 and so on, and compared one moment later. While it is still due nothing is
  // checked, because the lists are those of the old run.
  FlyUntil([&] {
    if (predictions.PredictionsDue) return false;
    if (track.size() % kBetweenRuns == 1) compare();
    if (track.size() % kBetweenRuns == 0) predictions.PredictionsDue = true;
    for (const LegRec& point : predictions.PublishedPseudoLegs) {
      const double distance = DistanceTo(PointOf(point));
      // Remembers the least distance at which each point was seen, by its place, so a point that
      // moves begins anew. Once it came nearer than 2 NM, being listed at 3 NM or more means that
      // it lies behind the aircraft.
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

class AfterTheLandingAndARestart : public Flight {
  void Prepare() override {
    Flight::Prepare();
    // A whole flight is flown in an earlier session, up to the moment when it counts as over. The
    // next session then begins at the place of Vienna, where that aircraft had landed.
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

// Origin and destination are the same, so the aircraft already stands at its destination. Being
// there must not be taken for having landed there.
TEST_F(Flight, BackToItsOriginIsNotOverBeforeItBegins) {
  Initialise("100", "EDDF/EDDF");
  EnterRoute({"DKB"});
  Press("EXEC"), Pass(3);
  EXPECT_GT(Val(ShownText(&ScreenFields::ti, 6)), 100) << Screen();
}

// From Frankfurt to Vienna at FL330. WUR lies 56 NM out, DKB 92, WLD 141 and MATIG 245.
class ToVienna : public Flight {
 protected:
  void SetUp() override {
    Flight::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
    Initialise("330");
    EnterRoute({"WUR", "DKB", "WLD", "MATIG", "LNZ", "STO"});
    Press("EXEC");
  }
  // The scratchpad is emptied first, as a message left from the flight would stand in the way of
  // the entry. "CLR" is no constraint but deletes the one beside the fix.
  void ConstrainOnLegs(const std::string& ident, const std::string& constraint) {
    side.ScratchText.clear();
    Press("F-PLN");
    if (constraint != "CLR") return Constrain(ident, constraint);
    Clear("R" + LineOf(ident));
  }
  // 40 NM before the fix on bearing 300, with a direct-to that is inserted at once. The rows in
  // front of it no longer matter then.
  void CruiseTowards(const std::string& ident) {
    Place(Moved(Fix(ident), 300, 40), 120, 33000);
    Press("DIR"), Enter(ident, "L1"), Press("R6");
  }
  void FlyDownTo(double altitude) {
    FlyUntil([&] { return standIn->Altitude() < altitude; }, 60);
  }
  void ExpectCruiseAt(double altitude) {
    // The level may just be crossed in a climb or descent. It is therefore checked once more after
    // 3 s of the clock, which is 48 s of flight.
    FlyUntil([&] { return std::abs(standIn->Altitude() - altitude) < 50; }, 20);
    Pass(3);
    EXPECT_EQ(flight.FlightPhase, 2);
    EXPECT_NEAR(standIn->Altitude(), altitude, 50);
  }
};

struct EnRouteLevel {
  const char *name, *fix, *constraint;
  double altitude;
  bool levelsOff;        // else the aircraft reaches its cruise level and comes down again
  double enteredAt = 0;  // ft; in the climb
};
class ConstraintEnRoute : public ToVienna, public testing::WithParamInterface<EnRouteLevel> {};

TEST_P(ConstraintEnRoute, IsFlownAsPredicted) {
  const EnRouteLevel& c = GetParam();
  // Without enteredAt the constraint is typed on the ground: the wait below ends at once, as the
  // airport lies above 0 ft. Otherwise the aircraft climbs first and gets the constraint at that
  // altitude.
  if (c.enteredAt != 0) TakeOff();
  FlyUntil([&] { return standIn->Altitude() > c.enteredAt; });
  ConstrainOnLegs(c.fix, c.constraint);
  Pass(c.enteredAt != 0 ? 0.5 : 3);
  TakeOff();

  // The row is the distance between two elements of the same list, and it holds until rows are
  // inserted or removed.
  const auto row = &Leg(c.fix) - &plan.FlightLegs[0];
  std::set<int> targets;
  std::set<bool> cruisePredictedBefore;
  double missPredicted = 0;
  // Gathers, during the climb, each target that was commanded, the largest error of the altitude
  // predicted at the fix, and whether the top of climb was expected before it. The sets must end
  // with one value, so a target or a forecast that changes its mind fails the test.
  FlyUntil([&] {
    if (SetData.ActiveLeg > row) return true;
    if (flight.FlightPhase != 1) return false;
    // CmdAlt counts tens of feet: 3300 is 33000 ft.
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
  EXPECT_THAT(targets, ElementsAre(c.levelsOff ? c.altitude : 33000));
  EXPECT_THAT(cruisePredictedBefore, ElementsAre(!c.levelsOff));
  // After levelling off at the fix the aircraft must climb on to its cruise level. In the case
  // with room it has been there before and is in the descent by now, phase 3.
  if (c.levelsOff) ExpectCruiseAt(33000);
  EXPECT_EQ(phases.back(), c.levelsOff ? 2 : 3);
}
// The WLD cases differ in the limit alone: for FL100 the aircraft must stay low, while FL250
// leaves it the room to reach FL330 and come down again. In the last one FL150 is typed at 19000
// ft, so the aircraft has to go back down to it.
INSTANTIATE_TEST_SUITE_P(Levels, ConstraintEnRoute,
                         testing::Values(EnRouteLevel{"BeforeTheTopOfClimb", "DKB", "/FL150", 15000, true},
                                         EnRouteLevel{"JustBehindIt", "WLD", "/FL100", 10000, true},
                                         EnRouteLevel{"JustWithRoom", "WLD", "/FL250", 25000, false},
                                         EnRouteLevel{"EnteredFromAbove", "DKB", "/FL150", 15000, true, 19000}),
                         [](const auto& level) { return level.param.name; });

TEST_F(ToVienna, ADescentThatThePilotTakesBackEndsInTheCruise) {
  CruiseTowards("WLD");
  // A nearer destination starts the descent while it is still a modification. L6 erases it below
  // 31000 ft, and the aircraft has to climb back.
  Press("F-PLN"), Press("L" + LineOf("WLD")), Enter("EDDM", "R4");
  FlyDownTo(31000);
  side.ScratchText.clear();
  Press("L6");
  ExpectCruiseAt(33000);

  // Three ways to take the same constraint back: clearing it on LEGS, typing the cruise level over
  // it, and clearing it on VERT REV, which the empty entry opens by pressing the key alone.
  const std::function<void()> corrections[] = {[&] { ConstrainOnLegs("MATIG", "CLR"); },
                                               [&] { ConstrainOnLegs("MATIG", "/FL330"); },
                                               [&] { ConstrainOnLegs("MATIG", ""), Clear("R3"); }};  // on VERT REV
  for (const auto& correct : corrections) {
    ConstrainOnLegs("MATIG", "/3300");
    FlyDownTo(32000);
    correct();
    ExpectCruiseAt(33000);
  }
  // One descent for the other destination and one for each of the three corrections. A smaller
  // count would mean that a round never left the cruise.
  EXPECT_EQ(std::count(phases.begin(), phases.end(), 3), 4);
}

TEST_F(ToVienna, TheSecondaryPlanEndsADescentOnlyOnceItIsActivated) {
  CruiseTowards("WLD");
  // Brings the aircraft into phase 4 in the middle of the cruise. The level typed in the secondary
  // plan must leave that phase alone, and the activation by L4 must end it.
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
  // The descent to FL290 is called off once just below the cruise level, after 950 ft, and once
  // after 2000 ft. Both must lead back to FL350 and phase 2.
  for (const double turnBackAt : {34050, 33000}) {
    side.ScratchText.clear();
    Enter("290", "L1");
    FlyDownTo(turnBackAt);
    Enter("350", "L1");
    ExpectCruiseAt(35000);
  }
}

TEST_F(ToVienna, AnOrdinaryDescentBelowItsPathIsLeftAlone) {
  ConstrainOnLegs("LNZ", "/FL150");
  ConstrainOnLegs("STO", "/FL200B");
  CruiseTowards("MATIG");
  FlyUntil([] { return Leg("LOWW").DistToGo < 90; });
  // The aircraft is more than 10000 ft off its path, and the plan is then changed twice: a fix is
  // put in and erased, and a constraint behind is cleared. Neither may be taken for a descent
  // called off, so the phases stay 2 and 3.
  ASSERT_GT(flight.AltDeviation, 10000);
  Press("F-PLN"), Enter("SNU", "L" + LineOf("LOWW")), Pass(1), Press("L6");
  ConstrainOnLegs("STO", "CLR");
  FlyDownTo(12000);
  EXPECT_THAT(phases, ElementsAre(2, 3));
}

TEST_F(Flight, BackToItsOriginClimbsBeforeItDescends) {
  Initialise("100", "EDDF/EDDF");
  EnterRoute({});
  Press("EXEC");
  TakeOff();
  FlyUntil([] { return flight.FlightPhase == 3; }, 5);
  // With no way to go the descent is due at once, yet it has to wait until the acceleration
  // altitude above the airport is reached.
  EXPECT_NEAR(standIn->Altitude(), SetData.OrigElevation + CduData.AccAlt, 150);
  FlyUntil([&] { return standIn->OnGround(); }, 20);
  EXPECT_LT(Distance(track.back().place, Fix("EDDF")), 1.5);
}

TEST_F(Flight, GoesDirectAndBack) {
  Initialise("330");
  EnterRoute({"OSPUL", "DKB", "OTT", "SBG", "LNZ"});
  Press("EXEC");
  Place(Moved(Fix("OSPUL"), 300, 10), 120, 33000);
  FlyTo("DKB");

  const std::string planned = Plan();
  Press("DIR");
  Enter("SBG", "L1");
  // OSPUL stays as the row behind the aircraft, while DKB and OTT, which the direct-to skips, are
  // gone from the plan until it is erased.
  EXPECT_EQ(Plan(), "OSPUL SBG LNZ LOWW ");
  Press("L6");
  Pass(1);
  EXPECT_EQ(Plan(), planned);
  EXPECT_EQ(ActiveIdent(), "DKB");

  FlyTo("OTT");
  ExpectOnPath({"DKB"}, Fix("OSPUL"), 10);
  Press("DIR");
  Enter("SBG", "L1");
  Press("R6");
  const GeoPoint turnPoint = PointOf(flight.FromLeg);
  FlyTo("LOWW");
  ExpectOnPath({"SBG", "LNZ"}, turnPoint, 5);
}

TEST_F(Flight, GoesOnWhenTheLinkComesBack) {
  Initialise("330");
  EnterRoute({"DKB", "OTT", "SBG", "LNZ"});
  Press("EXEC");
  Place(Moved(Fix("DKB"), 313, 10), 133, 33000);
  FlyTo("OTT");
  const std::string planned = Plan();
  server->mode = simulator::OffsetServer::Mode::silent;
  FlyUntil([&] { return Distance(track.back().place, Fix("OTT")) < 20; });
  EXPECT_FALSE(aircraft.LinkActive);
  Press("F-PLN");
  EXPECT_EQ(Left(2), "OTT") << Screen();
  FlyUntil([&] { return Distance(track.back().place, Fix("SBG")) < 35; });  // past OTT, straight on
  // The unit hears nothing of the aircraft passing OTT, so the active leg must not move on. When
  // the link is back it has to catch up by itself, with the plan unchanged.
  EXPECT_EQ(ActiveIdent(), "OTT");
  server->mode = simulator::OffsetServer::Mode::succeeds;
  FlyTo("LNZ");
  EXPECT_EQ(Plan(), planned);
  EXPECT_LT(Distance(Passing("SBG").place, Fix("SBG")), 5);
}

struct Entry {
  const char* name;
  int16_t inboundCourse;  // the aircraft comes on 133
};
class HoldEntry : public Flight, public testing::WithParamInterface<Entry> {
 protected:
  // HoldData is emptied before it is filled, so nothing of an earlier hold remains, not even its
  // phase. The row in the plan and HoldData belong together; one without the other is no complete
  // hold.
  static void HoldAt(const std::string& ident, int16_t inboundCourse) {
    const LegRec fix = Leg(ident);
    int row = 1;
    while (!(plan.FlightLegs[row].Ident == ident)) ++row;
    InsertLegs(row + 1, 1);
    plan.FlightLegs[row + 1] = fix;
    plan.FlightLegs[row + 1].Code = kLegHold;
    HoldRec& hold = flight.HoldData;
    hold = {};
    hold.Fix = ident;
    hold.FixLat = fix.Lat;
    hold.FixLon = fix.Lon;
    hold.InboundCourse = inboundCourse;
    hold.Turn = "R";
    hold.LegTime = 1;
    hold.Speed = 220;
  }
};

TEST_P(HoldEntry, LeadsIntoThePatternAndOut) {
  Initialise("120");
  EnterRoute({"WLD", "OTT", "SBG", "LNZ"});
  Press("EXEC");
  HoldAt("OTT", GetParam().inboundCourse);
  Place(Moved(Fix("OTT"), 313, 20), 133, 12000);
  FlyTo("OTT");
  FlyUntil([] { return flight.HoldData.Active; });
  EXPECT_EQ(flight.HoldData.Entry.Str(), std::string(1, GetParam().name[0]));

  constexpr int kOutbound = 2, kInbound = 4;
  const auto flyPhase = [this](int phase) { FlyUntil([&] { return flight.HoldData.Phase == phase; }, 10); };
  flyPhase(kInbound);
  flyPhase(kOutbound);
  // Measured from the beginning of the second outbound leg to that of the third, which is one full
  // round.
  const size_t begin = track.size();
  flyPhase(kInbound);
  flyPhase(kOutbound);
  double right = 0, left = 0;  // of the inbound course
  for (size_t i = begin; i < track.size(); ++i) {
    const double angle = Course(Fix("OTT"), track[i].place) - GetParam().inboundCourse;
    const double aside = Distance(Fix("OTT"), track[i].place) * SinD(angle);
    right = std::max(right, aside);
    left = std::min(left, aside);
  }
  EXPECT_GT(right, 3);
  EXPECT_LT(right, 6);
  EXPECT_GT(left, -1);

  Press("F-PLN");
  const std::string line = LineOf("HOLD R");
  EXPECT_EQ(Right(static_cast<int>(Val(line))), "EXIT*") << Screen();
  Press("R" + line);
  FlyUntil([] { return ActiveIdent() == "SBG"; }, 10);
  FlyTo("LNZ");
  EXPECT_LT(Aside(Fix("OTT"), "SBG", 15, 5), 1);
}
INSTANTIATE_TEST_SUITE_P(Kinds, HoldEntry,
                         testing::Values(Entry{"Direct", 133}, Entry{"Parallel", 343}, Entry{"Teardrop", 283}),
                         [](const auto& entry) { return entry.param.name; });

// Each test puts the aircraft at its cruise level.
class EnRoute : public ToVienna {
 protected:
  void DirectFrom(const GeoPoint& place, double heading, const std::string& ident) {
    Place(place, heading, 33000);
    Press("DIR"), Enter(ident, "L1");
  }
  void Revise(const std::string& ident) { Press("F-PLN"), Press("L" + LineOf(ident)); }
};

TEST_F(EnRoute, AHoldIsFlownAlsoWhereItsFixWasMissed) {
  constexpr int kTurnOutbound = 1, kOutbound = 2, kInbound = 4;
  const auto hold = [&] { Revise("DKB"), Press("L3"), Press("R6"); };
  const auto flyPhase = [&](int phase) { FlyUntil([&] { return flight.HoldData.Phase == phase; }, 12); };
  const auto flyAway = [&] { FlyUntil([&] { return Distance(track.back().place, Fix("DKB")) > 25; }, 10); };
  const auto loseLink = [&] {
    server->mode = simulator::OffsetServer::Mode::silent;
    flyAway();
    server->mode = simulator::OffsetServer::Mode::succeeds;
  };
  // The disturbances differ in when the hold is planned and in which of its phases the aircraft is
  // drawn away. flyAway leaves it more than 25 NM from DKB, far outside the pattern.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"offset", [&] { FlyTo("DKB"), Revise("DKB"), Enter("3R", "L2"), Press("L3"), Press("R6"); }},
      {"at the FROM waypoint", [&] { FlyTo("WLD"), flyAway(), hold(); }},
      {"direct-to erased",
       [&] { hold(), flyPhase(kInbound), Press("DIR"), Enter("WLD", "L1"), flyAway(), Press("L6"); }},
      {"link lost inbound", [&] { hold(), flyPhase(kInbound), Pass(2), loseLink(); }},
      {"link lost in the turn", [&] { hold(), flyPhase(kInbound), flyPhase(kTurnOutbound), loseLink(); }},
      {"link lost outbound", [&] { hold(), flyPhase(kOutbound), loseLink(); }},
  };
  const auto planned = std::pair(plan, SetData);
  for (const auto& [name, disturb] : cases) {
    SCOPED_TRACE(name);
    std::tie(plan, SetData) = planned;
    DirectFrom(Moved(Fix("WUR"), 0, 5), 180, "WUR"), Press("R6");
    disturb();
    FlyUntil([&] { return flight.HoldData.Active && Distance(track.back().place, Fix("DKB")) < 1.5; }, 15);
    const size_t begin = track.size();
    flyPhase(kOutbound), flyPhase(kInbound);
    for (size_t i = begin; i < track.size(); ++i) ASSERT_LT(Distance(track[i].place, Fix("DKB")), 20);

    Revise("HOLD "), Pass(1);
    EXPECT_EQ(Right(6), "EXIT*") << Screen();
    // Pressing the key does not leave the hold at once. The field turns to EXITING, the aircraft
    // flies back to DKB, and WLD becomes active within 2 NM of it.
    Press("R6"), Pass(1.2);
    EXPECT_EQ(Right(6), "EXITING") << Screen();
    FlyUntil([] { return ActiveIdent() == "WLD"; }, 5);
    EXPECT_LT(Distance(track.back().place, Fix("DKB")), 2);
  }
}

TEST_F(EnRoute, AHoldAtAFixWithALowerLimitIsFlownAtTheCruiseLevel) {
  ConstrainOnLegs("DKB", "/FL110A");
  CruiseTowards("DKB");
  Revise("DKB"), Press("L3"), Press("R6");
  FlyUntil([] { return flight.HoldData.Active; }, 10);
  ExpectCruiseAt(33000);
  // An aircraft at FL330 meets "at or above FL110" already. A single 2 in the list means that no
  // descent to the limit ever began, not even for a moment.
  EXPECT_THAT(phases, ElementsAre(2));
}

TEST_F(EnRoute, AConstraintThatIsClearedDoesNotLiveOnInTheHoldAtItsFix) {
  CruiseTowards("DKB");
  ConstrainOnLegs("DKB", "/3300");
  Revise("DKB"), Press("L3"), Press("R6");
  FlyUntil([&] { return standIn->Altitude() < 32000; }, 10);
  ConstrainOnLegs("DKB", "CLR");
  ExpectCruiseAt(33000);
}

TEST_F(EnRoute, ARadialInIsFlownTowardsItsFixFromAnySide) {
  const struct {
    const char* typed;
    double radial;
  } cases[] = {{"270", 270}, {"", 270}, {"240", 240}, {"350", 350}, {"180", 180}, {"090", 90}, {"100", 100}};
  const GeoPoint fix = Fix("MATIG");
  for (const auto& c : cases) {
    SCOPED_TRACE(c.typed);
    DirectFrom(Moved(fix, 270, 44), 90, "MATIG");
    EXPECT_NEAR(Val(Right(4)), 270, 3);
    Enter(c.typed, "R4");
    const double shown = Val(Right(4));
    // A typed radial must be shown exactly, hence the tolerance of 0. Without an entry the page
    // proposes one from the aircraft's place, west of the fix, which may be 3 deg off 270.
    EXPECT_NEAR(shown, c.radial, *c.typed ? 0 : 3);
    Press("R6");
    ASSERT_EQ(ActiveIdent(), "MATIG");
    FlyUntil([] { return ActiveIdent() != "MATIG"; }, 20);
    const Moment& passing = Passing("MATIG");
    const double angle = Course(fix, passing.place) - shown, distance = Distance(fix, passing.place);
    EXPECT_NEAR(distance * SinD(angle), 0, 1) << "beside the radial";
    EXPECT_NEAR(distance * SinD(90 - angle), 5, 6) << "the turn to the next leg begins up to 10 NM early";
    // The aircraft flies towards the fix, against the radial: on 240 it arrives with a heading of
    // 060.
    EXPECT_NEAR(AngleDiff(passing.heading, shown + 180), 0, 15);
  }
}

TEST_F(EnRoute, ATypedWaypointIsFlownToDirectWhateverWasChosenBefore) {
  const GeoPoint begin = Moved(Fix("WUR"), 300, 40);
  for (const char* radialKey : {"R4", "R5"}) {
    DirectFrom(begin, 120, "WUR");
    Enter("090", radialKey), Press("EXEC"), Pass(2);
    Press("DIR"), Enter("DKB", "L1"), Press("R6"), Pass(5);
    EXPECT_EQ(Left(1), "T-P") << Screen();
    EXPECT_NEAR(AngleDiff(standIn->Heading(), Course(AircraftPosition(), Fix("DKB"))), 0, 15) << radialKey;
  }
  Press("DIR"), Enter("WLD", "L1"), Enter("090", "R5"), Press("EXEC");
  // Empties the unit's data with a direct-to just inserted, so that the page opened next shows
  // whether its old waypoint has survived.
  FlushAllData(true);
  Press("DIR");
  EXPECT_EQ(Left(1), " `    ]");
}

TEST_F(Flight, AnApproachEndsInAGoAroundAndTheMissedApproach) {
  Initialise("150");
  EnterRoute({"LNZ", "STO"});
  Press("EXEC");
  Arrivals(), Choose("ILS11"), Press("R6");
  ClearGap();
  Press("EXEC");
  Place(Moved(Fix("STO"), 260, 40), 80, 15000);
  Press("DIR");
  Enter("STO", "L1");
  Press("R6");
  // The approach is flown below 1000 ft before the levers go forward, so the runway is the active
  // leg and the missed approach follows it.
  FlyUntil([&] { return standIn->Altitude() < 1000; });
  EXPECT_EQ(server->Get<uint16_t>(0x0350), 0x1030) << "the ILS";
  EXPECT_EQ(ActiveIdent(), "RW11");
  EXPECT_NEAR(Passing("WW812").altitude, 3000, 250);
  EXPECT_GT(Passing("WW811").altitude, 4950);

  server->Put<uint16_t>(0x48F2, 6);  // thrust levers to the stop
  FlyUntil([] { return flight.HoldData.Active; }, 20);
  EXPECT_THAT(phases, ElementsAre(2, 3, 4, 5));
  EXPECT_GT(Passing("(2000)").altitude, 1930);              // noted up to 70 ft of climb before the leg ends
  FlyUntil([] { return flight.HoldData.Phase == 4; }, 10);  // once round
  EXPECT_NEAR(standIn->Altitude(), 5000, 50);
  EXPECT_LT(Distance(track.back().place, Fix("SNU")), 8);
}

TEST_F(Flight, AGoAroundFliesTheHoldAsEnteredAndEndsWithADiversion) {
  PlanRunway11AtVienna();
  // Plans a second hold before the one at the end of the missed approach. While it is there, the
  // later one cannot be edited; L6 on its page removes it, and then the course 200 and the left
  // turn can be entered.
  Press("L" + LineOf("STO")), Press("L3"), Press("R6");
  Press("L" + LineOf("HOLD AT"));
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED") << "the hold at STO comes first";
  Press("L" + LineOf("HOLD R")), Press("L6");
  Press("L" + LineOf("HOLD AT"));
  Enter("200", "L1"), Press("L2"), Press("R6");

  Place(Moved(Fix("STO"), 260, 15), 80, 8000);
  FlyUntil([&] { return standIn->Altitude() < 1000; }, 30);
  server->Put<uint16_t>(0x48F2, 6);  // thrust levers to the stop
  FlyUntil([] { return flight.HoldData.Active; }, 20);
  EXPECT_EQ(flight.HoldData.Fix.Str() + flight.HoldData.Turn.Str(), "SNUL");
  EXPECT_EQ(flight.HoldData.InboundCourse, 200);

  // The alternate is shown as a modification first. The level of 5000 ft and phase 5 must hold
  // until R6 inserts it, and after that the climb goes on.
  Press("F-PLN"), Press("L6"), Press("L4");
  EXPECT_EQ(Left(2), "LHBP") << Screen();
  Pass(3);
  EXPECT_EQ(flight.FlightPhase, 5) << "until it is inserted";
  EXPECT_NEAR(standIn->Altitude(), 5000, 50) << "nor is the level of the missed approach given up";
  Press("R6");
  FlyUntil([&] { return standIn->Altitude() > 9000; }, 15);
  EXPECT_FALSE(flight.GoAroundMode);
  EXPECT_NEAR(AngleDiff(standIn->Heading(), Course(track.back().place, Fix("LHBP"))), 0, 15);
}

// On the way from STO to runway 11 at Vienna, with Budapest as the alternate.
class GoAround : public Flight {
 protected:
  void Prepare() override {
    Flight::Prepare();
    start.airports.push_back({47.4369, 19.2556, 495});
  }
  void SetUp() override {
    Flight::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
    PlanRunway11AtVienna();
    Place(Moved(Fix("STO"), 260, 15), 80, 8000);
  }
  // The ASSERT makes sure that L6 is the key for erasing at this moment. Without a pending
  // modification the same key opens the page of the destination.
  void Erase() {
    side.ScratchText.clear();
    ShowPage("LEGS");
    ASSERT_EQ(Left(6), "{ERASE") << Screen();
    Press("L6"), Pass(1);
  }
  // The second in between gives the unit time to see the levers in the upper position before they
  // come back. Both values are bytes, so Put writes one byte.
  void FullThrust() {
    constexpr uint32_t kThrustLevers = 0x48F2;
    constexpr uint8_t kToga = 6, kClimb = 4;
    server->Put(kThrustLevers, kToga);
    Pass(1);
    server->Put(kThrustLevers, kClimb);
  }
  // The altitude alone would not do, as the go-around is to begin on the last leg before the
  // runway, the one that the missed approach follows.
  void BreakOffAndHold(const std::string& runway, const std::string& fix) {
    FlyUntil([&] { return ActiveIdent() == runway && standIn->Altitude() < 1100; }, 40);
    FullThrust();
    ExpectHoldAt(fix);
  }
  // Waits for the inbound leg of the pattern, by which time the climb is over. Called again later,
  // it also shows that the hold is still flown.
  void ExpectHoldAt(const std::string& fix) {
    constexpr int kInbound = 4;
    FlyUntil([] { return flight.HoldData.Active && flight.HoldData.Phase == kInbound; }, 30);
    EXPECT_EQ(flight.HoldData.Fix, fix);
    EXPECT_EQ(flight.FlightPhase, 5);
    EXPECT_NEAR(standIn->Altitude(), 5000, 50);
    EXPECT_LT(Distance(track.back().place, Fix(fix)), 8);
  }
  void LeaveHold() { Press("F-PLN"), Press("R" + LineOf("HOLD ")); }
  void ExpectLandingOn(const std::string& runway, uint16_t ils) {
    FlyUntil([&] { return standIn->OnGround(); }, 60);
    EXPECT_LT(Distance(track.back().place, Fix(runway)), 1.5) << Plan();
    EXPECT_EQ(flight.FlightPhase, 4);
    EXPECT_EQ(server->Get<uint16_t>(0x0350), ils);
  }
};

// The new approach is chosen while the aircraft holds, and leaving the hold begins it. Each
// go-around must use the missed approach of the runway just flown, SNU for 11 and STO for 29, and
// the third approach ends in a landing.
TEST_F(GoAround, ASecondOneFliesTheNewMissedApproach) {
  BreakOffAndHold("RW11", "SNU");
  Arrivals(), Choose("ILS29"), Press("R6");
  LeaveHold();
  BreakOffAndHold("RW29", "STO");
  Arrivals(), Choose("ILS16"), Press("R6");
  LeaveHold();
  ExpectLandingOn("RW16", 0x1130);
  EXPECT_EQ(std::count(phases.begin(), phases.end(), 5), 2);
}

TEST_F(GoAround, TheSameApproachIsFlownAgainByPerfAfterAnotherWasErased) {
  // Another approach and then a diversion are begun in the hold and erased. What PERF offers
  // afterwards must be the approach to runway 11 as it was before.
  BreakOffAndHold("RW11", "SNU");
  Arrivals(), Choose("ILS29"), Erase();
  Press("L6"), Press("L4"), Erase();  // and so is a diversion
  ExpectHoldAt("SNU");
  Press("PERF"), Press("L6"), Press("L6");
  BreakOffAndHold("RW11", "SNU");
  Press("PERF"), Press("L6"), Press("L6");
  ExpectLandingOn("RW11", 0x1030);
}

TEST_F(GoAround, IsNotErasedWithAModificationThatWasPendingBefore) {
  FlyTo("RW11");
  // Opens a modification before the go-around, which then changes the plan while a copy from
  // before is waiting. Erasing must not bring that copy back without the go-around.
  exec(Exec::begin);
  BreakOffAndHold("RW11", "SNU");
  Erase();
  EXPECT_TRUE(flight.HoldData.Active) << "nor is it flown once more: " << Plan(SetData.ActiveLeg);
  ExpectHoldAt("SNU");
}

TEST_F(GoAround, GoesOnWhenTheArrivalThatHasEndedItIsErased) {
  BreakOffAndHold("RW11", "SNU");
  // The new arrival is still a modification when the hold is left, and the aircraft flies along it
  // to WW711. Erasing it takes that way out of the plan, so the hold must be resumed.
  Arrivals(), Choose("ILS29"), ShowPage("LEGS"), Press("R" + LineOf("HOLD "));
  FlyTo("WW711"), Pass(1);
  Erase();
  ExpectHoldAt("SNU");
  Press("F-PLN"), Enter("STO", "L2");
  Press("PERF"), Press("L6"), Press("L6");
  EXPECT_FALSE(ifexec()) << "the approach has taken the place of the plan that was modified";
}

TEST_F(GoAround, AFixWhoseIdentReadsLikeAHoldIsNone) {
  // Guards the row that the next line renames; the checks below mean nothing if it is not the fix
  // of the missed approach.
  ASSERT_EQ(plan.MissedLegs[2].Ident, "SNU");
  plan.MissedLegs[2].Ident = "HOLDN";
  Press("F-PLN"), Press("L" + LineOf("WW811")), Press("L3"), Press("R6");
  const std::string withHold = Plan(), line = LineOf("HOLDN");
  // With another hold in the plan, clearing the row HOLDN must not touch it. The name begins like
  // that of a hold, so the rows have to be told apart by more than their text.
  side.ScratchText = "CLR";
  Press("L" + line);
  EXPECT_EQ(Plan(), withHold);
  side.ScratchText.clear();
  Press("F-PLN"), Press("L" + LineOf("HOLD R")), Press("L6");

  LineOf("HOLDN"), Pass(1);
  EXPECT_TRUE(Contains(ReadFile("pfd.pln"), "HOLDN")) << "drawn while LEGS shows it";
  BreakOffAndHold("RW11", "HOLDN");
  Press("PERF"), Press("L6"), Press("L6");
  routes.ApprListAll.Clear();  // as after a preset: the guidance itself puts the missed approach into the plan
  BreakOffAndHold("RW11", "HOLDN");
}

TEST_F(GoAround, TheApproachIsOfferedAgainWhereTheMissedApproachEndsLow) {
  // The acceleration altitude lies above the 2000 ft of the constraint that follows, so the
  // aircraft levels off below it. The approach may be offered again once the hold is reached, and
  // not during that pause in the climb.
  CduData.AccAlt = 5000;
  FlyUntil([&] { return ActiveIdent() == "RW11" && standIn->Altitude() < 1100; }, 40);
  FullThrust();
  Press("F-PLN"), Enter("STO", "L" + LineOf("SNU")), Constrain("STO", "/2000"), Press("EXEC");
  Press("PERF"), Pass(1);
  EXPECT_EQ(Left(6), "<PHASE") << "while it climbs";
  FlyUntil([] { return std::abs(aircraft.AcAlt - 2000) < 20; }, 10), Pass(5);
  EXPECT_EQ(Left(6), "<PHASE") << "before the last step of the climb";
  ExpectHoldAt("SNU");
  EXPECT_EQ(Left(6), "{APPR PHASE") << Screen();
  Press("L6"), Press("L6");
  ExpectLandingOn("RW11", 0x1030);
}

TEST_F(GoAround, FullThrustOnceMoreLeavesItsHold) {
  BreakOffAndHold("RW11", "SNU");
  const std::string planned = Plan();
  FullThrust();
  // The second thrust signal must not add the missed approach once more. The plan stays the same,
  // and the aircraft is found in the hold at SNU again.
  EXPECT_EQ(Plan(), planned);
  ExpectHoldAt("SNU");
}

TEST_F(GoAround, NoKeyOfTheArrivalPageTakesTheAircraftOutOfTheHold) {
  Arrivals(), Press("NEXT PAGE"), Choose("MABO1W"), Press("R6");
  Press("DIR"), Enter("WW811", "L1"), Press("R6");
  BreakOffAndHold("RW11", "SNU");
  // The seed is fixed and the generator is laid down by the standard, so the same keys come in
  // every run and a failure can be repeated. The keys pressed so far are printed with it.
  std::mt19937 random(1);
  for (int round = 0; round < 30 && !HasFailure(); ++round) {
    static constexpr const char* kKeys[] = {"L1", "L2", "L3", "L3", "L4", "L5", "L6", "R3", "R4", "NEXT PAGE"};
    const std::string planned = Plan();
    std::string pressed;
    // Begins a modification before the page is opened, so that Erase has something to take back
    // even if none of the random keys changes the plan.
    exec(Exec::begin);
    Arrivals();
    if (round == 0) Press("NEXT PAGE"), Press("R3");  // a transition of the STAR that has been flown
    for (int i = 0; i < 6 && side.CurrentPage == "STAR"; ++i) {
      const char* key = kKeys[random() % std::size(kKeys)];
      Press(key), Pass(kCycle);
      pressed += key;
      // The fix and its hold are two rows with the same ident. If a key removed one of them, the
      // text would show SNU just once.
      EXPECT_THAT(Plan(), testing::HasSubstr("SNU SNU ")) << pressed;
      EXPECT_TRUE(flight.HoldData.Active) << pressed << ": " << Plan();
    }
    Erase();
    EXPECT_EQ(Plan(), planned) << pressed;
  }
}

TEST_F(GoAround, TheAlternateIsEnabledAndLandedAt) {
  BreakOffAndHold("RW11", "SNU");
  Press("F-PLN"), Press("L6"), Press("L4"), Press("R6");
  Arrivals(), Choose("ILS31R"), Press("R6");
  Pass(1);
  EXPECT_EQ(ActiveIdent(), "BP311") << Plan();
  FlyUntil([&] { return standIn->Altitude() > 10000; }, 15);
  ExpectLandingOn("RW31R", 0x1050);
}

TEST_F(GoAround, ANewDestinationLiesBehindTheHold) {
  BreakOffAndHold("RW11", "SNU");
  Press("F-PLN"), Press("L6"), Enter("LHBP", "R4"), Press("R6");
  Arrivals(), Choose("ILS31R"), Press("R6");
  // In the hold a new destination is put behind it, with a gap, and does not replace the active
  // leg. The aircraft turns to Budapest when the hold is left.
  EXPECT_EQ(Plan(SetData.ActiveLeg), "SNU --- BP311 BP312 RW31R LHBP31R ");
  LeaveHold();
  FlyUntil([&] { return standIn->Altitude() > 10000; }, 20);
  ExpectLandingOn("RW31R", 0x1050);
}

TEST_F(GoAround, ADiversionFromTheFinalApproachClimbsWithoutOne) {
  FlyUntil([&] { return standIn->Altitude() < 1500; }, 30);
  Press("F-PLN"), Press("L6"), Press("L4"), Pass(1);
  EXPECT_EQ(flight.FlightPhase, 4) << "until it is inserted";
  Press("R6");
  FlyUntil([&] { return standIn->OnGround(); }, 40);
  // Inserting the alternate on the final approach leads from phase 4 straight to 1, the climb,
  // without the 5 of a go-around. Phase 2 in between shows that the aircraft has reached its
  // cruise level on the way.
  EXPECT_THAT(phases, ElementsAre(1, 3, 4, 1, 2, 3, 4));
  EXPECT_LT(Distance(track.back().place, Fix("LHBP")), 1.5);
}

TEST_F(GoAround, ANewDestinationEndsTheDescentToAFixOfTheApproach) {
  FlyTo("WW812");
  // A copy, since erasing restores the plan and the row may be another object by then. The limit
  // at WW812 must come back with it.
  const LegRec flownTo = Leg("WW812");
  Press("F-PLN"), Press("L6"), Enter("LHBP", "R4"), Erase();
  EXPECT_EQ(Leg("WW812").AltCstr, flownTo.AltCstr);
  Press("L6"), Enter("LHBP", "R4"), Press("R6");
  ClearGap();
  ASSERT_EQ(Plan(SetData.ActiveLeg), "WW812 LHBP ");
  // WW812 is still the fix ahead, but it no longer belongs to an approach. Its low limit has to go
  // with the old destination, or the aircraft would stay down until the fix.
  FlyUntil([&] { return standIn->Altitude() > 14000; }, 15);
}

TEST_F(GoAround, CanBeEndedByPerfAfterItsCopyHasBeenActivated) {
  BreakOffAndHold("RW11", "SNU");
  Press("SEC F-PLN"), Press("L1"), Press("SEC F-PLN"), Press("L4");
  Press("PERF"), Press("L6"), Press("L6");
  ExpectLandingOn("RW11", 0x1030);
}

TEST_F(GoAround, IsNotNeededForADiversion) {
  FlyTo("WW811");
  Press("F-PLN"), Press("L6"), Press("L4"), Press("R6");
  Arrivals(), Choose("ILS31R"), Press("R6");
  Pass(1);
  EXPECT_EQ(ActiveIdent(), "BP311") << Plan();
  ExpectLandingOn("RW31R", 0x1050);
}

// The unit is ended in flight and started again.
class Restart;
// The first function runs in the session that ends in flight, the second after the restart. The
// functions are members of a class defined further down, which needs the declaration in front.
struct RestartCase {
  const char* name;
  void (Restart::*before)();
  void (Restart::*after)();
  void (Restart::*meanwhile)() = nullptr;  // while the unit runs again, but not yet the simulator
};
class Restart : public Flight, public testing::WithParamInterface<RestartCase> {
 public:
  void LevelInTheDescent() {
    Initialise("330"), EnterRoute({"LNZ", "STO"}), Constrain("LNZ", "/FL150"), Press("EXEC");
    Place(Moved(Fix("LNZ"), 270, 70), 90, 33000);
    FlyTo("STO"), Pass(1);
    ASSERT_NEAR(standIn->Altitude(), 15000, 300);
  }
  // With the simulator gone, a run of the predictions is forced. What the unit stores at its end
  // must still describe the flight and not the silence.
  void LevelUntilTheSimulatorEnds() {
    LevelInTheDescent();
    server->Stop();
    predictions.PredictionsDue = true, Pass(5);
  }
  void ReplacesAFixBehind() {
    Press("F-PLN");
    Enter("SNU", "L" + LineOf("LOWW")), Press("EXEC");
    ASSERT_THAT(Plan(), testing::HasSubstr("SNU"));
  }
  // Compares with the altitude noted when the first session ended. Phase 3 alone would not do: the
  // aircraft must also stay at the level in which it was left, for two more minutes.
  void StaysLevel() {
    EXPECT_EQ(flight.FlightPhase, 3);
    FlyFor(2);
    EXPECT_NEAR(standIn->Altitude(), ended.altitude, 100);
  }
  void FindsNoProgress() { EXPECT_EQ(flight.FlightPhase, 1); }
  void DescendsToItsPath() { EXPECT_EQ(flight.FlightPhase, 3); }
  void ClimbsFromTheGround() {
    ASSERT_TRUE(aircraft.OnGround);
    EXPECT_LE(flight.FlightPhase, 1);
    // Puts the aircraft back to the very place where it was left. Having stood on the ground in
    // between, it must not be taken for the old flight.
    PlaceAircraft(ended.place.Lat, ended.place.Lon, ended.heading, ended.altitude), Pass(1);
    FindsNoProgress();
  }

  // With too little room now to be sent over the limit, but not so little as to be called back.
  void ClimbingOverALimit() {
    Initialise("330"), EnterRoute({"WLD"}), Press("EXEC");
    Place(Moved(Fix("WLD"), 310, 140), 130, 20000);
    Constrain("WLD", "/FL150"), Pass(1);
    Place(Moved(Fix("WLD"), 310, 97), 130, 20000);
    // 3300 means FL330, so the limit of FL150 is not being flown when the session ends. The same
    // target has to be commanded after the restart.
    ASSERT_EQ(flight.CmdAlt, 3300);
  }
  void ClimbsToTheCruiseLevel() { EXPECT_EQ(flight.CmdAlt, 3300); }

  void OnFinal() { PlanRunway11AtVienna(), FlyToFinal(); }
  void GoesAround() {
    SpeedUp();
    FlyUntil([&] { return standIn->Altitude() < 1100; }, 5);
    server->Put<uint8_t>(kThrustLevers, kToga);
    FlyUntil([] { return flight.HoldData.Active; }, 20);
    EXPECT_EQ(flight.HoldData.Fix, "SNU");
  }
  void OnFinalWithSpeedAndWeightEntered() {
    PlanRunway11AtVienna();
    EnterWeight("120/28");
    FlyToFinal();
    Press("PERF"), Enter("155", "L5"), Pass(1);
    ASSERT_EQ(Left(5), "155") << Screen();
  }
  void LandsWithThem() {
    SpeedUp();
    FlyUntil([&] { return standIn->OnGround(); }, 5);
    // The last moment noted is the one on the ground, so the one before it is read.
    EXPECT_NEAR(track.end()[-2].ias, 155, 2) << "before it touches down";
    EXPECT_EQ(CduData.ZeroFuelWeight, 120'000);
  }
  void WeighsAnew() {
    EnterWeight("115/28");
    ASSERT_EQ(CduData.ZeroFuelWeight, 115'000) << Screen();
  }
  void WeighsAnewAndIsSlower() {
    WeighsAnew();
    side.PerfPage = 5, ShowPage("PERF"), Enter("150", "L5");
  }
  void HasTheNewWeightAndTheOldSpeed() {
    EXPECT_EQ(CduData.ZeroFuelWeight, 115'000);
    // A speed typed for the approach is stored negative: 155 as -155. HasNothingOfTheOld therefore
    // accepts -1 and above as not typed.
    EXPECT_EQ(CduData.VappEntry, -155);
  }
  void HasBothNew() {
    EXPECT_EQ(CduData.ZeroFuelWeight, 115'000);
    EXPECT_EQ(CduData.VappEntry, -150);
    EXPECT_EQ(flight.FlightPhase, 4);
  }
  void OpensAnotherFlight() { Press("INIT"), Enter("EDDM/EDDF", "R1"); }
  void HasNothingOfTheOld() {
    FindsNoProgress();
    EXPECT_GE(CduData.VappEntry, -1);
    EXPECT_NE(CduData.ZeroFuelWeight, 120'000);
  }
  void HoldingAfterAGoAround() {
    OnFinal(), GoesAround();
    // Types a leg of 6 NM into the active hold, so that the restart has to keep something that the
    // missed approach itself does not contain.
    Press("F-PLN"), Press("L" + LineOf("HOLD ")), Enter("/6", "L3"), Press("EXEC");
    FlyUntil([] { return flight.HoldData.Phase == 2; }, 10);
  }
  void HoldsAndLands() {
    EXPECT_TRUE(flight.HoldData.Active);
    EXPECT_EQ(flight.HoldData.LegDistance, 6);
    FlyFor(6);
    for (const Moment& now : track) {
      ASSERT_NEAR(now.altitude, 5000, 100);
      ASSERT_LT(Distance(now.place, Fix("SNU")), 9);
    }
    // GoesAround left the levers at 6 and the restart restores them there. They are brought back
    // to 4 before the approach is activated again.
    server->Put<uint8_t>(kThrustLevers, 4), Pass(1);
    Press("PERF"), Press("L6"), Press("L6");
    FlyUntil([&] { return standIn->OnGround(); }, 40);
    EXPECT_LT(Distance(track.back().place, Fix("RW11")), 1.5);
    EXPECT_THAT(phases, ElementsAre(5, 4));
    EXPECT_EQ(server->Get<uint16_t>(0x0350), 0x1030) << "the ILS";
  }

  void OnADirectTo() {
    Initialise("330"), EnterRoute({"WUR", "DKB", "WLD", "MATIG"}), Press("EXEC");
    Place(Moved(Fix("WUR"), 340, 5), 160, 33000);
    FlyTo("WLD");
    // Moves the aircraft 30 NM aside of the route before the direct-to is made. Its course to
    // MATIG then differs from those of the legs, and a restart that took a leg instead would show
    // in the heading.
    Place(Moved(Fix("DKB"), 60, 30), 120, 33000);
    Press("DIR"), Enter("MATIG", "L1"), Press("R6");
    FlyFor(2);
  }
  void GoesThereDirectlyFromNow() { Press("DIR"), Enter("MATIG", "L1"), Press("R6"); }
  void FliesOnWithItsFuel() {
    Press("FUEL PRED"), Pass(1);
    EXPECT_GT(predictions.LegFuel[predictions.LegFuel.Last()], 20'000) << Screen();
    EXPECT_THAT(Right(1), testing::MatchesRegex(".*2[0-9]\\.[0-9]")) << Screen();
    FlyFor(2);
    for (const Moment& now : track) ASSERT_NEAR(AngleDiff(now.heading, ended.heading), 0, 2);
  }

  void JoiningARadialIn() { FlyRadialIn("240", 2); }
  void GoingOutToARadialIn() { FlyRadialIn("090", 9); }  // which lies beyond the fix
  // Course of the leg is the inbound one, opposite to the radial. Both the heading and the bearing
  // to the fix are compared with it, so an aircraft that points the right way but flies beside the
  // radial fails too.
  void ArrivesAlongTheRadial() {
    const double inbound = Leg("MATIG").Course;
    SpeedUp();
    FlyUntil([] { return ActiveIdent() != "MATIG"; }, 15);
    const Moment& passing = Passing("MATIG");
    EXPECT_NEAR(AngleDiff(passing.heading, inbound), 0, 15);
    EXPECT_NEAR(AngleDiff(Course(passing.place, Fix("MATIG")), inbound), 0, 15);
  }

  void CruisingWithSpeedsEntered() {
    Initialise("330"), EnterRoute({"DKB"}), Press("EXEC");
    // 280 goes to the climb page and 240 to that of the cruise. One case checks them in the
    // cruise; the other restarts on the ground, where the 280 must still be flown in the new
    // climb.
    Press("PERF"), Press("R6"), Enter("280", "L4"), Press("R6"), Enter("240", "L4");
    Place(Moved(Fix("DKB"), 310, 40), 130, 33000), Pass(1);
    ASSERT_EQ(CduData.PreselSpeed, 240);
  }
  void KeepsBothSpeeds() {
    EXPECT_EQ(flight.CmdSpeed, 240);
    EXPECT_EQ(entries.ClbSpeedEntry, "280");
  }
  void ClimbsAtTheClimbSpeed() {
    TakeOff();
    FlyUntil([&] { return standIn->Altitude() > 14000; }, 15);
    EXPECT_NEAR(standIn->Ias(), 280, 2);
  }

  void TakingOffWithFullThrust() {
    Initialise("330"), EnterRoute({"DKB"}), Press("EXEC");
    Press("PERF"), Enter("145", "L3");
    server->Put<uint8_t>(kThrustLevers, kToga);
    TakeOff();
    FlyUntil([&] { return standIn->Altitude() > 1200; }, 5);
  }

  void ClimbsOn() {
    // The flaps have to be out, as the test wants an aircraft that could be mistaken for one on
    // its approach. The 145 typed before the restart must still give 155.
    ASSERT_NE(aircraft.FlapsPosRaw, 0);
    EXPECT_EQ(flight.FlightPhase, 1) << "levers that stand at full thrust begin no go-around";
    EXPECT_EQ(flight.CmdSpeed, 155) << "V2 + 10";
  }

 protected:
  void Prepare() override {
    Flight::Prepare();
    // Runs the first session to its end and writes down where the aircraft was, with nine digits
    // for the position. The order of the values in the file is the one in which PrepareAircraft
    // reads them. Note comes first, so that track.back() is the last moment of that session.
    SessionBefore([this] {
      settings.UseOpenGL = false;  // drawing would take most of the time
      (this->*GetParam().before)();
      Note();
      std::ofstream out("aircraft");
      const Moment& now = track.back();
      out << std::setprecision(9) << now.place.Lat << " " << now.place.Lon << " " << now.heading << " " << now.altitude
          << " " << now.ias;
      for (const uint32_t offset : kKeptWords) out << " " << server->Get<int16_t>(offset);
    });
    if (Is("AnotherPlan")) {
      List<LegRec> legs = ReadLegs("Data/cdu.rou");
      // A tenth of a degree moves the second leg by 6 NM, enough to make it another plan than the
      // one that was flown.
      legs[2].Lat += 0.1;
      WriteLegs("Data/cdu.rou", legs);
    }
    std::string progress = ReadFile("Data/cdu.flt");
    // The stored progress is cut in half or has a single bit changed in its middle. In both cases
    // the unit must begin without it.
    if (Is("CutOff")) WriteBytes("Data/cdu.flt", progress.substr(0, progress.size() / 2));
    if (Is("Damaged") && !progress.empty()) progress[progress.size() / 2] ^= 1, WriteBytes("Data/cdu.flt", progress);
    if (Is("WithoutSimulatorBetween")) {
      // Adds a session in between, with no simulator, in which the unit must not lose or overwrite
      // the progress that it could not use.
      simulatorRuns = false;
      SessionBefore([this] { ActMeanwhile(); });
      simulatorRuns = true;
    }
    if (Is("OfAnOlderVersion")) {
      SetDataRec record = Unpack<SetDataRec>(ReadFile("mcdu.set"));
      record.PresetLat = record.PresetLon = record.PresetAlt = 0;
      WriteBytes("mcdu.set", Pack(record));
    }
    // With a function for the meantime the unit starts alone and the test brings the simulator up
    // later. If there was a session in between, the function has been called there, and the
    // simulator is there from the start.
    simulatorRuns = !GetParam().meanwhile || Is("WithoutSimulatorBetween");
  }
  void PrepareAircraft() override {
    // The values are read even for a start on the ground, because ClimbsFromTheGround needs them
    // later. The other circumstances change them before the aircraft is placed, so ended then
    // describes the new place and no longer the old.
    std::ifstream in("aircraft");
    in >> ended.place.Lat >> ended.place.Lon >> ended.heading >> ended.altitude >> ended.ias;
    if (Is("OnTheGround")) return;
    if (Is("Elsewhere")) ended.place = {50.2, 8.5}, ended.altitude = 8000;
    if (Is("Higher")) ended.altitude += 6000;
    if (Is("FlownOn")) ended.place = Moved(ended.place, ended.heading, 25);
    PlaceAircraft(ended.place.Lat, ended.place.Lon, ended.heading, ended.altitude, ended.ias);
    for (const uint32_t offset : kKeptWords) {
      int16_t word = 0;
      in >> word;
      server->Put(offset, word);
    }
    standIn->Pass(1);  // the flaps come out
  }

  void ActMeanwhile() {
    Press("MCDU MENU"), Press("L1"), Pass(3);
    if (GetParam().meanwhile) (this->*GetParam().meanwhile)(), Pass(3);
  }

 private:
  static constexpr uint32_t kThrustLevers = 0x48F2;
  static constexpr uint32_t kKeptWords[] = {0x0520, 0x0522, 0x0524, 0x0526, 0x0528, kThrustLevers};
  static constexpr uint8_t kToga = 6;

  // Compares the end of the case's name, which thereby decides what happens between the sessions.
  // A case that is renamed or added has to keep one of these endings to get its circumstance.
  static bool Is(std::string_view circumstance) { return std::string_view(GetParam().name).ends_with(circumstance); }
  void FlyFor(double minutes) {
    // Notes a moment before reading the time, since the track is empty after a restart.
    SpeedUp(), Note();
    const double end = track.back().time + minutes * 60;
    FlyUntil([&] { return track.back().time >= end; });
  }
  void EnterWeight(const std::string& entry) { Press("INIT"), Press("NEXT PAGE"), Enter(entry, "R1"); }
  void FlyToFinal() {
    Place(Moved(Fix("STO"), 260, 15), 80, 8000);
    FlyUntil([&] { return standIn->Altitude() < 2500; });
  }
  // The aircraft is 44 NM west of MATIG and heads for it. With radial 240 it meets the radial on
  // this side of the fix; with 090 it has to pass it and come back, so the session ends while it
  // is still going out.
  void FlyRadialIn(const std::string& radial, double minutes) {
    Initialise("330"), EnterRoute({"WLD", "MATIG", "LNZ"}), Press("EXEC");
    Place(Moved(Fix("MATIG"), 270, 44), 90, 33000);
    Press("DIR"), Enter("MATIG", "L1"), Enter(radial, "R4"), Press("R6");
    FlyFor(minutes);
    ASSERT_EQ(ActiveIdent(), "MATIG");
  }
  Moment ended{};
};

TEST_P(Restart, GoesOnAsItFlew) {
  settings.UseOpenGL = false;
  // Without a simulator the entries are made first and the aircraft appears afterwards, as after a
  // late start. The unit then gets 11 s to find it and compare it with what was stored.
  if (!simulatorRuns) ActMeanwhile(), StartSimulator(), PrepareAircraft(), Pass(11);
  (this->*GetParam().after)();
}
using R = Restart;
// The cases whose names begin with "ButNot" expect the progress to be dropped, the others that it
// is taken up. Several share their functions and differ just in the ending of the name.
const RestartCase kRestarts[] = {
    {"Descent", &R::LevelInTheDescent, &R::StaysLevel},
    {"DescentWithoutSimulatorBetween", &R::LevelInTheDescent, &R::StaysLevel},
    {"Climb", &R::ClimbingOverALimit, &R::ClimbsToTheCruiseLevel},
    {"Final", &R::OnFinal, &R::GoesAround},
    {"FinalWithEntries", &R::OnFinalWithSpeedAndWeightEntered, &R::LandsWithThem},
    {"GoAround", &R::HoldingAfterAGoAround, &R::HoldsAndLands},
    {"DirectTo", &R::OnADirectTo, &R::FliesOnWithItsFuel},
    {"DirectToMadeMeanwhile", &R::OnADirectTo, &R::FliesOnWithItsFuel, &R::GoesThereDirectlyFromNow},
    {"RadialIn", &R::JoiningARadialIn, &R::ArrivesAlongTheRadial},
    {"RadialInOutbound", &R::GoingOutToARadialIn, &R::ArrivesAlongTheRadial},
    {"Speeds", &R::CruisingWithSpeedsEntered, &R::KeepsBothSpeeds},
    {"SpeedsOnTheGround", &R::CruisingWithSpeedsEntered, &R::ClimbsAtTheClimbSpeed},
    {"TakeOff", &R::TakingOffWithFullThrust, &R::ClimbsOn},
    {"FinalWithANewWeight", &R::OnFinalWithSpeedAndWeightEntered, &R::HasTheNewWeightAndTheOldSpeed, &R::WeighsAnew},
    {"FinalWithANewWeightWithoutSimulatorBetween", &R::OnFinalWithSpeedAndWeightEntered,
     &R::HasTheNewWeightAndTheOldSpeed, &R::WeighsAnew},
    {"FinalWithNewEntries", &R::OnFinalWithSpeedAndWeightEntered, &R::HasBothNew, &R::WeighsAnewAndIsSlower},
    {"DescentWithAChangedPlan", &R::LevelInTheDescent, &R::StaysLevel, &R::ReplacesAFixBehind},
    {"DescentFlownOn", &R::LevelInTheDescent, &R::StaysLevel},
    {"DescentWithoutSimulatorAtTheEnd", &R::LevelUntilTheSimulatorEnds, &R::StaysLevel},
    {"DescentOfAnOlderVersion", &R::LevelInTheDescent, &R::StaysLevel},
    {"ButNotElsewhere", &R::OnFinalWithSpeedAndWeightEntered, &R::HasNothingOfTheOld},
    {"ButNotHigher", &R::OnFinal, &R::DescendsToItsPath},
    {"ButNotWithAnotherFlight", &R::OnFinalWithSpeedAndWeightEntered, &R::HasNothingOfTheOld, &R::OpensAnotherFlight},
    {"ButNotOnTheGround", &R::LevelInTheDescent, &R::ClimbsFromTheGround},
    {"ButNotWithAnotherPlan", &R::LevelInTheDescent, &R::FindsNoProgress},
    {"ButNotWithTheFileDamaged", &R::LevelInTheDescent, &R::FindsNoProgress},
    {"ButNotWithTheFileCutOff", &R::LevelInTheDescent, &R::FindsNoProgress},
};
INSTANTIATE_TEST_SUITE_P(Flights, Restart, testing::ValuesIn(kRestarts),
                         [](const auto& restart) { return restart.param.name; });

class FlownProcedure : public Flight {
  void Prepare() override {
    Flight::Prepare();
    // The aircraft stands in the direction of runway 07R, from which the departure begins.
    start.heading = 70;
    start.airports.push_back({48.3538, 11.7861, 1487});
  }
};

TEST_F(FlownProcedure, EveryKindOfLegInADeparture) {
  Initialise("150");
  Departures(), Choose("07R"), Choose("TAU1R"), Press("R6");
  Pass(10);
  ASSERT_EQ(Plan(), "(1200) (FFM-06) (INTC) MTR DF80/ARC TAU (MANUAL) --- LOWW ");
  ExpectListed({"EDDF07R", "(1200)", "(FFM-06)", "INTCPT", "MTR", "TAU", "(MANUAL)", "---F-PLN"});
  const GeoPoint station = PointOf(NewLeg(SearchNavs("FFM", 1, "VOR", 0, 50, 8)[1]));
  // The difference of the two Etas, in tens of seconds, is the time from MTR to TAU. It does not
  // depend on when the aircraft takes off.
  const double predicted = Leg("TAU").Eta * 10 - Leg("MTR").Eta * 10;
  TakeOff();
  FlyTo("(MANUAL)");
  EXPECT_NEAR(Passing("(1200)").altitude, 1200, 100);
  EXPECT_NEAR(Distance(Passing("(FFM-06)").place, station), 6, 1);
  EXPECT_NEAR(AngleDiff(Passing("(INTC)").heading, 360), 0, 8);
  EXPECT_NEAR(Passing("MTR").heading, 20, 5);
  EXPECT_LT(Distance(Passing("MTR").place, Fix("MTR")), 0.6) << "flown over";
  EXPECT_LT(Distance(Passing("DF80/ARC").place, Fix("DF80/ARC")), 4);
  EXPECT_NEAR(Passing("TAU").heading, 240, 5);
  EXPECT_GT(Passing("TAU").altitude, 7000);
  EXPECT_NEAR(Passing("TAU").time - Passing("MTR").time, predicted, 90);
  // The manual leg has no end of its own. The aircraft must stay on it with its heading, and not
  // go on to the row behind the gap.
  Pass(5);
  EXPECT_EQ(ActiveIdent(), "(MANUAL)");
  EXPECT_NEAR(standIn->Heading(), 240, 5);
}

TEST_F(FlownProcedure, EveryKindOfLegInAnApproach) {
  Initialise("150", "EDDF/EDDM");
  EnterRoute({"CHIEM"});
  Arrivals(), Choose("VOR26L"), Press("R6");
  ClearGap();
  Press("EXEC");
  Place(Moved(Fix("CHIEM"), 120, 40), 300, 15000);
  Pass(10);
  ASSERT_EQ(Plan(), "CHIEM OTT (INTC) (OTT-10) DM26/ARC DM262 DM261 RW26L EDDM26L ");
  ExpectListed({"OTT", "INTCPT", "(OTT-10)", "DM262", "DM261", "RW26L", "EDDM26L", "(2500)", "MAH", "HOLD AT"});
  predictions.PredictionsDue = true, Pass(0.5);  // the last run is minutes old at this rate
  const double predicted = Predicted("RW26L");
  // The time for the runway was read before this flight began, 40 NM from CHIEM, and includes the
  // legs to an intercept, a distance and along an arc.
  FlyUntil([&] { return standIn->OnGround(); }, 40);
  EXPECT_LT(Distance(Passing("OTT").place, Fix("OTT")), 0.6) << "flown over";
  EXPECT_NEAR(Passing("(INTC)").heading, 50, 8);
  EXPECT_NEAR(Distance(Passing("(OTT-10)").place, Fix("OTT")), 10, 1);
  EXPECT_GT(Passing("DM262").altitude, 4950);
  EXPECT_NEAR(Passing("DM261").heading, 260, 8);
  EXPECT_NEAR(Passing("DM261").altitude, 4000, 300);
  EXPECT_LT(Distance(track.back().place, Fix("RW26L")), 1.5);
  EXPECT_NEAR(track.back().time, predicted, 90);
}

// LOGAN ends the departure and begins the arrival, which wants to have it at or below FL200.
TEST_F(FlownProcedure, ALimitAtASharedFixCountsForThePartThatBroughtIt) {
  const auto depart = [this] { Departures(), Choose("24"), Choose("LOGA1V"), Press("R6"), Pass(1); };
  const auto arrive = [this] { Arrivals(), Choose("ILS27R"), Choose("LOGA2H"), Press("R6"), Pass(1); };
  Initialise("310", "EHAM/EGLL");
  depart(), arrive(), ClearGap(), Press("EXEC"), Pass(1);
  Press("F-PLN"), Constrain("LOGAN", "250/");
  EXPECT_EQ(LimitsOf(Leg("LOGAN")), Part::star) << "the pilot's speed is no altitude of his";
  Press("R" + LineOf("LOGAN")), Press("R3");
  EXPECT_EQ(LimitsOf(Leg("LOGAN")), Part::star) << "a key without an entry";
  for (const char* order : {"the departure first", "the arrival first"}) {
    // AltCstr is negative for "at or below", so this is the arrival's FL200. It belongs to the
    // descent, and the climb goes on to 3100, which is FL310. At the end of the first round the
    // departure is chosen anew, so that the second checks the opposite order.
    EXPECT_EQ(Leg("LOGAN").AltCstr, -20000) << order;
    EXPECT_EQ(flight.CmdAlt, 3100) << order;
    depart();  // anew
  }
  Press("F-PLN"), Press("L6"), Enter("LFPG", "R4"), Pass(1);
  EXPECT_EQ(flight.CmdAlt, 3100) << "the arrival has gone, and its limit with it";
  Press("L6"), Pass(1);
  // Typed by the pilot, the limit belongs to no part of the plan and counts in the climb as well:
  // 1900 is FL190.
  Press("F-PLN"), Constrain("LOGAN", "/FL190B"), Pass(1);
  EXPECT_EQ(flight.CmdAlt, 1900) << "the pilot's own";
}

TEST_F(FlownProcedure, FromTheChoiceOfTheRunwayToTheSecondLanding) {
  const auto press = [this](std::initializer_list<const char*> keys) {
    for (const char* key : keys) Press(key);
  };
  const auto names = [this](int first) {
    std::string text;
    for (int line = first; line <= 5; ++line) text += PadText(Left(line), 1);
    return text;
  };
  const auto scrollToLine3 = [this](const char* text) {
    for (int i = 0; i < 40 && !Left(3).starts_with(text); ++i) Press("DOWN");
  };
  const auto nav1 = [this] { return server->Get<uint16_t>(0x0350); };
  Initialise("330");
  press({"F-PLN", "L1", "L1"});
  EXPECT_EQ(names(2), "{07L{25R{07C{25C");
  Press("L4"), Pass(1);
  EXPECT_EQ(nav1(), 0x1155);
  EXPECT_EQ(names(2), "{ANEK1D{SULU1D{SULU1F");
  press({"L3", "R6"});
  EXPECT_EQ(Left(1), "EDDF07C");
  ASSERT_EQ(Plan(), "(1200) DF701 SULUS --- LOWW ");

  press({"L4", "R5"});
  Enter("UL9", "L1");
  EXPECT_EQ(Scratchpad(), "NOT IN DATABASE");
  Press("CLR");
  Enter("UZ669", "L1"), Enter("DKB", "R1"), Enter("UM867", "L2"), Enter("ABLOM", "R2");
  press({"R6", "R6"});
  const std::string route = "(1200) DF701 SULUS WUR OSPUL DKB WLD OTT CHIEM SBG MATIG LNZ ABLOM ";
  ASSERT_EQ(Plan(), route + "--- LOWW ");

  press({"L6", "R1"});
  EXPECT_EQ(names(3), "{ILS11{ILS16{ILS29");
  press({"L4", "L2", "L3", "R6"});
  ASSERT_EQ(Plan(), route + "--- STO WW611 WW612 RW16 LOWW16 ");
  press({"L6", "R1", "NEXT PAGE"});
  EXPECT_EQ(names(3) + Left(5), "{MABO1W{VLM1W NO STAR");
  press({"L3", "R6"});
  ASSERT_EQ(Plan(), route + "--- ABLOM MABOD NERDU STO WW611 WW612 RW16 LOWW16 ");
  scrollToLine3("---F-PLN");
  press({"CLR", "L3"});
  // ABLOM ends the airway and begins the arrival. Clearing the gap leaves it in the plan once.
  ASSERT_EQ(Plan(), route + "MABOD NERDU STO WW611 WW612 RW16 LOWW16 ");

  scrollToLine3("NERDU");
  press({"L3", "L3"});
  EXPECT_THAT(Left(1) + Left(2) + Left(3), testing::MatchesRegex(" *110. *L *1.0/.*")) << Screen();
  // With a slash in front the entry is a distance, and the time on the line gives way to dashes.
  Enter("/4", "L3");
  EXPECT_EQ(Left(3), " ---/4.0");
  press({"R6", "F-PLN", "L6", "L5", "L2", "R6", "L6"});
  EXPECT_EQ(SetData.AltnIcao, "LHBP");
  const std::string planned = Plan();
  // Enables the alternate, which replaces the whole plan, and erases it again. The hold at NERDU
  // has to return with its 4 NM, although its data are not part of the list of legs.
  press({"L6", "L4"});
  EXPECT_EQ(Plan(), "LHBP ");
  Press("L6");
  ASSERT_EQ(Plan(), planned);
  EXPECT_EQ(flight.HoldData.LegDistance, 4);
  ExpectListed({"NERDU", "HOLD L", "LOWW16", "(2000)", "SNU", "HOLD AT"});

  TakeOff();
  FlyUntil([] { return flight.HoldData.Active; });
  EXPECT_NEAR(standIn->Altitude(), 10000, 500);
  press({"F-PLN", "L3"});
  EXPECT_THAT(Screen(), testing::HasSubstr("ACTIVE HOLD"));
  Press("R6");
  FlyTo("STO");
  EXPECT_EQ(nav1(), 0x1130);
  FlyUntil([&] { return standIn->Altitude() < 1200; }, 30);
  EXPECT_EQ(ActiveIdent(), "RW16");

  server->Put<uint16_t>(0x48F2, 6);  // thrust levers to the stop
  FlyUntil([] { return flight.HoldData.Active; }, 20);
  EXPECT_NEAR(standIn->Altitude(), 5000, 50);
  Press("F-PLN");
  EXPECT_EQ(Left(3) + Right(3), "HOLD REXIT*") << Screen();
  press({"L6", "R1", "L3", "R6"});
  FlyUntil([] { return flight.HoldData.Phase == 4; }, 10);
  // The approach to runway 11 is put behind the hold, with the gap that keeps the aircraft there.
  // Phase 5 lasts until the hold is left and the new approach is flown.
  EXPECT_EQ(Plan(SetData.ActiveLeg), "SNU --- WW811 WW812 RW11 LOWW11 ");
  EXPECT_EQ(flight.FlightPhase, 5);

  press({"F-PLN", "R3"});
  FlyUntil([] { return ActiveIdent() == "WW812"; }, 30);
  EXPECT_EQ(flight.FlightPhase, 4);
  EXPECT_EQ(nav1(), 0x1030);
  FlyUntil([&] { return standIn->OnGround(); }, 10);
  EXPECT_LT(Distance(track.back().place, Fix("RW11")), 1.5);
  EXPECT_THAT(phases, ElementsAre(1, 2, 3, 4, 5, 4));
}

struct Region {
  const char* name;
  GeoPoint begin;
  double heading;
  std::vector<std::string> fixes;
};
class FarNorth : public Flight, public testing::WithParamInterface<Region> {};

TEST_P(FarNorth, IsFlownLikeAnyOther) {
  Initialise("330");
  EnterRoute(GetParam().fixes);
  Press("EXEC");
  Place(GetParam().begin, GetParam().heading, 33000);
  FlyTo("LLX04");
  const GeoPoint first = Fix("LLX01"), second = Fix("LLX02");
  // LLX01 to LLX04 are the idents that the typed positions get in the order of their entry. The
  // leg to the first one is not measured, as the aircraft is put beside the route and has to join
  // it.
  ExpectOnPath({"LLX02", "LLX03"}, first, TurnRoom(GetParam().begin, first, second));
}
INSTANTIATE_TEST_SUITE_P(
    Regions, FarNorth,
    testing::Values(Region{"DateLine", {60, 178}, 60, {"N6030/E17930", "N6030/W17930", "N6100/W17800", "N6100/W17000"}},
                    Region{"Pole", {87, -30}, 40, {"N8800/E00000", "N8830/E09000", "N8730/E16000", "N8500/E17000"}}),
    [](const auto& region) { return region.param.name; });

}  // namespace
