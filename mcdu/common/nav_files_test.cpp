/*
 * Checks that the navigation lists end in a blank element after reading, whatever the length of
 * the file, and that stored navaids return unchanged.
 */
#include "mcdu/common/nav_files.h"

#include <gtest/gtest.h>

#include "mcdu/common/record_files.h"
#include "mcdu/lifecycle/state.h"
#include "platform/test_folder.h"

namespace {

class NavFiles : public testing::Test {
 protected:
  // With an empty folder name the files are looked up in the current folder.
  NavFiles() { lifecycle.NavDir.clear(); }

  platform::TestFolder folder;
};

TEST_F(NavFiles, ABlankElementFollowsTheRecords) {
  // Indices 0 to 9, so ten records of 74 bytes.
  List<NavaidRec> navaids(9);
  navaids[0].Ident = "DUMMY";
  navaids[9].Ident = "RID";
  const std::string bytes = PackAll(navaids);
  ASSERT_EQ(bytes.size(), 740u);

  struct Case {
    size_t extra;
    int last;
  };
  // The size over 74 is rounded, halves to even: 10.5 gives 10 records, 10.51 gives 11 and 11.5
  // gives 12.
  for (const Case& c : {Case{0, 10}, Case{37, 10}, Case{38, 11}, Case{74 + 37, 12}}) {
    WriteBytes("cdu.nav", bytes + std::string(c.extra, 'X'));
    ReadNavaids();
    EXPECT_EQ(lifecycle.Navaids.Last(), c.last) << c.extra;
    EXPECT_EQ(lifecycle.Navaids[0].Ident, "DUMMY");
    EXPECT_EQ(lifecycle.Navaids[9].Ident, "RID");
    EXPECT_TRUE(lifecycle.Navaids[c.last].Ident.Blank());
  }
}

TEST_F(NavFiles, MissingFilesGiveOneBlankElement) {
  // Filled beforehand, so that reading has to empty them.
  lifecycle.Navaids.Resize(5);
  lifecycle.Runways.Resize(5);
  ReadNavaids();
  ReadRunways();
  ReadSupNavaids();
  EXPECT_TRUE(lifecycle.Navaids.Empty());
  EXPECT_TRUE(lifecycle.Runways.Empty());
  EXPECT_TRUE(lifecycle.SupNavaids.Empty());
}

TEST_F(NavFiles, StoredNavaidsComeBackWithTheWorkEntry) {
  lifecycle.SupNavaids.Clear();
  lifecycle.SupNavaids[0].Ident = "\b\b\b\b\b";
  NavaidRec stored;
  stored.Ident = "HOME1";
  stored.Lat = 49.5;
  lifecycle.SupNavaids.Add(stored);
  EXPECT_TRUE(WriteSupNavaids());
  // Emptied so that what follows can only come from the file.
  lifecycle.SupNavaids.Clear();
  ReadSupNavaids();
  EXPECT_EQ(lifecycle.SupNavaids[0].Ident.First(), kBox);
  EXPECT_EQ(lifecycle.SupNavaids[1].Ident, "HOME1");
  EXPECT_EQ(lifecycle.SupNavaids[1].Lat, 49.5);
}

}  // namespace
