// A main window that holds the screen alone: its labels in the panel's rows and the OpenGL surface above them, with the
// program's state as it is before start-up. For tests and benchmarks of what pages look like.
#pragma once

#include "mcdu/common/side.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/links/screen.h"
#include "mcdu/links/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/screen_layout.h"
#include "mcdu/panel/state.h"

class TestScreen {
 public:
  TestScreen() {
    side = {};
    display = {};
    guidance = {};
    links = {};
    pages = {};
    panel = {};
    lifecycle = {};
    lifecycle.UseOpenGL = false;
    SetData.Brightness = 1;
    CduData.ZeroFuelWeight = -1;
    window.InnerWidth(kWidth);
    window.InnerHeight(kHeight);
    LayOut(fields);
    Place(surface, 0, 0, kWidth, kHeight);
    Place(home, 0, 0, kWidth, kHeight);
    home.Visible(false);
    display.MainFields = &fields;
    links.dcOpenGL = &surface;
    links.dcopenglb = &home;
  }
  ~TestScreen() {
    display = {};
    links = {};
  }

  void UseOpenGL() {
    lifecycle.UseOpenGL = true;
    InitGL();
  }

  static void LayOut(ScreenFields& fields) { LayOutScreen(fields, {0, 0, kWidth, kHeight}); }

  static constexpr double kWidth = 4380, kHeight = 3900;  // twips

  platform::Window window;
  ScreenFields fields{window, ScreenFields::Lines::main};
  platform::Element& surface = window.Add();
  platform::Element& home = window.Add();

 private:
  static void Place(platform::Element& element, double left, double top, double width, double height) {
    element.Left(left);
    element.Top(top);
    element.Width(width);
    element.Height(height);
  }
};
