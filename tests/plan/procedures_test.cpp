// The pages SID and STAR, with the aircraft parked at Frankfurt.

#include <algorithm>
#include <bitset>
#include <functional>
#include <string>
#include <vector>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/arrival.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/setup/position.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/mutator.h"
#include "tests/plan/plan_by_keys.h"
#include "tests/rig.h"

namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

// Chooses runways, SIDs, STARs, vias, approaches and transitions by key and compares the plan,
// written as one line of idents, with the line expected. The keys change plan, SetData and radios;
// Legs, Missed and Constraints read the result back. Many tests are one long sequence in which a
// step starts from the plan that the last one left. A modification is pending until EXEC, or until
// L6 on LEGS erases it, and several tests return to their start that way. SharedFixes starts with
// a plan from an earlier session, and RandomProcedures draws its keys at random.
class Procedures : public PlanByKeys {
 protected:
  static std::string Missed() {
    std::string idents;
    for (const LegRec& leg : plan.MissedLegs) idents += leg.Ident.Str() + " ";
    return idents;
  }
  // "6000A/220"
  static std::string Constraints(const std::string& ident) {
    const LegRec& leg = Leg(ident);
    const char* limit = leg.Code & kLegAbove ? "A" : leg.Code & kLegBelow ? "B" : "";
    // A constraint is stored negative: -6000 with kLegAbove and -220 give "6000A/220". Other
    // values are left out, so a fix without constraints reads "/".
    return (leg.AltCstr < 0 ? NumText(-leg.AltCstr) : "") + limit + "/" + (leg.Speed < 0 ? NumText(-leg.Speed) : "");
  }
};

// MTR is overflown by the procedure, which F-PLN does not show; a hidden leg at the end of an arc leads to TAU.
TEST_F(Procedures, KeysBesideTheLegsOfAProcedureDoWhatFPlnShows) {
  const std::string planned = "(1200) (FFM-06) (INTC) MTR DF80/ARC TAU (MANUAL) --- LOWW ";
  Plan("EDDF/LOWW"), Sid("07R", "TAU1R"), Press("R6"), Press("EXEC"), Pass(2);
  ASSERT_EQ(Legs(), planned);
  ScrollTo(2, "MTR");
  ASSERT_TRUE(Leg("MTR").Code & kLegOverfly);
  // The procedure has set the flag already, but F-PLN shows MTR without its mark. So the first
  // OVFY must add the mark and leave the flag set; the second takes both away.
  for (const bool overflown : {true, false}) {
    Put("OVFY", "L2");
    EXPECT_EQ(Left(2), overflown ? "MTRy" : "MTR");
    EXPECT_EQ((Leg("MTR").Code & kLegOverfly) != 0, overflown);
  }

  ScrollTo(2, "TAU"), Put("KRH", "L2"), Press("EXEC");
  ScrollTo(2, "KRH"), Clear("L2");
  EXPECT_EQ(Legs(), planned);
  // The arc ends at TAU, so DF80/ARC has to go with it.
  ScrollTo(2, "TAU"), Clear("L2");
  EXPECT_EQ(Legs(), "(1200) (FFM-06) (INTC) MTR (MANUAL) --- LOWW ");
}

TEST_F(Procedures, TheRunwaysAreListedAndScrolled) {
  Plan("EDDF/LOWW");
  SetData.WeightUnits = false;
  Departures();
  EXPECT_EQ(Left(4), "{07C   13100FT");
  EXPECT_EQ(SmallRight(5), "070   ILS  IFCE/111.55");
  // The marks tell where the list stands: ^ at its top, ^$ in between and $ at its end. Another
  // test takes ^ as the sign that a list is at its top.
  EXPECT_EQ(screen.ScrollMarks, "^");
  Press("DOWN");
  EXPECT_EQ(screen.ScrollMarks, "^$");
  SetData.WeightUnits = true;
  for (int i = 0; i < 20; ++i) Press("DOWN");
  EXPECT_EQ(screen.ScrollMarks, "$");
  EXPECT_EQ(Left(4), "{36    4001M");
  EXPECT_EQ(SmallRight(5) + Left(5), "");
}

TEST_F(Procedures, ThePrevKeyGoesBackWithinTheListOnDisplay) {
  Plan("EDDF/LOWW");
  const auto first = [this] { return Left(2) + Left(3); };
  const struct {
    const char* list;
    std::function<void()> open;
  } lists[] = {{"runways", [&] { Departures(); }},
               {"SIDs", [&] { Departures(), Press("NEXT PAGE"), Pass(2); }},
               {"approaches", [&] { Arrivals(); }},
               {"STARs", [&] { Arrivals(), Press("NEXT PAGE"), Pass(2); }}};
  for (const auto& [list, open] : lists) {
    open();
    const std::string top = first();
    // Without a row that can be chosen, the comparisons below would also hold on an empty page.
    ASSERT_THAT(top, HasSubstr("{")) << list << "\n" << Screen();
    for (int i = 0; i < 3; ++i) {
      keyPREV_Click(), Pass(0.5);
      EXPECT_EQ(first(), top) << list;
    }
    for (int i = 0; i < 3; ++i) Press("DOWN"), Pass(0.5);
    keyPREV_Click(), Pass(0.5);
    EXPECT_EQ(first(), top) << list;
  }
}

TEST_F(Procedures, AListOpensAtItsTopHoweverFarTheOneBeforeWasScrolled) {
  // The ways run in this order on one plan, and what one of them chooses is still there for the
  // next.
  const struct {
    const char* from;
    std::function<void()> open, choose;
  } ways[] = {{"a runway", [&] { Departures(); }, [&] { Choose("25L"); }},
              {"the runways", [&] { Departures(); }, [&] { Press("R6"); }},
              {"an approach", [&] { Arrivals(); }, [&] { Press("L3"); }},
              {"the approaches", [&] { Arrivals(); }, [&] { Press("R6"); }},
              {"the STARs", [&] { Arrivals(), Press("NEXT PAGE"), Press("L3"); }, [&] { Press("L1"); }},
              {"a SID", [&] { Departures(), Choose("25L"); }, [&] { Press("L2"); }},
              {"a STAR", [&] { Arrivals(), Press("NEXT PAGE"); }, [&] { Press("L3"); }}};
  Plan("EDDF/EDDF");
  for (const auto& [from, open, choose] : ways) {
    open();
    Press("DOWN");
    // Proves that the list can scroll. On a short one the check after the choice would say
    // nothing.
    EXPECT_NE(screen.ScrollMarks, "^") << from;
    choose(), Pass(2);
    EXPECT_EQ(screen.ScrollMarks, "^") << from << "\n" << Screen();
  }
}

TEST_F(Procedures, AClickThatShowsTheSecondWindowLeavesTheSid) {
  Plan("EDDF/LOWW");
  Departures(), Choose("25L"), Choose("MARU2G");
  const std::string planned = Legs();
  bl_Click(kSecondWindowKey);
  EXPECT_EQ(Legs(), planned);
}

TEST_F(Procedures, ASidBringsItsCommonRouteAndOffersItsOwnTransitions) {
  Plan("EDDF/LOWW");
  Departures();
  Choose("25L");
  Pass(1);
  // The runway has an effect before a SID is chosen. The test of the secondary plan reads the same
  // address as what is tuned.
  EXPECT_EQ(server->Get<uint16_t>(0x0350), 0x1115);
  Choose("MARU2G");
  EXPECT_EQ(Legs(), "(1200) DF401 TAU MARUN --- LOWW ");
  EXPECT_EQ(plan.RouteExtra[1].Via, "MARU2G.MARUN");
  Press("R6");

  Departures();
  Press("NEXT PAGE"), Pass(2);
  EXPECT_EQ(Right(2) + Right(3) + Right(4), "OSNAB}NO TRANS");
  Press("R2");
  EXPECT_EQ(Legs(), "(1200) DF401 TAU MARUN OSNAB --- LOWW ");
  EXPECT_EQ(Right(1) + Right(2) + Right(3), "OSNABOSNABNO TRANS}");
  Press("R3");
  EXPECT_EQ(Legs(), "(1200) DF401 TAU MARUN --- LOWW ");
  EXPECT_EQ(Right(1), "NONE");
  Press("L2");  // any SID takes the chosen one out
  EXPECT_EQ(Legs(), "--- LOWW ");
  EXPECT_TRUE(plan.RouteExtra.Empty());
  // The SID has gone and its transitions with it, so the key that chose OSNAB before is refused.
  Press("R2");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
}

TEST_F(Procedures, AKeyActsOnTheGapBesideItAndASidReplacesAClimbWithoutOne) {
  Press("INIT");
  Enter("EDDFLSZH1", "L1");
  Departures(), Choose("25C"), Press("R6");
  Arrivals(), Choose("ILS14"), Choose("RILA1Z"), Press("R6");
  // NATOR stands on both sides of the gap: as the end of the route and as the start of the STAR.
  ASSERT_THAT(Legs(), StartsWith("(1860) --- ANEKI HERBI NATOR --- NATOR RILAX"));
  const auto gapBelow = [this](const std::string& ident) {
    Press("F-PLN");
    for (int row = 0; row < 9 && !(Left(2) == ident && Left(3).starts_with("---")); ++row) Press("DOWN");
    return "L3";
  };
  const char* key = gapBelow("NATOR");
  // An entry on a gap goes in before it and leaves it open. CLR on the gap behind TRA then joins
  // TRA to the second NATOR.
  Enter("TRA", key);
  EXPECT_THAT(Legs(), StartsWith("(1860) --- ANEKI HERBI NATOR TRA --- NATOR"));
  key = gapBelow("TRA");
  Press("CLR"), Press(key);
  EXPECT_THAT(Legs(), StartsWith("(1860) --- ANEKI HERBI NATOR TRA NATOR"));
  key = gapBelow("(1860)");
  Press("CLR"), Press(key), Press("EXEC");
  // The climb (1860) now joins the route without a gap. The SID must take its place, with ANEKI,
  // where the route begins, standing there once.
  Departures(), Choose("25C"), Choose("ANEK1F");
  EXPECT_THAT(Legs(), StartsWith("(1200) DF401 ANEKI HERBI"));
}

TEST_F(Procedures, OnlyAnotherRunwayRemovesTheSid) {
  Plan("EDDF/LOWW");
  Departures(), Choose("07C"), Choose("SULU1D");
  Departures(), Choose("07C");
  EXPECT_EQ(Legs(), "(1200) DF701 SULUS --- LOWW ");
  Departures(), Choose("25C");
  EXPECT_EQ(Legs(), "--- LOWW ");
  EXPECT_TRUE(SetData.SidName.Blank());
}

TEST_F(Procedures, WithoutASidThePlanBeginsWithOneClimb) {
  Plan("EDDF/LOWW");
  CduData.ZeroFuelWeight = 120000;
  // Choosing the same runway again must not add a second climb, hence the rounds. Pass(5) lets the
  // predictions run, and abs accepts the altitude with either sign.
  for (int i = 0; i < 3; ++i) {
    Departures(), Choose("07C"), Press("R6");
    Pass(5);
    EXPECT_EQ(Legs(), "(1860) --- LOWW ");
    EXPECT_NEAR(std::abs(Leg("(1860)").AltCstr), 1860, 1) << "the predictions must not move it";
  }
  Departures(), Choose("07C"), Choose("SULU1D");
  EXPECT_EQ(Legs(), "(1200) DF701 SULUS --- LOWW ");
}

TEST_F(Procedures, AStandAloneSimulatorIsOfferedTheRunway) {
  Plan("EDDF/LOWW");
  Departures();
  // Set when the page is already open, so the click has to heed it.
  aircraft.StandAloneMode = true;
  bl_Click(4);
  EXPECT_EQ(side.CurrentPage, "QSETPOS");
  EXPECT_NEAR(placement.QsetTarget.Heading, 69.6, 0.1);
  EXPECT_EQ(pages.QsetReturnPage, "SID");
}

TEST_F(Procedures, EachPartOfTheArrivalIsReplacedAlone) {
  Plan("EDDF/LOWW");
  Arrivals();
  EXPECT_THAT(SmallRight(5), EndsWith("   OEZ/111.30"));
  // The order matters, since each step starts from the plan of the step before. STO comes as a
  // via, goes with NO VIA and comes back as the last fix of MABO1W. L2 opens the vias and NEXT
  // PAGE another list, and neither changes the legs. ILS29 replaces WW611, WW612 and RW16 but
  // keeps VOZ and the STAR; NO STAR leaves the approach alone.
  const struct {
    const char *key, *legs;
  } steps[] = {
      {"L4", "--- WW611 WW612 RW16 LOWW16 "},                                   // ILS16
      {"L2", "--- WW611 WW612 RW16 LOWW16 "},                                   // VIAS
      {"L3", "--- STO WW611 WW612 RW16 LOWW16 "},                               // STO
      {"L2", "--- STO WW611 WW612 RW16 LOWW16 "},                               //
      {"L4", "--- WW611 WW612 RW16 LOWW16 "},                                   // NO VIA
      {"L3", "--- ABLOM MABOD NERDU STO WW611 WW612 RW16 LOWW16 "},             // MABO1W
      {"R3", "--- VOZ ABLOM MABOD NERDU STO WW611 WW612 RW16 LOWW16 "},         // VOZ
      {"NEXT PAGE", "--- VOZ ABLOM MABOD NERDU STO WW611 WW612 RW16 LOWW16 "},  //
      {"L5", "--- VOZ ABLOM MABOD NERDU STO WW711 WW712 RW29 LOWW29 "},         // ILS29
      {"R4", "--- ABLOM MABOD NERDU STO WW711 WW712 RW29 LOWW29 "},             // NO TRANS
      {"L4", "--- VLM STO WW711 WW712 RW29 LOWW29 "},                           // VLM1W
      {"L5", "--- WW711 WW712 RW29 LOWW29 "},                                   // NO STAR
  };
  for (const auto& [key, legs] : steps) {
    Press(key);
    ASSERT_EQ(Legs(), legs) << key << "\n" << Screen();
  }
  EXPECT_EQ(SetData.ApprVia.Str() + SetData.StarName.Str() + SetData.StarTrans.Str(), "");
  EXPECT_EQ(Missed(), "(2000) STO HOLD AT ");
  EXPECT_NEAR(radios.ArrIlsFreq, 109.55, 0.001);

  // L6 takes out the runway and the approach with it, so the missed legs and the ILS frequency
  // must go too.
  Press("NEXT PAGE"), Press("L6");
  EXPECT_EQ(Legs() + Missed(), "--- LOWW ");
  EXPECT_EQ(radios.ArrIlsFreq, 0);
  EXPECT_EQ(side.CurrentPage, "LRDEST");
}

// The route ends where the STAR begins, and the STAR where the via begins. The SID ends where the route begins, and
// its transition leads there.
class SharedFixes : public Procedures {
 protected:
  // The plan is keyed in before the session of the test, which meets it as a restart leaves it.
  // The route comes first and the procedures join it. The gap behind ABLOM is closed before the
  // transition is chosen, so that ABLOM is already shared when VOZ goes in before it.
  void Prepare() override {
    SessionBefore([this] {
      Plan("EDDF/LOWW");
      Append("MARUN"), Append("UN873/MTR"), Append("MATIG"), Append("UM867/ABLOM");
      Sid("25C", "TAU3H"), SidTransition("MARUN"), Press("R6");
      Approach("ILS16"), Via("STO"), Star("MABO1W"), CloseGapBehind("ABLOM"), StarTransition("VOZ"), Press("R6");
    });
  }
  void SetUp() override {
    Procedures::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
  }
};

TEST_F(SharedFixes, StayWithWhicheverPartIsLeftInEveryOrderAndAfterARestart) {
  // Indexes into replace and into the bits of done, so the functions must stand in this order. The
  // last, parts, is their number.
  enum { sid, sidTransition, starTransition, star, via, approach, parts };
  const std::function<void()> replace[parts] = {
      [&] { Sid("07C", "SULU1D"); }, [&] { SidTransition("RUDUS"); }, [&] { StarTransition("NO TRANS"); },
      [&] { Star("VLM1W"); },        [&] { Via("NO VIA"); },          [&] { Approach("ILS11"); }};
  const std::string planned = "(1200) DF401 TAU MARUN MTR MATIG LNZ VOZ ABLOM MABOD NERDU STO WW611 WW612 RW16 LOWW16 ";
  // Goes through the orders in which the parts can be replaced: 6 for three parts, 24 for four.
  // next_permutation reports false when it comes round to ascending order, so the list must be
  // given in ascending order or some would be left out. A pass opens a modification, replaces part
  // after part with a check behind each, and erases it all.
  const auto inEveryOrder = [&](std::vector<int> order) {
    do {
      ASSERT_EQ(Legs(), planned);
      exec(Exec::begin);
      std::bitset<parts> done;
      for (const int part : order) {
        // RUDUS is a transition of TAU3H and cannot be chosen once SULU1D has replaced that SID.
        // The part still counts as done, so the expected legs ask for the SID first.
        if (part != sidTransition || !done[sid]) replace[part]();
        done.set(part);
        std::string legs = done[sid] ? "(1200) DF701 SULUS " : "(1200) DF401 TAU ";
        legs += !done[sid] && done[sidTransition] ? "RUDUS MARUN MTR MATIG LNZ " : "MARUN MTR MATIG LNZ ";
        // A new STAR comes without a transition, so star is asked before starTransition. ABLOM
        // stays in each case because the airway ends there, just as MARUN stays because the route
        // begins there.
        legs += done[star] ? "ABLOM VLM " : done[starTransition] ? "ABLOM MABOD NERDU " : "VOZ ABLOM MABOD NERDU ";
        legs += done[approach] ? "STO WW811 WW812 RW11 LOWW11 " : "STO WW611 WW612 RW16 LOWW16 ";
        ASSERT_EQ(Legs(), legs) << testing::PrintToString(order);
        EXPECT_EQ(Constraints("MARUN"), done[sid] || done[sidTransition] ? "/" : "9000A/");
        EXPECT_EQ(Constraints("STO"), done[star] ? "10000B/220" : "6000A/220");
        // Name tells whose leg ABLOM is: the STAR's while MABO1W begins there, the airway's again
        // once VLM1W has replaced it.
        EXPECT_EQ(Leg("ABLOM").Name.Str(), done[star] ? "/awUM867" : "/trMABO1W");
      }
      Star("NO STAR"), Via("NO VIA");
      EXPECT_THAT(Legs(), HasSubstr("LNZ ABLOM WW")) << "with the last of its parts STO goes";
      // Erases the modification; the ASSERT at the top of the loop checks that the planned legs
      // are back.
      ShowPage("LEGS"), Press("L6");
    } while (std::ranges::next_permutation(order).found);
  };
  inEveryOrder({sid, sidTransition, star});
  inEveryOrder({starTransition, star, via, approach});
}

TEST_F(Procedures, BothEndsOfAnAirwayOutlastTheProceduresThatJoinThem) {
  Press("INIT");
  Enter("EDDFLSZH1", "L1");
  // NATOR ends the route and begins RILA1Z. When AMIK1Z replaces that STAR, NATOR must stay as an
  // ordinary fix of the route, of the same Kind as HERBI, and lead on to BODEN without a gap.
  Approach("ILS14"), Star("RILA1Z"), CloseGapBehind("NATOR"), Star("AMIK1Z"), Sid("07C", "SULU1D");
  EXPECT_EQ(Legs(), "(1200) DF701 SULUS ANEKI HERBI NATOR BODEN AMIKI OSNEM MILNI RW14 LSZH14 ");
  EXPECT_EQ(Constraints("ANEKI"), "/");
  EXPECT_EQ(Leg("NATOR").Kind, Leg("HERBI").Kind);
  Sid("25C", "MARU1F");
  EXPECT_THAT(Legs(), StartsWith("(1200) DF401 TAU MARUN ANEKI HERBI"));

  for (const char* start : {"MARUN", "UN873/MTR"}) {  // the route is begun behind the SID
    Press("INIT"), Enter("EDDF/LOWW", "R1");
    // MARUN ends MARU1F, and the route is begun there, by the fix itself or by an airway that
    // leaves it. It then belongs to the route as well, so SULU1D must not take it out.
    Sid("25C", "MARU1F");
    ScrollTo(2, "MARUN"), Press("L2"), Enter(start, "R3"), Pass(1);
    Sid("07C", "SULU1D");
    EXPECT_THAT(Legs(), StartsWith("(1200) DF701 SULUS MARUN ")) << start;
  }
}

TEST_F(Procedures, ASharedFixHasTheConstraintsOfThePartsThatAreLeftAndThoseOfThePilot) {
  ASSERT_TRUE(
      WriteBytes(navdata.NavDir + "stardata.txt", "[LOWW]\r\nLNZ1A ALL\r\n1>   LNZ @FL200B @280/ WW611 @7000 &O\r\n"));
  Plan("EDDF/LOWW");
  Append("LNZ/FL180");
  Approach("ILS16"), CloseGapBehind("LNZ"), Star("LNZ1A");
  ASSERT_EQ(Legs(), "LNZ WW611 WW612 RW16 LOWW16 ");
  // LNZ has 18000 from the pilot, which outranks the FL200B of the STAR, and 280 from the STAR.
  // WW611 has 7000 from the STAR and 210 from ILS16, which also leads over it.
  EXPECT_EQ(Constraints("LNZ") + " " + Constraints("WW611"), "18000/280 7000/210");
  Star("NO STAR");
  EXPECT_EQ(Constraints("LNZ") + " " + Constraints("WW611"), "18000/ 5000A/210");
  EXPECT_FALSE(Leg("WW611").Code & kLegOverfly);
  // WW611 now stays for the STAR alone, so the 210 that came with ILS16 is gone.
  Star("LNZ1A"), Approach("ILS11");
  EXPECT_EQ(Legs() + Constraints("WW611"), "LNZ WW611 WW811 WW812 RW11 LOWW11 7000/");
}

TEST_F(Procedures, AHoldStaysWithItsFixAndOneThatIsFlownInAnyCase) {
  Plan("EDDF/LOWW");
  Approach("ILS16"), Via("STO"), Star("MABO1W"), Press("R6");
  HoldAt("STO");
  Approach("ILS11");
  // The first STO is the fix, the second its hold, and the new approach follows behind a gap. Both
  // stay as long as a STAR or a via needs STO; NO VIA takes out the last of these, and the hold
  // goes with the fix.
  EXPECT_EQ(Legs(), "--- ABLOM MABOD NERDU STO STO --- WW811 WW812 RW11 LOWW11 ");
  Approach("ILS16"), Via("STO"), Star("NO STAR");
  EXPECT_EQ(Legs() + Constraints("STO"), "--- STO STO --- WW611 WW612 RW16 LOWW16 /");
  Via("NO VIA");
  EXPECT_EQ(Legs(), "--- WW611 WW612 RW16 LOWW16 ");

  Via("STO"), Star("MABO1W"), Press("R6");
  // From here the hold is being flown, and STO must stay ahead even when L6 takes out the whole
  // arrival. Pass(1) after a choice lets the cycles run, since they might end the hold as well.
  FlyHoldAt("STO");
  const struct {
    std::function<void()> choose;
    const char* ahead;
  } steps[] = {{[&] { Approach("ILS11"); }, "STO --- WW811 WW812 RW11 LOWW11 "},
               {[&] { Star("NO STAR"); }, "STO --- WW811 WW812 RW11 LOWW11 "},
               {[&] { Approach("ILS16"), Via("STO"); }, "STO --- WW611 WW612 RW16 LOWW16 "},
               {[&] { Sid("25C", "TAU3H"), SidTransition("MARUN"); }, "STO --- WW611 WW612 RW16 LOWW16 "},
               {[&] { Arrivals(), Press("L6"); }, "STO --- LOWW "}};
  for (const auto& [choose, ahead] : steps) {
    choose(), Pass(1);
    EXPECT_EQ(Ahead(), ahead);
    EXPECT_TRUE(flight.HoldData.Active) << ahead;
  }
}

TEST_F(Procedures, AStarGoesWithTheRunwayThatItServes) {
  // starLeft is empty where the STAR does not serve the new runway and goes, which leaves a gap
  // behind DKB. SPES1C stays for NDB25C, on the same runway as ILS25C, and goes for 25L, which
  // SPES2W serves.
  const struct {
    const char *star, *approach, *legs, *starLeft;
  } cases[] = {{"SPES1C", "ILS07C", "DKB --- LEKSU LOMPO RW07C EDDF07C ", ""},
               {"SPES1C", "ILS25L", "DKB --- ROXAP GIMAX RW25L EDDF25L ", ""},
               {"SPES1C", "NDB25C", "DKB OSPUL SPESA PSA REDGO LEDKI RW25C EDDF25C ", "SPES1C"},
               {"SPES2W", "ILS25L", "DKB OSPUL SPESA PSA ROXAP GIMAX RW25L EDDF25L ", "SPES2W"},
               {"SPES2W", "ILS07C", "DKB --- LEKSU LOMPO RW07C EDDF07C ", ""},
               {"RUDU2C", "ILS07C", "DKB IBISA RUDUS TAU LEKSU LOMPO RW07C EDDF07C ", "RUDU2C"}};
  Plan("LOWW/EDDF");
  Append("DKB"), Approach("ILS25C"), CloseGapBehind("DKB"), Press("EXEC");
  for (const auto& c : cases) {
    Star(c.star), Approach(c.approach);
    EXPECT_EQ(Legs() + SetData.StarName.Str(), std::string(c.legs) + c.starLeft) << c.star;
    ShowPage("LEGS"), Press("L6");
  }
  // SPESA, the active fix, goes with the STAR. The first fix of the approach becomes the active
  // one.
  Star("SPES1C"), PlaceBefore("SPESA", 10), Approach("ILS07C");
  EXPECT_EQ(Ahead(), "LEKSU LOMPO RW07C EDDF07C ") << "a gap would end the navigation";

  Press("INIT"), Enter("LOWWEDDF1", "L1"), Approach("ILS07C");
  EXPECT_THAT(Legs(), EndsWith("DKB OSPUL --- LEKSU LOMPO RW07C EDDF07C "));
}

TEST_F(Procedures, ASidTransitionChosenInFlightLeavesTheActiveWaypoint) {
  // The cases follow on one another. MARUN chosen again stays active, while RUDUS in its place
  // becomes active itself. On the way to WUR the transition has been passed, so a choice leaves
  // what lies ahead as it was.
  const struct {
    const char *flownTo, *transition, *ahead;
  } cases[] = {{"TAU", "MARUN", "TAU MARUN WUR --- LOWW "},
               {"MARUN", "MARUN", "MARUN WUR --- LOWW "},
               {"MARUN", "RUDUS", "RUDUS WUR --- LOWW "},  // it has gone with its transition
               {"WUR", "MARUN", "WUR --- LOWW "}};
  Plan("EDDF/LOWW");
  Append("WUR"), Sid("25C", "TAU3H");
  for (const auto& c : cases) {
    PlaceBefore(c.flownTo, 6);
    SidTransition(c.transition), Pass(1);
    EXPECT_EQ(Ahead(), c.ahead);
  }
}

TEST_F(Procedures, ApproachesWithoutARunwayFixAreCutAtTheOneTheyGet) {
  Plan("LOWW/EDDF");
  const struct {
    const char *name, *legs, *missed;
  } cases[] = {
      {"NDB25C", "--- REDGO LEDKI RW25C EDDF25C ", "(1500) TAU HOLD AT "},
      {"RNV07C", "--- LEKSU LOMPO RW07C EDDF07C ", "(1500) MTR HOLD AT "},
      {"VOR25L", "--- ROXAP GIMAX RW25L EDDF25L ", "(1500) TAU HOLD AT "},
  };
  for (const auto& [name, legs, missed] : cases) {
    Arrivals(), Choose(name);
    EXPECT_EQ(Legs(), legs);
    EXPECT_EQ(Missed(), missed);
    // The idents count from 1, so leg 4 is the runway fix: ---, REDGO, LEDKI, RW25C. It must have
    // the constraint 410, stored negative.
    EXPECT_EQ(plan.FlightLegs[4].AltCstr, -410) << name;
    EXPECT_EQ(Left(3).substr(1, 4), "RUDU") << "the STARs from their first on";
  }
}

TEST_F(Procedures, AnApproachInheritsNothingFromTheOneBefore) {
  // ILS11 has legs behind its runway and VORA has none, so missed legs left over from the first
  // would show with the second.
  ASSERT_TRUE(WriteBytes(navdata.NavDir + "appdata.txt",
                         "[LOWW]\r\nILS11 RW11\r\n1>   WW811 RW11 SNU .HLD\r\nVORA RW16\r\n1>   WW611 WW612 RW16\r\n"));
  Plan("EDDF/LOWW");
  Arrivals(), Press("L5");
  EXPECT_FALSE(ifexec()) << "an empty line";
  Press("L3");
  // Leg 3 is RW11, which goes with ILS11. The active leg has to move to 2, WW611, where the new
  // approach begins.
  SetData.ActiveLeg = 3;
  Arrivals(), Press("L4");
  EXPECT_EQ(Legs() + Missed(), "--- WW611 WW612 RW16 LOWW16 ");
  EXPECT_EQ(SetData.ActiveLeg, 2);
}

// As after a restart. One that ends at an altitude begins where the approach does, and so does the way to go.
TEST_F(Procedures, TheMissedApproachComesBackByTheNameOfTheApproach) {
  // What SupplyMissedApproach must leave alone, packed for comparison. The missed legs are not in
  // it, since they are what the call brings back.
  const auto rest = [this] {
    return PackAll(plan.FlightLegs) + Pack(SetData) + Pack(flight.HoldData) + Pack(flight.FromLeg) +
           NumText(plan.RouteExtra.Last()) + NumText(routes.ApprListAll.Last()) + NumText(entries.CrzTemp) +
           NumText(screen.MsgQueue.Last()) + side.ScratchText;
  };
  WriteFile("Data/appdata2.txt", "[LOWW]\nGLS16 RW16\n1>   WW611 NOFIX RW16 (2000) SNU @5000 .HLD\n");
  int found = 0;
  for (const char* airport : {"EDDF", "LSZH", "LOWW", "EGLL", "EHAM", "LFPG"}) {
    Press("INIT"), Put(std::string("EDDM/") + airport, "R1"), Arrivals();
    ASSERT_EQ(SetData.DestIcao, airport);
    std::vector<std::string> names;
    for (const ProcRec& approach : routes.ApprListAll) names.push_back(approach.Name.Str());
    for (const std::string& name : names) {
      SCOPED_TRACE(airport + (" " + name));
      InsertApproach(name), Pass(0.5);
      // exchange keeps the legs that InsertApproach has made and leaves the plan without them. The
      // state is packed after that, so a later difference is the work of SupplyMissedApproach.
      const List<LegRec> missed = std::exchange(plan.MissedLegs, {});
      const std::string before = rest();
      SupplyMissedApproach(plan.MissedLegs, SetData);
      EXPECT_EQ(PackAll(plan.MissedLegs), PackAll(missed)) << Missed();
      EXPECT_TRUE(rest() == before);
      // An approach without missed legs compares equal even if nothing is done, so enough of the
      // others must have been met.
      found += missed.Last() > 0;
    }
  }
  EXPECT_GT(found, 10);
}

TEST_F(Procedures, TheSecondaryPlanLeavesTheRadiosAlone) {
  Plan("EDDF/LOWW");
  Arrivals(), Choose("ILS16"), Press("R6");
  const std::string flown = Legs();
  const uint16_t tuned = server->Get<uint16_t>(0x0350);
  Press("SEC F-PLN"), Press("L1");
  ASSERT_TRUE(side.ShowSecondary) << Screen();
  Departures();
  EXPECT_THAT(Title(), StartsWith("SEC DEPART FROM"));
  Choose("25C");
  Arrivals(), Choose("ILS11"), Press("R6");
  // Legs gives the secondary plan while that is on display. F-PLN brings back the flown one, which
  // must be untouched.
  EXPECT_THAT(Legs(), EndsWith("RW11 LOWW11 "));
  Press("F-PLN"), Pass(1);
  EXPECT_EQ(Legs(), flown);
  EXPECT_EQ(server->Get<uint16_t>(0x0350), tuned);
  EXPECT_NEAR(radios.ArrIlsFreq, 111.3, 0.001);
  // L4 makes the secondary plan the flown one. The frequency must follow now, from 111.3 for ILS16
  // to 110.3 for ILS11.
  Press("SEC F-PLN"), Press("L4");
  EXPECT_NEAR(radios.ArrIlsFreq, 110.3, 0.001);
}

TEST_F(Procedures, NothingIsChosenFromListsThatTheOtherSideHasLoaded) {
  Plan("EDDF/LOWW");
  Departures(), Choose("07C");
  Arrivals(), Choose("ILS16"), Press("R6");
  const std::string planned = Legs();
  // ShowPage opens SID while the lists are still those of Arrivals, so the third line could stand
  // for a STAR. The key must choose nothing and leave the SIDs on display.
  ShowPage("SID"), Press("L3");
  EXPECT_EQ(Legs(), planned) << "a STAR is no SID";
  EXPECT_EQ(Left(3), "{SULU1D");
  ShowPage("STAR"), Press("L3");
  EXPECT_EQ(Legs(), planned) << "nor a SID a STAR";
  EXPECT_EQ(Left(3), "{MABO1W");
}

TEST_F(Procedures, KeysThatOpenNoModificationAreErasedWithOneThatIsPending) {
  const struct {
    bool departure;
    std::vector<const char*> keys;
  } cases[] = {{true, {"NEXT PAGE", "R2"}},   // a transition
               {true, {"NEXT PAGE", "L2"}},   // the SID is taken out
               {true, {"L6"}},                // and the runway
               {false, {"L2", "L3"}},         // a via
               {false, {"NEXT PAGE", "R3"}},  // a transition
               {false, {"L1"}},               // approach and STAR are taken out
               {false, {"L6"}}};              // and the runway
  Plan("EDDF/LOWW");
  Departures(), Choose("25L"), Choose("MARU2G"), Press("R6");
  Arrivals(), Choose("ILS16"), Choose("MABO1W"), Press("R6");
  const auto whole = [] {
    std::string text = Legs() + Missed() + SetData.OrigRwy.Str() + SetData.SidTrans.Str() + SetData.DestRwy.Str();
    return text + SetData.ApprVia.Str() + SetData.StarTrans.Str();
  };
  const std::string planned = whole();
  for (const auto& [departure, keys] : cases) {
    // The modification is opened by hand because the keys of the table open none. They must change
    // something first, or the comparison after the erasure would prove nothing.
    exec(Exec::begin);
    departure ? Departures() : Arrivals();
    for (const char* key : keys) Press(key), Pass(2);
    EXPECT_NE(whole(), planned) << keys.back();
    ShowPage("LEGS"), Press("L6");
    EXPECT_EQ(whole(), planned) << keys.back();
  }
}

TEST_F(Procedures, TheApproachFieldTakesOutNoMoreThanItShowsAndEraseBringsThatBack) {
  const auto whole = [] { return Legs() + Missed() + SetData.DestRwy.Str() + SetData.StarName.Str(); };
  Plan("EDDF/LSZH");
  // Without a STAR the field has nothing to take out: the screen stays and no modification opens.
  // With RILA1Z one does, and erasing it must restore the whole. *star is the first character,
  // which is zero for the empty name.
  for (const char* star : {"", "RILA1Z"}) {
    Approach("ILS14");
    if (*star) Choose(star);
    Press("R6"), Press("EXEC"), Pass(0.5);
    const std::string planned = whole();
    Press("F-PLN"), Press("L6"), Press("R1"), Pass(0.5);
    const std::string shown = Screen();
    Press("L1"), Pass(0.5);
    EXPECT_EQ(ifexec(), *star != 0);
    EXPECT_EQ(Screen() == shown, *star == 0) << Screen();
    if (*star) Press("L6"), Pass(0.5), Press("L6"), Pass(0.5), Press("L6"), Pass(0.5);  // and back to F-PLN
    EXPECT_EQ(whole(), planned) << star;
  }
}

// Presses keys of the two pages at random and checks that the plan stays sound, that an erasure
// restores what was decided, and that damaged files are survived.
class RandomProcedures : public Procedures, protected Mutator {
 protected:
  void SetUp() override {
    Procedures::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
  }

  void PressAny() {
    // A key that stands here more than once is drawn more often: L3 and L4 have 3 of the 21 places
    // each, L6 has one.
    static constexpr const char* kKeys[] = {"L1", "L2", "L2", "L3", "L3", "L3", "L4", "L4", "L4",        "L5",  "L5",
                                            "L6", "R1", "R2", "R3", "R4", "R5", "R6", "UP", "NEXT PAGE", "DOWN"};
    // Some keys lead away from the two pages; this comes back to one of them and now and then
    // opens one anew. The scratchpad is emptied so that old text is not entered with the next key.
    if ((side.CurrentPage != "SID" && side.CurrentPage != "STAR") || Below(10) == 0) {
      side.ScratchText.clear();
      Below(2) == 0 ? Departures() : Arrivals();
    }
    Below(30) == 0 ? keyPREV_Click() : Press(kKeys[Below(std::size(kKeys))]);
  }

  // What the pilot has decided; the guidance and the predictions keep the rest current.
  static std::string Decided() {
    std::string text;
    for (const List<LegRec>* legs : {&plan.FlightLegs, &plan.MissedLegs}) {
      for (const LegRec& leg : *legs) {
        // min keeps a constraint, which is negative, and turns a predicted altitude into 0: -6000
        // stays, while 5340 does not show.
        text +=
            leg.Ident.Str() + leg.Name.Str() + SignedText(leg.Kind) + SignedText(std::min(leg.AltCstr, 0.0F)) + "\n";
      }
    }
    for (const RouteExtraRec& row : plan.RouteExtra) text += row.Via.Str() + " " + row.To.Str() + "\n";
    for (const std::string& name :
         {SetData.OrigRwy.Str(), SetData.SidName.Str(), SetData.SidTrans.Str(), SetData.DestRwy.Str(),
          SetData.ApprName.Str(), SetData.ApprVia.Str(), SetData.StarName.Str(), SetData.StarTrans.Str()}) {
      text += name + ",";
    }
    text += flight.HoldData.Fix.Str() + SignedText(flight.HoldData.InboundCourse);
    return text + SignedText(SetData.DestLat) + SignedText(radios.ArrIlsFreq);
  }

  static void ExpectSoundPlan() {
    const List<LegRec>& legs = plan.FlightLegs;
    // StartsWith accepts LOWW as well as LOWW16, as the last leg is called once a runway is
    // chosen.
    EXPECT_THAT(legs[legs.Last()].Ident.Str(), StartsWith(SetData.DestIcao.Str())) << Legs();
    EXPECT_TRUE(legs.Has(SetData.ActiveLeg)) << Legs();
    for (const LegRec& leg : legs) EXPECT_FALSE(leg.Ident.Blank()) << Legs();
  }
};

TEST_F(RandomProcedures, EraseOnLegsBringsBackWhatWasThereBeforeTheModification) {
  Plan("EDDF/LOWW");
  std::string before;
  int erased = 0;
  for (int pressed = 0; pressed < 1000 && !HasFailure(); ++pressed) {
    // Renewed while no modification is pending, so it holds the state before the key that opens
    // one.
    if (!ifexec()) before = Decided();
    PressAny();
    ExpectSoundPlan();
    // About one time in five the modification is erased, so it can grow over several keys before
    // that.
    if (!ifexec() || Below(5) != 0) continue;
    ShowPage("LEGS");
    Press("L6");
    EXPECT_EQ(Decided(), before) << "key " << pressed;
    ++erased;
  }
  EXPECT_GT(erased, 30);
}

TEST_F(RandomProcedures, DamagedFilesDoNoHarmAndAreLeftAsTheyAre) {
  // Exceptions that reach the platform's handler count as failures of the test. The handler is
  // taken off again at the end.
  platform::OnFailure([](const std::exception& failure) { ADD_FAILURE() << failure.what(); });
  Plan("EDDF/LOWW");
  std::vector<std::pair<std::string, std::string>> files;
  for (const char* name : {"siddata.txt", "stardata.txt", "appdata.txt"}) {
    files.emplace_back(navdata.NavDir + name, ReadBytes(navdata.NavDir + name));
  }
  for (int round = 0; round < 20 && !HasFailure(); ++round) {
    // A copy, so that a round damages the intact files and not those of the round before.
    auto damaged = files;
    for (auto& [path, bytes] : damaged) {
      for (int i = 0; i < 10; ++i) bytes = Mutated(bytes);
      ASSERT_TRUE(WriteBytes(path, bytes, platform::Lasts::thisRun));
    }
    for (int i = 0; i < 30; ++i) PressAny();
    Press("F-PLN"), Pass(1);
    ExpectSoundPlan();
    for (const auto& [path, bytes] : damaged) EXPECT_EQ(ReadBytes(path), bytes);
  }
  platform::OnFailure(nullptr);
}

}  // namespace
