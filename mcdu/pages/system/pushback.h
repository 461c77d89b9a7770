// The simulator's words for a pushback.
#pragma once

#include <cstdint>

enum Pushback : int32_t { kPushStraight, kPushFaceRight, kPushFaceLeft, kPushOff };  // command and state alike

constexpr int16_t kParkingBrakeSet = 32767;
