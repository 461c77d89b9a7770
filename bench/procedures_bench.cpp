// SID and STAR with the procedure files of the world, 20 MB each, and an airport at their end. Each opens in under
// 100 ms.
#include <benchmark/benchmark.h>

#include <fstream>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/state.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/test_folder.h"

namespace {

constexpr int kFileSize = 20'000'000, kRunways = 30'000;
constexpr int kUsualEntries = 20, kMostEntries = 400;  // of an airport

std::string Section(const std::string& airport, int entries) {
  std::string text = "[" + airport + "]\r\n";
  // Numbered downwards, from PRO400 to PRO001 for the largest airport. An entry is 80 bytes long.
  for (int i = entries; i > 0; --i) {
    text += "PRO" + Format(i, "000") + " RW25L\r\n1>   ALPHA @5000A @210/ BRAVO @3000 RW25L @410 (1500) DELTA .HLD\r\n";
  }
  return text;
}

class World {
 public:
  World() {
    std::string text;
    // A section takes 8 + 20 * 80 = 1608 bytes, so 12,438 of them reach 20 MB. The numbers start
    // again after 9999, so 0000 to 2437 occur twice, while LAST occurs once, at the end.
    for (int i = 0; text.size() < kFileSize; ++i) text += Section(Format(i % 10000, "0000"), kUsualEntries);
    text += Section("LAST", kMostEntries);
    for (const char* name : {"siddata.txt", "stardata.txt", "appdata.txt"}) std::ofstream(name) << text;
    navdata.NavDir = platform::CurrentFolder() + "\\";
    navdata.Runways.Resize(kRunways);
    // The list counts from 1, so this is its last runway. With one airport as origin and
    // destination, the same World serves both benchmarks.
    navdata.Runways[kRunways].Airport = SetData.OrigIcao = SetData.DestIcao = "LAST";
    navdata.Runways[kRunways].Name = "25L";
    pages.PageBusy = true;  // there is no window to show a page in
  }

 private:
  // Built before the constructor's body runs, which writes its files by bare name and takes NavDir
  // from the current folder.
  platform::TestFolder folder;
};

void OpenSid(benchmark::State& state) {
  const World world;
  for (auto _ : state) {
    PreloadSID();
    BuildSid();
  }
  // Exactly 400 after many rounds: a preload that added to the old list would fail here.
  if (routes.ProcListAll.Last() != kMostEntries) state.SkipWithError("the SIDs were not found");
}
BENCHMARK(OpenSid)->Unit(benchmark::kMillisecond);

void OpenStar(benchmark::State& state) {
  const World world;
  for (auto _ : state) {
    preloadSTAR();
    PreloadAPP();
    BuildStar();
  }
  if (routes.ApprListAll.Last() != kMostEntries) state.SkipWithError("the approaches were not found");
}
BENCHMARK(OpenStar)->Unit(benchmark::kMillisecond);

}  // namespace
