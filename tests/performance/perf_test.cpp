// PERF, TAKEOFF REF, APPROACH REF and THRUST: what the keys take, and what the pages then show and publish.
#include <utility>
#include <vector>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/links/state.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "tests/plan/plan_in_flight.h"

namespace {

using testing::MatchesRegex;
using testing::StartsWith;

// Round brackets matter here: they make a string of three kBox characters, while braces would list
// 3 and kBox as two characters.
const std::string kBoxes(3, kBox);

// The helpers below work on the real keys and pages. Open finds a PERF page, Check runs a table of
// entries on it, and Word reads what is published.
class Perf : public PlanInFlight {
 protected:
  // Calls Unit's set-up directly and enters no route, so a test that needs one calls OpenFlight or
  // Fly itself.
  void SetUp() override {
    Unit::SetUp();
    Press("INIT");
    Press("R3");  // aligns the IRS, whose request would fill the scratchpad
    Pass(1);
    Press("CLR");
    Press("DATA");
  }
  void OpenFlight() {
    Press("INIT");
    Enter("EDDF/LOWW", "R1");
    Enter("30", "L5");
    Enter("350", "L6");
    InsertFixes({"DKB"});
    Press("EXEC");
    Pass(1);
  }
  // Presses R6 from the page that PERF brings until the title fits. The limit of five ends the
  // search when the page can't be reached, and the assertion then leaves this helper alone, not
  // the calling test.
  void Open(const std::string& title) {
    Press("PERF");
    for (int i = 0; i < 5 && Title() != title; ++i) PressAndLook("R6");
    ASSERT_EQ(Title(), title);
  }
  // Draws the page straight after the key, so that Title, Left and Right read the result without
  // any time passing.
  void PressAndLook(const std::string& key) {
    Press(key);
    ShowPage(side.CurrentPage);
  }
  // Time runs on before the read, so that the published value can follow the last entry. A call
  // therefore also advances the flight. The signed type is needed for values such as the trim,
  // which can be negative.
  int Word(uint32_t offset) {
    Pass(2);
    return server->Get<int16_t>(offset);
  }

  // An entry, what its line shows afterwards, and what is left in the scratchpad. "CLR" stands for the key.
  struct Case {
    // The default answer expects an entry that was taken, with the scratchpad empty. A refused
    // entry leaves either a message or its own text there, and the case has to say which.
    std::string entry, key, shown, answer = "";
  };
  // Cases run in order on one page and each starts from what the last one left. After 142 at L1,
  // for example, the refused 50 must still show 142, so moving a case can change what the next
  // must expect.
  void Check(const std::vector<Case>& cases) {
    for (const Case& c : cases) {
      SCOPED_TRACE(c.entry + " " + c.key);
      // The text is put in place directly, which also wipes the answer of the previous case. CLR
      // needs an empty scratchpad first, or the key would meet old text.
      side.ScratchText = c.entry == "CLR" ? "" : c.entry;
      if (c.entry == "CLR") Press("CLR");
      Press(c.key);
      EXPECT_EQ(Scratchpad(), c.answer);
      LoadType();  // as after any other key: what was not saved is lost here
      ShowPage(side.CurrentPage);
      const int line = c.key[1] - '0';
      EXPECT_EQ(c.key[0] == 'L' ? Left(line) : Right(line), c.shown);
    }
    side.ScratchText.clear();
  }
};

TEST_F(Perf, TakeOffEntries) {
  OpenFlight();
  Open("TAKE OFF");
  const std::string no = "NOT ALLOWED";
  // At L4, 6 counts as thousands (6000) but 60 and 180 as hundreds (6000 and 18000), and an empty
  // scratchpad brings back 5000. At L5, 500 becomes 1864, the first value that CLR also gives, and
  // the second is raised from 1364 to match. At R3, 4/1.5 empties the field without a message. The
  // check message at the end needs the three speeds entered before the flaps change from 2 to 3.
  Check({{"142", "L1", "142"},
         {"50", "L1", "142", no},
         {"40000", "L1", "142", no},
         {"CLR", "L1", kBoxes},
         {"", "L2", kBoxes, std::to_string(aircraftType.VrSpeed)},
         {"6", "L4", "6000"},
         {"60", "L4", "6000"},
         {"180", "L4", "18000"},
         {"", "L4", "5000"},
         {"2364/4364", "L5", "2364/4364"},
         {"/1364", "L5", "1364/1364"},
         {"500", "L5", "1864/1864"},
         {"40000/50000", "L5", "1864/1864", no},
         {"2000/9E9", "L5", "1864/1864", no},
         {"CLR", "L5", "1864/3364"},
         {"25", "R1", "---", no},
         {"300", "R2", "M 300"},
         {"", "R2", "M 300", no},
         {"CLR", "R2", "M`  ]"},
         {"1+F", "R3", "1+F/`  ]"},
         {"/1.5DN", "R3", "1+F/1.5DN"},
         {"4/1.5", "R3", "`]/`  ]"},
         {"45", "R4", "45\xB0"},
         {"71", "R4", "45\xB0", no},
         {"CLR", "R4", "` ]\xB0"},
         {"2364", "R5", " 2364"},
         {"CLR", "R5", " 1864"},
         {"140", "L1", "140"},
         {"142", "L2", "142"},
         {"146", "L3", "146"},
         {"2/1UP", "R3", "2/1UP"},
         {"3/1UP", "R3", "3/1UP", "CHECK TAKEOFF DATA"},
         {"CLR", "R3", "`]/`  ]"}});
  // The three speeds lie in successive 16-bit words from 0x5510, so this is the third, the 146
  // entered at L3.
  EXPECT_EQ(Word(0x5514), 146);

  settings.WriteTrim = true;
  // One degree is 1740 units, with up positive: 1.5 gives 2610 and DN.5 gives -870. The letters
  // may stand before or after the number, D alone is enough, and the flaps may be left out.
  for (const auto& [entry, trim] :
       {std::pair{"2/1.5DN", -2610}, {"/UP1.5", 2610}, {"2/DN.5", -870}, {"/1UP", 1740}, {"/2D", -3480}}) {
    side.ScratchText.clear(), Enter(entry, "R3");
    EXPECT_EQ(Word(0x0BC0), trim) << entry;
  }
}

// The same key follows different rules on each page. An empty scratchpad at L4 keeps the speed on
// CLB but removes it on CRZ, and a number outside the range comes back as typed, while text gets a
// message.
TEST_F(Perf, SpeedEntries) {
  OpenFlight();
  const std::string none = "*`  ]";
  Open("CLB");
  Check({{"150", "L2", "30", "NOT ALLOWED"},
         {"300", "L4", "300"},
         {"99", "L4", "300", "99"},
         {"", "L4", "300"},
         {"CLR", "L4", none},
         {"280", "L4", "280"}});
  EXPECT_EQ(Left(3), "*250");
  // L3 drops the speed entered at L4: the brackets return and the stored value goes to 0.
  PressAndLook("L3");
  EXPECT_EQ(Left(4), none);
  EXPECT_EQ(CduData.PreselSpeed, 0);
  Open("CRZ");
  Check({{"150", "L2", "150"},
         {"", "L2", "150"},
         {".74", "L4", ".74"},
         {"78", "L4", ".74", "78"},
         {".2", "L4", ".74", ".2"},
         {"ABC", "L4", ".74", "NOT ALLOWED"},
         {"", "L4", none},
         {"290", "L4", "290"},
         {"CLR", "L4", none},
         {"CLR", "L2", kBoxes},
         {"", "L3", " ---/---"}});
  Open("DES");
  Check({{"260", "L4", "260"}, {"500", "L4", "260", "500"}, {"", "L1", "SPD 260"}, {"CLR", "L4", none}});
}

TEST_F(Perf, ApproachEntries) {
  OpenFlight();
  Open("APPR");
  // L4 follows the pressure at L1 until a level is entered: FL100 without one, FL115 at 1000,
  // FL105 at 1030. The pressure is converted at 29.92 to 1013, so 1000 gives 29.54. At L5, 95 is
  // raised to VlsLanding, and at R2, 15000 is cut to 12000. The two computed speeds are read when
  // the table is built, before its first key, so no earlier case may change them.
  Check({{"", "L4", "FL100"},
         {"1000", "L1", "29.54"},
         {"", "L4", "FL115"},
         {"2992", "L1", "29.92"},
         {"1030", "L1", "30.42"},
         {"", "L4", "FL105"},
         {"60", "L4", "FL60"},
         {"400000", "L4", "FL60", "NOT ALLOWED"},
         {"CLR", "L1", "`   ]"},
         {"-15", "L2", "-15\xB0"},
         {"CLR", "L2", "`  ]\xB0"},
         {"360/15", "L3", "000\xB0/15"},
         {"270", "L3", "270\xB0/0"},
         {"90/99999", "L3", "270\xB0/0", "NOT ALLOWED"},
         {"CLR", "L3", "` ]\xB0/` ]"},
         {"145", "L5", "145"},
         {"95", "L5", std::to_string(std::lround(aircraftType.VlsLanding))},
         {"CLR", "L5", std::to_string(std::lround(lifecycle.VappLanding))},
         {"15000", "R2", " 12000"},
         {"250", "R3", " 250"},
         {"", "R1", "---"},
         {"5", "R4", "CONF3", "5"}});
  // The 12000 at R2 is gone because 250 was entered at R3 after it: the two exclude each other.
  EXPECT_EQ(Right(2), "`   ]");
  const int withFlaps3 = Word(0x5516);
  PressAndLook("R5");
  EXPECT_EQ(Right(5), "FULL");
  EXPECT_LT(Word(0x5516), withFlaps3);
  // With the other unit set, an entry with a decimal point is still read as inches, and only the
  // display changes to 1013.
  SetData.QnhUnits = true;
  Check({{"29.92", "L1", "1013"}});

  Open("GO AROUND");
  Check({{"1600/2600", "L5", "1600/2600"}, {"1800", "R5", " 1800"}, {"", "R6", ""}});
  // AccAlt doesn't hold the altitude shown: for the 2600 entered it is 600 less.
  EXPECT_EQ(CduData.AccAlt, 2000);
}

TEST_F(Perf, AFlushLeavesNothingOfTheLastFlight) {
  OpenFlight();
  ShowPage("TAKEOFF");
  Enter("130", "R4");
  Open("CLB");
  Enter("300", "L4");
  Pass(5);
  // Without a fuel figure before the flush, the dashes afterwards would prove nothing.
  ASSERT_NE(Right(1), "--.-");
  // Filled by hand, so that the flush has legs to remove here too.
  flight.ApprPlanLegs = plan.FlightLegs;

  FlushAllData();
  Open("TAKE OFF");
  EXPECT_EQ(Left(5), "----/----");
  EXPECT_EQ(ShownText(&ScreenFields::tc, 1), "  F=---");
  Open("CLB");
  EXPECT_EQ(Right(1), "--.-");
  EXPECT_EQ(ShownText(&ScreenFields::ti, 1), "");
  EXPECT_EQ(CduData.PreselSpeed, 0);
  EXPECT_TRUE(flight.ApprPlanLegs.Empty());
}

TEST_F(Perf, TheFuelAtTheDestinationIsThatOfThePlanAsItStands) {
  OpenFlight();
  // Each call lets time pass and opens CLB anew, so it reads a fresh prediction and not the figure
  // still on the screen.
  const auto fuel = [this] {
    Pass(3);
    Open("CLB");
    return Right(1);
  };
  ASSERT_GT(Val(fuel()), 10);
  Press("FUEL PRED");
  // With so little fuel the prediction stops at 0.0 and doesn't turn negative. Dashes are kept for
  // the case with no route at all, which the flush below brings about.
  Enter("2", "R3");
  EXPECT_EQ(fuel(), "0.0");
  FlushRoute();
  EXPECT_EQ(fuel(), "--.-");
}

TEST_F(Perf, ASlipInTheApproachSpeedIsNotFlown) {
  Fly("EDDF/LOWW", {"DKB"});
  Open("APPR");
  // Whatever the page makes of 1450, the speed commanded in the go-around has to come from
  // VrefSpeed, 15 above it.
  Enter("1450", "L5");
  aircraft.AcAlt = aircraft.AcRadarAlt = 1500;
  flight.GoAroundMode = true;
  UpdateGuidance();
  EXPECT_EQ(flight.CmdSpeed, aircraftType.VrefSpeed + 15);
}

TEST_F(Perf, AboveTheAccelerationHeightKeysAndColoursAreThoseOfClb) {
  Fly("EDDF/LOWW", {"DKB"});
  CduData.ZeroFuelWeight = 110000;
  // The stored page is still TAKE OFF, but in flight PERF shows CLB, and the keys must go by what
  // is shown.
  side.PerfPage = 1;
  ShowPage("PERF");
  ASSERT_EQ(Title(), "CLB");
  EXPECT_EQ(links.CellColor[5][10], 0);
  EXPECT_EQ(links.SmallLine[2], "ACT MODE  TIME DEST EFOB");
  // On TAKE OFF, L4 sets the transition altitude, where 280 would be read as 28000. It has to
  // arrive as a climb speed and leave that altitude alone.
  const int transition = SetData.TransAlt;
  Enter("280", "L4");
  EXPECT_EQ(entries.ClbSpeedEntry, "280");
  EXPECT_EQ(SetData.TransAlt, transition);
}

TEST_F(Perf, TheActivatedApproachSlowsDownWithTheFlaps) {
  Fly("EDDF/LOWW", {"DKB"});
  SetData.CruiseAlt = 20000;
  Open("CLB");
  PressAndLook("L6");
  EXPECT_EQ(SmallLeft(6), " CONFIRM");
  // L1 cancels the question, so the next L6 only asks again and the phase stays climb. It takes a
  // second L6 in a row to activate the approach.
  PressAndLook("L1");
  PressAndLook("L6");
  ASSERT_EQ(flight.FlightPhase, kClimbPhase) << "another key takes the question back";
  PressAndLook("L6");
  ASSERT_EQ(Title(), "APPR");
  EXPECT_EQ(Left(6), "");

  Enter("140", "L5");
  struct Step {
    int16_t flaps;
    const char* configuration;
    int speed;
  };
  // The speed falls with each flap setting until it reaches the 140 entered at L5. Setting 3
  // appears twice because the landing configuration decides: 149 while 4 is still to come, 140
  // when 3 is the last.
  for (const Step& step :
       {Step{0, "4", 226}, {1, "4", 194}, {2, "4", 149}, {3, "4", 149}, {3, "3", 140}, {4, "4", 140}}) {
    aircraftType.FlapSetting = step.flaps;
    CduData.LdgConf = step.configuration;
    // Set again in every step, so that each update starts from the same two values, whatever the
    // one before did to them.
    aircraftType.VssValues[1] = 155, aircraftType.VssValues[3] = 122;
    UpdateGuidance();
    EXPECT_EQ(flight.CmdSpeed, step.speed) << step.flaps;
  }
}

TEST_F(Perf, NoEntryIsFlownBeyondTheTypesMachNumber) {
  Fly("EDDF/LOWW", {"DKB"});
  aircraft.AcAlt = SetData.CruiseAlt = 35000;
  UpdateGuidance();
  Open("CRZ");
  // CmdSpeed holds a Mach number in thousandths, so .86 would be 860. At 35000 feet 340 knots is
  // above Mach .82 too, and both end at 820.
  for (const char* entry : {".86", "340"}) {
    Enter(entry, "L4");
    UpdateGuidance();
    EXPECT_EQ(flight.CmdSpeed, 820) << entry;
  }
}

TEST_F(Perf, TheApproachOfAnotherDestinationIsNotReturnedTo) {
  Fly("EDDF/LOWW", {"DKB"});
  flight.GoAroundMode = true;
  UpdateGuidance();
  // There must be a stored approach, or the keys below would have nothing to bring back by
  // mistake.
  ASSERT_FALSE(flight.ApprPlanLegs.Empty());
  Enter("/EDDM", "R1");
  Press("EXEC");
  const std::string planned = Plan();
  Press("PERF");
  // The first L6 asks and the second confirms, so both are needed to show that the plan stays as
  // it was.
  Press("L6");
  Press("L6");
  EXPECT_EQ(Plan(), planned);
  EXPECT_EQ(SetData.DestIcao, "EDDM");
}

TEST_F(Perf, TheSecondaryPlanCannotChangeTheFlightUnderWay) {
  Fly("EDDF/LOWW", {"DKB"});
  Press("SEC F-PLN");
  Press("L1");  // copies the active plan
  Press("SEC F-PLN");
  Press("R2");
  ASSERT_TRUE(plan.SecondaryShown);
  aircraft.AcRadarAlt = 0;  // or TAKE OFF could not be shown
  // Page numbers are those of PerfPage: 1 is TAKE OFF, 2 CLB, 3 CRZ and 4 DES. Each pair is a key
  // that would act on the active flight.
  for (const auto& [page, key] : std::vector<std::pair<int16_t, std::string>>{
           {1, "R2"}, {1, "R3"}, {2, "L3"}, {2, "L4"}, {2, "L6"}, {3, "L4"}, {4, "L3"}, {4, "L4"}}) {
    side.PerfPage = page;
    // The text has to suit the key, so that the refusal comes from the secondary plan and not from
    // a bad entry: R3 takes flaps, the others speeds.
    side.ScratchText = key == "R3" ? "2" : "280";
    Press(key);
    EXPECT_EQ(Scratchpad(), "NOT ALLOWED") << page << key;
  }
  // Gives the prediction a figure that could be shown, so that the empty field means it was held
  // back.
  predictions.LegFuel.Add(20000);
  ShowPage("PERF");
  EXPECT_EQ(Right(1), "") << "the fuel is that of the other plan";
  // The flexible temperature is one entry that the secondary plan does take. It must end up in
  // that plan's own data and leave the active 0 untouched.
  side.PerfPage = 1;
  side.ScratchText = "55";
  Press("R4");
  Press("PERF");
  EXPECT_EQ(plan.SecCduData.FlexTemp, 55);
  EXPECT_EQ(CduData.FlexTemp, 0);
}

class PerfAfterARestart : public Unit {
  // Makes the entries in an earlier session, so that the test sees only what was stored and loaded
  // again. The pages are chosen by number, 2 for CLB and 5 for APPR.
  void Prepare() override {
    SessionBefore([this] {
      Press("INIT");
      Enter("EDDF/LOWW", "R1");
      Press("EXEC");
      Press("PERF");
      side.ScratchText = "43";
      Press("R4");
      side.ScratchText = "6000";
      Press("L4");
      side.PerfPage = 2;
      side.ScratchText = "300";
      Press("L4");
      side.PerfPage = 5;
      side.ScratchText = "1000";
      Press("L1");
      side.ScratchText = "850";
      Press("R2");
      ShowPage("INITB");
      side.ScratchText = "-20";
      Press("R6");
      ShowPage("N1");
      side.ScratchText = "80";
      Press("R4");
    });
  }
};

TEST_F(PerfAfterARestart, TheEntriesStand) {
  Press("PERF");
  EXPECT_EQ(Right(4), "43\xB0");
  EXPECT_EQ(Left(4), "6000");
  // Only the number is changed here; the page is drawn anew while time passes, so the Pass must
  // come before the read.
  side.PerfPage = 2;
  Pass(1);
  EXPECT_EQ(Left(4), "300");
  side.PerfPage = 5;
  Pass(1);
  EXPECT_EQ(Left(1) + Right(2), "29.54 850");
  ShowPage("INITB");
  EXPECT_EQ(Right(6), "- 20");
  ShowPage("N1");
  EXPECT_EQ(Right(4), "80.0/80.0%");
}

TEST_F(Perf, TakeoffReference) {
  OpenFlight();
  Open("TAKE OFF");
  Enter("2/1.5UP", "R3");
  ShowPage("TAKEOFF");
  // The Fahrenheit value is not worked out from the rounded 14, which would give 57.2, but from
  // the temperature before rounding.
  EXPECT_EQ(Left(1), "14 C 58 F");
  const std::string no = "NOT ALLOWED";
  // An empty scratchpad at R1 copies the value down. At L2, 60 comes out as 39 C, which is 102.2
  // F. The flaps entered at L4 then drop the 145 of R1, which is why a computed speed is expected
  // below.
  Check({{"145", "R1", "145"},
         {"", "R1", "145", "145"},
         {"40000", "R1", "145", no},
         {"60", "L2", "39 C +102 F"},
         {"CLR", "L2", "-- C"},
         {"92.5", "L3", "92.5%"},
         {"1+F", "L4", "1+F"},
         {"3", "L4", "3"},
         {"150", "R4", "150.0"},
         {"ABC", "R4", "150.0", no},
         {"9E9", "R4", "150.0", no},
         {"1", "R5", "", no}});
  // L4 replaces the flaps alone; the trim of the 2/1.5UP entered on the other page stays.
  EXPECT_EQ(entries.FlapsThs, "3/1.5UP");
  EXPECT_EQ(SmallLeft(3), "   MAN 27k N1");
  EXPECT_EQ(ShownText(&ScreenFields::mr, 1), std::to_string(aircraftType.V1Speed)) << "computed again";
  SetData.WeightUnits = true;
  Check({{"68", "R4", "68.0"}});
  // 68 tonnes at about 2204.6 pounds each are some 149913 pounds: the weight is kept in pounds
  // whatever the display unit.
  EXPECT_NEAR(SetData.GrossWeight, 149912, 2);
}

TEST_F(Perf, TheTakeOffSpeedsOfANewFlightAreComputedUntilThePilotEntersHis) {
  constexpr uint32_t kWords = 0x5510;
  OpenFlight();
  CduData.V1Entry = CduData.VrEntry = CduData.V2Entry = -1;  // as older versions stored them
  // Stores a preset with the -1 values in it, for the last of the three ways below to load.
  ShowPage("PRESET"), Enter("OLD", "L1"), Pass(0.5);
  const struct {
    const char *page, *entry, *key;
  } ways[] = {{"INIT", "EDDFLSZH1", "L1"}, {"INIT", "EDDM/LOWW", "R1"}, {"PRESET", "OLD", "R1"}};
  for (const auto& way : ways) {
    SCOPED_TRACE(way.entry);
    ShowPage(way.page), Pass(0.5), Put(way.entry, way.key), Pass(0.5);
    ShowPage("TAKEOFF");
    const int computed[] = {aircraftType.V1Speed, aircraftType.VrSpeed, aircraftType.V2Speed};
    for (int line = 1; line <= 3; ++line) {
      const int speed = computed[line - 1];
      ASSERT_GT(speed, 100);
      // The computed speed stands in the small field and an entered one in the large. Joined, they
      // match only if one of the two is empty.
      EXPECT_EQ(ShownText(&ScreenFields::mr, line) + Right(line), NumText(speed)) << Screen();
      EXPECT_EQ(Word(kWords + 2 * static_cast<uint32_t>(line - 1)), speed);
    }
    // The speed goes in before the flaps, and this flap entry must not take it away, neither on
    // the page nor in the word 0x5512.
    Put("151", "R2"), Pass(0.5), Put("2", "L4"), Pass(0.5);
    EXPECT_EQ(Right(2), "151");
    EXPECT_EQ(Word(kWords + 2), 151);
  }
}

TEST_F(Perf, ApproachReference) {
  OpenFlight();
  ShowPage("APPR");
  EXPECT_NE(Left(2), "0.0%");
  EXPECT_EQ(Left(4) + Left(5), "") << "no runway is chosen yet";
  SetData.DestRwy = "29";
  // The 138 at R1 has to come before the flaps at R4, since the change of flaps is what removes
  // it.
  Check({{"97", "L2", "97.0%"}, {"138", "R1", "138"}, {"140", "L1", "140.0"}, {"3", "R4", "- - / - - -"}});
  EXPECT_EQ(ShownText(&ScreenFields::ti, 1), "3");
  EXPECT_EQ(Right(1), "") << "other flaps, another speed";
  EXPECT_THAT(Left(4), StartsWith("1148")) << Screen();
  EXPECT_EQ(Left(5), "109.55 LOWW");
  EXPECT_THAT(Right(5), StartsWith("29"));

  // The flaps of this page and the published speed are separate: clearing R4 falls back to the
  // lever's 2, yet the word follows the configuration of PERF APPR.
  const int withFlaps3 = Word(0x5516);
  Check({{"CLR", "R4", "- - / - - -"}});
  EXPECT_EQ(ShownText(&ScreenFields::ti, 1), " 2") << "the lever";
  EXPECT_EQ(Word(0x5516), withFlaps3) << "PERF APPR shows CONF3";
  Enter("X", "R4");
  EXPECT_EQ(Word(0x5516), withFlaps3);
}

TEST_F(Perf, NothingOnTheReferencePagesOverwritesItsNeighbour) {
  OpenFlight();
  ShowPage("TAKEOFF");
  Enter("60", "L2");
  // Line n has its label in SmallLine[2n] and its value in LargeLine[2n + 1], so L2 is index 5.
  // Whole lines are compared, since a field that is too long shows up as a shifted neighbour.
  EXPECT_THAT(links.LargeLine[5], MatchesRegex("39 C \\+102 F 1[0-9][0-9] +"));
  SetData.DestRwy = "29";
  ShowPage("APPR");
  EXPECT_EQ(links.SmallLine[2], " GROSS WT LB FLAPS VREF ");
  EXPECT_THAT(links.LargeLine[3], MatchesRegex("143.5 +4 +1[0-9][0-9] +"));
  EXPECT_EQ(links.SmallLine[8], "   LOWW 29   FLAP/SPEED ");
}

TEST_F(Perf, ThePointOfProgStandsInThePathFileByItsNameUntilItIsCleared) {
  OpenFlight();
  const auto drawn = [this](const std::string& entry, const std::string& shown) {
    Press("PROG"), Enter(entry, "R4"), Pass(1);
    EXPECT_EQ(Right(4), shown);
    // The spaces belong to the search text, so a longer name that merely contains these letters
    // doesn't count.
    return ReadFile("pfd.pln").find(" FXWUR  ") != std::string::npos;
  };
  EXPECT_TRUE(drawn("WUR", "WUR"));
  Press("CLR");
  EXPECT_FALSE(drawn("", "`    ]"));
}

TEST_F(Perf, ClrBesideTheClimbLimitLeavesTheOthers) {
  Pass(10);  // the thrust cycle begins
  ShowPage("N1");
  const std::string toga = Right(2), continuous = Right(3), climb = Right(4), cruise = Right(5);
  Check({{"93", "R4", "93.0/93.0%"}});
  // Time passes after the key so that the thrust cycle runs, and all four limits are then compared
  // with those from before the entry.
  Press("CLR"), Pass(0.5), Press("R4"), Pass(2);
  EXPECT_EQ(Right(2) + Right(3) + Right(4) + Right(5), toga + continuous + climb + cruise);
}

TEST_F(Perf, ThrustLimits) {
  Pass(10);  // the thrust cycle begins
  ShowPage("N1");
  const std::string toga = Right(2), climb = Right(4);
  const int published = Word(0x0516);
  EXPECT_EQ(Left(6), "");
  // A limit that is too low, such as 30 at R2, brings the computed one back without a message. At
  // R1, 300 gives 1500, but 40000 is refused and 2000 stays.
  Check({{"92.5", "R3", "92.5/92.5%"},
         {"", "R3", "92.5/92.5%", "92.5"},
         {"30", "R2", toga},
         {"96", "R2", "96.0/96.0%"},
         {"80", "R4", "80.0/80.0%"},
         {"2000", "R1", " 2000"},
         {"40000", "R1", " 2000", "NOT ALLOWED"},
         {"300", "R1", " 1500"}});
  // The word holds tenths of a percent, so the 80.0 of the climb limit is 800.
  EXPECT_EQ(Word(0x0516), 800);
  EXPECT_EQ(SmallRight(4), "MANUAL");
  ASSERT_EQ(Left(6), "<SAVE");
  // One key gives up every manual limit, and the prompt goes with them.
  Press("L6");
  EXPECT_EQ(Word(0x0516), published);
  EXPECT_EQ(Right(2), toga);
  EXPECT_EQ(Right(4), climb);
  EXPECT_EQ(Left(6), "");
}

}  // namespace
