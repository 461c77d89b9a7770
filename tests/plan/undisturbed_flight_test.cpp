// Whatever is done on the secondary plan, and wherever the second side looks, the flight stays as it is.
#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/state/cockpit.h"
#include "tests/plan/flight_to_vienna.h"

namespace {

class TwoSides : public FlightToVienna {};

// SetUp records what the pages show and what the unit sends while nobody disturbs it; a test then
// acts, and ExpectFlightAsBefore compares with both records. The parameter is true when a
// modification of the flight waits meanwhile.
class Undisturbed : public TwoSides, public testing::WithParamInterface<bool> {
 protected:
  // In a hold, and for the second parameter with a modification that waits.
  void SetUp() override {
    TwoSides::SetUp();
    Do({"INIT", "LHBP>L2", "R6", "INIT"});
    ShowPage("INITB"), Do({"/5>L3", "/0045>L5"});
    HoldAtWurzburg();
    Pass(12);  // until all cycles have begun and the predictions have settled
    if (GetParam()) Do({"F-PLN", "ERL>L@MAH"});
    ASSERT_EQ(ifexec(), GetParam()) << Screen();
    for (int run = 0; run < 3; ++run) Pages(), CalcPredictions(), Pass(1);  // each builds on the one before
    pages = Pages();
    server->log.clear();
    Pass(2);
    words = Words();
  }

  // The pages must be equal, but the requests need only be among the recorded ones, since this
  // span is shorter than the Pass(2) of SetUp and need not bring all of them again. Words takes
  // what has been logged since its last call, so requests sent during the disturbance are judged
  // too. A failed ASSERT leaves just this method, hence the ASSERT_NO_FATAL_FAILURE around it in
  // the loops.
  void ExpectFlightAsBefore() {
    Pass(0.3);
    ASSERT_EQ(Pages(), pages);
    ASSERT_THAT(Words(), testing::IsSubsetOf(words));
  }

  std::string Pages() {
    Put("", "SEC F-PLN");
    std::string shown = Plan();
    const auto look = [&](const char* page) { ShowPage(page), shown += Screen(); };
    look("PROG");
    // Cuts from the last HIGH to the end of the string, so it has to come before the other pages
    // are appended, or they would go too. If the word is nowhere in the string, erase throws.
    shown.erase(shown.rfind("HIGH"));  // the estimated accuracy is drawn by lot
    for (const char* page : {"INIT", "INITB", "PRED", "FREQ", "WIND", "ROUTE", "HOLD"}) look(page);
    for (side.PerfPage = 1; side.PerfPage <= 6; ++side.PerfPage) look("PERF");
    for (side.LegsScroll = 0; side.LegsScroll < 20; side.LegsScroll += 5) look("LEGS");
    // The loops count in the side's own fields and leave them beyond their last value, so both are
    // put back before another page is drawn.
    side.PerfPage = side.LegsScroll = 0;
    ShowPage("SINDEX");
    return shown;
  }

  // Sent since the last call. The counters only tell that files are to be read again.
  std::set<std::string> Words() {
    std::set<std::string> sent;
    // The exchange empties the log as it is read, which is how the next call starts where this one
    // ended.
    for (const simulator::Request& request : std::exchange(server->log, {})) {
      if (request.offset != offset::kPlanCounter && request.offset != offset::kTypeCounter)
        sent.insert(ToText(request));
    }
    return sent;
  }

  std::string pages;
  std::set<std::string> words;
};

// Tries each entry of a case, and an empty scratchpad, on all twelve line keys. The plan is copied
// and the way walked anew before each key, so that no key changes what the next one meets; the
// flight is compared after the twelve, once EXEC has been pressed as well.
TEST_P(Undisturbed, ByAnyKeyOnTheSecondaryPlan) {
  const struct {
    const char* page;
    Keys way, entries;  // the way from the F-PLN of a fresh copy
  } cases[] = {
      {"LEGS", {}, {"CLR", "ERL", "250/FL120"}},
      {"LEGS", {"DOWN", "DOWN"}, {"CLR", "OVFY"}},
      {"LEGS", {"ERL>L@MAH"}, {}},
      {"SELWPT", {"OTT>L@MAH"}, {}},
      {"LRPPOS", {"L6", "L4", "L1"}, {"ERL"}},
      {"VREV", {"R@DKB"}, {"230"}},
      {"LRWPT", {"L@DKB"}, {"ERL", "EDDM", "5L"}},
      {"AIRWAY", {"L@DKB", "R5", "UM867>L1", "WLD>R1"}, {}},
      {"LRDEST", {"L6"}, {"EDDM"}},
      {"ALTERN", {"L6", "L5"}, {"EDDM", "CLR"}},
      {"STAR", {"L6", "R1"}, {}},
      {"STAR", {"L6", "R1", "L3"}, {}},
      {"STAR", {"L6", "R1", "L4", "L2"}, {}},
      {"INIT", {"SEC F-PLN", "R1"}, {"CLR", "250/-40", "40000", "EDDM/EDDH", "LOWWEDDF1"}},
      {"ALTNIN", {"SEC F-PLN", "R1", "EDDM>L2"}, {}},
      {"INITB", {"SEC F-PLN", "R1", "NEXT PAGE"}, {"CLR", "/20", "9"}},
      {"LRORIG", {"SEC F-PLN", "R1", "EDDM/EDDH>R1", "SEC F-PLN", "L2", "L1"}, {"ERL"}},
      {"SID", {"SEC F-PLN", "R1", "LOWW/EDDF>R1", "SEC F-PLN", "L2", "L1", "L1"}, {}},
      {"SID", {"SEC F-PLN", "R1", "LOWW/EDDF>R1", "SEC F-PLN", "L2", "L1", "L1", "L3"}, {}},
      {"PERF", {"SEC F-PLN", "R2"}, {"CLR", "140", "2"}},
      {"PERF", {"SEC F-PLN", "R2", "R6"}, {"CLR", "280", "50"}},
      {"PERF", {"SEC F-PLN", "R2", "R6", "R6"}, {"280"}},
      {"PERF", {"SEC F-PLN", "R2", "R6", "R6", "R6"}, {"280"}},
      {"PERF", {"SEC F-PLN", "R2", "R6", "R6", "R6", "R6"}, {"150"}},
      {"PERF", {"SEC F-PLN", "R2", "R6", "R6", "R6", "R6", "R6"}, {"2500"}},
  };
  for (const auto& c : cases) {
    Keys entries = c.entries;
    entries.push_back("");
    for (const std::string& entry : entries) {
      SCOPED_TRACE(std::string(c.page) + " by " + testing::PrintToString(c.way) + " with '" + entry + "'");
      for (const char* key : {"L1", "L2", "L3", "L4", "L5", "L6", "R1", "R2", "R3", "R4", "R5", "R6"}) {
        // The key or way before may have scrolled the plan or turned the PERF page, and then the
        // same way could end somewhere else.
        side.LegsScroll = 0, side.PerfPage = 1;
        Do({"SEC F-PLN", "L1"}), Do(c.way);
        ShowPage(side.CurrentPage);
        ASSERT_EQ(side.CurrentPage, c.page) << Screen();
        Put(entry, key);
      }
      Press("EXEC");
      ASSERT_NO_FATAL_FAILURE(ExpectFlightAsBefore());
    }
  }
}

// The cycles send their words while that plan is in the working stores.
TEST_P(Undisturbed, ByAnotherFlightThatStaysOnDisplay) {
  Do({"SEC F-PLN", "R1", "LOWWEDDF1>L1", "80>L5", "250/-40>L6", "NEXT PAGE", "95/30>R1", "15>R2"});
  Do({"SEC F-PLN", "R2"});
  side.PerfPage = 2, Do({"R6", "R6", "R6", "1001>L1", "151>L5", "250>R3"});
  // Shows that the long row of keys has arrived where it should. If the 250 were not stored, the
  // test could pass without having changed any of these values.
  ASSERT_EQ(CduData.DhMda, 250) << Screen();
  CduData.V1Entry = CduData.VrEntry = CduData.V2Entry = -141;  // TAKE OFF is not offered in flight
  for (const char* page : {"PERF", "LEGS"}) ShowPage(page), Pass(3);
  ExpectFlightAsBefore();
}

// What a key does can depend on the page that the one before has opened, so the fourteen keys are
// pressed in all ordered pairs, 196 of them. The flight is compared after each first key's round.
TEST_P(Undisturbed, ByAnyPageKeyOfTheSecondSide) {
  const Keys pageKeys{"DIR",       "PROG",      "PERF",     "INIT",      "DATA",    "F-PLN", "RAD NAV",
                      "FUEL PRED", "SEC F-PLN", "ATC COMM", "MCDU MENU", "AIRPORT", "DOWN",  "NEXT PAGE"};
  for (const std::string& first : pageKeys) {
    SCOPED_TRACE(first);
    for (const std::string& second : pageKeys) DoOnSecondSide({first, second});
    DoOnSecondSide({first, "PROG"});
    ASSERT_NO_FATAL_FAILURE(ExpectFlightAsBefore());
  }
}

INSTANTIATE_TEST_SUITE_P(Holding, Undisturbed, testing::Bool(),
                         [](const auto& info) { return info.param ? "WithAModification" : "Confirmed"; });

// One side opens a page for something it has selected, the other side then selects something else,
// and the first goes on. In the first case it has chosen MAH and the other side DKB, so 12000 at
// R3 must become the constraint of MAH, stored as -12000.
TEST_F(TwoSides, AKeyActsOnWhatItsOwnSideShows) {
  const auto onPage = [](const char* page) { return [page] { return side.CurrentPage == page; }; };
  const struct {
    Keys own, other, then;
    std::function<bool()> done;
  } cases[] = {
      {{"F-PLN", "R@MAH"}, {"F-PLN", "R@DKB"}, {"12000>R3"}, [] { return Leg("MAH").AltCstr == -12000; }},
      {{"F-PLN", "R@MAH"}, {"F-PLN", "CLR>L@WUR"}, {"13000>R3"}, [] { return Leg("MAH").AltCstr == -13000; }},
      {{"F-PLN", "R@LNZ"}, {"F-PLN", "ERL>L@MAH", "R6"}, {"14000>R3"}, [] { return Leg("LNZ").AltCstr == -14000; }},
      {{"F-PLN"}, {"DIR", "PROG"}, {"L@MAH"}, onPage("LRWPT")},
      {{"DATA", "MCDU MENU"}, {"PERF"}, {"R6"}, onPage("DATA")},
      {{"F-PLN", "L@DKB", "R5", "UM867>L1"},
       {"F-PLN", "L@MAH", "R5"},
       {"WLD>R1"},
       [this] { return Scratchpad().empty(); }},
      {{"F-PLN", "L6", "R1"},
       {"F-PLN", "L6", "R1", "NEXT PAGE"},
       {"L3", "R6"},
       [] { return !SetData.ApprName.Blank(); }},
      {{"F-PLN", "L6", "R1", "NEXT PAGE"},
       {"F-PLN", "L6", "R1", "L2"},
       {"L3", "R6"},
       [] { return !SetData.StarName.Blank(); }},
      {{"DIR"}, {"SEC F-PLN", "R1", "SEC F-PLN", "R1", "EDDM/EDDH>R1", "SEC F-PLN", "L2"}, {"L3"}, ifexec},
      {{"F-PLN", "L@MAH"}, {"F-PLN", "L6"}, {"EDDM>R4"}, [] { return Ahead() == "DKB ERL MAH --- EDDM "; }},
  };
  cockpit.SlowPoll = true;  // the second side is a remote unit, with a screen of its own
  PlaceAircraft(50.0, 9.0, 110, 33000), Pass(1);
  server->Put<int16_t>(offset::kPauseCommand, 1);
  // The cases share one flight, so their order matters: the last one expects ERL in the plan
  // because the third has inserted it before MAH.
  for (const auto& c : cases) {
    Do(c.own), DoOnSecondSide(c.other), Do(c.then);
    EXPECT_TRUE(c.done()) << testing::PrintToString(c.own) << testing::PrintToString(c.other) << Plan() << Screen();
    // L6 takes the direct-to back, so that a case that ends on this page does not leave one open
    // for the next.
    if (side.CurrentPage == "DIRTO") Press("L6");
  }
}

TEST_F(TwoSides, TheLineOfAHoldIsKnownWhileTheOtherSideListsWaypoints) {
  cockpit.SlowPoll = true;
  HoldAtWurzburg();
  Do({"F-PLN"}), DoOnSecondSide({"DIR"}), Do({"L@HOLD R"});
  EXPECT_EQ(side.CurrentPage, "HOLD") << Screen();
}

TEST_F(TwoSides, ADirectToBesideALineWithoutAFixLeavesTheHold) {
  HoldAtWurzburg();
  Press("F-PLN"), side.DirToMode = true;
  Do({"L@HOLD R"});
  EXPECT_TRUE(flight.HoldData.Active) << Screen();
}

// This side's ERL waits while the other side enters a cruise level and a constraint. L6 then takes
// ERL back and the plan reads as at the start, but the entry made elsewhere must survive: 290 is
// kept as 29000.
TEST_F(TwoSides, AnEntryElsewhereLeavesTheModificationOfTheOtherSideWaiting) {
  const std::string planned = Plan();
  Do({"ERL>L@MAH"}), DoOnSecondSide({"PROG", "290>L1", "F-PLN", "R@DKB", "240>L3"}), Press("L6");
  EXPECT_EQ(Plan(), planned);
  EXPECT_EQ(SetData.CruiseAlt, 29000);
}

TEST_F(TwoSides, ADirectToLeavesWhatTheOtherSideStillWorksOn) {
  const std::string planned = Plan(), changed = "WUR DKB ERL MAH LNZ --- LOWW ";
  PlaceAircraft(50.0, 9.0, 110, 33000), Pass(1);
  DoOnSecondSide({"F-PLN", "ERL>L@MAH"}), Pass(0.5);
  Do({"DIR"}), Pass(0.5);
  EXPECT_EQ(Left(4), "{ERL") << Screen();
  for (const char* target : {"LNZ>L1", "L3", "OTT>L1"}) Do({target}), Pass(0.5);
  // The choice of LNZ before it has left no trace: OTT stands in front of the whole plan, with the
  // legs before LNZ still in it.
  EXPECT_EQ(Plan(), "OTT " + changed);
  Press("L6"), Pass(0.5);
  EXPECT_EQ(Plan(), changed);
  EXPECT_TRUE(ifexec()) << "the other side's";
  Press("F-PLN"), Pass(0.5);
  EXPECT_TRUE(ifexec());

  Do({"DIR", "OTT>L1"}), Pass(0.5);
  DoOnSecondSide({"L6"}), Pass(0.5);
  EXPECT_EQ(Plan(), planned);
  EXPECT_FALSE(ifexec());

  // EDDM is entered after the direct-to has begun, so L6 on this side takes both back. ERL was
  // there before the direct-to and stays, now as part of the changed plan.
  DoOnSecondSide({"F-PLN", "ERL>L@MAH"}), Do({"DIR", "DKB>L1"}), DoOnSecondSide({"L@MAH", "EDDM>R4"}), Press("L6");
  EXPECT_EQ(Plan(), changed);
  EXPECT_FALSE(plan.Diverted) << "the new destination has gone with the direct-to";
}

TEST_F(TwoSides, ADirectToThatTheOtherSideHasEndedIsNoLongerOffered) {
  Overfly("WUR", 160);
  for (const Keys& ending : {Keys{"F-PLN", "L6"}, Keys{"SEC F-PLN", "L4"}}) {
    Do({"SEC F-PLN", "L1", "CLR>L@MAH", "DIR", "MAH>L1"}), DoOnSecondSide(ending);
    ShowPage("DIRTO");
    EXPECT_THAT(Ahead(), testing::Not(testing::StartsWith("MAH")));
    EXPECT_NE(Left(1), "MAH") << ending[0];
  }
}

TEST_F(TwoSides, NothingIsLeftOfASecondaryPlanThatTheOtherSideDeletesOrActivates) {
  const std::string planned = Plan();
  for (const char* key : {"L3", "L4"}) {
    // This side has just made the copy and the other side ends it by L3 or L4. The L4 pressed here
    // afterwards must find nothing to work on, or the flight's plan would change.
    Do({"SEC F-PLN", "L1"}), DoOnSecondSide({"SEC F-PLN", key}), Pass(1);
    Do({"SEC F-PLN", "L4"});
    ASSERT_EQ(Plan(), planned) << key;
  }
}

TEST_F(TwoSides, EachHasItsOwnListsOfProcedures) {
  Do({"INIT", "CLR>R1", "EDDF/EDDF>R1", "F-PLN"}), Departures(), Choose("25C"), Press("EXEC");
  const std::string sids = Screen();
  DoOnSecondSide({"F-PLN", "L6", "R1", "NEXT PAGE", "DOWN"});
  ShowPage("SID");
  EXPECT_EQ(Screen(), sids);
  // Read before the other side scrolls again, because L3 must choose the name that stood on this
  // side's own line. The first character of the line does not belong to the name.
  const std::string second = Left(3).substr(1);
  DoOnSecondSide({"DOWN"}), Press("L3");
  EXPECT_EQ(SetData.SidName, second);
}

}  // namespace
