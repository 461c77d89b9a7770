#include "mcdu/panel/background_cycle.h"

#include <cmath>
#include <numeric>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/side.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/predictions/state.h"
#include "platform/clock.h"

namespace {

constexpr int kFirstInterval = 20, kInterval = 100;  // ms
constexpr double kQuitCommand = 12345;
constexpr double kNearCruise = 2000;        // ft
constexpr double kPublishedStep = 3;        // NM
constexpr float kPredictionsInterval = 60;  // s
constexpr char kSelectSystem[] = "SELECT DESIRED SYSTEM", kWaitForSystem[] = "WAIT FOR SYS RESPONSE";

void PromptForSystem() {
  std::string& text = side.ScratchText;
  if (keys.MenuState[1] == 0 && keys.MenuState[2] == 0) {
    if (side.CurrentPage == "MENU") text = kSelectSystem;
    return;
  }
  const auto& times = keys.MenuSelTime;
  if (std::accumulate(times.begin() + 1, times.end(), 0.0f) != 0) {
    text = kWaitForSystem;
  } else if (text == kWaitForSystem || text == kSelectSystem) {
    text.clear();
  }
}

// A cockpit unit sends its line keys as texts such as "+L12345"; they are no entries.
void DropUnitCommand() {
  if (!lifecycle.FscAddr1.empty() && side.ScratchText.size() == 7 && side.ScratchText.starts_with("+L"))
    side.ScratchText.clear();
}

// A pilot's speed is stored negative; other programs get the plain one.
void PublishSpeeds() {
  WriteOffsetI(0x550E, std::abs(CduData.TransAltHundreds));
  WriteOffsetI(0x5510, std::abs(CduData.V1Entry));
  WriteOffsetI(0x5512, std::abs(CduData.VrEntry));
  WriteOffsetI(0x5514, std::abs(CduData.V2Entry));
  WriteOffsetI(0x5516, std::abs(CduData.VappEntry));
}

}  // namespace

BackgroundCycle::BackgroundCycle() {
  timer.Interval(kFirstInterval);
  timer.Enable(true);
}

void BackgroundCycle::ThreadTimer_Timer() {
  TracePages();
  DropUnitCommand();
  ObeyQuitCommand();
  if (lifecycle.StartupDone) PromptForSystem();
  const TimerOff off(timer);
  timer.Interval(kInterval);
  platform::RunPending();
  TakeCruisePreselection();
  platform::RunPending();
  ShowScratchpad();
  RefreshPanel();
  if (guidance.LinkActive) {
    PublishPosition();
    getTVRKSettings(panel.TvrkSettings[1], panel.TvrkSettings[2], panel.TvrkSettings[3], panel.TvrkSettings[4]);
    PublishSpeeds();
  }
  RunPredictions();
}

void BackgroundCycle::TracePages() {
  if (side.CurrentPage != loggedPage) {
    loggedPage = side.CurrentPage;
    WriteLog("LPage: " + loggedPage);
  }
  if (otherSide.CurrentPage != loggedRemotePage) {
    loggedRemotePage = otherSide.CurrentPage;
    WriteLog("RPage: " + loggedRemotePage);
  }
}

void BackgroundCycle::ObeyQuitCommand() {
  double first = 0, second = 0, command = 0;
  qxKeyIn(first, second, command);
  if (command == kQuitCommand) ExitProgram();
}

void BackgroundCycle::TakeCruisePreselection() {
  if (std::abs(guidance.AcAlt - SetData.CruiseAlt) >= kNearCruise || keys.CrzSpeedEntry.empty()) return;
  // As it would be stored: a Mach number, or any speed below 100, is kept as 0.
  int16_t speed = Whole<int16_t>(Val(keys.CrzSpeedEntry));
  if (speed < 100) speed = 0;
  if (speed == CduData.PreselSpeed) return;
  CduData.PreselSpeed = speed;
  SaveType();
  LoadType();
}

void BackgroundCycle::PublishPosition() {
  if (GCDistance(trackLat, trackLon, guidance.AcLat, guidance.AcLon) <= kPublishedStep) return;
  WriteOffsetI(0x0388, 1023);
  trackLat = guidance.AcLat;
  trackLon = guidance.AcLon;
}

void BackgroundCycle::RunPredictions() {
  const float now = platform::SecondsOfDay();
  if (std::abs(panel.LastPredictionsTime - now) > kPredictionsInterval) {
    guidance.PredictionsDue = true;
    panel.LastPredictionsTime = now;
  }
  if (!guidance.PredictionsDue) return;
  CalcPredictions();
  if (predictions.RerunCount != 0 && predictions.RerunCount % 2 == 0) return;  // again at the next tick
  predictions.RerunCount = 0;
  guidance.PredictionsDue = false;
}

void ShowScratchpad() {
  if (guidance.SecondSide || !display.MainFields || !display.MainFields->LScratch) return;
  ScreenField& label = display.MainFields->LScratch;
  if (label->Text() == side.ScratchText) return;
  label->Text(side.ScratchText);
  platform::RunPending();
}
