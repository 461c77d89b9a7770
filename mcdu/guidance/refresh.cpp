/*
 * Brings the lights, the mouse pointer and the pages up to date on each call of Run. The intervals
 * are corrected first, because ShowPages goes by them at the end. A change of the power redraws
 * the page at once, without waiting for its interval.
 */
#include "mcdu/guidance/refresh.h"

#include <algorithm>

#include "mcdu/common/bytes.h"
#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/state.h"
#include "mcdu/guidance/second_side.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/times.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"

namespace {

constexpr double kPointerTime = 2;  // s without a movement of the mouse

// The second side is kept slower than the first: 0.2 s for both becomes 0.5 s and 0.8 s.
void KeepIntervals() {
  constexpr float kShortest = 0.5f, kSecondSideLater = 0.3f;  // s
  lifecycle.PageUpdate = std::max(lifecycle.PageUpdate, kShortest);
  lifecycle.RemotePageUpdate = std::max(lifecycle.RemotePageUpdate, kShortest);
  if (lifecycle.RemotePageUpdate <= lifecycle.PageUpdate)
    lifecycle.RemotePageUpdate = lifecycle.PageUpdate + kSecondSideLater;
}

// A keyboard of the cockpit has its FAIL light where other keyboards have a lock light.
void ShowFailure() {
  const bool failed = lifecycle.NetDirFailed;
  ShowLamp(Lamp::imgfail, failed);
  // The lamp is set on every pass, but the lock light only when the failure comes or goes.
  if ((!lifecycle.KeyboardLights && lifecycle.ElanPort == 0) || failed == lifecycle.FailLightState) return;
  if (lifecycle.KeyboardLights) (lifecycle.FailScrollLock ? SetScrollLock : SetNumLock)(failed);
  lifecycle.FailLightState = failed;
}

void RestPointer() {
  if (panel.PointerHidden || !Older(panel.LastMouseTime, kPointerTime)) return;
  HidePointer();
  panel.PointerHidden = true;
}

}  // namespace

void Refresh::Run(int32_t checkWord) {
  KeepIntervals();
  if (guidance.LinkActive) FollowPower(checkWord);
  ShowFailure();
  RestPointer();
  if (lifecycle.FullMode) ShowSecondWindow();
  ShowPages();
}

void Refresh::FollowPower(int32_t checkWord) {
  constexpr int32_t kNoPower = 0x0201;
  const bool dark = (checkWord & kNoPower) != 0;
  // Either bit of the mask makes the screen dark. A last word of -1 means that none has been seen
  // yet, so the first one draws the page in any case.
  const bool changed = dark != guidance.DarkScreen || guidance.LastSimCheck == -1;
  guidance.DarkScreen = dark;
  guidance.LastSimCheck = checkWord;
  if (!changed) return;
  ShowPage(side.CurrentPage);
}

void Refresh::ShowPages() {
  if (Older(display.LastDisplayTime, lifecycle.PageUpdate)) ShowPage(side.CurrentPage);
  // The second side is drawn only while SlowPoll is set, and has its own clock.
  if (!guidance.SlowPoll || !Older(secondSideTime, lifecycle.RemotePageUpdate)) return;
  secondSideTime = Now();
  ForSecondSide([] { ShowPage(side.CurrentPage); });
}
