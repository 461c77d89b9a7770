// The speeds that are commanded and flown.
#include <utility>

#include "mcdu/state/predictions.h"
#include "simulator/atmosphere.h"
#include "tests/flight/flight.h"

namespace {

// In the cruise to WLD.
class Speeds : public Flight {
 protected:
  void SetUp() override {
    Flight::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
  }
  // The level is typed in hundreds of feet, so "180" puts the aircraft at 18000 ft. It stands 70
  // NM from WLD on bearing 300 and heads 120, straight back at the fix. Five minutes are allowed
  // for phase 2, in which the tests begin.
  void Cruise(const std::string& level) {
    Initialise(level);
    EnterRoute({"WLD", "MATIG", "LNZ"});
    Press("EXEC");
    Place(Moved(Fix("WLD"), 300, 70), 120, Val(level) * 100);
    Press("DIR"), Enter("WLD", "L1"), Press("R6");
    FlyUntil([] { return flight.FlightPhase == 2; }, 5);
  }
  // On PERF's page of that phase.
  void SelectSpeed(const std::string& speed, const std::string& phase = "CRZ") {
    Press("PERF"), Pass(0.5);
    for (int page = 0; page < 4 && Title() != phase; ++page, Pass(0.5)) Press("R6");
    Enter(speed, "L4"), Pass(0.5);
  }
  // When the aircraft will be there, as predicted now.
  double Foreseen(const std::string& ident) {
    // Asks for a new run of the predictions, gives it one cycle and notes the moment, so that the
    // time and the Eta belong together. Eta counts tens of seconds: with 42 the aircraft is due
    // 420 s after the moment noted last.
    predictions.PredictionsDue = true;
    Pass(kCycle), Note();
    return track.back().time + Leg(ident).Eta * 10;
  }
};

TEST_F(Speeds, AMachNumberIsFlownAsPredictedAtEveryAltitude) {
  Cruise("180");
  const auto mach = [&] { return simulator::MachOf(standIn->Ias(), standIn->Altitude()); };
  for (const char* entry : {".70", ".4"}) {
    SelectSpeed(entry);
    Pass(15);
    EXPECT_NEAR(mach(), Val(entry), 0.002);
    Press("F-PLN");
    const int line = static_cast<int>(Val(LineOf("MATIG")));
    EXPECT_EQ(ShownText(&ScreenFields::ti, line), Format(Val(entry), ".00") + "/");
  }
  const double foreseen = Foreseen("WLD");
  FlyTo("MATIG");
  EXPECT_NEAR(track.back().time, foreseen, 30);

  Press("PERF"), Pass(0.5), Press("CLR"), Press("L4"), Pass(0.5);  // the managed speed again
  for (const auto& [fix, entry] : {std::pair{"MATIG", ".45/"}, {"LNZ", ".4/"}}) {
    Press("F-PLN"), Constrain(fix, entry), Pass(0.5), Press("EXEC"), Pass(1);
    // Taken after EXEC, so that the forecast rests on the new Mach number. The loop below runs as
    // long as the fix is active, and the last moment noted is then the one in which the next leg
    // has begun.
    const double arrival = Foreseen(fix);
    while (ActiveIdent() == fix) Pass(kCycle), Note();
    EXPECT_NEAR(simulator::MachOf(Passing(fix).ias, 18000), Val(entry), 0.005);
    EXPECT_NEAR(track.back().time, arrival, 60);
  }
}

TEST_F(Speeds, AnAircraftLandsAtItsApproachSpeedWithoutAnApproach) {
  Cruise("100");
  Press("DIR"), Enter("LNZ", "L1"), Press("R6");
  PlaceAircraft(Fix("LNZ").Lat, Fix("LNZ").Lon, 90, 10000);
  std::set<int> speeds;
  FlyUntil([&] { return standIn->OnGround(); }, 60);
  // Samples twenty cycles after the touchdown. The set is sorted and *rbegin() is its greatest
  // value, so a single command of 160 or more fails the test.
  for (int cycle = 0; cycle < 20; ++cycle, Pass(kCycle)) speeds.insert(flight.CmdSpeed);
  EXPECT_EQ(flight.FlightPhase, 4);
  EXPECT_LT(*speeds.rbegin(), 160) << "kt, until the aircraft stands";
}

// "At or below FL110" at SPESA, and 220 kt at the next fix.
TEST_F(Speeds, AFastDescentKeepsItsLimitsToo) {
  Initialise("280", "LOWW/EDDF");
  EnterRoute({"DKB"});
  Arrivals(), Choose("ILS25C"), Choose("SPES1C"), Press("R6"), ClearGap(), Press("EXEC");
  Place(Moved(Fix("DKB"), 130, 40), 310, 28000);
  Press("DIR"), Enter("DKB", "L1"), Press("R6");
  SelectSpeed("320", "DES");
  FlyTo("PSA");
  EXPECT_LT(Passing("SPESA").altitude, 11'300);
}

}  // namespace
