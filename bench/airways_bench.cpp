// Lookups among 60,000 airway points. An airway is to be found in under 5 ms, and a step of the route finder, which
// makes all three, in under 2 ms.
#include <benchmark/benchmark.h>

#include "data/pack.h"
#include "mcdu/common/files/airway_files.h"
#include "mcdu/flightplan/airway_point.h"
#include "mcdu/routes/airway_graph.h"
#include "mcdu/routes/airways.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/routes.h"
#include "platform/test_folder.h"

namespace {

// The last airway of the files, which takes longest to find.
struct World {
  World() {
    PackRandom(folder.Path(), 0, 60000);
    navdata.NavDir = platform::CurrentFolder() + "\\Data\\";
    AirwayFiles files;
    const AirwayFiles::Run run = files.RunOf(files.names.Count());
    airway = files.names.At(files.names.Count()).value().Name.Str();
    fixNo = files.points.At(run.first).value().Fix;
    from = StartAt(files.fixes.Fix(fixNo).value());
    to = files.fixes.Fix(files.points.At((run.first + run.last) / 2).value().Fix).value().Ident.Str();
  }

  platform::TestFolder folder;
  std::string airway, to;
  AirwayStart from;
  int32_t fixNo = 0;
};

void Airway(benchmark::State& state) {
  const World world;
  for (auto _ : state) FindAirway(world.airway, world.from, world.to);
  if (routes.AwySegment.Empty()) state.SkipWithError("not found");
}
BENCHMARK(Airway)->Unit(benchmark::kMicrosecond);

void Point(benchmark::State& state) {
  const World world;
  for (auto _ : state) benchmark::DoNotOptimize(FindAirwayPoint(world.to).value());
}
BENCHMARK(Point)->Unit(benchmark::kMicrosecond);

void Neighbours(benchmark::State& state) {
  const World world;
  for (auto _ : state) {
    routes.AwyEntries.Clear();
    BuildAirways(world.fixNo, "");
  }
  if (routes.AwyEntries.Empty()) state.SkipWithError("not found");
}
BENCHMARK(Neighbours)->Unit(benchmark::kMicrosecond);

}  // namespace
