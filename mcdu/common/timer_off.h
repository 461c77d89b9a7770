// For the cycles, whose ticks let events run.
#pragma once

#include "mcdu/state/session.h"
#include "platform/loop.h"

// Keeps a timer off while its tick pauses, so that the tick is not entered again. Whatever fails in it, the next comes.
class TimerOff {
 public:
  explicit TimerOff(platform::Timer& timer) : timer(timer) { timer.Enable(false); }
  ~TimerOff() {
    if (!session.HaltCycles) timer.Enable(true);  // once the program ends, the timer may be gone
  }
  TimerOff(const TimerOff&) = delete;
  TimerOff& operator=(const TimerOff&) = delete;

 private:
  platform::Timer& timer;
};
