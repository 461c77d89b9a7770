// Departures and approaches with every kind of leg.
#include "mcdu/common/text/fields.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/state/predictions.h"
#include "tests/flight/flight.h"

namespace {

using testing::ElementsAre;

// Flies departures, arrivals, holds and a go-around chosen on the unit's pages, and checks that
// every leg is flown as its kind demands. A test first compares the plan, written as one string of
// idents, with the expected one, so that a wrong choice of line fails before the flight. Then it
// lets the aircraft fly and looks up in the recorded track how each point was passed. The fixture
// adds EDDM to the airports and sets the heading at the start to 70.
class FlownProcedure : public Flight {
  void Prepare() override {
    Flight::Prepare();
    start.heading = 70;
    start.airports.push_back({48.3538, 11.7861, 1487});
  }
};

// The legs end in different ways: at an altitude, at a distance from a station, on meeting a
// course, over a fix, along an arc, or not at all. Each is checked by what ends it, such as 1200
// ft for (1200).
TEST_F(FlownProcedure, EveryKindOfLegInADeparture) {
  Initialise("150");
  Departures(), Choose("07R"), Choose("TAU1R"), Press("R6");
  Pass(10);
  ASSERT_EQ(Plan(), "(1200) (FFM-06) (INTC) MTR DF80/ARC TAU (MANUAL) --- LOWW ");
  ExpectListed({"EDDF07R", "(1200)", "(FFM-06)", "INTCPT", "MTR", "TAU", "(MANUAL)", "---F-PLN"});
  // FFM is no leg of the plan, only the station that (FFM-06) is measured from, so its place has
  // to be looked up separately.
  const GeoPoint station = PointOf(NewLeg(SearchNavs("FFM", 1, "VOR", 0, 50, 8)[1]));
  // Eta counts in tens of seconds. The difference between two legs does not depend on the time of
  // take-off, and it is taken now because predictions change during the flight.
  const double predicted = Leg("TAU").Eta * 10 - Leg("MTR").Eta * 10;
  TakeOff();
  FlyTo("(MANUAL)");
  EXPECT_NEAR(Passing("(1200)").altitude, 1200, 100);
  EXPECT_NEAR(Distance(Passing("(FFM-06)").place, station), 6, 1);
  // AngleDiff is needed around north, where a heading of 2 lies 2 degrees from 360 and not 358.
  EXPECT_NEAR(AngleDiff(Passing("(INTC)").heading, 360), 0, 8);
  EXPECT_NEAR(Passing("MTR").heading, 20, 5);
  EXPECT_LT(Distance(Passing("MTR").place, Fix("MTR")), 0.6) << "flown over";
  EXPECT_LT(Distance(Passing("DF80/ARC").place, Fix("DF80/ARC")), 4);
  EXPECT_NEAR(Passing("TAU").heading, 240, 5);
  EXPECT_GT(Passing("TAU").altitude, 7000);
  EXPECT_NEAR(Passing("TAU").time - Passing("MTR").time, predicted, 90);
  // A leg that ends by hand stays active, and its course of 240 is held.
  Pass(5);
  EXPECT_EQ(ActiveIdent(), "(MANUAL)");
  EXPECT_NEAR(standIn->Heading(), 240, 5);
}

// The limit of 8000 ft at SULUS must not keep the aircraft down for as long as it circles there:
// once the hold is active it has to climb past 14900 ft, close to its cruise level of 15000 ft.
TEST_F(FlownProcedure, AHoldAtALowerLimitOfTheDepartureIsClimbedThrough) {
  Initialise("150");
  Departures(), Choose("07C"), Choose("SULU1D"), Press("R6");
  Press("F-PLN"), Press("L" + LineOf("SULUS")), Press("L3"), Press("R6");
  ASSERT_EQ(Leg("SULUS").AltCstr, -8000);
  TakeOff();
  FlyUntil([] { return flight.HoldData.Active; });
  FlyUntil([&] { return standIn->Altitude() > 14900; }, 10);
}

TEST_F(FlownProcedure, EveryKindOfLegInAnApproach) {
  Initialise("150", "EDDF/EDDM");
  EnterRoute({"CHIEM"});
  Arrivals(), Choose("VOR26L"), Press("R6");
  ClearGap();
  Press("EXEC");
  // Forty miles out on a bearing of 120, the heading of 300 leads straight back to CHIEM.
  Place(Moved(Fix("CHIEM"), 120, 40), 300, 15000);
  Pass(10);
  ASSERT_EQ(Plan(), "CHIEM OTT (INTC) (OTT-10) DM26/ARC DM262 DM261 RW26L EDDM26L ");
  ExpectListed({"OTT", "INTCPT", "(OTT-10)", "DM262", "DM261", "RW26L", "EDDM26L", "(2500)", "MAH", "HOLD AT"});
  predictions.PredictionsDue = true, Pass(0.5);  // the last run is minutes old at this rate
  // Kept before the flight, as the landing is to be compared with what was foretold from here.
  const double predicted = Predicted("RW26L");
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
  // The first round sees the departure chosen before the arrival. Choosing the departure again at
  // the end of that round makes it the later one, and the owner of the limit must not change with
  // it.
  for (const char* order : {"the departure first", "the arrival first"}) {
    EXPECT_EQ(Leg("LOGAN").AltCstr, -20000) << order;
    EXPECT_EQ(flight.CmdAlt, 3100) << order;
    depart();  // anew
  }
  Press("F-PLN"), Press("L6"), Enter("LFPG", "R4"), Pass(1);
  EXPECT_EQ(flight.CmdAlt, 3100) << "the arrival has gone, and its limit with it";
  Press("L6"), Pass(1);
  Press("F-PLN"), Constrain("LOGAN", "/FL190B"), Pass(1);
  EXPECT_EQ(flight.CmdAlt, 1900) << "the pilot's own";
}

// One long flight in which each step needs the plan left by the one before: departure, airways,
// arrival, hold, alternate, go-around, and a second approach to another runway.
TEST_F(FlownProcedure, FromTheChoiceOfTheRunwayToTheSecondLanding) {
  const auto press = [this](std::initializer_list<const char*> keys) {
    for (const char* key : keys) Press(key);
  };
  const auto names = [this](int first) {
    std::string text;
    for (int line = first; line <= 5; ++line) text += PadText(Left(line), 1);
    return text;
  };
  // The count of 40 ends the search when the text is not in the plan; the checks that follow then
  // fail instead of the test running on forever.
  const auto scrollToLine3 = [this](const char* text) {
    for (int i = 0; i < 40 && !Left(3).starts_with(text); ++i) Press("DOWN");
  };
  // The NAV1 frequency in BCD without its leading 1: 0x1155 is 111.55 MHz.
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
  // A refused airway leaves its message in the scratchpad, which has to be cleared before the next
  // entry.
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
  // ABLOM ends the airway and begins the arrival. Clearing the gap joins the two, and the fix is
  // left in the plan once.
  press({"CLR", "L3"});
  ASSERT_EQ(Plan(), route + "MABOD NERDU STO WW611 WW612 RW16 LOWW16 ");

  scrollToLine3("NERDU");
  press({"L3", "L3"});
  EXPECT_THAT(Left(1) + Left(2) + Left(3), testing::MatchesRegex(" *110. *L *1.0/.*")) << Screen();
  // An entry behind the slash is a distance, so the time of 1.0 gives way to dashes and the leg
  // becomes 4 miles long.
  Enter("/4", "L3");
  EXPECT_EQ(Left(3), " ---/4.0");
  press({"R6", "F-PLN", "L6", "L5", "L2", "R6", "L6"});
  EXPECT_EQ(SetData.AltnIcao, "LHBP");
  const std::string planned = Plan();
  // Going to the alternate leaves LHBP alone in the plan. L6 takes that back, and the plan must
  // return complete, hold included.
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
  // Two columns run together: "HOLD R" on the left and "EXIT*" on the right.
  EXPECT_EQ(Left(3) + Right(3), "HOLD REXIT*") << Screen();
  press({"L6", "R1", "L3", "R6"});
  FlyUntil([] { return flight.HoldData.Phase == 4; }, 10);
  // The new approach is put behind the hold while the aircraft is still circling; phase 5 lasts
  // until the hold is left with R3.
  EXPECT_EQ(Plan(SetData.ActiveLeg), "SNU --- WW811 WW812 RW11 LOWW11 ");
  EXPECT_EQ(flight.FlightPhase, 5);

  press({"F-PLN", "R3"});
  FlyUntil([] { return ActiveIdent() == "WW812"; }, 30);
  EXPECT_EQ(flight.FlightPhase, 4);
  EXPECT_EQ(nav1(), 0x1030);
  FlyUntil([&] { return standIn->OnGround(); }, 10);
  EXPECT_LT(Distance(track.back().place, Fix("RW11")), 1.5);
  // The second 4 is the new approach after the go-around.
  EXPECT_THAT(phases, ElementsAre(1, 2, 3, 4, 5, 4));
}

}  // namespace
