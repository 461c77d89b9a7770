// A hundred thousand keys in no order, on every page: the unit neither fails nor mixes two pages. Some of the keys
// arrive where a real one can: in the pauses of a handler and while a page is being drawn.
//
// The ordinary run presses some of them. MCDU_RANDOM_KEYS sets their number, MCDU_RANDOM_SEED another order.
#include <gtest/gtest.h>

#include <array>
#include <cstdlib>
#include <random>

#include "mcdu/common/unit.h"
#include "mcdu/keys/table.h"
#include "mcdu/labels/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/pages/table.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/panel/scratchpad.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "tests/rig.h"

namespace {

int Setting(const char* name, int usual) {
  const char* const value = std::getenv(name);
  return value ? std::atoi(value) : usual;
}

class RandomKeys : public Unit {
 protected:
  int Below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }
  bool Chance(int percent) { return Below(100) < percent; }

  void PressAny() {
    const int kind = Below(100);
    if (kind < 40) {
      bl_Click(Below(14));  // 0 and 13 are keys of some panels
    } else if (kind < 60) {
      lett_Click(Below(43));
    } else if (kind < 70) {
      side.ScratchText = AnyEntry();
    } else if (kind < 80) {
      PressPageKey();
    } else if (kind < 90) {
      PressPcKey();
    } else {
      screen.MenuState[1] = 1;  // without the system that has them there would be no pages
      ShowPage(AnyPage());
    }
  }

  // What pilots type, and what they should not.
  std::string AnyEntry() {
    static const std::array<std::string, 42> typed{
        "EDDF/EDDM", "EDDF/LOWW",   "DKB",    "SPESA",     "DKB/090/20", "DKB180/RID270",
        "N50/E008",  "5030N00830E", "50",     "350",       "FL350",      "350/-54",
        "250/",      "/5000",       ".78",    "-0",        "99999999",   "1E308",
        "-99999",    "0",           "/",      "//",        "*",          "CLR",
        "OVFY",      "NOT ALLOWED", "&am",    "[tl1]",     "",           "HOLD",
        "120",       "LH123",       "EDDM",   "S",         "L20",        "R10",
        "280/20",    "/READY",      "0XFFFF", "A/B/C/D/E", "UM867",      "UM867/OTT"};
    return typed[static_cast<size_t>(Below(static_cast<int>(typed.size())))];
  }

  void PressPageKey() {
    static constexpr std::array<void (*)(), 20> pageKeys{
        keyDIR_Click,    keyPROG_Click,     keyPERF_Click,     keyINIT_Click,    keyDATA_Click,
        keyLEGS_Click,   keyRADNAV_Click,   keyFUELPRED_Click, keySECFPLN_Click, keyATCCOMM_Click,
        keyMENU_Click,   keyAIRPORT_Click,  keyEXEC_Click,     keyNEXT_Click,    keyPREV_Click,
        keyMOVEUP_Click, keyMOVEDOWN_Click, KeyEx1_Click,      KeyEx2_Click,     keyLEGS_Click};
    pageKeys[static_cast<size_t>(Below(static_cast<int>(pageKeys.size())))]();
  }

  void PressPcKey() {
    const int code = Below(256), modifiers = Chance(70) ? 0 : Below(8);
    const bool endsTheUnit = (code == 'Q' || code == 'S') && modifiers != 0;
    if (!endsTheUnit) Form_KeyDown(code, modifiers);
  }

  std::string AnyPage() {
    std::vector<std::string_view> names;
    for (const Page& page : AllPages()) names.push_back(page.name);
    for (const PageKeys& page : AllPageKeys())
      if (!FindPage(page.name)) names.push_back(page.name);
    return std::string(names[static_cast<size_t>(Below(static_cast<int>(names.size())))]);
  }

  // Something to work on: the keys also clear it.
  void EnterPlan() {
    screen.MenuState[1] = 1;
    const auto enter = [](const char* page, const char* entry, int lineKey) {
      ShowPage(page);
      side.ScratchText = entry;
      bl_Click(lineKey);
    };
    enter("INIT", "EDDF/EDDM", 7);
    enter("INIT", "350", 6);
    for (const char* ident : {"DKB", "RID", "SPESA"}) enter("LEGS", ident, 3);
    keyEXEC_Click();
  }

  // Its keys end the unit and switch computers off.
  void LeaveExitPage() {
    if (side.CurrentPage == "EXTSHUT") side.CurrentPage = "MENU";
  }

  // Keys inside pauses and while a page is drawn, a few deep as a pilot's are.
  void PressInside() {
    constexpr int deepest = 3;
    if (looking || depth == deepest || !Chance(20)) return;
    ++depth;
    LeaveExitPage();
    PressAny();
    --depth;
  }

  // The screen is that of the page on display alone, and building it again changes nothing.
  void CheckScreen() {
    ASSERT_FALSE(pages.PageBusy);
    for (int i = 0; i < 2; ++i) ShowPage(side.CurrentPage);  // DIR TO looks at the list of the page before
    EXPECT_TRUE(screen.PageText.ends_with("[sys]" + side.CurrentPage));
    const std::string shown = Screen();
    ShowPage(side.CurrentPage);
    EXPECT_EQ(Screen(), shown) << side.CurrentPage;
  }

  std::mt19937 random{static_cast<std::mt19937::result_type>(Setting("MCDU_RANDOM_SEED", 1))};
  int depth = 0;         // of keys inside the handlers of others
  bool looking = false;  // no keys meanwhile
};

TEST_F(RandomKeys, NeitherFailNorMixPages) {
  platform::OnFailure(
      [&](const std::exception& failure) { ADD_FAILURE() << side.CurrentPage << ": " << failure.what(); });
  platform::Timer inPauses([&] { PressInside(); });
  inPauses.Interval(30);
  labels.MainFields->title->onChange = [&] { PressInside(); };

  constexpr int takeOff = 500, newPlan = 200;
  const int count = Setting("MCDU_RANDOM_KEYS", 10000);
  for (int pressed = 0; pressed < count && !HasFailure(); ++pressed) {
    if (pressed % newPlan == 0) {
      settings.UseOpenGL = false;  // drawing would take most of the time; some keys switch it on again
      EnterPlan();
    }
    if (pressed == takeOff) server->Put<int16_t>(0x088C, 16383);  // thrust levers
    LeaveExitPage();
    inPauses.Enable(true);
    SCOPED_TRACE("key " + std::to_string(pressed) + " on " + side.CurrentPage);
    PressAny();
    if (Chance(20)) Pass(0.2);
    inPauses.Enable(false);
    looking = true;
    if (Chance(10)) CheckScreen();
    looking = false;
  }
  labels.MainFields->title->onChange = nullptr;
  platform::OnFailure(nullptr);
}

}  // namespace
