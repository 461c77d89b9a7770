// Date and time of this computer, or of a test that moves them by hand.
#pragma once

#include <cstdint>
#include <string>

namespace platform {

float SecondsOfDay();  // local time, with fractions; 0 at midnight

struct Date {
  int year, month, day;
};
Date Today();
std::string DateText();  // "2024-05-31"
std::string TimeText();  // "14:05:09"

int64_t Ticks();  // nanoseconds since some moment; runs on evenly when the time of day is set

// Tests: from here on time moves only in waits (loop.h), until ByClock gives it back to the computer.
void ByHand(Date day, double secondsOfDay);
void ByClock();

void Pass(int64_t nanoseconds);  // blocks for this long; by hand it moves the clock and returns at once
bool IsByHand();

}  // namespace platform
