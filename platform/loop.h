// One thread runs everything: window events, timers, and the pauses inside their handlers.
#pragma once

#include <exception>
#include <functional>
#include <memory>

namespace platform {

// Calls tick at every interval while it is on. New timers are off; an interval of 0 never ticks.
// Ticks that fall due while the thread is busy merge into one, and the next interval counts from the beginning of the
// tick. A tick that pauses is entered again when its timer is still on. A timer may be destroyed in any tick.
class Timer {
 public:
  explicit Timer(std::function<void()> tick);
  ~Timer();
  Timer(const Timer&) = delete;
  Timer& operator=(const Timer&) = delete;

  void Interval(int ms);  // starts a full interval
  void Enable(bool on);   // true starts a full interval
  bool Enabled() const;

  struct State;

 private:
  std::shared_ptr<State> state;
};

// Lets pending events run once: the window events that wait, then every timer that is due, the earliest first and each
// at most once; then paints what changed. Returns at once when nothing waits. May be called in any handler.
// In the handler of a window event the further ones stay waiting until it has called WaitEvent: keys keep their order.
void RunPending();

// How many runs of events enclose the caller: a handler that runs in the pause of another one is a level deeper.
int EventDepth();

// Sleeps until an event comes, a timer falls due or the time is over, 1 ms at least; runs nothing.
// A loop that reads the clock must wait in each round: by hand, time moves only here, in Hold and in Run.
void WaitEvent(double seconds);

void Hold(int ms);  // blocks and runs nothing

// While one lives, a pause only lets time pass: RunPending does nothing, and events and timers wait. For work that no
// handler may see half done. Run is not held, or a message box could never be closed.
class EventsHeld {
 public:
  EventsHeld();
  ~EventsHeld();
  EventsHeld(const EventsHeld&) = delete;
  EventsHeld& operator=(const EventsHeld&) = delete;
};

// The program's main loop, and how a test lets time pass: runs events until the condition holds.
void Run(const std::function<bool()>& until);

// What a handler throws as a std::exception goes to trace and the loop lives on; all else passes through the loop.
void OnFailure(std::function<void(const std::exception&)> trace);

// The windows' share in the loop. The view sets it when it opens; without one there are only timers.
class EventSource {
 public:
  virtual ~EventSource() = default;
  virtual bool Handle() = 0;              // takes the next waiting event and runs its handlers; false: none waits
  virtual void Paint() = 0;               // shows what changed since the last call
  virtual bool Wait(double seconds) = 0;  // sleeps until an event waits (true), at most this long; runs nothing
};
void SetEventSource(EventSource* source);  // not owned; nullptr: none

}  // namespace platform
