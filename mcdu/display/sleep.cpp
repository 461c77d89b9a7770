/*
 * Waits for a given time while events keep running, so timers and keys may change shared state
 * before it returns.
 */
#include <cmath>

#include "mcdu/common/unit.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/screen.h"
#include "platform/clock.h"
#include "platform/loop.h"

void Sleep(double seconds) {
  const float start = platform::SecondsOfDay();
  // Past midnight the difference is large and the wait ends.
  for (double passed = 0; passed < seconds; passed = std::abs(platform::SecondsOfDay() - start)) {
    platform::RunPending();
    platform::WaitEvent(seconds - passed);
  }
  if (!screen.PointerHidden && labels.MainFields) labels.MainFields->Window.Shape(platform::Pointer::arrow);
  // With zero seconds the loop is skipped, and this is the one run of events.
  platform::RunPending();
}
