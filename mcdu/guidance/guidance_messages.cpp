#include "mcdu/guidance/guidance_messages.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/flight_values.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/altitude_targets.h"
#include "mcdu/guidance/phases.h"
#include "mcdu/guidance/speed_targets.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/steering.h"
#include "mcdu/guidance/takeoff_trim.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/predictions/state.h"

namespace {

bool NoActiveRoute() {
  return InFlight() && flightplan.FlightLegs.Empty();
}

bool UsingReserveFuel() {
  constexpr double kNoWeight = 1000;  // lb; less is no zero-fuel weight
  const int32_t atDestination = predictions.LegFuel[predictions.LegFuel.Last()];
  return InFlight() && std::abs(CduData.ZeroFuelWeight) >= kNoWeight && atDestination > 0 &&
         atDestination < CduData.RteRsvFuel;
}

bool CruiseAltTooHigh() {
  return SetData.CruiseAlt > guidance.RecMaxAlt;
}

bool WaypointAboveCruise() {
  const List<LegRec>& legs = flightplan.FlightLegs;
  if (SetData.CruiseAlt == 0 || !legs.Has(SetData.ActiveLeg)) return false;
  return std::any_of(legs.begin() + SetData.ActiveLeg - 1, legs.end(),
                     [](const LegRec& leg) { return VerticalProfile::Constraint(leg) > SetData.CruiseAlt; });
}

bool WrongTrim() {
  constexpr double kRolling = 40;  // kt
  constexpr size_t kElevatorTrim = 5;
  const double entered = TrimWord(keys.FlapsThs);
  return guidance.OnGround && guidance.AcGroundSpeed > kRolling && guidance.FlightPhase <= kClimbPhase &&
         entered != 0 && std::abs(guidance.ControlsValues[kElevatorTrim] - entered) > kTrimWordPerDegree;
}

bool TooHighAndFast() {
  constexpr double kHigh = 1000, kFast = 20;  // ft, kt
  return Descending() && guidance.AltDeviation < -kHigh && guidance.AcIAS > KnotsOf(guidance.CmdSpeed) + kFast;
}

bool Never() {
  return false;
}

struct Message {
  int number;
  bool (*holds)();
};
constexpr Message kMessages[] = {{3, NoActiveRoute},       {5, UsingReserveFuel}, {6, CruiseAltTooHigh},
                                 {7, WaypointAboveCruise}, {8, WrongTrim},        {9, Never},
                                 {10, TooHighAndFast}};

}  // namespace

void WatchFlight() {
  for (const Message& message : kMessages) {
    if (message.holds()) {
      AddMsg(message.number, 1);
    } else {
      RemoveMsg(message.number);
    }
  }
}
