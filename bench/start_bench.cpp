// Start-up with a large navigation database. The clock moves by hand, so its pauses take no time; what the cycles do
// meanwhile counts.
#include <benchmark/benchmark.h>

#include <fstream>

#include "data/pack.h"
#include "mcdu/common/files/nav_files.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/lifecycle/database.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/state/navdata.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/test_folder.h"
#include "platform/window.h"

namespace {

constexpr int kNavaids = 120000, kAirwayPoints = 100000;

void StartUnit(benchmark::State& state) {
  const platform::TestFolder folder;
  PackRandom(folder.Path(), kNavaids, kAirwayPoints);
  for (int i = 1; i <= 6; ++i) std::ofstream("part" + std::to_string(i) + ".txt") << "of a full installation";
  platform::ByHand({2026, 5, 1}, 12 * 3600);
  // The display is opened once for all rounds, before the first Form_Load.
  platform::OpenDisplay(false);
  for (auto _ : state) {
    Form_Load();
    // Shutting down what Form_Load started lets the next round begin anew, and stays out of the
    // measured time.
    state.PauseTiming();
    StopDataCycle();
    StopCycles();
    CloseMainWindow();
    state.ResumeTiming();
  }
  platform::ByClock();
}
BENCHMARK(StartUnit)->Unit(benchmark::kMillisecond);

void Indexes(benchmark::State& state) {
  const platform::TestFolder folder;
  PackRandom(folder.Path(), kNavaids, kAirwayPoints);
  navdata.NavDir = platform::CurrentFolder() + "\\Data\\";
  // Form_Load does not run here, so the folder is set by hand above and the navaids are read once,
  // outside the measured time. Each further round builds the indexes again over the same table.
  ReadNavaids();
  for (auto _ : state) BuildIndexes();
}
BENCHMARK(Indexes)->Unit(benchmark::kMillisecond);

}  // namespace
