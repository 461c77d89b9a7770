// What the keys take beside a row. What is not allowed there changes nothing, and no EXEC is lit for it.
#include <string>
#include <utility>

#include "tests/plan/flight_to_vienna.h"

namespace {

class Entries : public FlightToVienna {
 protected:
  // Behind WUR, in the cruise, with LNZ on the way to the alternate as well.
  void SetUp() override {
    FlightToVienna::SetUp();
    Do({"INIT", "LHBP>L2", "R6"});
    plan.AltnLegs.Add(Leg("LNZ"));
    Overfly("WUR", 110), Pass(12);
    ASSERT_EQ(flight.FromLeg.Ident, "WUR");
  }

  static std::string Legs() {
    std::string text;
    for (int row = 0; row <= plan.FlightLegs.Last(); ++row) {
      const LegRec& leg = plan.FlightLegs[row];
      text += leg.Ident.Str() + " " + std::to_string(leg.Code) + " " + std::to_string(leg.Speed) + " " +
              std::to_string(std::min(leg.AltCstr, 0.0F)) + "\n";
    }
    for (const RouteExtraRec& row : plan.RouteExtra) text += row.Via.Str() + "." + row.To.Str() + "\n";
    return text + std::to_string(flight.HoldData.InboundCourse);
  }
  // Scrolls F-PLN until the row stands on line 1, for the time given.
  void ShowRow(const std::string& row, int time) {
    side.LegsScroll = -1;
    while (time > 0 && side.LegsScroll < 20) {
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
    EXPECT_FALSE(ifexec()) << entry << " " << key;
  }
};

TEST_F(Entries, AreNotAllowedBesideRowsThatCannotTakeThem) {
  const struct {
    const char* row;
    int time;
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
        ASSERT_NO_FATAL_FAILURE(ShowRow(c.row, c.time));
        ExpectRefused(entry, key);
        EXPECT_THAT(Scratchpad(), testing::HasSubstr("NOT ALLOWED")) << entry << " " << key;
      }
    }
  }
}

TEST_F(Entries, BeginNoChangeWhenTheyAreMistyped) {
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
               {{"SEC F-PLN", "L1"}, "XXXXX", "L3"},
               {{"SEC F-PLN", "L1", "L@DKB"}, "XXXXX", "R3"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::PrintToString(c.way));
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
    ASSERT_EQ(Left(3) + Left(4), std::string("HOLD R") + c.fix) << Screen();
    while (Scratchpad() != "CLR") Press("CLR"), Pass(0.5);  // a message may have to go first
    Press(c.key), Pass(0.5);
    EXPECT_EQ(Ahead(), c.ahead) << Screen();
    EXPECT_FALSE(flight.HoldData.Active);
    EXPECT_EQ(Scratchpad(), "");
  }
}

}  // namespace
