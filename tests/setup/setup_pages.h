// For the tests of presets, sessions and position setting: a unit with a shared data folder, its own, in a world of two
// airports where the compass is off by some degrees.
#pragma once

#include "mcdu/state/aircraft.h"
#include "mcdu/state/settings.h"
#include "platform/files.h"
#include "tests/system/system_pages.h"

class SetupPages : public SystemPages {
 protected:
  void Prepare() override {
    start.airports = {{50.0333, 8.5706, 364}, {47.4581, 8.5480, 1416}};
    start.variation = 3;
  }
  void SetUp() override {
    SystemPages::SetUp();
    settings.DataDir = platform::CurrentFolder() + "\\";
  }

  void Presets() {
    ShowPage("MENU");
    Keys({"INIT", "INIT"});
    side.ScratchText.clear();
  }

  // From Frankfurt to Vienna by Sulus.
  void EnterFlight() {
    Press("INIT");
    Put("EDDF/LOWW", "R1"), Put("350", "L6"), Put("30", "L5"), Put("EDDM", "L2");
    Press("F-PLN"), Pass(1);
    Put("SULUS", "L2");
    Press("EXEC"), Pass(1);
  }

  // Takes the aircraft to the longest runway of Zurich.
  void GoToZurich() {
    ShowPage("POS");
    Press("R5"), Put("LSZH", "L1"), Keys({"L3", "L1", "R6"}), Pass(1);
  }
};
