// Lines 1 to 13 of the screen model as runs of coloured text, which is how the display unit and the EHID unit take a
// screen.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

enum class FrameFor { displayUnit, ehid };

// The display unit's colour code: this character and six hexadecimal digits, BBGGRR. No text holds it.
constexpr char kSfsColourMark = 1;

struct FrameRun {
  std::string text;  // a colour code stands before the character at which the colour changes
  int column, line;  // as the unit counts them: the display unit from 1, the EHID unit from 0
  bool large;
};

// In the order of sending. The display unit's texts are in its characters, the EHID unit's still in the model's.
std::vector<FrameRun> FrameRuns(FrameFor unit);
