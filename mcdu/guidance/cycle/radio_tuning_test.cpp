/*
 * Calls the tuning directly, without the data cycle, and checks the words that reach the server.
 * Nothing here carries them back into the radios' state, so to VOR 2 and the ILS a word always
 * seems not yet taken. Frequencies are four decimal digits without the leading 1: 113.6 is 0x1360,
 * 115.15 is 0x1515.
 */
#include "mcdu/guidance/cycle/radio_tuning.h"

#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/cycle/cycle_fixture.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int kVor1 = 0x5494, kVor2 = 0x0352, kIls = 0x0350, kIlsCourse = 0x0C4E, kTakeRadios = 0x0388;

struct RadioTuningTest : CycleTest {
  RadioTuningTest() {
    Connect();
    for (const int radio : {kVor2, kIls}) server->Put<uint16_t>(radio, 0);  // 0: nothing has been sent
    SetData.AutoTuneNavs = 1;
    SetData.ActiveLeg = 1;
    // Only KLF and DKB should be chosen: the second KLF repeats an ident, ILSAA has an ILS
    // frequency and FAR is out of range.
    for (const auto& [ident, latitude, frequency] : {std::tuple{"KLF", 50.5, 113.6f},
                                                     {"KLF", 50.6, 113.6f},
                                                     {"ILSAA", 50.7, 109.5f},
                                                     {"FAR", 54.0, 110.0f},
                                                     {"DKB", 51.0, 115.15f}}) {
      LegRec leg = ClearedLeg();
      leg.Ident = ident;
      leg.Lat = latitude;
      leg.Lon = 8;
      leg.Freq = frequency;
      plan.FlightLegs.Add(leg);
    }
  }
  void Tune() {
    // Just over the five seconds within which a second call does nothing.
    Pass(5.1);
    tuning.Tune();
  }

  RadioTuning tuning;
};

TEST_F(RadioTuningTest, TheRadiosFollowThePlan) {
  Tune();
  EXPECT_EQ(Sent(kVor1), 0x1360);
  EXPECT_EQ(Sent(kVor2), 0x1515);
  EXPECT_EQ(Sent(kTakeRadios), 1023);
  EXPECT_EQ(radios.Vor1FreqBcd, 0x1360);
  EXPECT_EQ(radios.Vor1AutoIdent, "KLF");
}

TEST_F(RadioTuningTest, TheNearestStationsFillUp) {
  radios.DeselectedNavaids.Add("DKB");
  Tune();
  EXPECT_EQ(Sent(kVor2), 0x1230);  // VRA, below the aircraft
  plan.FlightLegs.Clear();
  Tune();
  EXPECT_EQ(Sent(kVor1), 0x1230);
  EXPECT_EQ(Sent(kVor2), 0x1340);  // VRB
  // No station is in range up here, so nothing is written and the last word stays.
  aircraft.AcLat = 70;
  Tune();
  EXPECT_EQ(Sent(kVor1), 0x1230);
}

TEST_F(RadioTuningTest, WhatThePilotHasTunedStays) {
  radios.Vor1Entry = "VRB";
  // Too short for an entry, so VOR 2 is still tuned.
  radios.Vor2Entry = "-";
  Tune();
  EXPECT_EQ(Sent(kVor1), 0);
  EXPECT_EQ(Sent(kVor2), 0x1515);
  radios.Vor1Entry = "117.95";  // a frequency without a station
  Tune();
  EXPECT_EQ(Sent(kVor1), 0);
  radios.Vor1Entry = "";
  Tune();
  EXPECT_EQ(Sent(kVor1), 0x1360);
  // With tuning on, the empty plan would bring the nearest station, 0x1230.
  SetData.AutoTuneNavs = 0;
  plan.FlightLegs.Clear();
  Tune();
  EXPECT_EQ(Sent(kVor1), 0x1360);
}

TEST_F(RadioTuningTest, AnotherKindOfSimulatorHasItsSecondRadioElsewhere) {
  aircraft.SimKind2 = 2;
  Tune();
  EXPECT_EQ(Sent(0x033A), 0x1515);
  EXPECT_EQ(Sent(kVor2), 0);
}

TEST_F(RadioTuningTest, AWordThatIsNotTakenIsWrittenAgainLater) {
  Tune();
  ASSERT_EQ(Sent(kVor2), 0x1515);
  server->Put<uint16_t>(kVor2, 0);
  // These calls come 5.1, 10.2 and 15.3 s after the write, within the 20 s; the fourth, at 20.4 s,
  // repeats it.
  for (int i = 0; i < 3; ++i) {
    Tune();
    EXPECT_EQ(Sent(kVor2), 0);
  }
  Tune();
  EXPECT_EQ(Sent(kVor2), 0x1515);
}

TEST_F(RadioTuningTest, TheIlsIsTunedNearTheDestination) {
  radios.ArrIlsFreq = 109.5;
  radios.ArrIlsCourse = 270;
  Tune();
  EXPECT_EQ(Sent(kIls), 0);
  aircraft.AcLat = 50.5;
  aircraft.AcLon = 10;
  // Near enough now, but on the ground the ILS must wait while the flag is cleared for the next
  // flight.
  aircraft.OnGround = radios.ArrIlsTuned = true;
  Tune();
  EXPECT_EQ(Sent(kIls), 0);
  EXPECT_FALSE(radios.ArrIlsTuned);
  aircraft.OnGround = false;
  Tune();
  EXPECT_EQ(Sent(kIls), 0x0950);
  EXPECT_EQ(Sent(kIlsCourse), 270);
}

}  // namespace
