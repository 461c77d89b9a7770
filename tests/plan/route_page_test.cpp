// ROUTE: a flight is typed as airways and fixes, on a page that has keys but no text.
#include "mcdu/common/unit.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "tests/rig.h"

namespace {

using testing::HasSubstr;
using testing::StartsWith;

// The rows of the route as "airway.fix ". A fix typed without an airway shows DIRECT, and the row
// still open for the next entry shows as a single dot.
std::string Rows() {
  std::string rows;
  for (const RouteExtraRec& row : plan.RouteExtra) rows += row.Via.Str() + "." + row.To.Str() + " ";
  return rows;
}

class RoutePage : public Unit {
 protected:
  void SetUp() override {
    Unit::SetUp();
    Press("INIT"), Enter("EDDF/LSZH", "R1"), Press("EXEC");
    ShowPage("ROUTE");
  }

  // R4 is the fix of row 1, and L5 takes the airway and the fix of row 2 in one entry. The two
  // seconds behind them let the legs follow from the rows.
  void ToNator() { Enter("ANEKI", "R4"), Enter("UY163.NATOR", "L5"), Pass(2); }
};

TEST_F(RoutePage, RowsBecomeLegs) {
  ToNator();
  EXPECT_EQ(Scratchpad(), "");
  // HERBI was not typed: it lies on UY163 between ANEKI and NATOR and comes from the airway, whose
  // name its leg carries. The third row is the first of the next page, hence L1 below.
  EXPECT_EQ(Plan(), "ANEKI HERBI NATOR LSZH ");
  EXPECT_EQ(Leg("HERBI").Name, "/awUY163");
  Press("NEXT PAGE"), Enter("DIRECT.TRA", "L1"), Pass(2);
  EXPECT_EQ(Plan(), "ANEKI HERBI NATOR TRA LSZH ");
  EXPECT_EQ(Rows(), "DIRECT.ANEKI UY163.NATOR DIRECT.TRA . ");
  Press("R1");
  EXPECT_EQ(side.ScratchText, "TRA");
}

TEST_F(RoutePage, ARowAddedInFlightLeavesTheFixesPassedBehind) {
  ToNator();
  Press("EXEC");
  PlaceAircraft(48.3, 8.3, 180, 20000), Pass(1);
  // Leg 3 is NATOR. The new row must add TRA behind it without sending the aircraft back to ANEKI
  // or HERBI.
  SetData.ActiveLeg = 3;
  ShowPage("ROUTE"), Press("NEXT PAGE"), Enter("DIRECT.TRA", "L1");
  EXPECT_EQ(Plan(SetData.ActiveLeg), "NATOR TRA LSZH ");
}

TEST_F(RoutePage, WhatDoesNotJoinGivesNoLeg) {
  const struct {
    // An airway that does not pass ANEKI is not kept at all. UY163 does pass it, so the airway
    // stays and only its end is refused, also when that end is ANEKI itself. The last case has an
    // answer of its own in place of the default.
    const char *entry, *key, *rows, *answer = "AWY/WPT INVALID";
  } cases[] = {
      {"UZ669", "L5", "DIRECT.ANEKI . "},
      {"UY163.SULUS", "R5", "DIRECT.ANEKI UY163. "},
      {"UY163.ANEKI", "L5", "DIRECT.ANEKI UY163. "},
      {"DF401", "R5", "DIRECT.ANEKI . "},
      {"XXXXX", "R5", "DIRECT.ANEKI . ", "NOT IN DATA BASE"},
  };
  for (const auto& c : cases) {
    // Typing ANEKI again drops the rows behind it, so a UY163 left by one case is gone before the
    // next.
    Enter("ANEKI", "R4"), Enter(c.entry, c.key);
    EXPECT_EQ(Rows(), c.rows) << c.entry;
    EXPECT_EQ(Plan(), "ANEKI LSZH ") << c.entry;
    EXPECT_THAT(side.ScratchText, HasSubstr(c.answer)) << c.entry;
  }
}

TEST_F(RoutePage, AFixOnAnAirwayAheadIsOfferedBothWays) {
  Enter("ANEKI", "R4"), Enter("NATOR", "R5");
  ASSERT_EQ(Title(), "AIRWAY SEGMENTS");
  EXPECT_EQ(Left(1) + " " + Left(2), "UY163.NATOR DIRECT.NATOR");
  EXPECT_FALSE(plan.AutoPickNearest);
  // L2 picks DIRECT.NATOR into the scratchpad and R5 enters it. The choice of the direct way shows
  // in the plan, which has no HERBI.
  Press("L2"), Press("R5"), Pass(2);
  EXPECT_EQ(Plan(), "ANEKI NATOR LSZH ");
}

TEST_F(RoutePage, EmptyKeysListWhereToGo) {
  Press("R4");
  EXPECT_EQ(Title(), "ENTRY POINTS");
  Press("L6"), Enter("ANEKI", "R4"), Press("L5");
  EXPECT_EQ(Title(), "AIRWAY SEGMENTS");
}

TEST_F(RoutePage, ClrTakesARowAndTheLaterOnesAndEraseBringsThemBack) {
  ToNator(), Press("EXEC");
  for (const char* key : {"L5", "R5"}) {
    ShowPage("ROUTE"), Press("CLR"), Press(key);
    // Both halves of the row clear it whole: HERBI, which only the airway had brought, goes with
    // NATOR. The erase has to restore the legs and the rows alike.
    EXPECT_EQ(Plan(), "ANEKI LSZH ") << key;
    exec(Exec::erase);
    EXPECT_EQ(Plan() + Rows(), "ANEKI HERBI NATOR LSZH DIRECT.ANEKI UY163.NATOR . ");
  }
}

TEST_F(RoutePage, ARowTakesTheFixThatThePlanHasAlready) {
  // WUR is in the plan before the row names it. The row must take that leg and not add a second
  // one.
  InsertFixes({"WUR"});
  ShowPage("ROUTE"), Enter("WUR", "R4"), Enter("DIRECT.DKB", "L5"), Pass(2);
  EXPECT_EQ(Plan(), "WUR DKB LSZH ");
}

TEST_F(RoutePage, ClrLeavesAnEarlierRowToTheSameFix) {
  // WUR stands in rows 1 and 3, and ERL is inserted on F-PLN, so no row knows it. Clearing row 3
  // may take only the later WUR. Clearing row 2 takes DKB and the later WUR, while the first WUR
  // and ERL stay.
  Enter("WUR", "R4"), Enter("DIRECT.DKB", "L5"), Press("NEXT PAGE"), Enter("DIRECT.WUR", "L1"), Press("EXEC");
  Press("F-PLN"), Enter("ERL", "L4"), Press("EXEC"), Pass(2);
  ASSERT_EQ(Plan(), "WUR DKB ERL WUR LSZH ");
  const struct {
    int16_t page;
    const char *key, *plan;
  } cases[] = {{2, "L1", "WUR DKB ERL LSZH "}, {1, "L5", "WUR ERL LSZH "}};
  for (const auto& c : cases) {
    side.RoutePage = c.page;
    ShowPage("ROUTE"), Press("CLR"), Press(c.key);
    EXPECT_EQ(Plan(), c.plan);
    exec(Exec::erase);
  }
  ASSERT_EQ(Rows(), "DIRECT.WUR DIRECT.DKB DIRECT.WUR . ");
  // Clearing the later WUR on LEGS also takes its row, which is the third and not the first one
  // with that name.
  ShowPage("LEGS"), Clear("L5");
  EXPECT_EQ(Plan() + Rows(), "WUR DKB ERL LSZH DIRECT.WUR DIRECT.DKB . ");
}

TEST_F(RoutePage, AnAirportBeginsTheRouteAnewUnlessItIsMistyped) {
  ToNator();
  Enter("XXXX", "R1");
  EXPECT_THAT(side.ScratchText, HasSubstr("NOT IN DATA BASE"));
  EXPECT_EQ(Plan(), "ANEKI HERBI NATOR LSZH ");
  Press("R2"), Enter("ED", "L1");
  EXPECT_EQ(side.ScratchText, "EDDF");
  side.ScratchText.clear();
  Enter("EDDM", "R1"), Pass(2);
  // A valid airport empties both the legs and the rows, while the mistyped ones above left them
  // alone.
  EXPECT_EQ(Plan() + Rows(), "EDDM ");
  Press("R6");
  EXPECT_THAT(side.ScratchText, HasSubstr("ROUTE NOT FOUND"));
}

TEST_F(RoutePage, InFlightWhatAnAirportKeyHasCopiedIsNotEnteredAgain) {
  ToNator(), Press("EXEC");
  PlaceAircraft(49.9, 8.5, 180, 8000), Pass(2);
  const struct {
    const char *entry, *key, *copied;
  } cases[] = {{"ED", "L1", "EDDF"}, {"LSZ", "R1", "LSZH"}, {"", "L1", "LSZH"}};
  for (const auto& c : cases) {
    ShowPage("PRED"), ShowPage("ROUTE");  // its first line stays, with the destination
    side.ScratchText.clear(), Enter(c.entry, c.key);
    EXPECT_EQ(side.ScratchText, c.copied);
    // The scratchpad now holds what the key itself has just copied. Pressing it again must not
    // count as a new airport, which would empty the route; the copied text simply disappears.
    Press(c.key);
    EXPECT_EQ(SetData.OrigIcao.Str() + " " + Plan() + side.ScratchText, "EDDF ANEKI HERBI NATOR LSZH ") << c.entry;
  }
}

TEST_F(RoutePage, ATextRouteIsChosenFirstAndReadByLoad) {
  platform::MakeFolder("routes");
  WriteFile("routes/EDDF-EDDM.sbp", "EDDF:EDDM:400\nVOR:DKB:49.14:10.24:0:24500:0\n");
  Enter("EDDFEDDM", "L2");
  EXPECT_EQ(SetData.DestIcao, "EDDM");
  // The name alone has set the destination; the fix in the file becomes a leg with R6.
  Press("R6"), Pass(2);
  EXPECT_EQ(Plan(), "DKB EDDM ");
  EXPECT_EQ(SetData.CruiseAlt, 24000);
}

TEST_F(RoutePage, WithoutAirwaysTheRouteIsSavedFromHere) {
  ToNator();
  navdata.AirwaysPresent = false;
  // The plan is emptied in between, so its return under EDDFLSZH shows that R5 had stored it, rows
  // included.
  Press("R5"), Press("CLR"), Press("L2");
  EXPECT_EQ(Plan(), "");
  ShowPage("ROUTE"), Enter("EDDFLSZH", "L2"), Pass(2);
  EXPECT_EQ(Plan(), "ANEKI HERBI NATOR LSZH ");
  EXPECT_THAT(Rows(), StartsWith("DIRECT.ANEKI UY163.NATOR"));
}

}  // namespace
