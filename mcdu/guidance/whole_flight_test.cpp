// The data cycle and the stand-in simulator together: from the runway to the runway, without a hand on anything.
#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/cycle/cycle_fixture.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

struct WholeFlightTest : CycleTest {
  WholeFlightTest() {
    SetData.OrigLat = 50;
    SetData.OrigLon = 8;
    SetData.OrigElevation = 300;
    SetData.DestLat = 50;
    SetData.DestLon = 16;
    SetData.CruiseAlt = 33000;
    SetData.SpdLimAlt = CduData.SpeedLimitAlt = 10000;
    SetData.SpdLimSpeed = CduData.SpeedLimit = 250;
    CduData.ClbSpeed = CduData.CrzSpeed = CduData.DesSpeed = 290;
    CduData.ClbMach = CduData.CrzMach = CduData.DesMach = 0.78F;
    // The speed targets use the amount without its sign, so the climb-out is flown at 140 + 10 =
    // 150 kt.
    CduData.V2Entry = -140;
    CduData.AccAlt = 1500;
    aircraftType.VrefSpeed = 135;
    AddLeg("ONE", 50, 9);
    AddLeg("TWO", 50.3, 11);
    AddLeg("THREE", 50.3, 13);
    AddLeg("ARR", 50, 15);
    // Rows count from 1, so this is ARR. The first test expects between 6000 and 6200 ft when the
    // aircraft passes it.
    plan.FlightLegs[4].AltCstr = -6000;
    plan.FlightLegs[4].Kind = 8;
  }
  void TakeOff() {
    server.emplace();
    standIn.emplace(*server, simulator::Start{.elevation = 300, .airports = {{50, 8, 300}, {50, 16, 500}}});
    server->logsReads = false;
    server->onRequest = [this](const simulator::Request& request) { standIn->Obey(request); };
    Pass(3);
    server->Put<int16_t>(0x088C, 16000);
  }
  static void AddLeg(const char* ident, double lat, double lon) {
    plan.FlightLegs.Add(NewLeg(example::Navaid("FIX", ident, lat, lon)));
  }
  // Seconds of flight until the condition holds.
  template <class Condition>
  double FlyUntil(Condition condition, double limit = 4000) {
    // Each step is 0.8 s of flight for 0.1 s of the clock. The condition is tested before each
    // step, so one that already holds returns 0. One that never holds ends the loop after about
    // 4000 s, and the expectations that follow must notice it.
    constexpr double kRate = 8, kCycle = 0.1;  // s of the clock
    double seconds = 0;
    for (; seconds < limit && !condition(); seconds += kRate * kCycle) {
      standIn->Pass(kRate * kCycle);
      Pass(kCycle);
    }
    return seconds;
  }
  // As a member declared before cycle, it sets the clock before the DataCycle is built. Midnight
  // is 150 s of the clock away, which at eight times the speed is about 1200 s of flight, soon
  // after TWO is passed.
  struct LateEvening {
    LateEvening() { platform::ByHand({2026, 5, 1}, 86250); }
  } lateEvening;  // midnight comes in flight
  DataCycle cycle;
};

TEST_F(WholeFlightTest, FliesItselfFromRunwayToRunway) {
  TakeOff();
  double seconds = 0;
  // Seconds of flight since TakeOff returned, added up over the legs, so a delay on one leg also
  // shows in the later ones.
  const double passages[]{493, 1141, 1750, 2545};
  for (int16_t leg = 1; leg <= 4; ++leg) {
    seconds += FlyUntil([&] { return SetData.ActiveLeg > leg; });
    EXPECT_NEAR(seconds, passages[leg - 1], 5);
  }
  EXPECT_NEAR(aircraft.AcAlt, 6100, 100);
  seconds += FlyUntil([&] { return standIn->OnGround() && standIn->Ias() == 0; });
  EXPECT_NEAR(seconds, 3250, 20);
  EXPECT_NEAR(standIn->Latitude(), 50, 0.001);
  EXPECT_GT(standIn->Longitude(), 16);
  EXPECT_LT(GCDistance(standIn->Latitude(), standIn->Longitude(), 50, 16), 1.5);
}

TEST_F(WholeFlightTest, FindsItsWayAgainAfterTheLinkWasLost) {
  TakeOff();
  FlyUntil([] { return aircraft.AcLon > 10.5; });
  // Kept to show that without a link the plan stands still: the distance must be exactly the same
  // afterwards.
  const float distance = plan.FlightLegs[5].DistToGo;
  server->Stop();
  // TWO lies at longitude 11, so the aircraft is well past it while the active leg is still 2.
  FlyUntil([&] { return standIn->Longitude() > 11.4; });  // past its fix, straight on
  EXPECT_FALSE(aircraft.LinkActive);
  EXPECT_EQ(SetData.ActiveLeg, 2);
  EXPECT_EQ(plan.FlightLegs[5].DistToGo, distance);
  server->Restart();
  server->Put<uint16_t>(0x0C1A, 256);     // normal speed
  server->Put<uint16_t>(0x0500, 1);       // the family's autopilot flies
  server->Put<uint16_t>(0x04F0, 0x2040);  // with managed speed and track
  // Leg 4 becomes active when THREE is passed. The latitude then shows that the aircraft is back
  // on its track.
  FlyUntil([] { return SetData.ActiveLeg == 4; });
  EXPECT_NEAR(aircraft.AcLat, 50.3, 0.01);
  FlyUntil([&] { return standIn->OnGround(); });
  EXPECT_LT(GCDistance(standIn->Latitude(), standIn->Longitude(), 50, 16), 1.5);
}

}  // namespace
