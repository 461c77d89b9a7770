/*
 * Presses PC keys by handing key codes and modifiers to Form_KeyDown, then checks what changed in
 * the shared state: scratchpad, page, settings, stored data and lamps. The fixture's constructor
 * puts the unit on the DATA page, so a test that needs another page sets it first. Within a test,
 * state carries over from one key press to the next; loops and helpers therefore empty the
 * scratchpad or set the flags before each case.
 */
#include <gmock/gmock.h>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/panel_fixture.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/loop.h"
#include "platform/process.h"

namespace {

constexpr int kF1 = 0x70, kF2 = 0x71, kF5 = 0x74, kF11 = 0x7A, kPageUp = 0x21, kUp = 0x26, kPad5 = 0x65, kEscape = 0x1B;

class KeyboardTest : public testing::Test, protected PanelFixture {
 protected:
  KeyboardTest() { side.CurrentPage = "DATA"; }
};

TEST_F(KeyboardTest, CharactersReachTheScratchpadByLayout) {
  // Expected text with both layout flags off, with InvertSlash alone and with ThalesKeyboardOn
  // alone. Code 0xBF, for instance, gives "-", "/" and "/", and 0xBD gives "/", "-" and "+".
  struct Case {
    int code;
    std::string usual, exchanged, alternative;
  };
  for (const Case& test : std::initializer_list<Case>{{'Q', "Q", "Q", "Q"},
                                                      {'7', "7", "7", "7"},
                                                      {0x60, "0", "0", "0"},
                                                      {0x69, "9", "9", "9"},
                                                      {0xBE, ".", ".", "."},
                                                      {0xBF, "-", "/", "/"},
                                                      {0xBD, "/", "-", "+"},
                                                      {0x6F, "/", "/", "+"},
                                                      {0xBB, "+", "+", "+"},
                                                      {0x20, "-", "-", " "}}) {
    SCOPED_TRACE(test.code);
    auto typed = [&](bool exchanged, bool alternative) {
      settings.InvertSlash = exchanged;
      settings.ThalesKeyboardOn = alternative;
      side.ScratchText.clear();
      Form_KeyDown(test.code, 0);
      EXPECT_EQ(ShownScratchpad(), side.ScratchText) << "shown at once";
      return side.ScratchText;
    };
    EXPECT_EQ(typed(false, false), test.usual);
    EXPECT_EQ(typed(true, false), test.exchanged);
    EXPECT_EQ(typed(false, true), test.alternative);
  }
}

TEST_F(KeyboardTest, AKeyThatWaitsIsNotTypedAhead) {
  for (const char* shown : {"", "NOT ALLOWED"}) {
    side.ScratchText = shown;
    // "45" comes out only if the timer does not type its 5 before the 4 is written. In the second
    // round the 4 also has to replace the message first, and the 5 must then join it.
    platform::Timer waiting([&] {
      waiting.Enable(false);
      Form_KeyDown('5', 0);
    });
    waiting.Interval(1);
    waiting.Enable(true);
    platform::Hold(2);
    Form_KeyDown('4', 0);
    platform::RunPending();
    EXPECT_EQ(side.ScratchText, "45") << shown;
  }
}

TEST_F(KeyboardTest, MessagesGiveWayToEntries) {
  struct Case {
    std::string shown;
    int code;
    std::string scratchpad;
  };
  // Messages between asterisks, with a leading "&am" or plain all have to go, for letters as for
  // digits. "DK" is an entry, so B is appended to it.
  for (const Case& test : std::initializer_list<Case>{{"NOT ALLOWED", 'A', "A"},
                                                      {"*ROUTE NOT FOUND*", 'A', "A"},
                                                      {"&amENTER DESTINATION DATA", 'A', "A"},
                                                      {"CHECK TAKEOFF DATA", 'A', "A"},
                                                      {"CHECK TRIM", '1', "1"},
                                                      {"SELECT DESIRED SYSTEM", '1', "1"},
                                                      {"SELECT DESIRED SYSTEM", 'E', "E"},
                                                      {"DK", 'B', "DKB"}}) {
    SCOPED_TRACE(test.shown);
    // Emptied first, so that the last check would notice a message that the key press puts aside
    // there.
    screen.MessageText.clear();
    side.ScratchText = test.shown;
    Form_KeyDown(test.code, 0);
    EXPECT_EQ(side.ScratchText, test.scratchpad);
    EXPECT_EQ(screen.MessageText, "") << "it does not come back";
  }
}

TEST_F(KeyboardTest, EveryCharacterTakesThePlaceOfTheDeletionEntryAlone) {
  const auto typed = [](const std::vector<int>& codes) {
    side.ScratchText.clear();
    for (const int code : codes) Form_KeyDown(code, 0);
    // ClrKey() tells the deletion entry from the same three letters typed by hand: Backspace on an
    // empty scratchpad gives "CLR deletes", while C, L, R, X, Backspace leaves a plain "CLR".
    return side.ScratchText + (ClrKey() ? " deletes" : "");
  };
  constexpr int kBackspace = 0x08, kSlash = 0x6F, kPeriod = 0xBE;
  EXPECT_EQ(typed({kBackspace}), "CLR deletes");
  EXPECT_EQ(typed({kBackspace, 'D', 'K'}), "DK");
  EXPECT_EQ(typed({kBackspace, '1', '2'}), "12");
  EXPECT_EQ(typed({kBackspace, kSlash, '4'}), "/4");
  EXPECT_EQ(typed({kBackspace, kPeriod}), ".");
  EXPECT_EQ(typed({kBackspace, kBackspace}), "");
  EXPECT_EQ(typed({'C', 'X', kBackspace, 'L', 'R'}), "CLR");
  EXPECT_EQ(typed({'C', 'L', 'R', 'X', kBackspace}), "CLR");
}

TEST_F(KeyboardTest, PageKeysComeWithCtrlAndFromOtherKeyboards) {
  // The unit already stands on DATA, so ReturnPage, which keyDATA_Click sets, is what shows that
  // the key arrived.
  Form_KeyDown(kF5, kCtrl);
  EXPECT_EQ(side.ReturnPage, "DATA");
  Form_KeyDown(kF2, kCtrl);
  EXPECT_EQ(side.CurrentPage, "PROG");

  settings.PageKeyCodes[2] = kF1;  // PROG
  side.CurrentPage = "MENU";
  Form_KeyDown(kF1, 0);
  EXPECT_EQ(side.CurrentPage, "PROG") << "after line key 1";

  settings.CfiSupport = true;
  side.ReturnPage.clear();
  side.ScratchText = "AB";
  Form_KeyDown(kPad5, 0);
  EXPECT_EQ(side.ReturnPage, "DATA");
  Form_KeyDown(kEscape, 0);
  EXPECT_EQ(side.ScratchText, "A");
}

TEST_F(KeyboardTest, TheKeyTestPageTakesAllKeysUntilAIsPressedTwice) {
  side.CurrentPage = "KEYS";
  // On this page keys are noted in LastKeyCode and LastKeyShift instead of acting. The first A
  // stays on the page, the second leads to MAINT, and neither is typed.
  Form_KeyDown(kF1, kShift);
  EXPECT_EQ(pages.LastKeyCode, kF1);
  EXPECT_EQ(pages.LastKeyShift, kShift);
  EXPECT_EQ(side.CurrentPage, "KEYS");
  Form_KeyDown('A', 0);
  EXPECT_EQ(side.CurrentPage, "KEYS");
  Form_KeyDown('A', 0);
  EXPECT_EQ(side.CurrentPage, "MAINT");
  EXPECT_EQ(side.ScratchText, "");
}

TEST_F(KeyboardTest, TheFullScreenIsTunedOnlyWhileItIsShown) {
  side.CurrentPage = "LEGS";
  // Fixes the sign: with KeyDirAlt off the up key adds 1 to LegsScroll, with it on it would take 1
  // away.
  settings.KeyDirAlt = false;
  Form_KeyDown(kUp, kCtrl);
  EXPECT_EQ(side.LegsScroll, 1);
  settings.UseOpenGLFull = true;
  Form_KeyDown(kUp, kCtrl);
  EXPECT_EQ(side.LegsScroll, 1);
  EXPECT_EQ(settings.OpenGLFullY, 5);
}

TEST_F(KeyboardTest, AlternateInputShiftsThePagingKeys) {
  settings.AltKeyIn = true;
  settings.KeyDirAlt = false;
  side.CurrentPage = "LEGS";
  Form_KeyDown(kF11, kCtrl);
  EXPECT_EQ(side.LegsScroll, 1);
  // Of the paging handlers only keyNEXT_Click has a branch for AOCF, so arriving at AOCF2 shows
  // that Page Up was taken as NEXT PAGE.
  side.CurrentPage = "AOCF";
  Form_KeyDown(kPageUp, 0);
  EXPECT_EQ(side.CurrentPage, "AOCF2") << "turns forward";
}

TEST_F(KeyboardTest, CommandsActAndSomeTypeTheirLetterToo) {
  SetData.Brightness = 0.5;
  Form_KeyDown('B', kCtrl);
  EXPECT_EQ(SetData.Brightness, 1);
  EXPECT_EQ(side.ScratchText, "B");

  // Starts 0.005 above the lower limit, and 0.005 below the upper one further down, so a single
  // press has to stop at the limit.
  SetData.Brightness = 0.105;
  settings.ElanPort = 1;  // no lower limit of the labels' own
  Form_KeyDown('Z', kCtrl);
  EXPECT_NEAR(SetData.Brightness, 0.1, 1e-9);
  SetData.Brightness = 0.995;
  Form_KeyDown('X', kCtrl);
  EXPECT_EQ(SetData.Brightness, 1);
  EXPECT_EQ(side.CurrentPage, "DATA");

  Form_KeyDown('A', kAlt);
  EXPECT_EQ(SetData.AutoTuneNavs, 1);
  EXPECT_TRUE(settings.FontSmoothViaPolygons);
  Form_KeyDown('L', kCtrl);
  EXPECT_TRUE(flight.LnavOn);
  Form_KeyDown('L', kAlt);
  EXPECT_FALSE(flight.LnavOn);

  // While the lamp is lit, the first Ctrl+M puts it out and leaves FlightPathLog alone; the second
  // one switches the log on.
  ShowLamp(Lamp::CalcIng, true);
  screen.ShowActivity = true;
  Form_KeyDown('M', kCtrl);
  EXPECT_FALSE(main->Lit(Lamp::CalcIng));
  EXPECT_FALSE(settings.FlightPathLog);
  Form_KeyDown('M', kCtrl);
  EXPECT_TRUE(settings.FlightPathLog);

  side.ScratchText.clear();
  Form_KeyDown('W', kCtrl);
  EXPECT_EQ(side.ScratchText, "W") << "before the end of start-up";
  session.StartupDone = true;
  Form_KeyDown('W', kCtrl);
  EXPECT_FALSE(main->window.Frame());
}

}  // namespace
