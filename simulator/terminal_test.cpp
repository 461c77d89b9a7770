/*
 * Types lines to a real OffsetServer and Aircraft without any client or console, and checks both
 * the answers and what the offsets hold afterwards.
 */
#include "simulator/terminal.h"

#include <gmock/gmock.h>

namespace simulator {
namespace {

class TerminalTest : public testing::Test {
 protected:
  std::string Type(const std::string& line) { return Answer(line, offsets, aircraft); }

  OffsetServer offsets;
  // Declared after the offsets because it is built with them.
  Aircraft aircraft{offsets, {}};
};

TEST_F(TerminalTest, WordsMoveTheAircraftAndItsLevers) {
  const std::string parked = Type("state");
  EXPECT_EQ(Type(""), parked);
  Type("takeoff");
  aircraft.Pass(10);
  EXPECT_THAT(Type("state"), testing::HasSubstr("IAS 40"));
  Type("toga");
  // The lower-case offset is accepted and comes back in capitals.
  EXPECT_EQ(Type("48f2"), "48F2 6");
  Type("climb");
  EXPECT_EQ(Type("48F2"), "48F2 4");
}

TEST_F(TerminalTest, WritesOnlyWhatItHasUnderstood) {
  EXPECT_EQ(Type("5584 -2"), "5584 65534");
  // One wrong value, one with a letter behind it, one offset beyond 16 bits, one with a letter
  // behind it, and a word that only begins with hexadecimal digits.
  for (const char* mistyped : {"5584 x", "5584 1x", "15584 1", "5584h 1", "decent"}) {
    EXPECT_EQ(Type(mistyped), kTerminalHelp) << mistyped;
    EXPECT_EQ(Type("5584"), "5584 65534") << mistyped;
  }
}

}  // namespace
}  // namespace simulator
