#include "mcdu/predictions/predicted_fuel.h"

#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"

bool FuelPredicted() {
  if (!aircraft.LinkActive) return false;  // the count begins with the fuel that the simulator reports
  return !predictions.LegFuel.Empty() && !plan.FlightLegs.Empty() && !plan.SecondaryShown;
}

int32_t FuelAtDestination() {
  return predictions.LegFuel.Empty() ? 0 : predictions.LegFuel[predictions.LegFuel.Last()];
}
