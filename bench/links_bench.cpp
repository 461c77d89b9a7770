// What the network units and the display unit add to a page key when all are attached and answer: under 2 ms, the
// difference of the two figures. The clock moves by hand, so the 0.08 s that an FSC unit needs between two records are
// not counted; nor is the drawing of the program's own screen.
#include <benchmark/benchmark.h>

#include "dravlink/test_server.h"
#include "mcdu/links/ehid/ehid_link.h"
#include "mcdu/links/ehid/state.h"
#include "mcdu/links/fsc/fsc_link.h"
#include "mcdu/links/sfs/modSFS.h"
#include "platform/clock.h"
#include "platform/test_folder.h"
#include "tests/cockpit/ehid_server.h"
#include "tests/cockpit/fsc_unit.h"
#include "tests/sample_pages.h"
#include "tests/test_screen.h"

namespace {

// The links connect once a run.
struct Cockpit {
  Cockpit() {
    platform::ByHand({2026, 5, 1}, 3600);
    links.dcOpenGL = nullptr;
    window.UseOpenGL();
    settings.EhidHost = ehid.peer.Address();
    settings.FscAddr1 = one.peer.Address();
    settings.FscAddr2 = two.peer.Address();
    display.Listen();
    SfsInit();
    EhidPoll();
    FscPoll1();
    FscPoll2();
    complete = display.Accept() && ::ehid.EhidConnected && cockpit.Fsc1Connected && cockpit.Fsc2Connected;
  }
  ~Cockpit() { SfsClose(); }

  void Attach(bool on) {
    settings.SfsComm = settings.EhidOn = ::ehid.EhidConnected = cockpit.Fsc1Connected = cockpit.Fsc2Connected = on;
  }

  bool EachGotAScreen() {
    bool displayed = false;
    while (display.Next(0)) displayed = true;
    const bool ehidFed = !ehid.Records().empty(), fscFed = !one.Records().empty();
    return displayed && ehidFed && fscFed;
  }

  platform::TestFolder folder;
  TestScreen window;
  EhidServer ehid;
  FscPeer one{1}, two{2};
  dravlink::TestServer display;
  bool complete = false;
};

void PageKey(benchmark::State& state, bool attached) {
  static Cockpit units;
  if (!units.complete) return state.SkipWithError("a unit did not connect");
  units.Attach(attached);
  static int press = 0;
  for (auto _ : state) {
    const SamplePage& page = ++press % 2 ? kPerfPage : kLegsPage;
    side.CurrentPage = page.name;
    Display(page.markup);
    state.PauseTiming();
    if (attached && !units.EachGotAScreen()) return state.SkipWithError("a unit got no screen");
    state.ResumeTiming();
  }
}
BENCHMARK_CAPTURE(PageKey, Alone, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PageKey, WithUnits, true)->Unit(benchmark::kMillisecond);

}  // namespace
