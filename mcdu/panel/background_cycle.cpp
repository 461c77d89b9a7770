/*
 * Runs the recurring chores of the unit from one timer, which the constructor starts. Each tick
 * first deals with logging, unit commands, the quit command and prompts, then serves the display
 * unit, the cruise speed and the panel, and ends with the predictions. The chores exchange data
 * through the shared state, while the object itself remembers the pages last logged and the
 * position of the last radio command. Radios and speed words are served only while the simulator
 * link is active.
 */
#include "mcdu/panel/background_cycle.h"

#include <cmath>
#include <numeric>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/timer_off.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/sfs/modSFS.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"

namespace {

// The first tick comes soon after construction; the handler then sets the longer interval.
constexpr int kFirstInterval = 20, kInterval = 100;  // ms
constexpr double kQuitCommand = 12345;
constexpr double kNearCruise = 2000;        // ft
constexpr double kRadioStep = 3;            // NM
constexpr float kPredictionsInterval = 60;  // s
constexpr char kSelectSystem[] = "SELECT DESIRED SYSTEM", kWaitForSystem[] = "WAIT FOR SYS RESPONSE";

void PromptForSystem() {
  std::string& text = side.ScratchText;
  // With both states at 0 the prompt appears on MENU only; on other pages the scratchpad is left
  // alone.
  if (screen.MenuState[1] == 0 && screen.MenuState[2] == 0) {
    if (side.CurrentPage == "MENU") text = kSelectSystem;
    return;
  }
  const auto& times = screen.MenuSelTime;
  // Element 0 is left out; a sum other than 0 means that a selection is still waiting.
  if (std::accumulate(times.begin() + 1, times.end(), 0.0f) != 0) {
    text = kWaitForSystem;
  } else if (text == kWaitForSystem || text == kSelectSystem) {
    // Clears the two prompts of this function and leaves other text in place.
    text.clear();
  }
}

// A cockpit unit sends its line keys as texts such as "+L12345"; they are no entries.
void DropUnitCommand() {
  if (!settings.FscAddr1.empty() && side.ScratchText.size() == 7 && side.ScratchText.starts_with("+L"))
    side.ScratchText.clear();
}

void ServeDisplayUnit() {
  if (!settings.SfsComm) return;
  // Sets the flag and returns its old value, so SfsInit runs on the first pass only.
  if (!std::exchange(cockpit.SfsOpened, true)) SfsInit();
  SfsKeys();
}

// A pilot's speed is stored negative; other programs get the plain one.
void PublishSpeeds() {
  WriteOffsetI(offset::kTransitionAltitude, std::abs(CduData.TransAltHundreds));
  WriteOffsetI(offset::kV1, std::abs(CduData.V1Entry));
  WriteOffsetI(offset::kVr, std::abs(CduData.VrEntry));
  WriteOffsetI(offset::kV2, std::abs(CduData.V2Entry));
  WriteOffsetI(offset::kVapp, std::abs(CduData.VappEntry));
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
  if (session.StartupDone) PromptForSystem();
  // Lives until the method returns and so covers both calls of RunPending; it must be created
  // before them.
  const TimerOff off(timer);
  timer.Interval(kInterval);
  ServeDisplayUnit();
  platform::RunPending();
  WithOwnPlan([this] { TakeCruisePreselection(); });
  platform::RunPending();
  ShowScratchpad();
  RefreshPanel();
  if (aircraft.LinkActive) {
    HaveRadiosTaken();
    getTVRKSettings(screen.TvrkSettings[1], screen.TvrkSettings[2], screen.TvrkSettings[3], screen.TvrkSettings[4]);
    WithOwnPlan(PublishSpeeds);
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
  // Starts at 0, so a call that delivers nothing does not end the program.
  double first = 0, second = 0, command = 0;
  qxKeyIn(first, second, command);
  if (command == kQuitCommand) ExitProgram();
}

void BackgroundCycle::TakeCruisePreselection() {
  if (std::abs(aircraft.AcAlt - SetData.CruiseAlt) >= kNearCruise || entries.CrzSpeedEntry.empty()) return;
  // As it would be stored: a Mach number, or any speed below 100, is kept as 0.
  int16_t speed = Whole<int16_t>(Val(entries.CrzSpeedEntry));
  // An entry of .78 ends as 0, while 280 stays 280.
  if (speed < 100) speed = 0;
  // Without this test the type record would be kept again at every tick near cruise altitude.
  if (speed == CduData.PreselSpeed) return;
  CduData.PreselSpeed = speed;
  KeepTypeRecord();
}

void BackgroundCycle::HaveRadiosTaken() {
  // Measured from the last command, not the last tick, so slow movement adds up until it exceeds 3
  // NM.
  if (GCDistance(trackLat, trackLon, aircraft.AcLat, aircraft.AcLon) <= kRadioStep) return;
  WriteOffsetI(offset::kTakeRadios, kAllRadios);
  trackLat = aircraft.AcLat;
  trackLon = aircraft.AcLon;
}

void BackgroundCycle::RunPredictions() {
  const float now = platform::SecondsOfDay();
  // The absolute difference also copes with midnight: from 86390 to 20 it is 86370, and a run
  // falls due at once.
  if (std::abs(predictions.LastPredictionsTime - now) > kPredictionsInterval) {
    predictions.PredictionsDue = true;
    predictions.LastPredictionsTime = now;
  }
  if (!predictions.PredictionsDue) return;
  CalcPredictions();
  // A count of 2 or 4 leaves the run due; 0 or an odd count ends the series.
  if (predictions.RerunCount != 0 && predictions.RerunCount % 2 == 0) return;  // again at the next tick
  predictions.RerunCount = 0;
  predictions.PredictionsDue = false;
}

void ShowScratchpad() {
  // The label may not exist yet, so both levels are tested before use.
  if (screen.SecondSide || !labels.MainFields || !labels.MainFields->LScratch) return;
  ScreenField& label = labels.MainFields->LScratch;
  // An unchanged text is not written again, which spares the label a redraw at each tick.
  if (label->Text() == side.ScratchText) return;
  label->Text(side.ScratchText);
  platform::RunPending();
}
