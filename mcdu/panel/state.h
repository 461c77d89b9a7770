// What the main window keeps.
#pragma once

#include <cstdint>
#include <set>
#include <string>

struct PanelState {
  bool ResizeGuard = false;  // layout pass off
  bool BrightKeyHeld = false;
  uint32_t SimWindowHandle = 0;  // the simulator's window, when start-up has looked for it
  std::string FontName = "zereriz";
  std::string FontResourceFile;  // "mcdu.dat" once TestFont has run
  std::set<int16_t> MsgList;     // numbers of the messages posted
};
extern PanelState panel;
