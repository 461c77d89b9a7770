// The secondary plan: prepared beside the one that is flown.
#include <algorithm>
#include <string>
#include <vector>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/plan/flight_to_vienna.h"
#include "tests/rig.h"

namespace {

// Each test starts with a confirmed flight and no secondary. The same variables (SetData, CduData,
// the legs) hold whichever plan is shown, so a check of the flown plan comes after the SEC F-PLN
// key, which brings its values back.
class Secondary : public Unit {
 protected:
  void SetUp() override {
    Unit::SetUp();
    Press("INIT");
    Enter("EDDF/LOWW", "R1");
    Enter("DLH1234", "L3");
    // The entry is kept one higher: 35 is 36 in CduData.CostIndex, which is the number that the
    // tests compare.
    Enter("35", "L5");
    InsertFixes({"WUR", "DKB", "ERL", "MAH", "LNZ"});
    exec(Exec::confirm);
    StopDataCycle();  // only the keys move things
  }
};

constexpr const char* kFlown = "WUR DKB ERL MAH LNZ --- LOWW ";

TEST_F(Secondary, WithoutOneThereIsNothingToShow) {
  Press("SEC F-PLN");
  EXPECT_EQ(Title(), "SEC INDEX") << Screen();
  EXPECT_EQ(Left(2), "<SEC F-PLN");
  EXPECT_EQ(Left(4), "");
  for (const char* key : {"L2", "L4"}) {
    // Emptied for each key, so that the message has to come from the key under test and not from
    // the one before.
    side.ScratchText.clear();
    Press(key);
    EXPECT_EQ(Scratchpad(), "NOT ALLOWED") << key;
    EXPECT_EQ(Plan(), kFlown);
  }
}

TEST_F(Secondary, OtherProgramsGetTheValuesOfThePlanFlown) {
  Press("SEC F-PLN"), Press("L1"), Press("F-PLN");
  // Set after the copy was made and with the flown plan back in place, so the secondary does not
  // have these values. Whatever is sent while it is shown must come from the flown plan.
  CduData.V1Entry = -141;
  CduData.DhMda = 200;
  CduData.N1ClbRef = -77;  // the pilot's
  SetData.DestElevation = 1230;
  Press("SEC F-PLN"), Press("L2");
  ASSERT_TRUE(plan.SecondaryShown);
  Pass(11);  // the thrust cycle begins after 10 s
  fsRequest();
  // The minus signs are dropped on the way out, and the units differ: -77 is sent as 770 and -141
  // as 141, while 200 and 1230 go out as 20 and 123.
  EXPECT_EQ(server->Get<int16_t>(offset::kN1Limit), 770);
  EXPECT_EQ(server->Get<int16_t>(offset::kV1), 141);
  EXPECT_EQ(server->Get<int16_t>(offset::kMinimums), 20);
  EXPECT_EQ(server->Get<int16_t>(offset::kDestinationElevation), 123);
}

class AfterAnExitOnTheSecondaryPlan : public Unit {
  void Prepare() override {
    // A whole session runs before the one under test and ends while the secondary is shown. The
    // window position and the brightness belong to the unit and not to a plan, so they must
    // survive the end of the program even then.
    SessionBefore([this] {
      Press("SEC F-PLN"), Press("L1");
      ASSERT_TRUE(plan.SecondaryShown);
      MainWindow()->window.Left(750);
      SetData.Brightness = 0.5;
      Form_KeyDown('A', 4);  // Alt + A
      Pass(1);
    });
  }
};

TEST_F(AfterAnExitOnTheSecondaryPlan, TheUnitHasKeptWhatIsItsOwn) {
  EXPECT_EQ(MainWindow()->window.Left(), 750);
  EXPECT_EQ(SetData.Brightness, 0.5);
  EXPECT_EQ(SetData.AutoTuneNavs, 1);
}

TEST_F(Secondary, WorkOnItNeverTouchesWhatIsFlown) {
  // Each of these gets a value that a new flight would not have, so that a leak from the secondary
  // shows. The type record on disk is compared as well, because an edit of the secondary must not
  // be saved there.
  aircraft.OnGround = false;
  flight.FlightPhase = 2;
  flight.HoldData.Active = true;
  flight.FromLeg.Ident = "TAU";
  SetData.ActiveLeg = 3;
  const std::string typeRecord = ReadFile("CduType.bin");
  const auto expectUntouched = [&](const char* when) {
    EXPECT_EQ(Plan(), kFlown) << when;
    EXPECT_EQ(SetData.OrigIcao, "EDDF") << when;
    EXPECT_EQ(SetData.FlightNumber, "DLH1234") << when;
    EXPECT_EQ(SetData.ActiveLeg, 3) << when;
    EXPECT_EQ(CduData.CostIndex, 36) << when;
    EXPECT_EQ(flight.FlightPhase, 2) << when;
    EXPECT_TRUE(flight.HoldData.Active) << when;
    EXPECT_EQ(flight.FromLeg.Ident, "TAU") << when;
    EXPECT_EQ(ReadFile("CduType.bin"), typeRecord) << when;
  };

  Press("SEC F-PLN");
  Press("R1");
  EXPECT_EQ(side.CurrentPage, "INIT");
  // A secondary begun with R1 is empty and takes nothing over from the flown plan.
  EXPECT_EQ(Right(1), "\b\b\b\b/\b\b\b\b");
  EXPECT_EQ(Left(3), std::string(8, kBox));
  Enter("EDDM/EDDH", "R1");
  Enter("EDDS/EDDH", "R1");  // another flight altogether
  Enter("DLH5", "L3");
  Enter("80", "L5");
  EXPECT_EQ(Right(1), "EDDS/EDDH");
  EXPECT_TRUE(ifexec());
  Press("SEC F-PLN");
  expectUntouched("after INIT");
  EXPECT_EQ(Left(4), "{ACTIVATE SEC");

  // The last edit was one that the primary plan has not seen.
  Press("DIR");
  // The last modification was made on the secondary. Erasing on the flown plan must bring back the
  // state of that plan, not one kept for the other.
  Press("L6");
  expectUntouched("after ERASE");

  // The erase has not harmed the secondary either: its entries are still there until L3 deletes
  // it.
  Press("SEC F-PLN");
  Press("R1");
  EXPECT_EQ(Right(1), "EDDS/EDDH");
  EXPECT_EQ(Left(3), "DLH5");
  Press("SEC F-PLN");
  Press("L3");
  EXPECT_EQ(Left(4), "");
  expectUntouched("after DELETE SEC");
}

TEST_F(Secondary, ACopyBecomesTheActivePlanAgain) {
  SetData.DestRwy = "11", SetData.ApprName = "ILS11";
  Press("SEC F-PLN");
  Press("L1");
  EXPECT_EQ(side.CurrentPage, "LEGS");
  EXPECT_TRUE(side.ShowSecondary);
  // Changed only in the copy. The flown plan shows 36 again below, and 81 takes effect with the
  // activation.
  CduData.CostIndex = 81;
  Press("SEC F-PLN");
  EXPECT_EQ(CduData.CostIndex, 36);
  Press("PERF"), Press("R6"), Enter("280", "L4");
  Press("SEC F-PLN"), Press("L4");
  // Entered in the flown plan after the copy was made, so the secondary does not know it, and yet
  // it survives the activation. The ILS frequency is not set by this test and has to follow from
  // the runway and the approach.
  EXPECT_EQ(CduData.PreselSpeed, 280) << "the aircraft goes on flying it";
  EXPECT_EQ(Plan(), kFlown);
  EXPECT_NEAR(radios.ArrIlsFreq, 110.3, 0.001);
  EXPECT_FALSE(side.ShowSecondary);
  // Reads the stored record back, so 81 here means that the activation also saved it.
  LoadType();
  EXPECT_EQ(CduData.CostIndex, 81);
}

TEST_F(Secondary, AKeyThatComesDuringThePredictionsEditsThePlanOnTheScreen) {
  Press("SEC F-PLN"), Press("L1");
  ASSERT_EQ(Left(2), "WUR") << Screen();
  platform::Timer pilot([&] {
    // The timer switches itself off first, so the keys are pressed only once.
    pilot.Enable(false);
    Press("CLR"), Press("L2");
  });
  pilot.Interval(1);
  pilot.Enable(true);
  // Lets the interval run out, so the timer is already due when the predictions start and its keys
  // fall into their run. WUR must then vanish from the secondary, the plan on the screen, and stay
  // in the flown one.
  platform::Hold(2);
  CalcPredictions();
  Pass(0.2);
  EXPECT_EQ(Plan(), "DKB ERL MAH LNZ --- LOWW ");
  Press("SEC F-PLN");
  EXPECT_EQ(Plan(), kFlown);
}

TEST_F(Secondary, AnotherDestinationEndsTheGoAroundAndHasNoRouteToTheOldAlternate) {
  SetData.AltnIcao = "EDDS";
  plan.AltnLegs.Add(Leg("MAH"));
  // L1 copies and L4 activates at once. The destination is the same, so the route to the alternate
  // remains valid and stays.
  Press("SEC F-PLN"), Press("L1"), Press("SEC F-PLN"), Press("L4");
  EXPECT_EQ(plan.AltnLegs.Last(), 1) << "a copy keeps it";

  Press("SEC F-PLN"), Press("R1");
  Enter("LOWW/EDDH", "R1");
  SetData.AltnIcao = "EDDS";
  Press("SEC F-PLN"), Press("L2");
  for (const LegRec& entry : screen.PlanLegs) EXPECT_NE(entry.Ident.Str(), "MAH");
  Press("SEC F-PLN");
  // Set with the flown plan in place, just before the activation that has to end it.
  flight.GoAroundMode = true;
  Press("L4");
  EXPECT_EQ(SetData.DestIcao, "EDDH");
  EXPECT_TRUE(plan.AltnLegs.Empty());
  EXPECT_FALSE(flight.GoAroundMode);
}

TEST_F(Secondary, AFlushForgetsTheArrivalIlsOfBothPlans) {
  SetData.DestRwy = "11";
  radios.ArrIlsFreq = 110.3;
  Press("SEC F-PLN"), Press("L1"), Press("INIT");
  Press("CLR"), Press("R1");
  EXPECT_EQ(radios.ArrIlsFreq, 0);
  // The flush happens while the copy is shown, so the runway of the other plan is checked in its
  // stored record.
  EXPECT_TRUE(plan.SecSetData.DestRwy.Blank());
}

class SecondaryUnderWay : public FlightToVienna {
 protected:
  void Copy() { Press("SEC F-PLN"), Put("", "L1"); }
  // L3 deletes a secondary left from an earlier case. Without it R1 would open that one again
  // instead of starting an empty one.
  void Begin(const std::string& entry, const char* key = "R1") {
    Press("SEC F-PLN"), Press("L3"), Press("R1"), Put(entry, key);
  }
  void Activate() { Press("SEC F-PLN"), Put("", "L4"); }
};

TEST_F(SecondaryUnderWay, ItGoesOnToTheFixBeingFlownTo) {
  Copy(), Press("F-PLN");
  Overfly("WUR", 160), Overfly("DKB", 140);
  PlaceAircraft(48.9, 10.53, 140, 33000), Pass(1);  // nearer to DKB than to MAH
  // The copy dates from before WUR and DKB were passed. Its active leg must follow the fix now
  // being flown to, with DKB as the start of the leg, or guidance would steer for another line.
  Activate();
  EXPECT_EQ(Ahead(), "MAH LNZ --- LOWW ");
  Pass(5);
  EXPECT_EQ(Left(1), "DKB");
  EXPECT_NEAR(flight.GuidanceTrack, 141, 5) << "not over to the line from the origin";
}

TEST_F(SecondaryUnderWay, WithoutThatFixItBeginsAheadAndLosesNothingThatIsStillToCome) {
  const struct {
    // From this position only fixes ahead become active. In the first route FFM and SULUS are
    // dropped. In the second, row 3 puts a gap before WLD, and what follows that gap is kept. In
    // the third none lies ahead, so a gap comes first and both fixes stay.
    std::vector<std::string> route;
    int gapBefore;  // row; 0: none
    const char* ahead;
  } cases[] = {
      {{"FFM", "SULUS", "CHIEM", "SBG"}, 0, "CHIEM SBG --- LOWW "},
      {{"FFM", "SBG", "WLD"}, 3, "SBG --- WLD --- LOWW "},
      {{"SULUS", "FFM"}, 0, "--- SULUS FFM --- LOWW "},
  };
  PlaceAircraft(49.3, 10.2, 140, 33000), Pass(1);
  for (const auto& c : cases) {
    Begin("EDDF/LOWW"), Route(c.route);
    if (c.gapBefore != 0) InsertLeg(c.gapBefore, DiscontinuityLeg());
    Activate();
    EXPECT_EQ(Ahead(), c.ahead);
  }
}

TEST_F(SecondaryUnderWay, WhatLeadsUpToTheFixPassedLastHasBeenFlown) {
  Overfly("WUR", 160);
  Begin("EDDF/LOWW"), Route({"CHIEM", "WUR", "SBG"}), Activate();
  // WUR was the last fix passed, so the route counts as flown up to there, although CHIEM in front
  // of it was never reached.
  EXPECT_EQ(Ahead(), "SBG --- LOWW ");
}

TEST_F(SecondaryUnderWay, WithNoFixAheadTheGapComesBehindThoseAlreadyFlown) {
  Overfly("WUR", 160), Overfly("DKB", 250);
  Begin("EDDF/LOWW"), Route({"WUR", "SBG"}), Activate();
  // WUR has been flown and SBG is not ahead on this heading. The gap therefore stands between them
  // and leaves the way to SBG to the pilot.
  EXPECT_EQ(Ahead(), "--- SBG --- LOWW ");
}

TEST_F(SecondaryUnderWay, AReturnAfterTakeOffKeepsItsApproach) {
  Begin("EDDF/EDDF"), Arrivals(), Choose("ILS25C"), Press("R6");
  // Read while the secondary is still shown. The origin is also the destination and the aircraft
  // is close to it, yet none of these legs may be taken as flown; only a gap is added in front.
  const std::string planned = Plan();
  Press("F-PLN");
  PlaceAircraft(50.02, 8.49, 249, 2000), Pass(1);
  Activate(), Pass(1);
  EXPECT_THAT(Ahead(), testing::EndsWith(planned));
  EXPECT_THAT(Ahead(), testing::StartsWith("--- "));
}

TEST_F(SecondaryUnderWay, AHoldGoesOnWhenThePlanHasItToo) {
  HoldAtWurzburg();
  Copy();
  // The copy contains the hold but is not the plan being flown, so it offers no exit. Activating
  // it must not interrupt the hold.
  EXPECT_THAT(Screen(), testing::Not(testing::HasSubstr("EXIT*")));
  Activate(), Pass(1);
  EXPECT_TRUE(flight.HoldData.Active) << Ahead();
}

TEST_F(SecondaryUnderWay, WhatWasEnteredThereComesWithIt) {
  // Collects what INIT, INITB and PERF show into one string. It is read once with the secondary on
  // the screen and again after the activation, so a field lost on the way makes the two differ.
  const auto entered = [this] {
    ShowPage("INIT");
    std::string shown = Left(2) + Left(6) + Right(6) + std::to_string(plan.AltnLegs.Last());
    ShowPage("INITB"), shown += Left(3) + Left(5);
    side.PerfPage = 1, ShowPage("PERF");
    return shown + Left(4);
  };
  Begin("LOWW/EDDF"), Put("250/-40", "L6"), Put("40000", "R6"), Put("LSZH", "L2"), Press("R6");
  ShowPage("INITB"), Put("", "R1"), Put("/20", "L3"), Put("9", "L5");
  Press("SEC F-PLN"), Press("R2"), Put("7000", "L4");
  const std::string prepared = entered();
  // Makes sure that there is a route to the alternate; two empty ones would compare equal as well.
  EXPECT_FALSE(plan.AltnLegs.Empty());
  Activate(), Pass(2);
  EXPECT_EQ(entered(), prepared);
}

TEST_F(SecondaryUnderWay, TheNextFlightIsPreparedInTheCruiseAndBeginsAtItsOrigin) {
  Overfly("WUR", 160), Press("F-PLN"), Pass(5);
  const auto listed = [](const char* ident) {
    return std::ranges::any_of(screen.PlanLegs, [&](const LegRec& leg) { return leg.Ident == ident; });
  };
  // The flown plan lists the computed (T/D) and fills the last row. This has to hold first, or its
  // absence from the copy below would prove nothing.
  ASSERT_TRUE(listed("(T/D)") && !Right(6).empty()) << Screen();
  Copy();
  EXPECT_EQ(Left(1), "WUR");
  EXPECT_FALSE(listed("(T/D)"));

  Begin("LOWWEDDF1", "L1"), Press("SEC F-PLN"), Press("L2");
  // A flight that has not begun starts with its origin, although the aircraft is in the cruise of
  // another one.
  EXPECT_THAT(Left(1), testing::StartsWith("LOWW"));
  EXPECT_EQ(Right(6), "") << Screen();

  Press("F-PLN");
  // Now the aircraft stands at the origin of the prepared flight. After the activation that origin
  // must still be the first row, and its key must lead on to the departures.
  PlaceAircraft(48.1103, 16.5697, 160, 0), Pass(2);
  ASSERT_TRUE(aircraft.OnGround);
  Activate(), Pass(1);
  EXPECT_THAT(Left(1), testing::StartsWith("LOWW"));
  Put("", "L1"), Press("L1");
  EXPECT_EQ(side.CurrentPage, "SID");
}

}  // namespace
