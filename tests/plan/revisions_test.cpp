// The lateral revisions and the pages that they lead to: airways, holds and alternates.
#include <random>

#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/flightplan/airway_point.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/routes/airway_choices.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "tests/plan/plan_in_flight.h"

namespace {

using testing::HasSubstr;
using testing::StartsWith;

// The plan as Plan() prints it: the idents in flying order, "---" for a gap and a space behind
// each entry. The tests compare whole strings, so the space at the end belongs to it.
const std::string kPlanned = "SULUS MABOD NERDU STO --- LOWW ";

// The helpers build on each other: Open finds a row on LEGS and presses the key beside it, HoldAt
// goes on from there to the hold page, and Give types on whichever page is current. They share
// side.LegsScroll, side.ScratchText and side.CurrentPage, so the order of the calls in a test
// matters.
class Revisions : public PlanInFlight {
 protected:
  // Unit::SetUp is named directly, so a SetUp of PlanInFlight would not run here. Fly gets the
  // fixes from the last to the first, and the assertion makes sure that they came out in flying
  // order before a test relies on them.
  void SetUp() override {
    Unit::SetUp();
    Fly("EDDF/LOWW", {"STO", "NERDU", "MABOD", "SULUS"});
    aircraft.AcMagHdg = 77.4;
    ASSERT_EQ(Plan(), kPlanned);
  }

  // The left key beside the first line of LEGS that shows the text, with an empty scratchpad.
  void Open(const std::string& text) {
    side.ScratchText.clear();
    // LEGS is drawn again for each scroll position, because Left(1) reads the screen. The first
    // match wins: for a fix with a hold that is the fix itself and not the hold behind it. FAIL
    // leaves only this helper, so after a miss the test goes on from the wrong page.
    for (side.LegsScroll = 0; side.LegsScroll < 30; ++side.LegsScroll) {
      ShowPage("LEGS");
      if (Left(1) == text) return Press("L1");
    }
    FAIL() << text << " is not on LEGS";
  }
  // The entry, and the page as its next refresh shows it. Returns the answer in the scratchpad.
  std::string Give(const std::string& entry, const std::string& key) {
    side.ScratchText = entry;
    Press(key);
    // The key may have led to another page, so the page that is current now is drawn, not the one
    // on which the key was pressed.
    ShowPage(side.CurrentPage);
    return side.ScratchText;
  }
  // This works only for a waypoint, since the pages of the origin and the destination have no
  // <HOLD at L3. The hold is merely proposed at this point; the tests press R6 to confirm it.
  void HoldAt(const std::string& ident) {
    Open(ident);
    Press("L3");
  }
  // Three rows of the HOLD page in one string: the first three characters of row 1, the turn, and
  // the pair in row 3. For NERDU this gives "110 L 1.0/---".
  std::string Pattern() const { return Left(1).substr(0, 3) + " " + Left(2) + " " + std::string(Trim(Left(3))); }
  void Erase() {
    side.ScratchText.clear();
    ShowPage("LEGS");
    // Without {ERASE on the page the helper stops before it presses L6, so a call also proves that
    // the edits before it had left a modification open.
    ASSERT_EQ(Left(6), "{ERASE") << Screen();
    Press("L6");
  }
  void ChooseAlternate(const std::string& icao) {
    ShowPage("ALTERN");
    Give(icao, "L1");
    Press("R6");
  }
};

TEST_F(Revisions, EachPointOfThePlanHasItsPage) {
  // Only the fix between the airports offers a hold, and only the destination offers an arrival. A
  // visit that ends with L6 must not open a modification, hence the check of ifexec() at the end
  // of the loop.
  const struct {
    const char *row, *page, *left3, *right1;
  } cases[] = {{"EDDF", "LRORIG", "", ""}, {"NERDU", "LRWPT", "<HOLD", ""}, {"LOWW", "LRDEST", "", "ARRIVAL>"}};
  for (const auto& c : cases) {
    Open(c.row);
    EXPECT_EQ(side.CurrentPage, c.page);
    EXPECT_THAT(screen.PageText, HasSubstr(std::string("[pag]&gr") + c.row));
    EXPECT_EQ(Left(3), c.left3);
    EXPECT_EQ(Right(1), c.right1);
    EXPECT_EQ(Left(4), "") << "no alternate to enable";
    // The two answers are joined, so a message from either key makes the comparison fail.
    EXPECT_EQ(Give("", "R2") + Give("", "L4"), "") << "unused keys are silent";
    Press("L6");
    EXPECT_EQ(side.CurrentPage, "LEGS");
    EXPECT_FALSE(ifexec());
  }
}

TEST_F(Revisions, AnOffsetTakesEitherSpelling) {
  const struct {
    // The cases run one after the other on the same leg. A number without a letter counts to the
    // right, so "2.5" becomes R2, and the two refused entries behind it must leave that R2
    // standing.
    const char *entry, *shown, *answer;
  } cases[] = {{"3L", "L3", ""},  {"R12", "R12", ""},         {"L4", "L4", ""},
               {"2.5", "R2", ""}, {"X", "R2", "NOT ALLOWED"}, {"40000", "R2", "NOT ALLOWED"}};
  Open("MABOD");
  for (const auto& c : cases) {
    EXPECT_EQ(Give(c.entry, "L2"), c.answer);
    EXPECT_EQ(Left(2), c.shown) << c.entry;
  }
  Give("CLR", "L2");
  EXPECT_EQ(Leg("MABOD").Offset, 0);
  EXPECT_FALSE(ifexec());
}

TEST_F(Revisions, TheNextWaypointGoesBehindTheRevisedOneEvenAfterATypingError) {
  Open("SULUS");
  // The refused entries come first, on the page that stays open. The unit must still know which
  // row is being revised, so that OSPUL lands behind SULUS. From the page of the origin, SPESA
  // then goes in front of the first fix.
  EXPECT_EQ(Give("", "R3"), "NOT ALLOWED");
  EXPECT_THAT(Give("QQQQQ", "R3"), HasSubstr("NOT IN DATA BASE"));
  Give("OSPUL", "R3");
  Open("EDDF");
  Give("SPESA", "R3");
  EXPECT_EQ(Plan(), "SPESA SULUS OSPUL MABOD NERDU STO --- LOWW ");
}

TEST_F(Revisions, AirwaysAreStrungFromAWaypoint) {
  Open("SULUS");
  Press("R5");
  EXPECT_EQ(Give("UL9", "L1"), "NOT IN DATABASE");
  EXPECT_EQ(Give("UZ669", "L1"), "");
  EXPECT_EQ(Give("UM867", "L2"), "UM867") << "row 1 has no end yet";
  // LNZ lies on UM867, as the plan below shows, and SULUS is the point where the airway is
  // entered. Neither can end the row, so INSERT* does not appear yet.
  for (const char* wrong : {"LNZ", "SULUS"}) EXPECT_EQ(Give(wrong, "R1"), "AWY/WPT INVALID");
  EXPECT_EQ(Right(6), "");
  Give("DKB", "R1");
  Give("UM867", "L2");
  Give("ABLOM", "R2");
  EXPECT_EQ(Left(1) + Right(1) + Left(2) + Right(2) + Right(6), "UZ669DKBUM867ABLOMINSERT*") << Screen();
  Press("R6");
  // UZ669 brings WUR, OSPUL and DKB, UM867 goes on from DKB with WLD up to ABLOM, and the old plan
  // follows from MABOD. DKB belongs to both airways but is inserted once, under the name of the
  // one that leads to it.
  EXPECT_EQ(Plan(), "SULUS WUR OSPUL DKB WLD OTT CHIEM SBG MATIG LNZ ABLOM MABOD NERDU STO --- LOWW ");
  EXPECT_EQ(Leg("DKB").Name, "/awUZ669");
  EXPECT_EQ(Leg("WLD").Name, "/awUM867");
  EXPECT_EQ(Left(1), "DKB") << "scrolled on by the first airway";
  Erase();

  // The rows typed before the erase must not come back with the page. With nothing typed, R6 is
  // refused and the plan stays as it was.
  Open("SULUS");
  Press("R5");
  EXPECT_EQ(Left(2) + Right(1), "") << "every visit begins empty";
  EXPECT_EQ(Give("", "R6"), "NOT ALLOWED");
  EXPECT_EQ(Plan(), kPlanned);
}

TEST_F(Revisions, AnAirwayToTheNextWaypointLeavesItsConstraint) {
  Open("SULUS");
  // FL120 is kept as -12000. OSPUL is now the next waypoint, and the airway row below ends on it
  // too: only WUR may be added, and the leg that carries the constraint must survive.
  Give("OSPUL/FL120", "R3");
  Open("SULUS");
  Press("R5");
  Give("UZ669", "L1");
  Give("OSPUL", "R1");
  Press("R6");
  UpdateGuidance();
  EXPECT_THAT(Plan(), StartsWith("SULUS WUR OSPUL MABOD"));
  EXPECT_EQ(Leg("OSPUL").AltCstr, -12000);

  // From WUR the first row adds nothing, because OSPUL follows already. The second row must still
  // begin at OSPUL, or DKB would land in front of it.
  Open("WUR"), Press("R5");
  Give("UZ669", "L1"), Give("OSPUL", "R1"), Give("UZ669", "L2"), Give("DKB", "R2"), Press("R6");
  EXPECT_THAT(Plan(), StartsWith("SULUS WUR OSPUL DKB MABOD")) << "the next row goes on from that waypoint";
}

TEST_F(Revisions, TheWayOnFromAFixBeginsBehindItsHold) {
  // Three ways to enter what comes next: a fix, an airway with its end in one entry, and the
  // airway page. Each must go behind the gap of the hold, not between the fix and its hold. The
  // entry without an airway brings no WUR.
  const struct {
    std::vector<std::pair<const char*, const char*>> entries;
    const char* behindHold;
  } cases[] = {{{{"OSPUL", "R3"}}, "OSPUL "},
               {{{"UZ669/OSPUL", "R3"}}, "WUR OSPUL "},
               {{{"", "R5"}, {"UZ669", "L1"}, {"OSPUL", "R1"}, {"", "R6"}}, "WUR OSPUL "}};
  HoldAt("SULUS");
  Press("R6");
  for (const int16_t active : {1, 2}) {  // on the way to the fix, and in the hold
    SetData.ActiveLeg = active;
    for (const auto& c : cases) {
      Open("SULUS");
      for (const auto& [entry, key] : c.entries) Give(entry, key);
      EXPECT_THAT(Plan(), StartsWith("SULUS SULUS --- " + std::string(c.behindHold) + "MABOD"));
      EXPECT_EQ(SetData.ActiveLeg, active);
      // Each case ends with an erase, so the next one starts from the confirmed plan with its hold
      // at SULUS.
      Erase();
    }
  }
  flight.HoldData.Active = true;
  // The active leg is still 2 from the loop above, so Plan(SetData.ActiveLeg) begins with the hold
  // itself. A fix, an airway, coordinates and a bearing with a distance all have to go behind its
  // gap.
  for (const char* entry : {"OSPUL", "UZ669/OSPUL", "N50/E010", "DKB/090/20"}) {
    Press("F-PLN");
    ASSERT_THAT(Left(2), StartsWith("SULUS")) << Screen();
    Give(entry, "L2");
    EXPECT_THAT(Plan(SetData.ActiveLeg), testing::MatchesRegex("SULUS --- .+ MABOD.*")) << entry;
    Erase();
  }
  ShowPage("LRPPOS");
  Give("OSPUL", "R3");
  EXPECT_THAT(Plan(SetData.ActiveLeg), StartsWith("SULUS --- OSPUL MABOD"));
}

TEST_F(Revisions, ANewHoldIsThePublishedOneAndReplacesTheOld) {
  // R6 confirms each hold, so the next case meets it in the plan and must remove it, gap included.
  // MABOD comes twice on purpose: a new hold at the same fix replaces the old one and does not add
  // a second.
  const struct {
    const char *fix, *pattern;
    int speed;
    const char* plan;
  } cases[] = {
      {"NERDU", "110 L 1.0/---", 226, "SULUS MABOD NERDU NERDU --- STO --- LOWW "},
      {"SULUS", "077 R 1.5/---", 226, "SULUS SULUS --- MABOD NERDU STO --- LOWW "},
      {"MABOD", "105 R 1.0/---", 230, "SULUS MABOD MABOD --- NERDU STO --- LOWW "},
      {"MABOD", "105 R 1.0/---", 230, "SULUS MABOD MABOD --- NERDU STO --- LOWW "},
  };
  for (const auto& c : cases) {
    HoldAt(c.fix);
    UpdateGuidance();
    ShowPage("HOLD");
    EXPECT_THAT(screen.PageText, HasSubstr(c.fix));
    EXPECT_EQ(Pattern(), c.pattern);
    EXPECT_EQ(flight.HoldData.Speed, c.speed);
    EXPECT_EQ(Plan(), c.plan);
    Press("R6");
    EXPECT_FALSE(ifexec());
  }
}

TEST_F(Revisions, ThePatternTakesWhatIsInRangeAndEraseTakesItBack) {
  const struct {
    // Each case starts from what the one before left. 361 is out of range and changes nothing,
    // 33.5 is rounded to 034, and an empty L2 swaps the turn. One side of the pair in row 3 is
    // kept: in "6/4" the 6 is out of range, so the 4 counts, while in "1.5/9" the first value is
    // good and wins.
    const char *entry, *key, *pattern;
  } cases[] = {{"360", "L1", "360 L 1.0/---"}, {"361", "L1", "360 L 1.0/---"},  {"33.5", "L1", "034 L 1.0/---"},
               {"", "L2", "034 R 1.0/---"},    {"5", "L3", "034 R 1.0/---"},    {"6/4", "L3", "034 R ---/4.0"},
               {"/30", "L3", "034 R ---/4.0"}, {"1.5/9", "L3", "034 R 1.5/---"}};
  // The hold is confirmed and then opened again from its own row on LEGS. The edits therefore
  // change a hold that is already in the plan, and the erase has to bring back 110 L 1.0/---
  // rather than remove the hold.
  HoldAt("NERDU");
  Press("R6");
  Open("HOLD L");
  for (const auto& c : cases) {
    EXPECT_EQ(Give(c.entry, c.key), "");
    EXPECT_EQ(Pattern(), c.pattern) << c.entry;
  }
  EXPECT_EQ(Give("", "R2"), "NOT ALLOWED");
  Erase();
  Open("HOLD L");
  EXPECT_THAT(screen.PageText, HasSubstr("NERDU"));
  EXPECT_EQ(Pattern(), "110 L 1.0/---");
}

TEST_F(Revisions, AHoldGoesWithItsGap) {
  // Behind STO the plan has a gap of its own, which stays.
  for (const auto& [fix, key] : {std::pair("NERDU", "L6"), {"NERDU", "R6"}, {"STO", "L6"}, {"STO", "R6"}}) {
    HoldAt(fix);
    Press("R6");
    // With a hold in the plan the key offers both ERASE and MODIFY. Either answer ends with the
    // planned route, without the hold and without the gap that came with it.
    keyHOLD_Click();
    ASSERT_EQ(Left(6) + Right(6), "{ERASEMODIFY*") << Screen();
    Press(key);
    EXPECT_EQ(Plan(), kPlanned) << fix << key;
    EXPECT_EQ(flight.HoldData.Armed, 0);
  }
  keyHOLD_Click();
  EXPECT_EQ(side.CurrentPage, "LEGS");
}

TEST_F(Revisions, TheHoldBeingFlownIsNotOverwritten) {
  HoldAt("SULUS");
  Press("R6");
  // Leg 2 is the hold behind SULUS, and HoldData now describes the pattern in progress. A hold at
  // another fix would have to write to that same record, so it is refused.
  SetData.ActiveLeg = 2;
  flight.HoldData.Active = true;
  HoldAt("NERDU");
  EXPECT_EQ(side.ScratchText, "NOT ALLOWED");

  // The secondary is made by hand from the flown legs. It does take a second hold into its legs,
  // but LEGS follows instead of the pattern page, and a hold row there cannot be opened. HoldData
  // still belongs to SULUS at the end.
  plan.SecLegs = plan.FlightLegs;
  plan.SecSetData = SetData;
  side.ShowSecondary = true;
  SetSecondary();
  HoldAt("NERDU");
  EXPECT_EQ(side.CurrentPage, "LEGS");
  EXPECT_THAT(Plan(), HasSubstr("NERDU NERDU --- STO"));
  Open("HOLD R");
  EXPECT_EQ(side.ScratchText, "NOT ALLOWED");
  EXPECT_TRUE(flight.HoldData.Active);
  EXPECT_EQ(flight.HoldData.Fix, "SULUS");
}

TEST_F(Revisions, ANewDestinationKeepsTheWayThatItsPageMeans) {
  const struct {
    // From a waypoint the plan is cut behind that waypoint and a gap leads to the new airport.
    // From the origin or the destination the fixes stay and only the airport at the end changes.
    const char *row, *plan;
  } cases[] = {{"MABOD", "SULUS MABOD --- LHBP "},
               {"LOWW", "SULUS MABOD NERDU STO --- LHBP "},
               {"EDDF", "SULUS MABOD NERDU STO --- LHBP "}};
  SetData.DestRwy = "16";
  radios.ArrIlsFreq = 111.3;
  for (const auto& c : cases) {
    Open(c.row);
    // Taken before the typing, because both the refused DKB, which is no airport, and the erase
    // after LHBP must lead back to exactly this state.
    const std::string before = Flight(), page = side.CurrentPage;
    EXPECT_EQ(Give("DKB", "R4"), "NOT ALLOWED");
    EXPECT_EQ(side.CurrentPage, page);
    EXPECT_EQ(Flight(), before);
    Give("LHBP", "R4");
    EXPECT_EQ(Plan(), c.plan);
    EXPECT_EQ(radios.ArrIlsFreq, 0);
    Erase();
    EXPECT_EQ(Flight(), before);
  }
}

TEST_F(Revisions, AnAlternateIsChosenErasedAndEnabled) {
  ShowPage("INDEX");
  Press("R3");
  EXPECT_EQ(Left(1) + Left(2) + Left(3) + Left(4) + Left(6), "NONE{LHBP{LOWS{LKPR<RETURN") << Screen();
  ChooseAlternate("LOWS/XYZ");
  // A leg is put on the way to the alternate by hand. Another alternate must drop it, since it led
  // to the old one, and the erase must bring back the airport and the leg together.
  plan.AltnLegs.Add(Leg("STO"));
  for (const char* key : {"L1", "L5"}) EXPECT_EQ(Give("LOWX", key), "NOT ALLOWED");
  Give("", "L2");
  EXPECT_EQ(Left(1) + Left(2) + Left(6), "LHBP LHBP{ERASE") << Screen();
  EXPECT_TRUE(plan.AltnLegs.Empty());
  Give("", "L6");
  EXPECT_EQ(Left(1), "LOWS");
  EXPECT_EQ(plan.AltnLegs.Last(), 1);
  Give("", "L2");
  Press("R6");
  Press("L6");

  Open("NERDU");
  Press("L4");
  // Enabling the alternate from a waypoint keeps the plan up to there and adds a gap. From the
  // page of the destination all the fixes go and only LHBP remains.
  EXPECT_EQ(Plan(), "SULUS MABOD NERDU --- LHBP ");
  EXPECT_NEAR(SetData.DestLon, 19.26, 0.05);
  Erase();

  Open("LOWW");
  Press("L4");
  EXPECT_EQ(Plan(), "LHBP ");
  UpdateGuidance();
  EXPECT_NEAR(flight.GuidanceTrack, GCCourse(50, 9, SetData.DestLat, SetData.DestLon), 2) << "straight there";
  Erase();
  EXPECT_EQ(Plan(), kPlanned);
}

TEST_F(Revisions, TheRouteToTheAlternateIsInsertedFromInit) {
  ChooseAlternate("LOWS");
  ShowPage("INIT");
  Enter("EDDM", "L2");
  EXPECT_EQ(Title() + Left(1), "LOWW/EDDMLOWWEDDM01") << Screen();
  // The proposed route is replaced by two known legs, so the check does not depend on stored
  // routes. The legs move to the plan with R6, where Last() is 2 for two legs, and <RETURN instead
  // of {ERASE shows that nothing is left open.
  routes.ProposedAltnLegs.Clear();
  for (const char* ident : {"STO", "MABOD"}) routes.ProposedAltnLegs.Add(Leg(ident));
  ShowPage("ALTNIN");
  EXPECT_EQ(Right(2), "MABOD");
  Press("R6");
  EXPECT_EQ(side.CurrentPage, "INIT");
  EXPECT_EQ(plan.AltnLegs.Last(), 2);
  ShowPage("ALTERN");
  EXPECT_EQ(Left(6), "<RETURN");
}

TEST_F(Revisions, TheDistanceToATypedAirportStays) {
  // The airport is already in the scratchpad when the page opens, and the page takes it from
  // there. An empty L1 is refused and must not clear it, and L5 carries it back to ROUTE.
  side.ScratchText = "EDDF";
  ShowPage("ALT2");
  EXPECT_EQ(Give("", "L1"), "NOT ALLOWED");
  EXPECT_EQ(Left(1), "EDDF");
  EXPECT_NEAR(Val(Left(2)), 16.7 + 50, 0.2) << "with the way down from 20000 ft";
  EXPECT_EQ(Give("", "L5"), "EDDF");
  EXPECT_EQ(side.CurrentPage, "ROUTE");
}

TEST_F(Revisions, AirwayChoicesAreListedAndPublishedOnRequest) {
  const std::string published = settings.DataDir + "awy.tmp";
  ShowAirways();
  EXPECT_EQ(Title() + Left(1), "ENTRY POINTSFFM") << Screen();
  EXPECT_THAT(SmallLeft(1), testing::ContainsRegex("[0-9] NM [0-9]{3} [0-9]{3}"));
  EXPECT_FALSE(FileExists(published));
  // Read before the key is pressed, because the choice goes to the scratchpad and the page changes
  // to ROUTE.
  const std::string sixth = Right(1);
  EXPECT_EQ(Give("", "R1"), sixth);
  EXPECT_EQ(side.CurrentPage, "ROUTE");

  // With this file in place the airway choices are also written to awy.tmp: the starting fix at
  // index 0, then the end with its airway as the name. Making a choice removes the file again.
  WriteLine(settings.DataDir + "qm.txt", "1");
  const AirwayPoint dkb = FindAirwayPoint("DKB").value();
  plan.RouteExtra.Resize(2);
  plan.RouteExtra[1].Lat = dkb.Fix.Lat;
  plan.RouteExtra[1].Lon = dkb.Fix.Lon;
  // Any value but 1 would do; it makes the change by InsertAirway visible.
  predictions.PlanCounter = 10;
  InsertAirway(dkb.FixNo, "ABLOM");
  EXPECT_EQ(Title() + Left(1) + Left(2) + Left(3), "AIRWAY SEGMENTSUM867.ABLOMDIRECT.ABLOM") << Screen();
  EXPECT_EQ(predictions.PlanCounter, 1);
  const List<LegRec> legs = ReadLegs(published);
  EXPECT_EQ(legs[0].Ident.Str() + legs[1].Name.Str() + legs[1].Ident.Str(), "DKBUM867ABLOM");
  EXPECT_EQ(Give("", "L1"), "UM867.ABLOM");
  EXPECT_FALSE(FileExists(published));

  // Three bytes in place of the airway file. The request must end with an empty list on ROUTE.
  WriteBytes(navdata.NavDir + "cdu.awo", "cut");
  InsertAirway(dkb.FixNo, "");
  EXPECT_TRUE(routes.AwyEntries.Empty());
  EXPECT_EQ(side.CurrentPage, "ROUTE");
}

// Any keys but those that end a modification.
TEST_F(Revisions, EraseUndoesAnyEditsOfThesePages) {
  const std::vector<std::string> typed{"",    "",     "",     "UZ669", "DKB", "UM867",
                                       "STO", "LHBP", "EDDM", "/4",    "2",   "UM867/LNZ"};
  const std::vector<const char*> rows{"EDDF", "SULUS", "MABOD", "NERDU", "STO", "LOWW", "HOLD L"};
  // The fixed seed draws the same numbers in each run, so a failing round can be repeated. The
  // numbers are reduced by a plain remainder because the standard distributions may differ between
  // libraries.
  std::mt19937 random(3);
  const auto any = [&](size_t count) { return random() % count; };
  // Alternate, missed approach, ILS frequency and hold are filled first, so that the edits have
  // something to damage in each of them.
  ChooseAlternate("LOWS");
  plan.AltnLegs.Add(Leg("STO"));
  plan.MissedLegs.Add(Leg("STO"));
  radios.ArrIlsFreq = 111.3;
  HoldAt("NERDU");
  Press("R6");
  UpdateGuidance();
  for (int round = 0; round < 60; ++round) {
    Open(rows[any(rows.size())]);
    const std::string before = Flight();
    // The number of edits is drawn from 0 to 24 and some are skipped below. The modification is
    // opened here so that Erase finds one even after a round without any edit.
    exec(Exec::begin);
    for (size_t edit = any(25); edit > 0; --edit) {
      if (!Contains("LEGS LRORIG LRDEST LRWPT LRPPOS HOLD AIRWAY SELWPT", side.CurrentPage)) ShowPage("LEGS");
      const std::string page = side.CurrentPage, key = (any(2) ? "L" : "R") + std::to_string(1 + any(6));
      // R6 confirms except on AIRWAY, where it inserts the typed rows, and L4 on LRWPT enables the
      // alternate. Such a key, or L6 on LEGS, would end the modification early, and the snapshot
      // would no longer be what Erase returns to.
      const bool confirms = (key == "R6" && page != "AIRWAY") || (key == "L4" && page == "LRWPT");
      if (confirms || (key == "L6" && page == "LEGS")) continue;
      Give(typed[any(typed.size())], key);
      if (any(3) == 0) UpdateGuidance();
    }
    Erase();
    ASSERT_EQ(Flight(), before) << round << ": " << Plan();
  }
}

}  // namespace
