/*
 * Takes one second window from missing through hidden and minimised to shown, and checks after
 * each HidePointer call whose pointer went blank.
 */
#include <gtest/gtest.h>

#include "mcdu/common/unit.h"
#include "mcdu/labels/state.h"
#include "tests/test_screen.h"

namespace {

TEST(Windows, TheSecondWindowIsShownAndJoinsInHidingThePointer) {
  TestScreen screen;
  ShowSecondWindow();  // there is none yet
  platform::Window second;
  ScreenFields fields(second, ScreenFields::Lines::second);
  labels.SecondFields = &fields;
  HidePointer();
  EXPECT_EQ(labels.MainFields->Window.Shape(), platform::Pointer::blank);
  EXPECT_EQ(second.Shape(), platform::Pointer::arrow);

  // Minimised and not yet visible: one call has to mend both.
  second.WindowState(platform::State::minimised);
  ShowSecondWindow();
  EXPECT_TRUE(second.Visible());
  EXPECT_EQ(second.WindowState(), platform::State::normal);
  HidePointer();
  EXPECT_EQ(second.Shape(), platform::Pointer::blank);
}

}  // namespace
