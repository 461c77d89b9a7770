// Whole flights: phases, altitudes and speeds along the plan.
#include "mcdu/guidance/altitude_targets.h"
#include "mcdu/guidance/phases.h"
#include "mcdu/guidance/speed_targets.h"
#include "mcdu/guidance/status_text.h"
#include "mcdu/guidance/test_aircraft.h"
#include "mcdu/keys/state.h"
#include "mcdu/panel/state.h"
#include "mcdu/predictions/state.h"
#include "platform/clock.h"

namespace {

constexpr int kAbove = kLegAbove | kLegAboveToo;

struct FlightTest : GuidanceTest {
  FlightTest() {
    platform::ByHand({2026, 5, 1}, 86390);  // midnight comes soon
    SetOrigin(50, 8);
    SetData.OrigElevation = 300;
    SetDestination(50, 16);
    SetData.SpdLimAlt = CduData.SpeedLimitAlt = 10000;
    SetData.SpdLimSpeed = CduData.SpeedLimit = 250;
    CduData.V2Entry = -140;
    CduData.AccAlt = 1500;
    lifecycle.VrefSpeed = 135;
    aircraft.speed = 300;
  }
  ~FlightTest() override { platform::ByClock(); }

  static void PassTime(double seconds) { platform::Pass(static_cast<int64_t>(seconds * 1e9)); }
};

TEST_F(FlightTest, RespectsEveryConstraintFromTakeOffToLanding) {
  SetPlan({{"DEP1", 50, 8.4, 1, 4000, 1},
           {"DEP2", 50, 8.8, 1 | kLegBelow, 9000, 1},
           {"ONE", 50, 9.2, 1 | kAbove, 11000},
           {"TWO", 50.3, 11},
           {"THREE", 50.3, 13},
           {"ARR1", 50, 14.2, 1 | kLegBelow, 15000, 8},
           {"ARR2", 50, 14.8, 1, 10000, 8},
           {"ARR3", 50, 15.2, 1 | kAbove, 7000, 8},
           {"APP", 50, 15.6, 1, 4000, 1600}});
  flightplan.FlightLegs[8].Speed = -230;
  aircraft.Place(50, 8, 90, 400);
  std::string phases;
  std::vector<std::string> missed;
  int active = 1, phase = -1;
  watch = [&] {
    aircraft.speed = KnotsOf(guidance.CmdSpeed);
    if (guidance.FlightPhase != phase) phases += std::to_string(phase = guidance.FlightPhase);
    if (SetData.ActiveLeg == active) return;
    const LegRec& passed = flightplan.FlightLegs[active];
    active = SetData.ActiveLeg;
    const double constraint = VerticalProfile::Constraint(passed), above = guidance.AcAlt - constraint;
    const bool low = above < -200 && !(passed.Code & kLegBelow), high = above > 200 && !(passed.Code & kLegAboveToo);
    if (constraint != 0 && (low || high)) missed.push_back(passed.Ident.Str() + " " + std::to_string(above));
  };
  const double start = guidance.AcLon;
  FlyTo("EXXB");
  EXPECT_GT(guidance.AcLon, start);
  FlyUntil([] { return guidance.AcAlt < 520; });
  EXPECT_THAT(missed, testing::IsEmpty());
  EXPECT_EQ(phases, "1234");
  EXPECT_LT(DistanceTo({50, 16}), 2);

  guidance.OnGround = true;
  guidance.AcGroundSpeed = 20;
  RunGuidance();
  PassTime(29);
  RunGuidance();
  EXPECT_EQ(guidance.FlightPhase, 4);
  EXPECT_TRUE(guidance.DecelPassed);
  PassTime(2);
  RunGuidance();
  EXPECT_EQ(guidance.FlightPhase, 1);
  EXPECT_FALSE(guidance.DecelPassed);
}

TEST_F(FlightTest, TheDescentBeginsInTimeForItsFirstConstraint) {
  SetPlan({{"ONE", 50, 9}, {"ARR", 50, 15, 1, 6000, 8}});
  aircraft.speed = 440;
  aircraft.Place(50, 9.1, 90, 33000);
  FlyUntil([] { return guidance.FlightPhase == 3; });
  EXPECT_NEAR(DistanceTo({50, 15}), 96.3, 0.2);
  EXPECT_EQ(guidance.CmdAlt, 600);
  aircraft.speed = 250;
  FlyTo("EXXB");
  EXPECT_NEAR(guidance.AcAlt, 6100, 100);  // the fix is passed a little before
}

TEST_F(FlightTest, AConstraintFarAheadDoesNotHoldTheClimb) {
  struct Case {
    TestLeg leg;
    int target;  // 10 ft
  };
  for (const Case& c : {Case{{"FIX", 50, 14, 1, 6000}, 3300},
                        {{"FIX", 50, 9, 1, 6000}, 600},
                        {{"FIX", 50, 14, 1 | kLegBelow, 6000}, 600},
                        {{"FIX", 50, 14, 1, 6000, 3}, 600},
                        {{"FIX", 50, 9, 1 | kAbove, 6000}, 3300},
                        {{"FIX", 50, 9, 1, 6000, 8}, 3300},
                        {{"FIX", 50, 9, 1, 1500}, 3300},  // already passed upwards
                        {{"(6000)", 0, 0, 321, 6000}, 3300},
                        {{"(40000)", 0, 0, 321, 34000}, 3405}}) {  // it must end
    SetPlan({c.leg});
    aircraft.Place(50, 8.1, 90, 2000);
    guidance.FlightPhase = 0;
    RunGuidance();
    EXPECT_EQ(guidance.CmdAlt, c.target) << c.leg.ident << c.leg.altitude << " " << c.leg.code;
    EXPECT_EQ(guidance.CmdVS, 8000);
  }
}

TEST_F(FlightTest, DescendsAlongThePath) {
  SetPlan({{"ARR", 50, 15, 1, 6000, 8}});
  guidance.FlightPhase = 3;
  aircraft.speed = 400;
  aircraft.Place(50, 14, 90, 6000 + 38.567 * 286.2);
  RunGuidance();
  EXPECT_NEAR(guidance.AltDeviation, 0, 5);
  EXPECT_EQ(guidance.CmdVS, -1900);
  guidance.AcAlt += 2000;
  RunGuidance();
  EXPECT_NEAR(guidance.AltDeviation, -2000, 5);
  EXPECT_EQ(guidance.CmdVS, -4000);
  guidance.AcAlt -= 6000;
  RunGuidance();
  EXPECT_EQ(guidance.CmdVS, 0);  // level until the path comes down
}

TEST_F(FlightTest, WithoutADestinationTheAltitudeIsKept) {
  SetData.DestIcao = std::string(4, kBox);
  SetPlan({{"ONE", 50, 9}, {"TWO", 50, 10}});
  guidance.FlightPhase = 3;
  aircraft.Place(50, 8.5, 90, 9000);
  RunGuidance();
  EXPECT_EQ(guidance.CmdVS, 0);
}

TEST_F(FlightTest, ChoosesTheSpeed) {
  struct Case {
    int phase;
    double altitude, longitude;
    int speed;
  };
  SetPlan({{"ONE", 50, 15.9}});
  for (const Case& c : {Case{1, 1500, 9, 150},
                        {1, 5000, 9, 250},
                        {1, 15000, 9, 290},
                        {2, 33000, 9, 780},
                        {3, 30000, 9, 290},
                        {3, 10900, 9, 250},
                        {4, 8000, 15.5, 220},
                        {4, 5000, 15.5, 200},
                        {4, 2500, 15.8, 150},
                        {4, 1500, 15.8, 135}}) {
    guidance.FlightPhase = static_cast<int16_t>(c.phase);
    lifecycle.FlapSetting = 4;
    aircraft.Place(50, c.longitude, 90, c.altitude);
    RunGuidance();
    EXPECT_EQ(guidance.CmdSpeed, c.speed) << c.phase << " " << c.altitude;
  }
}

TEST_F(FlightTest, EntriesConstraintsAndFlapsChangeTheSpeed) {
  SetPlan({{"ONE", 50, 10}, {"SID", 50, 11, 1, 0, 1}, {"TWO", 50, 12}}, 1);
  const auto speed = [&](int phase, double altitude, double longitude) {
    guidance.FlightPhase = static_cast<int16_t>(phase);
    aircraft.Place(50, longitude, 90, altitude);
    RunGuidance();
    return guidance.CmdSpeed;
  };
  keys.ClbSpeedEntry = "310";
  EXPECT_EQ(speed(1, 31000, 9), 310);  // the Mach number of the climb no longer counts
  flightplan.FlightLegs[2].Speed = -230;
  EXPECT_EQ(speed(1, 15000, 9), 230);
  keys.CrzSpeedEntry = ".76";
  EXPECT_EQ(speed(2, 33000, 9), 760);
  SetData.ActiveLeg = 3;
  EXPECT_EQ(speed(3, 20000, 11.5), 230);  // goes on behind its fix
  flightplan.FlightLegs[3].Speed = -250;
  EXPECT_EQ(speed(3, 20000, 11.5), 250);

  SetPlan({{"ONE", 50, 15.9}});
  lifecycle.FlapSetting = 0;
  guidance.GreenDotSpeed = 212;
  EXPECT_EQ(speed(4, 5000, 15.5), 212);
  EXPECT_EQ(speed(4, 1500, 15.8), 135);
}

TEST_F(FlightTest, FindsTheOptimumAltitude) {
  RunGuidance();
  EXPECT_EQ(guidance.OptAlt, 44500);
  lifecycle.VssKeys.Add("0");
  lifecycle.VssValues.Add(150);
  lifecycle.VssKeys.Add("1");
  lifecycle.VssValues.Add(120);
  lifecycle.VssKeys.Add("3");
  lifecycle.VssValues.Add(110);
  RunGuidance();
  EXPECT_GE(MachCas(0.78, guidance.OptAlt), 1.55 * 150);
  EXPECT_LT(MachCas(0.78, guidance.OptAlt + 100), 1.55 * 150);
  EXPECT_EQ(guidance.RecMaxAlt, guidance.OptAlt + 500);
  EXPECT_EQ(pages.SlatRetractSpeed, 150);
  EXPECT_EQ(pages.FlapRetractSpeed, 134);
}

TEST_F(FlightTest, RemembersThePointsItPassed) {
  SetPlan({{"ONE", 50, 15}});
  const auto at = [&](double altitude) {
    aircraft.Place(50, 9, 90, altitude);
    RunGuidance();
    return std::string(guidance.ClbLimPassed ? "C" : "") + (guidance.DesLimPassed ? "D" : "") +
           (guidance.DecelPassed ? "A" : "");
  };
  EXPECT_EQ(at(7000), "");
  EXPECT_EQ(at(9900), "");
  EXPECT_EQ(at(10100), "C");
  EXPECT_EQ(at(9900), "D");
  EXPECT_EQ(at(7800), "D");
  EXPECT_EQ(at(7600), "DA");
  EXPECT_EQ(at(8400), "DA");
  EXPECT_EQ(at(8600), "D");
  EXPECT_EQ(at(10100), "C");
}

TEST_F(FlightTest, TheTopOfDescentStaysNearWhateverTheRunsPublish) {
  SetPlan({{"ONE", 50, 15}});
  guidance.FlightPhase = 2;
  predictions.PubTodLat = 50;
  predictions.PubTodLon = 12;
  const auto near = [&](double longitude) {
    aircraft.Place(50, longitude, 90, 33000);
    RunGuidance();
    return guidance.NearTod;
  };
  EXPECT_FALSE(near(10.6));
  EXPECT_TRUE(near(10.8));
  predictions.PubTodLat = -1;
  EXPECT_TRUE(near(11));
  EXPECT_FALSE(near(10.4));
}

TEST_F(FlightTest, KeepsTheApproachForAnotherOne) {
  SetPlan({{"ONE", 50, 15}, {"TWO", 50, 15.5}, {"EXXB", 50, 16, 13}}, 2);
  flightplan.MissedLegs.Add(MakeLeg({"MISS", 50, 17}));
  guidance.FlightPhase = 4;
  keys.ApprPhaseActivated = true;
  aircraft.Place(50, 15.2, 90, 4000);
  RunGuidance();
  FlyTo("EXXB");
  EXPECT_EQ(keys.ApprPlanLegs.Last(), 2);
  EXPECT_EQ(keys.ApprPlanLegs[0].Ident, "EXXA");
  EXPECT_EQ(keys.ApprPlanLegs[1].Ident, "TWO");
  EXPECT_EQ(keys.ApprMissedLegs[1].Ident, "MISS");
}

TEST_F(FlightTest, GoesAroundAndHolds) {
  SetDestination(50, 16, 500);
  SetPlan({{"APP", 50, 15.7, 1, 2500, 1600}, {"EXXB09", 50, 16, 8}}, 2);
  flightplan.MissedLegs.Add(MakeLeg({"M1", 50, 16.4, 1, 3000, 3200}));
  flightplan.MissedLegs.Add(MakeLeg({"M2", 50.2, 16.4, 1, 5000, 3200}));
  flightplan.MissedLegs.Add(MakeLeg({"HOLD AT", 50.2, 16.4, kLegHold, 0, 3200}));
  guidance.FlightPhase = 4;
  keys.ArrIlsTuned = true;
  aircraft.speed = 200;
  aircraft.Place(50, 15.95, 90, 700);
  RunGuidance();
  EXPECT_EQ(CduData.GoAroundWord, 0);

  display.GoAroundMode = display.GoAroundToga = true;
  RunGuidance();
  EXPECT_EQ(Plan(), "EXXB09 M1 M2 M2");
  EXPECT_EQ(Active(), "EXXB09");
  EXPECT_EQ(flightplan.FlightLegs[4].Code, kLegHold);
  EXPECT_EQ(guidance.FromLeg.Ident, "G-A");
  EXPECT_EQ(guidance.FlightPhase, 5);
  EXPECT_EQ(guidance.CmdVS, 9992);
  EXPECT_EQ(guidance.CmdSpeed, 150);
  EXPECT_FALSE(keys.ArrIlsTuned);
  display.GoAroundToga = false;
  FlyTo("M2");
  EXPECT_EQ(CduData.GoAroundWord, 9991);
  EXPECT_NEAR(guidance.AcAlt, 3000, 50);
  FlyUntil([] { return guidance.HoldData.Phase == 4; });
  EXPECT_NEAR(guidance.AcAlt, 5000, 50);
  EXPECT_EQ(Plan(), "EXXB09 M1 M2 M2");

  display.GoAroundMode = false;  // the pilot comes back for another approach
  guidance.FlightPhase = 4;
  RunGuidance();
  EXPECT_EQ(CduData.GoAroundWord, 0);
  RunGuidance();
  EXPECT_EQ(Plan(), "EXXB09 M1 M2 M2 EXXB");
  display.GoAroundMode = true;
  RunGuidance();
  EXPECT_TRUE(guidance.MissedAppActive);
}

TEST_F(FlightTest, GoesAroundFromThePlanThatTheThrustLeverHasExtended) {
  SetDestination(50, 16, 500);
  const std::vector<TestLeg> plan{{"FAF", 50, 15.8, 0, 2500}, {"RW09", 50, 16, 0, 550}, {"M1", 50, 16.4, 1, 3000}};
  SetPlan(plan, 2);
  flightplan.FlightLegs[2].Ident = "EXXB09";
  aircraft.Place(50, 16.02, 90, 600);  // beyond the threshold
  display.GoAroundMode = true;
  guidance.FlightPhase = 5;
  RunGuidance();
  EXPECT_EQ(Plan(), "FAF EXXB09 M1 M1");
  EXPECT_EQ(Active(), "M1");
  EXPECT_EQ(guidance.CmdAlt, 300);
  EXPECT_NEAR(guidance.GuidanceTrack, 90, 1);

  SetPlan({plan[1], {"EXXB09", 50, 16, 0}, plan[2]}, 1);  // the approach's runway and the destination
  guidance.MissedAppActive = false;
  RunGuidance();
  EXPECT_EQ(Active(), "M1");

  SetPlan(plan, 1);
  guidance.MissedAppActive = false;
  aircraft.Place(50, 15.6, 90, 2600);  // early
  RunGuidance();
  EXPECT_EQ(Active(), "FAF");
  EXPECT_EQ(guidance.CmdAlt, 300);

  SetPlan(plan, 1);
  guidance.MissedAppActive = false;
  aircraft.Place(50, 15.6, 300, 2600);  // in a turn before the approach
  RunGuidance();
  EXPECT_EQ(Active(), "FAF");
  EXPECT_EQ(guidance.CmdAlt, 300);
}

TEST_F(FlightTest, PostsMessagesThatWatchTheFlight) {
  const auto posted = [&] {
    unitRecorder.calls.clear();
    RunGuidance();
    std::string numbers;
    for (const std::string& call : unitRecorder.calls) {
      if (call.starts_with("AddMsg ")) numbers += call.substr(7, call.size() - 9) + " ";
    }
    return numbers;
  };
  SetData.DestIcao = std::string(4, kBox);
  aircraft.Place(50, 8, 90, 5000);
  EXPECT_EQ(posted(), "3 ");
  SetDestination(50, 16);
  EXPECT_EQ(posted(), "");
  CduData.ZeroFuelWeight = 110000;
  CduData.RteRsvFuel = 2000;
  predictions.LegFuel.Add(1500);
  EXPECT_EQ(posted(), "5 ");
  predictions.LegFuel.Clear();
  SetData.CruiseAlt = 45500;
  EXPECT_EQ(posted(), "6 ");
  SetData.CruiseAlt = 8000;
  SetPlan({{"ONE", 50, 9, 1, 9000}});
  EXPECT_EQ(posted(), "7 ");
  SetPlan({});
  SetData.CruiseAlt = 33000;
  guidance.FlightPhase = 3;
  aircraft.speed = 330;
  aircraft.Place(50, 15, 90, 20000);
  EXPECT_EQ(posted(), "10 ");

  guidance.FlightPhase = 0;
  guidance.OnGround = true;
  keys.FlapsThs = "2/1.5DN";
  guidance.ControlsValues[5] = -2610 - 1700;
  EXPECT_EQ(posted(), "");
  guidance.ControlsValues[5] = 2610;
  EXPECT_EQ(posted(), "8 ");
}

TEST_F(FlightTest, TellsHowTheFlightStands) {
  SetPlan({{"ONE", 50, 9}, {"TWO", 50, 10}}, 2);
  aircraft.Place(50, 9.5, 90, 5000);
  RunGuidance();
  EXPECT_THAT(StatusText(), testing::HasSubstr("Active leg 2 TWO\r\n"));
  EXPECT_THAT(StatusText(), testing::EndsWith("\r\n(double-click to hide)"));
}

TEST_F(FlightTest, OneCycleRunsAtATime) {
  SetDestination(50, 16);
  SetData.CruiseAlt = 45500;  // posts a message in every cycle
  int nested = 0;
  unitRecorder.duringPause = [&] {
    if (++nested > 3) return;
    flightplan.FlightLegs.Clear();  // a key empties the plan meanwhile
    RunGuidance();
    EXPECT_TRUE(flightplan.FlightLegs.Empty());
  };
  aircraft.Place(50, 8, 90, 5000);
  RunGuidance();
  EXPECT_EQ(nested, 1);
  unitRecorder.duringPause = nullptr;
  RunGuidance();
  EXPECT_EQ(Plan(), "EXXB");
}

}  // namespace
