// The scratchpad keys.
#pragma once

#include <cstdint>

#include "mcdu/state/screen.h"

// A scratchpad key is pressed, by whatever unit, keyboard or macro.
void lett_Click(int index);

// Another arrangement of the keys "-", "+" and "/", as some keypads have it.
bool AlternativeLayout();
