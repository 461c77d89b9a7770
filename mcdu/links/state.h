// The screen model, from which every output but the labels is drawn, and the OpenGL surface.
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
  bool ElanOn = false;                                  // serial port open
};
extern LinksState links;
