#include "platform/loop.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <utility>
#include <vector>

#include "platform/clock.h"

namespace platform {

struct Timer::State {
  std::function<void()> tick;
  int64_t interval = 0;  // nanoseconds
  int64_t due = 0;
  bool on = false;

  bool Runs() const { return on && interval > 0; }
  void Start() { due = Ticks() + interval; }
};

namespace {

constexpr int64_t kMillisecond = 1'000'000;  // nanoseconds
constexpr double kLongestWait = 3600;        // seconds
constexpr double kMainLoopWait = 0.01;       // seconds; how late the condition of Run is seen at most

EventSource* source = nullptr;
int holds = 0;          // living EventsHeld
int depth = 0;          // RunEvents under way
bool handling = false;  // the handler of a window event is at work, and has not waited yet
std::function<void(const std::exception&)> onFailure;

using Timers = std::vector<std::shared_ptr<Timer::State>>;

Timers& AllTimers() {
  static Timers timers;
  return timers;
}

// Runs handlers. What they throw reaches the trace and goes no further, so that one bad step does not end the program.
template <typename Handlers>
bool Guarded(Handlers handlers) {
  if (!onFailure) return handlers();
  try {
    return handlers();
  } catch (const std::exception& failure) {
    onFailure(failure);
    return true;
  }
}

void RunDueTimers() {
  Timers due;
  for (const auto& timer : AllTimers()) {
    if (timer->Runs() && timer->due <= Ticks()) due.push_back(timer);
  }
  std::stable_sort(due.begin(), due.end(), [](const auto& a, const auto& b) { return a->due < b->due; });
  for (const auto& timer : due) {
    // A pause in an earlier tick may have run, stopped or destroyed this one.
    if (!timer->Runs() || timer->due > Ticks()) continue;
    timer->Start();
    Guarded([&] {
      timer->tick();
      return true;
    });
  }
}

// Keys and clicks act in the order made, so the next one waits until the handler of the last has ended or waits itself.
// false: none was handled.
bool HandleWindowEvent() {
  if (!source || handling) return false;
  struct Handling {
    Handling() { handling = true; }
    ~Handling() { handling = false; }
  } const atWork;
  return Guarded([] { return source->Handle(); });
}

void RunEvents() {
  struct Level {
    Level() { ++depth; }
    ~Level() { --depth; }
  } const level;
  while (HandleWindowEvent()) {
  }
  RunDueTimers();
  if (source) source->Paint();
}

}  // namespace

Timer::Timer(std::function<void()> tick) : state(std::make_shared<State>()) {
  state->tick = std::move(tick);
  AllTimers().push_back(state);
}

Timer::~Timer() {
  state->on = false;
  std::erase(AllTimers(), state);
}

void Timer::Interval(int ms) {
  state->interval = ms * kMillisecond;
  state->Start();
}

void Timer::Enable(bool on) {
  state->on = on;
  state->Start();
}

bool Timer::Enabled() const {
  return state->on;
}

void RunPending() {
  if (holds == 0) RunEvents();
}

int EventDepth() {
  return depth;
}

void WaitEvent(double seconds) {
  const int64_t now = Ticks();
  int64_t wait = kMillisecond;
  if (seconds > 0.001) wait = static_cast<int64_t>(std::min(seconds, kLongestWait) * 1000 * kMillisecond);
  if (holds > 0) return Pass(wait);  // what waits would end every wait at once
  handling = false;
  for (const auto& timer : AllTimers()) {
    if (!timer->Runs()) continue;
    // The clock moves on even past a timer that nobody runs, or a loop that only waits would never end.
    wait = std::min(wait, timer->due > now ? timer->due - now : kMillisecond);
  }
  if (!source) {
    Pass(wait);
  } else if (IsByHand()) {
    Pass(source->Wait(0) ? std::min(wait, kMillisecond) : wait);
  } else {
    source->Wait(static_cast<double>(wait) / 1e9);
  }
}

void Hold(int ms) {
  Pass(std::max(ms, 0) * kMillisecond);
}

EventsHeld::EventsHeld() {
  ++holds;
}

EventsHeld::~EventsHeld() {
  --holds;
}

void Run(const std::function<bool()>& until) {
  while (!until()) {
    WaitEvent(kMainLoopWait);
    handling = false;  // also while events are held
    RunEvents();
  }
}

void OnFailure(std::function<void(const std::exception&)> trace) {
  onFailure = std::move(trace);
}

void SetEventSource(EventSource* events) {
  source = events;
}

}  // namespace platform
