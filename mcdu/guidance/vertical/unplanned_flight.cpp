#include "mcdu/guidance/vertical/unplanned_flight.h"

#include <cmath>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/altitude_targets.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

bool tookOff = false;  // in this flight, which has not been planned since

// As the aircraft flies. It stands still while an autopilot holds it, or would lead the aircraft along with every
// drift.
struct {
  bool known = false, moving = false;
  double altitude = 0, speed = 0;  // ft, kt
} kept;

bool IsPlanned() {
  return !plan.FlightLegs.Empty() && SetData.CruiseAlt != 0;
}

// The way down needs no cruise level.
bool DescendsToDestination() {
  return Descending() && !plan.FlightLegs.Empty() && IdentSet(SetData.DestIcao);
}

void WatchTakeOff() {
  tookOff = !guidance.Memory.Placed && !aircraft.OnGround && !IsPlanned() && (tookOff || flight.TakingOff);
}

// The pilot may fly elsewhere with the autopilot panel, and then levels there.
void FollowAircraft() {
  constexpr double kElsewhere = 300, kLevel = 100, kOtherSpeed = 10;  // ft, ft/min, kt
  const bool elsewhere = kept.known && std::abs(aircraft.AcAlt - kept.altitude) > kElsewhere;
  kept.moving = elsewhere || (kept.moving && std::abs(aircraft.AcVS) > kLevel);
  if (!kept.known || kept.moving) kept.altitude = aircraft.AcAlt;
  if (!kept.known || std::abs(aircraft.AcIAS - kept.speed) > kOtherSpeed) kept.speed = aircraft.AcIAS;
  kept.known = true;
}

}  // namespace

void KeepUnplannedFlight() {
  WatchTakeOff();
  flight.KeptAlt = 0;
  if (IsPlanned() || tookOff || !InFlight() || flight.FlightPhase == kGoAroundPhase) {
    kept = {};
    return;
  }
  FollowAircraft();
  flight.KeptAlt = kept.altitude;
  if (DescendsToDestination()) return;
  Assign(flight.CmdAlt, kept.altitude / 10);
  flight.CmdVS = kNoVertSpeed;
  Assign(flight.CmdSpeed, kept.speed);
}
