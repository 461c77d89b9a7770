// The screen model and the links to cockpit units.
#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace platform {
class Element;
}

struct LinksState {
  platform::Element* dcOpenGL = nullptr;   // OpenGL surface of the main window, above the labels; the window sets both
  platform::Element* dcopenglb = nullptr;  // marks the surface's place on the panel; never shown
  std::array<std::string, 15> LargeLine, SmallLine;     // screen model, lines 1-14 of 24 bytes
  std::array<std::array<int32_t, 25>, 15> CellColor{};  // colour that begins at a cell
  bool PixelFormatSet = false;                          // first InitGL done
  bool Fsc1Connected = false, Fsc2Connected = false;
  int16_t FscActiveUnit = 0;  // unit of the last key
  int Socket1, Socket2;       // Socket1 also serves the EHID link
  bool EhidConnected = false;
  int32_t EhidPowerId = 0, EhidDisplayId = 0, EhidUnitBase = 0, EhidVersionBase = 0;  // device ids
  bool EhidScreenSent = false;
};
extern LinksState links;
