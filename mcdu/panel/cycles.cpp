#include "mcdu/panel/cycles.h"

#include <memory>

#include "mcdu/display/frmMax.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/background_cycle.h"
#include "mcdu/panel/clock_cycle.h"
#include "mcdu/panel/thrust_cycle.h"

namespace {

struct Cycles {
  BackgroundCycle background;
  ClockCycle clock;
  ThrustCycle thrust;
  SecondWindowTimer secondWindow;
};
std::unique_ptr<Cycles> cycles;

}  // namespace

TimerOff::~TimerOff() {
  if (!lifecycle.HaltCycles) timer.Enable(true);
}

void StartCycles() {
  cycles = std::make_unique<Cycles>();
}

void StopCycles() {
  cycles.reset();
}
