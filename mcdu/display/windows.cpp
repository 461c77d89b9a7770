// What the data cycle asks of the windows.
#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"

std::string ShownScratchpad() {
  return labels.MainFields ? labels.MainFields->LScratch->Text() : "";
}

// A second window that is not visible is passed over and keeps its pointer shape, so the call has
// to come again once that window has been shown.
void HidePointer() {
  if (labels.MainFields) labels.MainFields->Window.Shape(platform::Pointer::blank);
  if (labels.SecondFields && labels.SecondFields->Window.Visible())
    labels.SecondFields->Window.Shape(platform::Pointer::blank);
}

void ShowSecondWindow() {
  if (!labels.SecondFields) return;
  platform::Window& window = labels.SecondFields->Window;
  if (window.Visible() && window.WindowState() != platform::State::minimised) return;
  window.Visible(true);
  // Only a minimised window is set back to normal; another state stays as it is.
  if (window.WindowState() == platform::State::minimised) window.WindowState(platform::State::normal);
  if (SecondWindow()) SecondWindow()->Form_Resize();
}
