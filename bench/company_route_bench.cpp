// A company route of 40 words, from the entry to the finished plan, in a database as large as the world's. It is to
// load in under 0.1 s.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "data/pack.h"
#include "mcdu/common/files/airway_files.h"
#include "mcdu/flightplan/airway_point.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/routes/airway_graph.h"
#include "mcdu/setup/modRoute.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "platform/clock.h"
#include "platform/test_folder.h"
#include "platform/window.h"

namespace {

constexpr int kNavaids = 160000, kAirwayPoints = 60000;
constexpr int kAirways = 19;  // with their fixes and a "DCT", 40 words

// Up the lattice like a stair, east and north in turn.
std::string RouteWords() {
  AirwayFiles files;
  int32_t fixNo = files.points.At(1).value().Fix;
  AwyFixRec here = files.fixes.Fix(fixNo).value();
  // Two words here and two from each of the 19 rounds make 2 + 19 * 2 = 40.
  std::string words = "DCT " + here.Ident.Str();
  for (int i = 0; i < kAirways; ++i) {
    routes.AwyEntries.Clear();
    BuildAirways(files, fixNo, "");
    for (const AwyEntryRec& node : routes.AwyEntries) {
      // Even rounds measure the step in longitude, odd ones in latitude, and the first neighbour
      // 0.3 to 2 degrees ahead is taken. A round that finds none adds no words.
      const double ahead = i % 2 == 0 ? node.Lon - here.Lon : node.Lat - here.Lat;  // deg
      if (ahead < 0.3 || ahead > 2) continue;
      words += " " + node.AirwayName.Str() + " " + node.Ident.Str();
      // The next BuildAirways needs a fix number, which is looked up here from the entry's ident
      // and position.
      fixNo = FindAirwayPoint(files.fixes, node.Ident.Trim(), node.Lat, node.Lon).value().FixNo;
      break;
    }
    here = files.fixes.Fix(fixNo).value();
  }
  return words;
}

void FortyWords(benchmark::State& state) {
  const platform::TestFolder folder;
  PackRandom(folder.Path(), kNavaids, kAirwayPoints);
  for (int i = 1; i <= 6; ++i) std::ofstream("part" + std::to_string(i) + ".txt") << "of a full installation";
  platform::ByHand({2026, 5, 1}, 12 * 3600);
  platform::OpenDisplay(false);
  // Has to run before the airports are looked up and RouteWords opens the airway files, as nothing
  // else here loads the database.
  Form_Load();
  const auto airport = [](int i) { return navdata.Navaids[navdata.AirportIndex[i]].Ident.Str(); };
  const int last = navdata.AirportIndex.Last();
  std::filesystem::create_directory("routes");
  // The temporary stream closes at the end of this statement, so the file is complete before the
  // first round reads it.
  std::ofstream("routes/CoRoute.txt") << "LONG " << airport(1) << " " << airport(last) << "\r\n>" << RouteWords();

  for (auto _ : state) {
    side.ScratchText = "LONG";
    CheckCoRouteFile();
  }
  // A loaded route leaves the scratchpad empty and more than 19 legs in the plan. The check sees
  // the state after the last round.
  if (!side.ScratchText.empty() || plan.FlightLegs.Last() <= kAirways) state.SkipWithError("not loaded");
  state.counters["legs"] = plan.FlightLegs.Last();
  StopDataCycle();
  StopCycles();
  CloseMainWindow();
  platform::ByClock();
}
BENCHMARK(FortyWords)->Unit(benchmark::kMillisecond);

}  // namespace
