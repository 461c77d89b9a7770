/*
 * Watches the flight for conditions the pilot should know of, each tied to a numbered message. A
 * constant table pairs the number with a predicate over the shared flight, plan and aircraft
 * state; WatchFlight walks the table in order and posts or withdraws by the answer. The predicates
 * store nothing between cycles, so a message goes in the first cycle in which its condition fails.
 */
#include "mcdu/guidance/guidance_messages.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/messages.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/vertical/altitude_targets.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/guidance/vertical/takeoff_trim.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/predicted_fuel.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

bool NoActiveRoute() {
  return InFlight() && plan.FlightLegs.Empty();
}

bool UsingReserveFuel() {
  constexpr double kNoWeight = 1000;  // lb; less is no zero-fuel weight
  if (!InFlight() || std::abs(CduData.ZeroFuelWeight) < kNoWeight || !FuelPredicted()) return false;
  // Zero fuel counts even where the reserve is zero too and the comparison alone would not hold.
  return FuelAtDestination() == 0 || FuelAtDestination() < CduData.RteRsvFuel;
}

bool CruiseAltTooHigh() {
  return SetData.CruiseAlt > flight.RecMaxAlt;
}

bool WaypointAboveCruise() {
  const List<LegRec>& legs = plan.FlightLegs;
  // Above a cruise altitude of 0 any positive constraint would count. Has keeps the iterator below
  // in range: legs count from 1, so active leg 3 starts the search at begin() + 2.
  if (SetData.CruiseAlt == 0 || !legs.Has(SetData.ActiveLeg)) return false;
  return std::any_of(legs.begin() + SetData.ActiveLeg - 1, legs.end(),
                     [](const LegRec& leg) { return VerticalProfile::Constraint(leg) > SetData.CruiseAlt; });
}

bool WrongTrim() {
  constexpr double kRolling = 40;  // kt
  constexpr size_t kElevatorTrim = 5;
  const double entered = TrimWord(entries.FlapsThs);
  return aircraft.OnGround && aircraft.AcGroundSpeed > kRolling && flight.FlightPhase <= kClimbPhase && entered != 0 &&
         std::abs(aircraft.ControlsValues[kElevatorTrim] - entered) > kTrimWordPerDegree;
}

bool TooHighAndFast() {
  constexpr double kHigh = 1000, kFast = 20;  // ft, kt
  // The deviation is negative above the path: -1200 ft is too high, -800 ft is not.
  return Descending() && flight.AltDeviation < -kHigh &&
         aircraft.AcIAS > KnotsOf(flight.CmdSpeed, aircraft.AcAlt) + kFast;
}

struct Message {
  int number;
  bool (*holds)();
};
constexpr Message kMessages[] = {{msg::kNoActiveRoute, NoActiveRoute},
                                 {msg::kUsingReserveFuel, UsingReserveFuel},
                                 {msg::kUnableCruiseAlt, CruiseAltTooHigh},
                                 {msg::kWaypointAboveCruise, WaypointAboveCruise},
                                 {msg::kCheckTrim, WrongTrim},
                                 {msg::kDragRequired, TooHighAndFast}};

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
