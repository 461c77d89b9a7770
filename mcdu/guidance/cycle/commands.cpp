#include "mcdu/guidance/cycle/commands.h"

#include <utility>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/aircraft.h"
#include "platform/process.h"

namespace {

constexpr int kEmbed = 10, kExit = 99, kPowerOff = 10004;

bool TakeChange(std::optional<int>& last, int word) {
  const std::optional<int> before = std::exchange(last, word);
  return before && *before != word;
}

void ObeyCommand(int command) {
  if (int32_t host = 0; command == kEmbed && fsReadL(offset::kHostWindow, host) == 0)
    EmbedMainWindow(static_cast<uint32_t>(host));
  if (command != kExit && command != kPowerOff) return;
  WriteLog("Command of the simulator side: " + NumText(command));
  if (command == kPowerOff) platform::PowerOff();
  ExitProgram();
}

// The low byte is the key. The high byte holds its modifiers; a larger one only tells two presses of a key apart.
void PressKey(int word) {
  constexpr int kModifiers = 4;
  const int high = word / 256;
  Form_KeyDown(word % 256, high < kModifiers ? high : 0);
}

// Where the simulator side puts the aircraft to end the programs of the cockpit.
bool Parked() {
  return RoundEven(aircraft.AcLat) == -60 && RoundEven(aircraft.AcLon) == 7;
}

}  // namespace

void Commands::Obey(const SimulatorWords& words) {
  if (!lastCommand && words.command == kEmbed) lastCommand = 0;  // the one command that may stand from before the start
  if (TakeChange(lastCommand, words.command)) ObeyCommand(words.command);
  if (Parked()) ExitProgram();
  if (TakeChange(lastKey, words.key) && words.key != 0) PressKey(words.key);
}
