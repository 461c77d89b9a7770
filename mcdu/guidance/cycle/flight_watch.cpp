#include "mcdu/guidance/cycle/flight_watch.h"

#include <cmath>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/radio_tuning.h"
#include "mcdu/guidance/go_around.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/guidance/resumption.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/flaps.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kIlsTuningHeight = 1500;     // ft; after the take-off
constexpr double kOffTheRunway = 100;         // ft
constexpr double kDestinationDataDist = 180;  // NM
constexpr char kDestinationPrompt[] = "&amENTER DESTINATION DATA";

}  // namespace

void FlightWatch::TuneIls() {
  // A simulator that has just been found gives the height before it tells of the ground.
  const double lowest = Descending() ? kOffTheRunway : kIlsTuningHeight;
  if (aircraft.OnGround || side.ShowSecondary || aircraft.AcRadarAlt <= lowest || radios.ArrIlsTuned) return;
  if (TunedByPilot(radios.IlsEntry)) return;
  radios.ArrIlsTuned = true;
  if (radios.ArrIlsFreq == 0) return;
  TuneArrivalIls();
  fsRequest();
}

void FlightWatch::AskForDestinationData() {
  if (aircraft.OnGround) Withdraw(kDestinationPrompt);
  if (SetData.DestLat == 0 || aircraft.OnGround) return;
  const double distance = GCDistance(aircraft.AcLat, aircraft.AcLon, SetData.DestLat, SetData.DestLon);
  if (distance != prevDestDist) {
    if (prevDestDist > kDestinationDataDist && distance < kDestinationDataDist) {
      Stand(kDestinationPrompt);
      screen.MsgCheckTime = 0;
    } else if (distance > kDestinationDataDist) {
      Withdraw(kDestinationPrompt);
    }
  }
  prevDestDist = distance;
}

void FlightWatch::PublishFlapDetent() {
  FindFlapRow();
  const auto& schedule = aircraftType.FlapSchedule;
  const int row = aircraftType.FlapIndex;
  if (row >= 1 && row < static_cast<int>(schedule[kFlapMaximum].size()))
    WriteOffsetI(offset::kFlapSpeedLimit, schedule[kFlapMaximum][static_cast<size_t>(row)] + 20);
}

void FlightWatch::WatchThrustLever() {
  constexpr double kSinking = -300;  // ft/min
  int32_t unused = 0, lever = 0;
  AirbusExtra(unused, lever, unused, unused);
  aircraft.ThrustLeverPos = static_cast<int16_t>(lever & 0xFF);
  const bool flapsOut = aircraft.FlapsPosRaw != 0, climbs = flight.FlightPhase <= kClimbPhase;
  takeOffFlaps = !aircraft.OnGround && flapsOut && (flight.TakingOff || (takeOffFlaps && climbs));
  // A circuit below the acceleration altitude counts as one take-off down to its final.
  const bool climbsOut = takeOffFlaps && aircraft.AcVS > kSinking;
  // Kept first: events may run within the go-around, and it must not begin twice.
  const bool moved = std::exchange(lastThrustLeverPos, aircraft.ThrustLeverPos) != aircraft.ThrustLeverPos;
  if (!moved || aircraft.OnGround || ProgressWaits()) return;
  if (flapsOut && aircraft.ThrustLeverPos == kTogaDetent && !climbsOut) {
    const bool goesAround = flight.GoAroundMode;  // the plan is the missed approach already, and keeps its hold
    BeginGoAround(true);
    if (!goesAround) WithOwnPlan(UpdateGuidance);
  } else {
    guidance.GoAroundToga = false;
  }
}

// A decision height counts above the runway, a minimum descent altitude (negative) above the sea.
void FlightWatch::PublishMinimums() {
  if (!aircraft.LinkActive || !guidance.Minimums.IsNews(CduData.DhMda)) return;
  WriteOffsetI(offset::kMinimums, CduData.DhMda / 10.0);
  WriteOffsetI(offset::kDescentMinimum, 20000 + (CduData.DhMda < 0 ? -CduData.DhMda / 10.0 : 0));
}

void FlightWatch::FollowMissedApproachShown() {
  if (screen.MissedAppShown == lastMissedAppShown) return;
  CalcPredictions();
  lastMissedAppShown = screen.MissedAppShown;
}

void FlightWatch::PublishDestinationElevation() {
  if (!aircraft.LinkActive || !guidance.DestElevation.IsNews(SetData.DestElevation)) return;
  WriteOffsetI(offset::kDestinationElevation, SetData.DestElevation / 10);
}

// Without an entry the simulator's zero-fuel weight counts in flight, as soon as it is known.
void FlightWatch::TakeZeroFuelWeight() {
  constexpr double kLightest = 1000;  // lb; less is no weight
  if (!aircraft.LinkActive || aircraft.OnGround || std::abs(CduData.ZeroFuelWeight) >= kLightest) return;
  if (aircraft.WeightValues[kZeroFuelWeight] < kLightest) return;
  CduData.ZeroFuelWeight = 0;
  KeepTypeRecord();
  CduData.ZeroFuelWeight = aircraft.WeightValues[kZeroFuelWeight];
}
