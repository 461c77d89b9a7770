// What the unit does by itself: the background cycle, the clock, the N1 limit and the second window's timer.

#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/guidance/cycle/thrust_cycle.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "tests/rig.h"

namespace {

// Runs the unit against a simulated server and lets its timers work through Pass. The tests set
// the unit's records directly and then look at what it has published in the server's memory or
// written to its files.
class Cycles : public Unit {
 protected:
  void Prepare() override { start.clock = 14 * 3600 + 5 * 60; }

  // Get looks straight into the server's memory, so the request goes first to pass on what the
  // unit has written. The word is read as signed, which the negative minimums need.
  int Word(uint32_t offset) {
    fsRequest();
    return server->Get<int16_t>(offset);
  }
};

TEST_F(Cycles, TheClockFollowsTheSimulator) {
  Pass(1);
  EXPECT_EQ(aircraft.SimTime, 50700);
  SetData.ClockOffset = 120;
  Pass(1);
  // The clock of the simulator stands still at 14:05, which is 50700 seconds; only the offset of
  // 120 is added.
  EXPECT_EQ(aircraft.SimTime, 50820);
}

TEST_F(Cycles, SpeedsArePublishedWithoutThePilotsMark) {
  // The minus sign is the mark, and the published speed is the plain 142.
  CduData.V1Entry = -142;
  CduData.V2Entry = 150;
  Pass(0.3);
  EXPECT_EQ(Word(0x5510), 142);
  EXPECT_EQ(Word(0x5514), 150);
}

TEST_F(Cycles, ACruisePreselectionIsStoredOnce) {
  SetData.CruiseAlt = 1500;
  entries.CrzSpeedEntry = "290";
  Pass(0.3);
  EXPECT_EQ(CduData.PreselSpeed, 290);
  entries.CrzSpeedEntry = ".78";
  Pass(0.3);
  // A Mach number leaves no preselected speed in knots.
  EXPECT_EQ(CduData.PreselSpeed, 0);
  // With the file gone, any further storing would create it again. It must stay away while the
  // entry is unchanged.
  platform::Delete("CduType.bin");
  Pass(0.5);
  EXPECT_EQ(ReadFile("CduType.bin"), "");
}

TEST_F(Cycles, ASecondUnitReadsThePageAndTheScratchpad) {
  StopDataCycle();
  const auto text = [&](uint32_t from, uint32_t to) {
    std::string bytes;
    for (uint32_t offset = from; offset <= to; ++offset) bytes += server->Get<char>(offset);
    return bytes;
  };
  // Guards right behind the two fields: 0x5434 plus 8 and 0x5446 plus 24. A text written too long
  // would overwrite them.
  for (const uint32_t between : {0x543C, 0x545E}) server->Put(between, '!');
  SetRemotePage("MENU");
  SetRemoteScratch("1234567890123456789012345678");
  SetRemoteLoad(5);
  // Word also passes on the page and the scratchpad, so it has to come before the texts are read.
  EXPECT_EQ(Word(0x5430), 5);
  EXPECT_EQ(text(0x5434, 0x543C), "MENU    !");
  EXPECT_EQ(text(0x5446, 0x545E), "123456789012345678901234!");
  SetRemotePage("TENLETTERS");
  SetRemoteScratch("");
  fsRequest();
  EXPECT_EQ(text(0x5434, 0x543C), "TENLETTE!");
  // An empty scratchpad must still be written as 24 blanks, or the earlier digits would stay.
  EXPECT_EQ(text(0x5446, 0x545E), std::string(24, ' ') + "!");
}

TEST_F(Cycles, SimulatorSwitchesReachTheirFile) {
  SetData.SimIoSwitches = {};
  ShowPage("SIMIO");
  Press("R5");
  // One line for each switch, -1 for on. The file is written again at each press, so the second R5
  // takes its own mark back.
  EXPECT_EQ(ReadFile("simio.txt"), " 0 \r\n 0 \r\n 0 \r\n-1 \r\n 0 \r\n");
  Press("R5");
  Press("L1");
  EXPECT_EQ(ReadFile("simio.txt"), "-1 \r\n 0 \r\n 0 \r\n 0 \r\n 0 \r\n");
}

TEST_F(Cycles, TheClimbLimitFollowsTemperatureAndAltitude) {
  StopDataCycle();
  aircraftType.N1ClbTable.Clear();
  aircraftType.N1ClbTable[0] = "OK";
  // The first line gives the altitudes, the others a temperature and its limits. At 15 degrees and
  // 5000 feet the rows give 91 and 89, and halfway between them lies 90.0.
  for (const char* line : {"n1clb", "c\t0\t10000\t20000", "20\t90.0\t92.0\t94.0", "10\t88.0\t90.0\t92.0", "end"})
    aircraftType.N1ClbTable.Add(line);
  aircraftType.N1TableFactor = 1;
  // Thrust word 1 takes off 5 % up to 2000 feet, fading to nothing at 7000. At 4500 feet 2.5
  // remain, so 89.9 is published as 874.
  aircraftType.ClbReduction = {0, 5, 2000, 7000, 0, 0, 0};
  aircraft.OutsideAirTemp = 15;
  struct Case {
    double altitude;
    int16_t flex, thrustWord;
    float stored, n1;  // the reference before and after
    int word;          // the published limit, 0.1 %; 0: none
  };
  for (const Case& c : std::initializer_list<Case>{{5000, 0, 0, 0, 90.0f, 900},
                                                   {5000, 50, 0, 0, 82.0f, 820},
                                                   {1000, 0, 1, 0, 89.2f, 842},
                                                   {4500, 0, 1, 0, 89.9f, 874},
                                                   {7000, 0, 1, 0, 90.4f, 904},
                                                   {5000, 0, 0, -925, -92.5f, 925},  // the pilot's, as once stored
                                                   {5000, 0, 0, -92.5f, -92.5f, 0}}) {
    aircraft.AcAlt = c.altitude;
    CduData.FlexTemp = c.flex;
    CduData.ThrustWord = c.thrustWord;
    CduData.N1ClbRef = c.stored;
    CduData.N1CrzRef = 150;  // no percentage
    // Cleared first, so that a limit left by the case before cannot pass for a new one.
    server->Put<int16_t>(0x0516, 0);
    Thrust_Timer();
    EXPECT_FLOAT_EQ(CduData.N1ClbRef, c.n1) << c.altitude;
    EXPECT_EQ(Word(0x0516), c.word) << c.altitude;
    // 150 is replaced by the calculated limit. The pilot's 92.5 applies to the climb only, so the
    // cruise reference is then the 90.0 of the table.
    EXPECT_FLOAT_EQ(CduData.N1CrzRef, std::abs(c.n1) == 92.5f ? 90.0f : c.n1) << c.altitude;
  }
}

// In flight over the start, without a data cycle that would read the parked aircraft.
class SecondWindow : public Cycles {
 protected:
  void SetUp() override {
    Cycles::SetUp();
    StopDataCycle();
    aircraft.OnGround = flight.TakingOff = false;
    // A known weight, so that the window does not take one from the simulator unless a test asks
    // for it.
    CduData.ZeroFuelWeight = 110000;
  }

  // With the data cycle stopped nobody else reads the lever. The call is made for that reading,
  // its thirteen results are dropped, and Pass then lets the window react.
  void MoveLever(int position) {
    server->Put<uint16_t>(0x48F2, static_cast<uint16_t>(position));
    std::array<double, 13> v{};
    fsReadData(v[0], v[1], v[2], v[3], v[4], v[5], v[6], v[7], v[8], v[9], v[10], v[11], v[12]);
    Pass(0.1);
  }
};

TEST_F(SecondWindow, TunesTheLandingSystemOnceAfterTakeOff) {
  const int before = Word(0x0350);
  radios.ArrIlsFreq = 109.5;
  radios.ArrIlsCourse = 249;
  radios.ArrIlsTuned = false;
  aircraft.AcRadarAlt = 1500;
  Pass(0.1);
  EXPECT_EQ(Word(0x0350), before);
  // The limit is exclusive: nothing happens at 1500 feet, and one foot more tunes.
  aircraft.AcRadarAlt = 1501;
  Pass(0.1);
  // The frequency is coded with a decimal digit in each four bits and without its leading 1, so
  // 109.50 becomes 0x0950.
  EXPECT_EQ(Word(0x0350), 0x0950);
  EXPECT_EQ(Word(0x0C4E), 249);
  radios.ArrIlsFreq = 110.3;
  Pass(0.1);
  // A later change of the frequency is not sent, because the landing system has been tuned
  // already.
  EXPECT_EQ(Word(0x0350), 0x0950);
}

TEST_F(SecondWindow, PublishesTheMinimums) {
  CduData.DhMda = 200;
  Pass(0.1);
  EXPECT_EQ(Word(0x04FA), 20);
  // The sign tells the two kinds of minimum apart. A positive one gives a bare 20000 here, a
  // negative one adds a tenth of its amount: 1500 gives 20150.
  EXPECT_EQ(Word(0x5564), 20000);
  CduData.DhMda = -1500;
  Pass(0.1);
  EXPECT_EQ(Word(0x04FA), -150);
  EXPECT_EQ(Word(0x5564), 20150);
}

TEST_F(SecondWindow, AsksForDestinationDataOnTheWayIn) {
  aircraft.AcLat = 50;
  aircraft.AcLon = 8;
  SetData.DestLon = 8;
  screen.MessageText.clear();
  const auto approach = [&](double miles) {
    // A minute of latitude is a nautical mile, and both places lie on the same meridian. So 178
    // miles are 178/60 degrees to the north.
    SetData.DestLat = 50 + miles / 60;
    Pass(0.1);
    return screen.MessageText;
  };
  EXPECT_EQ(approach(185), "");
  EXPECT_EQ(approach(178), "&amENTER DESTINATION DATA");
  EXPECT_EQ(approach(170), "&amENTER DESTINATION DATA");
  // Beyond the limit again, the message is taken away.
  EXPECT_EQ(approach(185), "");
}

TEST_F(SecondWindow, TakesTheWeightOfTheSimulatorOnce) {
  // -1 means that no weight is known. A 0 from the simulator must neither replace it nor cause
  // anything to be stored.
  CduData.ZeroFuelWeight = -1;
  aircraft.WeightValues[1] = 0;  // not known yet
  platform::Delete("CduType.bin");
  Pass(0.5);
  EXPECT_EQ(CduData.ZeroFuelWeight, -1);
  EXPECT_EQ(ReadFile("CduType.bin"), "");
  aircraft.WeightValues[1] = 110000;
  Pass(2);
  EXPECT_EQ(CduData.ZeroFuelWeight, 110000);
}

LegRec MakeLeg(const char* ident) {
  LegRec leg;
  leg.Ident = ident;
  leg.Lat = 50;
  leg.Lon = 9;
  leg.Code = kLegOverfly;
  return leg;
}

TEST_F(SecondWindow, TheThrustLeverBeginsAGoAround) {
  plan.FlightLegs.Clear();
  plan.FlightLegs.Add(MakeLeg("AAAAA"));
  plan.MissedLegs.Clear();
  for (const char* ident : {"MISSD", "HOLD L"}) plan.MissedLegs.Add(MakeLeg(ident));
  // The lists count from 1, so this is HOLD L, the second missed approach leg.
  plan.MissedLegs[2].Code = kLegHold;
  SetData.ActiveLeg = 1;
  plan.FlightLegs[1].AltCstr = 3000;  // worked out, not entered: the guidance drops only the entered ones

  aircraft.FlapsPosRaw = 0;
  MoveLever(6);
  EXPECT_FALSE(flight.GoAroundMode) << "with flaps up";
  // The lever goes back first, so that the next 6 is a new movement, this time with flaps set.
  MoveLever(4);
  aircraft.FlapsPosRaw = 8192;
  MoveLever(6);
  EXPECT_TRUE(flight.GoAroundMode && guidance.GoAroundToga);
  EXPECT_EQ(side.PerfPage, 6);
  EXPECT_TRUE(plan.MissedLegs.Empty());
  EXPECT_EQ(Leg("AAAAA").AltCstr, 0) << "the altitudes of the approach hold no more";
  bool missed = false, hold = false;
  for (const LegRec& now : plan.FlightLegs) {
    missed |= now.Ident == "MISSD";
    hold |= now.Ident == "HOLD L";
  }
  EXPECT_TRUE(missed);
  // The missed approach is added to the plan without its hold.
  EXPECT_FALSE(hold);
  MoveLever(4);
  EXPECT_TRUE(flight.GoAroundMode);
  // Pulling the lever back ends the go-around thrust but not the go-around itself.
  EXPECT_FALSE(guidance.GoAroundToga);
}

TEST_F(SecondWindow, AGoAroundExtendsThePlanFlownNotTheOneShown) {
  plan.FlightLegs.Clear();
  plan.FlightLegs.Add(MakeLeg("AAAAA"));
  plan.MissedLegs.Clear();
  plan.MissedLegs.Add(MakeLeg("MISSD"));
  plan.SecLegs.Clear();
  plan.SecLegs.Add(MakeLeg("OTHER"));
  SetData.ActiveLeg = 1;
  side.ShowSecondary = true;
  // From here until ReSetSecondary, FlightLegs holds the secondary plan, and the flown one is kept
  // aside.
  SetSecondary();
  aircraft.FlapsPosRaw = 8192;
  MoveLever(6);
  EXPECT_EQ(plan.FlightLegs[1].Ident, "OTHER");
  EXPECT_EQ(plan.FlightLegs[1].Code, kLegOverfly);
  // Only after changing back can the flown plan be checked: MISSD must follow AAAAA there, while
  // OTHER was left as it was.
  ReSetSecondary();
  EXPECT_EQ(plan.FlightLegs[1].Ident, "AAAAA");
  EXPECT_EQ(plan.FlightLegs[2].Ident, "MISSD");
}

}  // namespace
