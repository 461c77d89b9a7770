// Keys that come faster than the unit works them off act in the order pressed.
#include <deque>
#include <functional>
#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/links/unit_key.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/state/side.h"
#include "tests/rig.h"

namespace {

// The codes of the PC keyboard that are not their own character.
constexpr char kSlash = '\x6F', kF2 = '\x71', kF3 = '\x72', kF6 = '\x75', kF7 = '\x76';

// Stands in for the window's event queue, so that several keys are waiting before the first is
// handled. Tests fill the queue with PC key codes, panel clicks or handlers of their own, and
// WorkOff runs the platform loop until it is empty. The loop calls Handle for one event at a time,
// also from inside an event that waits. The results show whether characters and entries kept their
// order.
class Typing : public Unit, platform::EventSource {
 protected:
  // All of them wait in the window's queue before the first is handled.
  void Burst(const std::string& codes) {
    for (const char code : codes) waiting.push_back([code] { Form_KeyDown(code, 0); });
    WorkOff();
  }
  void Clicks(std::initializer_list<const char*> keys) {
    for (const char* key : keys) waiting.push_back([key] { MainWindow()->Press(key); });
    WorkOff();
  }

  std::deque<std::function<void()>> waiting;

 private:
  // The fixture is the event source only while its queue is worked off, and is withdrawn before
  // the test goes on.
  void WorkOff() {
    platform::SetEventSource(this);
    platform::Run([this] { return waiting.empty(); });
    platform::SetEventSource(nullptr);
  }
  bool Handle() override {
    if (waiting.empty()) return false;
    // The event is copied and removed before it runs. It may wait and so bring the loop back here,
    // where an event still in the queue would be run a second time.
    const auto event = waiting.front();
    waiting.pop_front();
    event();
    return true;
  }
  void Paint() override {}
  bool Wait(double) override { return !waiting.empty(); }
};

TEST_F(Typing, CharactersLandInTheirOrderAlsoOverAMessage) {
  Press("INIT");
  // The first character replaces the message; those behind it must join it and not replace it in
  // turn.
  side.ScratchText = "NOT ALLOWED";
  Burst("0045A1");
  EXPECT_EQ(Scratchpad(), "0045A1");
  Clicks({"1", "2", "B", "3"});
  EXPECT_EQ(Scratchpad(), "0045A112B3");
}

TEST_F(Typing, AnEntryIsDoneWithBeforeTheNextBegins) {
  Press("INIT");
  // F7, F3 and F6 act as R1, L3 and L6, so three entries with their keys wait at once.
  Burst(std::string("EDDF") + kSlash + "LOWW" + kF7 + "DLH94" + kF3 + "350" + kF6);
  EXPECT_EQ(Right(1) + " " + Left(3), "EDDF/LOWW DLH94") << Screen();
  EXPECT_THAT(Left(6), testing::StartsWith("FL350"));
  Press("F-PLN");
  Burst(std::string("DKB") + kF2 + "\r12");
  EXPECT_EQ(Plan() + Scratchpad(), "DKB --- LOWW 12");
}

TEST_F(Typing, AHandlerThatWaitsDoesNotLockTheKeys) {
  Press("INIT");
  // The 7 is queued behind this handler, so it can only appear if keys are handled during the
  // sleep.
  waiting.push_back([this] {
    Sleep(1);
    EXPECT_EQ(Scratchpad(), "7");
  });
  Burst("7");
}

TEST_F(Typing, ACockpitUnitsNextPollDoesNotOvertakeItsLastKey) {
  Press("INIT");
  side.ScratchText = "NOT ALLOWED";
  std::string codes = "0045";
  platform::Timer poll([&] {
    if (codes.empty()) return;
    const char code = codes.front();
    // Taken off before the waits below, so that a poll running inside this one goes on with the
    // next character.
    codes.erase(0, 1);
    platform::Hold(2);  // the next poll is due
    PressUnitKey(UnitKey::Keyboard(code));
  });
  poll.Interval(1);
  poll.Enable(true);
  Pass(0.1);
  EXPECT_EQ(Scratchpad(), "0045");
}

}  // namespace
