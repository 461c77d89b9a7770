// Go-arounds, and what can follow them.
#include <random>

#include "mcdu/common/unit.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/routes.h"
#include "tests/flight/flight.h"

namespace {

using testing::ElementsAre;

TEST_F(Flight, AnApproachEndsInAGoAroundAndTheMissedApproach) {
  Initialise("150");
  EnterRoute({"LNZ", "STO"});
  Press("EXEC");
  Arrivals(), Choose("ILS11"), Press("R6");
  // The approach is joined to the route with a gap in between, which has to go before the aircraft
  // can fly from STO into the approach by itself.
  ClearGap();
  Press("EXEC");
  // The aircraft starts 40 NM from STO on a bearing of 260 and heads for it on 80, so the whole
  // approach lies ahead.
  Place(Moved(Fix("STO"), 260, 40), 80, 15000);
  Press("DIR");
  Enter("STO", "L1");
  Press("R6");
  FlyUntil([&] { return standIn->Altitude() < 1000; });
  EXPECT_EQ(server->Get<uint16_t>(0x0350), 0x1030) << "the ILS";
  EXPECT_EQ(ActiveIdent(), "RW11");
  EXPECT_NEAR(Passing("WW812").altitude, 3000, 250);
  EXPECT_GT(Passing("WW811").altitude, 4950);

  server->Put<uint16_t>(0x48F2, 6);  // thrust levers to the stop
  FlyUntil([] { return flight.HoldData.Active; }, 20);
  EXPECT_THAT(phases, ElementsAre(2, 3, 4, 5));
  EXPECT_GT(Passing("(2000)").altitude, 1930);              // noted up to 70 ft of climb before the leg ends
  FlyUntil([] { return flight.HoldData.Phase == 4; }, 10);  // once round
  EXPECT_NEAR(standIn->Altitude(), 5000, 50);
  EXPECT_LT(Distance(track.back().place, Fix("SNU")), 8);
}

TEST_F(Flight, AGoAroundFliesTheHoldAsEnteredAndEndsWithADiversion) {
  PlanRunway11AtVienna();
  // Puts a second hold into the plan, before the one of the missed approach, to show that the
  // later one cannot be opened while the first exists.
  Press("L" + LineOf("STO")), Press("L3"), Press("R6");
  Press("L" + LineOf("HOLD AT"));
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED") << "the hold at STO comes first";
  // Removes the hold at STO again. After that, the same key that was refused above opens the hold
  // of the missed approach.
  Press("L" + LineOf("HOLD R")), Press("L6");
  Press("L" + LineOf("HOLD AT"));
  Enter("200", "L1"), Press("L2"), Press("R6");

  Place(Moved(Fix("STO"), 260, 15), 80, 8000);
  FlyUntil([&] { return standIn->Altitude() < 1000; }, 30);
  server->Put<uint16_t>(0x48F2, 6);  // thrust levers to the stop
  FlyUntil([] { return flight.HoldData.Active; }, 20);
  // Fix and turn are read as one string: SNU and then L, since the press of L2 has changed the
  // turn.
  EXPECT_EQ(flight.HoldData.Fix.Str() + flight.HoldData.Turn.Str(), "SNUL");
  EXPECT_EQ(flight.HoldData.InboundCourse, 200);

  Press("F-PLN"), Press("L6"), Press("L4");
  EXPECT_EQ(Left(2), "LHBP") << Screen();
  // The diversion is only a proposal so far. Phase and level must stay those of the go-around
  // until R6 inserts it.
  Pass(3);
  EXPECT_EQ(flight.FlightPhase, 5) << "until it is inserted";
  EXPECT_NEAR(standIn->Altitude(), 5000, 50) << "nor is the level of the missed approach given up";
  Press("R6");
  FlyUntil([&] { return standIn->Altitude() > 9000; }, 15);
  EXPECT_FALSE(flight.GoAroundMode);
  // AngleDiff is used because headings wrap at north: 355 and 5 are 10 degrees apart, not 350.
  EXPECT_NEAR(AngleDiff(standIn->Heading(), Course(track.back().place, Fix("LHBP"))), 0, 15);
}

// As after an engine failure.
TEST_F(ToVienna, FullThrustInTheTakeOffBeginsNoGoAround) {
  constexpr uint8_t kFlex = 5, kToga = 6, kClimb = 4;
  // Lets one cycle pass after a change, so that the program sees each position of the levers, and
  // notes the moment for the list of phases.
  const auto setLevers = [&](uint8_t position) { server->Put<uint8_t>(0x48F2, position), Pass(kCycle), Note(); };
  setLevers(kFlex);
  TakeOff();
  for (const double pushedAt : {1264, 3800}) {  // ft; below and above the acceleration altitude
    FlyUntil([&] { return standIn->Altitude() > pushedAt; }, 5);
    // With the flaps out, full thrust on an approach would begin a go-around. The test would prove
    // nothing if they were already in.
    ASSERT_NE(aircraft.FlapsPosRaw, 0);
    setLevers(kToga), setLevers(kClimb);
  }
  FlyUntil([&] { return standIn->Altitude() > 12000; }, 15);
  // No other phase may have turned up, not even briefly between the two pushes.
  EXPECT_THAT(phases, ElementsAre(1));
}

// By hand, below the acceleration altitude.
class LowCircuit : public Flight {
  void Prepare() override {
    Flight::Prepare();
    start.familyAutopilot = false;
  }
};

TEST_F(LowCircuit, FullThrustOnItsFinalBeginsAGoAround) {
  const auto flyTo = [&](double altitude) { server->Put(0x07D4, Whole(altitude / 3.28084 * 65536)); };
  Initialise("", "EDDF/EDDF");
  server->Put<uint16_t>(0x07E2, 160);
  flyTo(1500), TakeOff();
  FlyUntil([&] { return standIn->Altitude() > 1450; }, 5);
  flyTo(0);
  FlyUntil([&] { return standIn->Altitude() < 1000; }, 5);
  // The circuit stays so low that the program still regards it as a take-off. That alone must not
  // suppress the go-around, as it does for full thrust in the climb.
  ASSERT_TRUE(flight.TakingOff && aircraft.FlapsPosRaw != 0);
  server->Put<uint8_t>(0x48F2, 6), Pass(1);
  EXPECT_TRUE(flight.GoAroundMode);
}

// On the way from STO to runway 11 at Vienna, with Budapest as the alternate.
class GoAround : public Flight {
 protected:
  void Prepare() override {
    Flight::Prepare();
    start.airports.push_back({47.4369, 19.2556, 495});
  }
  // A test begins 15 NM west of STO at 8,000 ft, heading for the fix, with the approach to runway
  // 11 already in the plan.
  void SetUp() override {
    Flight::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
    PlanRunway11AtVienna();
    Place(Moved(Fix("STO"), 260, 15), 80, 8000);
  }
  // Drops the pending modification by way of LEGS. The scratchpad is emptied first, so that L6 is
  // pressed without a text to enter. The prompt must be there, so the call also shows that
  // something was pending.
  void Erase() {
    side.ScratchText.clear();
    ShowPage("LEGS");
    ASSERT_EQ(Left(6), "{ERASE") << Screen();
    Press("L6"), Pass(1);
  }
  // Pushes the levers to the stop for a second and pulls them back to climb. The go-around has to
  // go on after they have returned, and a later call is a new push.
  void FullThrust() {
    constexpr uint32_t kThrustLevers = 0x48F2;
    constexpr uint8_t kToga = 6, kClimb = 4;
    server->Put(kThrustLevers, kToga);
    Pass(1);
    server->Put(kThrustLevers, kClimb);
  }
  // Flies the approach down to the last leg and below 1,100 ft before going around. Asking for the
  // runway as well makes sure that the fixes before it have been passed.
  void BreakOffAndHold(const std::string& runway, const std::string& fix) {
    FlyUntil([&] { return ActiveIdent() == runway && standIn->Altitude() < 1100; }, 40);
    FullThrust();
    ExpectHoldAt(fix);
  }
  // Waits for the inbound leg of the hold, then checks that the aircraft flies it in the go-around
  // phase, at the level and speed expected. It is also called a second time to show that a hold
  // goes on undisturbed.
  void ExpectHoldAt(const std::string& fix) {
    constexpr int kInbound = 4;
    FlyUntil([] { return flight.HoldData.Active && flight.HoldData.Phase == kInbound; }, 30);
    EXPECT_EQ(flight.HoldData.Fix, fix);
    EXPECT_EQ(flight.CmdSpeed, 226) << "with a clean wing";
    EXPECT_EQ(flight.FlightPhase, 5);
    EXPECT_NEAR(standIn->Altitude(), 5000, 50);
    EXPECT_LT(Distance(track.back().place, Fix(fix)), 8);
  }
  // The blank after HOLD keeps a fix such as HOLDN from being taken for the hold. The key to the
  // right of its row leaves it.
  void LeaveHold() { Press("F-PLN"), Press("R" + LineOf("HOLD ")); }
  // The ILS is compared with what the program has tuned at 0x0350, so landing on the right runway
  // with the wrong radio fails too.
  void ExpectLandingOn(const std::string& runway, uint16_t ils) {
    FlyUntil([&] { return standIn->OnGround(); }, 60);
    EXPECT_LT(Distance(track.back().place, Fix(runway)), 1.5) << Plan();
    EXPECT_EQ(flight.FlightPhase, 4);
    EXPECT_EQ(server->Get<uint16_t>(0x0350), ils);
  }
};

// Over NATOR to Zurich, lower than most approaches begin.
class LowCruise : public GoAround, public testing::WithParamInterface<const char*> {
 protected:
  void Prepare() override {
    GoAround::Prepare();
    start.airports.push_back({47.4581, 8.5480, 1416});
  }
  // Calls the SetUp of Flight and not that of GoAround, which would plan the way to Vienna. For
  // that reason the drawing is switched off here again.
  void SetUp() override {
    Flight::SetUp();
    settings.UseOpenGL = false;
    Initialise(GetParam(), "EDDF/LSZH");
    EnterRoute({"NATOR"});
    Arrivals(), Choose("ILS14"), Press("R6");
    ClearGap();
    Press("EXEC");
    // The parameter is a flight level: "40" puts the aircraft at 40 * 100 = 4,000 ft.
    Place(Moved(Fix("NATOR"), 340, 10), 160, Val(GetParam()) * 100);
  }
};

TEST_P(LowCruise, TheWholeApproachComesBackAfterAGoAround) {
  FlyUntil([&] { return ActiveIdent() == "RW14" && standIn->Altitude() < 1900; }, 40);
  EXPECT_EQ(flight.FlightPhase, 4) << Plan();
  FullThrust();
  FlyUntil([] { return flight.HoldData.Active; }, 30);
  Press("PERF"), Press("L6"), Pass(0.5), Press("L6"), Pass(0.5);
  // OSNEM and MILNI had been passed before the go-around, yet they have to be in the plan again,
  // in their order and without a gap.
  EXPECT_EQ(Plan(), "OSNEM MILNI RW14 LSZH14 ");
  ExpectLandingOn("RW14", 0x0830);
}
INSTANTIATE_TEST_SUITE_P(Levels, LowCruise, testing::Values("40", "60", "90"),
                         [](const auto& level) { return std::string("FL") + level.param; });

TEST_F(GoAround, ASecondOneFliesTheNewMissedApproach) {
  BreakOffAndHold("RW11", "SNU");
  // The new approach is chosen while the aircraft holds. It lies behind the hold, which therefore
  // has to be left before it is flown.
  Arrivals(), Choose("ILS29"), Press("R6");
  LeaveHold();
  BreakOffAndHold("RW29", "STO");
  Arrivals(), Choose("ILS16"), Press("R6");
  LeaveHold();
  ExpectLandingOn("RW16", 0x1130);
  // Two separate entries of phase 5 show that the second go-around was begun anew and is not a
  // remainder of the first.
  EXPECT_EQ(std::count(phases.begin(), phases.end(), 5), 2);
}

TEST_F(GoAround, TheSameApproachIsFlownAgainByPerfAfterAnotherWasErased) {
  BreakOffAndHold("RW11", "SNU");
  // The approach to runway 29 is looked at and dropped. PERF must then bring back the one that was
  // flown, not the one chosen last.
  Arrivals(), Choose("ILS29"), Erase();
  Press("L6"), Press("L4"), Erase();  // and so is a diversion
  ExpectHoldAt("SNU");
  Press("PERF"), Press("L6"), Press("L6");
  BreakOffAndHold("RW11", "SNU");
  Press("PERF"), Press("L6"), Press("L6");
  ExpectLandingOn("RW11", 0x1030);
}

TEST_F(GoAround, TheApproachComesBackWithoutTheHoldThatHasBeenLeft) {
  Press("F-PLN"), Press("L" + LineOf("STO")), Press("L3"), Press("R6");
  FlyUntil([] { return flight.HoldData.Active; }, 20);
  // Begins the approach phase directly, without the keys on PERF, while the aircraft is still in
  // the hold at STO.
  ActivateApproachPhase(), Pass(1);
  LeaveHold();
  BreakOffAndHold("RW11", "SNU");
  Press("PERF"), Press("L6"), Press("L6");
  // The fixes of the approach follow STO at once. The hold that was left there must not return
  // with the approach.
  EXPECT_THAT(Plan(), testing::StartsWith("STO WW"));
  ExpectLandingOn("RW11", 0x1030);
}

// Declared ahead because the struct below holds a pointer to a member of this class, while the
// class needs the complete struct as its parameter.
class ChangedApproach;
struct LastChange {
  const char* name;
  // The change that the pilot makes during the approach, called on the test object itself.
  void (ChangedApproach::*make)();
  // The plan expected after the go-around, written as Plan() does it, with a blank behind each
  // ident.
  const char* approach;
};
class ChangedApproach : public GoAround, public testing::WithParamInterface<LastChange> {
 public:
  void DeletesAFix() { Press("F-PLN"), Clear("L" + LineOf("WW812")); }
  // Deletes the fix and later, on the last leg, enters another speed on PERF. The entry must not
  // bring the fix back.
  void DeletesAFixBeforeAnEntryOnTheFinal() {
    DeletesAFix();
    FlyTo("RW11");
    Press("PERF"), Enter("155", "L5");
  }
  // Leaves the insertion pending, so that the go-around begins with a modification open. It waits
  // for the flaps because the go-around needs them.
  void InsertsAFix() {
    FlyUntil([] { return aircraft.FlapsPosRaw != 0; }, 10);
    Press("F-PLN"), Enter("SNU", "L" + LineOf("RW11")), Pass(kCycle);
  }
  void InsertsAndErasesAFix() { InsertsAFix(), Erase(); }
  // WW811 and WW812 are skipped without having been deleted, so they still belong to the approach
  // that comes back.
  void FliesDirectToTheRunway() {
    Press("DIR"), Enter("RW11", "L1"), Press("R6"), Pass(kCycle);
    Press("PERF"), Enter("155", "L5");
  }
  // Returns to an earlier fix once the runway is the active leg. The approach is then flown a
  // second time from there, and its fixes must not be listed twice afterwards.
  void GoesBackFromTheFinal(const std::string& fix) {
    FlyTo("RW11");
    Press("DIR"), Enter(fix, "L1"), Press("R6"), Pass(kCycle);
  }
  void GoesBackOutside() { GoesBackFromTheFinal("STO"); }
  void GoesBackToItsFirstFix() { GoesBackFromTheFinal("WW811"); }
  // Coming from the north-east, where no fix of the approach lies beside the way.
  void AsksForAbeamPointsOnTheWayToTheRunway() {
    Place(Moved(Fix("RW11"), 30, 12), 210, 4000);
    Press("DIR"), Enter("RW11", "L1"), Press("R3"), Press("R6"), Pass(kCycle);
  }
};

TEST_P(ChangedApproach, ComesBackAsThePilotHasLeftIt) {
  FlyUntil([] { return flight.FlightPhase == 4; }, 20);
  Pass(1);
  ASSERT_EQ(ActiveIdent(), "WW811");
  (this->*GetParam().make)(), Pass(kCycle);
  FlyUntil([] { return aircraft.FlapsPosRaw != 0; }, 10);
  FullThrust();
  // Some of the changes are still pending here. They are executed only after the push, so that
  // they meet a go-around already begun.
  if (ifexec()) Press("EXEC");
  ExpectHoldAt("SNU");
  Press("PERF"), Press("L6"), Press("L6");
  EXPECT_EQ(Plan(), GetParam().approach);
}
using C = ChangedApproach;
INSTANTIATE_TEST_SUITE_P(
    GoAround, ChangedApproach,
    testing::Values(LastChange{"Shortened", &C::DeletesAFixBeforeAnEntryOnTheFinal, "WW811 RW11 LOWW11 "},
                    LastChange{"WaitingForExec", &C::InsertsAFix, "WW811 WW812 SNU RW11 LOWW11 "},
                    LastChange{"Erased", &C::InsertsAndErasesAFix, "WW811 WW812 RW11 LOWW11 "},
                    LastChange{"SkippedByADirectTo", &C::FliesDirectToTheRunway, "WW811 WW812 RW11 LOWW11 "},
                    LastChange{"BegunAgainFromOutside", &C::GoesBackOutside, "WW811 WW812 RW11 LOWW11 "},
                    LastChange{"BegunAgain", &C::GoesBackToItsFirstFix, "WW811 WW812 RW11 LOWW11 "},
                    LastChange{"SkippedWithoutAbeamPoints", &C::AsksForAbeamPointsOnTheWayToTheRunway,
                               "WW811 WW812 RW11 LOWW11 "}),
    [](const auto& change) { return change.param.name; });

TEST_F(GoAround, PassesAHoldOnTheApproach) {
  // In the first round full thrust comes before the hold at WW812 is entered, in the second while
  // it is being flown. Either way the aircraft has to go on to the hold at SNU.
  for (const bool flown : {false, true}) {
    Press("F-PLN"), Press("L" + LineOf("WW812")), Press("L3"), Press("R6");
    FlyTo("WW812");
    // Without flown the hold does not matter and the flaps alone end the wait. With it, both are
    // needed.
    FlyUntil([&] { return (flight.HoldData.Active || !flown) && aircraft.FlapsPosRaw != 0; }, 10);
    ASSERT_EQ(flight.HoldData.Active, flown);
    FullThrust();
    ExpectHoldAt("SNU");
    Press("PERF"), Press("L6"), Press("L6");
  }
}

TEST_F(GoAround, IsNotErasedWithAModificationThatWasPendingBefore) {
  FlyTo("RW11");
  // Opens a modification without changing anything. The copy it can be erased to dates from before
  // the go-around, and erasing must not bring that older state back.
  exec(Exec::begin);
  BreakOffAndHold("RW11", "SNU");
  Erase();
  EXPECT_TRUE(flight.HoldData.Active) << "nor is it flown once more: " << Plan(SetData.ActiveLeg);
  ExpectHoldAt("SNU");
}

TEST_F(GoAround, GoesOnWhenTheArrivalThatHasEndedItIsErased) {
  BreakOffAndHold("RW11", "SNU");
  // The hold is left towards the new approach while that choice is still pending, so the aircraft
  // is already flying a plan that can be erased.
  Arrivals(), Choose("ILS29"), ShowPage("LEGS"), Press("R" + LineOf("HOLD "));
  FlyTo("WW711"), Pass(1);
  Erase();
  ExpectHoldAt("SNU");
  // Leaves another modification pending on purpose. Activating the approach replaces the plan, and
  // nothing may remain to be executed.
  Press("F-PLN"), Enter("STO", "L2");
  Press("PERF"), Press("L6"), Press("L6");
  EXPECT_FALSE(ifexec()) << "the approach has taken the place of the plan that was modified";
}

TEST_F(GoAround, AFixWhoseIdentReadsLikeAHoldIsNone) {
  // Makes sure that the renamed leg is the one at SNU before the test relies on it.
  ASSERT_EQ(plan.MissedLegs[2].Ident, "SNU");
  plan.MissedLegs[2].Ident = "HOLDN";
  Press("F-PLN"), Press("L" + LineOf("WW811")), Press("L3"), Press("R6");
  // The row is looked up before CLR goes into the scratchpad, so that the search is made without a
  // text waiting there.
  const std::string withHold = Plan(), line = LineOf("HOLDN");
  side.ScratchText = "CLR";
  Press("L" + line);
  // The key with CLR must leave the plan as it is. HOLDN belongs to the missed approach and is not
  // the hold that was just put in at WW811.
  EXPECT_EQ(Plan(), withHold);
  side.ScratchText.clear();
  Press("F-PLN"), Press("L" + LineOf("HOLD R")), Press("L6");

  LineOf("HOLDN"), Pass(1);
  EXPECT_TRUE(Contains(ReadFile("pfd.pln"), "HOLDN")) << "drawn while LEGS shows it";
  BreakOffAndHold("RW11", "HOLDN");
  Press("PERF"), Press("L6"), Press("L6");
  routes.ApprListAll.Clear();  // as after a preset: the guidance itself puts the missed approach into the plan
  BreakOffAndHold("RW11", "HOLDN");
}

TEST_F(GoAround, TheApproachIsOfferedAgainWhereTheMissedApproachEndsLow) {
  // Raised to the level at which the missed approach ends, so the offer cannot depend on climbing
  // beyond the acceleration altitude.
  CduData.AccAlt = 5000;
  FlyUntil([&] { return ActiveIdent() == "RW11" && standIn->Altitude() < 1100; }, 40);
  FullThrust();
  Press("F-PLN"), Enter("STO", "L" + LineOf("SNU")), Constrain("STO", "/2000"), Press("EXEC");
  Press("PERF"), Pass(1);
  EXPECT_EQ(Left(6), "<PHASE") << "while it climbs";
  // The aircraft levels off at 2,000 ft, the altitude entered for STO, but the climb to 5,000 is
  // still to come. The prompt may not appear at this intermediate level.
  FlyUntil([] { return std::abs(aircraft.AcAlt - 2000) < 20; }, 10), Pass(5);
  EXPECT_EQ(Left(6), "<PHASE") << "before the last step of the climb";
  ExpectHoldAt("SNU");
  EXPECT_EQ(Left(6), "{APPR PHASE") << Screen();
  Press("L6"), Press("L6");
  ExpectLandingOn("RW11", 0x1030);
}

TEST_F(GoAround, GoesOnToItsLevelWhateverTheEdit) {
  constexpr double kLevel = 5000;
  const auto direct = [&] { Press("DIR"), Enter("SNU", "L1"), Press("R6"); };
  const auto besideFix = [&] {
    Press("F-PLN");
    return "R" + (flight.HoldData.Active ? NumText(Val(LineOf("HOLD ")) + 1) : LineOf("SNU"));
  };
  const auto clear = [&] { Clear(besideFix()); };
  // The order matters: the second direct-to follows the clearing, so it finds no altitude at the
  // fix, and the level must hold all the same.
  const std::pair<const char*, std::function<void()>> edits[] = {
      {"direct to the hold's fix", direct}, {"altitude cleared", clear}, {"direct once more", direct}};
  const auto climbTo = [&](double altitude) {
    FlyUntil([&] { return ActiveIdent() == "SNU" && standIn->Altitude() > altitude; }, 30);
  };
  // First the edits are made in the climb, from 4,500 ft on, and then in the hold. The approach is
  // activated again at the end of a round to lead into the next.
  for (const bool holding : {false, true}) {
    FlyUntil([&] { return ActiveIdent() == "RW11" && standIn->Altitude() < 1100; }, 40);
    FullThrust();
    climbTo(4500);
    if (holding) FlyUntil([] { return flight.HoldData.Active; }, 20);
    for (const auto& [name, edit] : edits) {
      SCOPED_TRACE(name);
      edit();
      // Only after the first edit does the fix still carry an altitude. Once that is cleared, just
      // the flown level can be checked.
      if (name == edits[0].first) {
        EXPECT_EQ(Leg("SNU").AltCstr, -kLevel);
      }
      Pass(5);
      EXPECT_NEAR(standIn->Altitude(), kLevel, 100);
    }
    ExpectHoldAt("SNU");
    // An altitude that the pilot really enters does count: the aircraft has to come down from
    // 5,000 ft to 4,000.
    Enter("/4000", besideFix());
    FlyUntil([&] { return standIn->Altitude() < 4050; }, 10);
    Press("PERF"), Press("L6"), Press("L6");
  }
}

TEST_F(GoAround, ClimbsToNoLevelOfAPlanThatIsErased) {
  // Waits a little before looking, so that a wrong target would already have moved the aircraft by
  // more than 50 ft.
  const auto expectLevel = [&] {
    Pass(5);
    EXPECT_NEAR(standIn->Altitude(), 5000, 50);
  };
  FlyUntil([&] { return ActiveIdent() == "RW11" && standIn->Altitude() < 1100; }, 40);
  FullThrust();
  FlyUntil([] { return ActiveIdent() == "SNU"; }, 10);
  Press("F-PLN"), Clear("R" + LineOf("SNU")), Pass(1);
  // The 14,000 ft belong to a modification that is dropped again, and must not survive it as the
  // target of the climb.
  Press("F-PLN"), Enter("STO/FL140", "L" + LineOf("SNU")), Pass(1), Erase();
  expectLevel();
  FlyUntil([] { return flight.HoldData.Active; }, 20);
  Arrivals(), Press("NEXT PAGE"), Choose("MABO1W");
  // Checked while the arrival is pending and again after it is erased, for neither its altitudes
  // nor their removal may move the aircraft.
  expectLevel();
  Erase();
  expectLevel();
}

TEST_F(GoAround, GoesOnAtTheAltitudeAtWhichALegHasEnded) {
  constexpr float kLevel = 6000;
  // Gives 6,000 ft to the legs that end at an altitude and clears the others. The fix of the hold
  // then names no level, and the aircraft has to keep the one it reached.
  for (LegRec& leg : plan.MissedLegs) leg.AltCstr = leg.Code & kLegAltitude ? -kLevel : 0;
  FlyUntil([&] { return ActiveIdent() == "RW11" && standIn->Altitude() < 1100; }, 40);
  FullThrust();
  FlyUntil([] { return flight.HoldData.Active; }, 20);
  // CmdAlt counts in tens of feet, so 600 stands for 6,000.
  EXPECT_EQ(flight.CmdAlt * 10, kLevel);
  EXPECT_NEAR(standIn->Altitude(), kLevel, 20);
}

TEST_F(GoAround, FullThrustOnceMoreLeavesItsHold) {
  BreakOffAndHold("RW11", "SNU");
  const std::string planned = Plan();
  // The aircraft is already holding at the end of the missed approach. Another push must neither
  // put that procedure into the plan again nor take the hold out.
  FullThrust();
  EXPECT_EQ(Plan(), planned);
  ExpectHoldAt("SNU");
}

TEST_F(GoAround, NoKeyOfTheArrivalPageTakesTheAircraftOutOfTheHold) {
  Arrivals(), Press("NEXT PAGE"), Choose("MABO1W"), Press("R6");
  Press("DIR"), Enter("WW811", "L1"), Press("R6");
  BreakOffAndHold("RW11", "SNU");
  // A fixed seed gives the same sequence of keys in every run, so a failure can be repeated. The
  // keys pressed so far are shown with it.
  std::mt19937 random(1);
  for (int round = 0; round < 30 && !HasFailure(); ++round) {
    // L3 stands here twice and is therefore drawn twice as often as the others.
    static constexpr const char* kKeys[] = {"L1", "L2", "L3", "L3", "L4", "L5", "L6", "R3", "R4", "NEXT PAGE"};
    const std::string planned = Plan();
    std::string pressed;
    // Opens a modification beforehand, so that Erase finds its prompt even if the keys drawn have
    // changed nothing.
    exec(Exec::begin);
    Arrivals();
    if (round == 0) Press("NEXT PAGE"), Press("R3");  // a transition of the STAR that has been flown
    // Up to six keys are pressed, but fewer if one of them leaves the page, since the rest would
    // then act on another one.
    for (int i = 0; i < 6 && side.CurrentPage == "STAR"; ++i) {
      const char* key = kKeys[random() % std::size(kKeys)];
      Press(key), Pass(kCycle);
      pressed += key;
      // The first SNU is the fix and the second its hold. They have to stay together, whatever is
      // chosen behind them.
      EXPECT_THAT(Plan(), testing::HasSubstr("SNU SNU ")) << pressed;
      EXPECT_TRUE(flight.HoldData.Active) << pressed << ": " << Plan();
    }
    Erase();
    EXPECT_EQ(Plan(), planned) << pressed;
  }
}

TEST_F(GoAround, TheAlternateIsEnabledAndLandedAt) {
  BreakOffAndHold("RW11", "SNU");
  // Enables the alternate from the hold. Unlike a new destination typed in, it takes the place of
  // the hold, so the first fix at Budapest becomes active without LeaveHold.
  Press("F-PLN"), Press("L6"), Press("L4"), Press("R6");
  Arrivals(), Choose("ILS31R"), Press("R6");
  Pass(1);
  EXPECT_EQ(ActiveIdent(), "BP311") << Plan();
  // Shows that the level of the missed approach, 5,000 ft, no longer limits the climb once the
  // diversion is inserted.
  FlyUntil([&] { return standIn->Altitude() > 10000; }, 15);
  ExpectLandingOn("RW31R", 0x1050);
}

TEST_F(GoAround, ANewDestinationLiesBehindTheHold) {
  BreakOffAndHold("RW11", "SNU");
  Press("F-PLN"), Press("L6"), Enter("LHBP", "R4"), Press("R6");
  Arrivals(), Choose("ILS31R"), Press("R6");
  // The hold stays active, with a gap between it and the new approach, until the pilot leaves it.
  EXPECT_EQ(Plan(SetData.ActiveLeg), "SNU --- BP311 BP312 RW31R LHBP31R ");
  LeaveHold();
  FlyUntil([&] { return standIn->Altitude() > 10000; }, 20);
  ExpectLandingOn("RW31R", 0x1050);
}

TEST_F(GoAround, ADiversionFromTheFinalApproachClimbsWithoutOne) {
  FlyUntil([&] { return standIn->Altitude() < 1500; }, 30);
  Press("F-PLN"), Press("L6"), Press("L4"), Pass(1);
  EXPECT_EQ(flight.FlightPhase, 4) << "until it is inserted";
  Press("R6");
  FlyUntil([&] { return standIn->OnGround(); }, 40);
  // After the approach comes a new climb, phase 1, and the flight runs through its phases once
  // more. Phase 5 does not occur, since the levers were never pushed to the stop.
  EXPECT_THAT(phases, ElementsAre(1, 3, 4, 1, 2, 3, 4));
  EXPECT_LT(Distance(track.back().place, Fix("LHBP")), 1.5);
}

TEST_F(GoAround, ADiversionBelowTheAccelerationAltitudeOfTheOriginIsNoTakeOff) {
  // Set above the aircraft, so that by altitude alone the climb after the diversion would look
  // like one after a take-off.
  CduData.AccAlt = 7000;
  FlyUntil([&] { return standIn->Altitude() < 6500; }, 30);
  ASSERT_EQ(aircraft.FlapsPosRaw, 0);
  Press("F-PLN"), Press("L6"), Press("L4"), Press("R6");
  const double before = standIn->Ias();
  FlyUntil([&] { return standIn->Altitude() > 7000; }, 15);
  EXPECT_EQ(phases.back(), 1);
  const auto slower = [](const Moment& a, const Moment& b) { return a.ias < b.ias; };
  // Takes the slowest moment of the whole track, so that even a brief drop towards a take-off
  // speed is noticed.
  EXPECT_GT(std::min_element(track.begin(), track.end(), slower)->ias, before - 1);
}

TEST_F(GoAround, ANewDestinationEndsTheDescentToAFixOfTheApproach) {
  FlyTo("WW812");
  // A copy, because the diversion changes the leg in the plan and the original altitude is needed
  // for the comparison after Erase.
  const LegRec flownTo = Leg("WW812");
  Press("F-PLN"), Press("L6"), Enter("LHBP", "R4"), Erase();
  EXPECT_EQ(Leg("WW812").AltCstr, flownTo.AltCstr);
  Press("L6"), Enter("LHBP", "R4"), Press("R6");
  ClearGap();
  ASSERT_EQ(Plan(SetData.ActiveLeg), "WW812 LHBP ");
  // WW812 is still the active leg, but its altitude must no longer hold the aircraft down once the
  // destination has been changed.
  FlyUntil([&] { return standIn->Altitude() > 14000; }, 15);
}

TEST_F(GoAround, CanBeEndedByPerfAfterItsCopyHasBeenActivated) {
  BreakOffAndHold("RW11", "SNU");
  // Copies the active plan into the secondary one and activates the copy in the hold. PERF must
  // still find the approach that belongs to the go-around.
  Press("SEC F-PLN"), Press("L1"), Press("SEC F-PLN"), Press("L4");
  Press("PERF"), Press("L6"), Press("L6");
  ExpectLandingOn("RW11", 0x1030);
}

TEST_F(GoAround, IsNotNeededForADiversion) {
  FlyTo("WW811");
  Press("F-PLN"), Press("L6"), Press("L4"), Press("R6");
  Arrivals(), Choose("ILS31R"), Press("R6");
  Pass(1);
  // The approach at Budapest is active at once, without a gap to clear and without a go-around
  // from the approach at Vienna.
  EXPECT_EQ(ActiveIdent(), "BP311") << Plan();
  ExpectLandingOn("RW31R", 0x1050);
}

}  // namespace
