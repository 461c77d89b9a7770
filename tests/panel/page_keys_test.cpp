// The keys that choose a page, turn within one, and confirm.
#include "mcdu/panel/page_keys.h"

#include <gtest/gtest.h>

#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/keys/modification.h"
#include "mcdu/panel/face/lamps.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

namespace {

// Presses page, paging, slew and EXEC keys, or calls their handlers directly, and compares the
// page, the scratchpad and the counters in the shared state. SetLegs replaces the flight plan by
// hand and Plan reads it back, so edits, erasures and confirmations can be compared as one line of
// text. The data cycle is stopped in SetUp; the values a test gives the aircraft would otherwise
// be open to change by it. Each test therefore sets the conditions its keys depend on, such as
// ground or flight.
class PageKeys : public Unit {
 protected:
  void SetUp() override {
    Unit::SetUp();
    StopDataCycle();  // the tests say how the aircraft is
  }

  // Legs count from 1. Each lies one degree of longitude east of the one before, so no two share a
  // position.
  static void SetLegs(const std::vector<std::string>& idents) {
    plan.FlightLegs.Clear();
    for (const std::string& ident : idents) {
      LegRec leg;
      leg.Ident = ident;
      leg.Lat = 50;
      leg.Lon = 8 + plan.FlightLegs.Last();
      plan.FlightLegs.Add(leg);
    }
    SetData.ActiveLeg = 1;
  }

  // Shows the plan as it is being edited, unconfirmed changes included. A blank follows every
  // ident, so expected texts end with one.
  static std::string Plan() {
    std::string idents;
    for (const LegRec& leg : plan.FlightLegs) idents += leg.Ident.Str() + " ";
    return idents;
  }
};

TEST_F(PageKeys, ShowTheirPageOrRefuse) {
  struct Case {
    const char* before;
    const char* key;
    bool onGround;
    const char* after;
    const char* scratchpad;  // "25" before
  };
  for (const Case& c : std::initializer_list<Case>{
           {"DATA", "INIT", true, "INIT", "25"},
           {"INIT", "INIT", true, "PRESET", "25"},
           {"PRESET", "INIT", true, "INIT", "25"},
           {"DATA", "INIT", false, "DATA", "NOT ALLOWED"},
           {"DATA", "DIR", true, "DATA", "NOT ALLOWED"},
           {"DATA", "DIR", false, "DIRTO", "25"},
           {"INIT", "DATA", true, "DATA", "25"},
           {"DATA", "RAD NAV", true, "FREQ", "25"},
           {"DATA", "ATC COMM", true, "DLINK", "25"},
           {"DATA", "FUEL PRED", true, "PRED", ""},
           {"DATA", "SEC F-PLN", true, "SINDEX", "25"},
           {"DATA", "PROG", true, "PROG", "25"},
           {"DATA", "F-PLN", true, "LEGS", "25"},
           {"LEGS", "NEXT PAGE", true, "LEGS", "NOT ALLOWED"},
           {"FREQ", "NEXT PAGE", true, "FREQ", "NOT ALLOWED"},
           {"DATA", "NEXT PAGE", true, "DATA2", "25"},
           {"DATA2", "NEXT PAGE", true, "DATA", "25"},
           {"PRINTF2", "NEXT PAGE", true, "PRINTF", "25"},
           {"AOCF", "NEXT PAGE", true, "AOCF2", "25"},
       }) {
    settings.InitBAlways = false;
    aircraft.OnGround = c.onGround;
    // Each row opens its own starting page, so the rows do not depend on one another.
    ShowPage(c.before);
    side.ScratchText = "25";
    Press(c.key);
    EXPECT_EQ(side.CurrentPage, c.after) << c.before << " " << c.key;
    EXPECT_EQ(Scratchpad(), c.scratchpad) << c.before << " " << c.key;
  }
}

TEST_F(PageKeys, InitBOpensWithStoppedEngines) {
  settings.InitBAlways = false;
  // A single value of 40 is enough to keep INIT B shut; with 39 the engines count as stopped.
  aircraft.EngineValues = {0, 39, 0, 40};
  ShowPage("INIT");
  Press("NEXT PAGE");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  aircraft.EngineValues[3] = 39;
  Press("NEXT PAGE");
  EXPECT_EQ(side.CurrentPage, "INITB");
}

TEST_F(PageKeys, PerfOpensAtThePhaseOfTheFlight) {
  flight.FlightPhase = 2;
  // In this phase the radar altitude decides: 299 still opens page 1, and 300 already opens page
  // 3.
  aircraft.AcRadarAlt = 299;
  Press("PERF");
  EXPECT_EQ(side.PerfPage, 1);
  aircraft.AcRadarAlt = 300;
  Press("PERF");
  EXPECT_EQ(side.PerfPage, 3);
}

TEST_F(PageKeys, TurnThePagesOfTheirList) {
  // A member pointer and a handler let one loop test lists that keep their page numbers in
  // different fields of Side.
  struct Case {
    const char* page;
    int16_t Side::*number;
    int16_t before;
    void (*key)();
    int16_t after;
  };
  // Twenty-five entries fill three pages of AIRWAYS, which turns from 3 to 1 and from 1 to 3.
  routes.AwyEntries.Resize(25);
  routes.AwyEntries[25].Text = "LAST";  // the page drops the entries behind the last one with a text
  plan.RouteExtra.Resize(12);
  routes.CoRouteList.Resize(10);
  // The lists differ at their ends. AIRWAYS wraps both ways; ROUTE wraps forward from 4 to 1 but
  // stays at 1 when turned back, and treats 0 like its first page, going on to 2. CORTES stops at
  // 0, and LPRESET goes from 3 to 0 in one press.
  for (const Case& c : std::initializer_list<Case>{{"AIRWAYS", &Side::AwyPage, 2, keyNEXT_Click, 3},
                                                   {"AIRWAYS", &Side::AwyPage, 3, keyNEXT_Click, 1},
                                                   {"AIRWAYS", &Side::AwyPage, 1, keyPREV_Click, 3},
                                                   {"ROUTE", &Side::RoutePage, 0, keyNEXT_Click, 2},
                                                   {"ROUTE", &Side::RoutePage, 4, keyNEXT_Click, 1},
                                                   {"ROUTE", &Side::RoutePage, 1, keyPREV_Click, 1},
                                                   {"CORTES", &Side::CoRoutePage, 0, keyPREV_Click, 0},
                                                   {"LPRESET", &Side::PresetPage, 3, keyPREV_Click, 0}}) {
    side.CurrentPage = c.page;
    side.*c.number = c.before;
    c.key();
    EXPECT_EQ(side.*c.number, c.after) << c.page << " from " << c.before;
  }
}

TEST_F(PageKeys, SlewInTheDirectionThatThePilotHasSet) {
  SetLegs({"AAAAA", "BBBBB", "CCCCC", "DDDDD", "EEEEE", "FFFFF", "GGGGG"});
  Press("F-PLN");
  // Returns how far the key moved the position, not where it ended. The position is taken by
  // reference because the handler changes the field itself.
  const auto slew = [](const char* page, bool swapped, int16_t& position, void (*key)()) {
    side.CurrentPage = page;
    settings.KeyDirAlt = swapped;
    const int16_t before = position;
    key();
    return position - before;
  };
  // Each step back follows a step forward, so there is room for it.
  EXPECT_EQ(slew("LEGS", false, side.LegsScroll, keyMOVEUP_Click), 1);
  EXPECT_EQ(slew("LEGS", false, side.LegsScroll, keyMOVEDOWN_Click), -1);
  EXPECT_EQ(slew("LEGS", true, side.LegsScroll, KeyEx2_Click), 1);
  EXPECT_EQ(slew("LEGS", true, side.LegsScroll, keyMOVEUP_Click), -1);
  screen.TvrkSettings[3] = 1, ShowPage("LEGS");  // the display product follows this side
  for (const bool swapped : {false, true}) {
    // From 2 the step can go either way, to 3 or to 1.
    side.PlanViewStep = 2;
    EXPECT_EQ(slew("LEGS", swapped, side.PlanViewStep, keyMOVEUP_Click), swapped ? -1 : 1) << "as the page goes";
    // Twenty presses are more than the seven legs, so the step meets the end of the plan in both
    // directions and must still name a leg that exists.
    for (int i = 0; i < 20; ++i) {
      keyMOVEUP_Click();
      EXPECT_TRUE(plan.FlightLegs.Has(side.PlanViewStep));
    }
  }
  EXPECT_EQ(slew("SID", true, side.ProcScroll, keyMOVEUP_Click), 0) << "already at the top";
  EXPECT_EQ(slew("DATA", false, side.LegsScroll, keyMOVEUP_Click), 0);

  side.CurrentPage = "LEGS";
  side.LegsScroll = 0;
  Press("AIRPORT");
  // The last five lines come into view: seven legs without pseudo-legs would give 7 - 5 = 2. The
  // second press goes back to the top.
  EXPECT_EQ(side.LegsScroll, plan.FlightLegs.Last() + predictions.PublishedPseudoLegs.Last() - 5);
  Press("AIRPORT");
  EXPECT_EQ(side.LegsScroll, 0);
}

TEST_F(PageKeys, PrevDoesNotEmptyThePlanNearItsEnd) {
  SetLegs({"AAAAA", "BBBBB", "CCCCC"});
  // The active leg is the last one, so nothing follows it that could fill the page.
  SetData.ActiveLeg = 3;
  Press("F-PLN");
  for (int i = 0; i < 4; ++i) {
    keyPREV_Click();
    EXPECT_EQ(Left(2), "CCCCC") << Screen();
  }
}

TEST_F(PageKeys, ExecConfirmsWhatIsPending) {
  SetLegs({"AAAAA", "BBBBB"});
  Press("F-PLN");
  // Set to 0 so that the request seen below can only come from EXEC, which asks for a
  // recalculation even with nothing pending.
  predictions.RecalcRequest = 0;
  side.ScratchText = "25";
  Press("EXEC");
  EXPECT_EQ(predictions.RecalcRequest, 5);
  EXPECT_EQ(Scratchpad(), "25") << "nothing was pending";

  exec(Exec::begin);
  EXPECT_TRUE(LampLit(Lamp::imgEXEC));
  // Reset so that the confirmation itself has to make the predictions due.
  predictions.PredictionsDue = false;
  Press("EXEC");
  EXPECT_FALSE(LampLit(Lamp::imgEXEC));
  EXPECT_FALSE(ifexec());
  EXPECT_TRUE(predictions.PredictionsDue);
  EXPECT_EQ(Scratchpad(), "");
}

TEST_F(PageKeys, EraseReturnsToThePlanBeforeTheFirstEdit) {
  SetLegs({"AAAAA", "BBBBB"});
  plan.RouteExtra.Resize(1);
  // The modification begins before the plan changes, since erasing returns to the state at that
  // moment. Legs and RouteExtra grow together, so that erasing must restore both.
  const auto edit = [](const char* ident) {
    exec(Exec::begin);
    LegRec leg;
    leg.Ident = ident;
    plan.FlightLegs.Add(leg);
    plan.RouteExtra.Resize(plan.RouteExtra.Last() + 1);
  };
  edit("CCCCC");
  // The second edit begins while the first is pending and must not renew the copy, or erasing
  // would keep CCCCC.
  edit("DDDDD");
  exec(Exec::erase);
  EXPECT_EQ(Plan(), "AAAAA BBBBB ");
  EXPECT_EQ(plan.RouteExtra.Last(), 1);
  EXPECT_FALSE(LampLit(Lamp::imgEXEC));

  edit("CCCCC");
  // Confirming makes CCCCC part of the plan, so the next erasure goes back only as far as this.
  exec(Exec::confirm);
  edit("DDDDD");
  exec(Exec::erase);
  EXPECT_EQ(Plan(), "AAAAA BBBBB CCCCC ");

  // No copy belongs to the secondary plan: it keeps its edits, and no older plan comes in its place.
  Press("SEC F-PLN"), Press("L1");
  edit("SECND");
  exec(Exec::erase);
  EXPECT_EQ(Plan(), "AAAAA BBBBB CCCCC SECND ");
}

TEST_F(PageKeys, FplnGivesUpAPendingDirectTo) {
  SetLegs({"AAAAA", "BBBBB", "CCCCC"});
  // DIR is refused on the ground.
  aircraft.OnGround = false;
  Press("DIR");
  ModifyByDirectTo();
  SetData.ActiveLeg = 3;
  // Read before the removal, which moves CCCCC from 3 to 2.
  plan.DirToLeg = plan.FlightLegs[3];
  plan.FlightLegs.Remove(1);
  Press("F-PLN");
  EXPECT_EQ(side.CurrentPage, "LEGS");
  EXPECT_FALSE(LampLit(Lamp::imgEXEC));
  EXPECT_EQ(Plan(), "AAAAA BBBBB CCCCC ");
  EXPECT_EQ(SetData.ActiveLeg, 1) << "the aircraft flies to the waypoint of before";
}

TEST_F(PageKeys, AFlashLeavesTheScreenAsItWas) {
  Press("DATA");
  std::string duringFlash;
  // ShowError lets time pass while the error stands, so the timer can look at the screen in the
  // middle of it. Only the first look is kept.
  platform::Timer look([&] {
    if (duringFlash.empty()) duringFlash = Screen();
  });
  look.Interval(500);
  look.Enable(true);
  ShowError("INVALID ENTRY");
  look.Enable(false);
  EXPECT_THAT(duringFlash, testing::StartsWith("[]"));
  EXPECT_THAT(duringFlash, testing::HasSubstr("INVALID ENTRY"));
  EXPECT_EQ(Title(), "DATA INDEX");
}

}  // namespace
