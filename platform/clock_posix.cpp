#include <time.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <thread>

#include "platform/clock.h"

namespace platform {
namespace {

constexpr int64_t kSecond = 1'000'000'000;  // nanoseconds
constexpr int64_t kDay = 86'400 * kSecond;

struct {
  bool on = false;
  int64_t ticks = 0;
  int64_t local = 0;  // nanoseconds since the beginning of 1970, local time
} hand;

int64_t LocalTime() {
  if (hand.on) return hand.local;
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  tm local{};
  localtime_r(&now.tv_sec, &local);
  return (now.tv_sec + local.tm_gmtoff) * kSecond + now.tv_nsec;
}

std::string Numbers(const char* form, int a, int b, int c) {
  char text[40];
  std::snprintf(text, sizeof text, form, a, b, c);
  return text;
}

}  // namespace

float SecondsOfDay() {
  constexpr float kLast = 86'399.99F;  // the largest float below a whole day: the last moment must not round up to it
  return std::min(kLast, static_cast<float>(static_cast<double>(LocalTime() % kDay) / kSecond));
}

Date Today() {
  const std::chrono::sys_days day{std::chrono::days{LocalTime() / kDay}};
  const std::chrono::year_month_day date{day};
  return {static_cast<int>(date.year()), static_cast<int>(static_cast<unsigned>(date.month())),
          static_cast<int>(static_cast<unsigned>(date.day()))};
}

std::string DateText() {
  const Date today = Today();
  return Numbers("%04d-%02d-%02d", today.year, today.month, today.day);
}

std::string TimeText() {
  const auto seconds = static_cast<int>(LocalTime() % kDay / kSecond);
  return Numbers("%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

int64_t Ticks() {
  if (hand.on) return hand.ticks;
  return std::chrono::nanoseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void ByHand(Date day, double secondsOfDay) {
  const std::chrono::sys_days date = std::chrono::year{day.year} / day.month / day.day;
  hand = {true, Ticks(), date.time_since_epoch().count() * kDay + static_cast<int64_t>(secondsOfDay * kSecond)};
}

void ByClock() {
  hand.on = false;
}

bool IsByHand() {
  return hand.on;
}

void Pass(int64_t nanoseconds) {
  if (hand.on) {
    hand.ticks += nanoseconds;
    hand.local += nanoseconds;
  } else {
    std::this_thread::sleep_for(std::chrono::nanoseconds(nanoseconds));
  }
}

}  // namespace platform
