// A plan that comes to its fixes again and again, as in training: each key acts on the one that it stands beside.
#include <functional>
#include <string>
#include <vector>

#include "mcdu/common/unit.h"
#include "mcdu/editing/holds.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/state/side.h"
#include "tests/plan/plan_in_flight.h"

namespace {

// Presses keys beside a fix that the plan holds several times and checks that they act on that row
// and not on a namesake. WUR, DKB and CHA come three times each, and the usual target is row 5,
// the second DKB, because a search from either end would find another one. ShowRow brings a row
// beside the third keys, and Marked, SelectedLeg or the plan from ActiveLeg on tells which row was
// hit. The cycles stand still, so the tests set ActiveLeg and the flown hold themselves.
class RepeatedFixes : public PlanInFlight {
 protected:
  void SetUp() override {
    Unit::SetUp();
    // Fly takes the fixes from last to first. In the plan they count from row 1, so DKB has the
    // rows 2, 5 and 8.
    Fly("EDDF/LSZH", {"TRA", "CHA", "DKB", "WUR", "CHA", "DKB", "WUR", "CHA", "DKB", "WUR"});
    ASSERT_EQ(Plan(), "WUR DKB CHA WUR DKB CHA WUR DKB CHA TRA --- LSZH ");
  }

  // The row of the plan stands on the third line.
  void ShowRow(int row) {
    // At scroll 0 the third line shows the row behind the active leg. Row 5 therefore needs 3 when
    // leg 1 is active and 2 when leg 2 is.
    side.LegsScroll = static_cast<int16_t>(row - SetData.ActiveLeg - 1);
    ShowPage("LEGS");
    ASSERT_EQ(Left(3), plan.FlightLegs[row].Ident.Str()) << Screen();
  }

  // Each fix with what has been entered beside it.
  static std::string Marked() {
    std::string text;
    for (const LegRec& leg : plan.FlightLegs) {
      if (leg.Ident == "TRA") break;
      text += leg.Ident.Str() + (leg.Code & kLegOverfly ? "y" : "") + (leg.AltCstr < 0 ? "/" : "") + " ";
    }
    return text;
  }
};

TEST_F(RepeatedFixes, AKeyOfLegsActsOnItsOwnRow) {
  const struct {
    const char* state;
    // Takes the key presses as a function, so that a state can set itself up first or, like
    // ForSecondSide, run them within its own call.
    std::function<void(const std::function<void()>&)> in;
  } states[] = {{"on the ground",
                 [](const auto& keys) {
                   aircraft.OnGround = true;
                   keys();
                 }},
                {"in flight",
                 [](const auto& keys) {
                   SetData.ActiveLeg = 2;
                   keys();
                 }},
                {"on the second side", ForSecondSide},
                {"on the secondary plan", [](const auto& keys) {
                   plan.SecLegs = plan.FlightLegs;
                   plan.SecSetData = SetData;
                   side.ShowSecondary = true;
                   SetSecondary();
                   keys();
                 }}};
  const struct {
    const char *entry, *key, *plan;
  } cases[] = {{"CLR", "L3", "WUR DKB CHA WUR CHA WUR DKB CHA "},
               {"ERL", "L3", "WUR DKB CHA WUR ERL DKB CHA WUR DKB CHA "},
               {"OVFY", "L3", "WUR DKB CHA WUR DKBy CHA WUR DKB CHA "},
               {"/FL120", "R3", "WUR DKB CHA WUR DKB/ CHA WUR DKB CHA "},
               {"/FL120", "L3", "WUR DKB CHA WUR DKB/ CHA WUR DKB CHA "}};
  for (const auto& state : states) {
    state.in([&] {
      // Copied inside the state, so that the plan put back after a case is the one this state
      // works on.
      const List<LegRec> before = plan.FlightLegs;
      for (const auto& c : cases) {
        ShowRow(5);
        side.ScratchText = c.entry;
        Press(c.key);
        EXPECT_EQ(Marked(), c.plan) << state.state << " " << c.entry;
        exec(Exec::confirm);
        plan.FlightLegs = before;
      }
      for (const char* key : {"L3", "R3"}) {
        ShowRow(5);
        Press(key);
        EXPECT_EQ(SetData.SelectedLeg, 5) << state.state << " " << side.CurrentPage;
      }
    });
  }
}

TEST_F(RepeatedFixes, TheFixPassedLastIsTheNearestBehindTheAircraft) {
  SetData.ActiveLeg = 6;
  // FromLeg holds the leg but not its row. The key must find the row again: 5, right behind the
  // active leg, and not 2.
  flight.FromLeg = plan.FlightLegs[5];
  for (const char* key : {"L1", "R1"}) {
    Press("F-PLN");
    ASSERT_EQ(Left(1), "DKB") << Screen();
    Press(key);
    EXPECT_EQ(SetData.SelectedLeg, 5) << side.CurrentPage;
  }
}

TEST_F(RepeatedFixes, ADirectToOnLegsLeadsToItsOwnRow) {
  side.DirToMode = true;
  ShowRow(5);
  Press("L3");
  EXPECT_EQ(SetData.ActiveLeg, 5);
}

// The second DKB on the list of DIR TO, and what the other keys then make of it.
TEST_F(RepeatedFixes, DirToLeadsToTheRowWhoseKeyWasPressed) {
  const std::string behind = "CHA WUR DKB CHA TRA --- LSZH ";
  const struct {
    std::vector<std::string> keys;
    std::string ahead;
  } cases[] = {{{}, "DKB " + behind},
               {{"R4"}, "DKB " + behind},
               {{"R5"}, "DKB " + behind},
               {{"R3"}, "WUR DKB " + behind},
               {{"R3", "R4"}, "DKB " + behind},
               {{"L5"}, "WUR DKB CHA TRA --- LSZH "},
               {{"L5", "L2"}, "WUR DKB " + behind},
               {{"L6"}, "WUR DKB CHA WUR DKB " + behind}};
  aircraft.AcLon = 8;  // WUR lies on the way
  for (const auto& c : cases) {
    Press("DIR");
    side.LegsScroll = 3;
    ShowPage("DIRTO");
    ASSERT_EQ(Left(2) + Left(3) + Left(4), "{WUR{DKB{CHA") << Screen();
    Press("L3");
    EXPECT_EQ(Left(2) + Left(3) + Left(4), "{WUR DKB{CHA") << Screen();
    EXPECT_EQ(Right(3), "ABEAM PTS}");
    for (const std::string& key : c.keys) Press(key);
    EXPECT_EQ(Plan(SetData.ActiveLeg), c.ahead) << testing::PrintToString(c.keys);
    Press("L6");
    ASSERT_EQ(Plan(), "WUR DKB CHA WUR DKB " + behind);
  }
  // A typed ident names no row, so it means the first DKB ahead, in row 2.
  Press("DIR"), Enter("DKB", "L1");
  EXPECT_EQ(Plan(SetData.ActiveLeg), "DKB CHA WUR DKB " + behind) << "typed, it is the next one";
}

TEST_F(RepeatedFixes, DirToLeadsFromAHoldBackToItsOwnFix) {
  SetData.SelectedLeg = 1;
  InsertHold();
  // The hold at WUR is row 2 and is being flown. L2 must lead back to row 1, the fix itself, with
  // the hold still behind it. ABEAM PTS has no brace here, unlike after the choice of a fix
  // further on.
  SetData.ActiveLeg = 2;
  flight.HoldData.Active = true;
  Press("DIR"), Press("L2");
  EXPECT_THAT(Plan(SetData.ActiveLeg), testing::StartsWith("WUR WUR --- DKB CHA WUR")) << Screen();
  EXPECT_EQ(Left(2) + Left(3) + Right(3), " WUR{DKBABEAM PTS");
}

TEST_F(RepeatedFixes, TheSecondaryPlanGoesOnInTheSameCircuit) {
  aircraft.OnGround = true;
  Press("SEC F-PLN"), Press("L1"), Press("F-PLN");
  aircraft.OnGround = false;
  // The secondary plan was copied with leg 1 active. Activated now, it must go on at row 5 and not
  // at the first DKB.
  SetData.ActiveLeg = 5;
  Press("SEC F-PLN"), Press("L4");
  EXPECT_EQ(Plan(SetData.ActiveLeg), "DKB CHA WUR DKB CHA TRA --- LSZH ");
}

TEST_F(RepeatedFixes, AirwaysGoOnFromWhereTheRowBeforeHasEnded) {
  // SULUS becomes row 1. The first airway ends at a DKB that it brings in itself, and UM867 must
  // start from that one. The DKBs of the circuit come later, behind OTT.
  InsertFixes({"SULUS"});
  ShowRow(2);
  Press("L2"), Press("R5");
  Enter("UZ669", "L1"), Enter("DKB", "R1"), ShowPage("AIRWAY"), Enter("UM867", "L2"), Enter("OTT", "R2"), Press("R6");
  EXPECT_THAT(Plan(), testing::StartsWith("SULUS WUR OSPUL DKB WLD OTT WUR DKB CHA")) << Screen();
}

}  // namespace
