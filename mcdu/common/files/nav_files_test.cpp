/*
 * Checks how the navigation files turn into lists: where the blank element ends up, what missing
 * files give, and that stored navaids survive a write and a read. NavDir is empty, so the readers
 * use the bare file names that the tests write.
 */
#include "mcdu/common/files/nav_files.h"

#include <gtest/gtest.h>

#include "mcdu/common/files/record_files.h"
#include "mcdu/state/navdata.h"
#include "platform/test_folder.h"

namespace {

class NavFiles : public testing::Test {
 protected:
  NavFiles() { navdata.NavDir.clear(); }

  platform::TestFolder folder;
};

TEST_F(NavFiles, ABlankElementFollowsTheRecords) {
  // Elements 0 to 9, so ten records of 74 bytes.
  List<NavaidRec> navaids(9);
  navaids[0].Ident = "DUMMY";
  navaids[9].Ident = "RID";
  const std::string bytes = PackAll(navaids);
  ASSERT_EQ(bytes.size(), 740u);

  struct Case {
    size_t extra;
    int last;
  };
  // Exactly half a record rounds to the even count: 777 / 74 = 10.5 gives 10, but 851 / 74 = 11.5
  // gives 12. With 38 bytes more, the count is 11, though the incomplete record itself stays
  // blank.
  for (const Case& c : {Case{0, 10}, Case{37, 10}, Case{38, 11}, Case{74 + 37, 12}}) {
    WriteBytes("cdu.nav", bytes + std::string(c.extra, 'X'));
    ReadNavaids();
    EXPECT_EQ(navdata.Navaids.Last(), c.last) << c.extra;
    EXPECT_EQ(navdata.Navaids[0].Ident, "DUMMY");
    EXPECT_EQ(navdata.Navaids[9].Ident, "RID");
    EXPECT_TRUE(navdata.Navaids[c.last].Ident.Blank());
  }
}

TEST_F(NavFiles, MissingFilesGiveOneBlankElement) {
  // Filled first, so that the reads have something to replace.
  navdata.Navaids.Resize(5);
  navdata.Runways.Resize(5);
  ReadNavaids();
  ReadRunways();
  ReadSupNavaids();
  EXPECT_TRUE(navdata.Navaids.Empty());
  EXPECT_TRUE(navdata.Runways.Empty());
  EXPECT_TRUE(navdata.SupNavaids.Empty());
}

TEST_F(NavFiles, StoredNavaidsComeBackWithTheWorkEntry) {
  navdata.SupNavaids.Clear();
  navdata.SupNavaids[0].Ident = "\b\b\b\b\b";
  NavaidRec stored;
  stored.Ident = "HOME1";
  stored.Lat = 49.5;
  navdata.SupNavaids.Add(stored);
  // The new folder holds no such file, so the write goes ahead whatever was read before.
  EXPECT_TRUE(WriteSupNavaids());
  navdata.SupNavaids.Clear();
  ReadSupNavaids();
  EXPECT_EQ(navdata.SupNavaids[0].Ident.First(), kBox);
  EXPECT_EQ(navdata.SupNavaids[1].Ident, "HOME1");
  EXPECT_EQ(navdata.SupNavaids[1].Lat, 49.5);
}

}  // namespace
