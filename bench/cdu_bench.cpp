// What one poll costs when every group is asked for, without its two pauses: by hand they take no time.
#include <benchmark/benchmark.h>

#include "cdu/state.h"
#include "platform/clock.h"
#include "platform/simlink.h"
#include "simulator/offset_server.h"

extern "C" int32_t fsInitialize(const double* open);
extern "C" int32_t fsReadData(double*, double*, double*, double*, double*, double*, double*, double*, double*, double*,
                              double*, double*, double*);

namespace {

void PollOfAllGroups(benchmark::State& run) {
  platform::ByHand({2024, 5, 31}, 0);
  simulator::OffsetServer server;
  platform::Answer(
      [&](const std::string& client, char* data, size_t size) { return server.Carry(client, data, size); });
  const double open = 1;
  fsInitialize(&open);
  double o[13];
  for (auto _ : run) {
    cdu::state.RequestFlags.fill(1);
    cdu::state.ReadMask = 0xFFFF & ~cdu::kShortPoll;
    if (fsReadData(o, o + 1, o + 2, o + 3, o + 4, o + 5, o + 6, o + 7, o + 8, o + 9, o + 10, o + 11, o + 12) != 0) {
      run.SkipWithError("no answer");
    }
  }
  platform::Answer(nullptr);
}
BENCHMARK(PollOfAllGroups);

}  // namespace
