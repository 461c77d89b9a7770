// NAV DATA: lookups, and the waypoints that the pilot stores and deletes.
#include <filesystem>

#include "mcdu/common/files/record_files.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "platform/files.h"
#include "tests/full_disk.h"
#include "tests/system/system_pages.h"

namespace {

// Looks up records on the NAV DATA pages and stores, lists and deletes the pilot's own waypoints.
// An entry leads to the page for its kind of record, and a name that is not found leads back to
// the empty first page. Waypoints are filled in line by line and kept in cdu.sup when R6 is
// pressed. The last tests make that file fail to be written or read, and check that the list on
// the screen and the file on disk stay in step.
class NavDataPages : public WithoutLink {
 protected:
  // This fills in the name and position but does not save: the caller presses R6 itself, so a test
  // can put a failure between the two.
  void Define(const std::string& ident) {
    ShowPage("NAVDATA");
    Press("L1");
    Enter(ident, "L1");
    Enter("S4530", "L3");
    Enter("W00830", "R3");
  }
};

TEST_F(NavDataPages, EntriesFindTheirRecords) {
  struct Case {
    const char *page, *entry, *key, *shown;  // page, ident, class and scratchpad
  };
  // The rows build on each other and cannot change places: the second finds SULUS on its page
  // because the first looked it up, and the empty entry copies the name to the scratchpad. DKB
  // fails as a fix, yet is found later on the page for navaids.
  for (const Case& c : std::initializer_list<Case>{
           {"NAVDATA", "SULUS", "L1", "NAVDFIX SULUS  "},
           {"NAVDFIX", "", "L1", "NAVDFIX SULUS  SULUS"},
           {"NAVDFIX", "ANEKI", "L1", "NAVDFIX ANEKI  "},
           {"NAVDFIX", "", "R6", "NAVDFIX ANEKI  "},
           {"NAVDFIX", "DKB", "L1", "NAVDATA -----  "},
           {"NAVDATA", "MTR", "R1", "NAVDNAV MTR NDB LO "},
           {"NAVDNAV", "DKB", "L1", "NAVDNAV DKB VOR HI "},
           {"NAVDNAV", "", "R6", "NAVDNAV DKB VOR HI NOT ALLOWED"},
           {"NAVDATA", "", "R1", "NAVDATA -----  "},
           {"NAVDATA", "URIC", "L2", "NAVDICA LSZH  "},
           {"NAVDICA", "FURT", "L2", "NAVDICA EDDF  "},
           {"NAVDICA", "LSZH", "L2", "NAVDATA -----  "},
       }) {
    ShowPage(c.page);
    Put(c.entry, c.key);
    EXPECT_EQ(side.CurrentPage + " " + Left(1) + " " + Right(2) + " " + Scratchpad(), c.shown);
  }
}

TEST_F(NavDataPages, APositionOffTheEarthIsRefused) {
  ShowPage("NAVDATA");
  Press("L1");
  // Boxes mark a field that has to be filled.
  EXPECT_EQ(Left(1), std::string(5, kBox));
  Enter("HOME", "L1");
  for (const auto& [entry, key] : {std::pair{"N95", "L3"}, {"E200", "R3"}}) {
    Put(entry, key);
    EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  }
  // A good latitude after the refused one shows that the field still takes an entry, but the
  // longitude is still open.
  Put("N50", "L3");
  Press("R6");
  EXPECT_EQ(Left(1) + Left(4) + Right(6), "HOME") << "no variation, no SAVE";
}

TEST_F(NavDataPages, APositionIsTypedAsOnTheFlightPlanAndAnyOtherLeavesIt) {
  ShowPage("NAVDATA");
  Press("L1");
  Put("N4530.5", "L3"), Put("W00845.2", "R3");
  // These have too few digits, a sign after the letter, or a longitude with two digits of degrees
  // where three are needed. The position typed before must survive all of them.
  for (const auto& [entry, key] : {std::pair{"N453", "L3"}, {"N4", "L3"}, {"N-4530", "L3"}, {"E0845", "R3"}}) {
    Put(entry, key);
    EXPECT_EQ(Scratchpad(), "NOT ALLOWED") << entry;
  }
  // Minutes become parts of a degree, so N4530.5 is about 45.5083. West is negative, so W00845.2
  // is about -8.7533.
  EXPECT_DOUBLE_EQ(navdata.SupNavaids[0].Lat, 45 + 30.5 / 60);
  EXPECT_DOUBLE_EQ(navdata.SupNavaids[0].Lon, -(8 + 45.2 / 60));
}

TEST_F(NavDataPages, TheSummaryDeletesStoredWaypointsAlone) {
  for (const char* ident : {"ZULU", "PBD01", "ALPHA", "MIKE", "BRAVO"}) Define(ident), Press("R6");
  // Of these names in the plan only PBD01, letters with a two-digit number, is listed as
  // temporary. Altitudes, runways, a three-digit number and a plain navaid are left out.
  for (const char* ident : {"PBD01", "[1200", "(3000)", "RW250", "DF300", "PBD001", "DKB"})
    plan.FlightLegs[plan.FlightLegs.Add(ClearedLeg())].Ident = ident;
  Keys({"L6", "R5"});
  const auto listed = [this] { return Left(1) + " " + Left(2) + " " + Left(3) + " " + Left(4) + " " + Left(5); };
  EXPECT_EQ(SmallLeft(1) + SmallLeft(2) + SmallLeft(3), "   TEMPORARY   SUPPLEMENTARY");
  // The first line is the temporary waypoint, which R1 must not delete, although a stored one has
  // the same name. The stored ones follow in alphabetical order, so ZULU falls on the second page.
  Press("R1");
  EXPECT_EQ(listed(), "PBD01 ALPHA BRAVO MIKE PBD01");
  Press("NEXT PAGE");
  EXPECT_EQ(listed(), "ZULU    ");
  Press("R1");
  EXPECT_EQ(listed(), "PBD01 ALPHA BRAVO MIKE PBD01") << "the second page is gone";
}

TEST_F(NavDataPages, WhatCannotBeWrittenIsNeitherStoredNorDeleted) {
  Define("FIRST"), Press("R6");
  Define("HOME");
  // Writing fails from here to the end of the test. FIRST was saved before it, so there is a
  // stored waypoint whose deletion can fail.
  const FullDisk full;
  Press("R6");
  EXPECT_EQ(Left(1) + Scratchpad(), "HOMENOT ALLOWED");
  Keys({"L6", "R5", "R1"}), Pass(1);
  EXPECT_EQ(Left(1) + Left(2) + Scratchpad(), "FIRSTNOT ALLOWED");
}

// As on a share that comes up after the unit. No right of access would stop a test that runs as root.
class UnreadWaypoints : public NavDataPages {
 protected:
  // An earlier session stores a waypoint. Its file is then moved away and a link to a file that
  // does not exist takes its place, so the unit under test starts without being able to read it.
  void Prepare() override {
    simulatorRuns = false;
    SessionBefore([this] {
      Define("FIRST"), Press("R6");
      std::filesystem::rename(File(), "share.sup");
      std::filesystem::create_symlink(folder.Path() / "down.sup", File());
    });
  }
  static std::string File() { return platform::Native(navdata.NavDir + "cdu.sup"); }
};

TEST_F(UnreadWaypoints, AreNotReplaced) {
  // The link goes first, so that the copy becomes a plain file under this name. The unit has not
  // read FIRST, and saving HOME now would write a list without it, so the save is refused and the
  // file must stay the same byte for byte.
  std::filesystem::remove(File());
  std::filesystem::copy("share.sup", File());
  Define("HOME"), Press("R6");
  EXPECT_EQ(Left(1) + Scratchpad(), "HOMENOT ALLOWED");
  EXPECT_EQ(ReadBytes(navdata.NavDir + "cdu.sup"), ReadFile("share.sup"));
}

}  // namespace
