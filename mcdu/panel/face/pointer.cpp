// The mouse over the panel: it wakes the hidden pointer, and the right button drags the window.
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/screen.h"
#include "platform/clock.h"

using platform::Button;
using platform::Element;
using platform::Mouse;

void frmCDU::NoteMouse() {
  screen.LastMouseTime = platform::SecondsOfDay();
  screen.PointerHidden = false;
  window.Shape(platform::Pointer::arrow);
}

void frmCDU::LetDrag(Element& surface) {
  surface.onDown = [this](const Mouse& mouse) {
    if (mouse.button == Button::right) drag = {true, mouse.x, mouse.y, mouse.x, mouse.y};
  };
  surface.onMove = [this](const Mouse& mouse) {
    if (drag.on) {
      // The surface moves along under the mouse, so the distance counts from where it was seized.
      window.Left(window.Left() + mouse.x - drag.x);
      window.Top(window.Top() + mouse.y - drag.y);
      return;
    }
    const bool moved = mouse.x != drag.seenX || mouse.y != drag.seenY;  // some systems report a mouse that rests
    drag.seenX = mouse.x;
    drag.seenY = mouse.y;
    if (screen.PointerHidden && moved) NoteMouse();
  };
  surface.onUp = [this](const Mouse& mouse) {
    panel.BrightKeyHeld = false;
    if (mouse.button == Button::right) drag.on = false;
  };
}
