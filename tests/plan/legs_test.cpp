// The flight plan on LEGS, and the choice among equal idents.
#include "mcdu/flightplan/legs.h"

#include <random>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/entry.h"
#include "mcdu/editing/holds.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/plan/plan_in_flight.h"

namespace {

// Left() returns a gap row as this text, while Plan() writes the same gap as "---", so single rows
// are compared with this constant and whole plans with the short form.
const std::string kGap = "---F-PLN DISCONTINUITY";

// The whole session as a pilot has it, with the aircraft's own cycles running.
TEST_F(Unit, AFlightIsPlanned) {
  Press("INIT");
  Enter("EDDF/LSZH", "R1");
  Press("F-PLN");
  EXPECT_EQ(Left(1), "EDDF") << Screen();
  EXPECT_EQ(Left(2), kGap);
  EXPECT_EQ(Left(3), "LSZH");
  EXPECT_EQ(Left(4), "----- END OF F-PLN");
  EXPECT_EQ(Left(5), "----- NO ALTN F-PLN");

  for (const char* ident : {"TRA", "DKB", "WUR", "DELTA"}) Enter(ident, "L2");
  EXPECT_EQ(Title(), "DUPLICATE NAMES") << Screen();
  EXPECT_EQ(Left(1), "*DELTA");
  Press("L1");
  EXPECT_EQ(Plan(), "DELTA --- WUR DKB TRA --- LSZH ");
  EXPECT_EQ(Left(6), "{ERASE");
  EXPECT_EQ(SmallRight(6), "TMPY");
  Enter("CHA", "L2");
  Press("CLR");
  Press("L4");  // the way on from DELTA is right
  EXPECT_EQ(Plan(), "CHA DELTA WUR DKB TRA --- LSZH ") << Screen();

  Enter("250/12000", "R3");
  Press("EXEC");
  EXPECT_EQ(Left(6), "LSZH");
  EXPECT_EQ(Left(3), "DELTA") << Screen();
  EXPECT_EQ(Right(3), "*12000");
  EXPECT_EQ(Leg("DELTA").Speed, -250);
  // The running cycles work on the plan and its constraints too; both have to come through two
  // seconds of them unchanged.
  Pass(2);
  EXPECT_EQ(Plan(), "CHA DELTA WUR DKB TRA --- LSZH ");
  EXPECT_EQ(Right(3), "*12000") << Screen();

  // The aircraft is made airborne by hand, so the cycle that reads its state must no longer run.
  StopDataCycle();
  aircraft.OnGround = false;
  Press("DIR");
  EXPECT_EQ(Left(4), "{WUR") << Screen();
  Press("L4");
  // L4 only picks WUR; R6 confirms it. The legs before WUR then drop out and the plan starts from
  // T-P, the present position.
  Press("R6");
  EXPECT_EQ(Plan(), "WUR DKB TRA --- LSZH ");
  EXPECT_EQ(Left(1), "T-P") << Screen();
  EXPECT_EQ(Left(2), "WUR");
  EXPECT_EQ(Left(6), "LSZH") << "confirmed";
}

TEST_F(Unit, APlanOfAGapAloneHasItsDistanceAndTakesAFixBesideItsEnd) {
  Press("INIT"), Enter("EDDF/LSZH", "R1"), Press("EXEC"), Press("F-PLN"), Pass(2);
  EXPECT_EQ(ShownText(&ScreenFields::ti, 6), "155") << Screen();
  ASSERT_EQ(Left(4), "----- END OF F-PLN");
  // The line of the end has no leg of its own. The fix goes to the open end of the route, which is
  // before the gap and not behind LSZH.
  Enter("DKB", "L4");
  EXPECT_EQ(Plan(), "DKB --- LSZH ");
}

// The display product shows the surroundings of the waypoint at the top of the page.
TEST_F(Unit, TheTopWaypointOfLegsIsPublished) {
  // From kWaypoint on come eight characters of ident filled up with blanks, then doubles for
  // latitude at +8, longitude at +16 and a number at +24. Nothing is written there until a mode
  // appears at kFirstSideMode.
  constexpr uint32_t kWaypoint = 0x5860, kFirstSideMode = 0x5890;
  Press("INIT");
  Enter("EDDF/LSZH", "R1");
  Press("F-PLN");
  Pass(2);
  EXPECT_EQ(server->Get<double>(kWaypoint + 8), 0) << "it has not asked";
  server->Put(kFirstSideMode, 1.0);
  // The setting changes only the number at +24, 1 or 2; ident and position must be the same both
  // times.
  for (const bool inverted : {false, true}) {
    settings.InvertPlan = inverted;
    Pass(3);
    EXPECT_EQ(server->Get<char>(kWaypoint), 'E');
    EXPECT_EQ(server->Get<char>(kWaypoint + 7), ' ');
    EXPECT_EQ(server->Get<double>(kWaypoint + 8), SetData.OrigLat);
    EXPECT_EQ(server->Get<double>(kWaypoint + 16), SetData.OrigLon);
    EXPECT_EQ(server->Get<double>(kWaypoint + 24), inverted ? 2 : 1);
  }
}

class Legs : public PlanInFlight {
 protected:
  void SetUp() override {
    Unit::SetUp();
    Fly("EDDF/LSZH", {"TRA", "DKB", "WUR", "CHA"});
    Press("F-PLN");
    ASSERT_EQ(Plan(), "CHA WUR DKB TRA --- LSZH ");
    ASSERT_EQ(Left(2), "CHA") << Screen();
  }

  void Scroll(int rows) {
    side.LegsScroll = static_cast<int16_t>(rows);
    ShowPage("LEGS");
  }
};

// Makes up to eleven random edits on a temporary plan and erases them in one go; plan, flight data
// and confirmation state must then be as before the first edit. The fixed seed makes a failure
// repeatable with the same standard library.
TEST_F(Legs, EraseBringsBackPlanActiveLegAndSettings) {
  const std::vector<std::string> typed{"DELTA",    "FFM", "KRH",  "CLR",        "OVFY",   "250/",
                                       "/FL120",   "CLR", "TAU",  "FFM/090/20", "QQQQQ",  "SPESA/5000",
                                       "N50/E008", "CLR", "LSZH", "210/FL80",   "(3000)", "DKB"};
  std::mt19937 random(7);
  // Both bounds of the distribution are inclusive, so any(12) gives 0 to 11. The count must not be
  // 0, as count - 1 would wrap round to the largest size_t.
  const auto any = [&](size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(random); };
  for (int round = 0; round < 20; ++round) {
    const std::string before = Flight(), planned = Plan();
    Enter("ERL", "L2");
    for (size_t edit = any(12); edit > 0; --edit) {
      // An edit may have left another page open, such as that of the namesakes. The scroll is left
      // alone there, so that the next random key acts on that page.
      if (side.CurrentPage == "LEGS") Scroll(static_cast<int>(any(8)));
      side.ScratchText = typed[any(typed.size())];
      Press((any(4) == 0 ? "R" : "L") + std::to_string(1 + any(5)));
      if (any(3) == 0) UpdateGuidance();
    }
    side.ScratchText.clear();
    Scroll(0);
    ASSERT_EQ(Left(6), "{ERASE") << Screen();
    Press("L6");
    ASSERT_EQ(Plan(), planned) << round;
    ASSERT_EQ(Flight(), before) << round;
    ASSERT_FALSE(ifexec());
  }
}

// The first entry and its EXEC leave an old copy of the primary plan behind. L6 on the secondary
// plan must not bring that copy back: KRH would be lost, and ERL with it.
TEST_F(Legs, EraseLeavesTheSecondaryPlan) {
  Enter("ERL", "L2");  // leaves a copy of the primary plan
  Press("EXEC");
  plan.SecLegs = plan.FlightLegs;
  plan.SecSetData = SetData;
  side.ShowSecondary = true;
  SetSecondary();
  Scroll(0);
  Enter("KRH", "L2");
  Press("L6");
  EXPECT_FALSE(ifexec());
  EXPECT_EQ(Plan(), "KRH ERL CHA WUR DKB TRA --- LSZH ");
}

// CHA stands in the plan three times, once behind the aircraft and twice ahead. Deleting by ident
// would take the wrong one, so the leg has to be found from the line. With leg 2 active, line n
// shows leg n.
TEST_F(Legs, DeletesWhatTheLineShows) {
  SetData.ActiveLeg = 2;  // CHA is behind
  plan.FlightLegs[2].Name = "*ISAB";
  SetData.SelectedLeg = 3;
  WptInput("CHA", EnteredBy::program);
  SetData.SelectedLeg = 5;
  WptInput("CHA", EnteredBy::program);
  ASSERT_EQ(Plan(), "CHA WUR CHA DKB CHA TRA --- LSZH ") << "one flown and two ahead";
  Scroll(0);
  EXPECT_EQ(Left(2), "ABWUR") << Screen();
  Enter("CLR", "L3");
  EXPECT_EQ(Plan(), "CHA WUR DKB CHA TRA --- LSZH ");
  Press("CLR");
  Press("L2");
  EXPECT_EQ(Plan(), "CHA DKB CHA TRA --- LSZH ");
  Scroll(2);
  EXPECT_EQ(Left(3), kGap) << Screen();
  Press("CLR");
  Press("L3");
  EXPECT_EQ(Plan(), "CHA DKB CHA TRA LSZH ");
  EXPECT_EQ(Scratchpad(), "");
  EXPECT_EQ(plan.FlightLegs[SetData.ActiveLeg].Ident, "DKB");
  EXPECT_FALSE(ifexec()) << "a deletion needs no confirmation";

  Press("CLR");
  Press("L3");  // LSZH, which the plan ends with
  EXPECT_EQ(Plan(), "CHA DKB CHA TRA LSZH ");
  Scroll(0);
  Scroll(4);
  Press("CLR");
  Press("L2");  // END OF F-PLN
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
}

// Without the gap the route has no open end, so an entry on the line of the end has nowhere to go.
// The overfly mark is refused there as well, and no leg may have received it by mistake.
TEST_F(Legs, AnEntryBesideNoLegIsNotAllowed) {
  RemoveLeg(5);  // the gap would take it
  Scroll(3);
  ASSERT_EQ(Left(4), "----- END OF F-PLN") << Screen();
  Enter("FFM", "L4");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  EXPECT_EQ(Plan(), "CHA WUR DKB TRA LSZH ");
  EXPECT_FALSE(ifexec());
  side.ScratchText = "OVFY";
  Press("L4");
  for (const LegRec& leg : plan.FlightLegs) EXPECT_FALSE(leg.Code & kLegOverfly) << leg.Ident.Str();
}

TEST_F(Legs, AnEntryBesideTheEndGoesToTheOpenEndOfTheRouteAndNotBehindAHold) {
  SetData.SelectedLeg = 3;
  InsertHold();
  ASSERT_EQ(Plan(), "CHA WUR DKB DKB --- TRA --- LSZH ");
  Scroll(9);
  ASSERT_EQ(Left(2), "----- END OF F-PLN") << Screen();
  Enter("FFM", "L2");
  EXPECT_EQ(Plan(), "CHA WUR DKB DKB --- TRA FFM --- LSZH ");
}

TEST_F(Legs, MarksOverflownWaypoints) {
  const std::string before = Flight();
  // The same entry switches the mark on and off again: the first OVFY gives WURy, the second WUR.
  for (const char* shown : {"WURy", "WUR"}) {
    side.ScratchText = "OVFY";
    Press("L3");
    EXPECT_EQ(Scratchpad(), "");
    ShowPage("LEGS");
    EXPECT_EQ(Left(3), shown);
  }
  EXPECT_FALSE(Leg("WUR").Code & kLegOverfly);
}

TEST_F(Legs, RightKeysSetConstraints) {
  struct Case {
    const char* entry;
    int speed;
    float altitude;
    const char* answer = "";
  };
  // The cases run in order on the same leg, and each builds on what the last one left. "/5000"
  // keeps the speed of 250 and "210" keeps the altitude of 5000, while a refused entry changes
  // neither. Values typed by the pilot are stored negated, a Mach number in thousandths: .78
  // becomes -780, and 120 as an altitude becomes -12000.
  for (const Case& c : std::initializer_list<Case>{{"250/120", -250, -12000},
                                                   {"/5000", -250, -5000},
                                                   {"210", -210, -5000},
                                                   {"250/410", -250, -41000},
                                                   {".78/FL90", -780, -9000},
                                                   {"400/FL70", -780, -9000, "NOT ALLOWED"},
                                                   {"28/FL230", -780, -9000, "NOT ALLOWED"},
                                                   {".39", -780, -9000, "NOT ALLOWED"},
                                                   {"-20/-30", -780, -9000, "NOT ALLOWED"},
                                                   {"CLR", 0, 0}}) {
    side.ScratchText = c.entry;
    Press("R3");
    EXPECT_EQ(Leg("WUR").Speed, c.speed) << c.entry;
    EXPECT_EQ(Leg("WUR").AltCstr, c.altitude) << c.entry;
    EXPECT_EQ(Scratchpad(), c.answer) << c.entry;
  }
  EXPECT_FALSE(ifexec());
  // With the scratchpad empty, the same key opens the vertical revision of the row, here of leg 2,
  // WUR.
  Press("R3");
  EXPECT_EQ(side.CurrentPage, "VREV");
  EXPECT_EQ(SetData.SelectedLeg, 2);
}

// The altitude of such a leg is where it ends, so no entry may replace, qualify or clear it from
// either side of LEGS or from the vertical revision. A speed by itself is allowed.
TEST_F(Legs, TheEndOfALegAtAnAltitudeIsNoConstraint) {
  Put("(3000)", "L2");
  const auto expectRefused = [](const std::string& entry, const char* where) {
    EXPECT_THAT(side.ScratchText, testing::HasSubstr("NOT ALLOWED")) << entry << where;
    EXPECT_EQ(Leg("(3000)").AltCstr, -3000) << entry << where;
    // "/3000A" and "/3000B" name the altitude that the leg already has, so only these bits show
    // whether the entry got through. They are compared with those of a newly made leg.
    EXPECT_EQ(Leg("(3000)").Code & (kLegAbove | kLegBelow), AltitudeLeg(3000).Code & (kLegAbove | kLegBelow)) << entry;
  };
  for (const std::string entry : {"/FL100", "230/100", "/3000A", "/3000B", "CLR"}) {
    Put(entry, "R2"), expectRefused(entry, " beside the row");
    // CLR is left out on the left side, where it deletes the leg.
    if (entry != "CLR") Put(entry, "L2"), expectRefused(entry, " on its left");
  }
  Put("230", "R2");
  EXPECT_EQ(Leg("(3000)").Speed, -230);
  // CLR was refused in the loop, but here it takes away the speed entered just before and leaves
  // the altitude.
  Put("CLR", "R2");
  EXPECT_EQ(Leg("(3000)").Speed, 0);
  Put("", "R2");
  ASSERT_EQ(side.CurrentPage, "VREV");
  for (const char* entry : {"FL100", "CLR"}) Put(entry, "R3"), expectRefused(entry, " on VERT REV");
}

TEST_F(Legs, LeftKeysOpenTheRevisionOfTheirRow) {
  struct Case {
    int scroll;
    const char *key, *page, *scratchpad;
  };
  for (const Case& c : std::initializer_list<Case>{{0, "L1", "LRORIG", ""},
                                                   {0, "L3", "LRWPT", ""},
                                                   {3, "L3", "LEGS", "NOT ALLOWED"},  // the gap
                                                   {3, "L4", "LRDEST", ""},
                                                   {3, "L5", "LEGS", "NOT ALLOWED"},  // the end of the plan
                                                   {0, "L6", "LRDEST", ""}}) {
    Scroll(c.scroll);
    Press(c.key);
    EXPECT_EQ(side.CurrentPage, c.page) << c.key;
    EXPECT_EQ(Scratchpad(), c.scratchpad) << c.key;
  }
}

// The row HOLDN starts with the same letters as that of a real hold, HOLD L. Deleting it must take
// that waypoint alone and leave the hold behind DKB armed.
TEST_F(Legs, AWaypointWhoseIdentReadsLikeAHoldIsDeletedAndTheHoldStays) {
  plan.FlightLegs[1].Ident = "HOLDN";
  SetData.SelectedLeg = 3;
  InsertHold();
  ASSERT_EQ(Plan(), "HOLDN WUR DKB DKB --- TRA --- LSZH ");
  Scroll(0);
  ASSERT_EQ(Left(2), "HOLDN") << Screen();
  Enter("CLR", "L2");
  EXPECT_EQ(Plan(), "WUR DKB DKB --- TRA --- LSZH ");
  EXPECT_NE(flight.HoldData.Armed, 0);
}

TEST_F(Legs, TheHoldIsLeftAndResumedBesideItsRow) {
  // The hold is built by hand: a copy of CHA with kLegHold as its only code, put in as leg 2 and
  // made active.
  LegRec hold = Leg("CHA");
  hold.Code = kLegHold;
  plan.FlightLegs.Insert(2, hold);
  SetData.ActiveLeg = 2;
  flight.HoldData.Turn = "L";
  flight.HoldData.Active = true;
  Scroll(0);
  ASSERT_EQ(Left(3), "HOLD L") << Screen();
  // The right key goes back and forth: the first press sets HoldExit to 2 and the row then offers
  // HOLD* to resume, the second sets it to 0 and EXIT* returns.
  Press("R3");
  EXPECT_EQ(flight.HoldExit, 2);
  ShowPage("LEGS");
  EXPECT_EQ(Right(3), "HOLD*");
  Press("R3");
  EXPECT_EQ(flight.HoldExit, 0);

  // What is entered beside its fix is the fix's alone.
  for (const auto& [entry, key] : {std::pair("/FL250B", "R4"), {"/FL250A", "R4"}, {"OVFY", "L4"}}) {
    side.ScratchText = entry;
    Press(key);
    ShowPage("LEGS");
    EXPECT_EQ(Left(3) + " " + Right(3), "HOLD L EXIT*") << entry;
  }
  Press("L3");
  EXPECT_EQ(side.CurrentPage, "HOLD");
}

TEST_F(Legs, ADirectToLeadsToARow) {
  Enter("/FL100A", "R4");
  // Taken after the constraint is entered, so that erasing the direct-to must give back DKB with
  // its FL100A.
  const std::string before = Flight();
  aircraft.PanelBit64 = false;
  side.DirToMode = true;
  Scroll(0);
  EXPECT_EQ(SmallLeft(1), "DIR TO");
  ASSERT_EQ(Left(4), "DKB") << Screen();
  Press("L4");
  EXPECT_EQ(SetData.ActiveLeg, 3);
  // The value is read from the server only after this request has been carried out.
  fsRequest();
  EXPECT_EQ(server->Get<uint16_t>(0x04F2), 27) << "the autopilot is to follow the plan";
  EXPECT_EQ(Leg("DKB").Name, "DIRECT");
  EXPECT_EQ(Leg("DKB").Code, kLegDirectTo | kLegAbove | kLegAboveToo) << "the constraint stays as it was";
  EXPECT_EQ(Left(1), "T-P") << Screen();
  EXPECT_FALSE(side.DirToMode);
  Press("L6");
  EXPECT_EQ(Flight(), before);
}

// ERL goes in before CHA without a gap. For DELTA the mode has to last until a namesake is chosen,
// or the leg would go in as an ordinary one, not named DIRECT; only then does it end.
TEST_F(Legs, ADirectToLeadsToAnEntry) {
  side.DirToMode = true;
  Scroll(0);
  Enter("ERL", "L1");
  EXPECT_EQ(Plan(), "ERL CHA WUR DKB TRA --- LSZH ");
  EXPECT_EQ(Leg("ERL").Name, "DIRECT");
  EXPECT_EQ(Left(1), "T-P") << Screen();
  EXPECT_EQ(Left(2), "ERL");

  side.DirToMode = true;
  Scroll(0);
  Enter("DELTA", "L1");
  ASSERT_EQ(Title(), "DUPLICATE NAMES");
  Press("L2");
  EXPECT_EQ(Plan(), "DELTA --- ERL CHA WUR DKB TRA --- LSZH ");
  EXPECT_EQ(Leg("DELTA").Name, "DIRECT");
  EXPECT_LT(Leg("DELTA").Lat, 45) << "the far one";
  EXPECT_FALSE(side.DirToMode);
}

// Speed, altitude and course typed with an ambiguous ident must wait until the namesake is chosen,
// by each of three ways: beside a row, as the next waypoint and by a direct-to. expectTyped erases
// the change at its end, so that the next way starts from the same plan.
TEST_F(Legs, AChosenNamesakeKeepsWhatWasTypedWithIt) {
  const struct {
    const char* entry;
    int speed, altitude, code;
  } cases[] = {{"DELTA/FL120B", 0, -12000, kLegDirectTo | kLegBelow},
               {"DELTA/210", -210, 0, kLegDirectTo},
               {"DELTA.CRS090/FL120", 0, -12000, kLegCourse | kLegFromDatabase},
               {"DELTA", 0, 0, kLegDirectTo}};
  const auto expectTyped = [](const auto& c, const char* where) {
    const LegRec& leg = Leg("DELTA");
    EXPECT_EQ(leg.Speed, c.speed) << c.entry << where;
    EXPECT_EQ(leg.AltCstr, c.altitude) << c.entry << where;
    EXPECT_EQ(leg.Code, c.code) << c.entry << where;
    EraseModification();
  };
  for (const auto& c : cases) {
    Put(c.entry, "L3");
    // Something else is typed before the choice. The leg must take what came with DELTA and not
    // the FL999 now in the scratchpad.
    side.ScratchText = "/FL999", Press("L1");
    expectTyped(c, " beside a row");
    Press("L2"), Put(c.entry, "R3"), Press("L1");
    expectTyped(c, " as the next waypoint");
    // Leaving the page must also drop the FL200 that was waiting. Otherwise it could turn up in a
    // later case, such as the plain DELTA, which expects no altitude.
    Put("DELTA/FL200", "L3"), Press("F-PLN");  // the choice is given up
  }
  side.DirToMode = true;
  Scroll(0), Put(cases[0].entry, "L1"), Press("L1");
  expectTyped(cases[0], " by a direct-to");
}

// L2 takes the far DELTA and L1 the near one. They are neighbours with equal idents but different
// places, so neither the update nor clearing the gap may merge them. Leg 3 is the near one, at
// about 49.8 degrees north.
TEST_F(Legs, ANamesakeBesideTheWrongOneStays) {
  Enter("DELTA", "L3"), Press("L2");
  Enter("DELTA", "L4"), Press("L1");
  UpdateGuidance();
  EXPECT_EQ(Plan(), "CHA DELTA DELTA --- WUR DKB TRA --- LSZH ");
  Scroll(0), Clear("L5");
  EXPECT_EQ(Plan(), "CHA DELTA DELTA WUR DKB TRA --- LSZH ");
  EXPECT_NEAR(plan.FlightLegs[3].Lat, 49.8, 0.1);
}

TEST_F(Legs, ACandidateEntersThePlanBeforeAGap) {
  Enter("DELTA", "L3");
  ASSERT_EQ(Title(), "DUPLICATE NAMES");
  // Neither L6, which has no candidate, nor R1 may close the page; the choice stays open until L1.
  Press("L6");
  EXPECT_EQ(Title(), "DUPLICATE NAMES") << "no such candidate";
  Press("R1");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  Press("L1");
  EXPECT_EQ(Plan(), "CHA DELTA --- WUR DKB TRA --- LSZH ");
  EXPECT_TRUE(ifexec());
  Press("L6");
  EXPECT_EQ(Plan(), "CHA WUR DKB TRA --- LSZH ");
  Scroll(3);
  ASSERT_EQ(Left(3), kGap) << Screen();
  // Entered on the gap itself, the candidate goes before it, and that gap then serves as the one
  // behind DELTA. No second one is made.
  Enter("DELTA", "L3");
  Press("L1");
  EXPECT_EQ(Plan(), "CHA WUR DKB TRA DELTA --- LSZH ");
}

TEST_F(Legs, KeepsAListOfDeselectedNavaids) {
  ShowPage("SELNAV");
  const auto list = [] {
    return std::vector<std::string>(radios.DeselectedNavaids.begin(), radios.DeselectedNavaids.end());
  };
  using Idents = std::vector<std::string>;
  Enter("FFM", "R1");
  Enter("TAU", "R2");
  Enter("CHA", "R5");  // beside no free row
  Enter("KRH", "R3");
  EXPECT_EQ(list(), (Idents{"FFM", "TAU", "KRH"}));
  Press("CLR");
  // Clearing row 2 closes the list up, so KRH moves from the third place to the second.
  Press("R2");
  EXPECT_EQ(list(), (Idents{"FFM", "KRH"}));
  Press("L1");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
}

}  // namespace
