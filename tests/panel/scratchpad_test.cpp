// The scratchpad keys.
#include <gtest/gtest.h>

#include <sstream>

#include "mcdu/common/unit.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "tests/panel/slips_at_the_keys.h"
#include "tests/rig.h"

namespace {

class ScratchpadKeys : public Unit {
 protected:
  struct Case {
    std::string before;
    std::string keys;  // by their legends, with blanks between them
    std::string after;
  };

  void Check(const std::vector<Case>& cases) {
    for (const Case& c : cases) {
      side.ScratchText = c.before;
      screen.LastScratchKey = 0;
      std::istringstream keys(c.keys);
      for (std::string key; keys >> key;) Press(key);
      EXPECT_EQ(side.ScratchText, c.after) << "'" << c.before << "' and " << c.keys;
    }
  }
};

TEST_F(ScratchpadKeys, TakesEntriesAndGivesWayToThem) {
  Press("DATA");
  Check({
      {"", "D K B 2 5 / . 0 - +", "DKB25/.0-+"},
      // CLR takes the last character, a whole message or word, and on an empty line asks to delete a value.
      {"EDDF", "CLR", "EDD"},
      {"EDDF  ", "CLR", "EDD"},
      {"NOT IN DATABASE", "CLR", ""},
      {"OVFY", "CLR", ""},
      {"", "CLR", "CLR"},
      // The next entry takes its place, and CLR takes it back.
      {"", "CLR CLR", ""},
      {"", "CLR CLR B", "B"},
      {"", "CLR B", "B"},
      {"", "CLR 1 1 2 / 2 8", "112/28"},
      {"", "CLR -", "-"},
      {"", "CLR .", "."},
      {"", "CLR OVFY", "OVFY"},
      {"", "C L R B", "CLRB"},  // typed letters ask for nothing
      // An entry takes the place of a message.
      {"NOT IN DATABASE", "A", "A"},
      {"*USING RESERVE FUEL*", "7", "7"},
      {"DELETE ", "A", "A"},
      {"EDDF", "OVFY", "OVFY"},
  });
}

TEST_F(ScratchpadKeys, HasABlankAndASignKeyOnOtherKeypads) {
  Press("DATA");
  settings.ThalesKeyboardOn = true;
  Form_Resize();
  Check({
      {"", "A SP B", "A B"},
      {"", "A SP B C", "C"},  // what holds a blank counts as a message
      {"", "A /", "A/"},
      {"", "+/-", "+"},
      {"25", "+/-", "25+"},
      {"25+", "+/-", "25-"},
      {"25-", "+/-", "25+"},
      {"", "CLR +/-", "+"},
      {"", "CLR SP", " "},
  });
}

TEST_F(ScratchpadKeys, AStandingMessageComesBackUntilItIsCleared) {
  Press("DATA");
  screen.MessageText = "&amNAV ACCUR UPGRAD";
  Pass(0.3);
  EXPECT_EQ(side.ScratchText, screen.MessageText);

  Press("A");
  EXPECT_EQ(side.ScratchText, "A");
  side.ScratchText.clear();  // as a line-select key takes it
  Pass(0.3);
  EXPECT_EQ(side.ScratchText, "&amNAV ACCUR UPGRAD");

  Press("CLR");
  Pass(0.3);
  EXPECT_EQ(side.ScratchText, "");
}

TEST_F(ScratchpadKeys, SlipsAreMendedOnThePanel) {
  CheckSlipsAtTheKeys([this](const std::string& key) { Press(key), Pass(0.5); });
}

TEST_F(ScratchpadKeys, SlipsAreMendedOnThePcsKeyboard) {
  constexpr int kBackspace = 0x08, kDown = 0x28, kF1 = 0x70, kF4 = 0x73, kF6 = 0x75;
  CheckSlipsAtTheKeys([this](const std::string& key) {
    if (key == "INIT" || key == "F-PLN") {
      Form_KeyDown(key == "INIT" ? kF4 : kF6, kCtrl);
    } else if (key.size() == 2) {
      Form_KeyDown(kF1 + key[1] - '1', 0);
    } else {
      Form_KeyDown(key == "CLR" ? kBackspace : key == "DOWN" ? kDown : key[0], 0);
    }
    Pass(0.5);
  });
}

}  // namespace
