// The unit is ended in flight and started again.
#include <unistd.h>

#include <fstream>
#include <iomanip>
#include <string_view>

#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/unit.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/predictions.h"
#include "tests/flight/flight.h"

namespace {

using testing::ElementsAre;

// Ends the unit in the middle of a flight, starts it again and checks that it goes on as before,
// or begins afresh where the old progress no longer fits. Each case names a method that flies up
// to the end, one that checks the flight after the restart, and sometimes one that works on the
// unit while the simulator is still missing. Prepare runs the earlier session and may then alter
// the saved files; PrepareAircraft puts the aircraft back from a file named aircraft; the test
// body comes last. The end of a case's name decides what happens in between.
class Restart;
// The methods are members of Restart, which in turn takes this struct as its parameter, so the
// class has to be declared first.
struct RestartCase {
  const char* name;
  void (Restart::*before)();
  void (Restart::*after)();
  void (Restart::*meanwhile)() = nullptr;  // while the unit runs again, but not yet the simulator
};
class Restart : public Flight, public testing::WithParamInterface<RestartCase> {
 public:
  // The limit of FL150 at LNZ leaves the aircraft level at 15000 ft in the descent phase. A unit
  // that has forgotten its progress would not know why it is level there.
  void LevelInTheDescent() {
    Initialise("330"), EnterRoute({"LNZ", "STO"}), Constrain("LNZ", "/FL150"), Press("EXEC");
    Place(Moved(Fix("LNZ"), 270, 70), 90, 33000);
    FlyTo("STO"), Pass(1);
    ASSERT_NEAR(standIn->Altitude(), 15000, 300);
  }
  // The unit runs on for a while after the simulator has gone, with a prediction due, and what it
  // does then must not spoil the progress saved earlier.
  void LevelUntilTheSimulatorEnds() {
    LevelInTheDescent();
    server->Stop();
    predictions.PredictionsDue = true, Pass(5);
  }
  void ReplacesAFixBehind() {
    Press("F-PLN");
    Enter("SNU", "L" + LineOf("LOWW")), Press("EXEC");
    ASSERT_THAT(Plan(), testing::HasSubstr("SNU"));
  }
  void StaysLevel() {
    EXPECT_EQ(flight.FlightPhase, 3);
    FlyFor(2);
    EXPECT_NEAR(standIn->Altitude(), ended.altitude, 100);
  }
  // A unit without saved progress takes an aircraft in the air to be climbing.
  void FindsNoProgress() { EXPECT_EQ(flight.FlightPhase, 1); }
  void DescendsToItsPath() { EXPECT_EQ(flight.FlightPhase, 3); }
  void ClimbsFromTheGround() {
    ASSERT_TRUE(aircraft.OnGround);
    EXPECT_LE(flight.FlightPhase, 1);
    // PrepareAircraft has left the aircraft at the airport, so it is lifted to its old place only
    // now, after the unit has seen it on the ground.
    PlaceAircraft(ended.place.Lat, ended.place.Lon, ended.heading, ended.altitude), Pass(1);
    FindsNoProgress();
  }
  void HasItsOwnRadios() {
    ASSERT_TRUE(aircraft.OnGround);
    EXPECT_NE(server->Get<uint16_t>(0x0350), 0x1030) << "the ILS of the last evening";
  }

  // With too little room now to be sent over the limit, but not so little as to be called back.
  void ClimbingOverALimit() {
    // The limit is entered 140 miles out with the aircraft already above it, and the target is
    // FL330. At 97 miles that target still stands, and the restarted unit has to keep it.
    Initialise("330"), EnterRoute({"WLD"}), Press("EXEC");
    Place(Moved(Fix("WLD"), 310, 140), 130, 20000);
    Constrain("WLD", "/FL150"), Pass(1);
    Place(Moved(Fix("WLD"), 310, 97), 130, 20000);
    ASSERT_EQ(flight.CmdAlt, 3300);
  }
  void ClimbsToTheCruiseLevel() { EXPECT_EQ(flight.CmdAlt, 3300); }

  void OnFinal() { PlanRunway11AtVienna(), FlyToFinal(); }
  void GoesAround() {
    SpeedUp();
    // Full thrust is set below 1100 ft on the approach; the flight then has to end up in the hold
    // at SNU.
    FlyUntil([&] { return standIn->Altitude() < 1100; }, 5);
    server->Put<uint8_t>(kThrustLevers, kToga);
    FlyUntil([] { return flight.HoldData.Active; }, 20);
    EXPECT_EQ(flight.HoldData.Fix, "SNU");
  }
  void AtTheGateWithAnApproach() { PlanRunway11AtVienna(); }
  void FliesItAndGoesAround() { FlyToFinal(), GoesAround(); }
  void OnFinalWithSpeedAndWeightEntered() {
    PlanRunway11AtVienna();
    EnterWeight("120/28");
    FlyToFinal();
    Press("PERF"), Enter("155", "L5"), Pass(1);
    ASSERT_EQ(Left(5), "155") << Screen();
  }
  void LandsWithThem() {
    SpeedUp();
    FlyUntil([&] { return standIn->OnGround(); }, 5);
    // The last moment recorded is already on the ground, so the speed is read from the one before.
    EXPECT_NEAR(track.end()[-2].ias, 155, 2) << "before it touches down";
    EXPECT_EQ(CduData.ZeroFuelWeight, 120'000);
  }
  void WeighsAnew() {
    EnterWeight("115/28");
    ASSERT_EQ(CduData.ZeroFuelWeight, 115'000) << Screen();
  }
  void WeighsAnewAndIsSlower() {
    // The weight comes first and the speed second, so the newer entries on both pages have to win
    // over the saved ones.
    WeighsAnew();
    side.PerfPage = 5, ShowPage("PERF"), Enter("150", "L5");
  }
  void HasTheNewWeightAndTheOldSpeed() {
    EXPECT_EQ(CduData.ZeroFuelWeight, 115'000);
    // A speed typed by the pilot is stored with a minus sign: 155 becomes -155.
    EXPECT_EQ(CduData.VappEntry, -155);
  }
  void HasBothNew() {
    EXPECT_EQ(CduData.ZeroFuelWeight, 115'000);
    EXPECT_EQ(CduData.VappEntry, -150);
    EXPECT_EQ(flight.FlightPhase, 4);
  }
  void OpensAnotherFlight() { Press("INIT"), Enter("EDDM/EDDF", "R1"); }
  void HasNothingOfTheOld() {
    FindsNoProgress();
    // Anything below -1 would be a speed entered by the pilot, like the -155 of the flight before.
    EXPECT_GE(CduData.VappEntry, -1);
    EXPECT_NE(CduData.ZeroFuelWeight, 120'000);
  }
  void HoldingAfterAGoAround() {
    OnFinal(), GoesAround();
    // "/6" sets legs of 6 miles, which differs from what the hold had and so shows after the
    // restart that the entry was kept.
    Press("F-PLN"), Press("L" + LineOf("HOLD ")), Enter("/6", "L3"), Press("EXEC");
    FlyUntil([] { return flight.HoldData.Phase == 2; }, 10);
  }
  void HoldsAndLands() {
    EXPECT_TRUE(flight.HoldData.Active);
    EXPECT_EQ(flight.HoldData.LegDistance, 6);
    FlyFor(6);
    // Six minutes of circling: each recorded moment has to be near 5000 ft and within 9 miles of
    // SNU.
    for (const Moment& now : track) {
      ASSERT_NEAR(now.altitude, 5000, 100);
      ASSERT_LT(Distance(now.place, Fix("SNU")), 9);
    }
    // The levers leave full thrust before the approach is activated, for at the stop they call for
    // a go-around.
    server->Put<uint8_t>(kThrustLevers, 4), Pass(1);
    Press("PERF"), Press("L6"), Press("L6");
    FlyUntil([&] { return standIn->OnGround(); }, 40);
    EXPECT_LT(Distance(track.back().place, Fix("RW11")), 1.5);
    // The list begins with the phase found after the restart, so 5 comes first and not the climb.
    EXPECT_THAT(phases, ElementsAre(5, 4));
    EXPECT_EQ(server->Get<uint16_t>(0x0350), 0x1030) << "the ILS";
  }

  void OnADirectTo() {
    Initialise("330"), EnterRoute({"WUR", "DKB", "WLD", "MATIG"}), Press("EXEC");
    Place(Moved(Fix("WUR"), 340, 5), 160, 33000);
    FlyTo("WLD");
    // WLD has been passed when the aircraft is put back beside DKB, so the active leg cannot be
    // worked out from the position alone.
    Place(Moved(Fix("DKB"), 60, 30), 120, 33000);
    Press("DIR"), Enter("MATIG", "L1"), Press("R6");
    FlyFor(2);
  }
  void GoesThereDirectlyFromNow() { Press("DIR"), Enter("MATIG", "L1"), Press("R6"); }
  void FliesOnWithItsFuel() {
    Press("FUEL PRED"), Pass(1);
    EXPECT_GT(predictions.LegFuel[predictions.LegFuel.Last()], 20'000) << Screen();
    EXPECT_THAT(Right(1), testing::MatchesRegex(".*2[0-9]\\.[0-9]")) << Screen();
    FlyFor(2);
    // On a direct course there is nothing to turn for; a heading more than 2 degrees off would
    // mean that the aircraft makes for another leg.
    for (const Moment& now : track) ASSERT_NEAR(AngleDiff(now.heading, ended.heading), 0, 2);
  }

  // The aircraft starts 44 miles west of MATIG. Radial 240 is met from there after a turn, and the
  // session ends two minutes into it.
  void JoiningARadialIn() { FlyRadialIn("240", 2); }
  void GoingOutToARadialIn() { FlyRadialIn("090", 9); }  // which lies beyond the fix
  void ArrivesAlongTheRadial() {
    const double inbound = Leg("MATIG").Course;
    SpeedUp();
    // The prediction and the moment noted belong together: the time now plus Eta in tens of
    // seconds gives the time foretold for MATIG.
    CalcPredictions(), Note();
    const double foretold = track.back().time + Leg("MATIG").Eta * 10.0;
    FlyUntil([] { return ActiveIdent() != "MATIG"; }, 15);
    const Moment& passing = Passing("MATIG");
    EXPECT_NEAR(passing.time, foretold, 60);
    EXPECT_NEAR(AngleDiff(passing.heading, inbound), 0, 15);
    EXPECT_NEAR(AngleDiff(Course(passing.place, Fix("MATIG")), inbound), 0, 15);
  }

  void CruisingWithSpeedsEntered() {
    Initialise("330"), EnterRoute({"DKB"}), Press("EXEC");
    // 280 goes in on the page for the climb and 240 on the page after it, for the cruise. The two
    // are kept in different places, and both have to come back.
    Press("PERF"), Press("R6"), Enter("280", "L4"), Press("R6"), Enter("240", "L4");
    Place(Moved(Fix("DKB"), 310, 40), 130, 33000), Pass(1);
    ASSERT_EQ(CduData.PreselSpeed, 240);
  }
  void KeepsBothSpeeds() {
    EXPECT_EQ(flight.CmdSpeed, 240);
    EXPECT_EQ(entries.ClbSpeedEntry, "280");
  }
  // On the ground the entry for the climb still counts, and must be flown above 14000 ft.
  void ClimbsAtTheClimbSpeed() {
    TakeOff();
    FlyUntil([&] { return standIn->Altitude() > 14000; }, 15);
    EXPECT_NEAR(standIn->Ias(), 280, 2);
  }

  void TakingOffWithFullThrust() {
    Initialise("330"), EnterRoute({"DKB"}), Press("EXEC");
    Press("PERF"), Enter("145", "L3");
    server->Put<uint8_t>(kThrustLevers, kToga);
    TakeOff();
    FlyUntil([&] { return standIn->Altitude() > 1200; }, 5);
  }

  void ClimbsOn() {
    // Flaps out and levers at full thrust look the same in a take-off and in a go-around, so the
    // case proves something only if the flaps are out.
    ASSERT_NE(aircraft.FlapsPosRaw, 0);
    EXPECT_EQ(flight.FlightPhase, 1) << "levers that stand at full thrust begin no go-around";
    // From the V2 of 145 entered before the restart.
    EXPECT_EQ(flight.CmdSpeed, 155) << "V2 + 10";
    FlyFor(4), Press("F-PLN");
    EXPECT_EQ(ShownText(&ScreenFields::tc, 1), "2345") << "the take-off";
  }

  void CruisingWithoutALevel() {
    Initialise("330"), Clear("L6"), EnterRoute({"LNZ", "STO"}), Press("EXEC");
    TakeOff();
    FlyUntil([] { return flight.FlightPhase == 2; }, 15);
  }
  void DescendsAndLands() {
    SpeedUp();
    FlyUntil([&] { return standIn->OnGround(); });
    EXPECT_LT(Distance(track.back().place, Fix("LOWW")), 1.5);
    // The level was deleted before take-off, so the descent after the restart has to be found
    // without one.
    EXPECT_THAT(phases, ElementsAre(2, 3, 4));
  }

  void NearTheTopOfDescent() {
    Initialise("330"), EnterRoute({"LNZ", "STO"}), Press("EXEC");
    Place(Moved(Fix("LNZ"), 300, 40), 120, 33000);
    Press("DIR"), Enter("LNZ", "L1"), Press("R6"), Pass(2);
    const GeoPoint top{predictions.PubTodLat, predictions.PubTodLon};
    // The session ends 10 miles before the predicted top, with the cruise still on.
    FlyUntil([&] { return DistanceTo(top) < 10; });
    ASSERT_EQ(flight.FlightPhase, 2);
  }
  void BeginsItsDescentThere() {
    Press("F-PLN"), LineOf("(T/D)");
    const GeoPoint top{predictions.PubTodLat, predictions.PubTodLon};
    // The end of the last session lay 10 miles before the old top, so this holds only if the new
    // unit predicts the top at the same place.
    EXPECT_NEAR(Distance(ended.place, top), 10, 1);
    SpeedUp();
    FlyUntil([] { return flight.FlightPhase == 3; }, 5);
    EXPECT_LT(DistanceTo(top), 1);
  }

  // The route ends in a gap behind DKB. The message that asks for a heading is cleared before the
  // end and must not be there when the session closes.
  void InAGap() {
    Initialise("330"), Press("F-PLN"), Enter("DKB", "L" + LineOf("---F-PLN")), Press("EXEC");
    Place(Moved(Fix("DKB"), 310, 12), 130, 33000);
    FlyUntil([] { return ActiveIdent() != "DKB"; });
    Press("CLR"), Pass(0.5);
    ASSERT_EQ(Scratchpad(), "");
  }
  void AsksForAHeadingOnce() {
    Pass(1);
    EXPECT_EQ(Scratchpad(), "&amSELECT HEADING");
    // Once cleared, the message must not come back in the next cycles.
    Press("CLR"), Pass(0.5);
    EXPECT_EQ(Scratchpad(), "");
  }

 protected:
  // The order matters: fly the earlier session, change what it saved, end some starts early, and
  // decide last whether the simulator already runs when the unit starts.
  void Prepare() override {
    Flight::Prepare();
    SessionBefore([this] {
      settings.UseOpenGL = false;  // drawing would take most of the time
      (this->*GetParam().before)();
      // Brings track up to date, so that its last moment is the one at which the session ends.
      Note();
      std::ofstream out("aircraft");
      const Moment& now = track.back();
      // The default of six digits would round a latitude such as 48.12345 to about 11 metres.
      out << std::setprecision(9) << now.place.Lat << " " << now.place.Lon << " " << now.heading << " " << now.altitude
          << " " << now.ias;
      for (const uint32_t offset : kKeptWords) out << " " << server->Get<int16_t>(offset);
    });
    if (Is("AnotherPlan")) {
      List<LegRec> legs = ReadLegs("Data/cdu.rou");
      // A tenth of a degree is 6 miles, enough to make it another plan than the one the progress
      // was saved for.
      legs[2].Lat += 0.1;
      WriteLegs("Data/cdu.rou", legs);
    }
    std::string progress = ReadFile("Data/cdu.flt");
    if (Is("CutOff")) WriteBytes("Data/cdu.flt", progress.substr(0, progress.size() / 2));
    // One bit turned in the middle keeps the length of the file, so only its content can give the
    // damage away. An empty file has no byte to turn.
    if (Is("Damaged") && !progress.empty()) progress[progress.size() / 2] ^= 1, WriteBytes("Data/cdu.flt", progress);
    if (Is("WithoutSimulatorBetween")) {
      simulatorRuns = false;
      // A whole session without a simulator: the unit must not overwrite the old progress with the
      // nothing it sees.
      SessionBefore([this] { ActMeanwhile(); });
      simulatorRuns = true;
    }
    if (Is("OfAnOlderVersion")) {
      SetDataRec record = Unpack<SetDataRec>(ReadFile("mcdu.set"));
      record.PresetLat = record.PresetLon = record.PresetAlt = 0;
      WriteBytes("mcdu.set", Pack(record));
    }
    // _exit ends the process at once, without destructors or exit handlers; ExitProgram on the
    // next line is the orderly way out.
    if (Is("AfterKilledStarts")) EndStarts([] { _exit(0); });
    if (Is("AfterClosedStarts")) EndStarts(ExitProgram);
    // With something to do meanwhile the unit starts first and the test body starts the simulator,
    // unless that has been done in the session in between.
    simulatorRuns = !GetParam().meanwhile || Is("WithoutSimulatorBetween");
  }
  void PrepareAircraft() override {
    std::ifstream in("aircraft");
    in >> ended.place.Lat >> ended.place.Lon >> ended.heading >> ended.altitude >> ended.ias;
    // The old place has been read by now, as ClimbsFromTheGround needs it later.
    if (Is("OnTheGround")) return;
    if (Is("Elsewhere")) ended.place = {50.2, 8.5}, ended.altitude = 8000;
    if (Is("Higher")) ended.altitude += 6000;
    if (Is("FlownOn")) ended.place = Moved(ended.place, ended.heading, 25);
    PlaceAircraft(ended.place.Lat, ended.place.Lon, ended.heading, ended.altitude, ended.ias);
    for (const uint32_t offset : kKeptWords) {
      int16_t word = 0;
      in >> word;
      // The words are read in the order in which the session before wrote them, so both loops have
      // to run over the same list.
      server->Put(offset, word);
    }
    standIn->Pass(1);  // the flaps come out
  }

  // The unit starts again and again, and is ended each time before it shows its first page.
  void EndStarts(void (*end)()) {
    for (const int seconds : {1, 4, 9}) {
      // The timer is made before the session, so it fires during the start, after 1, 4 or 9
      // seconds.
      platform::Timer ending([&] {
        try {
          end();
        } catch (...) {  // ExitProgram has come to its end
          _exit(0);
        }
      });
      ending.Interval(seconds * 1000);
      ending.Enable(true);
      // Reached only when the start was quicker than the timer, and then the case has not tested
      // what it should.
      SessionBefore([] { FAIL() << "the start had ended already"; });
    }
  }

  void ActMeanwhile() {
    Press("MCDU MENU"), Press("L1"), Pass(3);
    if (GetParam().meanwhile) (this->*GetParam().meanwhile)(), Pass(3);
  }

 private:
  static constexpr uint32_t kThrustLevers = 0x48F2;
  static constexpr uint32_t kKeptWords[] = {0x0520, 0x0522, 0x0524, 0x0526, 0x0528, kThrustLevers};
  static constexpr uint8_t kToga = 6;

  // The name of a case is also a switch: "DescentFlownOn" ends with "FlownOn" and is moved 25
  // miles ahead. Renaming a case can therefore change what it does.
  static bool Is(std::string_view circumstance) { return std::string_view(GetParam().name).ends_with(circumstance); }
  void FlyFor(double minutes) {
    SpeedUp(), Note();
    // Recorded time is in seconds. The moment is noted first, so that the minutes count from now.
    const double end = track.back().time + minutes * 60;
    FlyUntil([&] { return track.back().time >= end; });
  }
  void EnterWeight(const std::string& entry) { Press("INIT"), Press("NEXT PAGE"), Enter(entry, "R1"); }
  void FlyToFinal() {
    // Fifteen miles from STO on a bearing of 260, the heading of 80 points at the fix.
    Place(Moved(Fix("STO"), 260, 15), 80, 8000);
    FlyUntil([&] { return standIn->Altitude() < 2500; });
  }
  void FlyRadialIn(const std::string& radial, double minutes) {
    Initialise("330"), EnterRoute({"WLD", "MATIG", "LNZ"}), Press("EXEC");
    Place(Moved(Fix("MATIG"), 270, 44), 90, 33000);
    // R4 takes the radial along which MATIG is to be reached, and R6 confirms it.
    Press("DIR"), Enter("MATIG", "L1"), Enter(radial, "R4"), Press("R6");
    FlyFor(minutes);
    ASSERT_EQ(ActiveIdent(), "MATIG");
  }
  Moment ended{};
};

// By now the earlier session has ended and this unit has started. Cases in which the unit had to
// wait for the simulator get it here, followed by the aircraft and some time for the unit to find
// it.
TEST_P(Restart, GoesOnAsItFlew) {
  settings.UseOpenGL = false;
  if (!simulatorRuns) ActMeanwhile(), StartSimulator(), PrepareAircraft(), Pass(11);
  (this->*GetParam().after)();
}
using R = Restart;
// Names are matched by their endings in Is, so a new case gets its circumstances from its last
// words. Several cases share the same methods and differ in that ending alone, such as "Descent"
// and "DescentFlownOn".
const RestartCase kRestarts[] = {
    {"Descent", &R::LevelInTheDescent, &R::StaysLevel},
    {"DescentWithoutSimulatorBetween", &R::LevelInTheDescent, &R::StaysLevel},
    {"Climb", &R::ClimbingOverALimit, &R::ClimbsToTheCruiseLevel},
    {"Final", &R::OnFinal, &R::GoesAround},
    {"FinalWithEntries", &R::OnFinalWithSpeedAndWeightEntered, &R::LandsWithThem},
    {"GoAround", &R::HoldingAfterAGoAround, &R::HoldsAndLands},
    {"DirectTo", &R::OnADirectTo, &R::FliesOnWithItsFuel},
    {"DirectToMadeMeanwhile", &R::OnADirectTo, &R::FliesOnWithItsFuel, &R::GoesThereDirectlyFromNow},
    {"RadialIn", &R::JoiningARadialIn, &R::ArrivesAlongTheRadial},
    {"RadialInOutbound", &R::GoingOutToARadialIn, &R::ArrivesAlongTheRadial},
    {"Speeds", &R::CruisingWithSpeedsEntered, &R::KeepsBothSpeeds},
    {"SpeedsAfterKilledStarts", &R::CruisingWithSpeedsEntered, &R::KeepsBothSpeeds},
    {"SpeedsAfterClosedStarts", &R::CruisingWithSpeedsEntered, &R::KeepsBothSpeeds},
    {"SpeedsOnTheGround", &R::CruisingWithSpeedsEntered, &R::ClimbsAtTheClimbSpeed},
    {"TakeOff", &R::TakingOffWithFullThrust, &R::ClimbsOn},
    {"CruiseWithoutALevel", &R::CruisingWithoutALevel, &R::DescendsAndLands},
    {"TopOfDescent", &R::NearTheTopOfDescent, &R::BeginsItsDescentThere},
    {"Gap", &R::InAGap, &R::AsksForAHeadingOnce},
    {"FinalWithEntriesAfterKilledStarts", &R::OnFinalWithSpeedAndWeightEntered, &R::LandsWithThem},
    {"FinalWithEntriesAfterClosedStarts", &R::OnFinalWithSpeedAndWeightEntered, &R::LandsWithThem},
    {"FinalWithANewWeight", &R::OnFinalWithSpeedAndWeightEntered, &R::HasTheNewWeightAndTheOldSpeed, &R::WeighsAnew},
    {"FinalWithANewWeightWithoutSimulatorBetween", &R::OnFinalWithSpeedAndWeightEntered,
     &R::HasTheNewWeightAndTheOldSpeed, &R::WeighsAnew},
    {"FinalWithNewEntries", &R::OnFinalWithSpeedAndWeightEntered, &R::HasBothNew, &R::WeighsAnewAndIsSlower},
    {"DescentWithAChangedPlan", &R::LevelInTheDescent, &R::StaysLevel, &R::ReplacesAFixBehind},
    {"DescentFlownOn", &R::LevelInTheDescent, &R::StaysLevel},
    {"DescentWithoutSimulatorAtTheEnd", &R::LevelUntilTheSimulatorEnds, &R::StaysLevel},
    {"DescentOfAnOlderVersion", &R::LevelInTheDescent, &R::StaysLevel},
    {"ButNotElsewhere", &R::OnFinalWithSpeedAndWeightEntered, &R::HasNothingOfTheOld},
    {"ButNotHigher", &R::OnFinal, &R::DescendsToItsPath},
    {"ButNotWithAnotherFlight", &R::OnFinalWithSpeedAndWeightEntered, &R::HasNothingOfTheOld, &R::OpensAnotherFlight},
    {"ButNotOnTheGround", &R::LevelInTheDescent, &R::ClimbsFromTheGround},
    {"FinalButNotOnTheGround", &R::OnFinal, &R::HasItsOwnRadios},
    {"PlanOnTheGround", &R::AtTheGateWithAnApproach, &R::FliesItAndGoesAround},
    {"ButNotWithAnotherPlan", &R::LevelInTheDescent, &R::FindsNoProgress},
    {"ButNotWithTheFileDamaged", &R::LevelInTheDescent, &R::FindsNoProgress},
    {"ButNotWithTheFileCutOff", &R::LevelInTheDescent, &R::FindsNoProgress},
};
INSTANTIATE_TEST_SUITE_P(Flights, Restart, testing::ValuesIn(kRestarts),
                         [](const auto& restart) { return restart.param.name; });

}  // namespace
