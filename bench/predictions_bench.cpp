// Prediction runs over plans of several lengths, without the writing of their files. The time must grow with the length
// of the plan, not with its square.
#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>
#include <string>
#include <vector>

#include "mcdu/predictions/run/run.h"
#include "mcdu/predictions/test_flight.h"

namespace {

// East along 40N in a gentle zigzag, with an arrival fix at 6000 ft before the destination.
RunInputs LongFlight(int legs, double miles) {
  constexpr double kLat = 40, kMilesPerDegree = 60;
  const double degrees = miles / kMilesPerDegree / std::cos(kLat * std::numbers::pi / 180);
  std::vector<TestFix> fixes;
  for (int i = 1; i <= legs; ++i) {
    fixes.push_back({"W" + std::to_string(i), kLat + (i % 2 ? 0.1 : 0), degrees * i / legs - 80});
  }
  fixes[fixes.size() - 2] = {"ARR", kLat, fixes[fixes.size() - 2].lon, -6000, kTestArrival};
  fixes.back().code = kTestDestination;

  RunInputs in = TestInputs(TestLegs(fixes));
  in.FlightLegs[0].Lat = in.SetData.OrigLat = in.aircraft.AcLat = kLat;
  in.FlightLegs[0].Lon = in.SetData.OrigLon = in.aircraft.AcLon = -80;
  in.SetData.DestLat = kLat;
  in.SetData.DestLon = fixes.back().lon;
  MeasureTestLegs(in.FlightLegs);
  in.memory.PrevRunDist = miles;
  return in;
}

void FlyAhead(benchmark::State& state) {
  const RunInputs in = LongFlight(static_cast<int>(state.range(0)), static_cast<double>(state.range(1)));
  int passes = 0;
  for (auto _ : state) {
    PredictionRun run(in);
    passes = 1;
    while (run.Pass()) ++passes;
    run.Finish();
    benchmark::DoNotOptimize(run.path.Bytes().size());
  }
  state.counters["passes"] = passes;
}
BENCHMARK(FlyAhead)
    ->ArgNames({"legs", "NM"})
    ->Args({6, 300})
    ->Args({25, 1250})
    ->Args({50, 2500})
    ->Args({100, 5000})
    ->Unit(benchmark::kMillisecond);

}  // namespace
