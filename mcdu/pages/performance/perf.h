// What the builders and the keys of PERF and of the pages around it share.
#pragma once

#include <string>

constexpr double kHectopascalsPerInch = 33.8569518716577;  // of mercury
constexpr int kUsualHeight = 1500;      // ft above the airport; thrust reduction and engine-out acceleration
constexpr int kApprTempOffset = 50;     // CduData.ApprTemp holds so many degrees more
constexpr int kStoredTempOffset = 100;  // and so do SetData.CruiseTemp and N1TempEntry
constexpr int kDirectionOnly = 999;     // CduData.LdgWindSpeed of a wind without a speed

// The markup of the pages about the two airports, without the title and line 6.
std::string PerfTakeOff();
std::string PerfApproach();  // keeps the transition level that it works out
std::string PerfGoAround();
