// The scratchpad keys.
#pragma once

#include <cstdint>

constexpr int16_t kKeyMinus = 27, kKeyPlus = 28, kKeyOvfy = 29, kKeyClr = 30, kKeyOne = 31, kKeyZero = 40, kKeyDot = 41,
                  kKeySlash = 42;  // 1 to 26 are the letters, 31 to 39 the digits from 1

// A scratchpad key is pressed, by whatever unit, keyboard or macro.
void lett_Click(int index);

// Another arrangement of the keys "-", "+" and "/", as some keypads have it.
bool AlternativeLayout();
