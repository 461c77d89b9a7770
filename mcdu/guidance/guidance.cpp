#include "mcdu/guidance/guidance.h"

#include "mcdu/common/unit.h"
#include "mcdu/guidance/go_around.h"
#include "mcdu/guidance/guidance_messages.h"
#include "mcdu/guidance/lateral/leg_values.h"
#include "mcdu/guidance/lateral/plan_upkeep.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/passed_points.h"
#include "mcdu/guidance/resumption.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/altitude_targets.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/guidance/vertical/speed_targets.h"
#include "mcdu/guidance/vertical/unplanned_flight.h"
#include "mcdu/guidance/words.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/side.h"
#include "platform/clock.h"

namespace {

// What a cycle calls may ask for another one, which is not begun.
constexpr int64_t kLongestCycle = 2'000'000'000;  // ns; an older one counts as lost

// Marks the cycle as running, on whatever way it ends.
class RunningMark {
 public:
  RunningMark() {
    guidance.Memory.RunningSince = platform::Ticks();
    if (screen.ShowActivity) ShowLamp(Lamp::RoutIng, true);
  }
  ~RunningMark() {
    guidance.Memory.RunningSince = 0;
    ShowLamp(Lamp::RoutIng, false);
  }
  RunningMark(const RunningMark&) = delete;
  RunningMark& operator=(const RunningMark&) = delete;

  static bool Set() {
    const int64_t since = guidance.Memory.RunningSince;
    return since != 0 && platform::Ticks() - since < kLongestCycle;
  }
};

// Where an aircraft in the air is while the simulator is silent, nobody knows, and the predictions put it at the
// origin. Its flight stands still until the next answer.
bool OutOfSight() {
  return !aircraft.LinkActive && !aircraft.OnGround;
}

void FollowAircraft() {
  WatchPlace();
  FollowGoAround();
  const bool passed = FlyActiveLeg();
  FollowFlightPhase();
  SetAltitudeTargets();
  SetSpeedTarget();
  KeepUnplannedFlight();
  DropPassedPoints();
  if (passed && !side.ShowSecondary && side.CurrentPage == "LEGS") ShowPage("LEGS");
}

void Fly() {
  if (OutOfSight()) guidance.Memory.OutOfSight = true;
  OutOfSight() ? SetSpeedTarget() : FollowAircraft();
  if (session.HaltCycles) return;
  WriteGuidanceWords();
  WatchFlight();
}

void Tidy() {
  TidyPlan();
  UpdateLegValues();
}

}  // namespace

void UpdateGuidance() {
  if (RunningMark::Set()) return;
  const RunningMark running;
  Tidy();
  if (ProgressWaits()) return SetSpeedTarget();  // for the speeds and the optimum altitude on the pages
  // An edit made while the predictions work on the plan, or one of the secondary plan, is tidied but not flown.
  if (!predictions.CalcIng && !plan.SecondaryShown) Fly();
}

void TidyUnfinishedPlan() {
  if (!RunningMark::Set()) Tidy();
}
