// RADIO NAV and SELECTED NAVAIDS, with the automatic tuning at work, and the ILS of the arrival.
#include <utility>

#include "mcdu/common/simulator/offsets.h"
#include "mcdu/editing/arrival.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/settings.h"
#include "tests/performance/entry_steps.h"

namespace {

using testing::HasSubstr;

class RadioNav : public EntrySteps {
 protected:
  void Prepare() override {
    // CHA and TWIN share 115.5, so a frequency alone doesn't name the station, and the table of
    // entries expects CHA.
    start.stations = {{"CHA", 115.5, 49.92, 9.04},
                      {"TWIN", 115.5, 51, 9},
                      {"SBG", 113.8, 48, 16},
                      {"IFCW", 111.75, 50.04, 8.57},
                      {"MTR", 340, 50.28, 8.85}};
  }
  void SetUp() override {
    Unit::SetUp();
    PlanFlight();
    // Switched on only after the flight is planned; the tests then start on the RAD NAV page.
    SetData.AutoTuneNavs = 1;
    Press("RAD NAV");
  }
};

TEST_F(RadioNav, WhatThePilotTunesStaysUntilHeClearsIt) {
  Check({{"TAU", "L1", "TAU/116.70"},
         {"CHA", "R1", "115.50/CHA"},
         {"IFCW", "L3", "IFCW/111.75"},
         {"MTR", "L5", "MTR/340.0"}});
  // Gives the arrival an ILS of its own, which must not push out the IFCW entered at L3.
  radios.ArrIlsFreq = 110.3;
  server->Put<int16_t>(0x088C, 16000);
  standIn->Pass(40), Pass(1), standIn->Pass(80);
  Pass(22);
  // Makes sure that the climb really took place, as the checks below are about an aircraft in
  // flight.
  ASSERT_GT(aircraft.AcRadarAlt, 1500);
  for (const char* large : {"[tl1]&blTAU/116.70", "[tr1]&bl115.50/CHA", "[tl3]&blIFCW/111.75", "[tl5]&blMTR/340.0"})
    EXPECT_THAT(screen.PageText, HasSubstr(large));
  // The word holds the digits as hexadecimal without the leading 1, so 116.70 is 0x1670.
  EXPECT_EQ(Word(offset::kVor1Frequency), 0x1670);
  EXPECT_TRUE(CduData.Vor1Manual);

  ShowPage("SELNAV");
  const auto receiver = [this](int line) { return Left(line) + " " + ShownText(&ScreenFields::tc, line); };
  EXPECT_EQ(receiver(1) + receiver(2) + receiver(3) + receiver(4), "<TAU 116.70<CHA 115.50<N/A <IFCW 111.75");
  EXPECT_EQ(Right(1), "`  ]*");

  Press("RAD NAV");
  EmptyScratchpad();
  // Once the entry is cleared, the automatic tuning chooses a station itself, and its choice
  // carries the sm tag that the manual ones lack.
  Press("CLR"), Press("L1"), Pass(7);
  EXPECT_THAT(screen.PageText, HasSubstr("[tl1]|sm&blDKB/117.80"));
  EXPECT_FALSE(CduData.Vor1Manual);
}

TEST_F(RadioNav, AFrequencyWithoutAStationIsHeldAndAStationOutOfRangeGivenUp) {
  // 117.95 has no station to lose and is held without a name. SBG is still tuned after the first
  // wait but given up after the second.
  Check({{"117.95", "L1", "/117.95"}, {"SBG", "R1", "113.80/SBG"}});
  Pass(10);
  EXPECT_EQ(Word(offset::kNav2Frequency), 0x1380);
  Pass(16);
  EXPECT_THAT(screen.PageText, HasSubstr("[tl1]&bl/117.95"));
  EXPECT_NE(Word(offset::kNav2Frequency), 0x1380);
}

TEST_F(RadioNav, ACourseStaysWithoutAnEntryAndClrGivesItBack) {
  Enter("IFCW", "L3");
  // Read before any entry, since this is the course that CLR must restore.
  const std::string published = Left(4);
  Check({{"116", "L4", "116"}, {"", "L4", "116"}, {"CLR", "L4", published}, {"90", "L2", "090"}});
  Enter("XYZ", "L1");
  EXPECT_EQ(Left(2), "090") << "a station that is refused takes no course away";
  EmptyScratchpad(), Press("CLR"), Press("L3"), Enter("IFCW", "L3");
  EXPECT_EQ(Left(2), "090") << "nor does the ILS, which is another receiver";
  // The three letters typed one by one have to work as the key does.
  EmptyScratchpad(), Enter("CLR", "L2");
  EXPECT_EQ(Left(2), "`  ]") << "typed letter by letter";

  Press("CLR"), Press("L3");
  // Now the arrival supplies the course, so CLR falls back to its 161 and not to an empty field.
  radios.ArrIlsFreq = 110.3, radios.ArrIlsCourse = 161;
  PlaceAircraft(50, 9, 110, 20000), Pass(2);
  Check({{"116", "L4", "116"}, {"CLR", "L4", "161"}});
}

TEST_F(RadioNav, EntriesAreTunedCopiedOrRefused) {
  // The point may be left out, so 11420 is 114.20, and -90 wraps round to 270. A course of 400 is
  // ignored without a message, but 40000 gets one. The last case is refused because L6 is not in
  // use until the setting below is made.
  Check({{"11420", "L1", "FFM/114.20"},
         {"", "L1", "FFM/114.20", "114.20"},
         {"XYZ", "L1", "FFM/114.20", "INVALID ENTRY"},
         {"/115.5", "R1", "115.50/CHA"},
         {"106", "R1", "115.50/CHA", "INVALID ENTRY"},
         {"111.75", "L3", "IFCW/111.75"},
         {"TAU", "L3", "IFCW/111.75", "INVALID ENTRY"},
         {"", "L2", "`  ]"},
         {"90", "L2", "090"},
         {"400", "L2", "090"},
         {"CLR", "L2", "`  ]"},
         {"123", "R2", "123"},
         {"-90", "L4", "270"},
         {"40000", "L4", "270", "INVALID ENTRY"},
         {"1234.5", "L5", "/1234.5"},
         {"339.97", "L5", "MTR/340.0"},
         {"100", "L5", "MTR/340.0", "INVALID ENTRY"},
         {"CLR", "L5", "`   .]/`  ]"},
         {"MTR", "R5", "340.0/MTR"},
         {"", "R5", "340.0/MTR", "340.0"},
         {"121.5", "L6", "", "NOT ALLOWED"}});
  settings.ShowComXpdr = true;
  // 118.075 is shown cut to two decimals. 7780 has a digit above 7, so 7700 stays, without the
  // message that the letter in 12A4 brings.
  Check({{"128.2", "L6", "128.20"},
         {"118.075", "L6", "118.07"},
         {"117", "L6", "118.07"},
         {"7700", "R6", "7700"},
         {"7780", "R6", "7700"},
         {"12A4", "R6", "7700", "NOT ALLOWED"},
         {"0000", "R6", "7700"}});
}

// From Frankfurt, where the simulator knows no variation, to Zurich, where the grid has 4 degrees east.
class ArrivalIls : public EntrySteps {
 protected:
  void Prepare() override { start.stations = {{"IBB", 109.5, 51.46, -0.46}}; }  // the simulator knows this end alone
  void PlanIls14() {
    Press("INIT"), Press("R3"), EmptyScratchpad();
    Enter("EDDFLSZH1", "L1"), Enter("240", "L6");
    Arrivals(), Choose("ILS14"), Press("R6");
  }
  // CLR at R1 of INIT removes the route, so a plan found afterwards must have come from storage.
  void Flush() { Press("INIT"), EmptyScratchpad(), Press("CLR"), Press("R1"), Pass(2); }
  // L1 stores the preset and R1 loads it, always under the same name.
  void Preset(const char* key) { ShowPage("MENU"), Press("INIT"), Press("INIT"), EmptyScratchpad(), Enter("ZRH", key); }
  // Frequency word and course of NAV 1 once the aircraft has left the ground.
  std::pair<int, int> TunedInFlight() {
    // The aircraft is moved into the air first, so a call ends the time on the ground for the rest
    // of the test.
    PlaceAircraft(49.9, 8.5, 180, 8000), Pass(3);
    return {Word(offset::kNav1Frequency), Word(offset::kNav1Course)};
  }
  // 108.30 is 0x0830. The course is 137.5 less the 4 degrees east, 133.5, rounded to 134.
  static constexpr std::pair kIls14{0x0830, 134};  // 137.5 true
};

TEST_F(ArrivalIls, IsTunedWithTheCourseThatTheListShows) {
  PlanIls14();
  Arrivals();
  EXPECT_THAT(Screen(), HasSubstr("134   IKL/108.30"));
  EXPECT_EQ(TunedInFlight(), kIls14);
}

TEST_F(ArrivalIls, TunedByHandHasThatCourseTooAndHoldsOnlyUntilTheNextFlight) {
  Press("RAD NAV"), Enter("IKL", "L3");
  EXPECT_EQ(Word(offset::kNav1Course), kIls14.second);
  // The new route ends the hold of the hand-tuned IKL, so the receiver can take the 110.30 of the
  // new approach, 0x1030.
  Press("INIT"), Enter("EDDF/LOWW", "R1");
  Arrivals(), Choose("ILS11"), Press("R6");
  EXPECT_EQ(TunedInFlight().first, 0x1030);
}

// Without the automatic tuning.
TEST_F(ArrivalIls, ComesBackAsSoonAsThePilotGivesTheReceiverBack) {
  PlanIls14();
  // Tunes OEX by hand, which the first check proves, then clears it and returns what the receiver
  // holds after that.
  const auto clearAt = [this](double latitude, double longitude, double altitude) {
    PlaceAircraft(latitude, longitude, 137, altitude, 160), Pass(1);
    Press("RAD NAV"), Enter("OEX", "L3");
    EXPECT_EQ(Word(offset::kNav1Frequency), 0x0955);
    Clear("L3"), Pass(1);
    return std::pair{Word(offset::kNav1Frequency), Word(offset::kNav1Course)};
  };
  // On the ground the cleared receiver just keeps 109.55. The same steps in the air must bring the
  // approach back, so this has to run before TunedInFlight.
  Press("RAD NAV"), Enter("OEX", "L3"), Clear("L3"), Pass(1);
  EXPECT_EQ(Word(offset::kNav1Frequency), 0x0955) << "on the ground the approach has time";
  EXPECT_EQ(TunedInFlight(), kIls14);
  EXPECT_EQ(clearAt(49, 9, 24000), kIls14);
  ActivateApproachPhase();
  EXPECT_EQ(clearAt(47.52, 8.49, 1800), kIls14) << "on the final approach";
  EXPECT_LT(aircraft.AcRadarAlt, 1500);
  // Takes the approach away but leaves the runway. With no ILS to return to, the last frequency
  // remains.
  RemoveArrival(ArrivalRunway::stays);
  EXPECT_EQ(clearAt(49, 9, 24000).first, 0x0955) << "there is no other";
}

TEST_F(ArrivalIls, ComesBackWhenAStationOutOfRangeIsGivenUp) {
  PlanIls14();
  ASSERT_EQ(TunedInFlight(), kIls14);
  // The frequency is still there after 10 but has gone after 25, so giving up a station takes some
  // time and isn't done at the first miss.
  Press("RAD NAV"), Enter("OEX", "L3"), Pass(10);
  EXPECT_EQ(Word(offset::kNav1Frequency), 0x0955);
  Pass(15);
  EXPECT_EQ(std::pair(Word(offset::kNav1Frequency), Word(offset::kNav1Course)), kIls14);
}

// Both ends of the runway have 110.30, and so has Munich.
TEST_F(ArrivalIls, IsMeantByItsFrequency) {
  Press("INIT"), Press("R3"), EmptyScratchpad();
  Enter("EDDF/EGLL", "R1"), Enter("240", "L6");
  Arrivals(), Choose("ILS27R"), Press("R6");
  const struct {
    double latitude, longitude, altitude;
    const char* station;
  } cases[] = {{51.48, -0.1, 3000, "IRR"},
               {51.47, -0.8, 5000, "IRR"},
               {48.4, 11.5, 24000, "IRR"},
               {48.3538, 11.7861, 0, "IMNE"}};
  // In the air the planned approach decides, even near Munich. On the ground there, with altitude
  // and speed 0, the station at hand is meant instead.
  for (const auto& c : cases) {
    PlaceAircraft(c.latitude, c.longitude, 270, c.altitude, c.altitude == 0 ? 0 : 200), Pass(1);
    Press("RAD NAV"), Enter("110.30", "L3");
    EXPECT_EQ(Left(3), std::string(c.station) + "/110.30") << c.latitude;
    // The station is made a string so that the text is compared and not the pointers.
    EXPECT_NEAR(Word(offset::kNav1Course), c.station == std::string("IRR") ? 270 : 83, 5) << c.latitude;
    Clear("L3");
  }
}

TEST_F(ArrivalIls, TunedByHandStaysWhereTheReceiverTellsTheRunwaysOtherEnd) {
  Press("INIT"), Press("R3"), EmptyScratchpad();
  Enter("EDDF/EGLL", "R1"), Enter("240", "L6");
  Arrivals(), Choose("ILS27R"), Press("R6");
  PlaceAircraft(51.47, 0, 270, 4000, 200), Pass(1);
  Press("RAD NAV"), Enter("ILL", "L3"), Enter("ILL", "R1");
  // As long as the wait after which an unreachable station is given up in the test before, so an
  // entry that lasts this long is really held.
  Pass(25);
  EXPECT_EQ(Left(3) + " " + Right(1), "ILL/109.50 109.50/ILL");
  EXPECT_EQ(Word(offset::kNav1Frequency), 0x0950);

  // 0x1030 is 110.30. The new frequency is shown, but without a name, because no station is
  // received to confirm it.
  server->Put<int16_t>(offset::kNav2Frequency, 0x1030);  // by another program
  PlaceAircraft(51.47, 0, 270, 4000, 200), Pass(2);
  EXPECT_EQ(Right(1), "110.30/") << "nothing confirms it there";
  PlaceAircraft(48, 9, 270, 24000), Pass(2);
  EXPECT_EQ(Word(offset::kNav1Frequency), 0x1030) << "out of range";
}

TEST_F(ArrivalIls, ComesBackWithAPreset) {
  PlanIls14();
  // Stores the plan, empties it and loads it again: the ILS can then come only from the preset.
  Preset("L1"), Flush(), Preset("R1");
  EXPECT_EQ(TunedInFlight(), kIls14);
}

TEST_F(ArrivalIls, ComesBackWithTheSecondaryPlanOfAPreset) {
  PlanIls14();
  Press("SEC F-PLN"), Press("L1"), Press("F-PLN");
  // The active plan gets an approach without an ILS, so that ILS14 survives in the secondary plan
  // alone until L4 activates it.
  Arrivals(), Choose("VOR28"), Press("R6");
  Preset("L1"), Flush(), Preset("R1");
  Press("SEC F-PLN"), Press("L4");
  EXPECT_EQ(TunedInFlight(), kIls14);
}

TEST_F(ArrivalIls, TunedByHandStaysWhenTheSecondaryPlanIsActivatedInFlightAlone) {
  PlanIls14();
  // The order matters: the first round runs on the ground, and its call of TunedInFlight puts the
  // aircraft in the air for the second. Only there does the hand-tuned OEX survive the activation.
  for (const bool inFlight : {false, true}) {
    ASSERT_EQ(aircraft.OnGround, !inFlight);
    Press("RAD NAV"), Enter("OEX", "L3");
    Press("SEC F-PLN"), Press("L1"), Press("SEC F-PLN"), Press("L4");
    EXPECT_EQ(TunedInFlight() == kIls14, !inFlight);
  }
}

TEST_F(ArrivalIls, ComesBackWithASavedRoute) {
  PlanIls14();
  // The route is saved under a name other than the one it was loaded from, so the entry below
  // can't simply load the first one again.
  ASSERT_TRUE(SaveRouteAs("EDDFLSZH7"));
  Flush();
  Enter("EDDFLSZH7", "L1");
  EXPECT_EQ(TunedInFlight(), kIls14);
}

class ArrivalIlsAfterARestart : public ArrivalIls, public testing::WithParamInterface<bool> {
  void Prepare() override {
    SessionBefore([this] {
      PlanIls14();
      // The approach is erased in the earlier session, so the restart meets a runway without one.
      if (!GetParam()) RemoveArrival(ArrivalRunway::stays);
    });
  }
};

TEST_P(ArrivalIlsAfterARestart, IsThatOfTheApproach) {
  // The runway is there in both cases, so it can't be what decides: only a chosen approach may
  // tune the ILS after the restart.
  ASSERT_EQ(SetData.DestRwy, "14");
  EXPECT_EQ(TunedInFlight() == kIls14, GetParam());
}
// Runs the test with true and false and names the two runs after the state of the approach.
INSTANTIATE_TEST_SUITE_P(Approach, ArrivalIlsAfterARestart, testing::Bool(),
                         [](const auto& chosen) { return chosen.param ? "Chosen" : "Erased"; });

}  // namespace
