// The automatic route, to the destination and on to the alternate.
#include "mcdu/setup/route_finder.h"

#include <set>
#include <utility>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/unit.h"
#include "mcdu/setup/setup_turn.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

namespace {

// Drives the automatic route search through the keys of the INIT page and compares the legs it
// writes with known routes. The fixture enters EDDF/LOWW first, so L1 starts the search to the
// destination and, once an alternate is entered, R6 takes the route found on to it. One test skips
// the pages and calls AutoRoute for pairs of airports. The last tests use a timer to act while a
// search pauses, and check what the search does when it resumes.
constexpr char kToVienna[] = "SULUS WUR OSPUL DKB WLD OTT CHIEM SBG MATIG LNZ ABLOM LOWW ";

std::string Idents(const List<LegRec>& legs) {
  std::string idents;
  for (const LegRec& leg : legs) idents += leg.Ident.Str() + " ";
  return idents;
}

class RouteFinder : public Unit {
 protected:
  void SetUp() override {
    Unit::SetUp();
    Press("INIT");
    Enter("EDDF/LOWW", "R1");
  }

  // The pilot does something in the first pause of a search.
  void SearchAndMeanwhile(const std::function<void()>& steps, int key = 1) {
    // The timer switches itself off before the steps, so they run once even if they let further
    // timer events through.
    platform::Timer pilot([&] {
      pilot.Enable(false);
      steps();
    });
    pilot.Interval(1);
    pilot.Enable(true);
    platform::Hold(2);
    bl_Click(key);
    // A timer still enabled means that the search never paused, the steps never ran and the test
    // proved nothing.
    EXPECT_FALSE(pilot.Enabled());
  }
};

TEST_F(RouteFinder, FindsTheWayToTheDestinationAndTheAlternate) {
  Press("L1");
  EXPECT_EQ(Plan(), kToVienna);
  Pass(2);
  EXPECT_EQ(Left(1), "EDDFLOWW0A");
  EXPECT_EQ(SetData.ActiveLeg, 1);
  EXPECT_EQ(Leg("DKB").Name, "/awUZ669");
  EXPECT_EQ(Leg("WLD").Kind, 32);

  settings.DataDir = platform::CurrentFolder() + "\\";
  Press("F-PLN"), Press("INIT");
  Enter("350", "L6"), Enter("30", "L5"), Enter("EDDM", "L2");
  EXPECT_EQ(Title(), "LOWW/EDDM");
  EXPECT_EQ(Right(2), "CHIEM");
  Press("R6");
  // These are waypoints of the way to Vienna in reverse order, as far as CHIEM; neither airport is
  // among them.
  EXPECT_EQ(Idents(plan.AltnLegs), "ABLOM LNZ MATIG SBG CHIEM ");
  EXPECT_EQ(Plan(), kToVienna);
  Pass(15);
  EXPECT_THAT(ReadBytes(settings.DataDir + "plan.bin"), testing::StartsWith("EDDF DCT SULUS UZ669"));
}

TEST_F(RouteFinder, KeepsTheProceduresAndTheActiveWaypoint) {
  WriteFile("routes/CoRoute2.txt", "OWNROUTE EDDF LOWW\n>SULU1F SULUS ERL LNZ ABLOM MABO1W\n");
  Enter("OWNROUTE", "L1");
  SetData.CoRouteName = "";
  SetData.ActiveLeg = 5;
  ASSERT_EQ(plan.FlightLegs[5].Ident, "LNZ");
  plan.FlightLegs[6].Kind = kStarBit;  // as the STAR page leaves its first fix
  // A leftover row, without which the check for an empty RouteExtra below would prove nothing.
  plan.RouteExtra[plan.RouteExtra.Add({})].RowTag = 16;
  // The second search starts from the result of the first and must not add or lose anything.
  for (int search = 0; search < 2; ++search) {
    Press("L1");
    EXPECT_EQ(Plan(), "(1200) FFM SULUS WUR OSPUL DKB WLD OTT CHIEM SBG MATIG LNZ ABLOM MABOD NERDU STO LOWW ");
    // Checked by ident because the index moves: the list counts from 1, and LNZ goes from 5 to 12
    // as the new waypoints come in before it.
    EXPECT_EQ(plan.FlightLegs[SetData.ActiveLeg].Ident, "LNZ");
    EXPECT_EQ(Leg("SULUS").AltCstr, -8000);
    EXPECT_TRUE(plan.RouteExtra.Empty());
  }
}

TEST_F(RouteFinder, KeepsTheEndOfAReplacedSidOnlyWhereTheRouteBeginsThere) {
  for (const auto& [runway, sid] : {std::pair{"07C", "SULU1D"}, {"07R", "TAU1R"}}) {  // to SULUS; on a heading
    Press("INIT"), Enter("EDDFLOWW", "R1"), Press("EXEC");
    Departures(), Choose(runway), Choose(sid), Press("EXEC");
    Press("INIT"), Press("L1");
    Departures(), Choose("25C"), Choose("MARU1F");
    EXPECT_THAT(Plan(), testing::HasSubstr("MARUN SULUS WUR ")) << sid;
  }
}

TEST_F(RouteFinder, PassesNoFixTwiceBetweenAnyTwoAirports) {
  const platform::EventsHeld quick;
  int found = 0;
  for (const int32_t from : navdata.AirportIndex) {
    for (const int32_t to : navdata.AirportIndex) {
      const std::string start = navdata.Navaids[from].Ident.Str(), end = navdata.Navaids[to].Ident.Str();
      // Cleared for each pair, or a pair without a route would be judged by the legs of the pair
      // before it.
      routes.ProposedAltnLegs.Clear();
      AutoRoute(start, end, RouteUse::alternate);
      std::set<std::string> passed;
      for (const LegRec& leg : routes.ProposedAltnLegs)
        ASSERT_TRUE(passed.insert(leg.Ident.Str()).second) << start << end << " " << Idents(routes.ProposedAltnLegs);
      ASSERT_EQ(routes.AutoRouteStatus, "");
      found += routes.ProposedAltnLegs.Empty() ? 0 : 1;
    }
  }
  // A search that finds nothing passes each check in the loop, so a lower bound is needed.
  EXPECT_GT(found, 600);
}

TEST_F(RouteFinder, ASecondRequestInAPauseIsIgnored) {
  SearchAndMeanwhile([&] {
    EXPECT_EQ(Left(1), "AUTO");
    bl_Click(1);
    side.ScratchText = "EDDFLSZH1";
    bl_Click(1);
    EXPECT_EQ(Plan(), "--- LOWW ");
  });
  EXPECT_EQ(Plan(), kToVienna);
}

TEST_F(RouteFinder, WhoeverHasTheTurnMayPressTheKey) {
  const SetupTurn replay;
  bl_Click(1);
  EXPECT_EQ(Plan(), kToVienna);
}

TEST_F(RouteFinder, WritesNothingForAFlightThatHasChangedInAPause) {
  SearchAndMeanwhile([&] { Enter("/EDDM", "R1"); });
  // The route found for LOWW is dropped, since the destination became EDDM while the search
  // paused.
  EXPECT_EQ(Plan(), "--- EDDM ");
  EXPECT_EQ(SetData.CoRouteName, "");
}

TEST_F(RouteFinder, LeavesThePilotOnTheSecondaryPlansInit) {
  side.ScratchText = "EDDM";
  SearchAndMeanwhile([&] { keySECFPLN_Click(), bl_Click(7); }, 2);
  EXPECT_TRUE(plan.SecondaryShown);
  EXPECT_EQ(side.CurrentPage, "INIT");
}

}  // namespace
