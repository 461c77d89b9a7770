// A tick of the data cycle over a plan of 200 legs, in flight and with a simulator that answers at once.
#include <benchmark/benchmark.h>

#include <string>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/loop.h"
#include "platform/test_folder.h"
#include "simulator/aircraft.h"
#include "simulator/linked_cdu.h"
#include "tests/example_database.h"

namespace {

void Tick(benchmark::State& state) {
  platform::TestFolder folder;
  platform::ByHand({2026, 5, 1}, 12 * 3600);  // the link's pauses cost nothing
  simulator::TestServer server;
  server.logsReads = false;
  simulator::Aircraft standIn(server, {});
  server.Put<int16_t>(0x088C, 16000);
  standIn.Pass(60);
  simulator::ProvideCdu();
  example::Load();
  for (int i = 1; i <= state.range(0); ++i) {
    LegRec leg;
    leg.Ident = "W" + std::to_string(i);
    leg.Lat = 50 + i % 2 * 0.1;
    leg.Lon = 8 + i * 0.2;
    leg.Freq = -1;
    plan.FlightLegs.Add(leg);
  }
  SetData.ActiveLeg = 1;
  SetData.AutoTuneNavs = 1;

  fsInitialize(1.0);
  {
    DataCycle cycle;
    const auto tick = [] {
      constexpr int64_t kInterval = 100'000'000;  // ns
      platform::Pass(kInterval);
      platform::RunPending();
    };
    while (!aircraft.LinkActive) tick();
    for (auto _ : state) tick();
  }
  platform::ByClock();
}
BENCHMARK(Tick)->ArgName("legs")->Arg(0)->Arg(200)->Unit(benchmark::kMicrosecond);

}  // namespace
