/*
 * Takes the last entry of predictions.LegFuel as the fuel at the destination, or 0 for an empty
 * list, and turns it into the text that the pages keep.
 */
#include "mcdu/pages/predicted_fuel.h"

#include "mcdu/common/weights.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/predictions.h"

bool FuelPredicted() {
  return !predictions.LegFuel.Empty();
}

int32_t FuelAtDestination() {
  return FuelPredicted() ? predictions.LegFuel[predictions.LegFuel.Last()] : 0;
}

std::string DestinationFuelText() {
  if (!predictions.PredPublishing && FuelAtDestination() != 0) pages.DestEfobText = WeightText(FuelAtDestination());
  return pages.DestEfobText;
}
