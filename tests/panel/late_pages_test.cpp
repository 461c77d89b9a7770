// Keys that wait, for the simulator or until their answer has been read, and a pilot who goes on after half a second.
#include <functional>

#include "mcdu/common/unit.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/process.h"
#include "tests/rig.h"

namespace {

class LatePages : public Unit {
 protected:
  // The key is still at work when the pilot goes on.
  void PressAnd(const std::string& key, const std::function<void()>& goOn) {
    bool atWork = true, gone = false;
    platform::Timer hand([&] {
      hand.Enable(false);
      gone = atWork;
      goOn();
    });
    hand.Interval(500);
    hand.Enable(true);
    Press(key);
    atWork = false;
    EXPECT_TRUE(gone) << key << " does not wait";
    Pass(3);
  }
};

TEST_F(LatePages, LeaveThePilotWhereHeHasGoneAndWhatHeTypes) {
  const struct {
    const char *page, *entry, *key;
  } cases[] = {{"SETTING", "", "R1"}, {"SETTING", "", "R5"}, {"NAVDFXS", "", "R6"},  {"LOADSAV", "", "L4"},
               {"LOADSAV", "", "L5"}, {"LOADSAV", "", "R1"}, {"INIT", "CLR", "L1"},  {"ROUTE", "CLR", "L2"},
               {"QSETPOS", "", "L1"}, {"FREQ", "199", "L6"}, {"INITB", "15", "R2"},  {"FREQ", "FFM", "L1"},
               {"SETPOS", "", "R6"},  {"MODEL", "", "L1"},   {"TAKEOFF", "60", "R4"}};
  platform::ReadMappings("platform.txt");
  settings.ShowComXpdr = true;
  for (const auto& [page, entry, key] : cases) {
    SCOPED_TRACE(std::string(page) + " " + key);
    ShowPage(page);
    navdata.SupNavaids[0].Ident = "OWN";
    navdata.SupNavaids[0].Lat = navdata.SupNavaids[0].Lon = 50;
    side.ScratchText.clear();
    std::string(entry) == "CLR" ? AskToDelete() : Type(entry);
    PressAnd(key, [&] { Press("DATA"), Type("DKB"); });
    EXPECT_EQ(side.CurrentPage + " " + Title(), "DATA DATA INDEX");
    EXPECT_EQ(Scratchpad(), "DKB");
    Press("CLR"), Press("CLR"), Press("CLR");
  }
}

TEST_F(LatePages, AnAnswerPutsNoOldTextBesideTheKeysOfANewPage) {
  Press("INIT"), Enter("EDDF/LSZH", "R1");
  settings.ShowComXpdr = true;
  Press("RAD NAV"), Type("199");
  platform::Timer hand([&] { hand.Enable(false), Press("L2"); });
  hand.Interval(1200);  // the answer has gone
  hand.Enable(true);
  PressAnd("L6", [&] { Press("F-PLN"), Type("DKB"); });
  EXPECT_EQ(Plan(), "DKB --- LSZH ");
}

TEST_F(LatePages, ARouteEnteredWhileTheOldOneIsReportedFlushedIsLoaded) {
  Press("INIT"), AskToDelete();
  PressAnd("L1", [&] { Enter("EDDFLSZH1", "L1"); });
  EXPECT_EQ(Right(1), "EDDF/LSZH");
}

// The family's programs get a second for the new height, but the pilot does not wait for them.
TEST_F(LatePages, ANewFlightIsEnteredAtOnceAfterAnotherThrustReductionHeight) {
  settings.DataDir = platform::CurrentFolder() + "\\";
  Press("INIT"), Enter("EDDF/LSZH", "R1");
  ShowPage("N1"), Enter("2000", "R1"), Pass(2);
  SetData.FlightBegun = 1;
  Press("INIT"), Type("EDDMLSZH");
  const float before = platform::SecondsOfDay();
  Press("R1");
  EXPECT_EQ(platform::SecondsOfDay(), before);
  EXPECT_EQ(Right(1), "EDDM/LSZH");
}

}  // namespace
