/*
 * Brings the windows up to date once per pass of the data cycle. The intervals are put in range
 * first, because the page step at the end measures age against them. In between, the power state
 * decides whether the screen is dark, and the FAIL light and the mouse pointer are set. The second
 * side's page is built by swapping that side in, so the same screen fields serve both sides in
 * turn.
 */
#include "mcdu/guidance/cycle/refresh.h"

#include <algorithm>

#include "mcdu/common/elan_port.h"
#include "mcdu/common/text/bytes.h"
#include "mcdu/common/times.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"

namespace {

constexpr double kPointerTime = 2;  // s without a movement of the mouse

// Corrects the settings themselves. With both at 0.2 s each is raised to 0.5, and as the second
// side must be slower it then gets 0.5 + 0.3 = 0.8 s.
void KeepIntervals() {
  constexpr float kShortest = 0.5f, kSecondSideLater = 0.3f;  // s
  settings.PageUpdate = std::max(settings.PageUpdate, kShortest);
  settings.RemotePageUpdate = std::max(settings.RemotePageUpdate, kShortest);
  if (settings.RemotePageUpdate <= settings.PageUpdate)
    settings.RemotePageUpdate = settings.PageUpdate + kSecondSideLater;
}

// A keyboard of the cockpit has its FAIL light where other keyboards have a lock light.
void ShowFailure() {
  // The lamp on the screen is set on each pass, the hardware only on a change. Without a keyboard
  // or port the state is not noted, so a device that turns up later still gets the light.
  const bool failed = session.NetDirFailed;
  ShowLamp(Lamp::imgfail, failed);
  if ((!settings.KeyboardLights && ElanPortInUse() == 0) || failed == session.FailLightState) return;
  if (settings.KeyboardLights) (settings.FailScrollLock ? SetScrollLock : SetNumLock)(failed);
  ElanShowFailure(failed);
  session.FailLightState = failed;
}

void RestPointer() {
  if (screen.PointerHidden || !Older(screen.LastMouseTime, kPointerTime)) return;
  HidePointer();
  screen.PointerHidden = true;
}

}  // namespace

void Refresh::Run(int32_t checkWord) {
  KeepIntervals();
  if (aircraft.LinkActive) FollowPower(checkWord);
  ShowFailure();
  RestPointer();
  if (settings.FullMode) ShowSecondWindow();
  ShowPages();
}

// Either bit of the mask means dark. A last check word of -1 forces the page to be shown once even
// if the darkness is the same. The flag is set before ShowPage, so that the page is built for the
// new state.
void Refresh::FollowPower(int32_t checkWord) {
  constexpr int32_t kNoPower = 0x0201;
  const bool dark = (checkWord & kNoPower) != 0;
  const bool changed = dark != screen.DarkScreen || guidance.LastSimCheck == -1;
  screen.DarkScreen = dark;
  guidance.LastSimCheck = checkWord;
  if (!changed) return;
  ShowPage(side.CurrentPage);
}

void Refresh::ShowPages() {
  if (Older(screen.LastDisplayTime, settings.PageUpdate)) ShowPage(side.CurrentPage);
  const bool secondSideShown = cockpit.SlowPoll || cockpit.Fsc2Connected;
  if (!secondSideShown || !Older(otherSide.LastDisplayTime, settings.RemotePageUpdate)) return;
  // Inside the swap, screen.LastDisplayTime is the second side's and goes back to otherSide with
  // it. Without the stamp a page that cannot be shown would be tried again on each pass.
  ForSecondSide([] {
    screen.LastDisplayTime = Now();  // even if its page cannot be shown now
    ShowPage(side.CurrentPage);
  });
}
