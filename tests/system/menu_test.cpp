// MCDU MENU: the systems that share the unit, and its locked entries.
#include <gtest/gtest.h>

#include "mcdu/common/unit.h"
#include "mcdu/panel/face/lamps.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "platform/trust.h"
#include "tests/rig.h"

namespace {

// Tests the menu from which the pilot picks a system, and the locked entries behind it. Selecting
// takes time, so the tests press a line key, let time pass and read the state in brackets beside
// the system's name. The lock depends on the time since the start, on the number of presses of the
// menu key and, if one is set, on a password. The last tests use the entries behind the lock, to
// end the program and to write values into the simulator.
class Menu : public Unit {
 protected:
  // The scratchpad is set directly and not typed, so the default also clears whatever stood there
  // before the key reads it.
  void PressMenu(const std::string& password = "") {
    side.ScratchText = password;
    Press("MCDU MENU");
  }
};

// Without the simulator no system is selected at the start, so the prompt for one can be seen.
class MenuAtStart : public Unit {
  void Prepare() override { simulatorRuns = false; }
};

TEST_F(MenuAtStart, PromptsUntilASystemAnswers) {
  Pass(0.2);
  EXPECT_EQ(Scratchpad(), "SELECT DESIRED SYSTEM");
  Press("L1");
  Pass(1);
  EXPECT_EQ(Left(1), "<FMGC (SEL)");
  EXPECT_EQ(Scratchpad(), "WAIT FOR SYS RESPONSE");
  Press("L1");  // does not begin again
  Pass(3);
  EXPECT_EQ(Left(1), "<FMGC");
  EXPECT_EQ(Scratchpad(), "");
  Press("L1");
  EXPECT_EQ(side.CurrentPage, "DATA");
}

TEST_F(Menu, SelectsRequestsAndLeavesSystems) {
  PressMenu();
  // A system passes through two steps: the first press requests it and lights the lamp, the second
  // selects it and puts the lamp out. Only then does a press open its page.
  Press("R2");
  Pass(1);
  EXPECT_EQ(Left(2), "<ACARS (REQ)");
  EXPECT_TRUE(LampLit(Lamp::imgMCDUMENU));
  Press("L2");
  Pass(1);
  EXPECT_EQ(Left(2), "<ACARS (SEL)");
  EXPECT_FALSE(LampLit(Lamp::imgMCDUMENU));
  Press("L2");
  EXPECT_EQ(side.CurrentPage, "DLINK") << "at once";

  PressMenu();
  Press("L5");  // leaves all systems
  Press("INIT");
  EXPECT_EQ(Title(), "MCDU MENU") << "without a system there are no pages";
  EXPECT_EQ(Left(1), "<FMGC");
}

TEST_F(Menu, ReturnsToThePageBefore) {
  Press("INIT");
  PressMenu();
  EXPECT_EQ(Right(6), "RETURN>");
  Press("R6");
  EXPECT_EQ(side.CurrentPage, "INIT");
}

TEST_F(Menu, UnlocksItsSystemEntriesAtTheSecondPress) {
  Press("DATA");
  session.LoadTime -= 60;  // the first half minute is over
  PressMenu();
  EXPECT_EQ(Right(1), "");
  // Each press of the same key goes one step further: the menu, its locked entries, the set-up
  // page, and back to a menu that is locked again.
  PressMenu();
  EXPECT_EQ(Right(5), "MAINT>");
  PressMenu();
  EXPECT_EQ(side.CurrentPage, "SIMSET");
  PressMenu();
  EXPECT_EQ(side.CurrentPage, "MENU");
  EXPECT_EQ(Right(6), "RETURN>");
  // This takes back the 60 seconds, so the unit counts as just started and a second press no
  // longer unlocks.
  session.LoadTime += 60;
  PressMenu();
  EXPECT_EQ(Right(6), "RETURN>") << "locked just after the start";
}

TEST_F(Menu, APasswordAloneUnlocksIt) {
  session.LoadTime -= 60;
  settings.MenuLocked = true;
  // The setting holds the hash, while PressMenu enters the plain word.
  settings.MenuLockPassword = platform::HashPassword("OPEN");
  screen.MenuUnlocked = false;
  Press("DATA");
  Pass(1);
  ShowPage("MENU");  // as a line key leads there
  EXPECT_EQ(Right(6), "RETURN>");

  // The empty entry shows that a second press alone is not enough here, and the last one that the
  // whole entry must match and not just its beginning.
  for (const char* wrong : {"", "SHUT", "OPEN UP"}) {
    PressMenu(wrong);
    EXPECT_EQ(Right(6), "RETURN>") << wrong;
  }
  PressMenu("OPEN");
  EXPECT_EQ(Right(6), "DISPLAY>");
  EXPECT_EQ(Scratchpad(), "");
  PressMenu("OPEN");
  EXPECT_EQ(side.CurrentPage, "SIMSET");
  EXPECT_FALSE(screen.MenuUnlocked);
  EXPECT_EQ(Scratchpad(), "") << "the next one at the unit reads the password";
}

// With this key layout the menu key opens the legs page and no menu.
TEST_F(Menu, LeadsToThePlanOnUnitsThatHaveNoMenu) {
  settings.KeyLayout = "DI";
  Press("DATA");
  PressMenu();
  EXPECT_EQ(side.CurrentPage, "LEGS");
}

TEST_F(Menu, AllComputersHearOfTheShutDownThreeTimes) {
  ShowPage("EXTSHUT");
  int announced = 0;
  // The comparison adds 1 for each write of the two bytes CD AB at 0x3320, and other requests add
  // 0. The count is taken after the exception, so all three writes must come before the program
  // ends.
  server->onRequest = [&](const simulator::Request& request) { announced += ToText(request) == "W 0x3320:2 CD AB"; };
  EXPECT_ANY_THROW(Press("R5")) << "the program goes on";
  EXPECT_EQ(announced, 3);
}

TEST_F(Menu, IpcWritesNumbersThatFit) {
  struct Case {
    const char *width, *entry;
    uint32_t written;  // 0x55555555: nothing
    const char* answer;
  };
  // A full 32-bit pattern is laid down before each case, so the test sees the bytes beside the
  // written ones as well: one byte of 1F must leave 0x5555551F, and two bytes 0x5555001F.
  constexpr uint32_t kUntouched = 0x55555555;
  const auto enter = [&](const char* text, const char* key) {
    side.ScratchText = text;
    Press(key);
  };
  // L2, L3 and L4 choose one, two and four bytes. Decimal numbers are taken as signed, so 40000 is
  // refused for two bytes since it is above 32767, and -2 is written as FFFE. Hexadecimal numbers
  // need only fit the width, so FFFF is accepted. A prefix without digits is refused.
  for (const Case& c : std::initializer_list<Case>{
           {"L2", "0X1F", 0x5555551F, ""},
           {"L3", "0X1F", 0x5555001F, ""},
           {"L3", "0XFFFF", 0x5555FFFF, ""},
           {"L3", "-2", 0x5555FFFE, ""},
           {"L3", "40000", kUntouched, "NOT ALLOWED"},
           {"L3", "0X12345", kUntouched, "NOT ALLOWED"},
           {"L4", "0X1234ABCD", 0x1234ABCD, ""},
           {"L4", "0X123456789", kUntouched, "NOT ALLOWED"},
           {"L4", "0X", 0x55555555, "NOT ALLOWED"},
       }) {
    ShowPage("IPC");
    server->Put(0xA424, kUntouched);
    enter("A424", "L1");
    Press(c.width);
    enter(c.entry, "R2");
    EXPECT_EQ(Scratchpad(), c.answer) << c.entry;
    Pass(0.3);
    EXPECT_EQ(server->Get<uint32_t>(0xA424), c.written) << c.width << " " << c.entry;
  }
}

}  // namespace
