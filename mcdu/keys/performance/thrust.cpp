// The keys of THRUST. A limit that the pilot enters is stored negative.
#include <cmath>

#include "mcdu/common/text/numbers.h"
#include "mcdu/guidance/cycle/thrust_cycle.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/keys/type_entry.h"
#include "mcdu/pages/performance/perf.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// The limit on the line of a left or right key; null on the other lines.
float* LimitAt(int key) {
  switch (LineOf(key)) {
    case 2:
      return &CduData.N1ToRef;
    case 3:
      return &CduData.N1FlexRef;
    case 4:
      return &CduData.N1ClbRef;
    case 5:
      return &CduData.N1CrzRef;
  }
  return nullptr;
}

// The limits are no longer the pilot's, so the tables take them over again.
void SaveLimits() {
  for (int key = L2; key <= L5; ++key) *LimitAt(key) = std::abs(*LimitAt(key));
  KeepTypeRecord();
}

bool EnterLimit(float& limit, double n1) {
  constexpr double kLeast = 50, kUsual = 95;  // %
  const bool tooLow = std::abs(n1) < kLeast && &limit != &CduData.N1FlexRef;
  if (!EnterTypeValue(limit, tooLow ? kUsual : -n1)) return false;
  if (&limit == &CduData.N1ClbRef || &limit == &CduData.N1CrzRef) Thrust_Timer();
  return true;
}

bool EnterReductionHeight(double height) {
  constexpr double kLowest = 500;  // ft
  return EnterTypeValue(CduData.ThrRedAlt, RoundEven(height) < kLowest ? kUsualHeight : height);
}

}  // namespace

bool ThrustKeys(int key) {
  if (key == L6) SaveLimits();
  if (key == L6 || key == R6) return true;
  const double value = Val(side.ScratchText);
  float* const limit = LimitAt(key);
  if (value == 0 && side.ScratchText != "CLR") {
    if (limit) side.ScratchText = NumText(std::abs(*limit));
    KeepTypeRecord();
  } else if (limit) {
    if (!EnterLimit(*limit, value)) return false;
  } else if (key == R1 && !EnterReductionHeight(value)) {
    return false;
  }
  ShowIfStillOnDisplay("N1");
  return true;
}
