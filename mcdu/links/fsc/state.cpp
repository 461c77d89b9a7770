/*
 * Defines the two FSC units and frames what is sent to them.
 */
#include "mcdu/links/fsc/state.h"

#include <algorithm>

#include "mcdu/labels/markup.h"
#include "mcdu/links/unit_text.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/settings.h"

// Address and Connected are references, so a unit shares them with settings and cockpit.
std::array<FscUnit, 2> fscUnits{
    {{1, settings.FscAddr1, cockpit.Fsc1Connected}, {2, settings.FscAddr2, cockpit.Fsc2Connected}}};

void FscUnit::Send(const std::string& command) const {
  if (Connected) SockSend(Socket, "!" + command + "^");
}

void FscUnit::WriteScratchpad(const std::string& scratchpad) {
  // Kept unconverted, because it is compared with the side's own scratchpad text.
  LastScratchpad = scratchpad;
  Send("Wr14@A" + FscText(UnitText(WithoutAmberCode(scratchpad))));
}

// Replaces one character by one, so columns stay aligned for PageRecord.
std::string FscText(std::string text) {
  std::ranges::replace_if(
      text, [](char character) { return character == '^' || character == '@'; }, ' ');
  return text;
}
