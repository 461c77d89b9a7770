// How long a key press takes until the screen shows it: 5 ms with the labels, 20 ms with OpenGL in software. Arguments
// are the width of the window in pixels; 373 is the usual one.
#include <benchmark/benchmark.h>

#include "mcdu/links/modOpenGL.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "tests/sample_pages.h"

namespace {

enum Screen { labels, openGL };

// The panel with a page on it.
struct Panel {
  Panel(Screen screen, int64_t width) {
    settings.UseOpenGL = false;
    main.window.InnerWidth(static_cast<double>(width) * platform::TwipsPerPixel);
    main.window.InnerHeight(1.5 * main.window.InnerWidth());
    settings.FontBold = true;
    SetData.Brightness = 1;
    kLegsPage.Show();
    if (screen == openGL) PlaceGL(0);
  }

  frmCDU main;
};

// As ShowPage does it: the page is drawn, and then all outputs are brought up to date once more.
void PageKey(benchmark::State& state, Screen screen) {
  Panel panel(screen, state.range(0));
  int press = 0;
  for (auto _ : state) {
    const SamplePage& page = ++press % 2 ? kPerfPage : kLegsPage;
    side.CurrentPage = page.name;
    Display(page.markup);
    ShowScreen();
    benchmark::DoNotOptimize(panel.main.window.Draw());
  }
}
BENCHMARK_CAPTURE(PageKey, Labels, labels)->Arg(373)->Arg(1200)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PageKey, OpenGL, openGL)->Arg(373)->Arg(1200)->Unit(benchmark::kMillisecond);

// From the mouse button to the letter in the scratchpad.
void LetterKey(benchmark::State& state, Screen screen) {
  Panel panel(screen, state.range(0));
  bool typed = false;
  for (auto _ : state) {
    panel.main.Press(typed ? "CLR" : "A");
    typed = !typed;
    benchmark::DoNotOptimize(panel.main.window.Draw());
  }
}
BENCHMARK_CAPTURE(LetterKey, Labels, labels)->Arg(373)->Arg(1200)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LetterKey, OpenGL, openGL)->Arg(373)->Arg(1200)->Unit(benchmark::kMillisecond);

// Every step of a window that the user pulls larger draws the panel anew.
void Resize(benchmark::State& state, Screen screen) {
  Panel panel(screen, state.range(0));
  platform::Window& window = panel.main.window;
  const double width = window.InnerWidth();
  int step = 0;
  for (auto _ : state) {
    window.InnerWidth(width + ++step % 2 * platform::TwipsPerPixel);
    benchmark::DoNotOptimize(window.Draw());
  }
}
BENCHMARK_CAPTURE(Resize, Labels, labels)->Arg(373)->Arg(1200)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Resize, OpenGL, openGL)->Arg(373)->Arg(1200)->Unit(benchmark::kMillisecond);

}  // namespace
