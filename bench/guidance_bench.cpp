// One guidance cycle in flight over a long plan. It runs ten times a second and must cost less than a millisecond.
#include <benchmark/benchmark.h>

#include <cmath>
#include <string>

#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/guidance.h"
#include "tests/example_database.h"

namespace {

// A zigzag eastwards in steps of about 40 NM, with a constraint at every tenth fix.
void LoadPlan(int legs) {
  example::Load();
  flightplan.FlightLegs.Clear();
  for (int i = 1; i <= legs; ++i) {
    const double lon = std::remainder(i, 360.0);
    LegRec leg = NewLeg(example::Navaid("FIX", ("W" + std::to_string(i)).c_str(), i % 2 ? 50 : 50.3, lon));
    if (i % 10 == 0) leg.AltCstr = -10000;
    flightplan.FlightLegs.Add(leg);
  }
  SetData.ActiveLeg = 1;
  SetData.CruiseAlt = 33000;
  guidance.AcLat = 50.1;
  guidance.AcLon = 0.2;
  guidance.AcAlt = 20000;
  guidance.AcMagHdg = 90;
  guidance.AcGroundSpeed = guidance.AcTAS = 440;
}

void Cycle(benchmark::State& state) {
  LoadPlan(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    RunGuidance();
    benchmark::DoNotOptimize(guidance.GuidanceTrack);
  }
}
BENCHMARK(Cycle)->ArgName("legs")->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);

}  // namespace
