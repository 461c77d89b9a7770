#include <unistd.h>
#include <X11/Xlib.h>

#include <utility>

#include "platform/view.h"

namespace platform {

namespace {

std::function<void()> displayLost;

}  // namespace

bool FindScreen() {
  // Requests and answers cross on their way. An error about a window that was closed meanwhile would end the program.
  XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
  // Without its connection no call to the display may follow, also in a pause of the handler: none would return here.
  XSetIOErrorHandler([](Display*) -> int {
    const EventsHeld held;
    if (const auto handler = std::exchange(displayLost, nullptr)) handler();
    _exit(1);
  });
  Display* const display = XOpenDisplay(nullptr);  // SDL would go on without a screen
  if (display) XCloseDisplay(display);
  return display != nullptr;
}

void OnDisplayLost(std::function<void()> handler) {
  displayLost = std::move(handler);
}

}  // namespace platform
