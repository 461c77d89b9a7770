// The LEGS page of a long plan. It is built anew about once a second, and at every key.
#include <benchmark/benchmark.h>

#include <string>

#include "mcdu/flightplan/legs.h"
#include "mcdu/pages/builders.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/example_database.h"

namespace {

void BuildLongPlan(benchmark::State& state) {
  constexpr int kLegs = 200;
  example::Load();
  CduData.ZeroFuelWeight = 120000;
  SetData.CruiseAlt = 35000;
  for (int i = 0; i < kLegs; ++i) {
    LegRec leg = NewLeg(example::Navaid("FIX", ("F" + std::to_string(i)).c_str(), 50 + i % 7 * 0.3, 8 + i * 0.2));
    leg.AltCstr = 35000;
    leg.InbdCourse = 2700;
    plan.FlightLegs.Add(leg);
  }
  SetData.ActiveLeg = 1;
  side.LegsScroll = kLegs / 2;
  for (auto _ : state) BuildLegs();
}
BENCHMARK(BuildLongPlan)->Unit(benchmark::kMicrosecond);

}  // namespace
