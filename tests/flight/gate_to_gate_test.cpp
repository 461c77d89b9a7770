// Flights from runway to runway, with everything that the pilot enters on the way.
#include <utility>

#include "mcdu/common/unit.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/predictions.h"
#include "tests/cockpit/ehid_server.h"
#include "tests/flight/flight.h"

namespace {

using testing::ElementsAre;

TEST_F(Flight, FollowsThePlanFromRunwayToRunway) {
  Initialise("330");
  EnterRoute({"SULUS", "OSPUL", "DKB", "OTT", "SBG", "LNZ", "STO"});
  // The speed and the altitude are entered together, and both are checked against the passing of
  // the fix at the end.
  Constrain("SULUS", "250/FL120");
  Constrain("STO", "220/7000");
  Press("EXEC");
  ASSERT_EQ(Plan(), "SULUS OSPUL DKB OTT SBG LNZ STO LOWW ");
  Form_KeyDown('A', 4);  // Alt + A: the radios are tuned automatically
  TakeOff();

  FlyTo("OSPUL");
  Pass(1);
  // Both forecasts are taken just after OSPUL, with the whole cruise ahead, and are compared after
  // the landing with the times flown.
  const double dkb = Predicted("DKB"), vienna = Predicted("LOWW");
  FlyTo("OTT");
  Pass(6);
  EXPECT_EQ(server->Get<uint16_t>(0x5494), 0x1230) << "VOR 1: OTT";
  EXPECT_EQ(server->Get<uint16_t>(0x0352), 0x1380) << "VOR 2: SBG";
  FlyUntil([&] { return standIn->OnGround(); });
  // Has to be noted before the wait for phase 1, during which the track grows beyond the
  // touchdown.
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
  EXPECT_THAT(messages, ElementsAre("&amENTER DESTINATION DATA"));
  EXPECT_LT(Distance(track.back().place, Fix("LOWW")), 1.5);
}

TEST_F(Flight, FliesWhatThePerformancePagesSay) {
  const auto word = [this](uint32_t offset) { return server->Get<int16_t>(offset); };
  // Flies until the altitude is crossed from whichever side the aircraft is on, then reads the
  // speed at 0x0520. From 37,000 ft down to 20,000, side is -1, and the product turns positive
  // just below 20,000.
  const auto speedAt = [&](double altitude) {
    const double side = standIn->Altitude() < altitude ? 1 : -1;
    FlyUntil([&] { return side * (standIn->Altitude() - altitude) > 0; });
    return word(0x0520);
  };
  // An empty text means that the key is pressed with nothing typed. The program gets time to react
  // only after the last entry.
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
  // R6 turns to the page of the next phase. The 300 is for the climb, the .74 for the cruise and
  // the 260 for the descent. They return below as 300 at 15,000 ft, 740 in the cruise and 260 at
  // 20,000 ft.
  enter({{"", "R6"}, {"300", "L4"}});
  Pass(3);
  EXPECT_EQ(Left(4), "300");
  enter({{"", "R6"}, {".74", "L4"}, {"", "R6"}, {"260", "L4"}});
  enter({{"", "R6"}, {"1000", "L1"}, {"15", "L2"}, {"290/20", "L3"}, {"850", "R2"}, {"145", "L5"}});
  EXPECT_EQ(Left(4), "FL115");
  EXPECT_EQ(word(0x5564), 20085);

  Press("F-PLN");
  // LineOf gives the number of the row, so with R in front it names the key to the right of SULUS.
  Press("R" + LineOf("SULUS"));
  // The 230 entered here is what is flown at 7,000 ft, while the 300 for the climb has taken over
  // at 15,000.
  enter({{"230/8000", "L2"}, {"FL120", "R3"}, {"", "L6"}, {"", "EXEC"}});
  Press("RAD NAV");
  enter({{"TAU", "L1"}, {"CHA", "R1"}, {"IFCW", "L3"}, {"MTR", "L5"}});

  TakeOff();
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
  // Forecast from the higher level. It must not prove too hopeful even after the go-around, the
  // hold and the second approach, as the comparison at the end demands.
  const int fuelAtVienna = predictions.LegFuel[predictions.LegFuel.Last()];

  FlyUntil([] { return flight.FlightPhase == 3; });
  EXPECT_EQ(speedAt(20000), 260);
  EXPECT_EQ(speedAt(9000), 250);
  Press("PERF");
  // Pressing L6 twice on PERF begins the approach phase, so the speed drops from 250 at 9,000 ft
  // to 226 at 8,700. The 145 at 1,800 ft is the one entered on the approach page.
  Press("L6");
  Press("L6");
  EXPECT_EQ(speedAt(8700), 226);
  EXPECT_EQ(speedAt(1800), 145);
  // What is left of the plan before the go-around. The same string has to come back when the
  // approach phase is begun again from the hold.
  const std::string approach = Plan(SetData.ActiveLeg);

  // The levers stay at 6 for half a second, so that the program sees the position before they
  // return to 4.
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
    start.variation = 4.5;  // as the sample data say for Frankfurt
    WriteFile("mcdu.ini", cockpitUnit.Setting());
  }
  // Checks the title on the unit and then its whole page against the expected one. The pause
  // before gives the page time to reach the unit.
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
  // The departure has put an altitude leg and DF401 in front of the fixes of the company route.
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

  Press("L6");
  Press("R1");
  Choose("ILS14");
  Choose("RILA1Z");
  ExpectShown("ARRIVAL TO");
  Press("R6");
  // The arrival begins at NATOR, which the route contains already, so the fix stands on both sides
  // of the gap. Clearing the gap joins the two, and NATOR remains once.
  EXPECT_THAT(Plan(SetData.ActiveLeg), testing::StartsWith("HERBI NATOR --- NATOR RILAX "));
  ClearGap();
  Press("EXEC");
  EXPECT_EQ(Plan(SetData.ActiveLeg), "HERBI NATOR RILAX OSNEM MILNI RW14 LSZH14 ");

  Press("PERF");
  // PERF opens at the current phase, and R6 moves on to the next. After four presses the loop
  // gives up, and the check of the title below reports it.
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
  // The last moment is the one on the ground, so the one before it tells the speed of the final,
  // which was entered as 140.
  EXPECT_NEAR(track[track.size() - 2].ias, 140, 3) << "before it brakes";
  EXPECT_LE(Passing("RILAX").altitude, 13'100);
  EXPECT_NEAR(Passing("MILNI").altitude, 4000, 200);
  EXPECT_THAT(phases, ElementsAre(1, 2, 3, 4));
  // The flight counts as over only some time after the touchdown. The unit must still agree with
  // the program then.
  Pass(40);
  EXPECT_TRUE(predictions.FlightOver);
  EXPECT_EQ(cockpitUnit.Screen().Page(), EhidServer::Expected());
}

// The same flight by a pilot who has forgotten the gap behind NATOR.
TEST_F(Flight, AGapIsClosedWhereTheAircraftFliesInIt) {
  constexpr char kSelectHeading[] = "&amSELECT HEADING";
  Initialise("240"), Enter("EDDFLSZH1", "L1");
  Arrivals(), Choose("ILS14"), Choose("RILA1Z"), Press("R6"), Press("EXEC");
  Place(Moved(Fix("NATOR"), 0, 20), 180, 24000);
  Press("DIR"), Enter("NATOR", "L1"), Press("R6");
  // Behind NATOR comes the gap, which has no track to follow, so the pilot is asked for a heading.
  FlyUntil([] { return ActiveIdent() != "NATOR"; });
  Pass(0.5);
  EXPECT_EQ(Scratchpad(), kSelectHeading);
  // Once cleared, the message must stay away, although the aircraft is still in the same gap.
  Press("CLR"), Pass(0.5);
  EXPECT_EQ(Scratchpad(), "");

  // The direct-to is not inserted but dropped again with L6. For half a second it has led out of
  // the gap, so the message is due anew.
  Press("DIR"), Enter("RILAX", "L1"), Pass(0.5), Press("L6"), Pass(0.5);
  EXPECT_EQ(Scratchpad(), kSelectHeading) << "the aircraft is in the gap again";
  Press("F-PLN"), ClearGap(), Press("EXEC");
  EXPECT_EQ(Plan(SetData.ActiveLeg), "RILAX OSNEM MILNI RW14 LSZH14 ");
  FlyTo("MILNI");
  EXPECT_LT(Distance(Passing("RILAX").place, Fix("RILAX")), 2);
}

}  // namespace
