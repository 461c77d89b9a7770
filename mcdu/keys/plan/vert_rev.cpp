// VERT REV: speed limits and constraints. They hold at once; nothing waits for EXEC.
#include <cmath>
#include <string>
#include <string_view>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/leg_text.h"
#include "mcdu/keys/altitude_entry.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int16_t kUsualLimit = 250, kLowestLimit = 150;  // kt

// A part that is 0 or missing leaves the value. false: it does not fit.
template <class T>
bool TakePart(T& value, double typed) {
  return typed == 0 || Assign(value, typed);
}

double TypedAltitude(std::string_view text) {
  return FeetOf(std::abs(Val(WithoutFl(text))));
}

// "230/8000", "230/FL80", "230" or "/80"; what is out of range is brought into it.
bool EnterLimit(int16_t& limitSpeed, int32_t& limitAltitude, int16_t insteadOfTooSlow, const std::string& entry) {
  constexpr int32_t kUsualAltitude = 10000, kHighest = 25000, kLowest = 1000, kInsteadOfTooLow = 5000;  // ft
  const bool deleted = entry == "CLR", both = Contains(entry, "/");
  int16_t speed = deleted ? kUsualLimit : limitSpeed;
  int32_t altitude = deleted ? kUsualAltitude : limitAltitude;
  if (!TakePart(speed, Val(ExtractSlash(entry, 1))) || !TakePart(altitude, TypedAltitude(ExtractSlash(entry, 2))))
    return false;
  if (speed < kLowestLimit) speed = both ? insteadOfTooSlow : kUsualLimit;
  const double height = std::abs(static_cast<double>(altitude));
  if (both && height > kHighest) altitude = kHighest;
  if (both && height < kLowest) altitude = kInsteadOfTooLow;
  limitSpeed = speed;
  limitAltitude = altitude;
  return true;
}

bool EnterSpeedLimit(const LegRec& leg, const std::string& entry) {
  if (leg.Phase != kDescentPhase) return EnterLimit(SetData.SpdLimSpeed, SetData.SpdLimAlt, kLowestLimit, entry);
  if (!EnterLimit(CduData.SpeedLimit, CduData.SpeedLimitAlt, kUsualLimit, entry)) return false;
  SaveType();
  return true;
}

// CLR, and a number that is no speed to be flown, remove the constraint.
bool EnterSpeedConstraint(LegRec& leg, const std::string& entry) {
  leg.Speed = 0;
  if (const auto speed = ReadSpeed(entry)) Constraint{*speed, {}}.PutOn(leg);
  return true;
}

bool EnterAltitudeConstraint(LegRec& leg, const std::string& entry) {
  const double feet = TypedAltitude(entry);
  if (int32_t stored = 0; !Assign(stored, feet)) return false;
  ClearAltitudeConstraint(leg);
  Constraint{0, {feet, AltitudeLimit::at}}.PutOn(leg);
  return true;
}

}  // namespace

bool VertRevKeys(int key) {
  if (key == L6) ShowPage("LEGS");
  if ((key != L2 && key != L3 && key != R3) || !plan.FlightLegs.Has(SetData.SelectedLeg)) return true;
  LegRec& leg = plan.FlightLegs[SetData.SelectedLeg];
  const std::string entry = TakeEntry();
  if (key == R3 && leg.Code & kLegAltitude) return false;  // its altitude is where it ends
  if (key == R3 && entry == "CLR") {
    ClearAltitudeConstraint(leg);
    return true;
  }
  const auto enter = key == L3 ? EnterSpeedConstraint : EnterAltitudeConstraint;
  const bool allowed = !entry.empty() && (key == L2 ? EnterSpeedLimit(leg, entry) : enter(leg, entry));
  if (allowed) {
    predictions.PredictionsDue = true;
    ConfirmOwnModification();
  }
  ShowPage("VREV");
  return allowed;
}
