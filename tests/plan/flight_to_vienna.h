// A flight from Frankfurt to Vienna with all cycles running, for what the pilots do beside it.
#pragma once

#include <string>
#include <vector>

#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

class FlightToVienna : public Unit {
 protected:
  using Keys = std::vector<std::string>;

  void Prepare() override { start.airports = {{50.0333, 8.5706, 364}, {48.1103, 16.5697, 600}}; }

  // The aircraft stands at the gate.
  void SetUp() override {
    Unit::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
    settings.InitBAlways = true;
    Press("INIT"), Press("R3"), Put("EDDF/LOWW", "R1"), Put("35", "L5"), Put("330", "L6");
    ShowPage("INITB"), Put("", "R1");
    Route({"WUR", "DKB", "MAH", "LNZ"});
    Press("F-PLN");
  }

  // "ERL>L2" stands for an entry and its key, "R@DKB" for the right key beside that waypoint.
  void Do(const Keys& keys) {
    for (const std::string& key : keys) {
      const size_t mark = key.find('>');
      const std::string name = KeyNamed(key.substr(mark + 1));
      Put(mark == std::string::npos ? "" : key.substr(0, mark), name);
    }
  }
  std::string KeyNamed(const std::string& key) {
    if (key.find('@') != 1) return key;
    for (int scrolled = 0; scrolled < 10; ++scrolled, Press("DOWN")) {
      for (int line = 1; line <= 5; ++line)
        if (Left(line) == key.substr(2)) return key[0] + std::to_string(line);
    }
    return key;
  }
  void DoOnSecondSide(const Keys& keys) {
    ForSecondSide([&] { Do(keys); });
  }

  // Before all legs of the plan on display, as it is confirmed.
  static void Route(const std::vector<std::string>& idents) {
    InsertFixes(idents);
    exec(Exec::confirm);
  }

  // The aircraft passes over the fix at its cruise level.
  void Overfly(const std::string& ident, double heading) {
    PlaceAircraft(Leg(ident).Lat, Leg(ident).Lon, heading, 33000);
    Pass(1);
  }

  // Enters a hold at the first fix, and stays in its first moment.
  void HoldAtWurzburg() {
    Press("F-PLN"), Put("", "L2"), Press("L3"), Press("EXEC");
    Overfly("WUR", 110);
    server->Put<int16_t>(offset::kPauseCommand, 1);
    ASSERT_TRUE(flight.HoldData.Active) << Plan();
  }

  static std::string Ahead() { return Plan(SetData.ActiveLeg); }
};
