/*
 * Checks which values reach the simulator library. Record is registered as its write function and
 * keeps each offset and value in order for the comparison at the end.
 */
#include "mcdu/common/simulator/offsets.h"

#include <gmock/gmock.h>

#include <utility>
#include <vector>

#include "platform/library.h"

namespace {

std::vector<std::pair<int32_t, int16_t>> written;

int32_t Record(const int32_t* offset, const int16_t* value) {
  written.emplace_back(*offset, *value);
  return 0;
}

TEST(Offsets, ValuesAreRoundedAndNeverCutToSixteenBits) {
  platform::Provide("cdu", "fsWriteI", reinterpret_cast<void*>(Record));
  WritePlanCounter(7.5);
  WritePlanCounter(6.5);
  // An int16_t ends at 32767, so this write is dropped and leaves no entry.
  WriteOffsetI(0x0BC8, 40000);
  WriteOffsetI(0x0BC8, -1);
  EXPECT_THAT(written, testing::ElementsAre(std::pair(0x0514, 8), std::pair(0x0514, 6), std::pair(0x0BC8, -1)));
}

}  // namespace
