// The unit for the tests that try to break it. It lives on after an exception and only traces it; here that fails the
// test.
#pragma once

#include <string>

#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/pages/state.h"
#include "mcdu/setup/stored_flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/process.h"
#include "tests/mutator.h"
#include "tests/rig.h"

class AbusedUnit : public Unit, protected Mutator {
 protected:
  void SetUp() override {
    platform::OnFailure([](const std::exception& failure) { ADD_FAILURE() << failure.what(); });
    Unit::SetUp();
    platform::ReadMappings("platform.txt");
    session.SimFolder = session.FsPath = "C:\\SIM\\";
    settings.DataDir = platform::CurrentFolder() + "\\";
  }
  void TearDown() override {
    CheckTrace();
    Unit::TearDown();
    platform::OnFailure(nullptr);
  }

  static void Put(const std::string& page, const std::string& entry, int lineKey) {
    screen.MenuState[1] = 1;  // without the system that has them there would be no pages
    ShowPage(page);
    side.ScratchText = entry;
    bl_Click(lineKey);
  }

  // Its keys end the unit and switch computers off.
  static void LeaveExitPage() {
    for (std::string* page : {&side.CurrentPage, &otherSide.CurrentPage})
      if (*page == "EXTSHUT") *page = "MENU";
  }

  // Between two handlers: nothing is left half done, and the flight could be saved and loaded again.
  static void CheckState() {
    ASSERT_FALSE(pages.PageBusy || screen.SecondSide || routes.CoRouteLoading);
    ASSERT_TRUE(IsFlyable(SetData)) << SetData.OrigIcao.Str() << SetData.DestIcao.Str();
    for (const List<LegRec>* legs : {&plan.FlightLegs, &plan.MissedLegs, &plan.AltnLegs, &plan.SecLegs})
      ASSERT_TRUE(IsFlyable(*legs)) << Described(*legs);
  }

  // Then empties the logs, which a long run would make huge.
  void CheckTrace() {
    constexpr size_t kStamp = sizeof "2026-05-01 12:00:00";
    const std::string name = platform::ExecutableName() + ".log";
    platform::TextIn trace;
    trace.Open(name);
    for (std::string line; trace.Line(line);) {
      const std::string_view text = std::string_view(line).substr(std::min(kStamp, line.size()));
      EXPECT_FALSE(text.starts_with("page ") || text.starts_with("failure: ")) << line;
    }
    for (const char* log : {name.c_str(), "routecomment.log", "sfs.txt"}) platform::Delete(log);
  }

 private:
  static std::string Described(const List<LegRec>& legs) {
    testing::Message text;
    for (int i = 0; i <= legs.Last(); ++i) {
      const LegRec& leg = legs[i];
      text << leg.Ident.Str();
      for (const double value :
           std::initializer_list<double>{leg.Lat, leg.Lon, leg.Heading, leg.Course, leg.Dme, leg.AltCstr, leg.MagVar})
        text << " " << value;
      text << "\n";
    }
    return text.GetString();
  }
};
