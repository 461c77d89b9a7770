/*
 * Checks both outcomes of a forwarded call by planting test exports: the caller's own variables
 * reach the export, and a missing export gives status 2.
 */
#include "mcdu/common/simulator/cdu_link.h"

#include <gmock/gmock.h>

#include <tuple>

#include "platform/library.h"

namespace {

int32_t written = 0;

int32_t RecordWrite(const int32_t* offset, const int16_t* value) {
  written = *offset + *value;
  // Neither the 0 of success nor the 2 of a missing export, so the test proves that this very
  // status comes back.
  return 1;
}

int32_t GiveWeights(double* first, double* second, double* third, double* fourth) {
  *first = 1, *second = 2, *third = 3, *fourth = 4;
  return 0;
}

TEST(CduLink, HandsOverTheCallersVariables) {
  platform::Provide("cdu", "fsWriteI", reinterpret_cast<void*>(&RecordWrite));
  platform::Provide("cdu", "fsWeights", reinterpret_cast<void*>(&GiveWeights));
  EXPECT_EQ(fsWriteI(0x0514, 7), 1);
  EXPECT_EQ(written, 0x0514 + 7);
  std::array<double, 4> weights{};
  // std::apply unpacks the array into four references, so the export writes straight into its
  // elements.
  EXPECT_EQ(std::apply(fsWeights, weights), 0);
  EXPECT_THAT(weights, testing::ElementsAre(1, 2, 3, 4));
}

TEST(CduLink, WithoutTheExportItFailsAndLeavesTheOutputsAlone) {
  platform::Provide("cdu", "fsReadL", nullptr);
  int32_t value = 5;
  EXPECT_EQ(fsReadL(0x1000, value), 2);
  EXPECT_EQ(value, 5);
}

}  // namespace
