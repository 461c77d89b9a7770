// Drives the whole unit as a pilot does: keys of the panel, texts on the screen, time that passes, an aircraft in the
// stand-in simulator. It runs without a display, in a folder of its own with the sample data, and the clock moves by
// hand, so a minute takes a moment.
//
//   TEST_F(Unit, AnIdentTypedOnLegsIsInsertedAboveItsRow) {
//     Press("F-PLN");
//     Type("DKB");
//     Press("L3");
//     EXPECT_EQ(Left(3), "DKB");
//   }
#pragma once

#include <gmock/gmock.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "mcdu/labels/screen_fields.h"
#include "mcdu/state/records.h"
#include "platform/loop.h"
#include "platform/test_folder.h"
#include "simulator/aircraft.h"
#include "simulator/offset_server.h"

std::string Plan(int from = 1);               // idents of the plan in use: "WUR DKB --- LOWW "
const LegRec& Leg(const std::string& ident);  // its first leg of that name; the test fails without one

// Puts the fixes in this order before all legs of the plan in use, whatever page is shown. Confirms nothing.
void InsertFixes(const std::vector<std::string>& idents);

// Each test runs in a process of its own, as ctest does it: the unit starts once a process.
class Unit : public testing::Test {
 protected:
  // The aircraft stands at Frankfurt. The unit has started and, with the simulator there, its first system is selected.
  void SetUp() override;
  void TearDown() override;

  virtual void Prepare() {}          // before the unit starts: files, settings, no simulator
  virtual void PrepareAircraft() {}  // the simulator runs, the unit not yet; not called for the session before
  // From Prepare: the unit runs in a process of its own, does what it is told and shuts down. What it leaves in the
  // folder is what the unit of the test begins with.
  void SessionBefore(const std::function<void()>& steps);

  void WriteFile(const std::string& name, const std::string& text) const;  // in the unit's folder, CR LF for each "\n"
  std::string ReadFile(const std::string& name) const;                     // "" for a missing one

  void Press(const std::string& key);  // by its legend: "L1" to "R6", "INIT", "F-PLN", "CLR"; see frmCDU::Press
  void Type(const std::string& text);  // letter by letter, on the panel's keys
  void Enter(const std::string& text, const std::string& lineKey);  // types it and presses the line-select key
  void Put(const std::string& entry, const std::string& lineKey);   // the same at once, in place of what stood there
  void AskToDelete();                      // presses CLR until the next line-select key deletes
  void Clear(const std::string& lineKey);  // the same, then that key
  void Departures();                       // opens SID with its runways
  void Arrivals();                         // opens STAR with its approaches
  void Choose(const std::string& name);    // scrolls a list of SID or STAR to the entry and presses the key beside it
  void Pass(double seconds);               // everything goes on meanwhile, the aircraft too
  // In flight; deg, ft, kt.
  void PlaceAircraft(double latitude, double longitude, double heading, double altitude, double speed = 280);

  // What the screen shows, trailing blanks removed.
  std::string Title() const;
  std::string Left(int line) const { return ShownText(&ScreenFields::tl, line); }
  std::string Right(int line) const { return ShownText(&ScreenFields::tr, line); }
  std::string SmallLeft(int line) const { return ShownText(&ScreenFields::sl, line); }
  std::string SmallRight(int line) const { return ShownText(&ScreenFields::sr, line); }
  std::string Scratchpad() const;
  std::string Screen() const;  // all of it, for messages of failed tests

  bool simulatorRuns = true;                      // Prepare may clear it
  simulator::Start start;                         // where the aircraft begins
  std::unique_ptr<simulator::TestServer> server;  // with the log of every write
  std::unique_ptr<simulator::Aircraft> standIn;
  platform::TestFolder folder;

  void StartSimulator();  // Prepare has left it out: it comes after the unit

 private:
  void Start();
  platform::Timer flying{[this] { standIn->Pass(0.1); }};
};
