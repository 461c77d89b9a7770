// FUEL: filling one of the simulator's tanks, or all of them.
#include <array>
#include <cstdint>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/performance/tanks.h"
#include "mcdu/state/side.h"

namespace {

// A percentage that no tank holds is dropped without a word.
void EnterLevel(int32_t tank) {
  const double percent = Val(TakeEntry());
  if (percent >= 0 && percent <= 100) SetTankLevel(tank, percent);
}

bool EnterTotal() {
  const auto pounds = EnteredFuel(TakeEntry());
  if (pounds) LoadTanks(*pounds);
  return pounds.has_value();
}

}  // namespace

bool SimFuelKeys(int key) {
  static constexpr std::array kTanks{offset::kLeftMainLevel, offset::kCentreLevel, offset::kRightMainLevel};
  if (key == L6) ShowPage("SIMSET");
  if (side.ScratchText.empty()) return true;  // read as 0 it would drain the tanks
  if (key >= L1 && key <= L3) EnterLevel(kTanks[static_cast<size_t>(key - L1)]);
  return key != R1 || EnterTotal();
}
