/*
 * Keeps all periodic work in one object, so that it starts and ends together, and connects the
 * cockpit units' keys for the same span.
 */
#include "mcdu/panel/cycles.h"

#include <memory>

#include "mcdu/display/frmMax.h"
#include "mcdu/guidance/cycle/thrust_cycle.h"
#include "mcdu/panel/background_cycle.h"
#include "mcdu/panel/clock_cycle.h"
#include "mcdu/panel/unit_keys.h"

namespace {

struct Cycles {
  BackgroundCycle background;
  ClockCycle clock;
  ThrustCycle thrust;
  SecondWindowTimer secondWindow;
};
std::unique_ptr<Cycles> cycles;

}  // namespace

void StartCycles() {
  OnUnitKey(ObeyUnitKey);
  cycles = std::make_unique<Cycles>();
}

void StopCycles() {
  cycles.reset();
  OnUnitKey(nullptr);
}
