#include "mcdu/display/frmMax.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/flight_values.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/state.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/state.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/predictions/state.h"
#include "mcdu/routes/state.h"
#include "platform/clock.h"

namespace {

constexpr int kFirstInterval = 10, kInterval = 30;  // ms
constexpr float kUpdateInterval = 10;               // s
constexpr float kStartPhase = 30;                   // s in which the MENU page offers no system entries
constexpr double kIlsTuningHeight = 1500;           // ft
constexpr double kDestinationDataDist = 180;        // NM
constexpr char kDestinationPrompt[] = "&amENTER DESTINATION DATA";
constexpr int16_t kGoAroundPage = 6, kTogaDetent = 6;

float Age(float time) {
  return std::abs(platform::SecondsOfDay() - time);
}

void FollowMenuSelection() {
  const auto& state = keys.MenuState;
  ShowLamp(Lamp::imgMCDUMENU, std::find(state.begin() + 1, state.end(), 2) != state.end());
  // With a password only the MENU key unlocks the entries.
  if (!lifecycle.MenuLocked && Age(lifecycle.LoadTime) > kStartPhase && side.CurrentPage != "MENU")
    panel.MenuUnlocked = true;
  constexpr std::array<float, 5> answerTime{0, 3, 7, 5, 6};  // s, by system
  for (size_t system = 1; system < answerTime.size(); ++system)
    if (Age(keys.MenuSelTime[system]) > answerTime[system]) keys.MenuSelTime[system] = 0;
}

void KeepDefaults() {
  if (keys.FullAdjustMode.empty()) keys.FullAdjustMode = "TEXT";
  if (CduData.AccAlt1Eng == 0) CduData.AccAlt1Eng = 1500;
}

// Without an entry the simulator's zero-fuel weight counts in flight, as soon as it is known.
void TakeZeroFuelWeight() {
  constexpr double lightest = 1000;  // lb; less is no weight
  if (!guidance.LinkActive || guidance.OnGround || std::abs(CduData.ZeroFuelWeight) >= lightest) return;
  if (guidance.WeightValues[1] < lightest) return;
  CduData.ZeroFuelWeight = 0;
  SaveType();
  LoadType();
  CduData.ZeroFuelWeight = guidance.WeightValues[1];
}

// The missed approach becomes the end of the plan.
void AppendMissedApproach() {
  List<LegRec>& legs = flightplan.FlightLegs;
  for (LegRec& leg : legs) {
    leg.Alt = 0;
    leg.Code = 0;
  }
  for (const LegRec& missed : flightplan.MissedLegs)
    if (missed.Ident.Full().find("HOLD") == std::string_view::npos) legs.Add(missed);
  flightplan.MissedLegs.Clear();
  legs.Add({});
  for (LegRec& leg : legs) leg.Kind = 0;
  legs[SetData.ActiveLeg].Kind = 1;
  UpdateGuidance(0);
  UpdateGuidance(0);
  SetData.ApprName = "";
}

void GoAround() {
  side.PerfPage = otherSide.PerfPage = kGoAroundPage;
  guidance.FlightPhase = kGoAroundPhase;
  display.GoAroundToga = true;
  display.GoAroundMode = true;
  WithOwnPlan([] {
    if (!routes.ApprListAll.Empty() && !flightplan.FlightLegs.Empty()) AppendMissedApproach();
  });
}

}  // namespace

SecondWindowTimer::SecondWindowTimer() {
  timer.Interval(kFirstInterval);
  timer.Enable(true);
}

void SecondWindowTimer::Timer1_Timer() {
  CheckForUpdate();
  RegisterLocation();
  TuneIls();
  if (pages.MissedAppShown != lastMissedAppShown) {
    CalcPredictions();
    lastMissedAppShown = pages.MissedAppShown;
  }
  FollowMenuSelection();
  AskForDestinationData();
  if (SetData.DestElevation != lastDestElevSent) {
    WriteOffsetI(0x56AA, SetData.DestElevation / 10);
    lastDestElevSent = SetData.DestElevation;
  }
  KeepDefaults();
  if (predictions.CalcIng == "1") return;  // the run works on the plan and lets events run

  PublishFlapDetent();
  TakeZeroFuelWeight();
  WatchThrustLever();
  const TimerOff off(timer);
  timer.Interval(kInterval);
  PublishMinimums();
  platform::RunPending();
}

void SecondWindowTimer::CheckForUpdate() {
  if (lastUpdateCheck == 0) lastUpdateCheck = platform::SecondsOfDay();
  if (Age(lastUpdateCheck) <= kUpdateInterval) return;
  chkUpdate();
  lastUpdateCheck = platform::SecondsOfDay();
}

void SecondWindowTimer::TuneIls() {
  if (guidance.OnGround || side.ShowSecondary || guidance.AcRadarAlt <= kIlsTuningHeight || keys.ArrIlsTuned) return;
  keys.ArrIlsTuned = true;
  if (keys.ArrIlsFreq == 0) return;
  WriteOffsetI(0x0350, FrequencyWord(keys.ArrIlsFreq));
  WriteOffsetI(0x0C4E, keys.ArrIlsCourse);
  WriteOffsetI(0x0388, 1023);
  fsRequest();
}

void SecondWindowTimer::AskForDestinationData() {
  if (SetData.DestLat == 0 || guidance.OnGround) return;
  const double distance = GCDistance(guidance.AcLat, guidance.AcLon, SetData.DestLat, SetData.DestLon);
  if (distance != prevDestDist) {
    if (prevDestDist > kDestinationDataDist && distance < kDestinationDataDist) {
      panel.MessageText = kDestinationPrompt;
      guidance.MsgCheckTime = 0;
    } else if (distance > kDestinationDataDist && panel.MessageText == kDestinationPrompt) {
      panel.MessageText.clear();
    }
  }
  prevDestDist = distance;
}

void SecondWindowTimer::PublishFlapDetent() {
  const auto& schedule = lifecycle.FlapSchedule;
  enum Column { position = 1, setting = 2, highestSpeed = 6 };
  constexpr double fullTravel = 16384, fortieths = 40;
  const double flaps = RoundEven(guidance.FlapsPos / fullTravel * fortieths);
  for (size_t row = 1; row < schedule[position].size(); ++row) {
    if (schedule[position][row] < flaps) continue;
    const std::string detent = "[tl4]" + (flaps == 0 ? "UP" : SignedText(schedule[setting][row]));
    if (side.CurrentPage == "TAKEOFF" && !pages.PageText.ends_with(detent)) pages.PageText += detent;
    Assign(lifecycle.FlapSetting, schedule[setting][row]);
    lifecycle.FlapIndex = static_cast<int16_t>(row);
    break;
  }
  const int row = lifecycle.FlapIndex;
  if (row >= 1 && row < static_cast<int>(schedule[highestSpeed].size()))
    WriteOffsetI(0x551E, schedule[highestSpeed][static_cast<size_t>(row)] + 20);
}

void SecondWindowTimer::WatchThrustLever() {
  int32_t unused = 0, lever = 0;
  AirbusExtra(unused, lever, unused, unused);
  display.ThrustLeverPos = static_cast<int16_t>(lever & 0xFF);
  // Kept first: events may run within the go-around, and it must not begin twice.
  const bool moved = std::exchange(lastThrustLeverPos, display.ThrustLeverPos) != display.ThrustLeverPos;
  if (!moved || guidance.OnGround) return;
  if (guidance.FlapsPosRaw != 0 && display.ThrustLeverPos == kTogaDetent) {
    GoAround();
  } else {
    display.GoAroundToga = false;
  }
}

// A decision height counts above the runway, a minimum descent altitude (negative) above the sea.
void SecondWindowTimer::PublishMinimums() {
  if (!guidance.LinkActive || CduData.DhMda == lastMinimumsSent) return;
  WriteOffsetI(0x04FA, CduData.DhMda / 10.0);
  WriteOffsetI(0x5564, 20000 + (CduData.DhMda < 0 ? -CduData.DhMda / 10.0 : 0));
  lastMinimumsSent = CduData.DhMda;
}
