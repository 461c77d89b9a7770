#include "mcdu/display/frmMax.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "mcdu/common/timer_off.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/links/ehid/ehid_link.h"
#include "mcdu/links/fsc/fsc_link.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"

namespace {

constexpr int kFirstInterval = 10, kInterval = 30;  // ms
constexpr float kUpdateInterval = 10;               // s
constexpr float kStartPhase = 30;                   // s in which the MENU page offers no system entries

float Age(float time) {
  return std::abs(platform::SecondsOfDay() - time);
}

void FollowMenuSelection() {
  const auto& state = screen.MenuState;
  ShowLamp(Lamp::imgMCDUMENU, std::find(state.begin() + 1, state.end(), 2) != state.end());
  // With a password only the MENU key unlocks the entries.
  if (!settings.MenuLocked && Age(session.LoadTime) > kStartPhase && side.CurrentPage != "MENU")
    screen.MenuUnlocked = true;
  constexpr std::array<float, 5> kAnswerTime{0, 3, 7, 5, 6};  // s, by system
  for (size_t system = 1; system < kAnswerTime.size(); ++system)
    if (Age(screen.MenuSelTime[system]) > kAnswerTime[system]) screen.MenuSelTime[system] = 0;
}

void KeepDefaults() {
  if (screen.FullAdjustMode.empty()) screen.FullAdjustMode = "TEXT";
  if (CduData.AccAlt1Eng == 0) CduData.AccAlt1Eng = 1500;
}

void PollCockpitUnits() {
  if (!settings.FscAddr1.empty()) FscPoll1();
  if (!settings.FscAddr2.empty()) FscPoll2();
  if (settings.EhidOn) EhidPoll();
}

}  // namespace

SecondWindowTimer::SecondWindowTimer() {
  timer.Interval(kFirstInterval);
  timer.Enable(true);
}

void SecondWindowTimer::Timer1_Timer() {
  CheckForUpdate();
  RegisterLocation();
  watch.TuneIls();
  watch.FollowMissedApproachShown();
  FollowMenuSelection();
  WithOwnPlan([this] {
    watch.AskForDestinationData();
    watch.PublishDestinationElevation();
  });
  KeepDefaults();
  if (predictions.CalcIng) return;  // the run works on the plan and lets events run

  watch.PublishFlapDetent();
  watch.TakeZeroFuelWeight();
  watch.WatchThrustLever();
  const TimerOff off(timer);
  timer.Interval(kInterval);
  if (session.LoadComplete) PollCockpitUnits();
  WithOwnPlan([this] { watch.PublishMinimums(); });
  KeepWindow();
  platform::RunPending();
}

void SecondWindowTimer::CheckForUpdate() {
  if (lastUpdateCheck == 0) lastUpdateCheck = platform::SecondsOfDay();
  if (Age(lastUpdateCheck) <= kUpdateInterval) return;
  chkUpdate();
  lastUpdateCheck = platform::SecondsOfDay();
}

// Programs that start after this one take the keyboard: for the first minutes the window takes it back.
void SecondWindowTimer::KeepWindow() {
  constexpr int kMostFocusChanges = 10;
  constexpr float kFocusInterval = 15;  // s
  frmMax* const second = SecondWindow();
  if (!second || !second->window.Visible()) return;
  second->CopyScratchpad();
  if (FocusCount >= kMostFocusChanges || Age(LastFocusTime) <= kFocusInterval) return;
  ++FocusCount;
  second->window.Focus();
  LastFocusTime = platform::SecondsOfDay();
}
