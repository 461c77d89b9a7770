/*
 * Checks ReadOptions from the outside: one long command line whose values must all arrive in
 * Options, and a table of wrong ones that must be refused and named. Neither test needs a server
 * or an aircraft, since reading the options only fills a struct.
 */
#include "simulator/options.h"

#include <gmock/gmock.h>

namespace simulator {
namespace {

TEST(OptionsTest, AreTakenFromTheCommandLine) {
  Options options;
  // Airports are given twice to show that they add up, and the words after "--" include one with a
  // slash to show that they are passed on unread.
  EXPECT_TRUE(ReadOptions(
      {"--position", "-33.5,18", "--airport", "50,8,300",       "--airport", "50,16,500",  "--speed-up",  "16",
       "--clock",    "7,30",     "--wind",    "270/60",         "--air",     "-20",        "--autopilot", "own",
       "--answer",   "none",     "--station", "MTR,340.5,50,9", "--",        "./mcdu.exe", "/silent"},
      options));
  EXPECT_EQ(options.start.latitude, -33.5);
  EXPECT_EQ(options.start.longitude, 18);
  // ASSERT and not EXPECT, because the next line would read beyond the vector if an airport were
  // missing. The same holds for the stations.
  ASSERT_EQ(options.start.airports.size(), 2U);
  EXPECT_EQ(options.start.airports[1].elevation, 500);
  ASSERT_EQ(options.start.stations.size(), 1U);
  EXPECT_EQ(options.start.stations[0].ident, "MTR");
  EXPECT_EQ(options.start.stations[0].frequency, 340.5);
  EXPECT_EQ(options.start.rate, 16);
  // 7,30 is 7 * 3600 + 30 * 60 seconds.
  EXPECT_EQ(options.start.clock, 27'000);
  EXPECT_EQ(options.start.wind.direction, 270);
  EXPECT_EQ(options.start.wind.speed, 60);
  EXPECT_EQ(options.start.air, -20);
  EXPECT_FALSE(options.start.familyAutopilot);
  EXPECT_EQ(options.mode, OffsetServer::Mode::silent);
  EXPECT_EQ(options.program, (std::vector<std::string>{"./mcdu.exe", "/silent"}));
}

TEST(OptionsTest, WhatCannotBeUnderstoodIsRefused) {
  // Each row breaks one rule: too few numbers, something left over, a wrong separator, a value out
  // of range such as 33 above the limit of 32, an unknown name, an empty ident, or no value at
  // all. In the last row "--" ends the options before --heading gets its value.
  const std::vector<std::string> wrong[] = {{"--position", "50"},
                                            {"--position", "50,8,"},
                                            {"--position", "50 8"},
                                            {"--speed-up", "0"},
                                            {"--speed-up", "33"},
                                            {"--speed-up", "fast"},
                                            {"--heading"},
                                            {"--wind", "270"},
                                            {"--wind", "270,60"},
                                            {"--wind", "270/-60"},
                                            {"--air", "200"},
                                            {"--log", "70000"},
                                            {"--unknown", "1"},
                                            {"--answer", "3"},
                                            {"--station", "TAU"},
                                            {"--station", ",116.7,50,8"},
                                            {"--heading", "--", "./mcdu.exe"}};
  for (const auto& words : wrong) {
    // Fresh for each row, because a refused command line may leave values behind.
    Options options;
    EXPECT_FALSE(ReadOptions(words, options)) << words.front();
    // Only the beginning is compared, since the value follows the name when there was one.
    EXPECT_TRUE(options.notUnderstood.starts_with(words.front()));
  }
}

}  // namespace
}  // namespace simulator
