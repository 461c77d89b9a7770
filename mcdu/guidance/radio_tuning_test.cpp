/*
 * Checks which words automatic tuning sends for a small plan, and when it sends none. The fixture
 * sets up five legs, of which only two can be used, and its Tune lets enough time pass before each
 * call. The tests then change the plan, the pilot's entries, the place of the aircraft or the
 * answer of the simulator.
 */
#include "mcdu/guidance/radio_tuning.h"

#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/cycle_fixture.h"

namespace {

constexpr int kVor1 = 0x5494, kVor2 = 0x0352, kIls = 0x0350, kIlsCourse = 0x0C4E, kTakeRadios = 0x0388;

struct RadioTuningTest : CycleTest {
  RadioTuningTest() {
    Connect();
    SetData.AutoTuneNavs = 1;
    SetData.ActiveLeg = 1;
    // KLF comes twice, ILSAA has an ILS frequency and FAR is out of range, so KLF and DKB remain.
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
      flightplan.FlightLegs.Add(leg);
    }
  }
  void Tune() {
    // Just over the 5 s between two tunings, so that no call is held back.
    Pass(5.1);
    radios.Tune();
  }

  RadioTuning radios;
};

TEST_F(RadioTuningTest, TheRadiosFollowThePlan) {
  Tune();
  // The word holds the digits after the leading 1: 113.60 gives 0x1360, and 115.15 gives 0x1515.
  EXPECT_EQ(Sent(kVor1), 0x1360);
  EXPECT_EQ(Sent(kVor2), 0x1515);
  EXPECT_EQ(Sent(kTakeRadios), 1023);
  EXPECT_EQ(guidance.Vor1FreqBcd, 0x1360);
  EXPECT_EQ(guidance.Vor1AutoIdent, "KLF");
}

TEST_F(RadioTuningTest, TheNearestStationsFillUp) {
  keys.DeselectedNavaids.Add("DKB");
  Tune();
  EXPECT_EQ(Sent(kVor2), 0x1230);  // VRA, below the aircraft
  flightplan.FlightLegs.Clear();
  Tune();
  EXPECT_EQ(Sent(kVor1), 0x1230);
  EXPECT_EQ(Sent(kVor2), 0x1340);  // VRB
  // No station is in range up here, so the last word stays.
  guidance.AcLat = 70;
  Tune();
  EXPECT_EQ(Sent(kVor1), 0x1230);
}

TEST_F(RadioTuningTest, WhatThePilotHasTunedStays) {
  keys.Vor1Entry = "VRB";
  keys.Vor2Entry = "-";
  Tune();
  EXPECT_EQ(Sent(kVor1), 0);
  EXPECT_EQ(Sent(kVor2), 0x1515);
  keys.Vor1Entry = "113.4";  // a frequency is no ident
  Tune();
  EXPECT_EQ(keys.Vor1Entry, "-");
  EXPECT_EQ(Sent(kVor1), 0x1360);
  SetData.AutoTuneNavs = 0;
  // With tuning on, the empty plan would bring the nearest station, 0x1230.
  flightplan.FlightLegs.Clear();
  Tune();
  EXPECT_EQ(Sent(kVor1), 0x1360);
}

TEST_F(RadioTuningTest, AnotherKindOfSimulatorHasItsSecondRadioElsewhere) {
  guidance.SimKind2 = 2;
  Tune();
  EXPECT_EQ(Sent(0x033A), 0x1515);
  EXPECT_EQ(Sent(kVor2), 0);
}

TEST_F(RadioTuningTest, AWordThatIsNotTakenIsWrittenAgainLater) {
  Tune();
  ASSERT_EQ(Sent(kVor2), 0x1515);
  server->Put<uint16_t>(kVor2, 0);
  // These calls come 5.1, 10.2 and 15.3 s after the first attempt, still within the 20 s; the next
  // one comes at 20.4 s.
  for (int i = 0; i < 3; ++i) {
    Tune();
    EXPECT_EQ(Sent(kVor2), 0);
  }
  Tune();
  EXPECT_EQ(Sent(kVor2), 0x1515);
}

TEST_F(RadioTuningTest, TheIlsIsTunedNearTheDestination) {
  keys.ArrIlsFreq = 109.5;
  keys.ArrIlsCourse = 270;
  Tune();
  EXPECT_EQ(Sent(kIls), 0);
  guidance.AcLat = 50.5;
  guidance.AcLon = 10;
  // On the ground the ILS is left alone even this near, and the flag of the last arrival is
  // cleared.
  guidance.OnGround = keys.ArrIlsTuned = true;
  Tune();
  EXPECT_EQ(Sent(kIls), 0);
  EXPECT_FALSE(keys.ArrIlsTuned);
  guidance.OnGround = false;
  Tune();
  EXPECT_EQ(Sent(kIls), 0x0950);
  EXPECT_EQ(Sent(kIlsCourse), 270);
}

}  // namespace
