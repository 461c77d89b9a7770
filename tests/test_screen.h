// A main window that holds the screen alone: its labels in the panel's rows and the OpenGL surface above them, with the
// program's state as it is before start-up. For tests and benchmarks of what pages look like.
#pragma once

#include "mcdu/guidance/state.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/links/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/face/screen_layout.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/fresh_state.h"

class TestScreen {
 public:
  TestScreen() {
    side = {};
    ForgetState();
    labels = {};
    guidance = {};
    links = {};
    pages = {};
    panel = {};
    settings.UseOpenGL = false;
    SetData.Brightness = 1;
    CduData.ZeroFuelWeight = -1;
    window.InnerWidth(kWidth);
    window.InnerHeight(kHeight);
    LayOut(fields);
    Place(surface, 0, 0, kWidth, kHeight);
    Place(home, 0, 0, kWidth, kHeight);
    home.Visible(false);
    labels.MainFields = &fields;
    links.dcOpenGL = &surface;
    links.dcopenglb = &home;
  }
  ~TestScreen() {
    labels = {};
    links = {};
  }

  void UseOpenGL() {
    settings.UseOpenGL = true;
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
