// What the markup engine keeps between pages.
#pragma once

#include <array>
#include <cstdint>
#include <string>

struct ScreenFields;

struct DisplayState {
  ScreenFields* MainFields = nullptr;    // labels of the main window; it sets them when it is made
  ScreenFields* SecondFields = nullptr;  // labels of the second window; none until there is one
  std::string ShownPageText;             // markup on display
  float LastDisplayTime = 0;             // s; last draw; 0 = refresh at once
  int32_t ColWhite = 0, ColGreen = 0, ColBlue = 0, ColLightBlue = 0, ColRed = 0, ColAmber = 0, ColYellow = 0,
          ColMagenta = 0;  // 0x00BBGGRR, set before every segment
  std::array<std::string, 7> RemoteLeftLines,
      RemoteRightLines;        // large lines of the page last pushed for the second side; keys read them there
  bool GoAroundMode = false;   // go-around in progress
  bool GoAroundToga = false;   // the lever position that began it still stands
  int16_t ThrustLeverPos = 0;  // low byte of 0x48F2
  bool FrameToggling = false;  // border switch of the second window runs
};
extern DisplayState display;
