// INIT B and FUEL PRED: weights, reserves, and the fuel that goes into the tanks.
#include <algorithm>
#include <string>
#include <vector>

#include "mcdu/common/messages.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/editing/destination.h"
#include "mcdu/keys/performance/tanks.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "tests/performance/entry_steps.h"

namespace {

using testing::Each;
using testing::MatchesRegex;

// Enters weights and fuel on INIT B and FUEL PRED and compares the pages with each other and with
// the simulator's tanks. PlanFlight supplies the route that the trip fuel rests on, and the waits
// after entries give the tanks and predictions time to follow. INIT B reckons with the planned
// block fuel, FUEL PRED with what is on board, so the two agree only when the tanks hold the
// block. Pages show thousands of the chosen unit, whereas the tank helpers work in pounds.
class Fuel : public EntrySteps {
 protected:
  void OpenInitB() {
    PlanFlight();
    Press("NEXT PAGE");
  }
  // EFOB at the destination on F-PLN, PERF and FUEL PRED.
  std::vector<std::string> Efobs() {
    // The page is left at FUEL PRED, so a caller has to open INIT B again before its next entry
    // there.
    Press("F-PLN");
    const std::string legs = Right(6);
    side.PerfPage = 2, ShowPage("PERF");
    const std::string perf = Right(1);
    Press("FUEL PRED");
    return {legs, perf, Right(1)};
  }
  // The field holds take-off and landing weight with a slash between them; this takes the second.
  double LandingWeight() const { return Val(ExtractSlash(Right(4), 2)); }
  // The weight stands in a field of its own, and the line's right-hand field holds only the figure
  // behind the slash.
  std::string ZeroFuelWeight() const { return Readable(ShownText(&ScreenFields::ti, 1) + Right(1)); }
  // The weight in the simulator less the 110000 lb of the aircraft without fuel.
  double InTanks() const { return server->Get<double>(0x30C0) - 110000; }
  double Percent(int32_t tank) const { return server->Get<int32_t>(tank) / kFullTank * 100; }
};

TEST_F(Fuel, IsPlannedAndLoaded) {
  OpenInitB();
  EXPECT_EQ(ZeroFuelWeight(), "###.#/##.#");
  EXPECT_EQ(Left(6), "--.-/----");
  Enter("112/28", "R1");
  Check({{"15", "R2", "15.0"},
         {"0.5", "L1", "0.5"},
         {"/5", "L3", "0.8/5.0"},
         {"/0045", "L5", "4.1/0045"},
         {"-20", "R6", "- 20"}});
  Pass(4);
  LoadType();  // what was not saved is gone now
  Pass(2);
  EXPECT_EQ(Title(), "INIT FUEL PREDICTION ");
  EXPECT_NEAR(InTanks(), 15000, 10);
  EXPECT_EQ(ZeroFuelWeight(), "112.0/28.0");
  EXPECT_EQ(Left(1) + Right(6), "0.5- 20");
  ASSERT_THAT(Left(2), MatchesRegex("[0-9]+\\.[0-9]/0[01][0-9][0-9]"));
  const double trip = Val(Left(2));
  EXPECT_NEAR(trip, 9.7, 1);
  // Take-off weight is 112 + 15 of block less 0.5 of taxi fuel.
  EXPECT_EQ(Right(4).substr(0, 6), "126.5/");
  // The trip and the weight are each rounded to a tenth, which can add up to 0.1; the tolerance is
  // just above that.
  EXPECT_NEAR(Val(Right(4).substr(6)), 127 - trip, 0.11);

  Press("FUEL PRED");
  // Three fields in a row: the destination, the gross weight of 112 + 15 with its 28.0, and the
  // fuel on board.
  EXPECT_EQ(Left(1) + Left(3) + Right(3), "LOWW127.0/28.015.0/FF+FQ");
  EXPECT_NEAR(Val(Right(1)), 15 - trip, 0.11);
}

TEST_F(Fuel, TheTripIsWhatIsBurntWhateverTheTanksHold) {
  OpenInitB();
  Enter("120/28", "R1");
  EXPECT_EQ(ZeroFuelWeight(), "120.0/28.0") << "the simulator's aircraft weighs 110.0";
  Enter("15", "R2"), Enter("0.5", "L1"), Enter("2", "L5"), Pass(4);
  const double trip = Val(Left(2));
  ASSERT_NEAR(trip, 9.7, 1);
  // A block that the tanks cannot hold, one far beyond them, and tanks that hold more than the
  // block.
  const struct {
    double block, tanks;  // 1000 lb; they hold 46.9 at most
  } cases[] = {{50, 46.9}, {150, 46.9}, {15, 33}};
  for (const auto& [block, tanks] : cases) {
    ShowPage("INITB"), Enter(NumText(block), "R2");
    // Entering the block loads the tanks too, so the other load has to come after it.
    LoadTanks(tanks * 1000), Pass(2);
    predictions.PredictionsDue = true, Pass(3);
    EXPECT_NEAR(Val(Left(2)), trip, 0.11) << block;
    EXPECT_NEAR(LandingWeight(), 120 + block - trip, 0.11) << block;
    // INIT B counts from the block: with 50 planned and a trip of 9.7 the extra is 50 - 9.7 - 0.5
    // - 2 = 37.8.
    EXPECT_NEAR(Val(Left(6)), block - trip - 0.5 - 2, 0.11) << block;
    Press("FUEL PRED");
    // FUEL PRED counts from the tanks: the same case gives 46.9 - 9.7 - 0.5 - 2 = 34.7.
    EXPECT_NEAR(Val(Left(6)), tanks - trip - 0.5 - 2, 0.11) << block;
  }
}

TEST_F(Fuel, WhatHasBeenBurntIsNeitherLandingWeightNorExtra) {
  OpenInitB();
  Enter("120", "R1"), Enter("20", "R2"), Enter("0.5", "L1"), Enter("2", "L5");
  PlaceAircraft(50, 9.5, 90, 35000);
  // Of the planned 20 only 16 are left, as if 4 had been burnt on the way to this position.
  LoadTanks(16000), Pass(2);
  predictions.PredictionsDue = true, Pass(3);
  // The trip now covers only the rest of the way. Were it 7, 9 would be left on landing, giving a
  // landing weight of 129 and an extra of 6.5.
  const double left = 16 - Val(Left(2));
  EXPECT_NEAR(LandingWeight(), 120 + left, 0.11);
  EXPECT_NEAR(Val(Left(6)), left - 0.5 - 2, 0.11);
}

TEST_F(Fuel, TheWayToTheAlternateIsNoExtra) {
  OpenInitB();
  Enter("112", "R1"), Enter("25", "R2"), Pass(4);
  const double without = Val(Left(6));
  Press("NEXT PAGE"), Enter("EDDM", "L2");
  ShowPage("INITB"), Pass(2);
  // Asserted because the differences below are reckoned with these 2.3 and 30 minutes.
  ASSERT_EQ(Left(4), "2.3/0030");  // 192 NM
  EXPECT_NEAR(Val(Left(6)), without - 2.3, 0.11);
  Press("FUEL PRED");
  EXPECT_NEAR(Val(Left(6)), without - 2.3, 0.11);
  // The time is written as hours and minutes without a separator: 0130 gives 1 * 60 + 30 = 90.
  const auto minutes = [](int line) {
    const std::string time(Trim(ShownText(&ScreenFields::tc, line)));
    return Val(time.substr(0, 2)) * 60 + Val(time.substr(2));
  };
  EXPECT_NEAR(Val(Right(1)) - Val(Right(2)), 2.3, 0.11);
  EXPECT_NEAR(minutes(2) - minutes(1), 30, 1);
}

TEST_F(Fuel, TanksThatRunDryLeaveNothingOnAnyPage) {
  OpenInitB();
  Enter("112/28", "R1"), Enter("15", "R2"), Pass(4);
  // About 9.7 of the 15 are burnt, which leaves a little over 5 on every page.
  EXPECT_THAT(Efobs(), Each(MatchesRegex("5\\.[0-9]")));
  ShowPage("INITB"), Enter("5", "R2"), Pass(4);
  // Five is less than the trip needs, so trip, extra and landing weight are withheld. The take-off
  // weight does not depend on the trip and still stands.
  EXPECT_EQ(Left(2) + "|" + Left(6) + "|" + Right(4), "|--.-/----|116.7/---.-");
  EXPECT_THAT(Efobs(), Each("0.0"));
  ShowPage("INIT"), Enter("LHBP", "L2"), Press("FUEL PRED");
  EXPECT_EQ(Left(2) + " " + Right(2), "LHBP 0.0");
}

TEST_F(Fuel, IsCountedAcrossAGapThatIsFlown) {
  Press("INIT"), Press("R3"), EmptyScratchpad();
  Enter("EDDF/LOWW", "R1"), Enter("350", "L6"), Press("EXEC");
  ShowPage("INITB"), Enter("112", "R1"), Enter("15", "R2"), Pass(4);
  // No fixes were inserted, so the way to the destination is a gap, and fuel must be counted
  // across it.
  ASSERT_EQ(Plan(SetData.ActiveLeg), "--- LOWW ");
  EXPECT_THAT(Efobs(), Each(MatchesRegex("[56]\\.[0-9]")));
}

TEST_F(Fuel, TheReserveWarningStandsUntilTheFuelIsEnough) {
  OpenInitB();
  Enter("112", "R1"), Enter("15", "R2"), Enter("3", "L3");
  PlaceAircraft(50, 9.5, 90, 35000);
  Press("FUEL PRED"), Pass(2);
  // The order matters: the warning appears, stays with still less fuel, goes when there is enough,
  // and has to come back.
  const struct {
    const char* onBoard;
    bool warned;
  } steps[] = {{"8", true}, {"4", true}, {"15", false}, {"4", true}};
  for (const auto& step : steps) {
    Enter(step.onBoard, "R3"), Pass(4);
    const auto warning = [](const MsgRec& message) { return message.Number == msg::kUsingReserveFuel; };
    // The queue is searched because the entry just made has used the scratchpad.
    EXPECT_EQ(std::ranges::any_of(screen.MsgQueue, warning), step.warned) << step.onBoard << "\n" << Screen();
  }
  EXPECT_EQ(Scratchpad(), "*USING RESERVE FUEL*");
  Clear("L4"), Pass(4);
  EXPECT_EQ(Left(4) + Scratchpad(), "--.-/--.-") << "nothing is reserved any more";
}

TEST_F(Fuel, TheFinalReserveKeepsItsWeightInTheOtherUnit) {
  OpenInitB();
  const auto switchUnit = [this] { ShowPage("SETTING"), Press("R2"), ShowPage("INITB"); };
  Enter("112", "R1");
  Check({{"4.0", "L5", "4.0/0043"}});
  switchUnit();
  // 4.0 * 0.4536 = 1.81: the weight is converted and the time stays.
  EXPECT_EQ(Left(5), "1.8/0043");
  Check({{"2.5", "L5", "2.5/0100"}});
  switchUnit();
  // The other way round, 2.5 / 0.4536 = 5.51.
  EXPECT_EQ(Left(5), "5.5/0100");
}

TEST_F(Fuel, KilogramsGiveTheSameFlightAsPounds) {
  OpenInitB();
  // Both units go through the same steps, and the tanks and gross weight are checked in pounds
  // each time, so the entries must mean the same load.
  const auto extra = [&](const char* zeroFuel, const char* block, const char* taxi, const char* reserve) {
    Enter(zeroFuel, "R1"), Enter(block, "R2"), Enter(taxi, "L1"), Enter(reserve, "L3"), Enter(reserve, "L5");
    Pass(4);
    EXPECT_NEAR(InTanks(), 20000, 10);
    EXPECT_NEAR(SetData.GrossWeight, 120000, 10);
    return Left(6);
  };
  const std::string pounds = extra("100", "20", "1", "2");
  EXPECT_NEAR(Val(pounds), 20 - Val(Left(2)) - 1 - 2 - 2, 0.11);
  WriteFile("cdutype.txt", "kgs = on\n" + ReadFile("cdutype.txt"));
  SetData.WeightUnits = true;
  // The pound entries times 0.4536. 9072 is taken as single kilograms, 9.072 thousand, whereas 230
  // below is taken as thousands.
  const std::string kilograms = extra("45.36", "9072", ".4536", ".9072");
  EXPECT_NEAR(Val(kilograms), Val(pounds) * 0.4536, 0.1);
  // The time behind the slash has no weight unit and must match exactly.
  EXPECT_EQ(kilograms.substr(kilograms.find('/')), pounds.substr(pounds.find('/')));
  Check({{"230", "R2", "230.0"}});
}

TEST_F(Fuel, WhatIsNoFuelLeavesTheTanksAlone) {
  OpenInitB();
  Enter("112", "R1");
  // Refused entries leave the 15.0 standing; the third holds the letter O. An empty entry gives
  // 0.0, while CLR brings the entry boxes back.
  Check({{"15", "R2", "15.0"},
         {"-5", "R2", "15.0", "NOT ALLOWED"},
         {"1O", "R2", "15.0", "NOT ALLOWED"},
         {"99999999999", "R2", "15.0", "NOT ALLOWED"},
         {"", "R2", "0.0"},
         {"CLR", "R2", "###.#"}});
  Press("FUEL PRED");
  // The tanks still hold 15.0 although the block was taken back on INIT B.
  Check({{"", "R3", "15.0/FF+FQ"},
         {"ABC", "R3", "15.0/FF+FQ", "NOT ALLOWED"},
         {"-1", "R3", "15.0/FF+FQ", "NOT ALLOWED"}});
  Pass(2);
  EXPECT_NEAR(InTanks(), 15000, 10);
  Press("CLR"), Press("R3"), Pass(1);
  EXPECT_EQ(InTanks(), 0);
}

TEST_F(Fuel, EntriesAreBroughtIntoRangeOrRefused) {
  OpenInitB();
  // Values out of range are limited, dropped or refused, depending on the field. For the final
  // reserve a time outweighs a weight: 3.2/0100 becomes 5.5, the fuel for an hour. A weight alone
  // is turned into a time at that rate, so 1.4 / 5.5 * 60 = 15.3 gives 0015.
  Check({{"/25.5", "R1", "25.5"},
         {"112/5", "R1", "##.#"},
         {"112/95", "R1", "90.0"},
         {"-112/30", "R1", "90.0", "NOT ALLOWED"},
         {"5", "L1", "0.4"},
         {"0", "L1", "0.2"},
         {"2.5", "L3", "2.5/--.-"},
         {"/99999", "L3", "2.5/--.-", "NOT ALLOWED"},
         {"", "L3", "2.5/--.-"},
         {"CLR", "L3", "--.-/--.-"},
         {"3.2/0100", "L5", "5.5/0100"},
         {"/045", "L5", "5.5/0100", "NOT ALLOWED"},
         {"2.8", "L5", "2.8/0030"},
         {"1400", "L5", "1.4/0015"},
         {"200", "R6", "+ 200"},
         {"250", "R6", "+ 200", "NOT ALLOWED"},
         {"1", "L4", "--.-/----", "NOT ALLOWED"},
         {"CLR", "R1", "##.#"}});
  // The final reserve goes with the zero-fuel weight, although its own key was not touched.
  EXPECT_EQ(Left(5), "--.-/----");
  Press("FUEL PRED");
  // An entry of one part keeps the other: 150 leaves the 28.0 and /30 leaves the 270.
  Check({{"140/28", "L3", "140.0/28.0"},
         {"150", "L3", "140.0/28.0"},
         {"20/30", "L3", "140.0/28.0", "NOT ALLOWED"},  // less than its fuel
         {"-56", "R4", "-56o/36090"},
         {"99999", "R4", "-56o/36090", "NOT ALLOWED"},
         {"CLR", "R4", "---o/36090"},
         {"-56", "R4", "-56o/36090"},
         {"", "R4", "---o/36090"},
         {"270/45", "R5", "270/ 45"},
         {"/30", "R5", "270/ 30"},
         {"90/99999", "R5", "270/ 30", "NOT ALLOWED"},
         {"360/45", "R5", "360/ 45"},
         {"0", "R5", "360/ 45"},
         {"CLR", "R5", "---o/---"}});
}

TEST_F(Fuel, NothingOfTheLastFlightIsShown) {
  OpenInitB();
  Enter("112", "R1"), Enter("15", "R2"), Pass(4);
  FlushRoute();
  Pass(2);
  EXPECT_EQ(Left(2) + Left(6), "--.-/----");
  FlushAllData();
  Pass(2);
  // The first nine characters are the empty trip, the rest the two empty weights.
  EXPECT_EQ(Left(2) + Right(4), "--.-/-------.-/---.-");
  Press("FUEL PRED");
  EXPECT_EQ(Readable(Left(1)) + Right(1) + Left(3), "####-.-/----");
}

// Keeps the helpers of Fuel but has no simulator behind the unit, so entries are shown and
// predictions stay blank.
class FuelWithoutSimulator : public Fuel {
  void Prepare() override { simulatorRuns = false; }
};

TEST_F(FuelWithoutSimulator, NothingIsPredicted) {
  Press("L1"), Pass(5);
  OpenInitB();
  Enter("112", "R1"), Enter("15", "R2"), Pass(5);
  EXPECT_EQ(Right(2), "15.0");
  EXPECT_EQ(Left(2), "");
  Press("FUEL PRED");
  EXPECT_EQ(Left(1) + Right(1), "LOWW");
}

TEST_F(Fuel, TheSecondaryPlanLoadsNoTanksAndIsLeftByThePageKeys) {
  PlanFlight();
  const double before = InTanks();
  // Each key must drop both signs of the secondary plan, and the block of 5 entered there must not
  // reach the tanks.
  for (const char* key : {"PROG", "FUEL PRED", "RAD NAV", "DATA", "MCDU MENU"}) {
    Press("SEC F-PLN"), Press("L1");
    Press("SEC F-PLN"), Press("L2");
    ASSERT_TRUE(plan.SecondaryShown);
    ShowPage("INITB"), Enter("5", "R2");
    Press(key), Pass(1);
    EXPECT_FALSE(plan.SecondaryShown || side.ShowSecondary) << key;
  }
  EXPECT_EQ(InTanks(), before);
}

TEST_F(Fuel, EachPlanHasItsRouteReserve) {
  PlanFlight();
  ShowPage("INITB");
  Check({{"/5", "L3", "1.7/5.0"}});
  Press("SEC F-PLN"), Press("L1"), ShowPage("INITB");
  Check({{"CLR", "L3", "--.-/--.-"}});
  // Returns to the active plan, whose reserve must have outlived the deletion in the secondary
  // one.
  Press("F-PLN"), ShowPage("INITB");
  EXPECT_EQ(Left(3), "1.7/5.0");
}

TEST_F(Fuel, TanksAreFilledInOrderAndTheCentreTankIsBurntFirst) {
  // Gives the aircraft auxiliary tanks, 500 gallons on each side.
  server->Put<int32_t>(offset::kLeftAuxCapacity, 500);
  // The simulator gives the weight of a gallon in 256ths of a pound; LoadTanks takes pounds, so
  // the loads are multiplied by it.
  const double gallon = Word(offset::kFuelWeight) / 256.0;
  const struct {
    double gallons, mains, centre, auxiliaries;
  } loads[] = {{99999, 100, 100, 100}, {7250, 100, 100, 25}, {2500, 50, 0, 0}, {6000, 100, 50, 0}};
  for (const auto& load : loads) {
    // Fuel in a tip tank must be gone after each load, or it would add to the amount asked for.
    server->Put<int32_t>(offset::kLeftTipLevel, 1000);
    LoadTanks(load.gallons * gallon);
    Pass(1);
    EXPECT_NEAR(Percent(offset::kRightMainLevel), load.mains, 0.01) << load.gallons;
    EXPECT_NEAR(Percent(offset::kCentreLevel), load.centre, 0.01) << load.gallons;
    EXPECT_NEAR(Percent(offset::kRightAuxLevel), load.auxiliaries, 0.01) << load.gallons;
    EXPECT_EQ(Percent(offset::kLeftTipLevel), 0);
  }
  server->Put<int16_t>(0x088C, 16000);
  standIn->Pass(60);
  EXPECT_LT(Percent(offset::kCentreLevel), 49.9);
  EXPECT_EQ(Percent(offset::kLeftMainLevel), 100);
}

TEST_F(Fuel, WhatThePilotDoesWhileTheTanksAreLoadedStays) {
  OpenInitB();
  // Fires once, a second after it is started, while R2 is still busy loading the tanks.
  platform::Timer meanwhile([&] { meanwhile.Enable(false), Press("PROG"), Type("37"); });
  Type("15");
  meanwhile.Interval(1000), meanwhile.Enable(true);
  Press("R2");
  // When the key has finished, it must neither bring INIT B back nor wipe the 37.
  EXPECT_EQ(side.CurrentPage + Scratchpad(), "PROG37");
}

}  // namespace
