// A pilot's first steps, with the slips that he makes, on the keys of any unit.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <sstream>
#include <string>

#include "mcdu/labels/screen_fields.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "platform/loop.h"

// At the gate, where the aircraft asks for its position. press takes a legend of the panel, presses the key on the unit
// that is tested and waits for half a second.
inline void CheckSlipsAtTheKeys(const std::function<void(const std::string& key)>& press) {
  constexpr char kStanding[] = "the standing message";
  platform::Run([] { return !screen.MessageText.empty(); });
  struct Step {
    std::string keys;  // with blanks between them
    std::string scratchpad;
    int line = 0;  // at the left
    std::string shown = "";
  };
  const Step steps[] = {
      {"INIT", kStanding},
      // What is typed is mended character by character, and the message is back when nothing of it is left.
      {"E D D F L S Z G CLR", "EDDFLSZ"},
      {"H 1 L1", kStanding, 1, "EDDFLSZH1"},
      {"3 CLR", kStanding},
      // The answer to an entry goes with the next key.
      {"A B C L5", "NOT ALLOWED"},
      {"3 0 L5", kStanding, 5, "30"},
      {"A B C L5", "NOT ALLOWED"},
      {"CLR", kStanding},
      {"9 9 9 L6", "ENTRY OUT OF RANGE"},
      {"2 4 0", "240"},
      {"L6", kStanding, 6, "FL240/-32\xB0"},
      {"9 9 9 L6", "ENTRY OUT OF RANGE"},
      {"F-PLN", kStanding},
      {"Q Q Q L2", "*NOT IN DATA BASE*"},
      {"A CLR", kStanding},
      {"Q Q Q L2", "*NOT IN DATA BASE*"},
      {"DOWN", kStanding},
      // It is cleared by itself, and then the key deletes.
      {"CLR", ""},
      {"CLR", "CLR"},
      {"CLR", ""},
  };
  for (const Step& step : steps) {
    std::istringstream keys(step.keys);
    for (std::string key; keys >> key;) press(key);
    const bool standing = step.scratchpad == kStanding;
    EXPECT_EQ(side.ScratchText, standing ? screen.MessageText : step.scratchpad) << step.keys;
    EXPECT_TRUE(!standing || !screen.MessageText.empty()) << step.keys;
    EXPECT_EQ(step.line == 0 ? "" : ShownText(&ScreenFields::tl, step.line), step.shown) << step.keys;
  }
}
