// What the builders and the keys of PERF share.
#pragma once

#include <string>

constexpr double kHectopascalsPerInch = 33.8569518716577;  // of mercury
constexpr int kUsualHeight = 1500;   // ft above the airport; thrust reduction and engine-out acceleration
constexpr int kApprTempOffset = 50;  // CduData.ApprTemp holds so many degrees more
constexpr int kDirectionOnly = 999;  // CduData.LdgWindSpeed of a wind without a speed

// The markup of the pages about the two airports, without the title and line 6.
std::string PerfTakeOff();
std::string PerfApproach();  // keeps the transition level that it works out
std::string PerfGoAround();
