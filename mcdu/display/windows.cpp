// What the data cycle asks of the windows.
#include "mcdu/common/unit.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"

std::string ShownScratchpad() {
  return display.MainFields ? display.MainFields->LScratch->Text() : "";
}

void HidePointer() {
  if (display.MainFields) display.MainFields->Window.Shape(platform::Pointer::blank);
  if (display.SecondFields && display.SecondFields->Window.Visible())
    display.SecondFields->Window.Shape(platform::Pointer::blank);
}

void ShowSecondWindow() {
  if (!display.SecondFields) return;
  platform::Window& window = display.SecondFields->Window;
  window.Visible(true);
  if (window.WindowState() == platform::State::minimised) window.WindowState(platform::State::normal);
}
