/*
 * Builds the page from small plans and checks the tagged text and the order of the list. Each test
 * starts from the fixture's flight, changes plan, hold, predictions or sides through the global
 * state, calls BuildLegs directly or through Listed and Left, and reads single fields back with
 * Field. Since Field does not build, a change of state shows up there after the next build. The
 * last test uses the same reader for the page of duplicate names.
 */
#include "mcdu/pages/plan/legs.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/pages/builders.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"
#include "tests/example_database.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// The single byte that the display text uses as degree sign, not its UTF-8 form.
constexpr char kDegree[] = "\xB0";

// In flight from VRA at 10:00 with the plan ALFAA, BRAVO, VRB, EXXB; predictions are on.
class LegsPage : public testing::Test {
 protected:
  // The numbers return in the expectations: 36000 s is 10:00, the bearing of 5.4 is shown as 005,
  // and altitudes above 18000 ft become flight levels.
  void SetUp() override {
    example::Load();
    CduData.ZeroFuelWeight = 120000;
    SetData.CruiseAlt = 35000;
    SetData.TransAlt = 18000;
    SetData.FlightNumber = "LH12";
    aircraft.AcIAS = 280;
    flight.ActiveBearing = 5.4f;
    aircraft.SimTime = 36000;
    SetPlan({"ALFAA", "BRAVO", "VRB", "EXXB"});
  }

  // An ident that the database does not know, such as "(MANUAL)", gives a cleared leg that bears
  // just this ident.
  static LegRec Leg(const std::string& ident) {
    if (ident == "---") return DiscontinuityLeg();
    for (const NavaidRec& record : navdata.Navaids)
      if (record.Ident == ident) return NewLeg(record);
    LegRec leg = ClearedLeg();
    leg.Ident = ident;
    return leg;
  }
  // Replaces the legs and the active number, which counts from 1. flight.FromLeg stays as it is,
  // so tests that need a passed waypoint set it themselves.
  static void SetPlan(const std::vector<std::string>& idents, int active = 1) {
    plan.FlightLegs.Clear();
    for (const std::string& ident : idents) plan.FlightLegs.Add(Leg(ident));
    SetData.ActiveLeg = static_cast<int16_t>(active);
  }
  static void AddHold(const std::string& ident) {
    // Add returns the number of the new entry. The hold is a second leg with the ident of its fix,
    // marked by its code.
    plan.FlightLegs[plan.FlightLegs.Add(Leg(ident))].Code = kLegHold;
    flight.HoldData.Turn = "R";
    flight.HoldData.InboundCourse = 90;
    flight.HoldData.Speed = 230;
  }

  static std::vector<std::string> Idents(const List<LegRec>& legs) {
    std::vector<std::string> idents;
    for (const LegRec& leg : legs) idents.push_back(IsDiscontinuity(leg) ? "---" : leg.Ident.Str());
    return idents;
  }
  static std::vector<std::string> Listed() {
    BuildLegs();
    return Idents(screen.PlanLegs);
  }

  // The text of a field as the page wrote it last, codes included.
  static std::string Field(const std::string& name) {
    // Searches from the end, because the last writing of a field is the one that counts.
    const std::string tag = "[" + name + "]", &text = screen.PageText;
    const size_t at = text.rfind(tag);
    if (at == std::string::npos) return "(not written)";
    // The value ends before the next tag. Behind the last tag find returns npos, and substr then
    // stops at the end of the text.
    return text.substr(at + tag.size(), text.find('[', at + 1) - at - tag.size());
  }
  static std::vector<std::string> Left() {
    BuildLegs();
    std::vector<std::string> lines;
    for (int line = 1; line <= 6; ++line) lines.push_back(Field("tl" + std::to_string(line)));
    return lines;
  }
};

// Leg 2 is being flown, so the passed waypoint comes from FromLeg and leg 1 is not listed a second
// time.
TEST_F(LegsPage, ListsThePlanFromTheLastWaypointOn) {
  SetPlan({"ALFAA", "BRAVO", "---", "VRB"}, 2);
  flight.FromLeg = Leg("ALFAA");
  EXPECT_THAT(Listed(), ElementsAre("ALFAA", "BRAVO", "---", "VRB", "-EOF-", "-NAF-"));
  // Entry 4 is VRB; the gap before it is an entry of its own.
  EXPECT_NEAR(screen.PlanLegs[4].LegDist, 27.4, 0.1) << "measured across the gap";
  EXPECT_THAT(Left(), ElementsAre("&lgALFAA", "&whBRAVO", "&wh---F-PLN DISCONTINUITY", "&lgVRB", "----- END OF F-PLN",
                                  "&whEXXB"));
}

// With no FromLeg set the list opens with the origin, and the runway is joined to its ident.
TEST_F(LegsPage, BeginsAtTheOriginUntilAWaypointHasBeenPassed) {
  SetData.OrigRwy = "25R";
  EXPECT_EQ(Left()[0], "&lgEXXA25R");
  SetData.OrigRwy = "";
  EXPECT_EQ(Left()[0], "&lgEXXA");
  EXPECT_EQ(Field("tit"), "FROM");
  EXPECT_EQ(Field("pag"), "LH12 }");
}

TEST_F(LegsPage, ScrollsInACircle) {
  const auto top = [](int offset) {
    side.LegsScroll = static_cast<int16_t>(offset);
    return Left()[0];
  };
  // EXXA, four legs, two marks
  for (int offset : {0, 7, -7}) EXPECT_EQ(top(offset), "&lgEXXA") << offset;
  // With seven entries 1, 8 and -6 leave the same remainder, so the same entry is on top.
  for (int offset : {1, 8, -6}) EXPECT_EQ(top(offset), "&whALFAA") << offset;
  EXPECT_EQ(top(-1), "----- NO ALTN F-PLN");
  // An offset of 14 puts top at 15, beyond 7 + 5, and is a whole number of turns, so it is set
  // back. An offset of 7 is left alone.
  EXPECT_EQ(top(14), "&lgEXXA");
  EXPECT_EQ(side.LegsScroll, 0) << "two turns begin again";
}

// Whatever stands where in the list, the page opens with the waypoint passed last.
TEST_F(LegsPage, OpensWithTheFromRow) {
  flight.FromLeg = Leg("VRA");
  SetPlan({"ALFAA", "BRAVO", "ALFAA"});
  // ALFAA occurs twice, but the one being flown to alone is white; the later one lies two legs
  // behind it.
  EXPECT_THAT(Left(), ElementsAre("&lgVRA", "&whALFAA", "&lgBRAVO", "&lgALFAA", "----- END OF F-PLN", "&whEXXB"));
  // The arc leg gets no row, though it is the active one, and the FROM row keeps its place.
  SetPlan({"EX/ARC", "BRAVO"});
  EXPECT_THAT(Listed(), ElementsAre("VRA", "BRAVO", "-EOF-", "-NAF-"));
  EXPECT_EQ(Left()[0], "&lgVRA");
}

TEST_F(LegsPage, TidiesThePlanWithoutAnotherLegBeingFlown) {
  struct Case {
    std::vector<std::string> planned;
    int active;
    std::vector<std::string> after;
    int activeAfter;
  };
  // Every removal before the active leg lowers its number: two gaps go, and 5 becomes 3. In the
  // last case the repeated VRB is itself being flown, so it stays.
  for (const Case& c : std::vector<Case>{{{"ALFAA", "---", "---", "---", "VRB"}, 5, {"ALFAA", "---", "VRB"}, 3},
                                         {{"---", "---", "VRB"}, 2, {"---", "VRB"}, 1},
                                         {{"ALFAA", "VRB", "VRB"}, 1, {"ALFAA", "VRB"}, 1},
                                         {{"ALFAA", "VRB", "VRB"}, 3, {"ALFAA", "VRB", "VRB"}, 3}}) {
    SetPlan(c.planned, c.active);
    BuildLegs();
    EXPECT_EQ(Idents(plan.FlightLegs), c.after);
    EXPECT_EQ(SetData.ActiveLeg, c.activeAfter);
  }
  // The same ident twice in a row, yet no repetition to be removed, because the second leg has the
  // code of a hold.
  SetPlan({"ALFAA"});
  AddHold("ALFAA");
  BuildLegs();
  EXPECT_EQ(plan.FlightLegs.Last(), 2) << "a hold repeats its fix";
}

TEST_F(LegsPage, PseudoWaypointsStandBeforeTheLegOnWhichTheyLie) {
  // Code holds the number of the plan leg before which the point is listed: 1 puts (T/C) before
  // ALFAA, 4 puts (T/D) before EXXB.
  const auto point = [](const char* ident, int16_t row) {
    LegRec leg = Leg(ident);
    leg.Code = row;
    predictions.PublishedPseudoLegs.Add(leg);
  };
  point("(T/C)", 1);
  point("(T/D)", 4);
  EXPECT_THAT(Listed(), ElementsAre("EXXA", "(T/C)", "ALFAA", "BRAVO", "VRB", "(T/D)", "EXXB", "-EOF-", "-NAF-"));
  const std::vector<std::string> without{"EXXA", "ALFAA", "BRAVO", "VRB", "EXXB", "-EOF-", "-NAF-"};
  side.ExecPending = true;
  EXPECT_EQ(Listed(), without);
  // Taken back, so that the missing weight alone has to hide the points in the next check.
  side.ExecPending = false;
  CduData.ZeroFuelWeight = -1;
  EXPECT_EQ(Listed(), without);
}

TEST_F(LegsPage, AHoldIsThePatternBetweenItsFix) {
  SetPlan({"BRAVO"});
  AddHold("BRAVO");
  plan.FlightLegs.Add(Leg("VRB"));
  SetData.ActiveLeg = 2;
  flight.FromLeg = Leg("BRAVO");
  // One hold leg gives two entries, the pattern and the fix below it. The first BRAVO is the FROM
  // row.
  EXPECT_THAT(Listed(), ElementsAre("BRAVO", "HOLD R", "BRAVO", "VRB", "-EOF-", "-NAF-"));
  EXPECT_EQ(Field("sc2"), "&whHOLD");
  EXPECT_EQ(Field("tc2"), "&gr SPD 230");
  // The hold is not flown yet, so there is nothing to leave and no prompt.
  EXPECT_EQ(Field("tr2"), " ");
  EXPECT_EQ(Field("sl3"), std::string("&gr C090") + kDegree);

  flight.HoldData.Active = true;
  // Once flown, the hold gets a third entry, the fix above the pattern. Its row is almost bare:
  // the three fields joined below are one blank each.
  EXPECT_THAT(Listed(), ElementsAre("BRAVO", "BRAVO", "HOLD R", "BRAVO", "VRB", "-EOF-", "-NAF-"));
  EXPECT_EQ(Field("sc2") + Field("ti2") + Field("tr2"), "   ");
  EXPECT_EQ(Field("tr3"), "&amEXIT*");
  // With an exit chosen the key offers the way back into the hold.
  flight.HoldExit = 2;
  BuildLegs();
  EXPECT_EQ(Field("sr3"), "&amRESUME ");
  EXPECT_EQ(Field("tr3"), "&amHOLD*");
}

TEST_F(LegsPage, TheAlternateFollowsThePlan) {
  SetPlan({"EXXB"});
  SetData.AltnIcao = "EXXA";
  SetData.AltnIndex = 7;
  EXPECT_THAT(Listed(), ElementsAre("EXXA", "EXXB", "-EOF-", "-ALO-", "-ALD-", "-ALT-", "-EAF-"));
  side.LegsScroll = 2;
  EXPECT_THAT(Left(), ElementsAre("----- END OF F-PLN", "&lbEXXB", "&wh---F-PLN DISCONTINUITY", "&lbEXXA",
                                  "-- END OF ALTN F-PLN", "&whEXXB"));
  // The elevations of destination and alternate, in feet, stand where a leg has its altitude.
  EXPECT_EQ(Field("tr2"), "&lb 500");
  EXPECT_EQ(Field("tr4"), "&lb 360");

  plan.AltnLegs.Add(Leg("VRB"));
  plan.FlightLegs[1].Eta = 120;
  BuildLegs();
  EXPECT_EQ(Field("tl3"), "&lbVRB");
  EXPECT_EQ(Field("tr3"), "&wh-----");
  EXPECT_THAT(Field("sr3"), StartsWith("&gr48 NM "));
  // The last leg of the plan is reached 1200 s from now, at 10:20, and 48 NM take 7.7 minutes
  // more.
  EXPECT_EQ(Field("tc3"), "|sm&wh1027") << "at 375 kt";
}

TEST_F(LegsPage, ARowShowsHowTheAircraftWillPassTheWaypoint) {
  LegRec& leg = plan.FlightLegs[2];
  leg.InbdCourse = 2700;
  leg.AltCstr = 35000;
  leg.Speed = 280;
  leg.Eta = 540;
  BuildLegs();
  EXPECT_EQ(Field("sc3"), std::string("&lgTRK090") + kDegree);
  EXPECT_THAT(Field("sr3"), StartsWith("&gr31 "));
  EXPECT_EQ(Field("tl3"), "&lgBRAVO");
  EXPECT_EQ(Field("ti3"), "|in&lg|sm280/");
  EXPECT_EQ(Field("tr3"), "&lg|smFL350");
  EXPECT_EQ(Field("tc3"), "|sm&lg1130");
  EXPECT_EQ(Field("sc2"), std::string("&whBRG005") + kDegree);
  EXPECT_THAT(Field("sr2"), StartsWith("&wh17 NM "));

  side.ExecPending = true;
  BuildLegs();
  EXPECT_EQ(Field("sc2"), " ") << "nothing of the page before stays";
  EXPECT_EQ(Field("tr3"), "&ye-----");
  EXPECT_EQ(Field("tc3"), "|sm----");
}

// Altitude and speed of one leg under changing codes. A negative number is a constraint; "missed"
// goes to PredAlt in tens of feet and "predicted" to Alt in feet.
TEST_F(LegsPage, AltitudesAndSpeeds) {
  struct Case {
    const char* what;
    float altCstr;
    int16_t missed;
    int32_t predicted;
    int16_t code, speed;
    const char *right, *inner;
  };
  for (const Case& c : std::initializer_list<Case>{
           {"constraints", -5000, 0, 0, 1, -250, "&ma*5000", "|in&ma250/"},
           {"missed", -5000, 480, 0, 1, -780, "&am*4800", "|in&ma.78/"},
           {"missed above the transition altitude", -25000, 2410, 0, 1, 0, "&am*FL241", "|in&lg|sm"},
           {"at or above", -5000, 0, 7468, kLegAbove | kLegAboveToo, 780, "&lg|sm7460", "|in&lg|sm.78/"},
           {"below sea level", -12, 0, 0, 1, 0, "&ma*|smM10", "|in&lg|sm"},
           {"not predicted", 0, 0, 0, 1, 0, "&lg|sm---", "|in&lg|sm"}}) {
    LegRec& leg = plan.FlightLegs[2];
    leg.AltCstr = c.altCstr;
    leg.PredAlt = c.missed;
    leg.Alt = c.predicted;
    leg.Code = c.code;
    leg.Speed = c.speed;
    BuildLegs();
    // The case of -25000 becomes a flight level because the constraint itself lies above 18000,
    // and the number shown is the altitude reached, 24100.
    EXPECT_EQ(Field("tr3"), c.right) << c.what;
    EXPECT_EQ(Field("ti3"), c.inner) << c.what;
  }
}

TEST_F(LegsPage, WithoutWeightsOnlyConstraintsAreKnown) {
  CduData.ZeroFuelWeight = -1;
  // Not a multiple of ten, so the test also covers the rounding down to 5000.
  plan.FlightLegs[2].AltCstr = -5008;
  BuildLegs();
  EXPECT_EQ(Field("tr2"), "&wh-----");
  EXPECT_EQ(Field("tr3"), "&ma*5000");
  EXPECT_EQ(Field("ti3"), "|in&lg|sm---/");
  for (const char* blank : {"sr2", "sc2", "sr3", "sc3", "tc6", "tr6"}) EXPECT_EQ(Field(blank), " ") << blank;
}

TEST_F(LegsPage, TheSmallLineTellsTheWay) {
  struct Case {
    const char* name;
    int16_t code;
    double lat;
    const char *smallLeft, *left;
  };
  const std::string degree = kDegree;
  // The first case is 900 tenths less 2, 88, turned round to 268; the second is 92.4 less 2.
  // Latitude 75 gives TRUE, while -60 stands on the limit itself and does not. The last two cases
  // with a changed ident add the overfly sign "y" and the prefix "AB".
  for (const Case& c : std::initializer_list<Case>{{"", kLegCourse, 50, " &whR268\xB0", "&lbBRAVO"},
                                                   {"", kLegHeading, 50, "_3_ 90\xB0 HDG", "&lgBRAVO"},
                                                   {"", 1, 75, " &wh TRUE", "&lgBRAVO"},
                                                   {"", 1, -60, " &wh", "&lgBRAVO"},
                                                   {"/awUL612", 1, 50, "&wh UL612", "&lgBRAVO"},
                                                   {"/awUL612;ov", 1, 50, "&wh UL612", "&lgBRAVOy"},
                                                   {"/trNAT A", 1, 50, "&wh NAT A", "&lgBRAVO"},
                                                   {"*ISAB", 1, 50, " &wh", "&lgABBRAVO"}}) {
    LegRec& leg = plan.FlightLegs[2];
    leg.Name = c.name;
    leg.Code = c.code;
    leg.Lat = c.lat;
    leg.InbdCourse = 900;
    leg.MagVar = -2;
    leg.Course = 92.4f;
    BuildLegs();
    EXPECT_EQ(Field("sl3"), c.smallLeft) << c.name;
    EXPECT_EQ(Field("tl3"), c.left) << c.name;
  }
}

// Legs that end at an altitude or by hand have no place on the map.
TEST_F(LegsPage, ALegWithoutAFixHasNoDistance) {
  SetPlan({"(1500)", "(MANUAL)", "ALFAA"});
  flight.FromLeg = Leg("VRA");
  // Element 4 is the one that the row of a leg ended by hand reads as heading.
  aircraft.McpModeValues[4] = 245;
  BuildLegs();
  EXPECT_EQ(Field("sr2"), " ");
  EXPECT_EQ(Field("sl3"), std::string("_3_ 245") + kDegree);
  EXPECT_EQ(Field("tc3"), " ");
  EXPECT_THAT(Field("sr4"), StartsWith("&gr17 NM"));
}

TEST_F(LegsPage, TheMissedApproachIsTold) {
  plan.MissedLegs.Add(Leg("DELTA"));
  BuildLegs();
  EXPECT_FALSE(screen.MissedAppShown);
  side.LegsScroll = 2;
  BuildLegs();
  EXPECT_EQ(Field("tl4"), "&lbDELTA");
  EXPECT_EQ(Field("ti4"), "|sm&wh---/");
  EXPECT_TRUE(screen.MissedAppShown);
  // The side that shows the missed approach becomes the other one, and the side built next stays
  // at the top of its list.
  std::swap(side, otherSide);
  side.LegsScroll = 0;
  BuildLegs();
  EXPECT_TRUE(screen.MissedAppShown) << "the other side shows it still";
}

TEST_F(LegsPage, TheBottomLineTellsOfTheDestination) {
  SetData.DestRwy = "27";
  plan.FlightLegs[4].Eta = 540;
  plan.FlightLegs[1].LegDist = 12.3f;
  plan.FlightLegs[1].CumDist = 187.9f;
  aircraft.LinkActive = true;
  predictions.LegFuel.Add(12345);
  BuildLegs();
  EXPECT_EQ(Field("tl6"), "&whEXXB27");
  EXPECT_EQ(Field("sc6"), "&wh UTC");
  EXPECT_EQ(Field("tc6"), "&wh1130");
  // 12.3 left on the active leg and 187.9 behind it, rounded.
  EXPECT_EQ(Field("ti6"), "&wh200");
  EXPECT_EQ(Field("tr6"), "&wh12.3");
  // The same fuel in the other unit, in thousands as before: 12345 becomes 5.6 instead of 12.3. On
  // the ground the time counts from zero and not from 10:00.
  SetData.WeightUnits = true;
  aircraft.OnGround = true;
  BuildLegs();
  EXPECT_EQ(Field("tc6"), "&wh0130");
  EXPECT_EQ(Field("tr6"), "&wh5.6");
  predictions.LegFuel[1] = 0;
  BuildLegs();
  EXPECT_EQ(Field("tr6"), "&wh0.0") << "the tanks run dry";

  side.ExecPending = true;
  BuildLegs();
  EXPECT_EQ(Field("tl6"), "&am{ERASE");
  EXPECT_EQ(Field("sr6"), "&amTMPY ");
  EXPECT_EQ(Field("tc6"), " ");
  side.ExecPending = false;
  // Boxes stand for an ident still to be entered; the row must treat them like an empty one.
  SetData.DestIcao = std::string(4, kBox);
  BuildLegs();
  EXPECT_EQ(Field("tl6"), "&wh------- ----  ----  --.-");
  EXPECT_EQ(Field("tr6"), " ");
}

TEST_F(LegsPage, TimesOfPassageAreClockTimesOnTheGroundToo) {
  flight.FromLeg = Leg("VRA");
  // FromLeg holds its time as a time of day in units of 10 s: 35400 s, ten minutes before now. It
  // is listed as time from now, negative, and so is a clock time on the ground as well.
  flight.FromLeg.Eta = 3540;  // 9:50
  for (const bool ground : {false, true}) {
    aircraft.OnGround = ground;
    BuildLegs();
    EXPECT_EQ(Field("tc1"), "&lg0950");
  }
}

// Page number 0 makes BuildLegs return before it lists or writes anything.
TEST_F(LegsPage, KeepsTheContentWithoutAPageNumber) {
  SetData.LegsPage = 0;
  screen.PageText = "[tit]BEFORE";
  BuildLegs();
  EXPECT_EQ(screen.PageText, "[tit]BEFORE");
}

TEST_F(LegsPage, DuplicateNamesListsSixCandidates) {
  plan.SelWptPage = 1;
  plan.FoundNavs.Add(example::Navaid("NDB", "DELTA", -45.9, -8.2, 350));
  for (int i = 0; i < 8; ++i) plan.FoundNavs.Add(example::Navaid("FIX", "DELTA", 50, 8));
  BuildSelWpt();
  EXPECT_EQ(Field("tl1"), "&lb*DELTA");
  EXPECT_EQ(Field("tr1"), "&lg45S/008W 350.00");
  EXPECT_EQ(Field("tr2"), "&lg50N/008E ");
  EXPECT_EQ(Field("sl2"), "     0NM");
  EXPECT_THAT(screen.PageText, HasSubstr("[tl6]"));
  EXPECT_THAT(screen.PageText, Not(HasSubstr("[tl7]")));
}

}  // namespace
