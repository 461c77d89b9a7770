// PROG, VERT REV and WIND.
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "tests/performance/entry_steps.h"

namespace {

using testing::MatchesRegex;

class Planned : public EntrySteps {
 protected:
  void SetUp() override {
    Unit::SetUp();
    PlanFlight();
  }
  // The page shows the leg in SelectedLeg, so that has to be set before the page is drawn.
  void Revise(int leg) {
    SetData.SelectedLeg = static_cast<int16_t>(leg);
    ShowPage("VREV");
  }
};

TEST_F(Planned, ProgKeepsTheCruiseLevelUnlessItGetsABetterOne) {
  Press("PROG");
  EXPECT_EQ(Title(), "TO    ");
  // Only a level beyond the range gets its own message. An empty scratchpad, a letter among the
  // digits and a decimal point are all refused alike, and FL350 stays.
  Check({{"450", "L1", "FL350", "ENTRY OUT OF RANGE"},
         {"", "L1", "FL350", "NOT ALLOWED"},
         {"3S0", "L1", "FL350", "NOT ALLOWED"},
         {".3", "L1", "FL350", "NOT ALLOWED"},
         {"FL330", "L1", "FL330"},
         {"CLR", "L1", "#####"}});
}

TEST_F(Planned, ProgShowsTheWayToAPointAndTheDeviationInTheDescent) {
  Press("PROG");
  Check({{"", "R4", "`    ]"}, {"LOWW", "R4", "LOWW"}, {"", "R4", "LOWW", "LOWW"}});
  EXPECT_THAT(Readable(Left(4)), MatchesRegex("  107o/33[56]"));
  // An unknown name doesn't keep the old point: after NIXDA the field is empty again.
  Check({{"CLR", "R4", "`    ]"}, {"DKB", "R4", "DKB"}, {"NIXDA", "R4", "`    ]"}});

  // A running cycle would write its own deviation over the values set below.
  StopDataCycle();
  flight.FlightPhase = kDescentPhase;
  // The sign is turned, so below the path reads as minus. Half a ten goes to the lower ten: 5
  // gives -10 and -15 gives +10. The first pair fixes the type of the others.
  for (const auto& [belowPath, shown] : {std::pair{0, "+0"}, {5, "-10"}, {-15, "+10"}}) {
    flight.AltDeviation = belowPath;
    ShowPage("PROG");
    EXPECT_EQ(Right(2), shown);
  }
}

TEST_F(Planned, VertRevSetsLimitsAndConstraints) {
  Revise(1);
  EXPECT_THAT(SmallLeft(1), MatchesRegex("  EFOB=3[0-9]\\.[0-9] EXTRA=[0-9]+\\.[0-9]"));
  // Both flags are set so that the altitudes entered at R3 have something to remove, which the
  // check after the table confirms.
  plan.FlightLegs[1].Code |= kLegAbove | kLegAboveToo;
  // In the altitude, 5 counts as thousands and 100 as hundreds, giving 5000 and 10000, and 30000
  // is cut to 25000. At L3, 400 removes the constraint without a message, while a letter O typed
  // for a zero is refused.
  Check({{"100/8000", "L2", "150/8000"},
         {"100", "L2", "250/8000"},
         {"280/5", "L2", "280/5000"},
         {"250/100", "L2", "250/10000"},
         {"280/FL80", "L2", "280/8000"},
         {"/30000", "L2", "280/25000"},
         {"40000/9000", "L2", "280/25000", "NOT ALLOWED"},
         {"", "L2", "280/25000", "NOT ALLOWED"},
         {"CLR", "L2", "250/10000"},
         {".78", "L3", ".78"},
         {"400", "L3", "*`  ]"},
         {"250", "L3", "250"},
         {"25O", "L3", "250", "NOT ALLOWED"},
         {"", "L3", "250", "NOT ALLOWED"},
         {"3000", "R3", "3000"},
         {"FL12O", "R3", "3000", "NOT ALLOWED"},
         {"", "R3", "3000", "NOT ALLOWED"},
         {"CLR", "R3", "`    ]*"},
         {"FL120", "R3", "FL120"}});
  EXPECT_EQ(Leg("SULUS").Code & (kLegAbove | kLegAboveToo), 0);

  Revise(plan.FlightLegs.Last());
  ASSERT_EQ(SmallLeft(2), " DES SPD LIM");
  Check({{"100/8000", "L2", "250/8000"}});
  // Drops whatever was not saved. The descent limit must survive this in its own field, with the
  // climb limit still at 10000.
  LoadType();
  EXPECT_EQ(CduData.SpeedLimitAlt, 8000);
  EXPECT_EQ(SetData.SpdLimAlt, 10000);
}

TEST_F(Planned, TheAircraftKeepsTheSpeedLimitOfVertRev) {
  Revise(1);
  Enter("230/8000", "L2");
  server->Put<uint16_t>(0x0C1A, 16 * 256);
  server->Put<int16_t>(0x088C, 16000);
  const auto speedAt = [&](double feet) {
    // The count ends the wait if the aircraft doesn't climb. Ask for the lower height first, since
    // a height already passed returns at once.
    for (int i = 0; i < 200 && standIn->Altitude() < feet; ++i) Pass(0.2);
    return Word(offset::kCommandSpeed);
  };
  EXPECT_EQ(speedAt(7000), 230);
  EXPECT_GT(speedAt(9000), 250);
}

TEST_F(Planned, WindsStandInOrderOfAltitudeForEachPhase) {
  Press("R5");
  // The wind for FL100 goes in at L2 but moves up to L1, so CLR at L1 removes that one and FL300
  // takes its place. Direction 0 shows as 360, and all three parts are required. R5 steps through
  // the phases up to the descent.
  Check({{"270/40/300", "L1", "270o/040/FL300"},
         {"0/5/100", "L2", "270o/040/FL300"},
         {"270", "L3", "` ]o/` ]/` ]", "NOT ALLOWED"},
         {"1/99999/1", "L1", "360o/005/FL100", "NOT ALLOWED"},
         {"CLR", "L1", "270o/040/FL300"},
         {"", "R4", ""},
         {"", "R5", "PHASE>"},
         {"", "R5", ""},
         {"", "R5", ""},
         {"", "R6", "INSERT*", "NOT ALLOWED"}});
  EXPECT_EQ(Title() + Readable(Left(1)), "DESCENT WIND` ]o/` ]/` ]");
  Press("L6");
  EXPECT_EQ(Title(), "INIT");
}

}  // namespace
