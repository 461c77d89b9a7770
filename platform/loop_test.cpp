#include "platform/loop.h"

#include <gmock/gmock.h>

#include <cmath>
#include <stdexcept>
#include <string>
#include <vector>

#include "platform/clock.h"

namespace platform {
namespace {

using testing::ElementsAre;

class Loop : public testing::Test {
 protected:
  Loop() { ByHand({2024, 5, 31}, 36000); }
  ~Loop() override {
    OnFailure({});
    SetEventSource(nullptr);
    ByClock();
  }

  static double Now() { return SecondsOfDay() - 36000; }

  // How the unit pauses in a handler: events go on meanwhile.
  static void Pause(double seconds) {
    const float start = SecondsOfDay();
    while (std::abs(SecondsOfDay() - start) < seconds) {
      RunPending();
      WaitEvent(0.01);
    }
  }
  static void RunFor(double seconds) {
    const int64_t end = Ticks() + static_cast<int64_t>(seconds * 1e9);
    platform::Run([end] { return Ticks() >= end; });
  }
};

// Three timers whose ticks pause, each longer than the others' intervals, so that they run inside each other.
std::string NestedMinute() {
  std::string log;
  int depth = 0;
  const auto enter = [&](char name, double pause) {
    log += name + std::to_string(++depth) + ' ';
    const float start = SecondsOfDay();
    // Deep nests end by themselves, as the unit's do: a tick that finds itself too deep does not pause.
    while (depth < 6 && std::abs(SecondsOfDay() - start) < pause) {
      RunPending();
      WaitEvent(0.01);
    }
    depth--;
  };
  Timer a([&] { enter('a', 0.25); }), b([&] { enter('b', 0.4); }), c([&] { enter('c', 1); });
  a.Interval(100);
  b.Interval(300);
  c.Interval(1000);
  for (Timer* timer : {&a, &b, &c}) timer->Enable(true);
  const int64_t end = Ticks() + 60'000'000'000;
  Run([end] { return Ticks() >= end; });
  return log;
}

TEST_F(Loop, PausesInsideEachOtherGiveTheSameTicksInEveryRun) {
  const std::string first = NestedMinute();
  ByHand({2024, 5, 31}, 36000);
  EXPECT_EQ(NestedMinute(), first);
  EXPECT_EQ(first.substr(0, 12), "a1 a2 a3 b4 ");
  for (const char* deepest : {"a6", "b", "c"}) EXPECT_NE(first.find(deepest), std::string::npos);
}

TEST_F(Loop, ATimerThatSwitchesItselfOffIsNeverEnteredTwice) {
  int inside = 0, deepest = 0, ticks = 0;
  Timer timer([&] {
    timer.Enable(false);
    deepest = std::max(deepest, ++inside);
    Pause(0.5);
    inside--;
    ticks++;
    timer.Enable(true);
  });
  timer.Interval(100);
  timer.Enable(true);
  RunFor(6.05);
  EXPECT_EQ(deepest, 1);
  EXPECT_EQ(ticks, 10);  // every 0.6 s: the interval starts anew after the pause
}

TEST_F(Loop, AnIntervalSetInATickStartsAnew) {
  std::vector<double> at;
  Timer timer([&] {
    at.push_back(Now());
    Hold(500);
    timer.Interval(1000);
  });
  timer.Interval(250);
  timer.Enable(true);
  RunFor(4);
  EXPECT_THAT(at, ElementsAre(0.25, 1.75, 3.25));
}

TEST_F(Loop, TicksThatFallDueWhileTheThreadIsBusyMergeAndRunInOrder) {
  std::string log;
  Timer late([&] { log += 'l'; }), early([&] { log += 'e'; }), never([&] { log += 'n'; });
  late.Interval(200);
  early.Interval(100);
  for (Timer* timer : {&late, &early, &never}) timer->Enable(true);
  Hold(1000);
  RunPending();
  RunPending();
  EXPECT_EQ(log, "el");
}

TEST_F(Loop, ATimerMayBeDestroyedInATick) {
  int ticks = 0;
  auto victim = std::make_unique<Timer>([&] { ticks++; });
  std::unique_ptr<Timer> self = std::make_unique<Timer>([&] {
    victim.reset();
    self.reset();
    ticks++;
  });
  victim->Interval(20);
  self->Interval(10);
  victim->Enable(true);
  self->Enable(true);
  Hold(100);
  RunPending();
  RunFor(1);
  EXPECT_EQ(ticks, 1);
}

TEST_F(Loop, AFailingTickIsTracedAndTheLoopLivesOn) {
  struct Ended {};
  std::vector<std::string> trace;
  int ticks = 0;
  OnFailure([&](const std::exception& failure) { trace.push_back(failure.what()); });
  Timer timer([&] {
    if (++ticks == 3) throw Ended();
    throw std::runtime_error("bad");
  });
  timer.Interval(10);
  timer.Enable(true);
  EXPECT_THROW(RunFor(1), Ended);
  EXPECT_THAT(trace, ElementsAre("bad", "bad"));
}

TEST_F(Loop, WindowEventsComeFirstAndPaintingLast) {
  struct Events : EventSource {
    std::string log;
    int waiting = 2;
    bool Handle() override {
      if (waiting == 0) return false;
      log += std::to_string(waiting--);
      return true;
    }
    void Paint() override { log += 'p'; }
    bool Wait(double) override { return waiting > 0; }
  } events;
  SetEventSource(&events);
  Timer timer([&] { events.log += 't'; });
  timer.Interval(5);
  timer.Enable(true);
  WaitEvent(1);
  EXPECT_NEAR(Now(), 0, 0.004);  // an event waits already
  Hold(10);
  RunPending();
  EXPECT_EQ(events.log, "21tp");
}

TEST_F(Loop, TimeByHandMovesInWaitsOnlyAndPassesMidnight) {
  ByHand({2024, 2, 29}, 86399.5);
  EXPECT_EQ(TimeText(), "23:59:59");
  Hold(1000);
  EXPECT_EQ(DateText(), "2024-03-01");
  EXPECT_FLOAT_EQ(SecondsOfDay(), 0.5);
}

TEST_F(Loop, TheComputersClockWakesTheLoopForADueTimer) {
  ByClock();
  const int64_t start = Ticks();
  bool ticked = false;
  Timer timer([&] { ticked = true; });
  timer.Interval(30);
  timer.Enable(true);
  WaitEvent(20);
  RunPending();
  EXPECT_TRUE(ticked);
  EXPECT_GE(Ticks() - start, 30'000'000);
}

TEST_F(Loop, WhileEventsAreHeldAPauseOnlyLetsTimePass) {
  int ticks = 0;
  Timer timer([&] { ++ticks; });
  timer.Interval(10);
  timer.Enable(true);
  {
    const EventsHeld outer;
    { const EventsHeld inner; }
    Pause(1);
    EXPECT_EQ(ticks, 0);
  }
  RunPending();
  EXPECT_EQ(ticks, 1);
}

}  // namespace
}  // namespace platform
