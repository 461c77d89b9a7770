// What the main window keeps.
#pragma once

#include <string>

struct PanelState {
  bool ResizeGuard = false;  // layout pass off
  bool BrightKeyHeld = false;
  std::string FontName = "zereriz";
  std::string FontResourceFile;  // "mcdu.dat" once TestFont has run
};
extern PanelState panel;
