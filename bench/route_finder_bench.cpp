// The route finder's search among 60,000 airway points, without the pages that show its progress. A hundred steps are
// to take under 0.2 s.
#include <benchmark/benchmark.h>

#include <random>

#include "data/pack.h"
#include "mcdu/common/files/airway_files.h"
#include "mcdu/setup/airway_search.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/routes.h"
#include "platform/test_folder.h"

namespace {

// An airport just beside any fix, which its procedures lead over.
NavaidRec AnyAirport(AirwayFixes& fixes, std::minstd_rand& random, List<std::string>& procedureFixes) {
  const AwyFixRec fix = fixes.Fix(std::uniform_int_distribution(1, fixes.Count() - 1)(random)).value();
  procedureFixes.Clear();
  procedureFixes.Add(fix.Ident.Str());
  NavaidRec airport;
  airport.Lat = fix.Lat + 0.05;
  airport.Lon = fix.Lon + 0.05;
  return airport;
}

// Few routes are that long, so it takes several searches, and each reads the files.
void AtLeastHundredSteps(benchmark::State& state) {
  const platform::TestFolder folder;
  PackRandom(folder.Path(), 0, 60000);
  navdata.NavDir = platform::CurrentFolder() + "\\Data\\";
  AirwayFixes fixes;
  std::minstd_rand random(1);
  double allSteps = 0;
  for (auto _ : state) {
    size_t steps = 0;
    for (int search = 0; search < 100 && steps < 100; ++search) {
      const NavaidRec start = AnyAirport(fixes, random, routes.DepartureFixes);
      const NavaidRec end = AnyAirport(fixes, random, routes.ArrivalFixes);
      steps += SearchAirways(start, end, [](const std::string&, bool) {}).size();
    }
    if (steps < 100) state.SkipWithError("no routes");
    allSteps += static_cast<double>(steps);
  }
  state.counters["steps"] = {allSteps, benchmark::Counter::kAvgIterations};
}
BENCHMARK(AtLeastHundredSteps)->Unit(benchmark::kMillisecond);

}  // namespace
