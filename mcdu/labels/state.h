// The labels of the windows and their colours. The windows set the fields, Display all else.
#pragma once

#include <array>
#include <cstdint>
#include <string>

struct ScreenFields;

struct LabelsState {
  ScreenFields* MainFields = nullptr;    // labels of the main window; it sets them when it is made
  ScreenFields* SecondFields = nullptr;  // labels of the second window; none until there is one
  int32_t ColWhite = 0, ColGreen = 0, ColBlue = 0, ColLightBlue = 0, ColRed = 0, ColAmber = 0, ColYellow = 0,
          ColMagenta = 0, ColMark = 0;  // 0x00BBGGRR, set before every segment; the last is the screen model's
  std::array<std::string, 7> RemoteLeftLines,
      RemoteRightLines;  // large lines of the page last pushed for the second side; keys read them there
};
extern LabelsState labels;
