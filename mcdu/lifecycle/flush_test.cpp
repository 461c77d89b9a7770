/*
 * Checks that a flush and a change of the Preflight mode bring the global state to known values.
 * The fixture clears that state, puts two recording functions in the place of the "cdu" library's
 * own and works in a folder made for the test. Each test fills some globals with an old flight,
 * makes the call and compares. The globals outlive a test, so they are cleared both before and
 * after it.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/library.h"
#include "platform/test_folder.h"
#include "tests/fresh_state.h"

namespace {

std::vector<int16_t> planCounters;
int exchanges = 0;

// Keeps the values written to 0x0514 alone, where the test looks for the plan counter, and answers
// 0 to every write.
int32_t TakeWrite(const int32_t* offset, const int16_t* value) {
  if (*offset == 0x0514) planCounters.push_back(*value);
  return 0;
}
int32_t TakeRequest(const double*) {
  ++exchanges;
  return 0;
}

class Flush : public testing::Test {
 protected:
  Flush() {
    Forget();
    platform::ByHand({2024, 5, 31}, 1000);
    planCounters.clear();
    exchanges = 0;
    platform::Provide("cdu", "fsWriteI", reinterpret_cast<void*>(TakeWrite));
    platform::Provide("cdu", "fsRequest", reinterpret_cast<void*>(TakeRequest));
    // Both data folders are the current one, so the test can ask for "pfd.pln" by its bare name.
    settings.DataDir = navdata.NavDir = platform::CurrentFolder() + "\\";
  }
  ~Flush() {
    Forget();
    platform::ByClock();
  }

  static void Forget() {
    ForgetState();
    side = otherSide = {};
    SetData = {};
    CduData = {};
    CduData.TypeTag = "B";
  }

  platform::TestFolder folder;
};

TEST_F(Flush, ANewFlightBegins) {
  WriteBytes(settings.DataDir + "pfd.pln", "old plan");
  plan.FlightLegs.Resize(7);
  plan.SecLegs.Resize(3);
  plan.RouteExtra.Resize(2);
  predictions.PublishedPseudoLegs.Resize(2);
  routes.ProcList.Resize(5);
  SetData.OrigIcao = "EDDF";
  SetData.AltnIcao = "EDDS";
  SetData.SidName = "CINDY1";
  SetData.ActiveLeg = 4;
  side.LegsScroll = 3;
  flight.FlightPhase = 4;
  entries.ClbSpeedEntry = "280";
  CduData.V1Entry = -140;  // the pilot's
  settings.DefAccAlt = 2500;

  FlushAllData();

  EXPECT_TRUE(plan.FlightLegs.Empty());
  EXPECT_TRUE(plan.SecLegs.Empty());
  EXPECT_TRUE(plan.RouteExtra.Empty());
  EXPECT_TRUE(predictions.PublishedPseudoLegs.Empty());
  EXPECT_TRUE(routes.ProcList.Empty());
  EXPECT_EQ(SetData.OrigIcao.Full(), "\b\b\b\b");
  EXPECT_EQ(SetData.AltnIcao, "----");
  EXPECT_EQ(SetData.SidName, "");
  EXPECT_EQ(SetData.ActiveLeg, 0);
  EXPECT_EQ(SetData.LegsPage, 1);
  EXPECT_EQ(side.LegsScroll, 0);
  EXPECT_EQ(flight.FlightPhase, 1);
  EXPECT_EQ(entries.ClbSpeedEntry, "");
  EXPECT_EQ(CduData.AccAlt, 2500);
  EXPECT_EQ(CduData.V1Entry, 0);
  // Holds because CopyToSecondary comes after the flushing: an earlier copy would carry the old
  // flight's values.
  EXPECT_EQ(Pack(plan.SecSetData), Pack(SetData));
  EXPECT_FALSE(std::filesystem::exists("pfd.pln"));
  EXPECT_EQ(exchanges, 1);
  ASSERT_EQ(planCounters.size(), 1u);
  // The counter is drawn at random from 5 and 6, so either will do, but there must be exactly one
  // write.
  EXPECT_THAT(planCounters[0], testing::AnyOf(5, 6));
}

TEST_F(Flush, PreflightLeavesSpeedsAndWeightsToThePilot) {
  SetData.Preflight = true;
  CduData.V1Entry = 140;
  CduData.ZeroFuelWeight = 130000;
  CduData.GoAroundWord = 9992;
  SetData.CruiseWindSpeed = 40;
  ApplyModelMode();
  EXPECT_EQ(CduData.V1Entry, 0);
  // With Preflight on the weight becomes kNotEntered, which is -1; 0 is what it gets with
  // Preflight off.
  EXPECT_EQ(CduData.ZeroFuelWeight, -1);
  EXPECT_EQ(CduData.GoAroundWord, 0);
  EXPECT_EQ(SetData.CruiseWindSpeed, 0);

  SetData.Preflight = false;
  ApplyModelMode();
  EXPECT_EQ(CduData.V1Entry, 0);
  EXPECT_EQ(CduData.ZeroFuelWeight, 0);
}

}  // namespace
