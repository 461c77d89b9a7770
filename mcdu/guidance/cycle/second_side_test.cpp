/*
 * Checks that two sides can share one set of page variables without mixing. The tests swap the
 * second side in and out, directly, through ForSecondSide or by a remote command, and look at what
 * each side finds on its return. They also let work fail half way, as the first side and the plan
 * it looks at have to come back then as well.
 */
#include "mcdu/guidance/cycle/second_side.h"

#include <cstring>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/cycle/cycle_fixture.h"
#include "mcdu/guidance/cycle/remote_unit.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// The first side gets a page and a line of its own, so that a mix-up with the second side's shows.
struct SecondSideTest : CycleTest {
  SecondSideTest() {
    side.CurrentPage = "PERF";
    side.ScratchText = "250";
  }

  // The remote unit's command, as the next exchange brings it.
  void Command(int command, const std::string& scratchpad = "") {
    // Puts the command and the 24 characters, filled up with blanks, where a remote unit would
    // write them. The exchange has to run before ServeRemoteUnit, which would else see the words
    // of the last one. Calls made up to then are dropped.
    server->Put<uint16_t>(0x5432, static_cast<uint16_t>(command));
    for (uint32_t i = 0; i < 24; ++i) server->Put<char>(0x5446 + i, i < scratchpad.size() ? scratchpad[i] : ' ');
    double unused = 0;
    fsProgSet(4.0, unused, unused);
    fsReadData(unused, unused, unused, unused, unused, unused, unused, unused, unused, unused, unused, unused, unused);
    unitRecorder.calls.clear();
    ServeRemoteUnit();
  }
};

TEST_F(SecondSideTest, EachSideKeepsWhatIsItsOwn) {
  SetData.LegsPage = 3;
  side.PerfPage = 2;
  side.PlanViewStep = 4;
  screen.TvrkSettings[3] = 1;
  screen.PageText = "[tit]PERF";
  SwapInSecondSide();
  EXPECT_TRUE(screen.SecondSide);
  // A second side without a page starts on IDENT, and its list on page 1, whatever the first side
  // has open.
  EXPECT_EQ(side.CurrentPage, "IDENT");
  EXPECT_EQ(side.ScratchText, "");
  // While the first side is out, its caption keeps what its scratchpad showed.
  EXPECT_EQ(otherSide.ScratchCaption, "250");
  EXPECT_EQ(SetData.LegsPage, 1);
  EXPECT_EQ(side.PlanViewStep, 0);
  EXPECT_FALSE(screen.TvrkActive);
  SetData.LegsPage = 2;
  side.PerfPage = 5;
  side.CurrentPage = "LEGS";
  screen.PageText = "[tit]LEGS";
  SwapBack();
  EXPECT_FALSE(screen.SecondSide);
  EXPECT_EQ(side.CurrentPage, "PERF");
  EXPECT_EQ(side.ScratchText, "250");
  EXPECT_EQ(SetData.LegsPage, 3);
  EXPECT_EQ(side.PerfPage, 2);
  EXPECT_EQ(screen.PageText, "[tit]PERF");
  EXPECT_TRUE(screen.TvrkActive);
  // The second time in, the side finds what it left, not the starting values.
  SwapInSecondSide();
  EXPECT_EQ(side.CurrentPage, "LEGS");
  EXPECT_EQ(SetData.LegsPage, 2);
  EXPECT_EQ(side.PerfPage, 5);
  SwapBack();
}

// The first side looks at the secondary plan, the second one at the active plan. The swap has to
// change plans too, so 33000 lands in the active plan and shows only once the first side has left
// the secondary.
TEST_F(SecondSideTest, EachSideLooksAtItsOwnPlan) {
  plan.SecSetData.OrigIcao = "EXXB";
  side.ShowSecondary = true;
  SetSecondary();
  SwapInSecondSide();
  EXPECT_EQ(SetData.OrigIcao, "EXXA");
  SetData.CruiseAlt = 33000;
  SwapBack();
  EXPECT_EQ(SetData.OrigIcao, "EXXB");
  ReSetSecondary();
  EXPECT_EQ(SetData.CruiseAlt, 33000);
}

TEST_F(SecondSideTest, TheFirstSideComesBackAfterAFailure) {
  EXPECT_THROW(ForSecondSide([] { throw std::runtime_error(""); }), std::runtime_error);
  EXPECT_FALSE(screen.SecondSide);
  EXPECT_EQ(side.CurrentPage, "PERF");
}

// WithOwnPlan puts the active plan in for the time of the work. After the exception the secondary
// has to be back with the change made to it, and the active one untouched beneath.
TEST_F(SecondSideTest, TheSecondaryPlanComesBackAfterAFailure) {
  side.ShowSecondary = true;
  SetSecondary();
  SetData.OrigIcao = "EXXB";
  EXPECT_THROW(WithOwnPlan([] { throw std::runtime_error(""); }), std::runtime_error);
  EXPECT_EQ(SetData.OrigIcao, "EXXB");
  ReSetSecondary();
  EXPECT_EQ(SetData.OrigIcao, "EXXA");
}

TEST_F(SecondSideTest, PressesTheKeysOfTheRemoteUnit) {
  Connect();
  const std::pair<int, std::string> cases[] = {
      {13, "keyEXEC_Click"},       {33, "Form_KeyDown 33 0"}, {40, "Form_KeyDown 40 0"}, {112, "Form_KeyDown 112 0"},
      {123, "Form_KeyDown 123 0"}, {128, "keyDIR_Click"},     {131, "keyINIT_Click"},    {134, "keyLEGS_Click"},
      {136, "keyFUELPRED_Click"},  {140, "keyAIRPORT_Click"}};
  // The command is cleared before the key is pressed and the page name follows it. No scratchpad
  // is written back, because the recorded keys do not change the line. The first side's page and
  // line stay as they were.
  for (const auto& [command, key] : cases) {
    Command(command, "DKB");
    EXPECT_THAT(unitRecorder.calls, ElementsAre("SetRemoteCommand 0", key, "SetRemotePage IDENT"));
    EXPECT_TRUE(cockpit.SlowPoll);
    EXPECT_EQ(side.CurrentPage, "PERF");
    EXPECT_EQ(side.ScratchText, "250");
    EXPECT_EQ(otherSide.ScratchText, "DKB");
  }
}

TEST_F(SecondSideTest, GreetsAndDismissesTheRemoteUnit) {
  Connect();
  // A farewell before any greeting leaves the line alone, and 5001 does not count as a unit
  // either.
  Command(7);
  EXPECT_EQ(side.ScratchText, "250");
  Command(5001);
  EXPECT_FALSE(cockpit.SlowPoll);
  Command(1);
  EXPECT_TRUE(cockpit.SlowPoll);
  // The load word goes out before the page name, as the unit has to be ready for its first page.
  EXPECT_THAT(unitRecorder.calls,
              ElementsAre("SetRemoteCommand 0", "SetRemoteCommand 0", "SetRemoteLoad 1", "SetRemotePage MENU"));
  EXPECT_EQ(otherSide.CurrentPage, "MENU");
  Command(7);
  EXPECT_FALSE(cockpit.SlowPoll);
  EXPECT_EQ(side.ScratchText, "*SINGLE FMC OPERATION");
  // Without a command there is no write at all, not even one that clears it.
  Command(0);
  EXPECT_THAT(unitRecorder.calls, IsEmpty());
}

}  // namespace
