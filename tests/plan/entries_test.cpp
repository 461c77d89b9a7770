// What the keys take beside a row. What is not allowed there changes nothing, and no EXEC is lit for it.
#include <string>
#include <utility>

#include "mcdu/state/cockpit.h"
#include "tests/plan/flight_to_vienna.h"

namespace {

class Entries : public FlightToVienna {
 protected:
  // Behind WUR, in the cruise, with LNZ on the way to the alternate as well.
  void SetUp() override {
    FlightToVienna::SetUp();
    Do({"INIT", "LHBP>L2", "R6"});
    // LNZ now stands in the plan twice, which is why the cases below ask for its second showing.
    plan.AltnLegs.Add(Leg("LNZ"));
    Overfly("WUR", 110), Pass(12);
    ASSERT_EQ(flight.FromLeg.Ident, "WUR");
  }

  static std::string Legs() {
    std::string text;
    for (int row = 0; row <= plan.FlightLegs.Last(); ++row) {
      const LegRec& leg = plan.FlightLegs[row];
      // Altitude limits above zero are written as 0, so a change between two of them does not show
      // in this text.
      text += leg.Ident.Str() + " " + std::to_string(leg.Code) + " " + std::to_string(leg.Speed) + " " +
              std::to_string(std::min(leg.AltCstr, 0.0F)) + "\n";
    }
    for (const RouteExtraRec& row : plan.RouteExtra) text += row.Via.Str() + "." + row.To.Str() + "\n";
    return text + std::to_string(flight.HoldData.InboundCourse);
  }
  // Scrolls F-PLN until the row stands on line 1, for the time given.
  void ShowRow(const std::string& row, int time) {
    // The loop scrolls before it looks, so it has to begin one short of the top.
    side.LegsScroll = -1;
    while (time > 0 && side.LegsScroll < 30) {
      ++side.LegsScroll;
      ShowPage("LEGS");
      time -= Left(1) == row;
    }
    ASSERT_EQ(Left(1), row);
  }
  void ExpectRefused(const std::string& entry, const std::string& key) {
    const std::string before = Legs();
    Put(entry, key), Pass(0.5);
    EXPECT_EQ(Legs(), before) << entry << " " << key << Screen();
    // Holds only if no change was waiting before the entry, so callers confirm or avoid changes
    // first.
    EXPECT_FALSE(ifexec()) << entry << " " << key;
  }
};

TEST_F(Entries, AreNotAllowedBesideRowsThatCannotTakeThem) {
  const struct {
    const char* row;
    int time;
    // The gap is the one row here whose left key is not tried with CLR, because CLR beside a gap
    // closes it.
    Keys left, right;
  } cases[] = {{"WUR", 1, {"ERL", "220/150", "OVFY", "CLR"}, {"220/150", "CLR"}},  // behind the aircraft
               {"(T/D)", 1, {"ERL", "220/150", "OVFY", "CLR"}, {"220/150", "CLR"}},
               {"LNZ", 2, {"ERL", "220/150", "OVFY", "CLR"}, {"220/150", "CLR"}},  // on the way to the alternate
               {"---F-PLN DISCONTINUITY", 1, {"220/150", "OVFY"}, {"220/150", "CLR"}},
               {"----- END OF F-PLN", 1, {"220/150", "OVFY", "CLR"}, {"220/150", "CLR"}}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.row);
    for (const auto& [key, entries] : {std::pair("L1", c.left), {"R1", c.right}}) {
      for (const std::string& entry : entries) {
        // An ASSERT inside a helper leaves just the helper; this wrapper ends the test too, before
        // keys are pressed beside the wrong row.
        ASSERT_NO_FATAL_FAILURE(ShowRow(c.row, c.time));
        ExpectRefused(entry, key);
        EXPECT_THAT(Scratchpad(), testing::HasSubstr("NOT ALLOWED")) << entry << " " << key;
      }
    }
  }
}

TEST_F(Entries, RowsBehindThePlanHaveNoRevisions) {
  const struct {
    const char* row;
    int time;
    const char* page;
  } cases[] = {{"WUR", 1, "LRWPT"},  // passed last
               {"LOWW16", 1, "LRDEST"},
               {"SNU", 1, "LEGS"},  // of the missed approach
               {"----- END OF F-PLN", 1, "LEGS"},
               {"LOWW", 1, "LRDEST"},
               {"LNZ", 2, "LEGS"},  // on the way to the alternate
               {"LHBP", 1, "LEGS"}};
  // The approach brings the runway row LOWW16 and the missed approach with SNU.
  Arrivals(), Choose("ILS16"), Press("EXEC"), Pass(1);
  // The second round expects the same pages from the secondary plan.
  for (const bool secondary : {false, true}) {
    if (secondary) Do({"SEC F-PLN", "L1"});
    for (const auto& c : cases) {
      SCOPED_TRACE(c.row);
      ASSERT_NO_FATAL_FAILURE(ShowRow(c.row, c.time));
      // Where no page may open, the right key is tried before the left one. The refusal and the
      // page are then checked together.
      if (c.page == std::string("LEGS")) Put("", "R1"), Pass(0.5);
      Put("", "L1"), Pass(0.5);
      EXPECT_EQ(side.CurrentPage, c.page);
      EXPECT_EQ(Scratchpad() == "NOT ALLOWED", side.CurrentPage == "LEGS") << Scratchpad();
    }
  }
}

TEST_F(Entries, BeginNoChangeWhenTheyAreMistyped) {
  // The keys in way lead to the page; the entry then has to be refused there. The order matters:
  // the case with 400 inserts the hold at DKB that the case with 9/40 opens by its HOLD R row.
  const struct {
    Keys way;
    const char *entry, *key;
  } cases[] = {{{"F-PLN"}, "XXXXX", "L3"},
               {{"F-PLN"}, "DKB/999/10", "L3"},
               {{"F-PLN", "L@DKB"}, "XXXXX", "R3"},
               {{"F-PLN", "L@DKB"}, "XXXX", "R4"},
               {{"F-PLN", "L@DKB", "R5"}, "", "R6"},
               {{"F-PLN", "L@DKB", "L3", "R6", "F-PLN", "L@HOLD R"}, "400", "L1"},
               {{"F-PLN", "L@HOLD R"}, "9/40", "L3"},
               {{"F-PLN", "L6", "R1", "NEXT PAGE"}, "", "L5"},
               {{"DIR"}, "XXXXX", "L1"},
               {{"DIR"}, "EDDF25C", "L1"},
               {{"SEC F-PLN", "L1"}, "XXXXX", "L3"},
               {{"SEC F-PLN", "L1", "L@DKB"}, "XXXXX", "R3"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::PrintToString(c.way));
    // The search for a row such as L@DKB scrolls downwards, so it has to start at the top.
    side.LegsScroll = 0;
    Do(c.way), Pass(0.5);
    ExpectRefused(c.entry, c.key);
  }
  for (const char* page : {"ROUTE", "LRPPOS", "LRORIG"}) {
    ShowPage(page), Pass(0.5);
    ExpectRefused("XXXXX", page == std::string("ROUTE") ? "R4" : "R3");
  }
}

TEST_F(Entries, ClrBesideAnyRowOfAHoldRemovesTheHold) {
  // Each case goes on with the plan the last one left: once DKB has been flown over, the hold at
  // MAH comes next.
  const struct {
    const char* fix;
    bool flown;
    const char *key, *ahead;
  } cases[] = {{"DKB", false, "L3", "DKB MAH LNZ --- LOWW "},
               {"DKB", false, "L4", "DKB MAH LNZ --- LOWW "},
               {"DKB", true, "L3", "MAH LNZ --- LOWW "},
               {"MAH", true, "L4", "LNZ --- LOWW "}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.fix + std::string(c.key));
    Do({"F-PLN", std::string("L@") + c.fix, "L3", "R6"}), Pass(0.5);
    if (c.flown) Overfly(c.fix, 110);
    ASSERT_EQ(flight.HoldData.Active, c.flown);
    Press("F-PLN"), Pass(0.5);
    // The hold takes two rows, HOLD R and its fix. CLR beside the fix row has to remove the hold
    // and keep the fix: DKB stays ahead if it was not flown yet.
    ASSERT_EQ(Left(3) + Left(4), std::string("HOLD R") + c.fix) << Screen();
    while (Scratchpad() != "CLR") Press("CLR"), Pass(0.5);  // a message may have to go first
    Press(c.key), Pass(0.5);
    EXPECT_EQ(Ahead(), c.ahead) << Screen();
    EXPECT_FALSE(flight.HoldData.Active);
    EXPECT_EQ(Scratchpad(), "");
  }
}

TEST_F(Entries, TheLastLineOfHoldDoesWhatItReads) {
  // What becomes of the hold: it stays in the plan, it is being left with HoldExit set, or it is
  // removed.
  enum Hold { stays, isLeft, goes };
  const struct {
    bool changed, flown;
    const char *key, *prompt;
    Hold hold;
  } cases[] = {{true, false, "L6", "{F-PLN", stays},  {true, true, "L6", "{F-PLN", stays},
               {true, false, "R6", "INSERT*", stays}, {true, true, "R6", "INSERT*", stays},
               {false, true, "R6", "EXIT*", isLeft},  {false, true, "L6", "{ERASE", goes},
               {false, false, "R6", "MODIFY*", goes}, {false, false, "L6", "{ERASE", goes}};
  // Kept to put the plan back for each case, since some cases remove the hold and others fly past
  // DKB.
  const List<LegRec> legs = plan.FlightLegs;
  const int16_t active = SetData.ActiveLeg;
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.prompt) + (c.flown ? " flown" : ""));
    plan.FlightLegs = legs;
    SetData.ActiveLeg = active;
    flight.FromLeg = {};
    flight.HoldData = {};
    PlaceAircraft(Leg("WUR").Lat, Leg("WUR").Lon, 110, 33000), Pass(0.5);
    Do({"F-PLN", "L@DKB", "L3", "R6", "F-PLN", "L@HOLD R"}), Pass(0.5);
    // A new inbound course is what turns the prompts from ERASE and MODIFY or EXIT into F-PLN and
    // INSERT.
    if (c.changed) Do({"090>L1"}), Pass(0.5);
    if (c.flown) Overfly("DKB", 110);  // while the page is open
    ASSERT_EQ(flight.HoldData.Active, c.flown);
    ASSERT_EQ(c.key[0] == 'L' ? Left(6) : Right(6), c.prompt) << Screen();
    Press(c.key), Pass(0.5);
    // A change is still waiting only where the page was left by F-PLN; INSERT has confirmed it.
    EXPECT_EQ(ifexec(), c.changed && c.key[0] == 'L');
    EXPECT_EQ(flight.HoldExit != 0, c.hold == isLeft);
    // A hold that is being left stays armed for now, unlike one that was erased.
    EXPECT_EQ(flight.HoldData.Armed != 0, c.hold != goes) << Ahead();
    // Confirms what may still wait, so that the next case does not begin with a change pending.
    exec(Exec::confirm);
    flight.HoldExit = 0;
  }
}

TEST_F(Entries, InsertOnHoldStaysOneWhenTheOtherSideHasConfirmedTheChange) {
  cockpit.SlowPoll = true;  // the other side has a screen of its own
  Do({"F-PLN", "L@DKB", "L3"});
  ASSERT_EQ(Right(6), "INSERT*");
  // Once the other side has confirmed, the hold counts as unchanged, and R6 would read MODIFY and
  // remove it. It has to act as the INSERT still shown here: the second DKB and the gap are the
  // hold.
  DoOnSecondSide({"F-PLN", "R6"}), Press("R6");
  EXPECT_EQ(Ahead(), "DKB DKB --- MAH LNZ --- LOWW ");
}

}  // namespace
