// INIT and IRS INIT: a flight is opened.
#include "mcdu/common/unit.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

namespace {

// One byte, not UTF-8, and a string so that it can be joined with literals.
const std::string kDegree(1, '\xB0');

// An entry still required shows one box for each character, so the count is part of what is
// tested.
std::string Boxes(size_t count) {
  return std::string(count, kBox);
}

class Init : public Unit {
 protected:
  void SetUp() override {
    Unit::SetUp();
    Press("INIT");
  }
};

TEST_F(Init, AsksForWhatIsMissing) {
  EXPECT_EQ(Title(), "INIT");
  EXPECT_EQ(Left(1), Boxes(8));
  EXPECT_EQ(Left(2), "----/--------");
  EXPECT_EQ(Left(5), Boxes(3));
  EXPECT_EQ(Left(6), Boxes(5) + "/" + Boxes(3));
  EXPECT_EQ(Right(1), Boxes(4) + "/" + Boxes(4));
  EXPECT_EQ(Right(2), "REQUEST");
  EXPECT_EQ(Right(6), "36090");
}

TEST_F(Init, OpensAFlight) {
  Enter("EDDF/LSZH", "R1");
  EXPECT_EQ(Right(1), "EDDF/LSZH") << Screen();
  EXPECT_EQ(Scratchpad(), "");
  // No route yet, hence the discontinuity before the destination.
  EXPECT_EQ(Plan(), "--- LSZH ");
  EXPECT_EQ(SetData.OrigElevation, 364);
  Enter("LSGG/XYZ", "L2");
  Press("L6");  // the route to it is not wanted
  Enter("LSGX", "L2");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  ShowPage("INIT");
  EXPECT_EQ(Left(2), "LSGG/LSZHLSGG01");
  Enter("DLH1184", "L3");
  EXPECT_EQ(Left(3), "DLH1184");
  Enter("15.3", "L5");
  Press("L5");
  EXPECT_EQ(Left(5), "15.3") << "a key without an entry leaves it";
  Enter("350", "L6");
  // The temperature is that of the standard atmosphere, 15 degrees less 1.98 for each 1000 ft: 15
  // - 69.3 = -54.3, shown as -54.
  EXPECT_EQ(Left(6), "FL350/-54" + kDegree);

  // With an empty scratchpad CLR writes "CLR" there, and the next line key deletes its field.
  Press("CLR");
  Press("L3");
  EXPECT_EQ(Left(3), Boxes(8));
  Press("CLR");
  Press("L5");
  EXPECT_EQ(Left(5), Boxes(3));
  // Zero is a cost index like others and must not be taken for a missing one.
  Enter("0", "L5");
  EXPECT_EQ(Left(5), "0");

  Press("R3");  // aligned at once
  Press("R3");
  EXPECT_EQ(Title(), "IRS INIT");
  // The airport's position and not the aircraft's: .0333 degrees are 1.998 minutes, cut to 01.9,
  // while the aircraft's .0379 would give 02.2.
  EXPECT_EQ(Left(2), "50" + kDegree + "01.9N");
  EXPECT_EQ(Right(2), "008" + kDegree + "34.2E");
  Press("L6");
  EXPECT_EQ(Title(), "INIT");
  EXPECT_EQ(Right(2), "");
}

TEST_F(Init, FromToTakesOneAirportOrBoth) {
  // Each step starts from the result of the one before, so their order matters. A single airport
  // completes a pair that lacks its destination but begins a new one when both are there; with a
  // slash in front it replaces the destination. A wrong airport leaves both as they were.
  const struct {
    const char *entry, *shown, *scratchpad;
  } steps[] = {{"EDDF", "EDDF/\b\b\b\b", ""},
               {"EDDM", "EDDF/EDDM", ""},
               {"/EDDH", "EDDF/EDDH", ""},
               {"EDDF/EDDS", "EDDF/EDDS", ""},
               {"", "EDDF/EDDS", "EDDS"},
               {"QQQQ", "EDDF/EDDS", "*NOT IN DATA BASE*"},
               {"/QQQQ", "EDDF/EDDS", "*NOT IN DATA BASE*"},
               {"QQQQEDDM", "EDDF/EDDS", "*NOT IN DATA BASE*"},
               {"LSZH", "LSZH/\b\b\b\b", ""},
               {"EGLLLFPG", "EGLL/LFPG", ""}};
  for (const auto& step : steps) {
    // A copied airport or a message may be left from the last step, and Enter would type behind
    // it.
    side.ScratchText.clear();
    Enter(step.entry, "R1");
    EXPECT_EQ(Right(1), step.shown) << step.entry;
    EXPECT_EQ(Scratchpad(), step.scratchpad) << step.entry;
  }
  Press("CLR");
  Press("R1");
  EXPECT_EQ(Right(1), "\b\b\b\b/\b\b\b\b");
  EXPECT_EQ(Plan(), "");
}

TEST_F(Init, InFlightAKeyPressedTwiceOrAMistypedPairLeavesTheFlight) {
  Press("R3");
  Enter("EDDFLSZH1", "L1");
  Press("EXEC");
  PlaceAircraft(49.2, 8.6, 180, 20000), Pass(2);
  // Next to last, so flown() below compares the last two legs along with the name and the
  // airports.
  SetData.ActiveLeg = static_cast<int16_t>(plan.FlightLegs.Last() - 1);
  ShowPage("INIT");
  const auto flown = [this] { return Left(1) + " " + Right(1) + " " + Plan(SetData.ActiveLeg); };
  const std::string before = flown();
  // The first press copies the field into the scratchpad, the second enters that copy, which must
  // change nothing.
  for (const auto& [key, copied] : {std::pair{"L1", "EDDFLSZH1"}, {"R1", "LSZH"}}) {
    side.ScratchText.clear();
    Press(key);
    EXPECT_EQ(Scratchpad(), copied);
    Press(key);
    EXPECT_EQ(flown() + Scratchpad(), before) << key;
  }
  for (const char* pair : {"EDDM/QQQQ", "EDDMQQQQ", "QQQQ/EDDM", "EDDF/QQQQ"}) {
    Enter(pair, "R1");
    EXPECT_EQ(flown() + Scratchpad(), before + "*NOT IN DATA BASE*") << pair;
  }
  // The same text as R1 copied above, but typed by hand it starts a new pair and drops the
  // destination.
  Enter("LSZH", "R1");
  EXPECT_EQ(Right(1), "LSZH/" + Boxes(4)) << "typed, it is meant";
}

TEST_F(Init, InFlightAKeyWithoutAnEntryLeavesTheRoute) {
  Press("R3");
  const auto place = [this](double altitude) {
    PlaceAircraft(49.2, 8.6, 180, altitude), Pass(2);
    // Messages can come back during the flight; up to five are cleared before the page is opened
    // with an empty scratchpad.
    for (int messages = 0; messages < 5 && !Scratchpad().empty(); ++messages) Press("CLR"), Pass(0.5);
    ShowPage("INIT"), side.ScratchText.clear();
  };
  // Gives the scratchpad and, if the key has changed the plan, a blank and the new plan. Thus "NOT
  // ALLOWED" alone also says that the legs stayed.
  const auto press = [this] {
    const std::string before = Plan();
    Put("", "L1"), Pass(1);
    return Scratchpad() + (Plan() == before ? "" : " " + Plan());
  };
  Enter("EDDF/LSZH", "R1"), InsertFixes({"NATOR"}), exec(Exec::confirm);
  place(20000);
  EXPECT_EQ(press(), "NOT ALLOWED");
  SetData.CoRouteName = "EDDFLSZH0A";  // as the route finder names them
  EXPECT_EQ(press(), "EDDFLSZH0A");

  Press("SEC F-PLN"), Press("R1"), Put("EDDF/LSZH", "R1");
  ASSERT_TRUE(plan.SecondaryShown);
  EXPECT_EQ(press(), " ANEKI HERBI NATOR LSZH ") << "it is not flown";
  // Another pair and then the first again start the flown plan over. A runway alone is not a route
  // yet, so the key may still fetch one in flight.
  Press("INIT"), Put("EDDM/LSZH", "R1"), Put("EDDF/LSZH", "R1");
  Departures(), Choose("25C"), Press("R6"), Press("EXEC"), ShowPage("INIT");
  EXPECT_THAT(press(), testing::EndsWith(" ANEKI HERBI NATOR LSZH ")) << "there was none yet";
}

TEST_F(Init, ANewDestinationCanBeErased) {
  Enter("EDDF/EDDM", "R1");
  InsertFixes({"WUR", "DKB"});
  // Filled by hand, so that erasing has to bring back the missed approach and the data beside the
  // legs too, not just the legs.
  plan.MissedLegs.Add(plan.FlightLegs[1]);
  plan.RouteExtra.Resize(1);
  plan.RouteExtra[1].To = "DKB";
  // Confirmed first, so that the erasing below returns to this plan.
  exec(Exec::confirm);
  Enter("/EDDH", "R1");
  EXPECT_EQ(Plan(), "WUR DKB --- EDDH ");
  EXPECT_TRUE(plan.MissedLegs.Empty());
  ShowPage("LEGS");  // the F-PLN key would confirm it
  Press("L6");
  EXPECT_EQ(Plan(), "WUR DKB --- EDDM ");
  EXPECT_EQ(SetData.DestIcao, "EDDM");
  EXPECT_EQ(plan.MissedLegs.Last(), 1);
  EXPECT_EQ(plan.RouteExtra[1].To, "DKB");
}

TEST_F(Init, CruiseLevelAndTemperature) {
  Enter("EDDF/LSZH", "R1");
  // The steps build on each other: 330 alone brings back the standard -50 after -52, and /-48
  // keeps the level. 350/-10 is taken in spite of its message, 999 is not. The eleven digits do
  // not fit into 32 bits and must still be refused. The letters C, L, R delete as the key does.
  const struct {
    const char *entry, *shown, *message;
  } steps[] = {{"FL350", "FL350/-54", ""},
               {"31000", "FL310/-46", ""},
               {"330/-52", "FL330/-52", ""},
               {"330", "FL330/-50", ""},
               {"/-48", "FL330/-48", ""},
               {"350/-10", "FL350/-10", "ENTRY OUT OF RANGE"},
               {"ABC", "FL350/-10", "NOT ALLOWED"},
               {"999", "FL350/-10", "ENTRY OUT OF RANGE"},
               {"99999999999", "FL350/-10", "ENTRY OUT OF RANGE"},
               {"CLR", "\b\b\b\b\b/\b\b\b", ""}};
  for (const auto& step : steps) {
    Enter(step.entry, "L6");
    // Boxes have no degree sign, a temperature has one.
    EXPECT_EQ(Left(6), *step.shown == '\b' ? step.shown : step.shown + kDegree) << step.entry;
    Pass(0.3);
    EXPECT_EQ(Scratchpad(), step.message) << step.entry;
    if (*step.message) Press("CLR");
    // One CLR may uncover more text, which would get into the next entry.
    if (!Scratchpad().empty()) Press("CLR");
  }
}

TEST_F(Init, AnAcceptedLevelOrTemperatureLeavesNoRefusal) {
  Enter("EDDF/LSZH", "R1"), Pass(0.5);
  Enter("350", "L6"), Pass(0.5);
  const struct {
    const char *page, *key, *refused, *answer, *accepted, *shown;
  } cases[] = {{"INIT", "L6", "999", "ENTRY OUT OF RANGE", "240", "FL240/-32\xB0"},
               {"INIT", "L6", "ABC", "NOT ALLOWED", "/-60", "FL240/-60\xB0"},
               {"INIT", "L6", "350/-10", "ENTRY OUT OF RANGE", "230/-40", "FL230/-40\xB0"},
               {"PROG", "L1", "999", "ENTRY OUT OF RANGE", "250", "FL250"}};
  for (const bool aligned : {false, true}) {  // until then a message waits
    flight.IrsAligned = aligned;
    // Long enough for the alignment warning to appear, as the test of that warning shows; then the
    // scratchpad is emptied for the entries.
    Pass(21), side.ScratchText.clear();
    for (const auto& c : cases) {
      SCOPED_TRACE(c.accepted);
      ShowPage(c.page), Pass(0.5);
      side.ScratchText.clear();
      Enter(c.refused, c.key), Pass(0.5);
      EXPECT_EQ(Scratchpad(), c.answer);
      // Pauses between the letters give an old refusal the time to come back into the entry.
      for (const char letter : std::string(c.accepted)) Type({letter}), Pass(0.5);
      Press(c.key), Pass(0.5);
      // The digit of the key is the row: "L6" gives 6.
      EXPECT_EQ(Left(c.key[1] - '0'), c.shown);
      Pass(21);
      // The refusal must be gone for good, while the warning that waited comes back as long as the
      // IRS is not aligned.
      EXPECT_EQ(Scratchpad(), aligned ? "" : "&amALIGN IRS");
    }
  }
}

TEST_F(Init, TheRouteToAnAlternateLeavesTheRoutesName) {
  for (const char* airports : {"", "EDDF/LSZH"}) {
    if (*airports) Put(airports, "R1"), Pass(0.5);
    // Compared with itself, so the test holds both without a route and with one.
    const std::string route = Left(1);
    Put("EDDM", "L2"), Pass(0.5);
    ShowPage("INIT"), Pass(0.5);
    EXPECT_EQ(Left(1), route) << airports;
  }
  EXPECT_EQ(Left(2), "EDDM/LSZHEDDM01");
}

TEST_F(Init, TropopauseHasLimits) {
  const struct {
    const char* entry;
    // 25000 is refused and 25001 taken, so the lower limit itself is outside. After a refusal the
    // altitude before it stays.
    int altitude;
  } steps[] = {{"25000", 36090}, {"25001", 25001}, {"65000", 25001}, {"39000", 39000}, {"ABC", 39000}};
  for (const auto& step : steps) {
    side.ScratchText.clear();
    Enter(step.entry, "R6");
    EXPECT_EQ(entries.TropoAlt, step.altitude) << step.entry;
    // If the value held equals the typed number, the entry was accepted and no message may stand.
    // "ABC" counts as 0 and never matches.
    EXPECT_EQ(Scratchpad(), entries.TropoAlt == std::atoi(step.entry) ? "" : "NOT ALLOWED") << step.entry;
  }
}

class AutoAlign : public Unit {
  // In Prepare, because the setting has to be there when the unit starts.
  void Prepare() override { WriteFile("mcdu.ini", "autoalign=on\n"); }
};

TEST_F(AutoAlign, TakesAMomentOnThePage) {
  ASSERT_TRUE(settings.AutoAlign);
  Press("INIT");
  // Between 4 and 7 seconds on the page the request must vanish without a key.
  Pass(4);
  EXPECT_EQ(Right(2), "REQUEST");
  Pass(3);
  EXPECT_EQ(Right(2), "");
}

TEST_F(Unit, TheAlignmentWarningFollowsTheFlightAndLeavesTheScratchpad) {
  flight.IrsAligned = false;
  Pass(21);
  ASSERT_EQ(Scratchpad(), "&amA/C POS INVALID");
  // With an origin the warning changes its text, and once aligned it goes without CLR.
  SetData.OrigIcao = "EDDF";
  Pass(21);
  EXPECT_EQ(Scratchpad(), "&amALIGN IRS");
  flight.IrsAligned = true;
  Pass(21);
  EXPECT_EQ(Scratchpad(), "");
}

TEST_F(Unit, WhatIsTypedOnThePcKeyboardOverAMessageStaysWhole) {
  Press("INIT"), Enter("QQQQ/QQQR", "R1");
  ASSERT_EQ(Scratchpad(), "*NOT IN DATA BASE*");
  // Goes straight to the form and not through the panel's keys. The first letter has to replace
  // the message without being lost.
  for (const char key : std::string("AZA152")) Form_KeyDown(key, 0);
  EXPECT_EQ(Scratchpad(), "AZA152");
}

}  // namespace
