// One guidance cycle in flight over a long plan. It runs ten times a second and must cost less than a millisecond.
#include <benchmark/benchmark.h>

#include <cmath>
#include <string>

#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/example_database.h"

namespace {

// A zigzag eastwards in steps of about 40 NM, with a constraint at every tenth fix.
void LoadPlan(int legs) {
  example::Load();
  plan.FlightLegs.Clear();
  for (int i = 1; i <= legs; ++i) {
    const double lon = std::remainder(i, 360.0);
    LegRec leg = NewLeg(example::Navaid("FIX", ("W" + std::to_string(i)).c_str(), i % 2 ? 50 : 50.3, lon));
    if (i % 10 == 0) leg.AltCstr = -10000;
    plan.FlightLegs.Add(leg);
  }
  SetData.ActiveLeg = 1;
  SetData.CruiseAlt = 33000;
  aircraft.LinkActive = true;
  aircraft.AcLat = 50.1;
  aircraft.AcLon = 0.2;
  aircraft.AcAlt = 20000;
  aircraft.AcMagHdg = 90;
  aircraft.AcGroundSpeed = aircraft.AcTAS = 440;
}

void Cycle(benchmark::State& state) {
  LoadPlan(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    UpdateGuidance();
    benchmark::DoNotOptimize(flight.GuidanceTrack);
  }
}
BENCHMARK(Cycle)->ArgName("legs")->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);

}  // namespace
