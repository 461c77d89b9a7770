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

  // Rows as the panel's layout makes them.
  static void LayOut(ScreenFields& fields) {
    constexpr double kLeft = 75, kTop = 520, kPitch = 500, kLarge = 10.5, kSmall = 0.7 * kLarge;
    auto place = [](ScreenField& field, double left, double top, double size) {
      if (!field) return;
      Place(*field.operator->(), left, top, kLineWidth, 270);
      field->Face("zereriz");
      field->Size(size);
      field.HomeLeft = left;
      field.HomeTop = top;
    };
    for (int line = 0; line <= 6; ++line) {
      const double top = kTop + kPitch * (line - 1), above = top - 150;
      for (auto group : {&ScreenFields::tl, &ScreenFields::tr}) place((fields.*group)[line], kLeft, top, kLarge);
      for (auto group : {&ScreenFields::sl, &ScreenFields::sr, &ScreenFields::sep})
        place((fields.*group)[line], kLeft, above, kSmall);
      for (auto group : {&ScreenFields::tc, &ScreenFields::mr})
        place((fields.*group)[line], kLeft + 0.3 * kLineWidth, top, kLarge);
      place(fields.sc[line], kLeft + 0.3 * kLineWidth, above, kSmall);
      place(fields.ti[line], kLeft + 0.55 * kLineWidth, top, kLarge);
      place(fields.si[line], kLeft + 0.55 * kLineWidth, above, kSmall);
    }
    place(fields.title, kLeft, 0, kLarge);
    place(fields.page, kLeft, 0, kLarge);
    place(fields.UpDownText, kLeft, kTop + 6 * kPitch + 40, kLarge);
    place(fields.LScratch, kLeft, kTop + 6 * kPitch + 40, kLarge);
  }

  static constexpr double kWidth = 4380, kHeight = 3900, kLineWidth = 4200;  // twips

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
