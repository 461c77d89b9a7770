// Lookups among as many navaids as a world-wide database holds, and edits of a long plan.
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "tests/example_database.h"

namespace {

constexpr int kNavaids = 120000;
constexpr int kLegs = 200;

// Five letters; about as many repeat as in the world.
std::string Ident(int number) {
  std::string ident;
  for (number = number % 100000 * 97; ident.size() < 5; number /= 26) ident += static_cast<char>('A' + number % 26);
  return ident;
}

void LoadWorld() {
  example::Load();
  for (int i = 0; i < kNavaids; ++i) {
    navdata.Navaids.Add(example::Navaid("FIX", Ident(i).c_str(), i % 170 - 85, i % 359 - 179.0));
  }
  // Stations have three letters, and many fixes begin with those of one, as a runway begins with its airport's.
  for (int i = 0; i < 10000; ++i) {
    navdata.Navaids.Add(example::Navaid("VOR", Ident(i * 7).substr(0, 3).c_str(), i % 170 - 85, i % 359 - 179.0));
  }
  example::IndexNavaids();
  for (int i = 0; i < 40000; ++i) example::AddRunway("EXXA", "18 /36 ", 49.9, 7.9, 180);
}

void FindIdent(benchmark::State& state) {
  LoadWorld();
  int i = 0;
  for (auto _ : state) {
    FindNavs(Ident(i += 7919), 0, "", 0);
    benchmark::DoNotOptimize(plan.FoundNavs.Last());
  }
}
BENCHMARK(FindIdent)->Unit(benchmark::kMicrosecond);

void InsertAndRemoveLeg(benchmark::State& state) {
  example::Load();
  InsertLegs(1, kLegs);
  for (auto _ : state) {
    InsertLegs(kLegs / 2, 1);
    RemoveLeg(kLegs / 2);
  }
}
BENCHMARK(InsertAndRemoveLeg)->Unit(benchmark::kMicrosecond);

}  // namespace
