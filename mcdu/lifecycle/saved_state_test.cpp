/*
 * Checks that what a session saves comes back in the next one, and that damaged, foreign or older
 * files are handled. The tests share the program's global state, so the fixture resets it before
 * and after each of them. A test usually sets values, saves, or writes a file by hand, then reads
 * the files into blank state, so that what it finds there comes from the files.
 */
#include "mcdu/lifecycle/saved_state.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/test_folder.h"
#include "tests/fresh_state.h"
#include "tests/full_disk.h"

namespace {

class SavedState : public testing::Test {
 protected:
  // The member folder is made before this body runs and goes after the destructor's body, so both
  // restarts happen while it exists.
  SavedState() {
    Restart();
    platform::MakeFolder("Data");
  }
  ~SavedState() { Restart(); }

  static void Restart() {
    ForgetState();
    // SaveSettings returns without writing anything while this is off.
    session.StartupDone = true;
    lifecycle = {};
    labels = {};
    SetData = {};
    CduData = {};
    navdata.NavDir = platform::CurrentFolder() + "\\Data\\";
  }

  platform::TestFolder folder;
};

TEST_F(SavedState, AllButTheClockOffsetComesBack) {
  SetData.OrigIcao = "DKBA";
  SetData.ClockOffset = 3600;
  SetData.Brightness = 0.5;
  SetData.WeightUnits = true;
  SetData.PresetTable[10] = 7;
  flight.HoldData.Fix = "DKB";
  settings.FullText.FullHeight = 12;
  plan.FlightLegs.Resize(3);
  plan.FlightLegs[3].Ident = "TANGO";
  SaveSettings();
  // The saving runs inside WithOwnPlan, which must leave the plan as it was.
  EXPECT_EQ(plan.FlightLegs.Last(), 3);
  // ReadSettings sets the offset to 0, so the expected bytes need it at 0 too. They are taken
  // after the saving, which itself changes SetData: it fills in Hold and Tag.
  SetData.ClockOffset = 0;
  const std::string before = Pack(SetData);

  Restart();
  ReadSettings();
  ReadFullText();
  EXPECT_EQ(Pack(SetData), before);
  EXPECT_EQ(SetData.Hold.Fix, "DKB");
  EXPECT_FALSE(lifecycle.SettingsReset);
  EXPECT_TRUE(CduData.WeightInKg);
  EXPECT_EQ(settings.FullText.FullHeight, 12);
  // Four elements and two airports make six records of 119 bytes, 714 in all.
  EXPECT_EQ(FileSize("Data\\cdu.rou"), 6 * 119);  // element 0, three legs, origin and destination
}

TEST_F(SavedState, ARecordThatIsNotOursIsDroppedAndTheFileStays) {
  SetDataRec record;
  record.Tag = "C";
  record.OrigIcao = "DKBA";
  const std::string good = Pack(record);
  struct Case {
    std::string bytes;
    bool reset;
    std::string origin;
  };
  // A record cut to 20 bytes is still ours and keeps its origin. One byte too many, a small c as
  // the tag or an empty file each cause a reset.
  for (const Case& test : std::initializer_list<Case>{{good, false, "DKBA"},
                                                      {good.substr(0, 20), false, "DKBA"},
                                                      {good + "x", true, ""},
                                                      {"c" + good.substr(1), true, ""},
                                                      {"", true, ""}}) {
    SCOPED_TRACE(test.bytes.size());
    Restart();
    WriteBytes("mcdu.set", test.bytes);
    ReadSettings();
    EXPECT_EQ(lifecycle.SettingsReset, test.reset);
    EXPECT_EQ(SetData.OrigIcao, test.origin);
    EXPECT_EQ(SetData.Tag, "C");
    EXPECT_EQ(SetData.Brightness, 1);
    // Reading leaves the file alone even when the record is dropped; the saving below brings every
    // case to the full length.
    EXPECT_EQ(ReadBytes("mcdu.set"), test.bytes);
    SaveSettings();
    EXPECT_EQ(FileSize("mcdu.set"), 609);
  }
}

TEST_F(SavedState, AFullDiskKeepsTheOldFiles) {
  SetData.OrigIcao = "DKBA";
  SaveSettings();
  const std::string before = ReadBytes("mcdu.set");
  SetData.OrigIcao = "XXXX";
  {
    // The disk lasts for this block, so it covers the second saving and not the first.
    FullDisk disk;
    SaveSettings();
  }
  // Compares all the bytes, so a file written in part would fail as well as one with the new
  // origin.
  EXPECT_EQ(ReadBytes("mcdu.set"), before);
}

TEST_F(SavedState, TheSecondWindowKeepsItsPlace) {
  platform::Window window;
  ScreenFields fields(window, ScreenFields::Lines::second);
  labels.SecondFields = &fields;
  window.Top(300.5);
  window.Left(-150);
  SaveSettings();
  // The place is kept in whole numbers, and 300.5 becomes 300. A negative place is valid.
  EXPECT_EQ(SetData.MaxTop, 300);
  EXPECT_EQ(SetData.MaxLeft, -150);

  window.WindowState(platform::State::minimised);
  window.Left(0);
  // A minimised window is passed over, so the -150 of the first saving stays and the 0 is not
  // taken.
  SaveSettings();
  EXPECT_EQ(SetData.MaxLeft, -150);
}

TEST_F(SavedState, TheSecondWindowsTextStandsAsItWasLeftAndInTheWindow) {
  const FullTextRec usual{.FullTop = 1112, .FullLeft = 570, .FullWidth = 6320, .FullOffset = 980};
  const FullTextRec moved{.FullTop = 1162, .FullLeft = 620, .FullWidth = 6270, .FullOffset = 990};
  FullTextRec stretched = usual;
  stretched.FullWidth = 17569;  // an older version's, in a window of 1400 pixels
  // An empty file and a blank record both give the standard geometry. The moved text ends at 620 +
  // 6270 = 6890, just where the standard one does, and is kept; the stretched one would end at 570
  // + 17569 = 18139, so its left edge and width are replaced.
  const std::pair<std::string, FullTextRec> cases[] = {
      {"", usual}, {Pack(FullTextRec{}), usual}, {Pack(moved), moved}, {Pack(stretched), usual}};
  for (const auto& [file, text] : cases) {
    Restart();
    WriteBytes("Data\\torvex.max", file);
    ReadFullText();
    EXPECT_EQ(Pack(settings.FullText), Pack(text));
  }
}

}  // namespace
