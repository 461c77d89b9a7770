// What MCDU MENU and its keys share.
#pragma once

#include <cstdint>

constexpr int kFmgc = 1, kAcars = 2;              // the first two systems of screen.MenuState
constexpr int16_t kSelected = 1, kRequested = 2;  // their states
