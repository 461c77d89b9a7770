// The unit as a control panel of the simulator: SIMSET and the small pages around it.
#include "mcdu/pages/system/simulator.h"

#include <array>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/simulator/sim_io.h"
#include "mcdu/common/simulator/sim_modes.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int kDimmerKey = 111;  // no key of the panel: only a macro presses it

// All lights of the cockpit one step brighter, and from the brightest to dark.
void StepDimmers() {
  constexpr int kDimmers = 6, kStep = 10, kBrightest = 100;
  int16_t level = 0;
  fsReadB(offset::kDimmers, level);
  const auto next = static_cast<uint8_t>(level + kStep > kBrightest ? 0 : level + kStep);
  for (int dimmer = 0; dimmer < kDimmers; ++dimmer) fsWriteB(offset::kDimmers + dimmer, next);
}

void CommandSimulator(int key) {
  constexpr int kSpoilersArmed = 4800;
  if (key == R1) SwitchPause("Pause via Menu");
  if (key == R2) fsWriteB(offset::kFlightFreeze, SimulatorIs(SimMode::frozen) ? 0 : 255);
  if (key == R3) WriteOffsetI(offset::kSlew, !SimulatorIs(SimMode::slewing));
  if (key == R4) WriteOffsetI(offset::kSpoilers, kSpoilersArmed);
  if (key == kDimmerKey) StepDimmers();
}

// L1 to L4 run the simulator 1, 2, 4 and 8 times as fast. false: another key.
bool ChooseRate(int key) {
  if (key < L1 || key > L4) return false;
  WriteOffsetI(offset::kSimRate, 256 << (key - L1));
  return true;
}

}  // namespace

bool SimSetKeys(int key) {
  static constexpr std::array<const char*, 13> kLeadsTo{nullptr, "SIMSPE", nullptr,  "FUEL",  "EXTERN",
                                                        "PUSHB", nullptr,  nullptr,  nullptr, nullptr,
                                                        nullptr, nullptr,  "EXTSHUT"};
  if (key == L6 || key == R5) {
    side.CurrentPage = key == L6 ? "MENU" : "INSTR";  // the periodic refresh shows it
    return true;
  }
  CommandSimulator(key);
  const char* const page = IsLineKey(key) ? kLeadsTo[static_cast<size_t>(key)] : nullptr;
  ShowPage(page ? page : "SIMSET");
  return true;
}

bool SimSpeedKeys(int key) {
  if (key == L6) ShowPage("SIMSET");
  ChooseRate(key);
  return true;
}

bool SimRateKeys(int key) {
  if (key != L6) return ChooseRate(key);
  ShowPage("PUSHB");
  return true;
}

bool ExternalKeys(int key) {
  if (key == L6) ShowPage("SIMSET");
  if (key < L1 || key > L3) return true;
  const GroundService& service = kGroundServices[static_cast<size_t>(key - L1)];
  int16_t word = 0;
  // Without an answer the other bits of the byte are not known, and would be wiped out.
  if (fsReadI(service.offset, word) == 0) fsWriteB(service.offset, static_cast<uint8_t>(word ^ service.bit));
  return true;
}

bool InstructorKeys(int key) {
  constexpr int kCommands = 20700;
  if (key != 0) WriteOffsetI(offset::kInstructorCommand, kCommands + key);
  return true;
}

bool SimIoKeys(int key) {
  static constexpr std::array<size_t, 13> kSwitchOf{0, 1, 2, 0, 0, 0, 0, 3, 0, 0, 5, 4, 0};
  if (key == L6) {
    ShowPage("MENU");
    return true;
  }
  const size_t number = IsLineKey(key) ? kSwitchOf[static_cast<size_t>(key)] : 0;
  if (number == 0) return false;
  SetData.SimIoSwitches[number] = !SetData.SimIoSwitches[number];
  SimIoExec();
  ShowPage("SIMIO");
  return true;
}

// The next poll sets the switch again as the simulator's word has it.
bool SimKeys(int key) {
  if (key != L1 && key != L6) return false;
  if (key == L1) {
    SetData.SimViaMcp = !SetData.SimViaMcp;
    RefreshPanel();  // LNAV is offered only without it
  }
  ShowPage(key == L1 ? "SIM" : "INDEX");
  return true;
}
