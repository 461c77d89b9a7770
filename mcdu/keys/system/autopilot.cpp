// AUTOPILOT, AT FACTORS and FMC COMMAND.
#include "mcdu/pages/system/autopilot.h"

#include <algorithm>
#include <array>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// The autopilot program takes a factor as the sum of its value and the word that names it. false: that does not fit.
bool SendFactor(int named) {
  // R2 with 25 sends 16025. The sum must fit 16 bits as well as the factor: 20000 fits alone, but
  // 36000 does not, so nothing is sent.
  int16_t factor = 0, word = 0;
  if (!Assign(factor, Val(TakeEntry())) || !Assign(word, named + factor)) return false;
  // A factor of 0 counts as handled but sends nothing, so the bare naming word never goes out.
  if (factor != 0) WriteOffsetI(offset::kPanelCommand, word);
  return true;
}

}  // namespace

bool AutopilotKeys(int key) {
  constexpr int kSimulatorFlies = 15000, kFamilyFlies = 15001;
  constexpr int kPitchFactor = 16000, kBankFactor = 17000, kFcuCycle = 11000;
  // L6 comes before the panel check, so the page can be left even when the aircraft is not flown
  // via the panel.
  if (key == L6) {
    side.CurrentPage = "MENU";  // the periodic refresh shows it
    return true;
  }
  if (!FlownViaPanel()) return false;
  switch (key) {
    case R1:
      WriteOffsetI(offset::kPanelCommand, OwnAutopilotInCommand() ? kSimulatorFlies : kFamilyFlies);
      return true;
    case R2:
      return SendFactor(kPitchFactor);
    case R3:
      return SendFactor(kBankFactor);
    case R4:
      return SendFactor(kFcuCycle);
  }
  return false;
}

bool AtFactorKeys(int key) {
  // The order is that of L1 to L4, because key - L1 picks the field; a changed order would put
  // percentages into the wrong factors.
  static constexpr std::array kFactors{&CduDataRec::Spd1Pct, &CduDataRec::Spd2Pct, &CduDataRec::LimPct,
                                       &CduDataRec::FlchPct};
  constexpr double kLowest = 20, kHighest = 800;  // %
  BackToPrimaryPlan();
  // 15 becomes 20 and 900 becomes 800. The entry is taken on every key, though only L1 to L4 store
  // it.
  const double percent = std::clamp(Val(TakeEntry()), kLowest, kHighest);
  if (key >= L1 && key <= L4) Assign(CduData.*kFactors[static_cast<size_t>(key - L1)], percent);
  KeepTypeRecord();
  ShowPage("AT");
  return true;
}

bool CommandKeys(int key) {
  if (key != L6) return false;
  ShowPage("MENU");
  return true;
}
