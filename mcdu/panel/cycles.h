// The periodic work of the panel beside the data cycle. All of it runs on the one thread.
#pragma once

#include "platform/loop.h"

// Starts the background cycle, the clock, the thrust cycle and the second window's timer.
void StartCycles();
void StopCycles();

void Thrust_Timer();  // works the climb N1 limit out at once, after an entry

// Keeps a timer off while its tick pauses, so that the tick is not entered again. Whatever fails in it, the next comes.
class TimerOff {
 public:
  explicit TimerOff(platform::Timer& timer) : timer(timer) { timer.Enable(false); }
  ~TimerOff();  // leaves it alone once the program ends, when the timer may be gone
  TimerOff(const TimerOff&) = delete;
  TimerOff& operator=(const TimerOff&) = delete;

 private:
  platform::Timer& timer;
};

// Writes the switches of the SIM I/O page for the simulator's interface program. false: it failed, which is traced.
bool SimIoExec();
