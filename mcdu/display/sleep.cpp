#include <cmath>

#include "mcdu/common/unit.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"
#include "mcdu/panel/state.h"
#include "platform/clock.h"
#include "platform/loop.h"

void Sleep(double seconds) {
  const float start = platform::SecondsOfDay();
  // Past midnight the difference is large and the wait ends.
  for (double passed = 0; passed < seconds; passed = std::abs(platform::SecondsOfDay() - start)) {
    platform::RunPending();
    platform::WaitEvent(seconds - passed);
  }
  if (!panel.PointerHidden && display.MainFields) display.MainFields->Window.Shape(platform::Pointer::arrow);
  platform::RunPending();
}
