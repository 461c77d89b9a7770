#include "platform/library.h"

#include <gtest/gtest.h>

#include "platform/files.h"

namespace platform {
namespace {

TEST(Library, AProvidedFunctionAnswersToEveryFormOfItsName) {
  int function = 0;
  Provide("dravlink", "Dravlink_CLS", &function);
  EXPECT_EQ(Entry("Dravlink.dll", "_Dravlink_CLS@4"), &function);
  Provide("dravlink", "Dravlink_CLS", nullptr);
  EXPECT_EQ(Entry("Dravlink.dll", "_Dravlink_CLS@4"), nullptr);
}

TEST(Library, OnlyFilesBesideTheProgramAreLoaded) {
  EXPECT_GT(Length(OwnFolder() + "\\platform_test"), 0);
  EXPECT_EQ(Entry("c", "strlen"), nullptr);  // the system has a libc.so
  EXPECT_EQ(Entry("missing", "strlen"), nullptr);
}

}  // namespace
}  // namespace platform
