#include "mcdu/common/trace.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "mcdu/common/files/record_files.h"
#include "mcdu/state/settings.h"
#include "platform/clock.h"
#include "platform/test_folder.h"

namespace {

TEST(Trace, ALineHasDateAndTime) {
  platform::TestFolder folder;
  platform::ByHand({2024, 5, 31}, 50709);
  WriteLog("STARTED");
  settings.ErrorLog = false;
  WriteLog("SILENT");
  settings.ErrorLog = true;
  platform::ByClock();
  EXPECT_EQ(ReadBytes("common_test.log"), "2024-05-31 14:05:09 STARTED\r\n");
  RouteLog("one");
  RouteLog("two");
  EXPECT_EQ(ReadBytes("routecomment.log"), "one\r\ntwo\r\n");
}

TEST(Trace, OnlyOrdinaryFilesWithContentExist) {
  platform::TestFolder folder;
  std::filesystem::create_directory("Data");
  for (const char* name : {"full", ".hidden", "Data\\*", "Data\\full"}) WriteBytes(name, "12345");
  WriteBytes("empty", "");
  for (const char* name : {"full", "FULL", "Data\\full"}) {
    EXPECT_TRUE(FileExists(name)) << name;
    EXPECT_EQ(FileSize(name), 5) << name;
  }
  for (const char* name : {"", "empty", "missing", "Data", "Data\\", ".hidden", "Data\\*", "f?ll", "Q:\\full"}) {
    EXPECT_FALSE(FileExists(name)) << name;
    EXPECT_EQ(FileSize(name), 0) << name;
  }
}

}  // namespace
