// Tables of entries for the tests of a page: what is typed, at which key, and what the page and the scratchpad show.
#pragma once

#include <initializer_list>
#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

class EntrySteps : public Unit {
 protected:
  struct Step {
    std::string entry, key;  // "CLR" is the key of that name
    std::string shown;       // beside the key; "o" stands for the degree sign, "#" for an entry box
    std::string scratchpad = "";
  };

  void Check(std::initializer_list<Step> steps) {
    for (const Step& step : steps) {
      EmptyScratchpad();
      step.entry == "CLR" ? Press("CLR") : Type(step.entry);
      Press(step.key);
      Pass(0.3);
      EXPECT_EQ(Scratchpad(), step.scratchpad) << step.entry << " " << step.key;
      ShowPage(side.CurrentPage);
      const int line = step.key[1] - '0';
      EXPECT_EQ(Readable(step.key[0] == 'L' ? Left(line) : Right(line)), step.shown) << step.entry << " " << step.key;
    }
    EmptyScratchpad();
  }

  static std::string Readable(std::string text) {
    for (char& character : text) character = character == '\xB0' ? 'o' : character == kBox ? '#' : character;
    return text;
  }

  static void EmptyScratchpad() {
    side.ScratchText.clear();
    screen.MessageText.clear();
  }

  // From Frankfurt to Vienna at FL350.
  void PlanFlight() {
    Press("INIT");
    Press("R3");  // aligns the IRS
    EmptyScratchpad();
    Enter("EDDF/LOWW", "R1");
    Enter("350", "L6");
    InsertFixes({"SULUS", "OSPUL", "DKB", "SBG"});
    Press("EXEC");
    exec(Exec::confirm);
    Pass(2);
    EmptyScratchpad();
  }

  int Word(uint32_t offset) const { return server->Get<uint16_t>(offset); }
};
