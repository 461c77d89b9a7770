/*
 * Turns a typed level into the stored cruise altitude and asks for new predictions. Both checks
 * come before the first store, so a refused entry changes nothing.
 */
#include "mcdu/keys/altitude_entry.h"

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

std::string_view WithoutFl(std::string_view entry) {
  return entry.starts_with("FL") ? entry.substr(2) : entry;
}

bool EnterCruiseLevel(std::string_view entry) {
  constexpr int16_t kCruiseLevelChanged = 9;  // reason for new predictions
  const double altitude = FeetOf(RoundEven(Val(WithoutFl(entry))));
  // "CLR" passes here without being a level, and below it also skips the look at the flight phase.
  if (entry != "CLR" && (altitude <= 0 || !NewLevelIsFlown())) {
    Refuse();
    return false;
  }
  if (altitude > aircraftType.MaxCrzAlt) {
    Refuse(kOutOfRange);
    return false;
  }
  SetData.CruiseAlt = Whole<int32_t>(altitude);
  predictions.RecalcRequest = kCruiseLevelChanged;
  if (entry != "CLR") ReconsiderPhase();
  return true;
}
